#include "framework/foundation/VideoRecorder.h"

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/HalvexFoundation.h"
#include "phone/Java.h"

namespace Halvex {

DESCRIBED(VideoRecorder)

static const Phone::JavaClass recorderClass("org.halvex.foundation.video.VideoRecorderHelper");

std::string NativeVideoRecorder::GetDefaultPath() const {
    return HalvexFoundation::InternalStoragePath() + "/vcr_temp.mp4";
}

bool NativeVideoRecorder::StartRecording(const std::string& outputFilePath) {
    return !inProgress && (inProgress = StartRecordingImpl(outputFilePath.empty() ? GetDefaultPath() : outputFilePath));
}
bool NativeVideoRecorder::AppendFrame(const Engine::Texture& frame, int framesCount, int framesPerSecond) {
    return inProgress && AppendFrameImpl(frame.Pixels(), framesCount, framesPerSecond);
}
bool NativeVideoRecorder::StopRecording(const StopRecordingCallback& callback) {
    return std::exchange(inProgress, false) && StopRecordingImpl(callback);
}

Engine::Bytes NativeVideoRecorder_Android::ToFrame(const std::vector<Engine::Color32>& pixels, int width) {
    Engine::Bytes frame;
    frame.reserve(pixels.size() * 3);
    for (std::size_t row = pixels.size() / width; row-- > 0;)
        for (int x = 0; x < width; x++) {
            const Engine::Color32& pixel = pixels[row * width + x];
            frame.insert(frame.end(), {pixel.r, pixel.g, pixel.b});
        }
    return frame;
}

bool NativeVideoRecorder_Android::StartRecordingImpl(const std::string& outputFilePath) {
    constexpr int OwnChoice = -1, FrameRate = 30;
    return recorderClass.CallStatic<bool>(
        "startRecording", {outputFilePath, frameWidth, frameHeight, OwnChoice, FrameRate, OwnChoice});
}
bool NativeVideoRecorder_Android::AppendFrameImpl(
    const std::vector<Engine::Color32>& frameData, int framesCount, int framesPerSecond) {
    return recorderClass.CallStatic<bool>("addFrameWithRawImageData",
        {ToFrame(frameData, frameWidth), frameWidth, frameHeight, framesCount, framesPerSecond});
}
bool NativeVideoRecorder_Android::StopRecordingImpl(const StopRecordingCallback& callback) {
    bool isStopped = recorderClass.CallStatic<bool>("stopRecording");
    if (isStopped && callback) callback(recorderClass.CallStatic<std::string>("getLastOutputPath"));
    return isStopped;
}

bool VideoRecorder::StartRecording(const std::string& path) {
    if (InProgress()) return false;
    Clear(); // a recorder that refused to stop has left its textures
    if (!frameSource) frameSource = GetComponent<Engine::Camera>();
    recorder = NativeVideoRecorder::Create(frameWidth, frameHeight);
    if (!frameSource || !recorder->StartRecording(path)) {
        Clear();
        return false;
    }
    target = Engine::Make<Engine::RenderTexture>(frameWidth, frameHeight);
    captureTexture = Engine::Make<Engine::Texture>(frameWidth, frameHeight);
    frameSource->SetTarget(target);
    return true;
}

bool VideoRecorder::AppendFrame(int framesCount, int framesPerSecond) {
    if (!InProgress()) return false;
    auto before = Engine::RenderTexture::SetActive(target);
    bool isAppended = false;
    try {
        frameSource->Render();
        Engine::RenderTexture::SetActive(target);
        Engine::RenderTexture::ReadPixels(*captureTexture, 0, 0, frameWidth, frameHeight);
        isAppended = recorder->AppendFrame(*captureTexture, framesCount, framesPerSecond);
    } catch (...) {
        Engine::Log::Exception(std::current_exception(), Name());
    }
    Engine::RenderTexture::SetActive(before);
    frameSource->SetEnabled(false);
    return isAppended;
}

bool VideoRecorder::StopRecording(NativeVideoRecorder::StopRecordingCallback callback) {
    if (!InProgress()) return false;
    // The recorder may take its time. It is held until it has answered and has returned from that.
    std::shared_ptr<NativeVideoRecorder> stopping = std::move(recorder);
    auto held = std::make_shared<std::shared_ptr<NativeVideoRecorder>>(stopping);
    bool isStopped = stopping->StopRecording(
        [self = Engine::Ref(this), held, callback = std::move(callback)](const std::string& path) {
            Engine::MainThread::Post([answering = std::exchange(*held, {})] {});
            if (self && !self->recorder) self->Clear(); // the next film may have begun
            if (callback) callback(path);
        });
    if (!isStopped) held->reset();
    return isStopped;
}

void VideoRecorder::Clear() {
    if (frameSource) {
        frameSource->SetTarget({});
        frameSource->SetEnabled(false);
    }
    recorder.reset();
    Engine::Destroy(std::exchange(target, {}));
    Engine::Destroy(std::exchange(captureTexture, {}));
}

}

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/Camera.h"

namespace Halvex {

// Turns frames into a video file. This one can't: it stands for phones without a recorder.
class NativeVideoRecorder {
public:
    using StopRecordingCallback = std::function<void(const std::string& outputFilePath)>;
    NativeVideoRecorder(int frameWidth, int frameHeight) : frameWidth(frameWidth), frameHeight(frameHeight) {}
    virtual ~NativeVideoRecorder() = default;
    // The device's recorder. Whoever has a better one puts it here.
    static inline std::function<std::unique_ptr<NativeVideoRecorder>(int frameWidth, int frameHeight)> Create =
        [](int width, int height) { return std::make_unique<NativeVideoRecorder>(width, height); };

    const int frameWidth, frameHeight;
    bool InProgress() const { return inProgress; }
    virtual bool Supported() const { return false; }
    // Without a path the recorder chooses the file. All of these answer false when it isn't their turn.
    bool StartRecording(const std::string& outputFilePath);
    bool AppendFrame(const Engine::Texture& frame, int framesCount, int framesPerSecond);
    bool StopRecording(const StopRecordingCallback& callback);

protected:
    virtual std::string GetDefaultPath() const;
    virtual bool StartRecordingImpl(const std::string&) { return false; }
    virtual bool AppendFrameImpl(const std::vector<Engine::Color32>&, int, int) { return false; }
    virtual bool StopRecordingImpl(const StopRecordingCallback&) { return false; }

private:
    bool inProgress = false;
};

// The phone's own recorder.
class NativeVideoRecorder_Android : public NativeVideoRecorder {
public:
    using NativeVideoRecorder::NativeVideoRecorder;
    bool Supported() const override { return true; }
    // A frame's rows from the top down, three bytes a pixel.
    static Engine::Bytes ToFrame(const std::vector<Engine::Color32>& pixels, int width);

protected:
    std::string GetDefaultPath() const override { return {}; }
    bool StartRecordingImpl(const std::string& outputFilePath) override;
    bool AppendFrameImpl(const std::vector<Engine::Color32>& frameData, int framesCount, int framesPerSecond) override;
    bool StopRecordingImpl(const StopRecordingCallback& callback) override;
};

// Records what the camera beside it sees, a frame whenever it is asked to. The camera draws nothing else meanwhile.
class VideoRecorder : public Engine::Component {
public:
    bool InProgress() const { return recorder && recorder->InProgress(); }
    bool StartRecording(const std::string& path);
    bool AppendFrame(int framesCount, int framesPerSecond);
    bool StopRecording(NativeVideoRecorder::StopRecordingCallback callback);

protected:
    void OnDestroy() override { Clear(); }

private:
    void Clear();
    int frameWidth = 512, frameHeight = 512;
    Engine::Ref<Engine::Camera> frameSource;
    std::unique_ptr<NativeVideoRecorder> recorder;
    Engine::Ref<Engine::RenderTexture> target;
    Engine::Ref<Engine::Texture> captureTexture;
    DESCRIBE(VideoRecorder, Engine::Component, frameWidth, frameHeight)
};

}

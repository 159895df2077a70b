#include "framework/foundation/VideoRecorder.h"

#include <gtest/gtest.h>

#include "engine/graphics/Window.h"
#include "engine/scene/Scene.h"

using namespace Halvex;
using Engine::Color32;

namespace {

struct Tape : NativeVideoRecorder {
    static inline std::vector<Color32> frame;
    using NativeVideoRecorder::NativeVideoRecorder;
    bool StartRecordingImpl(const std::string& path) override { return path == "film"; }
    bool AppendFrameImpl(const std::vector<Color32>& pixels, int, int) override {
        frame = pixels;
        return true;
    }
    static inline StopRecordingCallback stopped;
    bool StopRecordingImpl(const StopRecordingCallback& callback) override {
        stopped = callback;
        return true;
    }
};

TEST(VideoRecorderTest, RecordsWhatItsCameraSees) {
    Engine::Window::Open({.isOffscreen = true, .screenSize = {100, 100}});
    auto camera = Engine::SceneObject::Create("camera")->AddComponent<Engine::Camera>();
    camera->SetClearColor({1, 0, 0});
    auto recorder = camera->Owner().AddComponent<VideoRecorder>();
    EXPECT_FALSE(recorder->AppendFrame(1, 30));
    EXPECT_FALSE(recorder->StartRecording("film")); // this phone can't
    NativeVideoRecorder::Create = [](int width, int height) { return std::make_unique<Tape>(width, height); };
    EXPECT_FALSE(recorder->StartRecording("other"));
    EXPECT_FALSE(camera->Target());
    EXPECT_TRUE(recorder->StartRecording("film"));
    EXPECT_FALSE(recorder->StartRecording("film"));
    EXPECT_TRUE(recorder->AppendFrame(1, 30));
    ASSERT_EQ(Tape::frame.size(), 512u * 512);
    EXPECT_EQ(Tape::frame[1000], (Color32{255, 0, 0}));
    std::string path;
    EXPECT_TRUE(recorder->StopRecording([&](const std::string& output) { path = output; }));
    Tape::stopped("film.mp4");
    EXPECT_EQ(path, "film.mp4");
    EXPECT_FALSE(recorder->InProgress());
    EXPECT_FALSE(camera->Target());

    EXPECT_TRUE(recorder->StartRecording("film"));
    EXPECT_TRUE(recorder->StopRecording([&](const std::string& output) { path = output; }));
    Engine::Scene::Clear();
    Tape::stopped("last.mp4");
    EXPECT_EQ(path, "last.mp4");
}

TEST(NativeVideoRecorderTest, FramesStartAtTheTop) {
    std::vector<Color32> pixels{{1, 1, 1}, {2, 2, 2}, {3, 3, 3}, {4, 4, 4}};
    EXPECT_EQ(NativeVideoRecorder_Android::ToFrame(pixels, 2), (Engine::Bytes{3, 3, 3, 4, 4, 4, 1, 1, 1, 2, 2, 2}));
}

}

#include "framework/foundation/VideoRecorder.h"

#include <gtest/gtest.h>

#include "engine/graphics/Window.h"
#include "engine/scene/Scene.h"

using namespace Halvex;
using Engine::Color32;

namespace {

struct Tape : NativeVideoRecorder {
    static inline std::vector<Color32> frame;
    bool StartRecordingImpl(const std::string& path) override { return path == "film"; }
    bool AppendFrameImpl(const std::vector<Color32>& pixels, int, int) override {
        frame = pixels;
        return true;
    }
    // Ends the file in its own time.
    StopRecordingCallback stopped;
    static inline std::vector<Tape*> ending;
    static inline int count = 0;
    Tape(int width, int height) : NativeVideoRecorder(width, height) { count++; }
    ~Tape() override {
        count--;
        std::erase(ending, this);
    }
    bool StopRecordingImpl(const StopRecordingCallback& callback) override {
        stopped = callback;
        ending.push_back(this);
        return true;
    }
    static void End(const std::string& path) {
        ASSERT_FALSE(ending.empty()) << "gone before it was done";
        ending[0]->stopped(path);
        ASSERT_FALSE(ending.empty()) << "gone while it was calling";
        ending.erase(ending.begin());
        Engine::Scene::Step(0);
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
    EXPECT_FALSE(recorder->InProgress());
    Tape::End("film.mp4");
    EXPECT_EQ(path, "film.mp4");
    EXPECT_FALSE(camera->Target());

    // The next film may begin before the last one has ended.
    EXPECT_TRUE(recorder->StartRecording("film"));
    EXPECT_TRUE(recorder->StopRecording([&](const std::string& output) { path = output; }));
    EXPECT_TRUE(recorder->StartRecording("film"));
    Tape::End("second.mp4");
    EXPECT_EQ(path, "second.mp4");
    EXPECT_TRUE(recorder->AppendFrame(1, 30));
    EXPECT_TRUE(recorder->StopRecording([&](const std::string& output) { path = output; }));
    Engine::Scene::Clear();
    Tape::End("last.mp4");
    EXPECT_EQ(path, "last.mp4");
    EXPECT_EQ(Tape::count, 0);
}

TEST(NativeVideoRecorderTest, FramesStartAtTheTop) {
    std::vector<Color32> pixels{{1, 1, 1}, {2, 2, 2}, {3, 3, 3}, {4, 4, 4}};
    EXPECT_EQ(NativeVideoRecorder_Android::ToFrame(pixels, 2), (Engine::Bytes{3, 3, 3, 4, 4, 4, 1, 1, 1, 2, 2, 2}));
}

}

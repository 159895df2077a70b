#include "game/spare/EngineDispatcher.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/scene/Scene.h"

using namespace Game;
using namespace Engine;

TEST(EngineDispatcherTest, RunsEverythingInOrderAndWhatItBringsToo) {
    std::string heard;
    std::thread([&] {
        EngineDispatcher::Enqueue([&] {
            heard += "a";
            EngineDispatcher::Enqueue([&] { heard += "c"; });
        });
        EngineDispatcher::Enqueue([&] { heard += "b"; });
    }).join();
    SceneObject::Create("dispatcher")->AddComponent<EngineDispatcher>();
    EXPECT_EQ(heard, "");
    Scene::Step(0.1f);
    EXPECT_EQ(heard, "abc");
    Scene::Clear();
}

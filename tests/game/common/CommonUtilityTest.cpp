#include "game/common/CommonUtility.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/graphics/Mesh.h"
#include "engine/scene/Scene.h"
#include "game/app/EngineDispatcher.h"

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

TEST(CommonUtilityTest, ACopiedTriangleSpansItsTexture) {
    auto mesh = Make<Mesh>();
    mesh->SetVertices({{10, 20, 0}, {30, 20, 0}, {10, 60, 0}, {0, 0, 0}});
    mesh->SetTriangles({0, 1, 2, 1, 2, 3});
    auto copy = Utils::CreateMeshWithUV(mesh);
    EXPECT_EQ(copy->VertexCount(), 3);
    EXPECT_EQ(copy->TexCoords()[1], Vector2(1, 0));
    EXPECT_EQ(copy->TexCoords()[2], Vector2(0, 1));
    EXPECT_FALSE(Utils::CreateMeshWithUV({}));
}

#include "game/spare/PuzzleEntity.h"

#include <gtest/gtest.h>

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "game/board/Puzzle.h"

using namespace Game;
using Engine::Vector3;

TEST(PuzzleEntityTest, EachTriangleGetsAnObject) {
    auto picture = Engine::Make<Engine::Mesh>();
    picture->SetVertices({{0, 0, 0}, {3, 0, 0}, {0, 3, 0}, {10, 10, 0}, {13, 10, 0}, {10, 13, 0}});
    picture->SetNormals({{1, 0, 1}, {1, 0, 1}, {1, 0, 1}, {2, 0, 1}, {2, 0, 1}, {2, 0, 1}});
    picture->SetTriangles({0, 1, 2, 3, 4, 5});
    auto object = Engine::SceneObject::Create("entity");
    object->AddComponent<Engine::MeshRenderer>()->SetSharedMaterial(Engine::Make<Engine::Material>("another"));
    auto entity = object->AddComponent<PuzzleEntity>();
    EXPECT_EQ(entity->Material(), Puzzle::DefaultMaterial());
    entity->SetBuilder(std::make_shared<VellorPuzzleBuilder>());
    entity->AddWorker(std::make_shared<PuzzleTestWorker>());
    entity->SetMesh(*picture);
    ASSERT_EQ(entity->shapes.size(), 2u);
    auto second = entity->shapes[1];
    EXPECT_EQ(second->Owner().Name(), "polygon_2");
    EXPECT_EQ(second->GetTransform().LocalPosition(), Vector3(11, 11, 0));
    EXPECT_EQ(second->GetComponent<Engine::MeshFilter>()->SharedMesh()->Vertices()[0], Vector3(-1, -1, 0));
    entity->GetData<int>()[1] = 7;
    EXPECT_EQ(entity->GetData<int>(), (std::vector<int>{0, 7}));
    Engine::Scene::Step(0.1f);
    EXPECT_NE(second->GetTransform().Position().z, 0);

    // Without a material of its own it shows the usual one, also before it has woken.
    entity->SetMaterial({});
    EXPECT_EQ(entity->Material(), Puzzle::DefaultMaterial());
    auto asleep = Engine::SceneObject::Create("asleep");
    asleep->SetActive(false);
    EXPECT_EQ(asleep->AddComponent<PuzzleEntity>()->Material(), Puzzle::DefaultMaterial());

    // Another picture takes the place of the first.
    entity->SetMesh(*picture);
    Engine::Scene::Step(0.1f);
    EXPECT_FALSE(second);
    EXPECT_EQ(entity->Owner().Children().size(), 2u);
    // A copy outlives it.
    auto copy = Engine::Instantiate(entity->Owner());
    Engine::Destroy(&entity->Owner());
    Engine::Scene::Step(0.1f);
    EXPECT_TRUE(copy->Children()[0]->GetComponent<Engine::MeshFilter>()->SharedMesh());
    copy->GetComponent<PuzzleEntity>()->SetMesh(*picture);
    Engine::Scene::Step(0.1f);
    EXPECT_EQ(copy->Children().size(), 2u);
    Engine::Scene::Clear();
}

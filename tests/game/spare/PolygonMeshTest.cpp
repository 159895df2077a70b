#include "game/spare/PolygonMesh.h"

#include <gtest/gtest.h>

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "game/spare/Triangulator.h"

using namespace Game;
using Engine::Vector3;
using Points = std::vector<Vector3>;

namespace {

TEST(TriangulatorTest, CutsOutlinesIntoClockwiseTriangles) {
    Points square{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, back(square.rbegin(), square.rend());
    EXPECT_EQ(Triangulator::Triangulate(square), (std::vector{3, 2, 1, 1, 0, 3}));
    EXPECT_EQ(Triangulator::Triangulate(back), (std::vector{0, 1, 2, 2, 3, 0}));
    EXPECT_EQ(Triangulator::Triangulate(square, 10), (std::vector{13, 12, 11, 11, 10, 13}));
    EXPECT_TRUE(Triangulator::Triangulate({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}).empty());
    EXPECT_EQ(
        Triangulator::Triangulate({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {2, 1, 0}, {0, 4, 0}}).size(), 9u); // with a notch
}

TEST(MeshBakerTest, JoinsPolygonsAndNumbersTriangles) {
    auto baker = Engine::SceneObject::Create("picture")->AddComponent<MeshBaker>();
    Engine::Ref<Engine::SceneObject> parent = &baker->Owner();
    for (float x : {0.0f, 10.0f}) {
        parent = Engine::SceneObject::Create("polygon", parent); // the second one lies below the first
        auto polygon = parent->AddComponent<PolygonMesh>();
        polygon->SetVertices({{x, 0, 0}, {x + 4, 0, 0}, {x, 3, 0}});
        polygon->SetColor({1, 0, 0});
        EXPECT_EQ(polygon->Size(), Vector3(4, 3, 0));
    }
    baker->Bake(true);
    auto mesh = baker->GetComponent<Engine::MeshFilter>()->SharedMesh();
    EXPECT_EQ(mesh->Triangles(), (std::vector{1, 0, 2, 4, 3, 5}));
    EXPECT_EQ(mesh->Colors()[5], (Engine::Color{1, 0, 0}));
    EXPECT_NEAR(glm::distance(mesh->Normals()[4], Vector3(2, 11, 1)), 0, 1e-4f);
    EXPECT_TRUE(baker->Owner().Children().empty());
    // A copy outlives it.
    auto copy = Engine::Instantiate(*baker);
    Engine::Destroy(&baker->Owner());
    Engine::Scene::Step(0.1f);
    EXPECT_TRUE(copy->GetComponent<Engine::MeshFilter>()->SharedMesh());
    Engine::Scene::Clear();
}

}

#include "game/spare/PolygonTrail.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace Engine;

TEST(PolygonTrailTest, TheHindmostCornerLagsAndCatchesUp) {
    Mesh piece;
    piece.SetVertices({{-50, 0, 0}, {50, 0, 0}, {0, 80, 0}});
    auto trail = SceneObject::Create("piece")->AddComponent<Game::PolygonTrail>();
    trail->Initialize(piece);
    auto shade = trail->Owner().GetComponentsBelow<MeshFilter>()[0]->SharedMesh();
    float x = 0;
    auto move = [&](float way, int frames) {
        for (int i = 0; i < frames; i++) {
            trail->GetTransform().SetPosition({x += way, 0, 0});
            Scene::Step(1 / 60.0f);
        }
    };
    move(5, 1);
    move(60, 5);
    EXPECT_LT(shade->Vertices()[0].x, -100);
    EXPECT_EQ(shade->Vertices()[1].x, 50);
    EXPECT_EQ(shade->Colors()[0].a, 0);
    move(0, 60);
    EXPECT_EQ(trail->TailOffset(), 0);
    EXPECT_EQ(shade->Vertices()[0].x, -50);
    move(2, 20);
    EXPECT_LT(shade->Vertices()[0].x, -55) << "a slow piece casts none";
    trail->OnReturnToPool();
    Scene::Step(1 / 60.0f);
    EXPECT_TRUE(trail->Owner().Children().empty()) << "the next piece doesn't begin with the old shade";
    Scene::Clear();
}

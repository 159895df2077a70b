#include "game/common/CommonUtility.h"

#include <gtest/gtest.h>

#include "engine/graphics/Mesh.h"

using namespace Game;
using namespace Engine;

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

#include <gtest/gtest.h>
#include <set>

#include "game/spare/BoardQueries.h"
#include "game/spare/CommonHelpers.h"
#include "game/spare/GeometryHelpers.h"

using namespace Game;
using namespace Engine;

TEST(CommonHelpersTest, NumbersAndTexts) {
    EXPECT_EQ(ParseExt::GetTailLength("12,5"), 1);
    EXPECT_EQ(ParseExt::GetTailLength("3.125"), 3);
    EXPECT_EQ(ParseExt::GetTailLength("7"), 0);
    EXPECT_EQ(CommonUtility::RoundToValue(7, 5), 10);
    EXPECT_EQ(CommonUtility::RoundToValue(10, 5), 10);
    EXPECT_EQ(CommonUtility::RoundToValue(123456789, 5), 123456790); // more than a float can count
    float low, high;
    EXPECT_TRUE(CommonUtility::SolveQuadraticEquation(-1, 3, -2, low, high));
    EXPECT_EQ(low, 1);
    EXPECT_EQ(high, 2);
}

TEST(GeometryHelpersTest, TrianglesAndOutlines) {
    EXPECT_TRUE(GeometryHelper::InTriangle({1, 1}, {0, 0}, {4, 0}, {0, 3}));
    EXPECT_FALSE(GeometryHelper::InTriangle({3, 3}, {0, 0}, {4, 0}, {0, 3}));
    auto square = GeometryHelper::ConvexHull({{0, 0}, {2, 2}, {1, 1}, {2, 0}, {0, 2}});
    EXPECT_EQ(square.size(), 4u);
    EXPECT_EQ(std::set<float>({square[0].x, square[1].x, square[2].x}), std::set<float>({0, 2}));
    GeometryHelper::Points points{{0, 0, 0}, {10, 5, 0}};
    GeometryHelper::Rescale(points, 100);
    EXPECT_EQ(points[1], Vector3(100, 50, 0));
}

TEST(BoardQueriesTest, APlaceOutsideThePictureIsTold) {
    Mesh picture;
    picture.SetVertices({{-10, -10, 0}, {10, -10, 0}, {0, 10, 0}});
    EXPECT_EQ(BoardQueries::ScaleForPositionToBeInsidePolygon(picture, {0, 5}), 1);
    EXPECT_EQ(BoardQueries::ScaleForPositionToBeInsidePolygon(picture, {0, 20}), 2);
    EXPECT_EQ(BoardQueries::MaxEdgeVertices(1, 3, 2), std::pair(1, 2));
}

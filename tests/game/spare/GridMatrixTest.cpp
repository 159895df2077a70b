#include "game/spare/GridMatrix.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using namespace Game;
using namespace Engine;

TEST(GridMatrixTest, FillsRowsOneAfterTheOther) {
    GridMatrix grid(3, 3);
    grid.SetBigCell(1, 0, 7);
    grid.AddElement(1);
    grid.AddElement(2);
    EXPECT_EQ(grid.GetElementPosition(7), (GridMatrix::Place{1, 0}));
    EXPECT_EQ(grid.GetElementPosition(2), (GridMatrix::Place{0, 1}));
    EXPECT_EQ(grid.GetElementPosition(3), (GridMatrix::Place{-1, -1}));
    EXPECT_EQ(grid.GetNumberOfRows(), 2);
    EXPECT_THROW(grid.SetBigCell(2, 1, 5), IndexOutOfRangeError);
    for (int i = 10; i < 20; i++) grid.AddElement(i);
    EXPECT_EQ(grid.GetNumberOfRows(), -1);
}

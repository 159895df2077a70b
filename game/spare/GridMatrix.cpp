#include "game/spare/GridMatrix.h"

#include <algorithm>

#include "engine/core/Errors.h"

namespace Game {

std::size_t GridMatrix::IndexOf(int column, int row) const {
    if (column < 0 || column >= width || row < 0 || static_cast<std::size_t>(row) * width >= cells.size())
        throw Engine::IndexOutOfRangeError(
            "There is no place " + std::to_string(column) + ", " + std::to_string(row) + " in the grid.");
    return static_cast<std::size_t>(row) * width + column;
}

void GridMatrix::AddElement(int index) {
    if (auto free = std::find_if(cells.begin(), cells.end(), [](int cell) { return cell < 0; }); free != cells.end())
        *free = index;
}

GridMatrix::Place GridMatrix::GetElementPosition(int index) const {
    auto found = std::find(cells.begin(), cells.end(), index);
    if (found == cells.end()) return {-1, -1};
    int place = static_cast<int>(found - cells.begin());
    return {place % width, place / width};
}

int GridMatrix::GetNumberOfRows() const {
    if (width == 0) return 0;
    for (auto row = cells.begin(); row != cells.end(); row += width)
        if (std::all_of(row, row + width, [](int cell) { return cell < 0; }))
            return static_cast<int>(row - cells.begin()) / width;
    return -1;
}

}

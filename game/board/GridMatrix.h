#pragma once

#include <vector>

namespace Game {

// Places for numbers from 0 on, in rows that are filled one after the other. A free place holds -1.
class GridMatrix {
public:
    struct Place {
        int column, row;
        bool operator==(const Place&) const = default;
    };

    GridMatrix(int width, int capacity) : width(width), cells(static_cast<std::size_t>(width) * capacity, -1) {}

    bool IsFreeCell(int column, int row) const { return GetCell(column, row) < 0; }
    int GetCell(int column, int row) const { return cells[IndexOf(column, row)]; }
    void SetCell(int column, int row, int value) { cells[IndexOf(column, row)] = value; }
    // One that is two places wide.
    void SetBigCell(int column, int row, int value) { SetCell(column + 1, row, value), SetCell(column, row, value); }
    // Takes the first free place; nothing happens without one.
    void AddElement(int index);
    // (-1, -1) for what isn't there.
    Place GetElementPosition(int index) const;
    // The first row that is quite free, -1 when none is.
    int GetNumberOfRows() const;

private:
    // Throws IndexOutOfRangeError.
    std::size_t IndexOf(int column, int row) const;
    int width;
    std::vector<int> cells;
};

}

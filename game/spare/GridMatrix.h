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
    // Fills this place and the one to its right.
    void SetBigCell(int column, int row, int value) {
        SetCell(column + 1, row, value);
        SetCell(column, row, value);
    }
    // Takes the first free place; nothing happens without one.
    void AddElement(int index);
    // Where a number lies; (-1, -1) when it isn't there.
    Place GetElementPosition(int index) const;
    // The index of the first empty row, -1 when there is none.
    int GetNumberOfRows() const;

private:
    // Throws IndexOutOfRangeError.
    std::size_t IndexOf(int column, int row) const;
    int width;
    std::vector<int> cells;
};

}

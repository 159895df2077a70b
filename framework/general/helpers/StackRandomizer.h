#pragma once

#include <vector>

namespace Modules::General {

// Picks random numbers and leaves out those it has picked most recently.
class StackRandomizer {
public:
    StackRandomizer(int count, int stackSize) : StackRandomizer(0, count, stackSize) {}
    // Of the numbers from `start` on. At least one of them can always be picked.
    StackRandomizer(int start, int count, int stackSize);
    int GetRandomIndex();

private:
    int stackSize;
    std::vector<int> objects, stack;
};

}

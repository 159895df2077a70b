#pragma once

#include <vector>

namespace Modules::General {

// Picks random numbers and leaves out those it has picked most recently.
class StackRandomizer {
public:
    StackRandomizer(int count, int stackSize) : StackRandomizer(0, count, stackSize) {}
    // Picks among `count` numbers from `start` on and remembers so many picks that one number is always left.
    StackRandomizer(int start, int count, int stackSize);
    int GetRandomIndex();

private:
    int stackSize;
    std::vector<int> objects, stack;
};

}

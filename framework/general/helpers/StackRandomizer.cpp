/*
 * Draws a random number from those not among the latest picks, which are kept in a list with the
 * oldest first.
 */
#include "framework/general/helpers/StackRandomizer.h"

#include <algorithm>
#include <numeric>

#include "framework/general/helpers/ArrayExtension.h"

namespace Modules::General {

// With a count of 5 and a stackSize of 10, only 4 picks are remembered, which leaves one number
// free.
StackRandomizer::StackRandomizer(int start, int count, int stackSize)
    : stackSize(std::min(stackSize, count - 1)), objects(count) {
    std::iota(objects.begin(), objects.end(), start);
}

int StackRandomizer::GetRandomIndex() {
    std::vector<int> free;
    std::copy_if(objects.begin(), objects.end(), std::back_inserter(free),
        [&](int object) { return std::find(stack.begin(), stack.end(), object) == stack.end(); });
    stack.push_back(ArrayExtension::RandomObject(free));
    int chosen = stack.back();
    if (static_cast<int>(stack.size()) > stackSize) stack.erase(stack.begin());
    return chosen;
}

}

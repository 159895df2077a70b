/*
 * Draws its numbers from one 64-bit Mersenne Twister behind a mutex, made on first use from
 * random_device. Both Range functions and Value go through Bits, so the same Seed and the same
 * order of calls repeat them.
 */
#include "engine/core/Random.h"

#include <mutex>
#include <random>

namespace Engine {

namespace Random {

namespace {
std::mutex lock;
std::mt19937_64& Generator() {
    static std::mt19937_64 generator(std::random_device{}());
    return generator;
}
}

void Seed(std::uint64_t seed) {
    std::lock_guard guard(lock);
    Generator().seed(seed);
}

std::uint64_t Bits() {
    std::lock_guard guard(lock);
    return Generator()();
}

int Range(int minimum, int maximum) {
    if (minimum == maximum) return minimum;
    std::int64_t first = minimum, length = std::int64_t(maximum) - minimum;
    // With swapped ends the first one still counts, the second doesn't.
    if (length < 0) {
        // Ends 5 and 2 give first 3 and length 3: 3 to 5.
        first = std::int64_t(maximum) + 1;
        length = -length;
    }
    return static_cast<int>(first + static_cast<std::int64_t>(Bits() % static_cast<std::uint64_t>(length)));
}

// 24 bits fit a float exactly.
float Value() { return static_cast<float>(Bits() >> 40) / 16777215.0f; }
float Range(float minimum, float maximum) { return minimum + (maximum - minimum) * Value(); }

}

}

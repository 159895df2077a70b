#pragma once

#include <cstdint>

// The game's chance. Seeded by the clock, or by a test that wants the same game twice.
namespace Engine::Random {

void Seed(std::uint64_t seed);
// From minimum to maximum, which itself never comes, and which may also be the lower one; the minimum when both are
// equal.
int Range(int minimum, int maximum);
// Both ends included.
float Range(float minimum, float maximum);
float Value(); // 0 to 1
std::uint64_t Bits();

}

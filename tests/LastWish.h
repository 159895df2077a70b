#pragma once

#include <gtest/gtest.h>
#include <random>
#include <string>

// What somebody wished last is what happens, whatever he had wished before, whoever is still to answer, and whatever
// was interrupted. A subject is made twice: one lives through something, the other hears the last wish only, and both
// have to end alike. It has three methods:
//     void Live(std::mt19937& chance);    a call, an answer, some time
//     void Wish();                        the last wish, which is the same each time
//     std::string Outcome();              what comes of it
template <class Subject> void ExpectTheLastWishCounts(int rounds = 300) {
    for (int round = 0; round < rounds; round++) {
        std::mt19937 chance(round);
        auto outcome = [&](int steps) {
            Subject subject;
            for (int step = 0; step < steps; step++) subject.Live(chance);
            subject.Wish();
            return subject.Outcome();
        };
        ASSERT_EQ(outcome(1 + round % 12), outcome(0)) << "round " << round;
    }
}

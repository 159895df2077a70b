#pragma once

#include <functional>
#include <string>

// Measures something of the game against something plain in the same run, since machines differ and are noisy.
struct Comparison {
    // `most` is how many times as long as the plain thing ours may take. Both functions do the same amount of work.
    Comparison(std::string name, double most, std::function<void()> prepare, std::function<void()> ours,
        std::function<void()> plain);
};

// The same of the memory that a process needs at most. Each function has a fresh one to itself.
struct MemoryComparison {
    MemoryComparison(std::string name, double most, std::function<void()> ours, std::function<void()> plain);
};

// The same of the processor time that something takes second by second. Each function has a fresh process to itself, in
// which it never returns, and calls BeginMeasuring when it has got going.
struct ProcessorComparison {
    ProcessorComparison(std::string name, double most, std::function<void()> ours, std::function<void()> plain);
};
void BeginMeasuring();

// Keeps the compiler from leaving out work whose result nobody reads.
template <class T> void Keep(const T& value) { asm volatile("" : : "r,m"(value) : "memory"); }

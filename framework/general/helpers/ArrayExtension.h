#pragma once

#include <algorithm>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/Random.h"
#include "framework/general/CustomDebug.h"

// What lists are often asked for. An empty list answers with the element type's default value.
namespace Modules::General::ArrayExtension {

template <class T> T FirstObject(const std::vector<T>& list) { return list.empty() ? T() : list.front(); }
template <class T> T LastObject(const std::vector<T>& list) { return list.empty() ? T() : list.back(); }

// A random range answers a number from its first argument up to, but not including, its second one.
constexpr auto EngineRange = [](int minimum, int maximum) { return Engine::Random::Range(minimum, maximum); };

template <class T, class Range = decltype(EngineRange)> T RandomObject(const std::vector<T>& list, Range range = EngineRange) {
    return list.empty() ? T() : list[range(0, static_cast<int>(list.size()))];
}

template <class T, class Range = decltype(EngineRange)> void Shuffle(std::vector<T>& list, Range range = EngineRange) {
    for (int left = static_cast<int>(list.size()); left > 1;) {
        int chosen = range(0, left--);
        std::swap(list[chosen], list[left]);
    }
}

// Elements of different places, in random order: at least one, at most all.
template <class T> std::vector<T> RandomObjects(std::vector<T> list, int count) {
    Shuffle(list);
    list.resize(std::min<std::size_t>(std::max(count, 1), list.size()));
    return list;
}

// What only one of the lists contains: first that of `a`, then that of `b`.
template <class T> std::vector<T> Diff(const std::vector<T>& a, const std::vector<T>& b) {
    std::vector<T> result;
    auto addMissing = [&](const std::vector<T>& from, const std::vector<T>& other) {
        std::copy_if(from.begin(), from.end(), std::back_inserter(result), [&](const T& element) { return std::find(other.begin(), other.end(), element) == other.end(); });
    };
    addMissing(a, b), addMissing(b, a);
    return result;
}

// Brings a buffer to a length. Unless it fits already, all its elements become default values.
template <class T> void EnsureLength(std::vector<T>& array, int length, bool atLeast = false) {
    int current = static_cast<int>(array.size());
    if (atLeast ? current < length : current != length) array.assign(length, T());
}

// Puts the element at a place, at the nearest one when there is no such place. False when the list contains it already.
template <class T> bool InsertExclusive(std::vector<T>& list, int index, const T& element) {
    if (std::find(list.begin(), list.end(), element) != list.end()) return false;
    list.insert(list.begin() + std::clamp(index, 0, static_cast<int>(list.size())), element);
    return true;
}

template <class T> void DeleteArrayElement(std::vector<T>& array, int index) {
    if (index < 0 || index >= static_cast<int>(array.size())) CustomDebug::LogWarning("invalid index in DeleteArrayElement: " + std::to_string(index));
    else array.erase(array.begin() + index);
}

// The element at a place in the order in which the set is read; walks there.
template <class T> T ItemAtIndexLinear(const std::unordered_set<T>& set, int index) {
    return index < 0 || index >= static_cast<int>(set.size()) ? T() : *std::next(set.begin(), index);
}

}

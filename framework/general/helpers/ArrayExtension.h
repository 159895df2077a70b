#pragma once

#include <algorithm>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"

// What lists are often asked for. An empty list answers with the element type's default value.
namespace Modules::General::ArrayExtension {

template <class T> T FirstObject(const std::vector<T>& list) { return list.empty() ? T() : list.front(); }
template <class T> T LastObject(const std::vector<T>& list) { return list.empty() ? T() : list.back(); }

// A random range answers a number from its first argument up to, but not including, its second one.
constexpr auto EngineRange = [](int minimum, int maximum) { return Engine::Random::Range(minimum, maximum); };

template <class T, class Range = decltype(EngineRange)>
T RandomObject(const std::vector<T>& list, Range range = EngineRange) {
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
        std::copy_if(from.begin(), from.end(), std::back_inserter(result),
            [&](const T& element) { return std::find(other.begin(), other.end(), element) == other.end(); });
    };
    addMissing(a, b);
    addMissing(b, a);
    return result;
}

template <class T> std::vector<T> RemoveAt(std::vector<T> array, int index) {
    if (index >= 0 && index < static_cast<int>(array.size())) array.erase(array.begin() + index);
    return array;
}

// Whether two lists of objects are the same; places where the first one has none, or a destroyed one, don't count.
template <class T> bool ArrayEqual(const std::vector<Engine::Ref<T>>& a, const std::vector<Engine::Ref<T>>& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
        [](const auto& own, const auto& other) { return !own || own == other; });
}
// A missing object is contained nowhere.
template <class T> bool ArrayContains(const std::vector<Engine::Ref<T>>& array, Engine::Ref<T> value) {
    return value && std::find(array.begin(), array.end(), value) != array.end();
}

// A value, or what a function answers, which may take the place.
template <class T, class Source, class... Place> T Take(Source& source, Place... place) {
    if constexpr (std::is_invocable_v<Source, Place...>)
        return source(place...);
    else if constexpr (std::is_invocable_v<Source>)
        return source();
    else
        return source;
}

// Sets every element to a value, or to what a function answers, which may take the element's index.
template <class T, class Source> std::vector<T>& FillWith(std::vector<T>& array, Source source) {
    for (int i = 0; i < static_cast<int>(array.size()); i++) array[i] = Take<T>(source, i);
    return array;
}
// The same for rows of one length, column after column; the function may take the row and the column.
template <class T, class Source>
std::vector<std::vector<T>>& FillWith(std::vector<std::vector<T>>& rows, Source source) {
    for (std::size_t column = 0; !rows.empty() && column < rows[0].size(); column++)
        for (std::size_t row = 0; row < rows.size(); row++)
            rows[row][column] = Take<T>(source, static_cast<int>(row), static_cast<int>(column));
    return rows;
}
// Empties the list and adds as many elements, one after the other.
template <class T, class Source> std::vector<T>& InitWith(std::vector<T>& list, Source source, int count) {
    list.clear();
    for (int i = 0; i < count; i++) list.push_back(Take<T>(source, i));
    return list;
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

template <class T> bool AddExclusive(std::vector<T>& list, const T& element) {
    return InsertExclusive(list, static_cast<int>(list.size()), element);
}
template <class T> void AddRangeExclusive(std::vector<T>& list, const std::vector<T>& elements) {
    for (const T& element : elements) AddExclusive(list, element);
}

// Goes through the elements until the function answers true.
template <class Sequence, class Function> void ForEach(const Sequence& sequence, Function isLast) {
    for (const auto& element : sequence)
        if (isLast(element)) return;
}

template <class T> void DeleteArrayElement(std::vector<T>& array, int index) {
    if (index < 0 || index >= static_cast<int>(array.size()))
        Engine::Log::Warning("invalid index in DeleteArrayElement: " + std::to_string(index));
    else
        array.erase(array.begin() + index);
}

// The element at a place in the order in which the set is read; walks there.
template <class T> T ItemAtIndexLinear(const std::unordered_set<T>& set, int index) {
    return index < 0 || index >= static_cast<int>(set.size()) ? T() : *std::next(set.begin(), index);
}

}

// A list as a queue. An empty one throws.
namespace Modules::General::ListExtensions {

template <class T> void Enqueue(std::vector<T>& list, T item) { list.push_back(std::move(item)); }
template <class T> const T& Peek(const std::vector<T>& list) {
    if (list.empty()) throw Engine::ArgumentOutOfRangeError("index");
    return list.front();
}
template <class T> T Dequeue(std::vector<T>& list) {
    T item = Peek(list);
    list.erase(list.begin());
    return item;
}

}

#pragma once

#include <span>

#include "engine/core/Encoding.h"
#include "engine/core/Type.h"

// Described values as few bytes, for files that are written often. Shared records stay shared, and may be of derived
// types; members that a later version has added keep their defaults, those it has dropped are passed over.
namespace Engine::Binary {

Bytes Write(const Type& type, const void* value);
// Throws FormatError for damaged bytes; the value is then partly filled.
void Read(const Type& type, void* value, std::span<const std::uint8_t> bytes);

// The class of a written record; null for what is no record, and for a class that the program doesn't know.
const Type* TypeIn(std::span<const std::uint8_t> bytes);

template <class T> Bytes Write(const T& value) { return Write(TypeOf<T>(), &value); }
template <class T> T Read(std::span<const std::uint8_t> bytes) {
    T value{};
    Read(TypeOf<T>(), &value, bytes);
    return value;
}

}

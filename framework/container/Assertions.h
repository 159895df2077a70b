#pragma once

#include <optional>
#include <source_location>
#include <string>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"

namespace Modules::Halvex::Assertions {

class AssertionException : public Engine::Error {
public:
    AssertionException(const std::string& message, std::source_location place) : Error(message), place(place) {}
    // The file and line of the failed check.
    std::string StackTrace() const;

private:
    std::source_location place;
};

// Each check throws the caller's message when there is one, else says what it expected. Those that are off do nothing.
template <bool IsOn> class Checks {
public:
    using Message = std::optional<std::string>;
    using Place = std::source_location;

    static void IsTrue(bool condition, Message message = {}, Place place = Place::current()) {
        if (!condition) Fail(std::move(message), "true", "false", place);
    }
    template <class T> static void IsNull(const T* object, Message message = {}, Place place = Place::current()) {
        if (object) Fail(std::move(message), "null", Engine::TypeOf<T>().FullName(), place);
    }
    static void IsNotNull(const void* object, Message message = {}, Place place = Place::current()) {
        if (!object) Fail(std::move(message), "not null", "null", place);
    }
    static void AreEquals(int actual, int expected, Message message = {}, Place place = Place::current()) {
        if (actual != expected) Fail(std::move(message), std::to_string(expected), std::to_string(actual), place);
    }
    static void Throw([[maybe_unused]] Message message = {}, [[maybe_unused]] Place place = Place::current()) {
        if constexpr (IsOn)
            throw AssertionException(message.value_or("Assertion exception was thrown explicitly."), place);
    }

private:
    static void Fail(Message message, const std::string& expected, const std::string& actual, Place place) {
        Throw(message ? std::move(message)
                      : "Assertion exception.\nExpected: '" + expected + "'\nBut was: '" + actual + "'",
            place);
    }
};

// This check works in every build.
using Assert = Checks<true>;

}

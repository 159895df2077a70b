#include "framework/general/Assertions.h"

namespace Modules::General::Assertions {

std::string AssertionException::StackTrace() const {
    return std::string("  at ") + place.function_name() + " in " + place.file_name() + ":" + std::to_string(place.line()) + "\n";
}

void Assert::Throw([[maybe_unused]] Message message, [[maybe_unused]] Place place) {
#ifndef NDEBUG
    throw AssertionException(message.value_or("Assertion exception was thrown explicitly."), place);
#endif
}

void Assert::Fail(Message message, const std::string& expected, const std::string& actual, Place place) {
    Throw(message ? std::move(message) : "Assertion exception.\nExpected: '" + expected + "'\nBut was: '" + actual + "'", place);
}

}

#include "framework/container/Assertions.h"

namespace Modules::Halvex::Assertions {

std::string AssertionException::StackTrace() const {
    return std::string("  at ") + place.function_name() + " in " + place.file_name() + ":" +
        std::to_string(place.line()) + "\n";
}

}

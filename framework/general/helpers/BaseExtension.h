#pragma once

#include <algorithm>

#include "engine/core/Errors.h"
#include "framework/general/abstraction/AbTests.h"

namespace Modules::General::BaseExtension {

// Every value of a described enumeration, the smallest first.
template <class T> std::vector<T> GetEnumValues() {
    std::vector<T> values;
    for (const auto& [name, value] : Engine::TypeOf<T>().Values()) values.push_back(static_cast<T>(value));
    std::sort(values.begin(), values.end());
    return values;
}

// Reads a version such as "1.2.3"; throws for a text that is none.
inline Abstraction::SystemVersion ToVersion(std::string_view text) {
    if (auto version = Abstraction::SystemVersion::FromText(text)) return *version;
    throw Engine::FormatError("'" + std::string(text) + "' is no version.");
}

}

#pragma once

#include <string>

#include "engine/core/Type.h"

namespace Engine {

// The name of a described enumeration's value; its number when it has none.
template <class Enumeration> std::string NameOf(Enumeration value) {
    for (const auto& [name, each] : TypeOf<Enumeration>().Values())
        if (each == static_cast<std::int64_t>(value)) return name;
    return std::to_string(static_cast<std::int64_t>(value));
}

}

#pragma once

#include <string>

#include "engine/core/Type.h"

namespace Modules::Halvex::TypeNameHelper {

// A type's name as messages show it: "Garden.Bed`1" as "Garden.Bed<int>", lists as "List<int>", arrays as "int[]",
// plain types by their short names.
std::string GetTypeDisplayName(const Engine::Type& type, bool fullName = true);
// The name of an object's real type, described or not.
std::string GetTypeDisplayName(const std::type_info& info);
template <class T> std::string GetTypeDisplayName(bool fullName = true) {
    return GetTypeDisplayName(Engine::TypeOf<T>(), fullName);
}

}

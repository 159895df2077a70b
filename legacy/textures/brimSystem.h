#pragma once

#include <string>

// Which set of pictures and fonts the toolkit draws with.
namespace Modules::Legacy::brimSystem {

// Begins the names of what the toolkit makes by itself.
inline constexpr const char* InternalResourcePrefix = "brimInternal$.";

// "1x", "2x" or "4x".
const std::string& CurrentPlatform();
// For the start of the program, before anything is loaded.
void SetCurrentPlatform(std::string name);
// Whether it is the set for dense screens, whose measures are twice as large.
inline bool IsRetina() { return CurrentPlatform() == "4x"; }

}

#pragma once

#include <filesystem>

#include "tools/sounds/Wave.h"

namespace Sounds {

// Both throw std::runtime_error when the file can't be written or read whole.
void Write(const std::filesystem::path& path, const Wave& wave, float quality);
Wave Read(const std::filesystem::path& path);

}

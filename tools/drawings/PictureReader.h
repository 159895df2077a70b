#pragma once
#include <filesystem>

#include "tools/drawings/Picture.h"

namespace Drawings {

// Reads a picture's description; README.md lists its words. Throws std::runtime_error with the line that is wrong.
Picture ReadPicture(const std::filesystem::path& file);

} // namespace Drawings

#pragma once

#include <filesystem>

namespace Baker {

// Makes the game's pictures and collections from a folder of drawings, in place of those that are there. False when a
// drawing can't be used, which is left out, and when there is none, which changes nothing. The log says why.
bool Bake(const std::filesystem::path& drawings, const std::filesystem::path& resources);

}

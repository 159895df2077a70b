#pragma once

#include <string>

#include "engine/core/Encoding.h"

namespace Phone {

// Puts a picture or a film where the player looks for his own, and tells him where. Without a name it has the game's,
// and the second of a name gets a number. Answers the file; empty on failure.
std::string Keep(const Engine::Bytes& content, const std::string& name, const std::string& ending);

}

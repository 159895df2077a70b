#pragma once

#include <string>

#include "engine/core/Encoding.h"

namespace Phone {

// Puts a picture or a film where the player looks for his own, and tells him where. Answers the file; empty on failure.
std::string Keep(const Engine::Bytes& content, const std::string& ending);

}

#pragma once

#include <string>

namespace Game {

// Plays a sound that is heard every few seconds, each time a little louder or softer, and higher or lower by at most
// this part of its pitch.
void PlayVaried(const std::string& key, float pitchRange);

}

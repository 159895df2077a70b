#pragma once

#include <atomic>

// Where the phone is.
namespace Phone::Region {

// Whether the desktop's time zone lies in the European Economic Area, or may lie there.
bool GuessIsInEurope();

// In the European Economic Area the game first asks for consent. Tests and the driver take the phone where they want.
inline std::atomic<bool> isInEurope = GuessIsInEurope();

}

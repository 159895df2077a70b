#pragma once

#include <atomic>

// Where the phone is.
namespace Phone::Region {

// Whether the phone is in the European Economic Area, where the game first asks for consent. Only tests and the driver
// take it there.
inline std::atomic<bool> isInEurope = false;

}

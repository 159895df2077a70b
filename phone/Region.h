#pragma once

#include <atomic>

// Where the phone is.
namespace Phone::Region {

// In the European Economic Area. It isn't, unless a test or the driver says so: there the game asks for consent first.
inline std::atomic<bool> isInEurope = false;

}

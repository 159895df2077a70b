#pragma once

#include <chrono>
#include <functional>

// A few threads beside the main one. Work that waits when the program ends is dropped.
namespace Engine::Workers {

void Post(std::function<void()> work);
// Posts the work after a real time.
void After(std::chrono::milliseconds time, std::function<void()> work);

// For runs that must go the same way every time: from the first call on, time only passes here, and everything that is
// due by then has run when this returns. Called between two frames.
void PassTime(std::chrono::nanoseconds time);

}

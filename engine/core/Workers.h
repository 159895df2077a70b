#pragma once

#include <chrono>
#include <functional>

// A few threads beside the main one. Work that waits when the program ends is dropped.
namespace Engine::Workers {

void Post(std::function<void()> work);
// Posts the work after a real time.
void After(std::chrono::milliseconds time, std::function<void()> work);

}

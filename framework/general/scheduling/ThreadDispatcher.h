#pragma once

#include <functional>

// Calls into the phone's Java side from any thread.
namespace Modules::General::ThreadDispatcher {

// Runs the callback at once. A thread that Java doesn't know yet is attached for this one call, whatever its end.
void CheckThreadAttach(const std::function<void()>& callback);

}

#pragma once

#include <functional>
#include <string>

#include "engine/core/Task.h"

// Which device this is.
namespace Modules::General::DeviceInfo {

std::string UUID();
std::string OperationSystemVersion();

// This installation's own name for the device: 40 letters that stay the same and don't tell the advertising identifier
// from which they were derived with the deployment's "device.salt". Without the one or the other they are random.
// Calls back with the name, at once when it is known.
void RequestDeviceId(std::function<void(const std::string&)> callback);
// The same as a task that looks for the answer every so many milliseconds.
Engine::Task<std::string> RequestDeviceIdAsync(int delay);

}

#pragma once

#include <functional>

// Whether the device is in the European Economic Area, where players must be asked for consent.
namespace Modules::Privacy::ZkEeaLocationManager {

// Answers on the plug-in's thread, and true when the plug-in can't be asked. Whoever asks while a question is out gets
// its answer.
void RequestIsEeaLocation(std::function<void(bool isInside)> callback);
bool IsLocationInEeaOrUnknown();
bool IsLocationReceived();

}

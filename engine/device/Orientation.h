#pragma once

#include <initializer_list>

// How the device is held, and which ways its screen turns along.
namespace Engine {

enum class DeviceOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

namespace Orientation {

// A desktop is held as its window is shaped, unless a test turns it.
DeviceOrientation OfDevice();
void TurnDevice(DeviceOrientation value);

// The ways the screen may turn by itself; none until the program names them.
void SetAllowed(std::initializer_list<DeviceOrientation> values);
bool IsAllowed(DeviceOrientation value);
bool IsAnyAllowed();

}

}

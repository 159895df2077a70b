#include "engine/device/Orientation.h"

#include <set>

#include "engine/device/Application.h"

namespace Engine::Orientation {

static DeviceOrientation turned = DeviceOrientation::Unknown;
static std::set<DeviceOrientation> allowed;

DeviceOrientation OfDevice() {
    if (turned != DeviceOrientation::Unknown) return turned;
    Vector2 screen = Application::ScreenSize();
    return screen.y < screen.x ? DeviceOrientation::LandscapeLeft : DeviceOrientation::Portrait;
}
void TurnDevice(DeviceOrientation value) { turned = value; }

void SetAllowed(std::initializer_list<DeviceOrientation> values) { allowed = values; }
bool IsAllowed(DeviceOrientation value) { return allowed.contains(value); }
bool IsAnyAllowed() { return !allowed.empty(); }

}

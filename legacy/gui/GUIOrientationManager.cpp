#include "legacy/gui/GUIOrientationManager.h"

#include "engine/device/Application.h"
#include "legacy/toolkit/ScreenSizing.h"

namespace Modules::Legacy {

DESCRIBED(GUIOrientationManager)

static GUILayouterRotationType ScreenOrientation() {
    Vector2 screen = Application::ScreenSize();
    return screen.y < screen.x ? GUILayouterRotationType::Landscape : GUILayouterRotationType::Portrait;
}

GUILayouterRotationType GUIOrientationManager::CurrentRotationType() {
    if (currentRotationType == GUILayouterRotationType::Both) currentRotationType = ScreenOrientation();
    return currentRotationType;
}

void GUIOrientationManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    CheckOrientation();
}

void GUIOrientationManager::CheckOrientation() {
    if (Orientation::IsAnyAllowed()) {
        DeviceOrientation device = Orientation::OfDevice();
        if (std::exchange(lastDeviceOrientation, device) == device || !Orientation::IsAllowed(device)) return;
        bool isUpright = device == DeviceOrientation::Portrait || device == DeviceOrientation::PortraitUpsideDown;
        return Rotate(isUpright ? GUILayouterRotationType::Portrait : GUILayouterRotationType::Landscape);
    }
    GUILayouterRotationType screen = ScreenOrientation();
    if (std::exchange(lastScreenOrientation, screen) != screen) Rotate(screen);
}

void GUIOrientationManager::Rotate(GUILayouterRotationType type) {
    auto settings = SizeHelperSettings::Instance();
    auto [smaller, larger] = std::minmax({settings->baseWidth, settings->baseHeight});
    bool isLandscape = type == GUILayouterRotationType::Landscape;
    settings->baseWidth = isLandscape ? larger : smaller;
    settings->baseHeight = isLandscape ? smaller : larger;
    currentRotationType = type;
    OnDeviceOrientationChanged(type);
}

}

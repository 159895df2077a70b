#pragma once

#include "engine/device/Orientation.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(GUILayouterRotationType, Both, Portrait, Landscape)

// Notices when the screen has been turned.
class GUIOrientationManager : public General::SingletonBehaviour<GUIOrientationManager> {
public:
    static inline EventOf<GUIOrientationManager, GUILayouterRotationType> OnDeviceOrientationChanged;
    static GUILayouterRotationType CurrentRotationType();

    void CheckOrientation();
    // Sizes are compared with the base screen turned the same way from then on.
    static void RotateToLandscape() { Rotate(GUILayouterRotationType::Landscape); }
    static void RotateToPortrait() { Rotate(GUILayouterRotationType::Portrait); }

protected:
    void OnAwake() override;
    void Update() override { CheckOrientation(); }

private:
    static void Rotate(GUILayouterRotationType type);
    static inline GUILayouterRotationType currentRotationType = GUILayouterRotationType::Both;
    Engine::DeviceOrientation lastDeviceOrientation = Engine::DeviceOrientation::Unknown;
    GUILayouterRotationType lastScreenOrientation = GUILayouterRotationType::Both;
    DESCRIBE(GUIOrientationManager, Engine::Component)
};

}

#include "game/common/TapticManager.h"

#include "engine/assets/Resources.h"
#include "platform/device/ZkVibrationManager.h"
#include "ui/controls/Buttons.h"

namespace Game {

DESCRIBED(TapticSettings)
DESCRIBED(TapticManager)

void TapticManager::OnEnable() { Listen(CustomButton::OnFelt, &TapticManager::PlayTaptic); }

void TapticManager::PlayTaptic(TapticEventType type) {
    if (!IsEnabled) return;
    if (!settings) settings = Engine::Resources::Load<TapticSettings>("Settings/Taptic");
    if (!settings) return;
    auto found = settings->TapticDictionary().find(type);
    if (found != settings->TapticDictionary().end()) Modules::General::ZkVibrationManager::PlayVibration(found->second);
}

}

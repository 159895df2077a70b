#include "game/common/TapticManager.h"

#include "engine/assets/Resources.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkVibrationManager.h"

namespace Game {

DESCRIBED(TapticSettings)
DESCRIBED(TapticManager)

void TapticManager::PlayTaptic(TapticEventType type) {
    if (!StatsManager::Instance()->CommonStats().IsTapticEnabled) return;
    if (!settings) settings = Engine::Resources::Load<TapticSettings>("Settings/Taptic");
    if (!settings) return;
    auto found = settings->TapticDictionary().find(type);
    if (found != settings->TapticDictionary().end()) Modules::General::ZkVibrationManager::PlayVibration(found->second);
}

}

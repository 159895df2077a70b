#include "game/play/pieces/BoosterHelperSettings.h"

#include <algorithm>

#include "game/common/Preference.h"

namespace Game {

DESCRIBED(BoosterHelpStateInfo)
DESCRIBED(BoosterHelperSettings)

static const Preference<int> StateIndex{"current_help_booster_state_index"};

int BoosterHelperSettings::CurrentStateIndex() const { return StateIndex; }
void BoosterHelperSettings::SetCurrentStateIndex(int value) {
    StateIndex = std::min(value, static_cast<int>(boosterHelpStateInfos.size()) - 1);
}
BoosterHelpStateInfo BoosterHelperSettings::CurrentStateInfo() const {
    if (boosterHelpStateInfos.empty()) return {};
    int index = CurrentStateIndex();
    return boosterHelpStateInfos[index >= 0 && index < static_cast<int>(boosterHelpStateInfos.size()) ? index : 0];
}

}

#include "game/app/DiskTrouble.h"

#include <algorithm>

#include "engine/device/Preferences.h"
#include "game/player/StorageManager.h"
#include "platform/device/ZkActivity.h"

namespace Game {

using Trouble = Engine::KeptFile::Trouble;

DESCRIBED(DiskTrouble)

void DiskTrouble::Update() {
    Trouble trouble =
        std::max(GameFramework::Core::StorageManager::CurrentTrouble(), Engine::Preferences::CurrentTrouble());
    bool& hasTold = trouble == Trouble::CantRead ? hasToldOfReading : hasToldOfWriting;
    if (trouble == Trouble::None || std::exchange(hasTold, true)) return;
    auto tell = [](const std::string& title, const std::string& message) {
        Modules::General::ZkActivity::ShowPopup(title, message, false, {{.label = "OK"}}, true);
    };
    if (trouble == Trouble::CantRead)
        tell("Your progress can't be read",
            "It is still on the disk, but what you do now won't be saved. Please close the game and start it again.");
    else if (trouble == Trouble::DiskFull)
        tell("The disk is full", "Play on: everything is saved as soon as there is room.");
    else
        tell("Nothing can be saved now", "Play on: everything is saved as soon as the disk lets the game write again.");
}

}

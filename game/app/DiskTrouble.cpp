#include "game/app/DiskTrouble.h"

#include <algorithm>

#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/device/KeptFile.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/Window.h"
#include "game/player/StorageManager.h"
#include "platform/device/ZkActivity.h"

namespace Game {

using Trouble = Engine::KeptFile::Trouble;

DESCRIBED(DiskTrouble)

static Trouble WorstTrouble() {
    return std::max(GameFramework::Core::StorageManager::CurrentTrouble(), Engine::Preferences::CurrentTrouble());
}

void DiskTrouble::OnEnable() { Listen(Engine::Application::OnQuitAsked, &DiskTrouble::WarnBeforeQuitting); }

void DiskTrouble::WarnBeforeQuitting(bool& mayQuit) {
    GameFramework::Core::StorageManager::Instance().Save();
    Engine::Preferences::Save();
    Trouble trouble = WorstTrouble();
    // What can't be read won't be saved however long he stays.
    if (trouble == Trouble::None || trouble == Trouble::CantRead) return;
    mayQuit = false;
    if (std::exchange(isWarning, true)) return; // it may still wait behind another popup
    hasToldOfWriting = true;
    Engine::Window::ComeToFront();
    using Index = Modules::General::ZkAndroidButtonOnPopup::ButtonIndex;
    auto stay = [self = Engine::Ref(this)] {
        Engine::MainThread::Post([self] {
            if (self) self->isWarning = false;
        });
    };
    Modules::General::ZkActivity::ShowPopup("Your pictures aren't saved yet",
        trouble == Trouble::DiskFull
            ? "The disk is full. Please make some room first. If you leave now, you lose your latest pieces."
            : "The game can't write to the disk. If you leave now, you lose your latest pieces.",
        false, {{"Stay", stay}, {"Leave", &Engine::Application::Quit, Index::Negative}}, true);
}

void DiskTrouble::Update() {
    Trouble trouble = WorstTrouble();
    bool& hasTold = trouble == Trouble::CantRead ? hasToldOfReading : hasToldOfWriting;
    if (trouble == Trouble::None || std::exchange(hasTold, true)) return;
    using Button = Modules::General::ZkAndroidButtonOnPopup;
    auto tell = [](const std::string& title, const std::string& message, std::vector<Button> buttons = {{"OK"}}) {
        Modules::General::ZkActivity::ShowPopup(title, message, false, buttons, true);
    };
    if (trouble == Trouble::CantRead)
        tell("Your progress can't be read",
            "It is still on the disk, but what you do now won't be saved. Please close the game and start it again.",
            {{"Close the game", &Engine::Application::Quit}, {"Play on", {}, Button::ButtonIndex::Negative}});
    else if (trouble == Trouble::DiskFull)
        tell("The disk is full", "You can keep playing. Everything is saved as soon as there is room.");
    else
        tell("Nothing can be saved now", "You can keep playing. Everything is saved as soon as the disk works again.");
}

}

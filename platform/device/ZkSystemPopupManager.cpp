/*
 * Guards the phone's popups behind an initialization flag and keeps callbacks by name for the
 * host. Initialize must come before the calls that show or hide a popup. CheckCallback and
 * PopUpManagerCallback don't test the flag; they share only the map of callbacks, where the first
 * stores an entry and the second takes it out.
 */
#include "platform/device/ZkSystemPopupManager.h"

#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "platform/device/ZkActivity.h"

namespace Modules::General {

static bool isInitialized = false;

static void CheckInitialized() {
    if (!isInitialized) throw Engine::InvalidOperationError(ZkSystemPopupManager::NoSystemPopupManagerText);
}

// The map is made at the first call, so it exists even if a static initializer elsewhere asks for
// it.
static std::map<std::string, ZkSystemPopupManager::Callback>& SendersCallback() {
    static std::map<std::string, ZkSystemPopupManager::Callback> callbacks;
    return callbacks;
}

void ZkSystemPopupManager::Initialize() { isInitialized = true; }

void ZkSystemPopupManager::ShowPopupWithoutButtons(const std::string& title, const std::string& message) {
    CheckInitialized();
    // Neither cancelable nor given a button, so the player has no button to close it with.
    ZkActivity::ShowPopup(title, message, false, {}, false);
}
void ZkSystemPopupManager::HidePopupWithoutButtons() { CheckInitialized(); }
void ZkSystemPopupManager::ShowPopUp(const std::string&, const std::string&, const std::string&, Callback) {
    CheckInitialized();
}
void ZkSystemPopupManager::ShowPopUpWithTwoButtons(
    const std::string&, const std::string&, const std::string&, const std::string&, Callback, Callback, bool, bool) {
    CheckInitialized();
}

std::string ZkSystemPopupManager::CheckCallback(Callback callback) {
    if (!callback) return {};
    std::string name = Engine::Guid::New().ToText();
    SendersCallback()[name] = std::move(callback);
    return name;
}

void ZkSystemPopupManager::PopUpManagerCallback(const std::string& name) {
    // The entry leaves the map before its callback runs. The callback may therefore add new
    // entries, and a second call with the same name finds nothing.
    if (auto found = SendersCallback().extract(name)) found.mapped()();
}

}

#include "services/analytics/privacy/AtTrackingManager.h"

#include "framework/general/debug/CustomDebug.h"
#include "framework/general/start/Services.h"

namespace Modules::Privacy {

DESCRIBED(AtTrackingManager)

std::shared_ptr<General::Abstraction::IAtTrackingManager> AtTrackingManager::Instance() {
    if (auto registered = General::Services::AtTrackingManager()) return registered;
    General::CustomDebug::LogWarning("Services.AtTrackingManager is null.");
    static auto fallback = std::make_shared<AtTrackingManager>();
    return fallback;
}

void AtTrackingManager::SetAuthorizationStatus(UserAuthorizationStatus value) {
    if (status == value) return;
    status = value;
    OnAuthorizationStatusChange(value);
}

void AtTrackingManager::Initialize(std::function<void()> onCompleteCallback) {
    SetAuthorizationStatus(UserAuthorizationStatus::NotDetermined);
    if (onCompleteCallback) onCompleteCallback();
}

}

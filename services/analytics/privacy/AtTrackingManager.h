#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "framework/general/abstraction/Privacy.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::Privacy {

using General::Abstraction::UserAuthorizationStatus;

// Whether the player lets advertisers follow him from program to program. This phone never asks, so it isn't determined
// unless somebody sets it.
class AtTrackingManager : public General::Abstraction::IAtTrackingManager, public General::IInitializableService {
public:
    static inline Engine::EventOf<AtTrackingManager> BeforeAuthorizationRequestStarted; // on phones that ask
    static inline Engine::EventOf<AtTrackingManager, UserAuthorizationStatus> OnAuthorizationRequestDone,
        OnAuthorizationStatusChange;
    static void RequestTrackingAuthorization() {}
    // For the host to tell what the player has answered to such a request.
    static void OnGetConversionData(UserAuthorizationStatus answer) { OnAuthorizationRequestDone(answer); }

    // The program's registered manager. Before there is one, a manager that only tells that nothing is determined.
    static std::shared_ptr<General::Abstraction::IAtTrackingManager> Instance();

    UserAuthorizationStatus AuthorizationStatus() const override {
        return status.value_or(UserAuthorizationStatus::NotDetermined);
    }
    void SetAuthorizationStatus(UserAuthorizationStatus value);
    bool IsIDFAAvailable() const { return status == UserAuthorizationStatus::Authorized; }

    void Initialize(std::function<void()> onCompleteCallback) override;
    void InitializeService(General::IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        Initialize(std::move(onComplete));
    }

private:
    std::optional<UserAuthorizationStatus> status;

    DESCRIBE(AtTrackingManager, (General::Abstraction::IAtTrackingManager, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::IAtTrackingManager>(type, -101);
    }
};

}

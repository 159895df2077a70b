#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/general/abstraction/Analytics.h"
#include "framework/general/start/InitializationStatus.h"
#include "services/analytics/SendingQueue.h"

namespace Modules::Analytics {

// The phone's attribution service, which tells where players come from. It starts once, and only after the player has
// been asked for consent.
namespace ZkAppsFlyerManager {

using General::InitializationStatus;
using General::Abstraction::EventParameters;

// Both are raised on the plug-in's thread.
inline Engine::EventOf<struct Raiser, InitializationStatus> OnAppsFlyerInit;
inline Engine::EventOf<struct Raiser> OnConversionDataReceived;

void SetUserConsent(bool isConsentAvailable);
// Quits the program when nobody has asked the player for consent. The developer's key is the deployment's
// "appsflyer.key".
void Initialize(const std::string& deviceId);
bool IsInitializationStarted();
// How the start ends, whoever has asked for it.
Engine::Task<InitializationStatus> Started();
void LogRichEvent(const std::string& eventName, const EventParameters& parameters);
void LogEvent(const std::string& eventName, const std::string& value);
std::string GetAppsFlyerUID();
// Through which advertisement the player came; a fixed name for those who came by themselves.
std::string GetCampaignName();
void SetCustomerUserId(const std::string& customerUserId);

// Tell the service that another game was promoted here, at the deployment's addresses "appsflyer.impression" and
// "appsflyer.click". Empty values are left out. The callback hears whether it was taken.
using LinkParameters = std::vector<std::pair<std::string, std::string>>;
void TrackCrossPromoImpression(
    const std::string& appId, const LinkParameters& parameters, std::function<void(bool)> callback = {});
void TrackCrossPromoClick(
    const std::string& appId, const LinkParameters& parameters, std::function<void(bool)> callback = {});

}

class AppsFlyerAnalyticsServiceImplementor : public General::Abstraction::IAnalyticsService {
public:
    bool IsAsyncWorkAvailable() const override { return true; }
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    void SetDeviceId(const std::string& userId) override { deviceId = userId; }
    void SetUserConsent(bool isGiven) override { ZkAppsFlyerManager::SetUserConsent(isGiven); }
    void Initialize() override;
    // A worker sends the events, in their order.
    void SendEvent(const std::string& eventName, const General::Abstraction::EventParameters& parameters) override;
    std::string GetAppsFlyerUID() const { return ZkAppsFlyerManager::GetAppsFlyerUID(); }
    void TrackCrossPromoImpression(const std::string& appId, const ZkAppsFlyerManager::LinkParameters& parameters,
        std::function<void(bool)> callback = {}) {
        ZkAppsFlyerManager::TrackCrossPromoImpression(appId, parameters, std::move(callback));
    }
    void TrackCrossPromoClick(const std::string& appId, const ZkAppsFlyerManager::LinkParameters& parameters) {
        ZkAppsFlyerManager::TrackCrossPromoClick(appId, parameters);
    }

private:
    std::string deviceId;
    SendingQueue events;
    Engine::Object life; // the start may end when the service has gone
    DESCRIBE(AppsFlyerAnalyticsServiceImplementor, (General::Abstraction::IAnalyticsService))
};

}

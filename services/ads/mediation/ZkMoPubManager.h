#pragma once

#include "services/ads/mediation/ZkMoPubSettings.h"

namespace Modules::MoPub {

using General::Abstraction::AdActionResultType;
using General::Abstraction::AdReport;

ENUMERATION(
    MoPubConsentStatus, StatusUnknown, StatusDenied, StatusDoNotTrack, StatusPotentialWhitelist, StatusConsented)

// The mediation in the phone's plug-in. It keeps nothing here: every question goes to the phone.
class ZkMoPubManager {
public:
    // Load answers and closed advertisements are told on the main thread, everything else on the phone's.
    using AdEvent = Engine::EventOf<ZkMoPubManager, AdModule, const AdReport&>;
    static inline AdEvent OnAdRequested, OnAdRespond, OnMoPubAdShow, OnMoPubAdHide, OnMoPubAdClick, OnMoPubAdExpire;
    static inline Engine::EventOf<ZkMoPubManager, AdModule, const AdReport&, const std::string& /*json*/,
        float /*revenue*/>
        OnImpressionDataReceive;
    static inline Engine::EventOf<ZkMoPubManager, bool, AdActionResultType, const std::string& /*error*/>
        OnUserConsentStatusChange;
    static inline Engine::EventOf<ZkMoPubManager> OnUserConsentWindowShowed;

    // Whether the player lets advertisements be personal. To be called first: otherwise Initialize refuses, answers
    // false and quits the program.
    static void SetUserConsent(bool isConsentAvailable);
    static bool Initialize(const MoPubSettings& settings);
    static bool Initialize() { return Initialize(ZkMoPubSettings::Instance()->GetMoPubSettings()); }
    static bool InitializeWithABTestData(std::shared_ptr<const MoPubAbTestKeysData> data) {
        ZkMoPubSettings::Instance()->SetAbTestKeysData(std::move(data));
        return Initialize();
    }
    static inline std::atomic<MoPubConsentStatus> CurrentConsentStatus = MoPubConsentStatus::StatusUnknown;

    static bool IsAvailable(AdModule module);
    // False when there is nothing to show (any more); then no event follows.
    static bool Show(AdModule module);
    static void HideBanner();
    static std::string SDKVersion();

private:
    static void SetCallbacks();
    static void OnImpression(int module, std::string json, std::string id);
    static void OnConsentStatusChanged(int number, int result, std::string error);

    static inline bool isConsentSpecified = false;
};

}

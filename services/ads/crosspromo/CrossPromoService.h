#pragma once

#include "services/ads/crosspromo/AdSource.h"
#include "services/ads/crosspromo/CrossPromoAbTestData.h"
#include "services/ads/crosspromo/CrossPromoSettings.h"

namespace CrossPromo {

using Modules::General::Abstraction::IAdvertisingNecessaryInfo;
using Modules::General::Abstraction::ICrossPromoTracker;

// Advertises the maker's other games inside this one. For the main thread.
class CrossPromoService {
public:
    static CrossPromoService& Instance();

    // These are raised in a later frame than what they tell of.
    Engine::EventOf<CrossPromoService, AdType> AdAvailable, AdStarted;
    Engine::EventOf<CrossPromoService, AdType, const AdImpressionResult&> AdClosed;

    // The game's facts, remote values and the tracker are needed: without one of them it throws NullReferenceError.
    // Without its deployment settings it stays off, and everything answers "not supported". The server is asked once
    // the tracker knows the campaign that brought the player.
    void Initialize(const CrossPromoSettings& settings, std::shared_ptr<IAdvertisingNecessaryInfo> gameData,
        std::shared_ptr<CrossPromoAbTestData> abTestData, std::shared_ptr<ICrossPromoTracker> tracker);
    bool IsInitialized() const { return apiClient != nullptr; }
    ConnectionStatus Status() const { return apiClient ? apiClient->Status() : ConnectionStatus::Disconnected; }
    void Connect();
    void Disconnect();

    std::shared_ptr<AdSource> GetAdSource(AdType type) const;
    std::shared_ptr<AdSource> GetAdSource(std::string_view identifier) const; // whatever its case
    bool IsAdAvailable(AdType type) const;
    void ShowAd(AdType type, const std::string& placement, ImpressionCallback callback = {});
    // The type's name is the placement.
    void ShowAd(AdType type, ImpressionCallback callback = {});
    void ReloadWaterfall();

    const std::shared_ptr<IAdvertisingNecessaryInfo>& GameData() const { return gameData; }
    const std::shared_ptr<CrossPromoAbTestData>& AbTestData() const { return abTestData; }
    const std::shared_ptr<ICrossPromoTracker>& Tracker() const { return tracker; }

    void RaiseAdAvailableEvent(AdType type);
    void RaiseAdStartedEvent(AdType type);
    void RaiseAdClosedEvent(AdType type, const AdImpressionResult& result);

private:
    void OnAdSourcesConfigurationReceived(const AdSourcesConfiguration& configuration);
    static Task<> Reload(CrossPromoService* self, CancellationToken token);

    std::vector<std::shared_ptr<AdSource>> adSources;
    std::shared_ptr<ApiClient> apiClient;
    std::shared_ptr<ContentProvider> contentProvider;
    Engine::CancellationSource cancellation;
    std::shared_ptr<IAdvertisingNecessaryInfo> gameData;
    std::shared_ptr<CrossPromoAbTestData> abTestData;
    std::shared_ptr<ICrossPromoTracker> tracker;
    Engine::Listening listening;
    bool isDisconnected = false; // by the last wish; the campaign may become known later
};

}

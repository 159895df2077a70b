#include "services/ads/crosspromo/CrossPromoService.h"

#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/device/Application.h"
#include "framework/container/http/HttpPolicies.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

using Modules::Halvex::Http::TaskExtensions::PostToOnEngineThread;

CrossPromoService& CrossPromoService::Instance() {
    // Never destroyed: what it waits for may come until the very end.
    static auto& instance = *new CrossPromoService;
    return instance;
}

void CrossPromoService::Initialize(const CrossPromoSettings& settings,
    std::shared_ptr<IAdvertisingNecessaryInfo> newGameData, std::shared_ptr<CrossPromoAbTestData> newAbTestData,
    std::shared_ptr<ICrossPromoTracker> newTracker) {
    if (apiClient)
        return CrossPromoDebug::Log(
            CrossPromoDebug::Tags::CrossPromoService, "Cross-promo service is already initialized.");
    auto require = [](const auto& argument, const char* name) {
        if (!argument)
            throw Engine::NullReferenceError(
                std::string("Failed to initialize cross-promo service due to ") + name + " is null.");
    };
    require(gameData = std::move(newGameData), "IAdvertisingNecessaryInfo");
    require(abTestData = std::move(newAbTestData), "ICrossPromoAbTestData");
    require(tracker = std::move(newTracker), "CrossPromoTracker");
    tracker->Initialize();
    apiClient = settings.CreateApiClient();
    if (!apiClient) return;
    contentProvider = std::make_shared<ContentProvider>(Engine::Application::DataFolder() / "xpromo-cache", apiClient);
    if (!contentProvider->IsReady())
        return Engine::Log::Error("Cross-promotion is off: its content provider is not ready.");

    apiClient->AdSourcesConfigurationReceived += [this](std::shared_ptr<const AdSourcesConfiguration> configuration) {
        OnAdSourcesConfigurationReceived(*configuration);
    };
    apiClient->StatusChanged += [this](ConnectionStatus status) {
        if (status == ConnectionStatus::Connecting) cancellation = {};
        if (status != ConnectionStatus::Disconnecting) return;
        CrossPromoDebug::Log(CrossPromoDebug::Tags::CrossPromoService, "Disconnecting.");
        contentProvider->SaveContext();
        cancellation.Cancel();
        for (const auto& source : adSources) source->ShutdownLoadingCycle();
    };
    adSources = {std::make_shared<InterstitialAdSource>(), std::make_shared<InGameVideoAdSource>()};

    // Heard on the phone's thread, maybe at this very moment.
    listening.To(tracker->OnConversionDataReceived, [this] {
        listening.End();
        Engine::MainThread::Post([this] {
            if (!isDisconnected) Connect();
        });
    });
    if (!tracker->CampaignName().empty()) Connect();
}

void CrossPromoService::Connect() {
    isDisconnected = false;
    if (apiClient) apiClient->Connect();
}

void CrossPromoService::Disconnect() {
    if (!apiClient) return;
    isDisconnected = true;
    apiClient->Disconnect();
}

void CrossPromoService::OnAdSourcesConfigurationReceived(const AdSourcesConfiguration& configuration) {
    CrossPromoDebug::Log(CrossPromoDebug::Tags::CrossPromoService, "Ad sources configuration data received.");
    for (AdType type : configuration.AffectedAdTypes()) {
        auto source = GetAdSource(type);
        CrossPromoDebug::Log(
            CrossPromoDebug::Tags::CrossPromoService, "Received data for ad source of type: " + Engine::NameOf(type));
        source->Configure(configuration);
        source->StartLoadingCycle(contentProvider);
    }
}

std::shared_ptr<AdSource> CrossPromoService::GetAdSource(AdType type) const {
    for (const auto& source : adSources)
        if (source->Type() == type) return source;
    return nullptr;
}

std::shared_ptr<AdSource> CrossPromoService::GetAdSource(std::string_view identifier) const {
    for (const auto& source : adSources)
        if (Engine::Text::EqualIgnoringCase(source->Identifier(), identifier)) return source;
    return nullptr;
}

bool CrossPromoService::IsAdAvailable(AdType type) const {
    auto source = GetAdSource(type);
    return source && source->IsAdAvailable();
}

void CrossPromoService::ShowAd(AdType type, const std::string& placement, ImpressionCallback callback) {
    if (auto source = GetAdSource(type))
        source->ShowAd(placement, std::move(callback));
    else if (callback)
        callback({AdImpressionStatus::NotSupported, placement});
}

void CrossPromoService::ShowAd(AdType type, ImpressionCallback callback) {
    ShowAd(type, Engine::NameOf(type), std::move(callback));
}

void CrossPromoService::ReloadWaterfall() {
    CrossPromoDebug::Log(CrossPromoDebug::Tags::CrossPromoService, "ReloadWaterfall.");
    if (apiClient) Reload(this, cancellation.Token()).Forget();
}

Task<> CrossPromoService::Reload(CrossPromoService* self, CancellationToken token) {
    auto configuration = co_await self->apiClient->GetAdSourcesConfigurationAsync(token);
    if (!configuration || token.IsCancelled()) co_return;
    for (const auto& source : self->adSources) {
        source->Refresh(*configuration);
        source->StartLoadingCycle(self->contentProvider);
    }
}

void CrossPromoService::RaiseAdAvailableEvent(AdType type) {
    PostToOnEngineThread([this, type] { AdAvailable(type); });
}
void CrossPromoService::RaiseAdStartedEvent(AdType type) {
    PostToOnEngineThread([this, type] { AdStarted(type); });
}
void CrossPromoService::RaiseAdClosedEvent(AdType type, const AdImpressionResult& result) {
    PostToOnEngineThread([this, type, result] { AdClosed(type, result); });
}

}

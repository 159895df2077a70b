#include "services/ads/crosspromo/AdSource.h"

#include "engine/assets/Resources.h"
#include "engine/core/Enumeration.h"
#include "engine/device/Application.h"
#include "engine/scene/Instantiate.h"
#include "framework/container/http/HttpPolicies.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"
#include "services/ads/crosspromo/CrossPromoService.h"
#include "services/ads/crosspromo/InterstitialViewController.h"

namespace CrossPromo {

namespace TaskExtensions = Modules::Halvex::Http::TaskExtensions;
using std::string;

string AdImpressionResult::ToText() const {
    auto flag = [](bool value) { return string(value ? "True" : "False"); };
    return "Status = '" + Engine::NameOf(status) + "', Placement = " + placement + ", Watched = " + flag(isWatched) +
        ", Clicked = " + flag(isClicked);
}

void AdContent::SetImpressionResult(const AdImpressionResult& result) {
    for (const auto& callback : std::exchange(impressionCallbacks, {})) callback(result);
}

string AdSource::Identifier() const { return Engine::NameOf(adType); }

void AdSource::StartLoadingCycle(std::shared_ptr<ContentProvider> contentProvider) {
    if (isLoading && loadingCycleCancellation.Token().IsCancelled())
        throw Engine::InvalidOperationError("Cannot start loading cycle because it's shutting down.");
    if (std::exchange(isLoading, true)) return;
    CrossPromoDebug::Log("[" + Identifier() + " Director] Start loading cycle.");
    loadingCycleCancellation = {};
    RunLoadingCycle(shared_from_this(), std::move(contentProvider), loadingCycleCancellation.Token()).Forget();
}

void AdSource::ShutdownLoadingCycle() { loadingCycleCancellation.Cancel(); }

Task<> AdSource::RunLoadingCycle(
    std::shared_ptr<AdSource> self, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    constexpr int fullPause = 1000, failurePause = 2000;
    string name = "[" + self->Identifier() + "]";
    while (!token.IsCancelled()) {
        int pause = 0;
        if (self->IsAdAvailable()) {
            pause = fullPause;
        } else if (auto item = self->impressionQueue.GetNextItem()) {
            try {
                Task<AdContentRef> loading = LoadWithRetries(self, item, contentProvider, token);
                AdContentRef content = co_await loading;
                CrossPromoDebug::Log(name + " next ad content is available");
                self->nextAdContent = content;
                CrossPromoService::Instance().RaiseAdAvailableEvent(self->adType);
            } catch (...) {
                CrossPromoDebug::Log(name + " " + Engine::DescribeError(std::current_exception()));
                pause = failurePause;
            }
        } else {
            CrossPromoDebug::Log(name + " Impression queue is empty.");
            break;
        }
        Task<> wait = TaskExtensions::DelayWithoutException(pause, token);
        co_await wait;
    }
    CrossPromoDebug::Log(name + " Exit from loading cycle.");
    self->nextAdContent = self->currentAdContent = nullptr;
    self->isLoading = false;
}

Task<AdContentRef> AdSource::LoadWithRetries(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
    std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    constexpr int maxAttempts = 3;
    for (int attempts = 1;; attempts++) {
        Task<> reachable = TaskExtensions::WaitForInternetReachableAsync(token);
        co_await reachable;
        try {
            Task<AdContentRef> loading = self->LoadAdContentAsync(data, contentProvider, token);
            AdContentRef content = co_await loading;
            co_return content;
        } catch (const Engine::CancelledError&) {
            CrossPromoDebug::Log("[" + self->Identifier() + "] Cancel to download ad content.");
            throw;
        } catch (...) {
            CrossPromoDebug::Log("[" + self->Identifier() + "] Failed to download ad content.");
            if (attempts == maxAttempts) throw Engine::Error("Failed to request ad content.");
        }
        Task<> wait = Engine::Delay(self->retryPause * attempts, token);
        co_await wait;
    }
}

Task<ContentFile> AdSource::LoadFileAsync(string identifier, std::shared_ptr<ContentProvider> contentProvider,
    string url, string extension, CancellationToken token) {
    ContentFile file;
    if (url.starts_with("https://") || url.starts_with("http://")) {
        Task<ContentFile> loading = contentProvider->RequestFileAsync(url, extension, identifier, token);
        file = co_await loading;
    } else {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::AdSource,
            "Cross-Promo Type:[" + identifier + "] Extension:[" + extension + "] Url is null.");
    }
    co_return file;
}

AdContentRef AdSource::CheckoutAdContentToShow(const string& placement, ImpressionCallback callback) {
    if (IsShowing() || !IsAdAvailable()) {
        if (callback) callback({IsShowing() ? AdImpressionStatus::Busy : AdImpressionStatus::NotAvailable, placement});
        return nullptr;
    }
    currentAdContent = std::exchange(nextAdContent, nullptr);
    currentAdContent->placement = placement;
    currentAdContent->impressionCallbacks = {[self = weak_from_this()](const AdImpressionResult& result) {
        if (auto source = self.lock()) source->OnAdClosed(result);
    }};
    if (callback) currentAdContent->impressionCallbacks.push_back(std::move(callback));
    return currentAdContent;
}

void AdSource::ShowAd(const string& placement, ImpressionCallback callback) {
    AdContentRef content = CheckoutAdContentToShow(placement, std::move(callback));
    if (!content) return;
    CrossPromoService::Instance().RaiseAdStartedEvent(adType);
    ShowAdContent(placement, content);
}

void AdSource::OnAdClosed(const AdImpressionResult& result) {
    CrossPromoDebug::Log("[" + Identifier() + "] ShowAdResult: " + result.ToText() + ".");
    currentAdContent = nullptr;
    CrossPromoService::Instance().RaiseAdClosedEvent(adType, result);
}

Task<AdContentRef> InterstitialAdSource::LoadAdContentAsync(
    std::shared_ptr<const AdData> data, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    bool isPortrait = screen.x < screen.y;
    auto content = std::make_shared<AdContent>(AdContent{data});
    Task<ContentFile> video = LoadFileAsync(
        Identifier(), contentProvider, isPortrait ? data->videoPortraitUrl : data->videoLandscapeUrl, "mp4", token);
    content->videoFile = co_await video;
    Task<ContentFile> playable = LoadFileAsync(Identifier(), contentProvider,
        isPortrait ? data->playableAdPortraitUrl : data->playableAdLandscapeUrl, "html", token);
    content->playableAdFile = co_await playable;
    Task<ContentFile> image = LoadFileAsync(
        Identifier(), contentProvider, isPortrait ? data->bannerPortraitUrl : data->bannerLandscapeUrl, "jpg", token);
    content->imageFile = co_await image;
    co_return content;
}

void InterstitialAdSource::ShowAdContent(const string& placement, AdContentRef content) {
    CrossPromoDebug::Log(
        CrossPromoDebug::Tags::Interstitial, "Show interstitial '" + content->adData->promotionName + "'");
    if (auto made = Engine::Resources::Load<Engine::SceneObject>("InterstitialPromo/InterstitialView")) {
        auto window = Engine::Instantiate(*made)->GetComponent<InterstitialViewController>();
        window->ShowAd(content);
    } else {
        content->SetImpressionResult({AdImpressionStatus::NotAvailable, placement});
    }
    CrossPromoService::Instance().ReloadWaterfall();
}

Task<AdContentRef> InGameVideoAdSource::LoadAdContentAsync(
    std::shared_ptr<const AdData> data, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    Task<ContentFile> video = LoadFileAsync(Identifier(), contentProvider,
        data->videoPortraitUrl.empty() ? data->videoLandscapeUrl : data->videoPortraitUrl, "mp4", token);
    ContentFile file = co_await video;
    auto content = std::make_shared<AdContent>(AdContent{data, file});
    co_return content;
}

void InGameVideoAdSource::ShowAdContent(const string&, AdContentRef) {
    throw Engine::InvalidOperationError("Cannot show ad of this type by direct invokation.");
}

}

#include "services/ads/crosspromo/AdSource.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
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

AdContent::~AdContent() {
    auto tell = [this] { SetImpressionResult({AdImpressionStatus::NotAvailable, placement}); };
    Engine::Log::Guard(tell, "Cross-promotion");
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

Task<> AdSource::RunLoadingCycle(
    std::shared_ptr<AdSource> self, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    constexpr int fullPause = 1000, failurePause = 2000, mostDoublings = 9;
    int failures = 0;
    string name = "[" + self->Identifier() + "]";
    while (!token.IsCancelled()) {
        int pause = 0;
        if (self->IsAdAvailable()) {
            pause = fullPause;
        } else if (auto item = self->impressionQueue.GetNextItem()) {
            try {
                AdContentRef content = co_await LoadWithRetries(self, item, contentProvider, token);
                if (content->creatives.empty())
                    throw Engine::Error("There is nothing to show of " + item->promotionName + ".");
                CrossPromoDebug::Log(name + " next ad content is available");
                self->nextAdContent = content;
                failures = 0;
                CrossPromoService::Instance().RaiseAdAvailableEvent(self->adType);
            } catch (...) {
                if (!token.IsCancelled()) CrossPromoDebug::Warn(name, Engine::DescribeError(std::current_exception()));
                // While nothing in the whole list can be shown, the servers are asked less and less often.
                pause =
                    failurePause << std::min(failures++ / std::max(self->impressionQueue.Count(), 1), mostDoublings);
            }
        } else {
            CrossPromoDebug::Log(name + " Impression queue is empty.");
            break;
        }
        co_await TaskExtensions::DelayWithoutException(pause, token);
    }
    CrossPromoDebug::Log(name + " Exit from loading cycle.");
    self->nextAdContent = nullptr;
    self->currentAdContent.reset();
    self->isLoading = false;
}

Task<AdContentRef> AdSource::LoadWithRetries(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
    std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    constexpr int maxAttempts = 3;
    for (int attempts = 1;; attempts++) {
        co_await TaskExtensions::WaitForInternetReachableAsync(token);
        try {
            co_return co_await LoadAdContentAsync(self, data, contentProvider, token);
        } catch (const Engine::CancelledError&) {
            CrossPromoDebug::Log("[" + self->Identifier() + "] Cancel to download ad content.");
            throw;
        } catch (...) {
            CrossPromoDebug::Log("[" + self->Identifier() + "] Failed to download ad content.");
            if (attempts == maxAttempts)
                throw Engine::Error("Failed to request ad content. " + Engine::DescribeError(std::current_exception()));
        }
        co_await Engine::Delay(std::chrono::seconds(attempts), token);
    }
}

Task<AdContentRef> AdSource::LoadAdContentAsync(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
    std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) {
    auto content = std::make_shared<AdContent>();
    content->adData = data;
    Addresses addresses = self->CreativesOf(*data);
    for (const auto& [type, url] : addresses) {
        string extension = type == TypeOfCreative::Video ? "mp4" : "jpg";
        if (!url.starts_with("https://") && !url.starts_with("http://")) {
            CrossPromoDebug::Log(CrossPromoDebug::Tags::AdSource,
                "Cross-Promo Type:[" + self->Identifier() + "] Extension:[" + extension + "] Url is null.");
            continue;
        }
        ContentFile file = co_await contentProvider->RequestFileAsync(url, extension, self->Identifier(), token);
        if (file && Engine::Files::Exists(file->path)) content->creatives.push_back({type, file});
    }
    co_return content;
}

AdContentRef AdSource::CheckoutAdContentToShow(const string& placement, ImpressionCallback callback) {
    if (IsShowing() || !IsAdAvailable()) {
        if (callback) callback({IsShowing() ? AdImpressionStatus::Busy : AdImpressionStatus::NotAvailable, placement});
        return nullptr;
    }
    AdContentRef content = std::exchange(nextAdContent, nullptr);
    content->placement = placement;
    content->impressionCallbacks = {[self = weak_from_this()](const AdImpressionResult& result) {
        if (auto source = self.lock()) source->OnAdClosed(result);
    }};
    if (callback) content->impressionCallbacks.push_back(std::move(callback));
    currentAdContent = content;
    return content;
}

void AdSource::ShowAd(const string& placement, ImpressionCallback callback) {
    AdContentRef content = CheckoutAdContentToShow(placement, std::move(callback));
    if (!content) return;
    CrossPromoService::Instance().RaiseAdStartedEvent(adType);
    ShowAdContent(std::move(content));
}

void AdSource::OnAdClosed(const AdImpressionResult& result) {
    CrossPromoDebug::Log("[" + Identifier() + "] ShowAdResult: " + result.ToText() + ".");
    currentAdContent.reset();
    CrossPromoService::Instance().RaiseAdClosedEvent(adType, result);
}

AdSource::Addresses InterstitialAdSource::CreativesOf(const AdData& data) const {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    bool isPortrait = screen.x < screen.y;
    return {{TypeOfCreative::Video, isPortrait ? data.videoPortraitUrl : data.videoLandscapeUrl},
        {TypeOfCreative::Banner, isPortrait ? data.bannerPortraitUrl : data.bannerLandscapeUrl}};
}

void InterstitialAdSource::ShowAdContent(AdContentRef content) {
    CrossPromoDebug::Log(
        CrossPromoDebug::Tags::Interstitial, "Show interstitial '" + content->adData->promotionName + "'");
    if (auto made = Engine::Resources::Load<Engine::SceneObject>("InterstitialPromo/InterstitialView"))
        Engine::Instantiate(*made)->GetComponent<InterstitialViewController>()->ShowAd(std::move(content));
    CrossPromoService::Instance().ReloadWaterfall();
}

AdSource::Addresses InGameVideoAdSource::CreativesOf(const AdData& data) const {
    return {{TypeOfCreative::Video, data.videoPortraitUrl.empty() ? data.videoLandscapeUrl : data.videoPortraitUrl}};
}

void InGameVideoAdSource::ShowAdContent(AdContentRef) {
    throw Engine::InvalidOperationError("Cannot show ad of this type by direct invokation.");
}

}

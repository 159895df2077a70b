#pragma once

#include "services/ads/crosspromo/ContentProvider.h"

namespace CrossPromo {

enum class AdImpressionStatus { None, NotAvailable, NotSupported, Busy, Ok };
DESCRIBE_ENUM(AdImpressionStatus, None, NotAvailable, NotSupported, Busy, Ok)

// How a request to show something has ended.
struct AdImpressionResult {
    AdImpressionStatus status = AdImpressionStatus::None;
    std::string placement;
    bool isWatched = false, isClicked = false;
    std::string ToText() const;
};
using ImpressionCallback = std::function<void(const AdImpressionResult&)>;

// One promotion with its files, of which any may be missing. Whoever shows it tells how that ended, once.
struct AdContent {
    std::shared_ptr<const AdData> adData;
    ContentFile videoFile, playableAdFile, imageFile;
    std::string placement;
    std::vector<ImpressionCallback> impressionCallbacks;
    void SetImpressionResult(const AdImpressionResult& result);
};
using AdContentRef = std::shared_ptr<AdContent>;

// Keeps one promotion of its kind loaded, and loads the next one as soon as that is taken. For the main thread.
class AdSource : public std::enable_shared_from_this<AdSource> {
public:
    explicit AdSource(AdType adType) : adType(adType) {}
    virtual ~AdSource() = default;

    AdType Type() const { return adType; }
    std::string Identifier() const; // also the folder of its files
    bool IsShowing() const { return currentAdContent != nullptr; }
    bool IsAdAvailable() const { return nextAdContent != nullptr; }

    void Configure(const AdSourcesConfiguration& configuration) {
        impressionQueue = AdImpressionWaterfall(configuration.Promotions(adType));
    }
    // Keeps its place in the new list.
    void Refresh(const AdSourcesConfiguration& configuration) {
        impressionQueue.RefreshQueue(AdImpressionWaterfall(configuration.Promotions(adType)));
    }
    // Does nothing while it is loading already; throws InvalidOperationError while it shuts down.
    void StartLoadingCycle(std::shared_ptr<ContentProvider> contentProvider);
    void ShutdownLoadingCycle();

    // The callback hears at once that it can't be shown, or later how it was closed.
    void ShowAd(const std::string& placement, ImpressionCallback callback);
    // Takes the loaded promotion out, for somebody who shows it; empty after a refusal.
    AdContentRef CheckoutAdContentToShow(const std::string& placement, ImpressionCallback callback = {});

    std::chrono::milliseconds retryPause{1000}; // grows with each failure

protected:
    virtual Task<AdContentRef> LoadAdContentAsync(std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) = 0;
    virtual void ShowAdContent(const std::string& placement, AdContentRef content) = 0;
    // Empty for an empty address, and for one that doesn't lead to the web.
    static Task<ContentFile> LoadFileAsync(std::string identifier, std::shared_ptr<ContentProvider> contentProvider,
        std::string url, std::string extension, CancellationToken token);

private:
    static Task<> RunLoadingCycle(
        std::shared_ptr<AdSource> self, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token);
    static Task<AdContentRef> LoadWithRetries(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token);
    void OnAdClosed(const AdImpressionResult& result);

    AdType adType;
    AdImpressionWaterfall impressionQueue;
    AdContentRef currentAdContent, nextAdContent;
    Engine::CancellationSource loadingCycleCancellation;
    bool isLoading = false;
};

// Promotions that fill the screen.
class InterstitialAdSource : public AdSource {
public:
    InterstitialAdSource() : AdSource(AdType::Interstitial) {}

protected:
    Task<AdContentRef> LoadAdContentAsync(std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) override;
    void ShowAdContent(const std::string& placement, AdContentRef content) override;
};

// Videos for the small window, which takes and shows them itself.
class InGameVideoAdSource : public AdSource {
public:
    InGameVideoAdSource() : AdSource(AdType::InGameVideo) {}

protected:
    Task<AdContentRef> LoadAdContentAsync(std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token) override;
    void ShowAdContent(const std::string& placement, AdContentRef content) override;
};

}

#pragma once

#include "services/ads/crosspromo/ContentProvider.h"

namespace CrossPromo {

ENUMERATION(AdImpressionStatus, None, NotAvailable, NotSupported, Busy, Ok)

// How a request to show something has ended.
struct AdImpressionResult {
    AdImpressionStatus status = AdImpressionStatus::None;
    std::string placement;
    bool isWatched = false, isClicked = false;
    std::string ToText() const;
};
using ImpressionCallback = std::function<void(const AdImpressionResult&)>;

ENUMERATION(TypeOfCreative, None, Video, PlayableAd, Banner)

// A film or a picture of a promotion, kept on the disk. Pages never get so far: this phone has nothing to show them
// with.
struct Creative {
    TypeOfCreative type = TypeOfCreative::None;
    ContentFile file;
};

// One promotion with everything that there is to show of it, never with nothing. Whoever shows it tells how that ended,
// once. When he lets go of it without a word, it counts as not shown.
struct AdContent {
    std::shared_ptr<const AdData> adData;
    std::vector<Creative> creatives;
    std::string placement;
    std::vector<ImpressionCallback> impressionCallbacks;
    ~AdContent();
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
    bool IsShowing() const { return !currentAdContent.expired(); }
    bool IsAdAvailable() const { return nextAdContent != nullptr; }

    void Configure(const AdSourcesConfiguration& configuration) {
        impressionQueue = AdImpressionWaterfall(configuration.Promotions(adType));
    }
    // Takes a new list and goes on from the same place in it.
    void Refresh(const AdSourcesConfiguration& configuration) {
        impressionQueue.RefreshQueue(AdImpressionWaterfall(configuration.Promotions(adType)));
    }
    // Does nothing while it is loading already; throws InvalidOperationError while it shuts down.
    void StartLoadingCycle(std::shared_ptr<ContentProvider> contentProvider);
    void ShutdownLoadingCycle() { loadingCycleCancellation.Cancel(); }

    // The callback hears at once that nothing can be shown, or later how the promotion was closed.
    void ShowAd(const std::string& placement, ImpressionCallback callback);
    // Lends the loaded promotion to somebody who shows it; empty after a refusal.
    AdContentRef CheckoutAdContentToShow(const std::string& placement, ImpressionCallback callback = {});

protected:
    // Where the creatives of a promotion are, in the order in which they are loaded.
    using Addresses = std::vector<std::pair<TypeOfCreative, std::string>>;
    virtual Addresses CreativesOf(const AdData& data) const = 0;
    virtual void ShowAdContent(AdContentRef content) = 0;

private:
    static Task<> RunLoadingCycle(
        std::shared_ptr<AdSource> self, std::shared_ptr<ContentProvider> contentProvider, CancellationToken token);
    static Task<AdContentRef> LoadWithRetries(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token);
    // Everything that the servers have of it, which may be nothing.
    static Task<AdContentRef> LoadAdContentAsync(std::shared_ptr<AdSource> self, std::shared_ptr<const AdData> data,
        std::shared_ptr<ContentProvider> contentProvider, CancellationToken token);
    void OnAdClosed(const AdImpressionResult& result);

    AdType adType;
    AdImpressionWaterfall impressionQueue;
    std::weak_ptr<AdContent> currentAdContent; // in the hands of whoever shows it
    AdContentRef nextAdContent;
    Engine::CancellationSource loadingCycleCancellation;
    bool isLoading = false;
};

// Promotions that fill the screen.
class InterstitialAdSource : public AdSource {
public:
    InterstitialAdSource() : AdSource(AdType::Interstitial) {}

protected:
    Addresses CreativesOf(const AdData& data) const override;
    void ShowAdContent(AdContentRef content) override;
};

// Videos for the small window, which takes and shows them itself.
class InGameVideoAdSource : public AdSource {
public:
    InGameVideoAdSource() : AdSource(AdType::InGameVideo) {}

protected:
    Addresses CreativesOf(const AdData& data) const override;
    void ShowAdContent(AdContentRef content) override;
};

}

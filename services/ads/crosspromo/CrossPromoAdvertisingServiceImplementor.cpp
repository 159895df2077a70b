#include "services/ads/crosspromo/CrossPromoAdvertisingServiceImplementor.h"

#include "services/ads/manager/ModuleImplementors.h"

namespace CrossPromo {

using namespace Modules::Advertising;

DESCRIBED(CrossPromoAdvertisingServiceImplementor)

namespace {

class CrossPromoPluginModule : public CrossPromoModuleImplementor {
public:
    explicit CrossPromoPluginModule(IAdvertisingService& service) : CrossPromoModuleImplementor(service) {
        CrossPromoService& promotions = CrossPromoService::Instance();
        listening.To(promotions.AdAvailable, [this](AdType type) {
            if (type == AdType::Interstitial) Raise(OnAdRespond, {});
        });
        listening.To(promotions.AdStarted, [this](AdType type) {
            if (type == AdType::Interstitial) Raise(OnAdShow, {});
        });
        listening.To(promotions.AdClosed, [this](AdType type, const AdImpressionResult& result) {
            if (type == AdType::Interstitial) TellClosed(result);
        });
    }
    bool IsAvailable() override { return CrossPromoService::Instance().IsAdAvailable(AdType::Interstitial); }
    void Show(const std::string&) override { CrossPromoService::Instance().ShowAd(AdType::Interstitial); }

private:
    void TellClosed(const AdImpressionResult& result) {
        const std::map<AdImpressionStatus, AdReport> reports{
            {AdImpressionStatus::NotAvailable, {"Cross-promo", AdActionResultType::NotAvailable, "Not Available"}},
            {AdImpressionStatus::NotSupported, {"Cross-promo", AdActionResultType::Error, "Not Supported"}},
            {AdImpressionStatus::Busy, {"Cross-promo", AdActionResultType::Error, "Busy"}},
            {AdImpressionStatus::Ok, {"Cross-promo"}}};
        if (auto report = reports.find(result.status); report != reports.end()) Raise(OnAdHide, report->second);
        if (result.isClicked) Raise(OnAdClick, {});
    }
};

}

CrossPromoAdvertisingServiceImplementor::CrossPromoAdvertisingServiceImplementor(
    std::shared_ptr<IAdvertisingNecessaryInfo> gameData, std::shared_ptr<CrossPromoAbTestData> abTestData,
    std::shared_ptr<ICrossPromoTracker> tracker)
    : gameData(std::move(gameData)), abTestData(std::move(abTestData)), tracker(std::move(tracker)),
      module(std::make_shared<CrossPromoPluginModule>(*this)) {}

void CrossPromoAdvertisingServiceImplementor::Initialize() {
    CrossPromoService::Instance().Initialize(*CrossPromoSettings::Instance(), gameData, abTestData, tracker);
    Raise(OnServiceInitialized, *this, Modules::General::InitializationStatus::Success);
}

}

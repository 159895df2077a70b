#include "game/app/ServiceInitialization.h"

#include "engine/core/Errors.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/start/InitializationQueue.h"
#include "framework/general/start/Services.h"
#include "game/board/Palette.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/player/statistics/StatsManager.h"
#include "services/ads/crosspromo/CrossPromoAdvertisingServiceImplementor.h"
#include "services/ads/mediation/EditorAdvertisingServiceImplementor.h"
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"
#include "services/analytics/AnalyticsProcessor.h"
#include "services/analytics/AppsFlyerCrossPromoTracker.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/ZkAppsFlyerManager.h"
#include "services/analytics/abtest/AbTestService.h"
#include "services/analytics/privacy/ZkPrivacyManager.h"

namespace Game {

using namespace Modules;
using General::Abstraction::AdModule;

bool AdvertisingNecessaryGameData::IsPersonalDataDeleted() const {
    auto privacy = Privacy::ZkPrivacyManager::InstanceIfExist();
    return privacy && privacy->WasPersonalDataDeleted();
}

int AdvertisingNecessaryGameData::CurrentPlayerLevel() const {
    auto stats = StatsManager::InstanceIfExist();
    return stats ? stats->GameStats().MatchesCount() : 0;
}

void AdvertisingNecessaryGameData::InitListeners() {
    listening.To(
        Privacy::ZkPrivacyManager::OnPersonalDataDeletingDetect, [this] { Raise(OnPersonalDataDeletingDetect); });
    listening.To(
        GameStatistics::OnMatchesCountChanged, [this](int) { Raise(OnPlayerLevelUpdate, CurrentPlayerLevel()); });
}

void ServiceInitialization::Initialize(std::function<void()> onServicesInitialized) {
    auto analytics = std::make_shared<Modules::Analytics::AnalyticsManagerSettings>();
    analytics->services = {std::make_shared<Modules::Analytics::AppsFlyerAnalyticsServiceImplementor>(),
        std::make_shared<Modules::Analytics::FirebaseAnalyticsServiceImplementor>()};

    auto abTests = std::make_shared<AbTest::AbTestServiceSettings>();
    abTests->ProjectName = "razurodarorod";
    // Promotions look like the game, until the publisher sets another look.
    crossPromoAbTestData->crossPromoInGameSettings[CrossPromo::Placement::MainMenu].reset();
    crossPromoAbTestData->xPromoInterstitialBackgroundColor = Palette::LightColor();
    crossPromoAbTestData->xPromoInterstitialAppNameColor = Palette::DarkColor();
    crossPromoAbTestData->xPromoInterstitialAppNameShadowColor = Engine::Color::Clear;
    abTests->AddTestData(inGameAbTestData);
    abTests->AddTestData(advertisingAbTestData);
    abTests->AddTestData(crossPromoAbTestData);
    abTests->AddTestData(mopubAbTestData);
    abTests->AddTestData(remoteAvailabilityAbTestData);

    auto facts = std::make_shared<AdvertisingNecessaryGameData>();
    auto advertising = std::make_shared<Advertising::AdvertisingManagerSettings>();
    advertising->AdServices = {std::make_shared<MoPub::MoPubAdvertisingServiceImplementor>(mopubAbTestData),
        std::make_shared<CrossPromo::CrossPromoAdvertisingServiceImplementor>(
            facts, crossPromoAbTestData, std::make_shared<Modules::Analytics::AppsFlyerCrossPromoTracker>()),
        std::make_shared<Advertising::EditorAdvertisingServiceImplementor>(
            Advertising::AdvertisingEditorSettings::Instance())};
    advertising->AdvertisingInfo = facts;
    advertising->AbTestData = {advertisingAbTestData, crossPromoAbTestData};
    // Each of the game's own places for interstitials has a switch of the same name.
    auto addPlace = [&](const char* name, bool InGameAbTestData::*isWanted) {
        advertising->AdAvailabilityParameters.push_back({AdModule::Interstitial, name,
            [=](const std::string&) { return (*CommonStats().GetInGameAbTestData()).*isWanted; }});
        advertising->AdvertisingPlacements.push_back(
            {AdModule::Interstitial, name, General::Abstraction::AdPlacementType::DefaultPlacement, {name}});
    };
    addPlace(CustomAdPlacementType::StartGame, &InGameAbTestData::isNeedShowStartGameInterstitials);
    addPlace(CustomAdPlacementType::InsertFragment, &InGameAbTestData::isNeedShowInsertFragmentInterstitials);

    General::Services::CreateServiceSingleton<General::Abstraction::IAnalyticsManagerSettings>(analytics);
    General::Services::CreateServiceSingleton<AbTest::AbTestServiceSettings>(abTests);
    General::Services::CreateServiceSingleton<General::Abstraction::IAdvertisingManagerSettings>(advertising);

    if (!General::InitializationQueueConfiguration::DoesInstanceExist())
        throw Engine::InvalidDataError("Nobody says which services there are.");
    General::InitializationQueue::Instance()
        .SetOnComplete([facts, onServicesInitialized] {
            facts->InitListeners();
            CustomAdvertisingManager::InitListeners();
            onServicesInitialized();
        })
        .SetOnError([](const General::ServiceObject&, General::InitializationStatus status) {
            General::CustomDebug::LogError("Error has occured while initialization: " + ToText(status));
        })
        .Apply(*General::InitializationQueueConfiguration::Instance());
}

}

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Type.h"
#include "engine/input/Input.h"
#include "engine/scene/Lifecycle.h"
#include "framework/general/storage/StatisticsManager.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "services/ads/crosspromo/CrossPromoAdvertisingServiceImplementor.h"
#include "services/ads/manager/AdsNecessaryInfoServiceImplementation.h"
#include "services/ads/manager/InactivityTimer.h"
#include "services/ads/mediation/AdvertisingEditorCanvas.h"
#include "services/ads/mediation/EditorAdvertisingServiceImplementor.h"
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"
#include "tests/services/ads/Advertising.h"

namespace Modules::Advertising {

constexpr auto Interstitial = AdModule::Interstitial, Video = AdModule::RewardedVideo, Banner = AdModule::Banner;
constexpr auto Success = AdActionResultType::Success, Skip = AdActionResultType::Skip,
               Error = AdActionResultType::Error;

TEST_F(AdvertisingTest, ARequestIsAnsweredOnceWithHowTheAdvertisementWasClosed) {
    Start();
    EXPECT_EQ(Ask(Video, "Booster"), Lines{});
    EXPECT_EQ(network->video->shownAt, "Booster");
    EXPECT_TRUE(manager->IsFullScreenAdShowing());
    auto first = std::exchange(heard, {});
    EXPECT_EQ(Ask(Interstitial, "BeforeResult"), Lines{"NotAvailable"});
    heard.clear();
    network->video->Close(Skip);
    network->video->Close(Success);
    EXPECT_EQ(heard, Lines{"Skip"});

    // One that is asked for as soon as another has gone has an answer of its own.
    Ask(Video, "Booster");
    Lines next;
    Engine::Callback<void(AdModule, AdActionResultType)> goOn = [&](AdModule, AdActionResultType) {
        manager->OnAdHide -= goOn;
        manager->TryShowAdByModule(
            Video, "Booster", [&](AdActionResultType result) { next.push_back(Engine::NameOf(result)); });
    };
    manager->OnAdHide += goOn;
    network->video->Close(Success);
    EXPECT_EQ(heard, Lines{"Success"});
    EXPECT_EQ(next, Lines{});
    network->video->Close(Skip);
    EXPECT_EQ(next, Lines{"Skip"});

    network->video->showResult = Error;
    EXPECT_EQ(Ask(Video, "Booster"), Lines{"Error"});
    EXPECT_FALSE(manager->IsFullScreenAdShowing());
    network->video->isReady = false;
    EXPECT_EQ(Ask(Video, "Booster"), Lines{"NotAvailable"});
    EXPECT_THROW(manager->TryHideAdByModule(Interstitial), Engine::NotImplementedError);
}

TEST_F(AdvertisingTest, WhoHearsOfAnAdvertisementsEndFindsThePauseAfterIt) {
    Start();
    Lines ready;
    manager->OnAdHide += [&](AdModule module, AdActionResultType) {
        ready.push_back(manager->IsAdModuleByPlacementAvailable(Interstitial, "StartGame") ? "another one" : "pause");
        EXPECT_TRUE(manager->IsAdModuleByPlacementAvailable(Video, "Booster")) << Engine::NameOf(module);
    };
    Ask(Interstitial, "BeforeResult");
    network->interstitial->Close(Success);
    Pass(1000);
    Ask(Video, "Booster");
    network->video->Close(Skip);
    EXPECT_EQ(ready, (Lines{"pause", "pause"}));
}

TEST_F(AdvertisingTest, EveryPlacementHasItsConditions) {
    data->minLevelForInterstitialShowing = 2;
    Start();
    // Switched on by default or not, or not known and judged like the default.
    const std::pair<const char*, bool> placements[] = {{"BeforeResult", true}, {"AfterResult", false},
        {"Background", true}, {"GalleryOpen", false}, {"GalleryClose", false}, {"SettingsOpen", false},
        {"SettingsClose", false}, {"InGameRestart", false}, {"NextLevelSegment", true}, {"9ChestInterstitial", true},
        {"StartGame", true}, {"Inactivity", false}};
    for (const auto& [placement, isAvailable] : placements)
        EXPECT_EQ(manager->IsAdModuleByPlacementAvailable(Interstitial, placement), isAvailable) << placement;

    facts->level = 2;
    EXPECT_FALSE(manager->IsAdModuleByPlacementAvailable(Interstitial, "StartGame"));
    EXPECT_TRUE(manager->IsAdModuleByPlacementAvailable(Interstitial, "9ChestInterstitial"));
    facts->level = 3;
    facts->isDeleted = true;
    EXPECT_FALSE(manager->IsAdModuleByPlacementAvailable(Interstitial, "StartGame"));
    EXPECT_FALSE(manager->IsAdModuleByPlacementAvailable(Video, "Booster"));
    facts->isDeleted = false;

    // A pause follows whatever has filled the screen.
    Ask(Video, "Booster");
    network->video->Close(Success);
    Pass(29.9);
    EXPECT_EQ(Ask(Interstitial, "BeforeResult"), Lines{"NotAvailable"});
    Pass(0.1);
    EXPECT_EQ(Ask(Interstitial, "BeforeResult"), Lines{});
    network->interstitial->Close(Success);

    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    Answer();
    EXPECT_EQ(Ask(Video, "Booster"), Lines{"NoInternet"});
}

TEST_F(AdvertisingTest, AGameMayDecideItselfWhatIsReady) {
    Lines asked;
    auto decide = [&](const std::string& placement) {
        asked.push_back(placement);
        return false;
    };
    std::vector<AdAvailabilityParameter> own;
    for (AdModule module : {Interstitial, Video, Banner}) own.push_back({module, "Default", decide, 0});
    manager->Initialize({network}, facts, {data}, own, {});
    for (AdModule module : {Interstitial, Video, Banner})
        EXPECT_FALSE(manager->IsAdModuleByPlacementAvailable(module, "Default"));
    EXPECT_EQ(asked.size(), 3u);
}

TEST_F(AdvertisingTest, TheBannerIsUpUnlessSomethingKeepsItDown) {
    Start();
    EXPECT_FALSE(network->banner->isUp);
    network->banner->Raise(network->banner->OnAdRespond, {"unit"});
    EXPECT_TRUE(network->banner->isUp);

    manager->LockAd(Banner, "Gallery");
    manager->LockAd(Banner, "Gallery");
    manager->UnlockAd(Banner, "Gallery");
    EXPECT_FALSE(network->banner->isUp);
    manager->UnlockAd(Banner, "Gallery");
    EXPECT_TRUE(network->banner->isUp);

    Ask(Interstitial, "BeforeResult");
    EXPECT_FALSE(network->banner->isUp);
    network->interstitial->Close(Success);
    EXPECT_TRUE(network->banner->isUp);
    network->video->showResult = Error;
    Ask(Video, "Booster");
    EXPECT_TRUE(network->banner->isUp);

    facts->isDeleted = true;
    facts->Raise(facts->OnPersonalDataDeletingDetect);
    EXPECT_FALSE(network->banner->isUp);
    EXPECT_EQ(Ask(Banner, "Default"), Lines{"NotAvailable"});
    facts->isDeleted = false;
    facts->Raise(facts->OnPlayerLevelUpdate, 4);
    EXPECT_TRUE(network->banner->isUp);
    EXPECT_EQ(Ask(Banner, "Default"), Lines{"Success"});
    EXPECT_THROW(manager->LockAd(AdModule::None, ""), Engine::KeyNotFoundError);
}

TEST_F(AdvertisingTest, ABannerThatIsAskedForAgainHearsOnlyItsOwnEnd) {
    Start();
    network->banner->showResult = Error;
    manager->TryShowAdByModule(Banner, "Default", [&](AdActionResultType result) {
        heard.push_back("first " + Engine::NameOf(result));
        network->banner->isSilent = true;
        manager->TryShowAdByModule(Banner, "Default", Hear());
    });
    EXPECT_EQ(heard, Lines{"first Error"});
    EXPECT_TRUE(manager->IsBannerShowing());
    network->banner->Raise(network->banner->OnAdShow, {"unit"});
    EXPECT_EQ(heard, (Lines{"first Error", "Success"}));
}

TEST_F(AdvertisingTest, NothingThatHasEndedIsCalled) {
    auto mediation = std::make_shared<MoPub::MoPubAdvertisingServiceImplementor>();
    auto simulation = std::make_shared<EditorAdvertisingServiceImplementor>(AdvertisingEditorSettings::Instance());
    auto promotions = std::make_shared<CrossPromo::CrossPromoAdvertisingServiceImplementor>(facts, nullptr, nullptr);
    auto& shown = MoPub::ZkMoPubManager::OnMoPubAdShow;
    auto& closed = AdvertisingEditorCanvas::OnEditorAdHide;
    auto& promoted = CrossPromo::CrossPromoService::Instance().AdClosed;
    EXPECT_FALSE(shown.IsEmpty() || closed.IsEmpty() || promoted.IsEmpty());
    mediation = {};
    simulation = {};
    promotions = {};
    EXPECT_TRUE(shown.IsEmpty() && closed.IsEmpty() && promoted.IsEmpty());

    Start();
    manager->CreateInactivityTimer({});
    manager = {};
    EXPECT_TRUE(facts->OnPlayerLevelUpdate.IsEmpty() && facts->OnPersonalDataDeletingDetect.IsEmpty());
    for (const auto& ads : network->SupportedAdsModules())
        for (const auto* event :
            {&ads->OnAdRequested, &ads->OnAdRespond, &ads->OnAdShow, &ads->OnAdHide, &ads->OnAdClick, &ads->OnAdExpire})
            EXPECT_TRUE(event->IsEmpty());
    EXPECT_TRUE(InactivityTimer::Instance()->OnUpdateInactivityTimer.IsEmpty());
    EXPECT_TRUE(General::ZkApplicationStateRegister::OnApplicationEnteredBackground.IsEmpty());
}

TEST_F(AdvertisingTest, ComingBackAndDoingNothingShowInterstitials) {
    Start();
    Engine::Lifecycle::GoToBackground();
    Engine::Lifecycle::Return();
    Answer();
    Engine::Scene::Step(0);
    EXPECT_EQ(std::exchange(network->interstitial->shownAt, {}), "Background");
    network->interstitial->Close(Success);
    Pass(100);

    bool counts = true;
    manager->CreateInactivityTimer([&] { return counts; });
    auto pass = [](int seconds) {
        for (int i = 0; i < seconds; i++) Engine::Scene::Step(1);
    };
    pass(50);
    counts = false;
    pass(50);
    counts = true;
    EXPECT_EQ(network->interstitial->shownAt, "");
    pass(5);
    Engine::Input::Press(0, {10, 10});
    pass(1);
    Engine::Input::Release(0, {10, 10});
    pass(58);
    EXPECT_EQ(network->interstitial->shownAt, "");
    pass(5);
    EXPECT_EQ(network->interstitial->shownAt, "Inactivity");
    network->interstitial->Close(Success);
    EXPECT_EQ(manager->InactivityTime(), 0);
}

TEST_F(AdvertisingTest, CrossPromotionTakesSomeInterstitials) {
    crossData->xPromoFirstInterstitialShowNumber = 2;
    crossData->xPromoIntersititalPresentationOffset = 3;
    crossData->xPromoInterstitialMaxPerDay = 2;
    data->delayBetweenInterstitials = 0;
    auto own = crossNetwork->crossPromo;
    own->isReady = true;
    Start();
    auto show = [&](int count) {
        std::string taken;
        for (int i = 0; i < count; i++) {
            Ask(Interstitial, "BeforeResult");
            taken += manager->IsFullScreenAdShowing() ? own->shownAt.empty() ? "-" : "X" : "?";
            own->shownAt.empty() ? network->interstitial->Close(Success) : own->Close(Success);
            EXPECT_EQ(heard, Lines{"Success"});
            own->shownAt.clear();
        }
        return taken;
    };
    EXPECT_EQ(show(9), "-X--X----");
    Pass(86400);
    EXPECT_EQ(show(3), "---");
    Pass(1);
    EXPECT_EQ(show(3), "-X-");
    // A placement that is refused isn't given to anybody else.
    own->isReady = false;
    show(1);
    own->isReady = true;
    EXPECT_TRUE(manager->IsCrossPromoAvailable());
    EXPECT_EQ(Ask(Interstitial, "AfterResult"), Lines{"NotAvailable"});
}

TEST_F(AdvertisingTest, AnalyticsHearOfAdvertisements) {
    Start();
    analytics->events.clear();
    network->interstitial->isReady = false;
    for (int i = 0; i < 40; i++, Pass(1)) manager->IsAdModuleByPlacementAvailable(Interstitial, "BeforeResult");
    manager->IsAdModuleByPlacementAvailable(Interstitial, "Background");
    std::string check = "paper_interstitial_availability_check ad_availability_status=False placement=";
    EXPECT_EQ(std::exchange(analytics->events, {}),
        (Lines{check + "BeforeResult", check + "BeforeResult", check + "BeforeResult", check + "Background"}));

    data->advertisingAvailabilityEventInfo.clear();
    Ask(Video, "Booster");
    network->video->Raise(network->video->OnAdClick, {"unit"});
    network->video->Raise(network->video->OnImpressionDataReceive, {"unit"}, "{}", 0.0012f);
    network->video->Raise(network->video->OnAdExpire, {"unit", Success, "", 7});
    network->banner->Raise(network->banner->OnAdRequested, {"unit"});
    network->banner->Raise(network->banner->OnAdExpire, {"unit"});
    network->banner->Raise(network->banner->OnAdClick, {"unit"});
    crossNetwork->crossPromo->Raise(crossNetwork->crossPromo->OnAdClick, {"unit"});
    EXPECT_EQ(analytics->events,
        (Lines{"paper_video_show delay=0 error_description= placement=Booster status=Success unit_id=unit",
            "paper_video_click placement=Booster unit_id=unit",
            "af_paper_ilrd_revenue af_revenue=0.00120000000000000 impression_json_data={} unit_id=unit",
            "paper_video_expire delay=7 unit_id=unit", "paper_banner_click placement=EMPTY_PLACEMENT unit_id=unit"}));
}

TEST_F(AdvertisingTest, AFailingNetworkDoesntKeepTheGameFromStarting) {
    Lines ends;
    auto start = [&](AdvertisingManager& started) {
        started.InitializeService(
            General::Services::Container(), [&] { ends.push_back("complete"); },
            [&](General::InitializationStatus status) { ends.push_back(ToText(status)); });
        Engine::Scene::Step(0);
    };
    start(*manager);
    auto settings = std::make_shared<AdvertisingManagerSettings>();
    settings->AdServices = {network};
    settings->AdvertisingInfo = facts;
    settings->AbTestData = {data};
    General::Services::CreateServiceSingleton<IAdvertisingManagerSettings>(settings);
    AdvertisingManager good, poor;
    start(good);
    settings->AdServices = {network, crossNetwork};
    crossNetwork->startResult = General::InitializationStatus::Failed;
    start(poor);
    EXPECT_EQ(ends, (Lines{"Failed", "complete", "Warning"}));
    EXPECT_EQ(poor.GetService<PaperNetwork>(), network);
}

TEST_F(AdvertisingTest, AConditionWithoutItsValuesSaysSo) {
    manager->Initialize({network}, facts, {data}, {},
        {AdPlacementModel{Interstitial, "Door", "", {AdAvailabilityParameterType::CrossPromoDailyLimit}}});
    EXPECT_THROW(manager->IsAdModuleByPlacementAvailable(Interstitial, "Door"), Engine::NotImplementedError);
}

TEST(AdPlacementsTest, AddUpAndFallBack) {
    LogLines log;
    AdPlacements placements;
    Lines asked;
    auto condition = [&](const char* name, int priority, bool passes = true) {
        placements.Add(AdAvailabilityParameter{Interstitial, name,
            [&asked, name, passes](auto& placement) {
                asked.push_back(name + (":" + placement));
                return passes;
            },
            priority});
    };
    condition("late", 5);
    condition("early", -5);
    condition("middle", 0, false);
    condition("middle", 0);
    EXPECT_EQ(log.Take(), Lines{"w:Update Interstitial placement middle availability"});
    EXPECT_FALSE(placements.IsAvailable(Interstitial, "Street"));
    EXPECT_EQ(log.Take(), Lines{"e:Can't find Interstitial placement for Street"});
    placements.Add(AdPlacementModel{Interstitial, "Gate", "", {"late"}});
    EXPECT_FALSE(placements.IsAvailable(Interstitial, "Street"));
    EXPECT_EQ(log.Take(),
        (Lines{"w:Can't find Interstitial placement for Street. Default placements configuration will be used",
            "e:Can't find Interstitial placement for Default"}));

    placements.Add(
        AdPlacementModel{Interstitial, "Default", "", {"late"}, [](auto& placement) { return placement != "Shut"; }});
    placements.Add(AdPlacementModel{Interstitial, "Door", "Default", {"middle", "early"}});
    EXPECT_TRUE(placements.IsAvailable(Interstitial, "Door"));
    EXPECT_EQ(std::exchange(asked, {}), (Lines{"early:Door", "middle:Door", "late:Door"}));
    for (int i = 0; i < 2; i++) EXPECT_FALSE(placements.IsAvailable(Interstitial, "Shut"));
    EXPECT_EQ(log.Take(),
        Lines{"w:Can't find Interstitial placement for Shut. Default placements configuration will be used"});
    EXPECT_THROW(placements.Add(AdPlacementModel{Interstitial, "Door", "", {"nobody"}}), Engine::KeyNotFoundError);
    EXPECT_THROW(placements.Add(AdPlacementModel{Interstitial, "Door", "nobody"}), Engine::ArgumentError);
}

TEST(AdPlacementsTest, RewardedVideosPayByLevel) {
    AdsRewardedVideoPlacements placements;
    placements.Add({"Chest", {}});
    std::string states;
    for (int level = 1; level <= 7; level++)
        states += Engine::NameOf(placements.GetPlacementSettings("Chest", level).showAdsState) + " ";
    EXPECT_EQ(states, "None FreeReward None Rewarded Rewarded None Rewarded ");
    EXPECT_EQ(placements.GetPlacementSettings("Chest", 1).reward, 50);
    EXPECT_THROW(placements.GetPlacementSettings("Door", 1), Engine::ArgumentError);
    EXPECT_THROW(placements.GetPlacementSettings("Chest", 0), Engine::ArgumentError);
}

TEST(AdvertisingTestDataTest, IsReadByItsMembersNames) {
    DefaultAdvertisingTestData data;
    Engine::Json::Fill(data,
        Engine::JsonNode::Parse(
            R"({"delayBetweenInterstitials":0,"advertisingAvailabilityEventInfo":{"Interstitial":2.5}})"));
    EXPECT_EQ(data.delayBetweenInterstitials, 0);
    EXPECT_EQ(data.advertisingAvailabilityEventInfo, (std::map<AdModule, float>{{Interstitial, 2.5f}}));
    EXPECT_TRUE(data.isNeedShowInterstitialBeforeResult);
}

TEST_F(PhoneTest, TheFrameworkKnowsTheGamesFactsByItself) {
    AdsNecessaryInfoServiceImplementation facts;
    std::vector<int> levels;
    int deletions = 0;
    facts.OnPlayerLevelUpdate += [&](int level) { levels.push_back(level); };
    facts.OnPersonalDataDeletingDetect += [&] { deletions++; };
    EXPECT_EQ(facts.CurrentPlayerLevel(), -1);
    EXPECT_FALSE(facts.IsPersonalDataDeleted());

    auto statistics = std::make_shared<General::StatisticsManager>();
    General::Services::CreateServiceSingleton<General::IStatisticsManager>(statistics);
    EXPECT_EQ(facts.CurrentPlayerLevel(), 1);
    EXPECT_EQ(facts.CurrentPlayerLevel(), 1);
    statistics->SetCurrentLevelNumber(7);
    EXPECT_EQ(levels, std::vector{7});
}

}

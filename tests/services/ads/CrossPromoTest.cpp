#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Instantiate.h"
#include "framework/container/Serializers.h"
#include "services/ads/crosspromo/AdData.h"
#include "services/ads/crosspromo/CrossPromoAdvertisingServiceImplementor.h"
#include "services/ads/crosspromo/InGameVideoViewController.h"
#include "services/ads/crosspromo/InterstitialViewController.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/media/VideoFile.h"
#include "tests/engine/ui/Interface.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Frames.h"
#include "tests/services/ads/Advertising.h"

namespace CrossPromo {

using Engine::DateTime;
namespace Files = Engine::Files;

// Notes what it is told.
struct NotedTracker : ICrossPromoTracker {
    using ICrossPromoTracker::Raise;
    std::string campaign = "spring";
    Lines lines;
    using Data = Modules::General::Abstraction::ICrossPromoAdData;
    std::string CampaignName() const override { return campaign; }
    void Initialize() override {}
    void TrackImpression(const Data& data, const std::string& placement, const std::string&) override {
        lines.push_back("impression " + data.AppName() + " " + placement);
    }
    void TrackClickAndOpenStore(const Data& data, const std::string& placement, const std::string&) override {
        lines.push_back("click " + data.AppName() + " " + placement);
    }
    void TrackAdShow(
        const std::string& name, const std::string& status, const Data& data, const std::string& isWatched) override {
        lines.push_back(name + " " + status + " " + data.AppName() + " " + isWatched);
    }
};

// A server with promotions and their files, and a screen to show them on.
class CrossPromoTest : public InterfaceTest {
protected:
    CrossPromoTest() {
        WriteVideo(folder.Path() / "film", std::vector<int>(20, 90), 180, 320);
        Engine::Texture card(90, 160);
        card.SetPixels(std::vector<Engine::Color32>(90 * 160, {90, 60, 200, 255}));
        picture = card.EncodePng();
        server->Get("/api/promotions/v2/grouped", [this](const httplib::Request& request, httplib::Response& reply) {
            std::lock_guard guard(lock);
            requests.push_back(request.target + " " + request.get_header_value("Authorization"));
            if (failures-- > 0)
                reply.status = 500;
            else if (isHotel)
                reply.set_content("<html>Please sign in", "text/html");
            else
                reply.set_content(Promotions(), "application/json");
        });
        server->Get("/film", [this](const httplib::Request& request, httplib::Response& reply) {
            Give(request, reply, Files::Read(folder.Path() / "film"));
        });
        server->Get("/card",
            [this](const httplib::Request& request, httplib::Response& reply) { Give(request, reply, picture); });
        server->Get("/gone", [this](const httplib::Request& request, httplib::Response& reply) {
            Give(request, reply, {});
            reply.status = 404;
        });
        server->Get("/rubbish", [this](const httplib::Request& request, httplib::Response& reply) {
            Give(request, reply, {'<', 'h', 't', 'm', 'l', '>'});
        });
        server.Start();
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        setenv("FACETS_CROSSPROMO_SERVER", server.Address().c_str(), 1);
        setenv("FACETS_CROSSPROMO_APP", "facets", 1);
        setenv("FACETS_CROSSPROMO_SECRET", "secret", 1);
    }

    void Give(const httplib::Request& request, httplib::Response& reply, const Engine::Bytes& content) {
        {
            std::lock_guard guard(lock);
            downloads.push_back(request.path + request.get_header_value("If-None-Match"));
        }
        reply.set_header("ETag", "\"7\"");
        if (request.get_header_value("If-None-Match") == "\"7\"")
            reply.status = 304;
        else
            reply.set_content(
                reinterpret_cast<const char*>(content.data()), content.size(), "application/octet-stream");
    }
    std::string Art(const char* type, const char* path) const {
        return R"({"ContentType":")" + std::string(type) + R"(","PortraitUrl":")" + server.Address(path) + R"("})";
    }
    static std::string Promotion(const char* name, int priority, const std::string& arts) {
        return R"({"AppName":")" + std::string(name) + R"(","Priority":)" + std::to_string(priority) +
            R"(,"PromotionId":"1","Arts":[)" + arts + "]}";
    }
    std::string Promotions() const {
        if (!interstitials.empty()) return R"({"xPromo_Inter":[)" + interstitials + "]}";
        return R"({"xPromo_Inter":[)" + Promotion("Late", 5, Art("VIDEO", "/film")) + "," +
            Promotion(
                "Lantern", 1, Art("VIDEO", "/film") + "," + Art("PLAYABLE", "/page") + "," + Art("IMAGE", "/card")) +
            R"(],"xPromo_Window":[)" + Promotion("Window", 1, Art("VIDEO", "/film")) + "]}";
    }
    void Start() { Service().Initialize(*CrossPromoSettings::Instance(), facts, data, tracker); }
    static CrossPromoService& Service() { return CrossPromoService::Instance(); }
    void Press(const char* name) {
        auto corners = Engine::RectOf(*Engine::Scene::Find(name)).WorldCorners();
        Tap(camera->WorldToScreen((corners[0] + corners[2]) * 0.5f));
    }
    static bool IsShown(const char* name) {
        auto object = Engine::Scene::Find(name);
        return object && object->IsActiveInHierarchy();
    }

    TemporaryFolder folder;
    Engine::Bytes picture;
    std::mutex lock; // the server answers on threads of its own
    int failures = 0;
    std::atomic<bool> isHotel = false; // which answers everything with a page of its own
    std::string interstitials;         // instead of the usual ones
    Lines requests, downloads;
    static Lines Copy(std::mutex& lock, const Lines& lines) {
        std::lock_guard guard(lock);
        return lines;
    }
    std::shared_ptr<Modules::Advertising::GameFacts> facts = std::make_shared<Modules::Advertising::GameFacts>();
    std::shared_ptr<CrossPromoAbTestData> data = std::make_shared<CrossPromoAbTestData>();
    std::shared_ptr<NotedTracker> tracker = std::make_shared<NotedTracker>();
    LocalServer server; // ends first, before what its answers use
};

TEST_F(CrossPromoTest, PromotionsCanBeTriedOutFromAText) {
    AdSourcesTestConfiguration configuration(
        R"({"adSources": {"interstitial": null, "inGameVideo": {"waterfall": {"items":
        [{"AppName": "Late", "AppId": "app.late", "AdUrl": "http://film"}, {"AppName": "Early"}]}}}})");
    EXPECT_EQ(configuration.AffectedAdTypes(), std::vector{AdType::InGameVideo});
    auto first = AdImpressionWaterfall(configuration.Promotions(AdType::InGameVideo)).GetNextItem();
    EXPECT_EQ(first->appName + " " + first->deepLink + " " + first->videoLandscapeUrl, "Late app.late http://film");
    EXPECT_THROW(AdSourcesTestConfiguration("{}"), Engine::KeyNotFoundError);
    AdSourcesTestConfiguration switchedOff(R"({"adSources": {"interstitial": false}})");
    EXPECT_TRUE(switchedOff.AffectedAdTypes().empty());
}

TEST_F(CrossPromoTest, AnInterstitialShowsFilmAndCard) {
    data->xPromoInterstitialSkipButtonShowDelay = 0.5f;
    data->xPromoInterstitialCloseOnCLick = false;
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::Interstitial); }));
    std::string request = Copy(lock, requests)[0];
    EXPECT_TRUE(request.starts_with(
        "/api/promotions/v2/"
        "grouped?countryCode=US&width=1080&height=1920&uaCampaignName=spring&idfv=&idKey=advertising_id"))
        << request;
    EXPECT_TRUE(request.ends_with(" Basic ZmFjZXRzOnNlY3JldA==")) << request;

    std::string result;
    auto hear = [&](const AdImpressionResult& heard) { result = heard.ToText(); };
    Service().ShowAd(AdType::Interstitial, "Door", hear);
    Frames::PlayUntil([&] { return !tracker->lines.empty(); });
    EXPECT_FALSE(IsShown("InterstitialView/Skip"));
    Step(30);
    Shoot("promotion-film");
    EXPECT_EQ(Engine::AudioSource::Loudness(), 0);
    Service().ShowAd(AdType::Interstitial, "Window", hear);
    EXPECT_EQ(result, "Status = 'Busy', Placement = Window, Watched = False, Clicked = False");
    Press("InterstitialView/Skip");
    Step(10);
    Shoot("promotion-card");
    Drag({540, 700}, {540, 1300}, 4); // no tap, though it ends on the card
    Press("InterstitialView/EndCard");
    Press("InterstitialView/Close");
    EXPECT_EQ(result, "Status = 'Ok', Placement = Door, Watched = False, Clicked = True");
    EXPECT_EQ(tracker->lines,
        (Lines{"impression Lantern Door", "click Lantern Door", "XPROMO_INTER_SHOW video_shown Lantern False"}));
    EXPECT_FALSE(Engine::Scene::Find("InterstitialView"));
    EXPECT_FALSE(Service().GetAdSource(AdType::Interstitial)->IsShowing());
    Step(30);
    EXPECT_EQ(Engine::AudioSource::Loudness(), 1);
}

TEST_F(CrossPromoTest, AFilmCanBeLooped) {
    data->xPromoInterstitialIsVideoLooped = true;
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::Interstitial); }));
    Service().ShowAd(AdType::Interstitial, "Door");
    ASSERT_TRUE(Frames::PlayUntil([&] { return !tracker->lines.empty(); }));
    auto film = Engine::Scene::Find("InterstitialView")->GetComponentsBelow<AdVideoPlayer>().front();
    ASSERT_TRUE(Frames::PlayUntil([&] { return film->IsWatched(); }));
    Step(10);
    EXPECT_TRUE(film->IsPlaying());
}

TEST_F(CrossPromoTest, OnlyWhatCanBeSeenIsShownAndCounted) {
    struct Case {
        std::string arts;
        Lines told; // to the tracker
        std::string status;
    };
    const Case cases[] = {
        {Art("VIDEO", "/rubbish") + "," + Art("IMAGE", "/card"),
            {"impression Fox Door", "XPROMO_INTER_SHOW video_shown Fox False"}, "Ok"},
        {Art("VIDEO", "/nothing") + "," + Art("PLAYABLE", "/page") + "," + Art("IMAGE", "/card"),
            {"impression Fox Door", "XPROMO_INTER_SHOW video_shown Fox False"}, "Ok"},
        {Art("VIDEO", "/rubbish") + "," + Art("IMAGE", "/rubbish"), {}, "NotAvailable"},
    };
    Start();
    auto source = Service().GetAdSource(AdType::Interstitial);
    ASSERT_TRUE(Frames::PlayUntil([&] { return source->IsAdAvailable(); }));
    auto client = std::make_shared<ApiClient>(server.Address("/api"), "", "");
    client->Connect();
    ASSERT_TRUE(Frames::PlayUntil([&] { return client->IsReady(); }));
    for (const Case& each : cases) {
        SCOPED_TRACE(each.arts);
        auto paper = std::make_shared<InterstitialAdSource>();
        paper->Configure(AdSourcesConfiguration(R"({"xPromo_Inter":[)" + Promotion("Fox", 1, each.arts) + "]}"));
        paper->StartLoadingCycle(std::make_shared<ContentProvider>(folder.Path() / "cache", client));
        ASSERT_TRUE(Frames::PlayUntil([&] { return paper->IsAdAvailable(); }));
        std::string status;
        paper->ShowAd("Door", [&](const AdImpressionResult& result) { status = Engine::NameOf(result.status); });
        Frames::PlayUntil([&] { return !status.empty() || IsShown("InterstitialView/Close"); });
        Step(30);
        if (status.empty()) Press("InterstitialView/Close");
        EXPECT_EQ(status, each.status);
        EXPECT_EQ(std::exchange(tracker->lines, {}), each.told);
        EXPECT_FALSE(paper->IsShowing());
        paper->ShutdownLoadingCycle();
    }
}

TEST_F(CrossPromoTest, APromotionWithoutAnyFileMakesWayForTheNext) {
    interstitials = Promotion("Missing", 1, Art("VIDEO", "/nothing") + "," + Art("PLAYABLE", "/card")) + "," +
        Promotion("Lantern", 2, Art("IMAGE", "/card"));
    Start();
    auto source = Service().GetAdSource(AdType::Interstitial);
    ASSERT_TRUE(Frames::PlayUntil([&] { return source->IsAdAvailable(); }));
    EXPECT_EQ(source->CheckoutAdContentToShow("Door")->adData->appName, "Lantern");
}

TEST_F(CrossPromoTest, AServerThatHasNoFilesIsAskedLessAndLess) {
    interstitials = Promotion("Fox", 1, Art("VIDEO", "/gone"));
    Start();
    for (int i = 0; i < 1200; i++) Frames::Play(0.5f);
    auto asked = Copy(lock, downloads).size();
    EXPECT_GE(asked, 8u);
    EXPECT_LE(asked, 20u);
}

TEST_F(CrossPromoTest, WhatIsLentOutComesBackByItself) {
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    auto source = Service().GetAdSource(AdType::InGameVideo);
    EXPECT_THROW(source->ShowAd("Door", {}), Engine::InvalidOperationError);
    EXPECT_FALSE(source->IsShowing());

    // A screen that is destroyed while its window plays.
    auto made = Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow");
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(Frames::PlayUntil([&] { return source->IsAdAvailable(); }));
        auto screen = Engine::SceneObject::Create("Screen", &canvas->Owner());
        auto window = Engine::Instantiate(*made, screen)->GetComponent<InGameVideoViewController>();
        auto film = window->Owner().GetComponentBelow<AdVideoPlayer>();
        ASSERT_TRUE(Frames::PlayUntil([&] { return film->IsWatched(); }));
        std::string heard;
        window->AdClosed += [&](auto&, const AdImpressionResult& result) { heard += result.ToText(); };
        Engine::Destroy(screen);
        Step(2);
        EXPECT_FALSE(source->IsShowing());
        EXPECT_EQ(heard, "Status = 'Ok', Placement = MainMenu, Watched = True, Clicked = False");
    }
}

// Whatever became of the films before it: a result tells of its own film only.
TEST_F(CrossPromoTest, AFilmsResultIsItsOwn) {
    Start();
    data->xPromoInGameCloseOnClick = false;
    auto window = Engine::Instantiate(
        *Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow"), &canvas->Owner())
                      ->GetComponent<InGameVideoViewController>();
    auto film = window->Owner().GetComponentBelow<AdVideoPlayer>(true);
    std::string heard;
    window->AdClosed += [&](auto&, const AdImpressionResult& result) { heard = result.ToText(); };
    window->Owner().SetActive(false);
    std::mt19937 chance(1);
    for (int time = 0; time < 12; time++) {
        bool isWatched = chance() % 2, isClicked = chance() % 2;
        ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
        window->Owner().SetActive(true);
        ASSERT_TRUE(Frames::PlayUntil([&] { return window->IsPlaying() && (film->IsWatched() || !isWatched); }));
        if (isClicked) Press("canvas/PromotionWindow/View/Content/Footer/Play");
        window->Owner().SetActive(false);
        Step(2);
        EXPECT_EQ(heard,
            "Status = 'Ok', Placement = MainMenu, Watched = " + std::string(isWatched ? "True" : "False") +
                ", Clicked = " + (isClicked ? "True" : "False"))
            << time;
    }

    // Who plays it later begins anew.
    *static_cast<bool*>(Engine::TypeOf<InGameVideoViewController>().FindField("playsAtOnce")->In(window.Get())) = false;
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    window->Owner().SetActive(true);
    ASSERT_TRUE(Frames::PlayUntil([&] { return window->IsReady(); }));
    Press("canvas/PromotionWindow/View/Content/Footer/Play");
    window->Play();
    window->Owner().SetActive(false);
    Step(2);
    EXPECT_TRUE(heard.ends_with("Clicked = False")) << heard;

    // A window that mustn't show anything stays away, whoever asks it to play.
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    data->xPromoInGameStartLevel = 9;
    window->Owner().SetActive(true);
    window->Play();
    EXPECT_FALSE(Frames::PlayUntil([&] { return window->IsVisible() || window->IsPlaying(); }, 1));
}

TEST_F(CrossPromoTest, AFilmThatIsThereNeedsNoNetwork) {
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    auto window = Engine::Instantiate(
        *Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow"), &canvas->Owner())
                      ->GetComponent<InGameVideoViewController>();
    window->Owner().SetActive(false);
    *static_cast<bool*>(Engine::TypeOf<InGameVideoViewController>().FindField("playsAtOnce")->In(window.Get())) = false;
    window->Owner().SetActive(true);
    ASSERT_TRUE(Frames::PlayUntil([&] { return window->IsReady(); }));
    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    window->Play();
    EXPECT_TRUE(window->IsPlaying());
    EXPECT_TRUE(window->IsVisible());
}

TEST_F(CrossPromoTest, AFilmStandsStillWhileItCannotBeSeen) {
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    auto screen = Engine::SceneObject::Create("Screen", &canvas->Owner());
    screen->AddComponent<Engine::RectMask>();
    auto window =
        Engine::Instantiate(*Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow"), screen);
    auto film = window->GetComponentsBelow<AdVideoPlayer>().front();
    ASSERT_TRUE(Frames::PlayUntil([&] { return film->IsPlaying(); }));
    auto moves = [&](float screenPlace, float windowPlace) {
        Engine::RectOf(*screen).SetAnchoredPosition({screenPlace, 0});
        Engine::RectOf(*window).SetAnchoredPosition({windowPlace, 0});
        Step();
        float before = film->Progress();
        Step(20);
        return film->Progress() != before;
    };
    EXPECT_TRUE(moves(0, 0));
    EXPECT_FALSE(moves(0, 300));  // behind the mask
    EXPECT_FALSE(moves(1500, 0)); // beside the screen
    EXPECT_TRUE(moves(0, 0));
}

TEST_F(CrossPromoTest, WithoutAFolderForItsFilesItStaysOff) {
    Files::WriteSafely(folder.Path() / "file", "x");
    Engine::Application::SetDataFolder(folder.Path() / "file");
    Start();
    EXPECT_FALSE(Service().GetAdSource(AdType::Interstitial));
}

TEST_F(CrossPromoTest, TheAdvertisingManagerShowsPromotionsAsInterstitials) {
    Modules::Advertising::AdvertisingManager manager;
    auto service = std::make_shared<CrossPromoAdvertisingServiceImplementor>(facts, data, tracker);
    data->xPromoFirstInterstitialShowNumber = 1;
    manager.Initialize(
        {service}, facts, {std::make_shared<Modules::Advertising::DefaultAdvertisingTestData>(), data}, {}, {});
    ASSERT_TRUE(Frames::PlayUntil([&] { return manager.IsCrossPromoAvailable(); }));
    std::string heard;
    manager.TryShowAdByModule(Modules::Advertising::AdModule::Interstitial, "BeforeResult",
        [&](auto result) { heard = Engine::NameOf(result); });
    ASSERT_TRUE(Frames::PlayUntil([&] { return !tracker->lines.empty(); }));
    EXPECT_TRUE(manager.IsFullScreenAdShowing());
    Press("InterstitialView/Store");
    EXPECT_TRUE(manager.IsFullScreenAdShowing()) << "the click was meant for the game";
    Step(30);
    Press("InterstitialView/Store");
    Step(2);
    EXPECT_EQ(heard, "Success");
    EXPECT_FALSE(manager.IsFullScreenAdShowing());
    EXPECT_EQ(tracker->lines[1], "click Lantern Interstitial");
}

TEST_F(CrossPromoTest, TheServerIsAskedOnceTheCampaignIsKnownAndUntilItAnswers) {
    tracker->campaign = "";
    failures = 2;
    Start();
    Step(5);
    EXPECT_EQ(Service().Status(), ConnectionStatus::Disconnected);
    tracker->Raise(tracker->OnConversionDataReceived);
    tracker->Raise(tracker->OnConversionDataReceived);
    Step();
    EXPECT_EQ(Service().Status(), ConnectionStatus::Connecting);
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }));
    EXPECT_EQ(Copy(lock, requests).size(), 3u);
    Service().Disconnect();
    EXPECT_EQ(Service().Status(), ConnectionStatus::Disconnected);
    Service().Connect();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }));
    Service().ReloadWaterfall();
    EXPECT_TRUE(Frames::PlayUntil([&] { return Copy(lock, requests).size() == 5; }));
}

TEST_F(CrossPromoTest, WhoDoesWithoutItIsNotConnectedByALateCampaign) {
    tracker->campaign = "";
    Start();
    tracker->Raise(tracker->OnConversionDataReceived);
    Service().Disconnect();
    Step(5);
    EXPECT_EQ(Service().Status(), ConnectionStatus::Disconnected);
    Service().Connect();
    EXPECT_TRUE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }));
}

TEST_F(CrossPromoTest, NobodyDoesWithoutItBeforeItIsThere) {
    tracker->campaign = "";
    Service().Disconnect();
    Start();
    tracker->Raise(tracker->OnConversionDataReceived);
    EXPECT_TRUE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }));
}

TEST_F(CrossPromoTest, TheCampaignMayBecomeKnownWhileItStarts) {
    struct HastyTracker : NotedTracker {
        std::string CampaignName() const override {
            Raise(OnConversionDataReceived);
            return "";
        }
    };
    tracker = std::make_shared<HastyTracker>();
    Start();
    EXPECT_TRUE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }));
}

TEST_F(CrossPromoTest, AnAnswerThatIsNoListIsNone) {
    isHotel = true;
    LogLines log;
    Start();
    EXPECT_FALSE(Frames::PlayUntil([] { return Service().Status() == ConnectionStatus::Connected; }, 10));
    Lines told = log.Take();
    EXPECT_EQ(std::count_if(told.begin(), told.end(), [](auto& line) { return line.starts_with("w:[CrossPromo]"); }), 1)
        << testing::PrintToString(told);
    isHotel = false;
    auto source = [] { return Service().GetAdSource(AdType::Interstitial); };
    ASSERT_TRUE(Frames::PlayUntil([&] { return source()->IsAdAvailable(); }));
    isHotel = true;
    Service().ReloadWaterfall();
    for (int i = 0; i < 60; i++) Frames::Play();
    source()->CheckoutAdContentToShow("Door");
    EXPECT_TRUE(Frames::PlayUntil([&] { return source()->IsAdAvailable(); }));
}

TEST_F(CrossPromoTest, WhoHearsThatItHasEndedMayStartAgain) {
    auto client = std::make_shared<ApiClient>(server.Address("/api"), "", "");
    Lines told;
    client->StatusChanged += [&](ConnectionStatus status) {
        told.push_back(Engine::NameOf(status));
        if (status == ConnectionStatus::Disconnected && told.size() < 4) client->Connect();
    };
    Engine::Reachability::Pretend(Engine::NetworkKind::None); // or it may have connected at once
    client->Connect();
    Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
    client->Disconnect();
    EXPECT_TRUE(Frames::PlayUntil([&] { return client->IsReady(); }));
    EXPECT_EQ(told, (Lines{"Connecting", "Disconnecting", "Disconnected", "Connecting", "Connected"}));
}

TEST_F(CrossPromoTest, WhoHearsOfTheConnectionMayEndItAndGetsNoPromotions) {
    for (auto heard : {ConnectionStatus::Connecting, ConnectionStatus::Connected}) {
        auto client = std::make_shared<ApiClient>(server.Address("/api"), "", "");
        int lists = 0;
        client->AdSourcesConfigurationReceived += [&](auto) { lists++; };
        client->StatusChanged += [&](ConnectionStatus status) {
            if (status == heard) client->Disconnect();
        };
        client->Connect();
        EXPECT_FALSE(Frames::PlayUntil([&] { return client->IsReady(); }, 2));
        EXPECT_EQ(client->Status(), ConnectionStatus::Disconnected);
        EXPECT_EQ(lists, 0) << Engine::NameOf(heard);
    }
}

TEST_F(CrossPromoTest, StaysOffWithoutItsDeployment) {
    unsetenv("FACETS_CROSSPROMO_SERVER");
    auto service = std::make_shared<CrossPromoAdvertisingServiceImplementor>(facts, data, tracker);
    std::string status;
    service->OnServiceInitialized += [&](auto&, auto value) { status = ToText(value); };
    service->Initialize();
    EXPECT_EQ(status, "Success");
    Service().ShowAd(AdType::Interstitial, "Door", [&](const AdImpressionResult& result) { status = result.ToText(); });
    EXPECT_EQ(status, "Status = 'NotSupported', Placement = Door, Watched = False, Clicked = False");
    EXPECT_THROW(
        Service().Initialize(*CrossPromoSettings::Instance(), facts, nullptr, tracker), Engine::NullReferenceError);
}

TEST_F(CrossPromoTest, TheSmallWindowPlaysItsFilm) {
    Start();
    ASSERT_TRUE(Frames::PlayUntil([] { return Service().IsAdAvailable(AdType::InGameVideo); }));
    auto made = Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow");
    ASSERT_TRUE(made);
    // Without a layout it looks as its template does.
    Engine::Json::Fill(*data, Engine::JsonNode::Parse(R"({"crossPromoInGameSettings":{"MainMenu":null}})"));
    auto plain = Engine::Instantiate(*made, &canvas->Owner());
    EXPECT_EQ(Engine::RectOf(*plain->Find("View")).SizeDelta(), Engine::Vector2(390, 390));
    Engine::DestroyNow(plain);

    data->crossPromoInGameSettings[Placement::MainMenu] = Engine::Json::Read<InGamePlacementData>(
        R"({"windowSize":{"x":620,"y":900},"headerHeight":90,"footerHeight":130,"header":{"text":"Our other games","size":44},"footer":{"size":40},"buttonSize":{"x":190,"y":86},"buttonText":{"text":"Play","size":36,"color":"white"},"buttonColor":"#ff5a7a"})");
    data->xPromoInGameStartLevel = 4;
    auto hidden = Engine::Instantiate(*made, &canvas->Owner())->GetComponent<InGameVideoViewController>();
    EXPECT_FALSE(hidden->IsVisible());
    data->xPromoInGameStartLevel = 3;
    auto window = Engine::Instantiate(*made, &canvas->Owner())->GetComponent<InGameVideoViewController>();
    ASSERT_TRUE(Frames::PlayUntil([&] { return window->IsPlaying(); }));
    Step(30);
    Shoot("promotion-window");
    // Its copy begins anew.
    auto copy = Engine::Instantiate(*window, &canvas->Owner());
    copy->Play();
    EXPECT_FALSE(copy->IsPlaying());
    Engine::DestroyNow(&copy->Owner());
    EXPECT_EQ(tracker->lines, (Lines{"impression Window MainMenu", "XPROMO_WINDOW_SHOW video_shown Window "}));

    data->xPromoInGameCloseOnClick = true;
    std::string heard;
    window->OnVisibilityChanged += [&](auto&, bool isVisible) { heard += isVisible ? "shown " : "hidden "; };
    window->AdClosed += [&](auto&, const AdImpressionResult& result) { heard += result.ToText(); };
    Press("canvas/PromotionWindow/View/Content/Footer/Play");
    Step(2);
    EXPECT_EQ(std::exchange(heard, {}), "hidden ");
    window->Owner().SetActive(false);
    Step(2);
    EXPECT_EQ(heard, "Status = 'Ok', Placement = MainMenu, Watched = False, Clicked = True");
}

// Its film and its name may have places of their own, which the layout knows nothing of.
TEST_F(CrossPromoTest, ASmallWindowMayBeBuiltInAnotherWay) {
    Start();
    auto window = Engine::Instantiate(
        *Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow"), &canvas->Owner());
    window->SetActive(false);
    Engine::Json::Fill(*window->GetComponent<InGameVideoViewController>(),
        Engine::JsonNode::Parse(R"({ "betweenBars": null, "besideButton": null })"));
    for (const char* part : {"View/Content/Area", "View/Content/Footer/Name"}) {
        auto& rect = Engine::RectOf(*window->Find(part));
        rect.SetAnchors({0, 0.5f}, {0, 0.5f});
        rect.SetSizeDelta({200, 40});
        window->SetActive(true);
        EXPECT_EQ(rect.Size(), Engine::Vector2(200, 40)) << part;
        window->SetActive(false);
    }
}

TEST_F(CrossPromoTest, FilesAreKeptFreshAndCleanedUp) {
    DateTime now(2026, 12, 24, 10, 0, 0, 0, Engine::DateTimeKind::Utc);
    DateTime::SetClock([&] { return now; });
    auto client = std::make_shared<ApiClient>(server.Address("/api"), "", "");
    std::filesystem::path root = folder.Path() / "cache";
    auto cache = std::make_shared<ContentProvider>(root, client);
    auto get = [&](const char* path) {
        auto task = cache->RequestFileAsync(server.Address(path), "jpg", "Interstitial", {});
        auto same = cache->RequestFileAsync(server.Address(path), "jpg", "Interstitial", {});
        Frames::PlayUntil([&] { return task.IsDone() && same.IsDone(); });
        EXPECT_EQ(task.Status(), same.Status());
        return task.HasSucceeded() ? task.Result() : nullptr;
    };
    EXPECT_FALSE(get("/card"));
    client->Connect();
    ASSERT_TRUE(Frames::PlayUntil([&] { return client->IsReady(); }));
    EXPECT_FALSE(get("/nothing"));
    std::string path = get("/card")->path;
    EXPECT_EQ(Files::Read(path), picture);
    EXPECT_EQ(std::filesystem::path(path).parent_path(), root / "data/Interstitial/jpg");
    now = now.AddDays(1.9);
    get("/card");
    now = now.AddDays(0.2);
    EXPECT_EQ(get("/card")->path, path);
    EXPECT_EQ(Copy(lock, downloads), (Lines{"/card", "/card\"7\""}));

    // The next runs.
    auto restart = [&](double days) {
        now = now.AddDays(days);
        cache = std::make_shared<ContentProvider>(root, client);
        EXPECT_TRUE(cache->IsReady());
    };
    restart(1);
    EXPECT_EQ(get("/card")->path, path);
    restart(5.1);
    EXPECT_FALSE(Files::Exists(path));
    get("/card");
    Files::WriteSafely(folder.Path() / "precious", "x");
    Files::WriteSafely(root / "context.json",
        R"({"Version":1,"CachedItems":{"a":{"FileDescriptor":{"Path":")" + (folder.Path() / "precious").string() +
            R"(","ETag":null},"ExpirationDate":"2001-01-01T00:00:00Z","LastUseTime":"2001-01-01T00:00:00Z"}},"JunkFiles":[]})");
    restart(0);
    EXPECT_TRUE(Files::Exists(folder.Path() / "precious"));
    Files::WriteSafely(root / "context.json", "{");
    restart(0);
    EXPECT_TRUE(Files::List(root).empty());
    DateTime::SetClock({});
}

TEST(CrossPromoAbTestDataTest, WhatRemoteValuesLeaveOutKeepsItsDefault) {
    auto read = Modules::Halvex::Serialization::LibraryJsonSerializer().Deserialize<CrossPromoAbTestData>(
        R"({"crossPromoInGameSettings":{"StartLevel":{"header":{"size":40},"footer":{"size":40}}}})");
    ASSERT_EQ(read.crossPromoInGameSettings.size(), 1u);
    const InGamePlacementData& layout = *read.crossPromoInGameSettings.at(Placement::StartLevel);
    EXPECT_EQ(layout.header.alignment, Engine::Corner::MiddleCenter);
    EXPECT_EQ(layout.footer.alignment, Engine::Corner::MiddleLeft);
    EXPECT_EQ(layout.footer.size, 40);
}

TEST(AdDataTest, PromotionsNeedFittingArts) {
    auto names = [](const std::string& reply, AdType type) {
        Lines result;
        AdSourcesConfiguration configuration(reply);
        for (const auto& each : configuration.Promotions(type))
            result.push_back(each->appName + each->videoPortraitUrl + each->bannerPortraitUrl);
        return result;
    };
    std::string promotions =
        R"([{"AppName":"a","Priority":2,"Arts":[{"ContentType":"IMAGE","PortraitUrl":"i"},{"ContentType":"VIDEO","PortraitUrl":"v"}]},
        {"AppName":"b","Priority":1,"Arts":[{"ContentType":"VIDEO","PortraitUrl":"v"}]},{"AppName":"c","Priority":1,"Arts":[{"ContentType":"video"}]},{"AppName":"d","Arts":[]},
        {"AppName":"e","Priority":1,"Arts":[{"ContentType":"IMAGE","PortraitUrl":"i"}]}])";
    EXPECT_EQ(names(R"({"xPromo_Inter":)" + promotions + "}", AdType::Interstitial), (Lines{"bv", "ei", "avi"}));
    EXPECT_EQ(names(R"({"xPromo_Window":)" + promotions + "}", AdType::InGameVideo), Lines{"bv"});
    EXPECT_TRUE(AdSourcesConfiguration("{}").AffectedAdTypes().empty());
    for (const char* broken :
        {"", "null", "{", "<html>", "[1]", R"({"xPromo_Inter":5})", R"({"xPromo_Inter":[{"AppName":"a"}]})"})
        EXPECT_THROW(AdSourcesConfiguration{broken}, Engine::Error) << broken;
}

TEST(AdDataTest, TheWaterfallGoesAroundPastInstalledGames) {
    auto list = [](const char* names) {
        AdDataList result;
        for (const char* name = names; *name; name++) {
            auto data = std::make_shared<AdData>();
            data->appName = *name;
            result.push_back(data);
        }
        return AdImpressionWaterfall(result);
    };
    AdImpressionWaterfall waterfall = list("abcdef");
    auto next = [&](int count) {
        std::string names;
        for (int i = 0; i < count; i++) names += waterfall.GetNextItem()->appName;
        return names;
    };
    EXPECT_EQ(next(11), "abcdefabcde");
    waterfall.RefreshQueue(list("xyz"));
    EXPECT_EQ(next(2), "zx");
    waterfall.RefreshQueue({});
    EXPECT_FALSE(waterfall.GetNextItem());
    EXPECT_THROW(CrossPromoUtils::IsApplicationInstalled(""), Engine::ArgumentNullError);
}

}

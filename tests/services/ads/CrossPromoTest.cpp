#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Instantiate.h"
#include "services/ads/crosspromo/CrossPromoAdvertisingServiceImplementor.h"
#include "services/ads/crosspromo/CrossPromoUtils.h"
#include "services/ads/crosspromo/InGameVideoViewController.h"
#include "services/ads/crosspromo/InterstitialViewController.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/media/VideoFile.h"
#include "tests/engine/ui/Interface.h"
#include "tests/services/ads/Advertising.h"

namespace CrossPromo {

using Engine::DateTime;
namespace Files = Engine::Files;

// Notes what it is told.
struct NotedTracker : ICrossPromoTracker {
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
            requests.push_back(request.target + " " + request.get_header_value("Authorization"));
            if (failures-- > 0)
                reply.status = 500;
            else
                reply.set_content(Promotions(), "application/json");
        });
        server->Get("/film", [this](const httplib::Request& request, httplib::Response& reply) {
            Give(request, reply, Files::Read(folder.Path() / "film"));
        });
        server->Get("/card",
            [this](const httplib::Request& request, httplib::Response& reply) { Give(request, reply, picture); });
        server->Get("/page", [this](const httplib::Request& request, httplib::Response& reply) {
            Give(request, reply,
                {'<', 't', 'i', 't', 'l', 'e', '>', 'P', 'l', 'a', 'y', '<', '/', 't', 'i', 't', 'l', 'e', '>'});
        });
        server.Start();
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        setenv("FACETS_CROSSPROMO_SERVER", server.Address().c_str(), 1);
        setenv("FACETS_CROSSPROMO_APP", "facets", 1);
        setenv("FACETS_CROSSPROMO_SECRET", "secret", 1);
    }

    void Give(const httplib::Request& request, httplib::Response& reply, const Engine::Bytes& content) {
        downloads.push_back(request.path + request.get_header_value("If-None-Match"));
        reply.set_header("ETag", "\"7\"");
        if (request.get_header_value("If-None-Match") == "7")
            reply.status = 304;
        else
            reply.set_content(
                reinterpret_cast<const char*>(content.data()), content.size(), "application/octet-stream");
    }
    std::string Promotions() const {
        auto art = [&](const char* type, const char* path) {
            return R"({"ContentType":")" + std::string(type) + R"(","PortraitUrl":")" + server.Address(path) + R"("})";
        };
        auto promotion = [](const char* name, int priority, const std::string& arts) {
            return R"({"AppName":")" + std::string(name) + R"(","Priority":)" + std::to_string(priority) +
                R"(,"PromotionId":"1","Arts":[)" + arts + "]}";
        };
        return R"({"xPromo_Inter":[)" + promotion("Late", 5, art("VIDEO", "/film")) + "," +
            promotion(
                "Lantern", 1, art("VIDEO", "/film") + "," + art("PLAYABLE", "/page") + "," + art("IMAGE", "/card")) +
            R"(],"xPromo_Window":[)" + promotion("Window", 1, art("VIDEO", "/film")) + "]}";
    }
    template <class Condition> static bool WaitFor(Condition condition) {
        for (int i = 0; i < 5000 && !condition(); i++, std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            Engine::Scene::Step(0.001f);
        return condition();
    }
    void Start() { Promotion().Initialize(*CrossPromoSettings::Instance(), facts, data, tracker); }
    static CrossPromoService& Promotion() { return CrossPromoService::Instance(); }
    void Press(const char* name) { Tap(camera->WorldToScreen(Engine::Scene::Find(name)->GetTransform().Position())); }
    static bool IsShown(const char* name) {
        auto object = Engine::Scene::Find(name);
        return object && object->IsActiveInHierarchy();
    }

    TemporaryFolder folder;
    LocalServer server;
    Engine::Bytes picture;
    int failures = 0;
    Lines requests, downloads;
    std::shared_ptr<Modules::Advertising::GameFacts> facts = std::make_shared<Modules::Advertising::GameFacts>();
    std::shared_ptr<CrossPromoAbTestData> data = std::make_shared<CrossPromoAbTestData>();
    std::shared_ptr<NotedTracker> tracker = std::make_shared<NotedTracker>();
};

TEST_F(CrossPromoTest, PromotionsCanBeTriedOutFromAText) {
    AdSourcesTestConfiguration configuration(
        R"({"adSources": {"interstitial": null, "inGameVideo": {"waterfall": {"items":
        [{"AppName": "Late", "AppId": "app.late", "AdUrl": "http://film"}, {"AppName": "Early"}]}}}})");
    EXPECT_EQ(configuration.AffectedAdTypes(), std::vector{AdType::InGameVideo});
    auto first = AdImpressionWaterfall(configuration.Promotions(AdType::InGameVideo)).GetNextItem();
    EXPECT_EQ(first->appName + " " + first->deepLink + " " + first->videoLandscapeUrl, "Late app.late http://film");
    EXPECT_THROW(AdSourcesTestConfiguration("{}"), Engine::KeyNotFoundError);
}

TEST_F(CrossPromoTest, AnInterstitialShowsFilmPageAndCard) {
    data->xPromoInterstitialSkipButtonShowDelay = 0.5f;
    data->xPromoInterstitialCloseOnCLick = false;
    Start();
    ASSERT_TRUE(WaitFor([] { return Promotion().IsAdAvailable(AdType::Interstitial); }));
    EXPECT_TRUE(requests[0].starts_with(
        "/api/promotions/v2/"
        "grouped?countryCode=US&width=1080&height=1920&uaCampaignName=spring&idfv=&idKey=advertising_id"))
        << requests[0];
    EXPECT_TRUE(requests[0].ends_with(" Basic ZmFjZXRzOnNlY3JldA==")) << requests[0];

    std::string result;
    auto hear = [&](const AdImpressionResult& heard) { result = heard.ToText(); };
    Promotion().ShowAd(AdType::Interstitial, "Door", hear);
    WaitFor([&] { return !tracker->lines.empty(); });
    EXPECT_FALSE(IsShown("InterstitialView/Skip"));
    Step(30);
    Shoot("promotion-film");
    Promotion().ShowAd(AdType::Interstitial, "Window", hear);
    EXPECT_EQ(result, "Status = 'Busy', Placement = Window, Watched = False, Clicked = False");
    Press("InterstitialView/Skip");
    Step(10);
    Shoot("promotion-page");
    EXPECT_FALSE(IsShown("InterstitialView/Close"));
    Press("InterstitialView/AdWebView/Close");
    Step(10);
    Shoot("promotion-card");
    Press("InterstitialView/Close");
    EXPECT_EQ(result, "Status = 'Ok', Placement = Door, Watched = False, Clicked = False");
    EXPECT_EQ(tracker->lines, (Lines{"impression Lantern Door", "XPROMO_INTER_SHOW video_shown Lantern False"}));
    EXPECT_FALSE(Engine::Scene::Find("InterstitialView"));
    EXPECT_FALSE(Promotion().GetAdSource(AdType::Interstitial)->IsShowing());
}

TEST_F(CrossPromoTest, TheAdvertisingManagerShowsPromotionsAsInterstitials) {
    Modules::Advertising::AdvertisingManager manager;
    auto service = std::make_shared<CrossPromoAdvertisingServiceImplementor>(facts, data, tracker);
    data->xPromoFirstInterstitialShowNumber = 1;
    manager.Initialize(
        {service}, facts, {std::make_shared<Modules::Advertising::DefaultAdvertisingTestData>(), data}, {}, {});
    ASSERT_TRUE(WaitFor([&] { return manager.IsCrossPromoAvailable(); }));
    std::string heard;
    manager.TryShowAdByModule(Modules::Advertising::AdModule::Interstitial, "BeforeResult",
        [&](auto result) { heard = Engine::NameOf(result); });
    ASSERT_TRUE(WaitFor([&] { return !tracker->lines.empty(); }));
    EXPECT_TRUE(manager.IsFullScreenAdShowing());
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
    EXPECT_EQ(Promotion().Status(), ConnectionStatus::Disconnected);
    tracker->OnConversionDataReceived();
    tracker->OnConversionDataReceived();
    Step();
    EXPECT_EQ(Promotion().Status(), ConnectionStatus::Connecting);
    ASSERT_TRUE(WaitFor([] { return Promotion().Status() == ConnectionStatus::Connected; }));
    EXPECT_EQ(requests.size(), 3u);
    Promotion().Disconnect();
    EXPECT_EQ(Promotion().Status(), ConnectionStatus::Disconnected);
}

TEST_F(CrossPromoTest, StaysOffWithoutItsDeployment) {
    unsetenv("FACETS_CROSSPROMO_SERVER");
    auto service = std::make_shared<CrossPromoAdvertisingServiceImplementor>(facts, data, tracker);
    std::string status;
    service->OnServiceInitialized += [&](auto&, auto value) { status = ToText(value); };
    service->Initialize();
    EXPECT_EQ(status, "Success");
    Promotion().ShowAd(
        AdType::Interstitial, "Door", [&](const AdImpressionResult& result) { status = result.ToText(); });
    EXPECT_EQ(status, "Status = 'NotSupported', Placement = Door, Watched = False, Clicked = False");
    EXPECT_THROW(
        Promotion().Initialize(*CrossPromoSettings::Instance(), facts, nullptr, tracker), Engine::NullReferenceError);
}

TEST_F(CrossPromoTest, TheSmallWindowPlaysItsFilm) {
    data->crossPromoInGameSettings[Placement::MainMenu] = Engine::Json::Read<InGamePlacementData>(
        R"({"windowSize":{"x":620,"y":900},"headerHeight":90,"footerHeight":130,"header":{"text":"Our other games","size":44},"footer":{"size":40},"buttonSize":{"x":190,"y":86},"buttonText":{"text":"Play","size":36,"color":"white"},"buttonColor":"#ff5a7a"})");
    Start();
    ASSERT_TRUE(WaitFor([] { return Promotion().IsAdAvailable(AdType::InGameVideo); }));
    auto made = Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/PromotionWindow");
    ASSERT_TRUE(made);
    data->xPromoInGameStartLevel = 4;
    auto hidden = Engine::Instantiate(*made, &canvas->Owner())->GetComponent<InGameVideoViewController>();
    EXPECT_FALSE(hidden->IsVisible());
    data->xPromoInGameStartLevel = 3;
    auto window = Engine::Instantiate(*made, &canvas->Owner())->GetComponent<InGameVideoViewController>();
    ASSERT_TRUE(WaitFor([&] { return window->IsPlaying(); }));
    Step(30);
    Shoot("promotion-window");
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

TEST_F(CrossPromoTest, FilesAreKeptFreshAndCleanedUp) {
    DateTime now(2026, 12, 24, 10, 0, 0, 0, Engine::DateTimeKind::Utc);
    DateTime::SetClock([&] { return now; });
    auto client = std::make_shared<ApiClient>(server.Address("/api"), "", "");
    std::filesystem::path root = folder.Path() / "cache";
    auto cache = std::make_shared<ContentProvider>(root, client);
    auto get = [&](const char* path) {
        auto task = cache->RequestFileAsync(server.Address(path), "jpg", "Interstitial", {});
        auto same = cache->RequestFileAsync(server.Address(path), "jpg", "Interstitial", {});
        WaitFor([&] { return task.IsDone() && same.IsDone(); });
        EXPECT_EQ(task.Status(), same.Status());
        return task.HasSucceeded() ? task.Result() : nullptr;
    };
    EXPECT_FALSE(get("/card"));
    client->Connect();
    ASSERT_TRUE(WaitFor([&] { return client->IsReady(); }));
    EXPECT_FALSE(get("/nothing"));
    std::string path = get("/card")->path;
    EXPECT_EQ(Files::Read(path), picture);
    EXPECT_EQ(std::filesystem::path(path).parent_path(), root / "data/Interstitial/jpg");
    now = now.AddDays(1.9);
    get("/card");
    now = now.AddDays(0.2);
    EXPECT_EQ(get("/card")->path, path);
    EXPECT_EQ(downloads, (Lines{"/card", "/card7"}));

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
    for (const char* broken : {"{", "[1]", R"({"xPromo_Inter":5})", "{}"})
        EXPECT_TRUE(AdSourcesConfiguration(broken).AffectedAdTypes().empty()) << broken;
    for (const char* empty : {"", "null", R"({"xPromo_Inter":[{"AppName":"a"}]})"})
        EXPECT_THROW(AdSourcesConfiguration{empty}, Engine::InvalidDataError) << empty;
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

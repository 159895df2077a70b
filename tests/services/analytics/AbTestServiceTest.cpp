#include "services/analytics/abtest/AbTestService.h"

#include "engine/device/Files.h"
#include "engine/device/Reachability.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "services/analytics/abtest/Demo.h"
#include "services/analytics/abtest/SamplingService.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

namespace Modules::AbTest {

using General::Services::CreateServiceSingleton;

struct Prices : IAbTestData {
    int hints = 1, coins = 1;
    Engine::Color sign = Engine::Color::White;
    DESCRIBE(Prices, (IAbTestData), hints, coins, sign)
};
DESCRIBED(Prices)

struct Tags : IAbTestData {
    std::vector<int> tags;
    DESCRIBE(Tags, (IAbTestData), tags)
};
DESCRIBED(Tags)

struct Listener : General::Abstraction::IAnalyticsManager {
    std::string events;
    void SendEvent(const std::string& name, const General::Abstraction::EventParameters& parameters) override {
        events += name;
        for (const auto& [key, value] : parameters)
            if (!value.empty()) events += " " + value;
        events += ", ";
    }
    void SendEvent(const Engine::Type&, const std::string& name,
        const General::Abstraction::EventParameters& parameters) override {
        SendEvent(name, parameters);
    }
    DESCRIBE(Listener, (General::Abstraction::IAnalyticsManager))
};
DESCRIBED(Listener)

struct AbTestServiceTest : PhoneTest {
    std::string manifest, condition, path;
    int status = 200;
    std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    std::shared_ptr<AbTestServiceSettings> settings = std::make_shared<AbTestServiceSettings>();
    std::shared_ptr<Prices> prices = std::make_shared<Prices>();
    LocalServer server; // ends first, before what its answers use

    AbTestServiceTest() {
        server->Get(".*", [this](const httplib::Request& request, httplib::Response& reply) {
            path = request.path;
            condition = request.get_header_value("If-None-Match");
            reply.status = status;
            reply.set_header("ETag", "\"" + std::to_string(manifest.size()) + "\"");
            if (status == 200) reply.set_content(manifest, "application/json");
        });
        server.Start();
        setenv("FACETS_ABTEST_ENDPOINT", server.Address("/v2").c_str(), 1);
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        CreateServiceSingleton<General::Abstraction::IAnalyticsManager>(listener);
        CreateServiceSingleton<AbTestServiceSettings>(settings);
        settings->ProjectName = "my game";
        settings->AddTestData(prices);
    }
    // Starts the service as a new run of the program would; answers the events.
    std::string Start(AbTestService& service) {
        bool isOver = false;
        service.InitializeService(
            General::Services::Container(), [&] { isOver = true; }, [](General::InitializationStatus) { FAIL(); });
        Frames::PlayUntil([&] { return isOver; });
        EXPECT_TRUE(service.IsReady());
        return std::exchange(listener->events, {});
    }
    std::string Start() {
        AbTestService service;
        return Start(service);
    }
};

TEST_F(AbTestServiceTest, APlayerStaysInAGroupAsLongAsTheServerKnowsIt) {
    manifest =
        R"({"config":{"version":"7","Data":{"hints":2,"coins":5}},"ab_test":{"percent":100,"data":{"rich":{"distributionPercent":100,"coins":50,"sign":{"r":1,"g":0,"b":0,"a":1}}}}})";
    AbTestService service;
    EXPECT_EQ(Start(service), "ab_test_join rich 0, ");
    EXPECT_EQ(path, "/v2/android/my_game.json");
    EXPECT_EQ(condition, "\"\"");
    EXPECT_EQ(prices->hints, 2);
    EXPECT_EQ(prices->coins, 50);
    EXPECT_EQ(prices->sign, (Engine::Color{1, 0, 0}));
    EXPECT_EQ(service.CurrentGroupName(), "rich");
    EXPECT_EQ(service.GetTestData<Prices>(), prices);
    EXPECT_THROW(service.GetTestData<General::Abstraction::RemoteAvailabilityAbTestData>(), Engine::KeyNotFoundError);
    EXPECT_THROW(AbTestService().GetTestData<Prices>(), Engine::InvalidOperationError);

    // An answer that can't be read takes nothing away.
    std::string good = std::exchange(manifest, "<html>");
    *prices = {};
    EXPECT_EQ(Start(), "");
    EXPECT_EQ(prices->coins, 50);
    manifest = good;

    status = 304;
    *prices = {};
    AbTestService next;
    EXPECT_EQ(Start(next), "");
    EXPECT_EQ(condition, "\"" + std::to_string(manifest.size()) + "\"");
    EXPECT_EQ(prices->coins, 50);
    EXPECT_EQ(next.RemoteManifestModel()->RemoteConfig->Version, "7");

    status = 200;
    manifest =
        R"({"config":{"version":"8","Data":{"hints":3,"coins":"many"}},"ab_test":{"percent":100,"data":{"poor":{"distributionPercent":100}}}})";
    *prices = {};
    EXPECT_EQ(Start(), "ab_test_exit, config_change 8_default, ");
    EXPECT_EQ(prices->hints, 3);
    EXPECT_EQ(prices->coins, 1); // a value that doesn't fit leaves the rest alone
}

TEST_F(AbTestServiceTest, WithoutAnAnswerTheGameStartsWithItsOwnValues) {
    manifest = "[]";
    EXPECT_EQ(Start(), "ab_test_join Failed to parse AB Test manifest. hardcoded 1, ");
    manifest = R"({"ab_test":{"percent":100,"data":{"rich":{"distributionPercent":"most"}}}})";
    EXPECT_EQ(Start(), "");
    manifest =
        R"({"config":{"version":"9","Data":{"hints":4}},"ab_test":{"percent":100,"data":{"rich":{"distributionPercent":100}}}})";
    EXPECT_EQ(Start(), "config_change 9_default, "); // who has started without a group stays without
    EXPECT_EQ(prices->hints, 4);
    setenv("FACETS_ABTEST_ENDPOINT", "", 1);
    *prices = {};
    EXPECT_EQ(Start(), "");
    EXPECT_EQ(prices->hints, 4);
}

TEST_F(AbTestServiceTest, TheMakersTryValuesFromAResource) {
    Engine::Files::CreateFolder(folder.Path() / "Resources");
    Engine::Files::WriteSafely(
        folder.Path() / "Resources/tried.json", std::string_view(R"({"config":{"Version":"7","Data":{"hints":2}}})"));
    Engine::Application::SetAssetsFolder(folder.Path());
    for (const char* asset : {"missing", "tried"}) {
        *settings = AbTestServiceSettings(asset);
        settings->AddTestData(prices);
        Start();
        EXPECT_EQ(prices->hints, asset == std::string("tried") ? 2 : 1);
    }
    EXPECT_EQ(path, "");
}

TEST(AbTestDemoTest, TellsWhatItIsGiven) {
    LogLines log;
    Demo::AnalyticsService().SendEvent("start", {{"a", "1"}, {"b", "2"}});
    EXPECT_EQ(log.Take(), Lines{"i:log event 'start' (a = '1', b = '2')"});
    EXPECT_TRUE(Demo::GameTestData().ToText().starts_with("MinLevelForInterstitialShowing = 4\n"));
}

TEST_F(AbTestServiceTest, AllRecordsAreDumpedTogether) {
    auto first = std::make_shared<Tags>(), second = std::make_shared<Tags>();
    first->tags = {1, 2};
    second->tags = {2, 3};
    AbTestService::DumpTestsData(folder.Path() / "dump", {first, prices, second});
    EXPECT_TRUE(
        Engine::Files::ReadText(folder.Path() / "dump").starts_with(R"({"tags":[1,2,3],"hints":1,"coins":1,"sign":)"));
}

TEST(AbTestManifestTest, AnEmptyOneIsNone) {
    AbTestServiceData data;
    EXPECT_FALSE(data.ReadManifest());
    data.manifest = JsonNode::Members();
    EXPECT_FALSE(data.ReadManifest());
    data.manifest = AbTestManifest().ToNode();
    EXPECT_TRUE(data.ReadManifest());
}

TEST(AbTestManifestTest, AListThatBreaksOffChangesNothing) {
    auto record = std::make_shared<Tags>();
    record->tags = {1, 2};
    AbTestManifest manifest;
    manifest.RemoteConfigData = JsonNode::Parse(R"({"tags":[3,"many"]})");
    manifest.PopulateTestsData({record});
    EXPECT_EQ(record->tags, (std::vector{1, 2}));
    manifest.RemoteConfigData = JsonNode::Parse(R"({"tags":[3]})");
    manifest.PopulateTestsData({record});
    EXPECT_EQ(record->tags, std::vector{3});
}

TEST(AbTestDataModelTest, SharesDecideTheGroup) {
    AbTestDataModel model;
    model.Percent = 50;
    model.Data = JsonNode::Parse(
        R"({"a":{"distributionPercent":10},"none":{"distributionPercent":0},"b":{"distributionPercent":60},"c":{}})");
    std::map<std::string, int> drawn;
    for (int i = 0; i < 10000; i++) drawn[model.GetRandomTestData().first]++;
    EXPECT_EQ(drawn.size(), 3u);
    EXPECT_NEAR(drawn["a"], 500, 150);
    EXPECT_NEAR(drawn["b"], 3000, 300);
}

TEST_F(AbTestServiceTest, DevicesAreSampledOnceAndAtMostOnceMore) {
    auto service = std::make_shared<AbTestService>();
    auto sampling = std::make_shared<General::Abstraction::SamplingAbTestData>();
    settings->AddTestData(sampling);
    manifest = "{}";
    Start(*service);
    CreateServiceSingleton<General::Abstraction::IAbTestService>(service);
    // Percent, whether a second draw is allowed, whether events are then blocked, and what is sent.
    const std::tuple<int, bool, bool, std::string> runs[] = {
        {0, false, false, "analytics_join, "}, {100, false, false, ""}, {100, true, true, ""}, {0, true, true, ""}};
    for (const auto& [percent, isMigrationAllowed, isBlocking, events] : runs) {
        sampling->SamplingDropPercent = percent;
        sampling->IsSamplingMigrationAllowed = isMigrationAllowed;
        SamplingService sampler;
        sampler.InitializeService(General::Services::Container(), {[] {}}, {});
        EXPECT_EQ(sampler.IsBlockingEventsEnabled(), isBlocking);
        EXPECT_EQ(sampler.BlockedEventsList().size(), 45u);
        EXPECT_EQ(std::exchange(listener->events, {}), events);
    }
}

// The server's file is named so, too.
TEST(AbTestServiceSettingsTest, EachLetterThatIsntPlainBecomesOneSign) {
    EXPECT_EQ(AbTestServiceSettings::FormatProjectName("Bücher 2.0"), "B_cher_2_0");
}

TEST_F(AbTestServiceTest, TheValuesMayComeWhenNobodyWaitsAnyMore) {
    auto service = std::make_shared<AbTestService>();
    bool isOver = false;
    service->InitializeService(General::Services::Container(), [&] { isOver = true; }, {});
    service.reset();
    EXPECT_TRUE(Frames::PlayUntil([&] { return isOver; }));
}

}

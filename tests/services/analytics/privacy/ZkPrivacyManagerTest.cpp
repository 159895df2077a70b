#include "services/analytics/privacy/ZkPrivacyManager.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/device/Analytics.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Lifecycle.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "phone/Region.h"
#include "platform/device/AdvertisingIdentifierService.h"
#include "services/analytics/abtest/AbTestService.h"
#include "services/analytics/privacy/AtTrackingManager.h"
#include "services/analytics/privacy/ZkEeaLocationManager.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

namespace Modules::Privacy {

using General::Services::CreateServiceSingleton;
namespace CustomPreferences = General::CustomPreferences;
namespace Activity = Phone::Activity;

struct ZkPrivacyManagerTest : PhoneTest {
    std::mutex lock;
    Lines asked;
    std::string login;
    std::deque<std::string> userStates{R"({"targeting":true,"userStatus":"ACTIVE"})"}; // the last one for good
    std::deque<std::pair<int, std::string>> agreementAnswers;                          // then 200 for good
    std::string events, idfa = "number-1";
    bool isStarted = false;
    Engine::Ref<ZkPrivacyManager> manager;
    LocalServer server; // ends first, before what its answers use

    ZkPrivacyManagerTest() {
        auto note = [this](const httplib::Request& request) {
            std::lock_guard guard(lock);
            asked.push_back(request.method + " " + request.path + " " + request.body);
            login = request.get_header_value("Authorization");
        };
        server->Post("/api/user", [=, this](const httplib::Request& request, httplib::Response& reply) {
            note(request);
            std::lock_guard guard(lock);
            auto [status, text] = agreementAnswers.empty()
                ? std::pair(200, std::string(R"({"appId":"a","id":"u7","idfv":null,"status":"NEW","targeting":false})"))
                : agreementAnswers.front();
            if (!agreementAnswers.empty()) agreementAnswers.pop_front();
            reply.status = status;
            reply.body = text;
        });
        server->Post("/api/user/idfa", [=](const httplib::Request& request, httplib::Response&) { note(request); });
        server->Get("/api/user/u7", [=, this](const httplib::Request& request, httplib::Response& reply) {
            note(request);
            std::lock_guard guard(lock);
            reply.body = userStates.front();
            if (userStates.size() > 1) userStates.pop_front();
        });
        server->Get("/api/user/token/u7", [=](const httplib::Request& request, httplib::Response& reply) {
            note(request);
            reply.body = "t0k";
        });
        server.Start();
        Engine::Application::SetDebugBuild(false);
        setenv("FACETS_CONSENT_SERVER", server.Address().c_str(), 1);
        setenv("FACETS_CONSENT_APP", "com.maker.game", 1);
        setenv("FACETS_CONSENT_KEY", "key", 1);
        setenv("FACETS_URLS_TERMS", "https://terms.example/page", 1);
        Engine::Application::SetOpensAddresses(false);
        Engine::Application::SetAdvertisingIdentifierSource([this](Engine::Application::AdvertisingAnswer answer) {
            answer(idfa, true, "");
            return true;
        });
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        Engine::Analytics::SetEnabled(false);
        Engine::Analytics::OnSent +=
            [this](const std::string& name, const Engine::Analytics::Parameters&) { events += name + " "; };
        CreateServiceSingleton<General::IAdvertisingIdentifier>(
            std::make_shared<General::Utilities::AdvertisingIdentifierService>());
    }

    void Start() {
        manager = Engine::SceneObject::Create("Privacy")->AddComponent<ZkPrivacyManager>();
        manager->InitializeService(General::Services::Container(), [this] { isStarted = true; }, {});
    }
    bool WaitForStart() {
        return Frames::PlayUntil([this] { return isStarted; });
    }
    std::string PopupText() {
        Frames::PlayUntil([] { return Activity::CurrentPopup().has_value(); });
        auto popup = Activity::CurrentPopup();
        return popup ? popup->title + ": " + popup->message.substr(0, 20) + " [" + popup->labels[0] + "|" +
                popup->labels[1] + "|" + popup->labels[2] + "]"
                     : "";
    }
    Lines WaitForRequests(std::size_t count) {
        Frames::PlayUntil([&] {
            std::lock_guard guard(lock);
            return asked.size() >= count;
        });
        for (int i = 0; i < 10; i++) Frames::Play(); // the answers are read
        std::lock_guard guard(lock);
        return std::exchange(asked, {});
    }
    // In alphabetical order: who hears of it first is left to the linker.
    static Lines ConsentTold() {
        Lines told;
        for (const std::string& line : Phone::Calls::Take())
            if (line.find("SetUserConsent") != std::string::npos || line.starts_with("Firebase collection"))
                told.push_back(line);
        std::sort(told.begin(), told.end());
        return told;
    }
    static Lines Told(const std::string& flag) {
        return {flag == "true" ? "Firebase collection on" : "Firebase collection off",
            "ZkAppsFlyerSetUserConsent(" + flag + ")", "ZkMoPubSetUserConsent(" + flag + ")"};
    }
    // A player who answered in an earlier run.
    static void RememberPlayer(bool consent) {
        for (const char* key :
            {"was_privacy_popups_shown", "was_idfa_saved_on_server", "was_device_id_saved_on_server"})
            CustomPreferences::SetBool(key, true);
        CustomPreferences::SetBool("is_user_consent_available", consent);
        CustomPreferences::SetString("user_id_gdpr", "u7");
        CustomPreferences::SetString("saved_idfa", "number-1");
    }
};

TEST_F(ZkPrivacyManagerTest, InEuropeTheGameStartsWhenThePlayerHasAnswered) {
    Phone::Region::isInEurope = true;
    int announced = 0;
    ZkPrivacyManager::OnFirstGDPRPopupReadyToShow += [&] { announced++; };
    Start();
    const std::string first = "Important: By choosing ACCEPT,  [ACCEPT||Terms of Use]",
                      second = "Important: Tap ACCEPT to get be [ACCEPT||Deny]";
    EXPECT_EQ(PopupText(), first);
    // He reads the terms and comes back.
    Activity::PressButton("Terms of Use");
    Answer();
    Engine::Scene::SendFocus(false);
    Engine::Scene::Step(4);
    Engine::Scene::Step(4);
    EXPECT_FALSE(Activity::CurrentPopup());
    Engine::Scene::SendFocus(true);
    EXPECT_EQ(PopupText(), first);
    // This time no page takes him away.
    Activity::PressButton("Terms of Use");
    Answer();
    Engine::Scene::Step(4);
    EXPECT_EQ(PopupText(), first);
    Activity::PressButton("ACCEPT");
    EXPECT_EQ(PopupText(), second);
    EXPECT_FALSE(isStarted);
    EXPECT_EQ(ConsentTold(), Lines());
    Activity::PressButton("Deny");
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(ConsentTold(), Told("false"));
    EXPECT_EQ(announced, 3);
    EXPECT_EQ(events,
        "terms_of_use_popup_show terms_of_use_popup_show terms_of_use_popup_show terms_of_use_popup_accept "
        "terms_of_use_popup_details terms_of_use_popup_details consent_popup_show consent_popup_deny ");
    EXPECT_TRUE(manager->IsPrivacyButtonAvailable());
    setenv("FACETS_URLS_TERMS", "", 1);
    EXPECT_FALSE(manager->IsPrivacyButtonAvailable());

    Lines requests = WaitForRequests(1);
    ASSERT_EQ(requests.size(), 1u);
    const std::string none = General::IAdvertisingIdentifier::None;
    EXPECT_EQ(requests[0],
        R"(POST /api/user {"appId":"com.maker.game","idfa":")" + none + R"(","idfv":")" + none +
            R"(","osType":"ANDROID","targeting":false,"deviceId":")" + none + "\"}");
    EXPECT_EQ(login, "Basic Y29tLm1ha2VyLmdhbWU6a2V5");
    EXPECT_EQ(CustomPreferences::GetString("user_id_gdpr"), "u7");
    EXPECT_EQ(CustomPreferences::GetString("saved_idfa"), none);
}

TEST_F(ZkPrivacyManagerTest, NobodyIsSentToTermsThatHaveNoPage) {
    setenv("FACETS_URLS_TERMS", "", 1);
    Phone::Region::isInEurope = true;
    Start();
    EXPECT_EQ(PopupText(), "Important: By choosing ACCEPT,  [ACCEPT||]");
}

// Without a publisher's addresses nothing leaves the machine, with or without a network.
TEST_F(ZkPrivacyManagerTest, NobodyIsAskedWhereNobodyIsTold) {
    unsetenv("FACETS_CONSENT_SERVER");
    Phone::Region::isInEurope = true;
    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    Start();
    EXPECT_TRUE(WaitForStart());
    EXPECT_FALSE(Activity::CurrentPopup());
}

TEST(RegionTest, WhoeverMayBeInEuropeIsAsked) {
    struct {
        const char* zone;
        bool isInside;
    } cases[] = {{"Europe/Berlin", true}, {"America/New_York", false}, {"America/Cayenne", true}, {"Asia/Tokyo", false},
        {"Asia/Nicosia", true}, {"Atlantic/Madeira", true}, {":Australia/Sydney", false}, {"UTC", true}};
    for (auto [zone, isInside] : cases) {
        setenv("TZ", zone, 1);
        EXPECT_EQ(Phone::Region::GuessIsInEurope(), isInside) << zone;
    }
}

TEST_F(ZkPrivacyManagerTest, ElsewhereNobodyIsAsked) {
    Start();
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(ConsentTold(), Told("true"));
    EXPECT_FALSE(Activity::CurrentPopup());
    EXPECT_FALSE(manager->IsPrivacyButtonAvailable());
    EXPECT_TRUE(Engine::Analytics::IsEnabled());
    EXPECT_EQ(WaitForRequests(0), Lines());
    EXPECT_FALSE(CustomPreferences::GetBool("is_last_position_in_europe", true));
}

TEST_F(ZkPrivacyManagerTest, WithoutNetworkTheLastPlaceCountsAndEuropeIsTheFirst) {
    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    Phone::Plugin::Flush();
    Start();
    EXPECT_NE(PopupText(), "");
    Activity::PressButton("ACCEPT");
    PopupText();
    Activity::PressButton("ACCEPT");
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(WaitForRequests(0), Lines());
    // The server refuses and then takes it, but its words can't be read. It is told again when the network changes.
    agreementAnswers = {{500, ""}, {200, "<html>"}};
    Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
    EXPECT_EQ(WaitForRequests(1).size(), 1u);
    Engine::Scene::Step(9);
    EXPECT_EQ(WaitForRequests(0).size(), 0u);
    Engine::Scene::Step(1);
    EXPECT_EQ(WaitForRequests(1).size(), 1u);
    EXPECT_FALSE(CustomPreferences::GetBool("was_idfa_saved_on_server"));
    Engine::Scene::Step(10);
    EXPECT_EQ(WaitForRequests(0).size(), 0u);
    Engine::Reachability::Pretend(Engine::NetworkKind::Carrier);
    EXPECT_EQ(WaitForRequests(1).size(), 1u);
    EXPECT_EQ(CustomPreferences::GetString("user_id_gdpr"), "u7");
}

TEST_F(ZkPrivacyManagerTest, ADamagedCounterDoesntHoldTheStartBack) {
    CustomPreferences::SetInt("consent_popup_deny", std::numeric_limits<int>::max());
    CustomPreferences::SetInt("consent_popup_show", 2);
    Start();
    EXPECT_TRUE(WaitForStart());
    EXPECT_LT(events.size(), 10000u);
    EXPECT_TRUE(events.starts_with("consent_popup_show consent_popup_show consent_popup_deny ")) << events;
}

TEST_F(ZkPrivacyManagerTest, TheServerKnowsWhatThePlayerHasDecidedElsewhere) {
    RememberPlayer(false);
    idfa = "number-2";
    Start();
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(ConsentTold().front(), "Firebase collection on");
    Lines requests = WaitForRequests(2);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].starts_with("GET /api/user/u7"));
    EXPECT_TRUE(requests[1].starts_with(
        R"(POST /api/user/idfa {"appId":"com.maker.game","idfa":"number-2","userId":"u7","deviceId":")"))
        << requests[1];
    EXPECT_EQ(CustomPreferences::GetString("saved_idfa"), "number-2");

    std::string terms;
    manager->GetTermsAndPolicyURI(
        [&](bool isSuccess, const std::string& address) { terms = isSuccess ? address : "none"; });
    EXPECT_TRUE(Frames::PlayUntil([&] { return !terms.empty(); }));
    EXPECT_EQ(terms, "https://terms.example/page?token=t0k");
}

TEST_F(ZkPrivacyManagerTest, ThePlayerIsLockedOutAtOnceAndHisDataGoWhenThatLasts) {
    const std::string active = R"({"targeting":true,"userStatus":"ACTIVE"})",
                      maintenance = R"({"targeting":true,"userStatus":"MAINTENANCE"})";
    RememberPlayer(true);
    CustomPreferences::SetInt("coins", 5);
    int lockings = 0;
    ZkPrivacyManager::OnPersonalDataDeletingDetect += [&] { lockings++; };
    auto answer = [&](const std::string& state) {
        std::lock_guard guard(lock);
        userStates = {state};
    };
    auto comeBack = [&](const std::string& state) {
        answer(state);
        Engine::Lifecycle::GoToBackground();
        Engine::Lifecycle::Return();
        EXPECT_EQ(WaitForRequests(1).size(), 1u);
        return std::exchange(lockings, 0);
    };
    Engine::Time::DriveRealtimeByFrames(true);
    Start();
    EXPECT_TRUE(WaitForStart());
    WaitForRequests(1);
    for (const char* nothing : {"{}", "", "null", R"({"targeting":true})", R"({"userStatus":""})", "<html>"})
        EXPECT_EQ(comeBack(nothing), 0) << nothing;
    for (int i = 0; i < 2; i++) EXPECT_EQ(comeBack(maintenance), 1);
    EXPECT_EQ(PopupText(), "Data removal: Your data is being d [||]");
    EXPECT_EQ(CustomPreferences::GetInt("coins"), 5);
    EXPECT_EQ(comeBack(active), 0);

    // An hour later, or in a later run, it is no mistake.
    comeBack(maintenance);
    Engine::Scene::Step(3600);
    comeBack(maintenance);
    EXPECT_FALSE(CustomPreferences::HasKey("coins"));
    EXPECT_EQ(CustomPreferences::GetString("user_id_gdpr"), "u7");
    auto startAgain = [&](const std::string& state) {
        answer(state);
        CustomPreferences::SetInt("coins", 5);
        isStarted = false;
        lockings = 0;
        Engine::Scene::Clear();
        Start();
        Frames::PlayUntil([&] { return isStarted || lockings; });
        return isStarted;
    };
    EXPECT_FALSE(startAgain(maintenance));
    EXPECT_FALSE(CustomPreferences::HasKey("coins"));
    EXPECT_TRUE(startAgain(active));
    EXPECT_TRUE(CustomPreferences::HasKey("coins"));
}

TEST_F(ZkPrivacyManagerTest, RemoteValuesSkipThePopups) {
    Phone::Region::isInEurope = true;
    auto settings = std::make_shared<AbTest::AbTestServiceSettings>();
    auto versions = std::make_shared<General::Abstraction::AbTestPopupData>();
    versions->AttPopupTargetIosVersion = *General::Abstraction::SystemVersion::FromText("1.0");
    settings->AddTestData(versions);
    CreateServiceSingleton<AbTest::AbTestServiceSettings>(settings);
    auto remote = std::make_shared<AbTest::AbTestService>();
    remote->InitializeService(General::Services::Container(), [] {}, {});
    ASSERT_TRUE(Frames::PlayUntil([&] { return remote->IsReady(); }));
    CreateServiceSingleton<General::Abstraction::IAbTestService>(remote);
    Start();
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(ConsentTold(), Told("false"));
    EXPECT_FALSE(Activity::CurrentPopup());
    EXPECT_EQ(WaitForRequests(0), Lines());
    EXPECT_FALSE(CustomPreferences::GetBool("is_user_consent_available", true)); // for the runs to come
}

TEST_F(ZkPrivacyManagerTest, TrackingIsConsentOnlyWhenAuthorized) {
    LogLines log;
    EXPECT_EQ(AtTrackingManager::Instance()->AuthorizationStatus(), UserAuthorizationStatus::NotDetermined);
    EXPECT_EQ(log.Take(), Lines{"w:Services.AtTrackingManager is null."});
    Engine::Application::SetDebugBuild(false);
    AtTrackingManager tracking;
    tracking.Initialize({});
    Start();
    EXPECT_TRUE(WaitForStart());
    ConsentTold();
    tracking.SetAuthorizationStatus(UserAuthorizationStatus::Authorized);
    tracking.SetAuthorizationStatus(UserAuthorizationStatus::Authorized);
    EXPECT_EQ(ConsentTold(), Told("true"));
    tracking.SetAuthorizationStatus(UserAuthorizationStatus::Denied);
    EXPECT_EQ(ConsentTold(), Told("false"));
    EXPECT_FALSE(CustomPreferences::GetBool("is_user_consent_available", true));
}

TEST_F(ZkPrivacyManagerTest, OneQuestionAboutThePlaceAnswersAllWhoWait) {
    Phone::Plugin::Callback answer;
    int questions = 0;
    Phone::Plugin::Offer("ZkEeaLocationManager", "ZkEEALocationManagerRequestLocation",
        [&](std::string, float, Phone::Plugin::Callback callback) {
            answer = callback;
            questions++;
        });
    std::string heard;
    auto listen = [&](const char* name) {
        return [&heard, name](bool isInside) { heard += name + std::string(isInside ? "+" : "-"); };
    };
    ZkEeaLocationManager::RequestIsEeaLocation(listen("a"));
    ZkEeaLocationManager::RequestIsEeaLocation(listen("b"));
    Phone::Plugin::Answer(answer, {true});
    Phone::Plugin::Flush();
    ZkEeaLocationManager::RequestIsEeaLocation(listen("c"));
    Phone::Plugin::Answer(answer, {false});
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, "a+b+c-");
    EXPECT_EQ(questions, 2);

    Phone::Plugin::Offer("ZkEeaLocationManager", "ZkEEALocationManagerRequestLocation",
        [](std::string, float, Phone::Plugin::Callback) { throw std::runtime_error("no plug-in"); });
    for (const char* name : {"d", "e"}) ZkEeaLocationManager::RequestIsEeaLocation(listen(name));
    EXPECT_EQ(heard, "a+b+c-d+e+");
}

}

#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Lifecycle.h"
#include "framework/general/start/Services.h"
#include "platform/device/AdvertisingIdentifierService.h"
#include "platform/device/Reachability.h"
#include "platform/device/SystemPopupService.h"
#include "platform/device/ZkActivity.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "platform/device/ZkSharingManager.h"
#include "platform/device/ZkSystemPopupManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

using namespace Modules::General;

namespace {

using ActivityTest = PhoneTest;

class Watchman : public Engine::Component {
public:
    std::function<void(bool)> hear;

protected:
    void OnStart() override { Listen(ZkApplicationStateRegister::OnApplicationEnteredBackground, hear); }
    DESCRIBE(Watchman, Engine::Component)
};
DESCRIBED(Watchman)

TEST_F(ActivityTest, BeingHiddenIsHeardBeforeThePhoneGoesOnAndComingBackInTheNextFrame) {
    Lines heard;
    bool ownsTheGame = false;
    Engine::SceneObject::Create()->AddComponent<Watchman>()->hear = [&](bool isInBackground) {
        heard.push_back(std::string(isInBackground ? "hidden" : "back") +
            (std::this_thread::get_id() == main ? " main" : " phone"));
        ownsTheGame = Engine::MainThread::IsCurrent();
    };
    Engine::Scene::Step(0);
    ZkApplicationStateRegister::OnApplicationEnteredBackground += [&](bool) { heard.push_back("second"); };
    EXPECT_EQ(Phone::Calls::Count("ZkActivitySetCallbackChangeVisibleState"), 1);
    Engine::Lifecycle::GoToBackground();
    EXPECT_EQ(heard, (Lines{"hidden phone", "second"}));
    EXPECT_TRUE(ownsTheGame);
    Engine::Lifecycle::Return();
    Phone::Plugin::Flush();
    EXPECT_EQ(heard.size(), 2u);
    Engine::Scene::Step(0);
    EXPECT_EQ(heard, (Lines{"hidden phone", "second", "back main", "second"}));
}

TEST_F(ActivityTest, PopupButtonsTakeTheirPlaces) {
    using Index = ZkAndroidButtonOnPopup::ButtonIndex;
    std::string pressed;
    ZkActivity::ShowPopup("Title", "Text", true,
        {{"Lost", {}, Index::Neutral}, {"Later", [&] { pressed = "later"; }, Index::Neutral}, {"?", {}, Index(7)}},
        false);
    auto popup = Phone::Activity::CurrentPopup();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->labels, (std::array<std::string, 3>{"", "", "Later"}));
    EXPECT_FALSE(popup->callbacks[0] || popup->callbacks[1]);
    EXPECT_TRUE(Phone::Activity::PressButton("Later"));
    Phone::Plugin::Flush();
    EXPECT_EQ(pressed, "later");
}

TEST_F(ActivityTest, TheSystemPopupNeedsItsStart) {
    SystemPopupService service;
    EXPECT_THROW(service.ShowPopupWithoutButtons("a", "b"), Engine::InvalidOperationError);
    EXPECT_FALSE(Phone::Activity::CurrentPopup());
    bool isComplete = false;
    service.InitializeService(Services::Container(), [&] { isComplete = true; }, {});
    service.ShowPopupWithoutButtons("a", "b");
    EXPECT_TRUE(isComplete);
    EXPECT_EQ(Phone::Activity::CurrentPopup()->title, "a");

    int calls = 0;
    std::string name = ZkSystemPopupManager::CheckCallback([&] { calls++; });
    for (const std::string& each : {std::string(), std::string("unknown"), name, name})
        ZkSystemPopupManager::PopUpManagerCallback(each);
    EXPECT_EQ(calls, 1);
}

TEST_F(ActivityTest, TheNetworksChangesAreHeardOnce) {
    using namespace Modules::Networking;
    Engine::Reachability::Pretend(Engine::NetworkKind::Carrier);
    std::vector<NetworkStatus> heard;
    auto& handler = ReachabilityHandler::Instance();
    handler.NetworkReachabilityStatusChanged += [&](NetworkStatus status) { heard.push_back(status); };
    EXPECT_EQ(handler.GetNetworkStatus(), NetworkStatus::ReachableViaWwan);
    for (auto kind : {Engine::NetworkKind::Carrier, Engine::NetworkKind::None, Engine::NetworkKind::None,
             Engine::NetworkKind::LocalNetwork})
        Engine::Reachability::Pretend(kind);
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, (std::vector{NetworkStatus::NotReachable, NetworkStatus::ReachableViaWiFi}));
}

TEST_F(ActivityTest, TheMakersCheckOfTheNetworkBeginsAgainAfterAPause) {
    using namespace Modules::Networking;
    ReachabilityEditor source([](NetworkStatus) {});
    ReachabilityEditorHandler check;
    auto seesWithinTwoSeconds = [&](Engine::NetworkKind kind) {
        Engine::Reachability::Pretend(kind);
        return Frames::PlayUntil([&] { return check.ApplicationNetworkReachability() == kind; }, 2);
    };
    Engine::Reachability::Pretend(Engine::NetworkKind::Carrier);
    for (int time = 0; time < 2; time++) {
        check.Initialize(source);
        EXPECT_TRUE(seesWithinTwoSeconds(Engine::NetworkKind::None));
        EXPECT_TRUE(seesWithinTwoSeconds(Engine::NetworkKind::Carrier));
        check.StopChecking();
        EXPECT_FALSE(seesWithinTwoSeconds(Engine::NetworkKind::LocalNetwork));
    }
}

TEST_F(ActivityTest, SharedTextsTravelAsBytesAndTheAnswerComesInALaterFrame) {
    Lines heard;
    ZkSharingManager::OnShareComplete += [&](int number) { heard.push_back("complete " + std::to_string(number)); };
    ZkSharingManager::OnSeriveOpened += [&](bool isOpened) { heard.push_back(isOpened ? "opened" : "refused"); };
    ZkSharingManager::ShareAll("abc", "https://example.com");
    EXPECT_EQ(Phone::Calls::Take(),
        (Lines{"ZkSharingManagerShare(callback, callback, callback, 6 bytes, \"https://example.com\")"}));
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, (Lines{"opened"}));
    Engine::Scene::Step(0);
    EXPECT_EQ(heard, (Lines{"opened", "complete 0"}));
    ZkSharingManager::ShareAll("abc", "https://example.com", {1, 2, 3});
    Answer();
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_TRUE(std::filesystem::exists(Engine::Application::DataFolder() / "shared")) << "The picture is nowhere.";

    Phone::Calls::Take();
    EXPECT_FALSE(ZkSharingManager::OpenService("com.instagram.android"));
    EXPECT_FALSE(ZkSharingManager::OpenService("viber://forward?text="));
    EXPECT_EQ(Phone::Calls::Take(), (Lines{"ZkSharingOpenInstagramLink(\"com.instagram.android\")"}));
}

TEST_F(ActivityTest, VibrationsFollowTheirPresetsAndThePlayersSwitch) {
    for (auto type : {VibrationType::ImpactHeavy, VibrationType::None, VibrationType(55), VibrationType::Selection})
        ZkVibrationManager::PlayVibration(type);
    ZkVibrationManager::SetVibrationEnabled(false);
    ZkVibrationManager::PlayVibration(VibrationType::ImpactHeavy);
    EXPECT_EQ(Phone::Calls::Take(),
        (Lines{"ZkVibrationManagerPlayVibration(35, 200, false)", "ZkVibrationManagerPlayVibration(15, 15, true)"}));
}

struct AdvertisingIdentifierTest : PhoneTest {
    Utilities::AdvertisingIdentifierService service;
    Lines heard;
    void Ask(bool reset = false) {
        service.GetAdvertisingIdentifier([this](const std::string& identifier) { heard.push_back(identifier); }, reset);
    }
};

TEST_F(AdvertisingIdentifierTest, IsKeptUntilItIsAskedForAfresh) {
    Ask();
    EXPECT_TRUE(heard.empty());
    Engine::Scene::Step(0);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(Engine::Guid::FromText(heard[0]));
    Ask();
    EXPECT_EQ(heard.size(), 2u);

    Lines answers{"", "b"};
    int requests = 0;
    Engine::Application::SetAdvertisingIdentifierSource([&](auto answer) {
        answer(answers.at(requests++), false, "error");
        return true;
    });
    Ask();
    EXPECT_EQ(requests, 0);
    Ask(true);
    Ask();
    Ask();
    EXPECT_EQ(requests, 2);
    EXPECT_EQ(heard, (Lines{heard[0], heard[0], heard[0], "", "b", "b"}));
}

TEST_F(AdvertisingIdentifierTest, ADeviceWithoutOneAndASilentOneAnswerZeros) {
    Engine::Application::SetAdvertisingIdentifierSource([](auto) { return false; });
    Ask();
    EXPECT_EQ(heard, (Lines{service.None}));

    Engine::Application::AdvertisingAnswer late;
    Engine::Application::SetAdvertisingIdentifierSource([&](auto answer) {
        late = answer;
        return true;
    });
    auto task = service.GetAdvertisingIdentifierAsync(20, true);
    ASSERT_TRUE(Frames::PlayUntil([&] { return task.IsDone(); }));
    EXPECT_EQ(task.Result(), service.None);
    late("late", true, "");
    Ask();
    EXPECT_EQ(heard.back(), "late");
}

// The device answers the second of two requests; that it was silent before is no news of its number.
TEST_F(AdvertisingIdentifierTest, AnAnswerStaysThoughAnOlderRequestGetsNone) {
    std::vector<Engine::Application::AdvertisingAnswer> requests;
    Engine::Application::SetAdvertisingIdentifierSource([&](auto answer) {
        requests.push_back(answer);
        return true;
    });
    Ask();
    service.GetAdvertisingIdentifier({}, true);
    requests.at(1)("real", true, "");
    ASSERT_TRUE(Frames::PlayUntil([&] { return !heard.empty(); }));
    Ask();
    EXPECT_EQ(heard, (Lines{"real", "real"}));
}

TEST_F(AdvertisingIdentifierTest, WhoeverAsksAfreshTakesNobodysAnswer) {
    Engine::Application::AdvertisingAnswer tell;
    Engine::Application::SetAdvertisingIdentifierSource([&](auto answer) {
        tell = answer;
        return true;
    });
    auto task = service.GetAdvertisingIdentifierAsync(250);
    std::exchange(tell, {})("real", true, "");
    std::string used;
    service.GetAdvertisingIdentifier([&](const std::string& identifier) {
        service.GetAdvertisingIdentifier({}, true);
        used = identifier;
    });
    ASSERT_TRUE(Frames::PlayUntil([&] { return task.IsDone(); }));
    EXPECT_EQ(task.Result(), "real");
    EXPECT_EQ(used, "real");
}

}

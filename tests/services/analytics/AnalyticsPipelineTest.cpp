#include "engine/scene/Lifecycle.h"
#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "services/analytics/AnalyticsProcessor.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/ZkAppsFlyerManager.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

namespace Modules::Analytics {

using General::InitializationStatus;
using General::Services::CreateServiceSingleton;

struct Blocker : General::Abstraction::IEventsSamplingService {
    std::vector<std::string> blocked{"noise"};
    bool IsBlockingEventsEnabled() const override { return true; }
    const std::vector<std::string>& BlockedEventsList() const override { return blocked; }
    DESCRIBE(Blocker, (General::Abstraction::IEventsSamplingService))
};
DESCRIBED(Blocker)

struct Broken : AppsFlyerAnalyticsServiceImplementor {
    void Initialize() override { Raise(OnServiceInitialized, *this, InitializationStatus::Failed); }
    DESCRIBE(Broken, (AppsFlyerAnalyticsServiceImplementor))
};
DESCRIBED(Broken)

struct AnalyticsPipelineTest : PhoneTest {
    std::shared_ptr<AnalyticsManagerSettings> settings = std::make_shared<AnalyticsManagerSettings>();
    std::shared_ptr<AnalyticsProcessor> processor = std::make_shared<AnalyticsProcessor>();
    std::string end;

    // As the start-up queue does it.
    void Start() {
        CreateServiceSingleton<General::Abstraction::IAnalyticsManagerSettings>(settings);
        auto join = [this] { CreateServiceSingleton<General::Abstraction::IAnalyticsProcessor>(processor); };
        processor->InitializeService(
            General::Services::Container(),
            [=, this] {
                end = "complete";
                join();
            },
            [=, this](InitializationStatus status) {
                end = General::ToText(status);
                join();
            });
        Frames::PlayUntil([this] { return !end.empty(); });
    }
    // What the services were told: first the one's events in their order, then the other's.
    Lines Sent(std::size_t count) {
        Lines sent;
        Frames::PlayUntil([&] {
            for (const std::string& line : Phone::Calls::Take())
                if (line.starts_with("Firebase event") || line.starts_with("ZkAppsFlyerLogRichEvent"))
                    sent.push_back(line.substr(0, line.find(" session_id")));
            return sent.size() >= count;
        });
        std::stable_sort(sent.begin(), sent.end(), [](const auto& a, const auto& b) { return a[0] < b[0]; });
        return sent;
    }
};

TEST_F(AnalyticsPipelineTest, EventsWaitForTheServicesBeyondTheEndOfTheProgram) {
    CreateServiceSingleton<General::Abstraction::IEventsSamplingService>(std::make_shared<Blocker>());
    AnalyticsManager().SendEvent("first", {{"a", "1"}});
    AnalyticsManager manager; // of the next run
    manager.SendEvent(Engine::TypeOf<FirebaseAnalyticsServiceImplementor>(), "second", {});
    manager.SendEvent("noise", {});
    EXPECT_EQ(General::CustomPreferences::GetString("analytics_cache").substr(0, 60),
        R"([{"type":null,"eventName":"first","parameters":{"a":"1"}},{")");

    settings->services = {std::make_shared<AppsFlyerAnalyticsServiceImplementor>(),
        std::make_shared<FirebaseAnalyticsServiceImplementor>()};
    Start();
    EXPECT_EQ(end, "complete");
    EXPECT_TRUE(Phone::Calls::Count("ZkAppsFlyerInit(key, "));
    manager.SendEvent("third", {});
    EXPECT_EQ(Sent(5),
        (Lines{"Firebase event first a=1", "Firebase event second", "Firebase event third",
            R"(ZkAppsFlyerLogRichEvent("first", 1, ["a"], ["1"]))", R"(ZkAppsFlyerLogRichEvent("third", 0, [], []))"}));
    EXPECT_FALSE(General::CustomPreferences::HasKey("analytics_cache"));
    EXPECT_TRUE(processor->GetService<FirebaseAnalyticsServiceImplementor>());
}

TEST_F(AnalyticsPipelineTest, EventsGoOutInTheOrderInWhichTheyHappened) {
    settings->services = {std::make_shared<AppsFlyerAnalyticsServiceImplementor>(),
        std::make_shared<FirebaseAnalyticsServiceImplementor>()};
    FirebaseManager::SetUserConsent(true);
    Start();
    Lines wanted;
    for (int i = 0; i < 500; i++) wanted.push_back("Firebase event " + std::to_string(i));
    for (int i = 0; i < 500; i++) wanted.push_back("ZkAppsFlyerLogRichEvent(\"" + std::to_string(i) + "\", 0, [], [])");
    for (int i = 0; i < 500; i++) processor->SendEvent(std::to_string(i), {});
    EXPECT_EQ(Sent(1000), wanted);
}

TEST_F(AnalyticsPipelineTest, AServiceThatFailsDoesntStopTheGame) {
    settings->services = {std::make_shared<Broken>(), std::make_shared<FirebaseAnalyticsServiceImplementor>()};
    Start();
    EXPECT_EQ(end, "Warning");
    processor->SendEvent("event", {});
    EXPECT_EQ(Sent(1), Lines{"Firebase event event"});
    LogLines log;
    EXPECT_FALSE(processor->GetService<Broken>());
    EXPECT_EQ(log.Take(), Lines{"e:Service with type Modules.Analytics.Broken is empty"});
}

// Finds the device's number only after a while.
struct SlowIdentifier : General::IAdvertisingIdentifier {
    std::vector<Callback> asked;
    void GetAdvertisingIdentifier(Callback callback, bool) override {
        EXPECT_TRUE(Engine::MainThread::IsCurrent());
        asked.push_back(std::move(callback));
    }
    Engine::Task<std::string> GetAdvertisingIdentifierAsync(int, bool) override { return {}; }
    DESCRIBE(SlowIdentifier, (General::IAdvertisingIdentifier))
};
DESCRIBED(SlowIdentifier)

TEST_F(AnalyticsPipelineTest, TheDevicesNameMayComeWhenNobodyWaitsAnyMore) {
    auto identifier = std::make_shared<SlowIdentifier>();
    CreateServiceSingleton<General::IAdvertisingIdentifier>(identifier);
    FirebaseManager::SetUserConsent(true);
    auto firebase = std::make_shared<FirebaseAnalyticsServiceImplementor>();
    firebase->Initialize();
    ASSERT_TRUE(Frames::PlayUntil([&] { return !identifier->asked.empty(); }));
    processor->Initialize({std::make_shared<Broken>()});
    ASSERT_EQ(identifier->asked.size(), 2u);
    processor.reset();
    firebase.reset();
    Phone::Calls::Take();
    for (const auto& answer : identifier->asked) answer("number");
    EXPECT_EQ(Phone::Calls::Count("Firebase user"), 0);
}

TEST_F(AnalyticsPipelineTest, ANameThatIsGivenMeanwhileStays) {
    auto identifier = std::make_shared<SlowIdentifier>();
    CreateServiceSingleton<General::IAdvertisingIdentifier>(identifier);
    FirebaseManager::SetUserConsent(true);
    auto firebase = std::make_shared<FirebaseAnalyticsServiceImplementor>();
    bool isStarted = false;
    firebase->OnServiceInitialized += [&](auto&, auto) { isStarted = true; };
    firebase->Initialize();
    ASSERT_TRUE(Frames::PlayUntil([&] { return !identifier->asked.empty(); }));
    Phone::Calls::Take();
    firebase->SetDeviceId("ours");
    identifier->asked[0]("number");
    EXPECT_TRUE(isStarted);
    EXPECT_EQ(Phone::Calls::Count("Firebase user"), 1);
}

TEST_F(AnalyticsPipelineTest, ARefusalReachesTheServices) {
    ZkAppsFlyerManager::SetUserConsent(false);
    FirebaseManager::SetUserConsent(false);
    FirebaseManager::LogEvent("secret", {});
    EXPECT_EQ(Phone::Calls::Take(), (Lines{"ZkAppsFlyerSetUserConsent(false)", "Firebase collection off"}));
}

TEST_F(AnalyticsPipelineTest, WithoutTheSettingOnlyPlayersAreCounted) {
    FirebaseManager::SetUserConsent(true);
    std::atomic<bool> isStarted = false;
    FirebaseManager::OnInitialize += [&] { isStarted = true; };
    FirebaseManager::Initialize({});
    EXPECT_TRUE(Frames::PlayUntil([&] { return isStarted.load(); }));
    FirebaseManager::LogEvent("event", {});
    FirebaseManager::SetUserId("player");
    EXPECT_EQ(Phone::Calls::Take(), (Lines{"Firebase collection on", "Firebase user"}));
}

TEST_F(AnalyticsPipelineTest, NobodyStartsWithoutAskingForConsent) {
    ZkAppsFlyerManager::Initialize("device");
    EXPECT_TRUE(Engine::Application::IsQuitting());
    EXPECT_EQ(Phone::Calls::Count("ZkAppsFlyerInit"), 0);
}

TEST_F(AnalyticsPipelineTest, ACampaignMayBecomeKnownWhileItIsAskedFor) {
    using std::string, Phone::Plugin::Callback;
    Callback tell;
    Phone::Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerInit",
        [&](string, string, bool, Callback, Callback campaign) { tell = campaign; });
    Phone::Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerGetCampaignName", [&] {
        Phone::Plugin::Answer(tell, {string("winter")});
        Phone::Plugin::Flush();
        return string("unknown yet");
    });
    ZkAppsFlyerManager::SetUserConsent(true);
    ZkAppsFlyerManager::Initialize("7");
    EXPECT_EQ(ZkAppsFlyerManager::GetCampaignName(), "winter");
    EXPECT_EQ(ZkAppsFlyerManager::GetCampaignName(), "winter");
}

// Here it fails because somebody who hears of it does.
TEST_F(AnalyticsPipelineTest, ALibraryStartsEvenWhenOneOfItsModulesFails) {
    FirebaseManager::SetUserConsent(true);
    std::atomic<bool> isStarted = false;
    FirebaseManager::OnInitialize += [&] { isStarted = true; };
    FirebaseManager::GetModule<IFirebaseRemoteConfig>()->OnRemoteConfigFetch +=
        [](bool) { throw Engine::InvalidOperationError("nothing was fetched"); };
    FirebaseManager::Initialize(ZkFirebaseSettings::Instance());
    EXPECT_TRUE(Frames::PlayUntil([&] { return isStarted.load(); }));
}

// The promotions' tracker starts the library, too.
TEST_F(AnalyticsPipelineTest, AServiceHearsOfAStartThatHasEnded) {
    ZkAppsFlyerManager::SetUserConsent(true);
    std::atomic<bool> isStarted = false;
    ZkAppsFlyerManager::OnAppsFlyerInit += [&](InitializationStatus) { isStarted = true; };
    ZkAppsFlyerManager::Initialize("device");
    ASSERT_TRUE(Frames::PlayUntil([&] { return isStarted.load(); }));
    processor->OnInitialized += [&](InitializationStatus status) { end = General::ToText(status); };
    processor->Initialize({std::make_shared<AppsFlyerAnalyticsServiceImplementor>()});
    Frames::PlayUntil([&] { return !end.empty(); });
    EXPECT_EQ(end, "Success");
}

struct Notes : IAnalyticsService {
    Lines events;
    bool IsAsyncWorkAvailable() const override { return true; }
    void SetDeviceId(const std::string&) override {}
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    void SetUserConsent(bool) override {}
    void Initialize() override { Raise(OnServiceInitialized, *this, InitializationStatus::Success); }
    void SendEvent(const std::string& name, const EventParameters&) override { events.push_back(name); }
    DESCRIBE(Notes, (IAnalyticsService))
};
DESCRIBED(Notes)

TEST_F(AnalyticsPipelineTest, SessionsAreCountedOnceThoughAnotherServiceStartsLater) {
    CreateServiceSingleton<General::Abstraction::IAnalyticsManager>(std::make_shared<AnalyticsManager>());
    CreateServiceSingleton<General::Abstraction::IAnalyticsProcessor>(processor);
    auto first = std::make_shared<Notes>(), later = std::make_shared<Notes>();
    int starts = 0;
    processor->OnInitialized += [&](auto) { starts++; };
    for (const auto& service : {first, later}) {
        int before = starts;
        processor->Initialize({service});
        ASSERT_TRUE(Frames::PlayUntil([&] { return starts > before; }));
    }
    Engine::Lifecycle::GoToBackground();
    EXPECT_EQ(first->events, (Lines{"session_start", "session_finish"}));
    EXPECT_EQ(later->events, Lines{"session_finish"});
}

}

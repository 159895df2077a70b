#include <gtest/gtest.h>

#include "engine/device/Application.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "framework/foundation/Validation.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"

using namespace Halvex;

namespace {

// Notes every event of the foundation, and what an aspect hears of it.
class FoundationTest : public testing::Test {
protected:
    FoundationTest() {
        Engine::DateTime::SetClock([this] { return now; });
        auto foundation = HalvexFoundation::Instance();
        std::pair<const char*, Engine::Event<>*> events[] = {{"Launch", &foundation->Launch},
            {"EarlyResume", &foundation->EarlyResume}, {"Resume", &foundation->Resume}, {"Pause", &foundation->Pause},
            {"LatePause", &foundation->LatePause}, {"Quit", &foundation->Quit},
            {"SeanceStart", &foundation->SeanceStart}, {"SeancePause", &foundation->SeancePause},
            {"SeanceResume", &foundation->SeanceResume}, {"SeanceComplete", &foundation->SeanceComplete}};
        for (auto& [name, event] : events) *event += [this, name = name] { heard += std::string(name) + " "; };
    }
    ~FoundationTest() override {
        Engine::Scene::Clear();
        Engine::DateTime::SetClock({});
    }
    std::string Take() { return std::exchange(heard, {}); }

    TemporaryFolder folder;
    Engine::DateTime now{2026, 12, 24, 10, 0, 0, 0, Engine::DateTimeKind::Utc};
    std::string heard;
};

struct Diary : IAopAspect, IOnAppLaunchJP, IOnSeanceResumeJP {
    explicit Diary(std::string& heard) : heard(heard) {}
    std::string Id() const override { return "diary"; }
    void OnRegister() override { heard += "registered "; }
    void OnAppLaunch() override { heard += "(launch) "; }
    void OnSeanceResume() override { heard += "(seance) "; }
    std::string& heard;
};

TEST_F(FoundationTest, TellsTheProgramsLifeInOrder) {
    Engine::Lifecycle::GoToBackground();
    Engine::Lifecycle::Return();
    EXPECT_EQ(Take(), "");
    EXPECT_THROW(HalvexFoundation::InternalStoragePath(), Engine::InvalidOperationError);
    EXPECT_THROW(HalvexFoundation::AssertStarted(), Engine::InvalidOperationError);

    HalvexFoundation::CreateHost()->AddAopAspects({std::make_shared<Diary>(heard)}).BuildAndRun();
    EXPECT_EQ(Take(), "registered Launch (launch) EarlyResume Resume SeanceStart ");
    EXPECT_EQ(HalvexFoundation::InternalStoragePath(), folder.Path());

    auto leaveFor = [&](double minutes) {
        Engine::Lifecycle::GoToBackground();
        Engine::Lifecycle::GoToBackground();
        now = now + Engine::TimeSpan::FromMinutes(minutes);
        Engine::Lifecycle::Return();
        return Take();
    };
    EXPECT_EQ(leaveFor(5), "SeancePause Pause LatePause EarlyResume Resume SeanceResume (seance) ");
    EXPECT_EQ(leaveFor(5.01), "SeancePause Pause LatePause EarlyResume Resume SeanceStart ");
    Engine::Scene::SendQuit();
    EXPECT_EQ(Take(), "SeanceComplete Pause LatePause Quit ");
    Engine::Scene::Clear();
    EXPECT_EQ(Take(), "Quit ");
}

TEST_F(FoundationTest, TheSeanceIsCompleteWhenThePlayerQuits) {
    HalvexFoundation::CreateHost()->BuildAndRun();
    Take();
    Engine::Application::Quit();
    Engine::Lifecycle::Leave();
    EXPECT_EQ(Take(), "SeanceComplete Pause LatePause Quit Quit ");
}

TEST_F(FoundationTest, EveryRequestForAPermissionIsAnswered) {
    HalvexFoundation::CreateHost();
    std::vector<NativePermissionStatus> answers;
    auto ask = [&](NativePermission permission) {
        answers.clear();
        HalvexFoundation::RequestPermission(
            permission, [&](NativePermissionStatus status) { answers.push_back(status); });
        Engine::Scene::Step(0);
        Engine::Scene::Step(0);
        return answers;
    };
    using Answers = std::vector<NativePermissionStatus>;
    EXPECT_EQ(ask(NativePermission::Gallery), Answers{NativePermissionStatus::Granted});
    EXPECT_EQ(ask(NativePermission::LocalNotifications), Answers{NativePermissionStatus::Granted});
    EXPECT_EQ(ask(NativePermission(9)), Answers{NativePermissionStatus::Unauthorized});
    std::pair<const char*, NativePermissionStatus> replies[] = {
        {R"({"a":1,"b":0})", NativePermissionStatus::Unauthorized},
        {R"({"a":0,"b":2,"c":0})", NativePermissionStatus::Denied}, {"{}", NativePermissionStatus::Granted},
        {R"({"a":7})", NativePermissionStatus::Unauthorized}, {R"({"a":null})", NativePermissionStatus::Unauthorized},
        {"", NativePermissionStatus::Unauthorized}, {"{\"a\":1", NativePermissionStatus::Unauthorized},
        {"[1]", NativePermissionStatus::Unauthorized}};
    for (auto& [reply, status] : replies) EXPECT_EQ(HalvexFoundation::ReadPermissions(reply), status) << reply;
}

TEST_F(FoundationTest, ADeviceWithoutThePhonesPartHasItsPlaceFilled) {
    HalvexFoundation::CreateHost();
    HalvexFoundation::SetLogLevel(LogLevel::Debug);
    HalvexFoundation::SetPhone(std::make_shared<HalvexFoundation_Dummy>());
    EXPECT_THROW(HalvexFoundation::InternalStoragePath(), Engine::InvalidOperationError);
    HalvexFoundation::CreateHost();
    EXPECT_EQ(HalvexFoundation::GetLogLevel(), LogLevel::Disabled);
    EXPECT_EQ(HalvexFoundation::ExternalStoragePath(), folder.Path());
    auto answer = NativePermissionStatus::Unauthorized;
    HalvexFoundation::RequestPermission(NativePermission::Gallery, [&](auto status) { answer = status; });
    EXPECT_EQ(answer, NativePermissionStatus::Granted);
    HalvexFoundation::SetPhone({});
    EXPECT_EQ(HalvexFoundation::GetLogLevel(), LogLevel::Debug);
}

// Runs its successor when it is told to.
struct Plugin : IHalvexPlugin, IValidatable {
    Plugin(std::string name, std::string& heard, ValidationResult result = ValidationResult::Passed)
        : name(std::move(name)), heard(heard), result(result) {}
    std::string Name() const override { return name; }
    void Configure() override {
        heard += "configure-" + name + " ";
        if (brings) brings();
    }
    void Run(std::shared_ptr<IHostRunningContext> running) override {
        heard += "run-" + name + " ";
        context = running;
    }
    void Validate(ValidationContext& validation) override {
        validation.AddMessage({result, name});
        if (auto bring = std::exchange(bringsEarly, nullptr)) bring();
    }
    std::string name;
    std::string& heard;
    ValidationResult result;
    std::function<void()> bringsEarly, brings; // another one
    std::shared_ptr<IHostRunningContext> context;
};

TEST_F(FoundationTest, PluginsRunOneAfterAnotherBeforeTheLaunch) {
    LogLines log;
    auto first = std::make_shared<Plugin>("a", heard, ValidationResult::Warning),
         second = std::make_shared<Plugin>("b", heard, ValidationResult::Error);
    auto host = HalvexFoundation::CreateHost();
    host->AddPlugin(first).AddPlugin(second);
    EXPECT_THROW(host->AddPlugin(first), Engine::InvalidOperationError);
    log.Take();
    host->BuildAndRun();
    EXPECT_EQ(log.Take(),
        (Lines{"w:<b><color=#FFDC00>Validation Warning!</color></b> a",
            "e:<b><color=#A21818>Validation Error!</color></b> b"}));
    EXPECT_EQ(Take(), "configure-a configure-b run-a ");
    first->context->RunNext();
    EXPECT_EQ(Take(), "run-b ");
    second->context->RunNext();
    EXPECT_EQ(Take(), "Launch EarlyResume Resume SeanceStart ");
    second->context->RunNext();
    EXPECT_EQ(Take(), "");
    first->context = second->context = nullptr;
}

TEST_F(FoundationTest, PluginsThatJoinLateAreConfiguredAndRun) {
    std::shared_ptr<Plugin> plugins[4];
    for (int i = 0; i < 4; i++)
        plugins[i] = std::make_shared<Plugin>(std::to_string(i), heard, ValidationResult::Warning);
    auto host = HalvexFoundation::CreateHost();
    plugins[0]->bringsEarly = [&] { host->AddPlugin(plugins[1]); };
    plugins[0]->brings = [&] { host->AddPlugin(plugins[2]); };
    LogLines log;
    host->AddPlugin(plugins[0]).BuildAndRun();
    EXPECT_EQ(log.Take().size(), 2u); // the early one was validated too
    host->AddPlugin(plugins[3]);      // while the first one runs
    for (const auto& plugin : plugins) std::exchange(plugin->context, nullptr)->RunNext();
    EXPECT_EQ(Take(),
        "configure-0 configure-1 configure-2 run-0 configure-3 run-1 run-2 run-3 Launch EarlyResume Resume "
        "SeanceStart ");
}

TEST_F(FoundationTest, AFatalFaultStopsTheStart) {
    auto host = HalvexFoundation::CreateHost();
    host->AddPlugin(std::make_shared<Plugin>("a", heard, ValidationResult::FatalError));
    EXPECT_THROW(host->BuildAndRun(), ValidationException);
    EXPECT_EQ(Take(), "");
}

TEST_F(FoundationTest, ProfilesKnowTheirStore) {
    auto profile = AppProfile::Instance();
    std::string id = Engine::Application::Identifier;
    EXPECT_EQ(profile->GetApplicationPageUrl(AppUrlType::AppLink), "market://details?id=" + id);
    EXPECT_TRUE(
        profile->GetApplicationPageUrl(AppUrlType::Http, "com.other").ends_with("/store/apps/details?id=com.other"));
    EXPECT_THROW(AppProfile::Ios(), Engine::InvalidCastError);
    Engine::Scene::Step(0);
    EXPECT_TRUE(profile);
    bool isIncluded = false;
    HalvexFoundation::CreateHost()
        ->IncludeWithAppProfileName("", [&](HalvexHostBuilder&) { isIncluded = true; })
        .IncludeWithAppProfileId(profile->Identifier(), [&](HalvexHostBuilder&) { isIncluded = true; });
    EXPECT_FALSE(isIncluded);
}

}

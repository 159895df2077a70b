#include "game/app/ApplicationManager.h"

#include <algorithm>

#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/Orientation.h"
#include "engine/device/Preferences.h"
#include "engine/device/Reachability.h"
#include "engine/input/Input.h"
#include "engine/scene/Instantiate.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/start/InitializationQueue.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "game/app/DiskTrouble.h"
#include "game/app/ServiceInitialization.h"
#include "game/common/CommonUtility.h"
#include "game/pictures/GalleryManager.h"
#include "game/player/StorageManager.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkActivity.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "platform/device/ZkSharingManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "platform/device/sound/SoundManager.h"
#include "services/analytics/privacy/ZkPrivacyManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::DateTime;
using Modules::General::ZkActivity;
namespace CustomPreferences = Modules::General::CustomPreferences;

DESCRIBED(ApplicationManager)

static constexpr float TimeForCloseDouleEscapePress = 2, TimeToRead = 0.7f; // seconds
static constexpr const char *ExitMessage = "Press Back to exit", *LastChangeKey = "last_background_state_change_time",
                            *VersionKey = "application_version";

bool ApplicationManager::IsInternetAvailable() { return Engine::Reachability::Current() != Engine::NetworkKind::None; }

void ApplicationManager::ResetPreferences() {
    CustomPreferences::DeleteAll();
    GameFramework::Core::StorageManager::DeleteData();
}

void ApplicationManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    Owner().AddComponent<DiskTrouble>();
    Modules::General::ZkMemoryWarningManager::RegisterMemoryWarning([] {
        Raise(OnApplicationMemoryWarning);
        CustomPreferences::Save();
    });
    ZkActivity::SetDebugEnable(Engine::Application::IsDebugBuild());
    Engine::Application::SetTargetFrameRate(60);
    Engine::Orientation::SetAllowed(
        {Engine::DeviceOrientation::Portrait, Engine::DeviceOrientation::PortraitUpsideDown});
    TryToStart(&ApplicationManager::StartServices);
}

void ApplicationManager::OnEnable() {
    Listen(Modules::General::ZkApplicationStateRegister::OnApplicationEnteredBackground,
        &ApplicationManager::TellBackground);
    Listen(Modules::Privacy::ZkPrivacyManager::OnPersonalDataDeletingDetect, &ApplicationManager::StopMusic);
    Listen(CommonStatistics::OnABGroupReported, &ApplicationManager::StartWithGroup);
}

void ApplicationManager::CreateManagers(const Managers& prefabs) {
    for (const auto& prefab : prefabs) Engine::Instantiate(*prefab, &Owner())->SetName(prefab->Name());
}

// Whatever is missing, the player isn't left alone with the loader's picture.
void ApplicationManager::TryToStart(void (ApplicationManager::*part)()) {
    if (!Engine::Log::Guard([&] { (this->*part)(); }, "The start")) GiveUp("Some of its files are damaged.");
}

void ApplicationManager::GiveUp(const std::string& reason) {
    ZkActivity::ShowPopup("The game can't start", reason + " Please install it again.", false,
        {{.label = "Close", .clickCallback = &Engine::Application::Quit}}, true);
}

void ApplicationManager::StartServices() {
    CreateManagers(preLoadedManagersPrefabs);
    Listen(Modules::General::InitializationQueue::Instance().OnStopped, &ApplicationManager::GiveUp);
    serviceInitialization = std::make_shared<ServiceInitialization>();
    serviceInitialization->Initialize([self = Engine::Ref(this)] {
        if (self) self->TryToStart(&ApplicationManager::StartApplication);
    });
}

void ApplicationManager::StartApplication() {
    Halvex::HalvexFoundation::CreateHost()->BuildAndRun();
    CreateManagers(postLoadedManagersPrefabs);
    CheckVersion();
    Modules::General::ZkVibrationManager::Initialize();
    Modules::General::ZkSharingManager::Initialize();
    AchievementsManager::Instance()->Initialize();
    GalleryManager::Instance()->Initialize();
    ContentStorage::Instance()->InitializatePools();
    TellChange(Change::Started);
    // On the very first run the start waits for the player's group.
    if (CustomPreferences::GetBool("remote_settings_did_set"))
        RaiseStart();
    else
        startGameSequence = Engine::Sequence().AppendInterval(0).AppendCallback(&ApplicationManager::RaiseStart);

    if (auto advertising = Modules::General::Services::AdvertisingManager())
        advertising->CreateInactivityTimer([advertising] {
            auto stats = StatsManager::InstanceIfExist();
            return stats && stats->CommonStats().IsAbTestsInitialized() && !advertising->IsFullScreenAdShowing() &&
                !GameStats().IsTutorialActive();
        });
}

void ApplicationManager::CheckVersion() {
    std::string known = CustomPreferences::GetString(VersionKey), running = Engine::Application::Version;
    if (known == running) return;
    CustomPreferences::SetString(VersionKey, running);
    if (!known.empty()) Raise(OnApplicationVersionChanged);
}

void ApplicationManager::RaiseStart() {
    Raise(OnApplicationStarted);
    OnApplicationStarted.Clear();
}

void ApplicationManager::StartWithGroup() {
    Engine::MainThread::Post([self = Engine::Ref(this)] {
        if (!self || !self->startGameSequence) return;
        self->startGameSequence->Kill();
        self->startGameSequence.reset();
        CommonStats().ReportAboutABGroup();
        RaiseStart();
    });
}

DateTime ApplicationManager::LastBackgroundStateChangeTime() {
    return CustomPreferences::GetDateTime(LastChangeKey, DateTime::Now());
}
void ApplicationManager::SetLastBackgroundStateChangeTime(DateTime value) {
    CustomPreferences::SetDateTime(LastChangeKey, value);
}

void ApplicationManager::TellChange(Change change) {
    DateTime now = DateTime::Now();
    Engine::TimeSpan interval = std::max(now - LastBackgroundStateChangeTime(), Engine::TimeSpan());
    auto tell = [=] { Raise(OnApplicationSuspend, change == Change::Left, change == Change::Started, interval); };
    if (change == Change::Left)
        tell();
    else
        StartRoutine(CommonUtility::CallInEndOfFrame(tell));
    SetLastBackgroundStateChangeTime(now);
}

// What hands have done in this frame comes first, so a dropped piece is placed before Back closes its picture.
void ApplicationManager::LateUpdate() {
    // Whatever was counted or set in this frame outlives the process.
    Engine::Preferences::SaveInBackground();
    // Whoever goes on playing doesn't want to leave.
    const auto& touches = Engine::Input::Touches();
    bool goesOn = std::any_of(touches.begin(), touches.end(),
        [](const Engine::Touch& touch) { return touch.phase == Engine::TouchPhase::Began; });
    if (exitQuestionEnd > 0 && (goesOn || Engine::Time::UnscaledNow() >= exitQuestionEnd)) HideExitQuestion();
    if (Engine::Input::WasPressed(Engine::Key::Back)) PressBack();
}

// Only the topmost thing is closed: an advertisement, which looks after itself, a popup, then the screen. Where nothing
// is left to close, a second press leaves the game, unless it follows the last one before anybody could read the
// question.
void ApplicationManager::PressBack() {
    float now = Engine::Time::UnscaledNow();
    bool isHasty = now - std::exchange(lastBackPress, now) < TimeToRead;
    auto advertising = Modules::General::Services::AdvertisingManager();
    if ((advertising && advertising->IsFullScreenAdShowing()) || GuiPopupManager::Instance()->PressBack()) return;
    auto screen = GuiScreenManager::Instance()->ActiveScreen();
    if (screen && screen->ScreenType() != GuiScreenType::Gallery && GameStats().IsPolygonPlaceTutorialCompleted)
        return Raise(OnEscapeButtonClicked);
    if (GuiScreenManager::Instance()->IsChanging()) return; // he means the screen that is still going
    if (exitQuestionEnd == 0) {
        exitQuestionEnd = now + TimeForCloseDouleEscapePress;
        ZkActivity::ShowToast(ExitMessage);
    } else if (!isHasty) {
        Engine::Application::AskToQuit();
    }
}

void ApplicationManager::HideExitQuestion() {
    exitQuestionEnd = 0;
    ZkActivity::ShowToast("");
}

// A player who goes to another window may never come back, so his progress is saved now.
void ApplicationManager::OnApplicationFocus(bool isFocused) {
    Raise(OnApplicationFocused, isFocused);
    if (isFocused) return;
    GameFramework::Core::StorageManager::Instance().SaveInBackground();
    CustomPreferences::Save();
}

void ApplicationManager::OnApplicationQuit() {
    Raise(OnApplicationUnload);
    if (auto stats = StatsManager::InstanceIfExist(); stats && stats->CommonStats().IsFirstLaunch)
        stats->CommonStats().IsFirstLaunch = false;
}

void ApplicationManager::StopMusic() {
    if (auto sounds = Modules::General::SoundManager::InstanceIfExist()) sounds->StopMusic();
}

}

#include "game/app/GameManager.h"

#include "engine/device/KeptFile.h"
#include "engine/input/Input.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "game/app/ApplicationManager.h"
#include "game/app/NotificationsManager.h"
#include "game/board/Polygon.h"
#include "game/common/GameNames.h"
#include "game/play/tutorial/TutorialController.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "services/analytics/ZkAppsFlyerManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::DateTime;
using Modules::General::SoundManager;

DESCRIBED(GameManager)

static constexpr float AttributionDelay = 3;

void GameManager::OnEnable() {
    Listen(ApplicationManager::OnApplicationStarted, &GameManager::BeginSession);
    Listen(GuiScreen::OnHide, &GameManager::ShowGalleryAfterResult);
    Listen(CommonStatistics::OnEcoModeChanged, &GameManager::ApplyEcoMode);
}

void GameManager::BeginSession() {
    auto& game = GameStats();
    // Nobody knows now whether the player has had his lessons, and their pictures may be finished: they wait for a
    // start that knows. The makers may do without them.
    if (Engine::Preferences::CurrentTrouble() == Engine::KeptFile::Trouble::CantRead ||
        ApplicationManager::Instance()->ShouldSkipTutorial())
        game.IsPolygonPlaceTutorialCompleted = game.IsZoomTutorialCompleted = game.IsBoosterTutorialCompleted = true;
    game.SetSessionsCount(game.SessionsCount() + 1);
    if (game.IsPolygonPlaceTutorialCompleted) game.SessionsAfterFirstTutorial += 1;
    CountDay();
    if (!CommonStats().IsAppsflyerIdSend)
        Modules::General::Scheduler::Instance()->CallMethodWithDelay(
            this, Bind(this, &GameManager::ReportAttributionId), AttributionDelay);
    ApplyEcoMode(CommonStats().IsEcoMode());
    SoundManager::Instance()->PlayMusic(AudioKeys::Music::BACKGROUND_SOUND, true);
    SoundManager::Instance()->SoundConfigByKey(AudioKeys::Gameplay::BOOSTER); // so that it is there when it is needed
    ShowFirstScreen();
}

void GameManager::ApplyEcoMode(bool isEcoMode) { Polygon::SetGlobalShadow(!isEcoMode); }

// The window may stay open over night. The new day counts when the player is back.
void GameManager::Update() {
    if (countedDay != DateTime::Minimum() && countedDay != DateTime::Today() && !Engine::Input::Touches().empty())
        CountDay();
}

void GameManager::CountDay() {
    countedDay = DateTime::Today();
    auto& common = CommonStats();
    bool isKnown = Modules::General::CustomPreferences::HasKey("last_open_date");
    DateTime last = common.LastOpenDate().Date();
    if (isKnown && last == countedDay) return;
    // A day that lies ahead was noted while the clock was wrong; the next one counts again.
    if (isKnown && last < countedDay) AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Daily);
    common.SetLastOpenDate(DateTime::Now());
}

void GameManager::ReportAttributionId() {
    auto processor = Modules::General::Services::AnalyticsProcessor();
    if (!processor ||
        !processor->GetService(Engine::TypeOf<Modules::Analytics::AppsFlyerAnalyticsServiceImplementor>()))
        return;
    AnalyticsStats().SendGameEvent(
        "appsflyer_id_did_fetch", {{"appsflyer_id", Modules::Analytics::ZkAppsFlyerManager::GetAppsFlyerUID()}});
    CommonStats().IsAppsflyerIdSend = true;
}

void GameManager::ShowFirstScreen() {
    auto screens = GuiScreenManager::Instance();
    auto fadeLoader = [screens](EngineUiControl&) { screens->DestroyLoaderScreen(); };
    if (GameStats().IsTutorialActive()) {
        auto tutorial = Engine::Instantiate(*tutorialControllerPrefab)->GetComponent<TutorialController>();
        if (!GameStats().IsPolygonPlaceTutorialCompleted && tutorial->StartTutorial([=] {
                screens->Show(GuiScreenType::VellorGameplay, Transition::Bare, fadeLoader);
            }))
            return;
    }
    screens->Show(GuiScreenType::Gallery, Transition::Covered, fadeLoader);
}

void GameManager::ShowGalleryAfterResult(GuiScreenType type) {
    if (type != GuiScreenType::VellorResult) return;
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery, Transition::Covered, [](EngineUiControl&) {
        auto& game = GameStats();
        if (!game.WasFirstArtworkAfterTutorialShown) return;
        game.WasFirstArtworkAfterTutorialCompleted = true;
        NotificationsManager::Instance()->TryRegisterNotifications();
    });
}

}

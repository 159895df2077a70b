// What GameController does while pieces are placed, at the end of a picture, and when the player leaves it.
#include "engine/core/Time.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/board/Polygon.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/view/Background.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "services/analytics/CommonEvents.h"

namespace Game {

using Engine::Bind;
using Engine::Vector3;

static const char* const HintsKey = "artwork_hints_count";

void GameController::HearPlaced(Polygon& polygon) {
    puzzle->FillPolygon(polygon.Idx());
    auto& record = *data->ArtworkStateData;
    record.History.push_back(polygon.Idx());
    if (!std::exchange(record.isEdited, true)) OnPuzzleStartEdit(*data->GalleryArtwork);
    AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Polygon);
    GameFramework::Core::StorageManager::Instance().SaveInBackground();
    SetTouchActive(false);
    if (!layers.IsUnfinished(polygon.Layer())) StartRoutine(GoOn());
}

// The player sees the check mark first. Meanwhile he may have chosen another layer himself.
Engine::Routine GameController::GoOn() {
    co_await Engine::Seconds(resultSequenceSettings->DelayBeforeNextFragment());
    if (puzzle->IsFullyPainted())
        TryShowResult();
    else
        layers.Choose(layers.Played(), LayerChoice::Next);
}

void GameController::TryShowResult() {
    if (stage == LevelStage::Played && puzzle->IsFullyPainted()) ShowResult();
}

void GameController::ShowResult() {
    stage = LevelStage::Finished;
    gestureSender->Owner().SetActive(false);
    // A picture that was finished before is only looked at, which counts nothing.
    if (!std::exchange(data->ArtworkStateData->isCompleted, true)) CountCompletion();
    Modules::General::ZkVibrationManager::PlayVibration(Modules::General::VibrationType::ImpactMedium);
    ResetPose();
    celebration->CelebratePicture(polygonsData, [] { OnResultAnimationCompleted(); });
    OnResultShown();
    SaveMeshProgress();
}

void GameController::CountCompletion() {
    auto& record = *data->ArtworkStateData;
    auto& game = GameStats();
    namespace CommonEvents = Modules::Analytics::CommonEvents;
    CommonEvents::SendLevelFinish(game.MatchesCount(),
        static_cast<int>((Engine::DateTime::Now() - startLevelTime).TotalSeconds()),
        CommonEvents::LevelResult::Complete);
    LastCompleteArtwork = data->Name();
    record.SecInMatch += SecondsSinceStart();
    SendEndEvent("picture_complete", false);
    game.SetCompletedArtworks(game.CompletedArtworks() + 1);
    if (game.IsZoomTutorialCompleted) game.ArtworksSinceRateUsShown = game.ArtworksSinceRateUsShown + 1;
    Engine::DateTime last = std::exchange(record.lastCompletionDate, Engine::DateTime::Now());
    auto gallery = GalleryManager::Instance();
    gallery->CheckCategoriesAchievement();
    // The day's picture counts once on its day.
    auto today = gallery->CurrentDayArtwork();
    if (today && *today == *data->GalleryArtwork && last.Date() != Engine::DateTime::Today())
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::ArtworkOfDay);
}

void GameController::ShowDebugResult() {
    if (stage != LevelStage::Played) return;
    puzzle->Fill();
    TryShowResult();
}

void GameController::ResetPose() {
    gestureTarget->StopTween();
    auto& board = puzzle->GetTransform();
    float seconds = puzzlePoseResetSettings->animationTime;
    Vector3 position = board.LocalPosition(), target{0, puzzle->PuzzleBannerOffset(), 0};
    float scale = board.LocalScale().x;
    if (auto background = Background::Instance()) background->SetShadowScaleFactor(scale, 1, seconds);
    Engine::Tween::Progress(
        [=, &board](float t) {
            board.SetLocalPosition(position + (target - position) * t);
            board.SetLocalScale(Engine::LerpUnclamped(scale, 1, t));
        },
        seconds)
        .SetEase(puzzlePoseResetSettings->scaleCurve)
        .SetTarget(&board)
        .OnComplete([&board] {
            board.SetLocalPosition({0, 0, 0});
        });
}

void GameController::SaveMeshProgress() {
    if (!data || !data->ArtworkStateData) return;
    data->Save();
    if (auto preview = GalleryManager::Instance()->MeshByName(data->Name()))
        GalleryManager::ApplyMeshProgress(*preview, data->ArtworkStateData->Progress);
}

// May run on the phone's own thread, while the main thread waits.
void GameController::HearSuspend(bool isEnteredBackground, bool, Engine::TimeSpan) {
    if (isEnteredBackground && data) data->Save();
}

bool GameController::BeginLeaving() {
    if (stage != LevelStage::Played) return false;
    stage = LevelStage::Left;
    return true;
}

void GameController::HearBack() {
    stage = LevelStage::Left;
    SaveMeshProgress();
}

void GameController::HearScreenHidden(GuiScreenType type) {
    if (stage == LevelStage::Left || (stage == LevelStage::Finished && type == GuiScreenType::VellorResult))
        HandleGameExit();
}

void GameController::HandleGameExit() {
    puzzle->StopAllRoutines();
    Deinitialize();
}

void GameController::Deinitialize() {
    gestureSender->Owner().SetActive(false);
    StopAllRoutines();
    celebration->Stop();
    if (stage != LevelStage::Finished) data->ArtworkStateData->SecInMatch += SecondsSinceStart();
    if (!puzzle->IsFullyPainted()) SendEndEvent("picture_stop", true);
    gestureTarget->OnScaleChanged -= Bind(this, &GameController::HearScale);
    gestureTarget->OnTouchBegan -= Bind(this, &GameController::RaiseTouchBegan);
    gestureTarget->Deinitialize();
    SetTouchActive(false);
    ChangeGestureTransformStatus(true);
    gestureTarget->IsAllowedChangePosition = true;
    stage = LevelStage::None;
    puzzle->Clear();
    layers.Begin({});
    OnDeinitialized();
}

float GameController::SecondsSinceStart() const { return Engine::Time::Realtime() - startTime; }

void GameController::AddAndSaveHintsCount() {
    std::string key = HintsKey + data->Name();
    Engine::Preferences::SetInt(key, Engine::Preferences::GetInt(key, 0) + 1);
}

void GameController::SendEndEvent(const std::string& name, bool isLeft) {
    EventParameters parameters = AnalyticsStatistics::CommonParameters();
    parameters.emplace("picture_type", data->Name());
    parameters.emplace("collection_id", GetCurrentCollectionId());
    parameters.emplace(
        "fragments_count", isLeft ? puzzle->GetFilledLayersCount() : static_cast<int>(puzzle->LayersIdx().size()));
    parameters.emplace("polygons_count", puzzle->FilledPolygonsCount());
    if (isLeft) parameters.emplace("current_fragment", puzzle->GetCurrentFragmentFillRate());
    parameters.emplace("booster_count", Engine::Preferences::GetInt(HintsKey + data->Name(), 0));
    parameters.emplace("seconds_in_picture", data->ArtworkStateData->SecInMatch);
    AnalyticsStats().SendGameEvent(name, parameters);
}

}

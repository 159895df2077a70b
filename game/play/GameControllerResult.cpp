// What GameController does while pieces are placed, at the end of a picture, and when the player leaves it.
#include "engine/core/Time.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "game/board/Polygon.h"
#include "game/common/TapticManager.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/view/Background.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "platform/device/sound/SoundManager.h"
#include "services/analytics/CommonEvents.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::Vector3;
using Modules::General::Scheduler;
using Modules::General::SoundManager;
using Modules::General::Abstraction::AdModule;

static const char* const HintsKey = "artwork_hints_count";
static constexpr float ConfettiDuration = 2;

void GameController::HearPlaced(Polygon& polygon) {
    polygonsPlaced++;
    puzzle->FillPolygon(polygon.Idx());
    auto& record = *data->ArtworkStateData;
    record.History.push_back(polygon.Idx());
    if (!std::exchange(record.isEdited, true)) OnPuzzleStartEdit(*data->GalleryArtwork);
    AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Polygon);
    GameFramework::Core::StorageManager::Instance().SaveInBackground();
    isTouchActive = false;
}

void GameController::TryShowResult() {
    if (shouldShowResult && isRunning && puzzle->IsFullyPainted()) ShowResult();
}

void GameController::ShowResult() {
    shouldShowResult = false;
    gestureSender->Owner().SetActive(false);
    // A picture that was finished before is only looked at, which counts nothing.
    if (!std::exchange(data->ArtworkStateData->isCompleted, true)) CountCompletion();
    Modules::General::ZkVibrationManager::PlayVibration(Modules::General::VibrationType::ImpactMedium);
    ResetPose();
    GuiScreenManager::Instance()->Hide(Transition::Bare, [this](GuiScreen&) {
        if (auto advertising = Modules::General::Services::AdvertisingManager())
            advertising->LockAd(AdModule::Banner, "Gameplay");
        GuiScreenManager::Instance()->Show(GuiScreenType::VellorResult, Transition::Bare, [this](EngineUiControl&) {
            Scheduler::Instance()->CallMethodWithDelay(
                this, Bind(this, &GameController::PlayCompletion), resultSequenceSettings->DelayBeforePolygonsWave());
        });
    });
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
    if (!data || !isRunning) return;
    puzzle->Fill();
    TryShowResult();
}

void GameController::PlayCompletion() {
    if (!isRunning) return; // the player has closed the result already
    if (auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::CompletePuzzleWave)) {
        resultEffect = ObjectCreator::CreateObject(prefab, &puzzle->Owner());
        for (auto& system : resultEffect->GetComponentsBelow<Engine::ParticleSystem>()) {
            system->SetStartDelay(system->StartDelay() * resultSequenceSettings->WaveParticleEffectDuration());
            system->SetLifetimeMultiplier(resultSequenceSettings->WaveParticleEffectDuration());
            system->Play();
        }
    }
    puzzle->Fill();
    puzzle->Wireframe->MeshRenderer()->SetEnabled(false);
    PlayPolygonsWave([] { OnResultAnimationCompleted(); }, true);
    TapticManager::Instance()->PlayTaptic(TapticEventType::CompletedArt);
}

void GameController::PlayPolygonsWave(Engine::Action callback, bool shouldPlayConfetti, Engine::Action onConfettiEnd) {
    gestureTarget->IsAllowChangeTransform = false;
    puzzle->SetCurrentLayerIndex(-2);
    auto scheduler = Scheduler::Instance();
    scheduler->CallMethodWithDelay(
        this, [] { SoundManager::Instance()->PlaySound("end_collect"); }, 0.15f);
    gameplayWaveGenerator->Initialize(polygonsData);
    gameplayWaveGenerator->PlayResultAnimation();
    gameplayWaveGenerator->PlayWave(puzzle->Mesh()->GetBounds().Size(), [=, this] {
        gameplayWaveGenerator->Clear();
        puzzle->MeshRenderer()->SetEnabled(true);
        if (!shouldPlayConfetti) gestureTarget->IsAllowChangeTransform = true;
        if (callback) callback();
    });
    if (!shouldPlayConfetti) return;
    scheduler->CallMethodWithDelay(
        this,
        [=, this] {
            if (!isRunning) return;
            SoundManager::Instance()->PlaySound("fireworks");
            if (auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::Confetti)) {
                confettiEffect = ObjectCreator::TakeFromPool(prefab, &Owner());
                confettiEffect->GetTransform().SetPosition({0, 0, 0});
            }
            Scheduler::Instance()->CallMethodWithDelay(
                this,
                [=, this] {
                    if (confettiEffect)
                        Modules::General::ObjectPoolHelper::ReturnToPool(std::exchange(confettiEffect, {}));
                    gestureTarget->IsAllowChangeTransform = true;
                    if (onConfettiEnd) onConfettiEnd();
                },
                ConfettiDuration);
        },
        confettiPlayDelay);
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

void GameController::HearBack() {
    wasBackButtonPressed = true;
    SaveMeshProgress();
}

void GameController::HearScreenHidden(GuiScreenType type) {
    if (!isRunning || (type != GuiScreenType::VellorResult && !wasBackButtonPressed)) return;
    HandleGameExit();
    if (resultEffect) Engine::Destroy(resultEffect);
}

void GameController::HandleGameExit() {
    puzzle->StopAllRoutines();
    Deinitialize();
    wasBackButtonPressed = false;
}

void GameController::Deinitialize() {
    gestureSender->Owner().SetActive(false);
    StopAllRoutines();
    Scheduler::Instance()->UnscheduleAllMethodForTarget(this);
    shouldShowResult = false;
    if (!puzzle->IsFullyPainted()) {
        data->ArtworkStateData->SecInMatch += SecondsSinceStart();
        SendEndEvent("picture_stop", true);
    }
    gestureTarget->OnScaleChanged -= Bind(this, &GameController::HearScale);
    gestureTarget->OnTouchBegan -= Bind(this, &GameController::RaiseTouchBegan);
    gestureTarget->Deinitialize();
    gestureTarget->IsAllowChangeTransform = gestureTarget->IsAllowedChangePosition = true;
    isRunning = isTouchActive = false;
    gameplayWaveGenerator->Clear();
    puzzle->Clear();
    puzzle->SetCurrentLayerIndex(-2);
    if (confettiEffect) Modules::General::ObjectPoolHelper::ReturnToPool(std::exchange(confettiEffect, {}));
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

#include "game/play/GameController.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/device/Preferences.h"
#include "game/board/Trail.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/common/TapticManager.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/Gameplay.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/tray/PolygonsScrollViewDrag.h"
#include "game/play/view/Background.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "services/analytics/CommonEvents.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(GameController)

static const char* const HintsKey = "artwork_hints_count";

void GameController::OnEnable() {
    Listen(ApplicationEvents::OnApplicationSuspend, &GameController::HearSuspend);
    Listen(Level::OnPolygonTaken, &GameController::HearHand);
    Listen(Level::OnPolygonDroped, &GameController::HearHand);
    Listen(Level::OnPolygonPlaced, &GameController::HearPlaced);
    Listen(Level::OnLayerChosen, &GameController::HearLayer);
    Listen(BoosterController::OnHintSpent, &GameController::AddAndSaveHintsCount);
    Listen(CustomAdvertisingManager::OnBannerVisibilityChanged, &GameController::HearBanner);
    Listen(Gameplay::OnInitialized, &GameController::HearPlayScreen);
    Listen(Gameplay::OnZoomButtonPressed, &GameController::UnZoom);
    Listen(Gameplay::OnScreenHide, &GameController::HearPlayScreenHidden);
    Listen(GuiScreen::OnHide, &GameController::HearScreenHidden);
    Listen(PolygonsScrollViewDrag::OnPolygonsLayerChanged, &GameController::HearTrayLayer);
    Listen(gestureTarget->OnTouchBegan, &GameController::RaiseTouchBegan);
}

void GameController::Initialize(std::shared_ptr<GameplayData> gameplayData, Engine::Action callback) {
    startLevelTime = Engine::DateTime::Now();
    CustomAdvertisingManager::ShowInterstitial(CustomAdPlacementType::StartGame, [=, this](bool) {
        data = gameplayData;
        Begin(callback);
    });
}

void GameController::Begin(Engine::Action callback) {
    auto& game = GameStats();
    gestureSender->Owner().SetActive(true);
    game.SetMatchesCount(game.MatchesCount() + 1);
    game.MatchesCountInCurrentSession++;
    game.WasSecondArtworkAfterTutorialCompleted = game.WasFirstArtworkAfterTutorialShown && !game.IsTutorialActive();
    game.WasFirstArtworkAfterTutorialShown = game.IsPolygonPlaceTutorialCompleted.Get();

    if (!data->ArtworkStateData) data->ArtworkStateData = SerializedStateData::Create(*data->GalleryArtwork->artwork);
    // The gallery makes records too, for pictures that nobody has opened yet.
    auto& record = *data->ArtworkStateData;
    bool hasNoStart = record.startedDate == Engine::DateTime(), isNew = hasNoStart && !record.isEdited;
    if (hasNoStart) record.startedDate = Engine::DateTime::Now();
    auto picture = data->GalleryArtwork->GetValue<MeshData>();
    if (!picture || !picture->Mesh()) {
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery, Transition::Covered);
        return;
    }

    puzzle->SetMesh(picture->Mesh());
    puzzleMeshScale = puzzle->Postprocess(Vector2(Puzzle::RefSize)).value_or(1);
    wasEdited = record.isEdited;
    // The board shows the record itself.
    puzzle->ApplyProgress({data->ArtworkStateData, &data->ArtworkStateData->Progress});
    puzzle->MeshRenderer()->SetEnabled(true);
    bool isHintOnDragOnly = CommonStats().GetInGameAbTestData()->isHintOnDragOnly;
    Engine::Material::SetGlobalKeyword(
        "SHOULD_HIGHLIGHT_WHOLE_LAYER", isHintOnDragOnly && game.IsPolygonPlaceTutorialCompleted);

    AnalyticsStatistics::currentPicture = {data->Name(), GetCurrentCollectionId()};
    Modules::Analytics::CommonEvents::SendLevelStart(game.MatchesCount(), data->Name());
    SendStartEvent(isNew);

    auto& board = puzzle->GetTransform();
    board.SetLocalScale(1);
    board.SetLocalPosition({0, 0, 0});
    ShowScale();
    // The smallest number can always be read at the largest zoom.
    gestureTarget->MaxScale = std::max(0.1f / puzzle->MinFontScale(), 3.0f);
    Trail::maxBoardScale = gestureTarget->MaxScale;
    // The first picture of all is played on its highest layer only.
    if (!game.IsPolygonPlaceTutorialCompleted) FillLayers(*puzzle->LayersIdx().rbegin());
    Level::Current().Begin(puzzle->GetPolygonsData(), data->ArtworkStateData);

    startTime = Engine::Time::Realtime();
    puzzle->Wireframe->MeshRenderer()->SetEnabled(true);
    TapticManager::Instance()->PlayTaptic(TapticEventType::LevelLaunch);
    stage = LevelStage::Played;
    OnInitialized();
    if (callback) callback();
}

std::string GameController::GetCurrentCollectionId() const {
    return data && data->GalleryArtwork ? data->GalleryArtwork->tags.CollectionId() : std::string();
}

void GameController::SendStartEvent(bool isNew) {
    EventParameters parameters{
        {"fragments_count", isNew ? static_cast<int>(puzzle->LayersIdx().size()) : puzzle->GetFilledLayersCount()},
        {"polygons_count", isNew ? puzzle->PiecesCount() : puzzle->FilledPolygonsCount()}};
    if (isNew) parameters.emplace("is_new", data->ArtworkStateData->isNew ? "yes" : "no");
    AnalyticsStats().TrackPicture(isNew ? "picture_start" : "picture_continue", std::move(parameters));
}

void GameController::FillLayers(int maxLayer) {
    for (const auto& piece : puzzle->GetPolygonsData())
        if (piece->LayerIndex < maxLayer) puzzle->FillPolygon(piece->PolygonId);
    Level::Current().ChooseLayer(maxLayer, LayerChoice::Next);
}

void GameController::InitializeGestureTarget(const Engine::RectTransform& puzzleDefaultBounds) {
    gestureTarget->Initialize(gestureSender, puzzle->Mesh()->GetBounds(), puzzleDefaultBounds);
}

void GameController::LateUpdate() {
    if (gestureTarget->Scale() != shownScale) ShowScale();
}

void GameController::ShowScale() {
    shownScale = gestureTarget->Scale();
    puzzle->Scale();
    puzzle->Wireframe->SetLineWidth(wireframeLineWidthSettings->GetCurrentWidthByScale(shownScale));
    Background::Instance()->SetShadowScaleFactor(shownScale);
    OnPuzzleScaleChanged(!Engine::Approximately(shownScale, 1));
}

// The booster takes pieces too, but none into the player's hand.
void GameController::HearHand(const PolygonData&) {
    gestureTarget->SetLocked(BoardLock::HeldPiece, Level::Current().IsPieceTaken());
}

void GameController::HearBanner(bool isVisible) {
    bannerHeight = isVisible ? 100 : 0;
    OnBannerVisibilityChanged(bannerHeight);
}

void GameController::HearTrayLayer(int layer, bool shouldPlayEffects) {
    Vector2 center{0};
    if (auto fragments = data->GalleryArtwork->GetValue<FragmentsData>())
        if (auto found = fragments->fragmentsInfos.find(layer); found != fragments->fragmentsInfos.end())
            center = found->second.centerPoint;
    gestureTarget->UnZoomToPosition(-center * puzzleMeshScale - Vector2(0, puzzleZoomDeltaY), [shouldPlayEffects] {
        if (shouldPlayEffects) TapticManager::Instance()->PlayTaptic(TapticEventType::FragmentCentered);
    });
}

void GameController::HearPlaced(const PolygonData& piece) {
    const auto& level = Level::Current();
    puzzle->ShowPolygon(piece.PolygonId);
    if (!std::exchange(wasEdited, true)) OnPuzzleStartEdit(*data->GalleryArtwork);
    AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Polygon);
    GameFramework::Core::StorageManager::Instance().SaveInBackground();
    HearHand(piece);
    if (level.IsComplete()) gestureSender->Owner().SetActive(false);
    if (!level.IsComplete(piece.LayerIndex)) return;
    StartRoutine(GoOn());
    if (!level.OpenPieces().empty()) // the whole picture is celebrated with its result
        celebration->CelebrateLayer(puzzle->GetPolygonsData(),
            [] { CustomAdvertisingManager::ShowInterstitial(CustomAdPlacementType::InsertFragment, [](bool) {}); });
}

// The player sees the check mark first. Meanwhile he may have chosen another layer himself.
Engine::Routine GameController::GoOn() {
    auto& level = Level::Current();
    float delay = level.IsComplete() ? resultSequenceSettings->DelayBeforeResult()
                                     : resultSequenceSettings->DelayBeforeNextFragment();
    co_await Engine::Seconds(delay);
    if (level.IsComplete())
        TryShowResult();
    else
        level.ChooseLayer(level.PlayedLayer(), LayerChoice::Next);
}

void GameController::TryShowResult() {
    if (stage == LevelStage::Played && Level::Current().IsComplete()) ShowResult();
}

void GameController::ShowResult() {
    stage = LevelStage::Finished;
    gestureSender->Owner().SetActive(false);
    // A picture that was finished before is only looked at, which counts nothing.
    if (!std::exchange(data->ArtworkStateData->isCompleted, true)) CountCompletion();
    if (TapticManager::IsEnabled)
        Modules::General::ZkVibrationManager::PlayVibration(Modules::General::VibrationType::ImpactMedium);
    UnZoom();
    celebration->CelebratePicture(puzzle->GetPolygonsData(), [] { OnResultAnimationCompleted(); });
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
    SendEndEvent();
    game.SetCompletedArtworks(game.CompletedArtworks() + 1);
    if (game.IsZoomTutorialCompleted) game.ArtworksSinceRateUsShown += 1;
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
    if (stage != LevelStage::Played || Level::Current().OpenPieces().empty()) return false;
    stage = LevelStage::Left;
    return true;
}

void GameController::HearScreenHidden(GuiScreenType type) {
    if (stage == LevelStage::Left || (stage == LevelStage::Finished && type == GuiScreenType::VellorResult))
        Deinitialize();
}

void GameController::Deinitialize() {
    gestureSender->Owner().SetActive(false);
    StopAllRoutines();
    puzzle->StopAllRoutines();
    celebration->Stop();
    if (stage != LevelStage::Finished) data->ArtworkStateData->SecInMatch += SecondsSinceStart();
    if (!Level::Current().IsComplete()) SendEndEvent();
    gestureTarget->Deinitialize();
    stage = LevelStage::None;
    puzzle->Clear();
    Level::Current().End();
    OnDeinitialized();
}

float GameController::SecondsSinceStart() const { return Engine::Time::Realtime() - startTime; }

void GameController::AddAndSaveHintsCount() {
    if (!data) return; // it was spent before any picture was played
    std::string key = HintsKey + data->Name();
    Engine::Preferences::SetInt(key, Engine::Preferences::GetInt(key, 0) + 1);
}

void GameController::SendEndEvent() {
    bool isLeft = stage != LevelStage::Finished;
    EventParameters parameters{
        {"fragments_count", isLeft ? puzzle->GetFilledLayersCount() : static_cast<int>(puzzle->LayersIdx().size())},
        {"polygons_count", puzzle->FilledPolygonsCount()},
        {"booster_count", Engine::Preferences::GetInt(HintsKey + data->Name(), 0)},
        {"seconds_in_picture", data->ArtworkStateData->SecInMatch}};
    if (isLeft) parameters.emplace("current_fragment", puzzle->GetCurrentFragmentFillRate());
    AnalyticsStats().TrackPicture(isLeft ? "picture_stop" : "picture_complete", std::move(parameters));
}

}

#include "game/play/tutorial/TutorialController.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Pointers.h"
#include "framework/general/debug/CustomGUI.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"
#include "ui/screens/PopupWithActionOnClose.h"

namespace Game {

using Engine::Bind;
using Engine::Ref;
using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;
using Modules::General::Scheduler;

DESCRIBED(ButtonShowInfo)
DESCRIBED(TutorialController)

static constexpr float ZOffsetForWindEffect = 500;
static constexpr float ButtonShowDuration = 0.6f, ZoomHintFade = 0.6f, ZoomGoal = 2, ZoomWordsHeight = 560;
static constexpr int HelpButtonOrder = 101; // above the popup that explains it

static TransformGestureTarget& Board() { return GameController::Instance()->GestureTarget(); }
static float Within(Vector2 range) { return Engine::Random::Range(range.x, range.y); }
// A hint finishes its movement before it goes.
static void DestroyAfterLoop(Ref<Engine::SkeletonAnimation> hint) {
    if (hint) hint->OnComplete += [hint](const std::string&) { Engine::Destroy(&hint->Owner()); };
}

bool TutorialController::IsTutorialActive() {
    return !GameStats().IsPolygonPlaceTutorialCompleted || !GameStats().IsZoomTutorialCompleted ||
        !GameStats().IsBoosterTutorialCompleted;
}

void TutorialController::OnAwake() {
    SingletonBehaviour::OnAwake();
    StartPuzzleCenterOffset = startPuzzleCenterOffset;
}

void TutorialController::OnEnable() {
    Listen(Polygon::OnPlaced, &TutorialController::HearPlaced);
    Listen(Gameplay::OnInitialized, &TutorialController::HearPlayScreen);
    Listen(GameController::OnInitialized, &TutorialController::HearLevel);
    Listen(GameController::OnDeinitialized, &TutorialController::HearLevelEnd);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &TutorialController::ShowDebugControls);
    if (GameStats().IsPolygonPlaceTutorialCompleted) return;
    Listen(Polygon::OnTaken, &TutorialController::HearTaken);
    Listen(Polygon::OnDroped, &TutorialController::HearDropped);
    Listen(Gameplay::OnBackButtonClick, &TutorialController::HearBack);
    Listen(ApplicationEvents::OnApplicationUnload, &TutorialController::HearQuit);
}

void TutorialController::OnDisable() { StopZoom(); }

Gameplay* TutorialController::Screen() const {
    auto screens = GuiScreenManager::InstanceIfExist();
    return screens ? screens->ActiveScreen().As<Gameplay>().Get() : nullptr;
}

void TutorialController::Send(const char* eventName, int tutorialId, const char* skipType) const {
    EventParameters parameters{{"minutes_in_game", CommonStats().MinutesInGame()},
        {"tutorial_picture", AnalyticsStatistics::currentPicture.name}, {"tutorial_id", tutorialId}};
    if (skipType) parameters.emplace("skip_type", skipType);
    AnalyticsStats().SendGameEvent(eventName, parameters);
}

void TutorialController::StartTutorial(TutorialType type, Engine::Action callback) {
    onInitializeComplete = std::move(callback);
    if (type == TutorialType::Swipe) SetState(TutorialState::PuzzleCreation);
    if (type == TutorialType::Zoom) SetState(TutorialState::ZoomAnimation);
    if (type == TutorialType::Booster) SetState(TutorialState::BeforeBoosterShow);
}

void TutorialController::SetState(TutorialState state) {
    if (std::exchange(currentTutorialState, state) == state) return;
    switch (state) {
    case TutorialState::PuzzleCreation: return CreatePuzzle();
    case TutorialState::PolygonsFlyAway: return FlyAway();
    case TutorialState::PolygonsScroll: return ShowScroll();
    case TutorialState::PolygonSwipe: return BeginPlay();
    case TutorialState::Gameplay:
        Screen()->PolygonsScrollView().SetScrollingAvailable(true);
        GameController::Instance()->ChangeGestureTransformStatus(true);
        GameStats().IsPolygonPlaceTutorialCompleted = true;
        Polygon::OnTaken -= Bind(this, &TutorialController::HearTaken);
        Polygon::OnDroped -= Bind(this, &TutorialController::HearDropped);
        Screen()->ChangeHintVisibility(true);
        if (currentPlacedPolygonsCount == backButtonShowInfo.placedPolygonsCount)
            Screen()->ShowBackButton(backButtonShowInfo.delay, ButtonShowDuration);
        return;
    case TutorialState::SwipeTutorialImageCompleted:
        Gameplay::OnBackButtonClick -= Bind(this, &TutorialController::HearBack);
        return SetState(TutorialState::ZoomAnimation);
    case TutorialState::SwipeImageSkipped:
        Send("tutorial_skip", 1, "skip");
        Gameplay::OnBackButtonClick -= Bind(this, &TutorialController::HearBack);
        return SetState(TutorialState::ZoomAnimation);
    case TutorialState::ZoomAnimation:
        ApplicationEvents::OnApplicationUnload -= Bind(this, &TutorialController::HearQuit);
        return;
    case TutorialState::ShowBooster: return ShowBooster();
    case TutorialState::OnBoosterClicked: return FinishBooster();
    case TutorialState::Finish: Send("tutorial_finish", 3); return Engine::Destroy(&Owner());
    default: return;
    }
}

// The picture looks complete, and lies where the loader has shown it.
void TutorialController::CreatePuzzle() {
    const auto* artworks = GalleryManager::Instance()->GetArtworksByType(CollectionType::Tutorial);
    auto found = artworks ? std::find_if(artworks->begin(), artworks->end(),
                                [&](const auto& artwork) { return artwork.artwork->Name() == tutorialArtworkName; })
                          : std::vector<GalleryArtwork>::const_iterator();
    if (!artworks || found == artworks->end())
        return Engine::Log::Error("There is no tutorial picture " + tutorialArtworkName);
    auto record = found->GetValue<SerializedStateData>();
    // A game that was killed right after the picture has noted its pieces, but not that the tutorial is done.
    if (record && std::find(record->Progress.begin(), record->Progress.end(), 0.0f) == record->Progress.end())
        record = nullptr;
    auto data = std::make_shared<GameplayData>(GameplayData{*found, record});
    Engine::Bounds area = GuiScreenManager::Instance()->GetPuzzleBoundsFromLoaderScreen();
    auto controller = GameController::Instance();
    // An advertisement would come between; there is none before the tutorial is done.
    controller->Initialize(data, [=, this] {
        auto& puzzle = controller->Puzzle();
        puzzle.SetFontAlphaMultiplier(0);
        Vector2 size = puzzle.Mesh()->GetBounds().Size();
        float scale = std::max(area.Size().x / size.x, area.Size().y / size.y);
        auto& board = puzzle.GetTransform();
        board.SetLocalScale(scale);
        board.SetPosition({board.Position().x, area.Center().y, board.Position().z});
        windEffectRoot = Engine::SceneObject::Create("windEffectRoot");
        windEffectRoot->SetParent(&puzzle.Owner(), false);
        windEffectRoot->GetTransform().SetLocalPosition({-area.Size().x / 2, 0, 0});
        for (const auto& piece : controller->PolygonsQueue()) {
            auto flying = controller->CreateResultPolygon(piece);
            flying->GetTransform().SetLocalScale(scale);
            flying->GetTransform().SetPosition({puzzle.GetWorldIncenter(piece->PolygonId), 0});
            flyingPieces.push_back(flying);
        }
        if (auto ready = std::exchange(onInitializeComplete, {})) ready();
        Send("tutorial_start", 1);
    });
}

void TutorialController::FlyAway() {
    Modules::General::SoundManager::Instance()->PlaySound("wind");
    Screen()->PolygonsScrollView().SetScrollingAvailable(false);
    Screen()->PolygonsScrollView().SetTouchEnabled(false);
    GameController::Instance()->ChangeGestureTransformStatus(false);
    if (auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::PolygonsWind))
        ObjectCreator::CreateObject(prefab, windEffectRoot)
            ->GetTransform()
            .SetLocalPosition({0, 0, -ZOffsetForWindEffect});
    Engine::Sequence flight;
    for (const auto& piece : flyingPieces) {
        auto& place = piece->GetTransform();
        Vector3 start = place.Position();
        Vector2 way{Within(flyAwayDistanceRangeByX), Within(flyAwayDistanceRangeByY)};
        float turn = Within(rotationAngleRange), delay = Within(flyAwayDelayRange);
        flight.Insert(delay,
            Tween::Progress(
                [=, this, &place](float t) {
                    place.SetPosition(start +
                        Vector3(
                            way.x * flyAwayHorizontalCurve.Evaluate(t), way.y * flyAwayVerticalCurve.Evaluate(t), 0));
                },
                flyAwayDuration)
                .SetEase(Engine::Ease::Linear));
        flight.Insert(delay,
            Tween::Progress(
                [=, &place](float t) {
                    place.SetLocalEuler({0, 0, turn * t});
                },
                rotationDuration)
                .SetEase(Engine::Ease::Linear));
    }
    flight.SetTarget(this).OnComplete([this] {
        for (const auto& piece : std::exchange(flyingPieces, {})) Engine::Destroy(&piece->Owner());
        if (windEffectRoot) Engine::Destroy(windEffectRoot);
        SetState(TutorialState::PolygonsScroll);
    });
}

// The board grows and moves up until the first missing piece lies above the tray, and the tray comes in.
void TutorialController::ShowScroll() {
    auto& puzzle = GameController::Instance()->Puzzle();
    auto& board = puzzle.GetTransform();
    auto& tray = Screen()->PolygonsScrollView();
    Vector2 place = (Screen()->ActivePolygonPosition() - Vector2(board.Position())) / board.LocalScale().x;
    Vector3 start = board.Position(),
            target{-place.x * targetScale.x,
                tray.GetTransform().Position().y + Engine::RectOf(tray).Size().y / 2 + polygonOffsetFromScroll -
                    place.y * targetScale.y,
                start.z};
    float startScale = board.LocalScale().x, scale = targetScale.x;
    Screen()->FadeInBottomMask(1, scrollShowingDuration, maskShowCurve);
    auto grow = Tween::Progress(
        [=, &board](float t) {
            board.SetLocalScale(Engine::Lerp(startScale, scale, t));
            board.SetPosition(start + (target - start) * t);
        },
        scrollShowingDuration);
    auto showNumbers = Tween::Progress([&puzzle](float t) { puzzle.SetFontAlphaMultiplier(t); }, scrollShowingDuration)
                           .SetEase(scrollShowingCurve);
    Engine::Sequence()
        .Append(grow)
        .AppendCallback([this] {
            if (Screen()) Screen()->PolygonsScrollView().StartScrollShow(scrollShowingDuration);
        })
        .Append(showNumbers)
        .AppendCallback([this] {
            if (!Screen()) return;
            SetState(TutorialState::PolygonSwipe);
            Screen()->ChangeHintVisibility(true);
        })
        .SetTarget(this);
}

void TutorialController::BeginPlay() {
    auto& tray = Screen()->PolygonsScrollView();
    tray.SetTouchEnabled(true);
    tray.SetScrollingAvailable(false);
    tray.IsBusy = false;
    Screen()->SetColorTapAvailable(true);
    isHintAllowed = true;
    PlayHint();
}

template <class Figure> Ref<Figure> TutorialController::Create(Ref<Engine::SceneObject> prefab, Vector2 place) const {
    if (!prefab || !Screen()) return {};
    auto figure = ObjectCreator::CreateObject<Figure>(prefab, &Screen()->Owner());
    figure->GetTransform().SetPosition({place, figure->GetTransform().Position().z});
    return figure;
}

// A player who taps can also drag, so he is shown that when there is no animation of tapping.
bool TutorialController::IsTapGroup() const { return tapAnimationPrefab && CommonStats().GroupNumber() == 1; }

void TutorialController::PlayHint() {
    if (!hint)
        hint = IsTapGroup()
            ? Create<TutorialAnimation>(tapAnimationPrefab, Screen()->ActivePolygonPosition())
            : Create<TutorialAnimation>(swipeAnimationPrefab, Screen()->PolygonsScrollView().CurrentItemPosition());
    if (hint) hint->Play();
}

void TutorialController::StopHint() {
    if (hint) hint->Stop();
}

void TutorialController::Update() {
    if (currentTutorialState != TutorialState::PolygonSwipe || !isHintAllowed || (hint && hint->IsPlaying())) return;
    if ((idleTime += Engine::Time::Delta()) >= (IsTapGroup() ? timeToShowTapAnimation : timeToShowSwipeAnimation))
        PlayHint();
}

void TutorialController::HearTaken(Polygon&) {
    isHintAllowed = false;
    StopHint();
}

void TutorialController::HearDropped(Polygon&) {
    idleTime = 0;
    isHintAllowed = true;
}

void TutorialController::HearPlaced(Polygon&) {
    currentPlacedPolygonsCount++;
    if (currentTutorialState == TutorialState::PolygonSwipe)
        SetState(TutorialState::Gameplay), StopHint();
    else if (currentTutorialState == TutorialState::BeforeBoosterShow)
        CheckBoosterButton();
    // The board is filled by another listener of the same event.
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this] {
            if (currentTutorialState != TutorialState::Gameplay ||
                !GameController::Instance()->Puzzle().IsFullyPainted())
                return;
            SetState(TutorialState::SwipeTutorialImageCompleted);
            Send("tutorial_finish", 1);
        },
        0);
}

void TutorialController::HearQuit() {
    int id = currentTutorialState == TutorialState::Gameplay   ? 1
        : currentTutorialState == TutorialState::ZoomAnimation ? 2
        : currentTutorialState == TutorialState::ShowBooster   ? 3
                                                               : 0;
    Send("tutorial_skip", id, "left");
}

void TutorialController::HearLevel() {
    GameController::Instance()->RegisterTutorial(this);
    if (currentTutorialState != TutorialState::ZoomAnimation) return;
    GameController::Instance()->ChangeGestureTransformStatus(false);
    Board().IsAllowedChangePosition = false;
    StopZoom();
    GameController::OnPuzzleScaleChanged += Bind(this, &TutorialController::HearScale);
    TransformGestureTarget::OnTouchEnded += Bind(this, &TutorialController::HearTouchEnded);
    GuiScreen::OnHide += Bind(this, &TutorialController::HearScreenHidden);
}

void TutorialController::HearPlayScreen(Vector2 target) {
    currentPlacedPolygonsCount = 0;
    if (currentTutorialState == TutorialState::ZoomAnimation)
        StartZoom(target);
    else if (currentTutorialState == TutorialState::PuzzleCreation) {
        SetState(TutorialState::PolygonsFlyAway);
        Screen()->SetColorTapAvailable(false);
    }
}

void TutorialController::StartZoom(Vector2 target) {
    isZoomAllowed = true;
    Send("tutorial_start", 2);
    auto& board = Board();
    board.PivotTransform().SetPosition({target, 0});
    board.IsPivotPlaced = true;
    board.Sender()->IsTapEnabled = false;
    GameController::Instance()->ChangeGestureTransformStatus(true);
    Screen()->PolygonsScrollView().SetTouchEnabled(false);
    Screen()->FragmentsView().SetInputEnabled(false);
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this, target] {
            if (!isZoomAllowed || zoomAnimation) return;
            zoomAnimation = Create<Engine::SkeletonAnimation>(zoomAnimationPrefab, target);
            auto group = zoomAnimation->GetComponent<Engine::CanvasGroup>();
            Tween::Progress([group](float t) { group->SetAlpha(t); }, ZoomHintFade).SetTarget(group);
            // The fingers show the place, the words stand above the board.
            if (auto words = zoomAnimation->Owner().Find("Words"))
                words->GetTransform().SetPosition({0, ZoomWordsHeight, 0});
        },
        delayBeforeZoomAnimationShow);
}

void TutorialController::HearScale(bool, float delta) {
    if (delta <= 0 || wasZoomStarted) return;
    wasZoomStarted = true, isZoomAllowed = false;
    DestroyAfterLoop(zoomAnimation);
}

void TutorialController::HearTouchEnded() {
    if (!wasZoomStarted) return;
    auto& board = Board();
    if (board.GetTransform().LocalScale().x >= ZoomGoal)
        CompleteZoom();
    else
        board.ZoomToPosition(ZoomGoal, board.PivotTransform().Position(), [this] { CompleteZoom(); });
}

void TutorialController::CompleteZoom() {
    if (currentTutorialState != TutorialState::ZoomAnimation) return;
    auto& board = Board();
    board.IsAllowedChangePosition = true;
    board.Sender()->IsTapEnabled = board.Sender()->IsTransformEnabled = true;
    auto* screen = Screen();
    screen->PolygonsScrollView().SetScrollingAvailable(true);
    screen->PolygonsScrollView().SetTouchEnabled(true);
    screen->FragmentsView().SetInputEnabled(true);
    Send("tutorial_finish", 2);
    GameStats().IsZoomTutorialCompleted = true;
    SetState(TutorialState::BeforeBoosterShow);
    StopZoom();
    screen->UpdateUnzoomButton(!Engine::Approximately(board.GetTransform().LocalScale().x, 1));
}

void TutorialController::StopZoom() {
    GameController::OnPuzzleScaleChanged -= Bind(this, &TutorialController::HearScale);
    TransformGestureTarget::OnTouchEnded -= Bind(this, &TutorialController::HearTouchEnded);
    GuiScreen::OnHide -= Bind(this, &TutorialController::HearScreenHidden);
    wasZoomStarted = isZoomAllowed = false;
    if (zoomAnimation) Engine::Destroy(&zoomAnimation->Owner());
}

void TutorialController::HearScreenHidden(GuiScreenType type) {
    if (type == GuiScreenType::VellorGameplay) StopZoom();
}

void TutorialController::CheckBoosterButton() {
    if (currentPlacedPolygonsCount != helpButtonShowInfo.placedPolygonsCount) return;
    BoosterController::Instance()->Owner().SetActive(true);
    Screen()->ShowHelpButton(helpButtonShowInfo.delay, ButtonShowDuration);
    SetState(TutorialState::ShowBooster);
}

void TutorialController::ShowBooster() {
    Send("tutorial_start", 3);
    auto button = Screen()->HelpButton();
    auto canvas = button->Owner().AddComponent<Engine::Canvas>();
    canvas->SetOwnOrder(true);
    canvas->SetSortingOrder(HelpButtonOrder);
    auto raycaster = button->Owner().AddComponent<Engine::Raycaster>();
    button->StartTutorialAnimation();
    if (boosterAnimationPrefab)
        boosterAnimation = ObjectCreator::CreateObject<Engine::SkeletonAnimation>(
            boosterAnimationPrefab, &button->TutorialAnimationRoot()->Owner());
    if (auto popup = GuiPopupManager::Instance()->ShowNow(GuiPopupType::BoosterTutorial).As<PopupWithActionOnClose>())
        popup->SetCloseCallback([canvas, raycaster] {
            if (raycaster) Engine::Destroy(raycaster);
            if (canvas) Engine::Destroy(canvas);
        });
    BoostersTracker::TrackOffer("tutorial");
}

void TutorialController::FinishBooster() {
    BoostersTracker::TrackClick("tutorial");
    GuiPopupManager::Instance()->Hide();
    DestroyAfterLoop(boosterAnimation);
    GameStats().IsBoosterTutorialCompleted = true;
    OnBoosterTutorEnded();
    SetState(TutorialState::Finish);
}

void TutorialController::ShowDebugControls() {
    if (currentTutorialState == TutorialState::ZoomAnimation && Screen() &&
        Engine::DebugGui::Button({500, 0, 150, 100}, "Complete Zoom"))
        CompleteZoom();
    if (Engine::DebugGui::Button({650, 0, 150, 100}, "Reset Zoom T")) GameStats().IsZoomTutorialCompleted = false;
}

}

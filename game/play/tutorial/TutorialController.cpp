#include "game/play/tutorial/TutorialController.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/debug/CustomGUI.h"
#include "game/board/NumbersFontManager.h"
#include "game/common/GameNames.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/play/booster/BoosterController.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopup.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Ref;
using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(ButtonShowInfo)
DESCRIBED(TutorialController)

static constexpr float ZOffsetForWindEffect = 500, NarrowestWindow = 1080;
static constexpr float LargeNumber = 25; // in units of the screen; it can be read without zooming
static constexpr float ButtonShowDuration = 0.6f, ZoomHintFade = 0.6f, ZoomGoal = 2, ZoomPatience = 20,
                       PointingSeconds = 3.6f, HintFadeOut = 0.25f;
static constexpr int CarriedOrder = 7;      // above the tray's pieces, below the hand
static constexpr int HelpButtonOrder = 101; // above the popup that explains it

static float Within(Vector2 range) { return Engine::Random::Range(range.x, range.y); }
static void FadeAway(Ref<Engine::SkeletonAnimation> hint, float delay = 0) {
    Tween::Fade(hint->GetComponent<Engine::CanvasGroup>(), 0, HintFadeOut).SetDelay(delay).OnComplete([hint] {
        Engine::Destroy(&hint->Owner());
    });
}
// A hint finishes its movement before it goes.
static void FadeAfterLoop(Ref<Engine::SkeletonAnimation> hint) {
    if (hint) hint->OnComplete += [hint](const std::string&) { FadeAway(hint); };
}

void TutorialController::OnEnable() {
    Listen(GameController::OnInitialized, &TutorialController::HearLevel);
    Listen(Gameplay::OnBackButtonClick, &TutorialController::HearLeft);
    Listen(Gameplay::OnScreenHide, &TutorialController::StopAllRoutines);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &TutorialController::ShowDebugControls);
    // Only the first run tells where it was left.
    if (!GameStats().IsPolygonPlaceTutorialCompleted)
        Listen(ApplicationEvents::OnApplicationUnload, &TutorialController::HearQuit);
}

bool TutorialController::StartTutorial(Engine::Action whenReady) {
    auto picture = PictureToBegin();
    if (picture)
        StartRoutine(TeachToPlace(picture, std::move(whenReady)));
    else
        GameStats().IsPolygonPlaceTutorialCompleted = true;
    return picture != nullptr;
}

void TutorialController::HearLevel() {
    if (!GameStats().IsPolygonPlaceTutorialCompleted) return; // this lesson has begun its level itself
    if (Level::Current().IsComplete()) return;                // there is nothing to do in it
    StartRoutine(GameStats().IsZoomTutorialCompleted ? TeachToBeHelped() : TeachToZoom());
}

// A piece that is still on its way teaches nothing any more.
void TutorialController::HearLeft() {
    if (currentTutorialState == TutorialState::Gameplay) Send("tutorial_skip", 1, "skip");
    currentTutorialState = TutorialState::SwipeImageSkipped;
    StopAllRoutines();
}

void TutorialController::HearQuit() {
    // Nobody leaves a lesson that begins with the next picture.
    if (currentTutorialState == TutorialState::SwipeImageSkipped ||
        currentTutorialState == TutorialState::SwipeTutorialImageCompleted)
        return;
    static const std::map<TutorialState, int> lessons{
        {TutorialState::Gameplay, 1}, {TutorialState::ZoomAnimation, 2}, {TutorialState::ShowBooster, 3}};
    auto lesson = lessons.find(currentTutorialState);
    Send("tutorial_skip", lesson == lessons.end() ? 0 : lesson->second, "left");
}

Gameplay* TutorialController::Screen() { return GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>().Get(); }

void TutorialController::Send(const char* eventName, int tutorialId, const char* skipType) {
    EventParameters parameters{{"minutes_in_game", CommonStats().MinutesInGame()},
        {"tutorial_picture", AnalyticsStatistics::currentPicture.name}, {"tutorial_id", tutorialId}};
    if (skipType) parameters.emplace("skip_type", skipType);
    AnalyticsStats().SendGameEvent(eventName, parameters);
}

Engine::Routine TutorialController::TeachToPlace(std::shared_ptr<GameplayData> picture, Engine::Action whenReady) {
    currentTutorialState = TutorialState::PuzzleCreation;
    Engine::Listening lesson;
    bool hasBegun = false;
    int placedPieces = 0;
    lesson.To(GameController::OnInitialized, [&] { hasBegun = true; });
    lesson.To(Level::OnPolygonPlaced, [&](const PolygonData&) { placedPieces++; });

    auto controller = GameController::Instance();
    controller->Initialize(picture);
    while (!hasBegun) co_await Engine::NextFrame();
    auto pieces = LayOutCompletePicture();
    if (whenReady) whenReady();
    Send("tutorial_start", 1);
    while (!Screen()) co_await Engine::NextFrame();

    currentTutorialState = TutorialState::PolygonsFlyAway;
    Gameplay& screen = *Screen();
    auto& tray = screen.PolygonsScrollView();
    tray.SetScrollingAvailable(false);
    tray.SetTouchEnabled(false);
    controller->ChangeGestureTransformStatus(false);
    co_await FlyAway(std::move(pieces));

    currentTutorialState = TutorialState::PolygonsScroll;
    auto moveBoard = WayAboveTray(screen);
    co_await ShowTray(screen, moveBoard);
    lesson.To(Engine::Application::OnScreenSizeChanged, [=] { moveBoard(1); });

    currentTutorialState = TutorialState::PolygonSwipe;
    tray.SetTouchEnabled(true);
    tray.IsBusy = false;
    screen.ChangeHintVisibility(true);
    auto hint = CreateHint(screen);
    auto carried = PutPieceIntoHand(*hint, tray);
    // It is there at first, and again whenever the player has done nothing for a while.
    float patience = IsTapGroup() ? timeToShowTapAnimation : timeToShowSwipeAnimation;
    for (float idleTime = patience; placedPieces == 0; idleTime += Engine::Time::Delta()) {
        if (Level::Current().IsPieceTaken()) idleTime = 0;
        bool isShown = idleTime >= patience;
        isShown ? hint->Play() : hint->Stop();
        if (carried)
            carried->GetTransform().SetLocalScale(isShown ? controller->Puzzle().GetTransform().Scale() : Vector3(0));
        co_await Engine::NextFrame();
    }

    currentTutorialState = TutorialState::Gameplay;
    hint->Stop();
    Tween::Fade(hint->Owner().AddComponent<Engine::CanvasGroup>(), 0, HintFadeOut);
    GameStats().IsPolygonPlaceTutorialCompleted = true;
    tray.SetScrollingAvailable(true);
    controller->ChangeGestureTransformStatus(true);
    if (placedPieces == backButtonShowInfo.placedPolygonsCount)
        screen.ShowBackButton(backButtonShowInfo.delay, ButtonShowDuration);
    while (!Level::Current().IsComplete()) co_await Engine::NextFrame();

    currentTutorialState = TutorialState::SwipeTutorialImageCompleted;
    Send("tutorial_finish", 1);
}

std::shared_ptr<GameplayData> TutorialController::PictureToBegin() const {
    if (const auto* pictures = GalleryManager::Instance()->GetArtworksByType(CollectionType::Tutorial))
        for (const auto& picture : *pictures) {
            if (picture.artwork->Name() != tutorialArtworkName) continue;
            auto record = picture.GetValue<SerializedStateData>();
            // A game that was killed right after the picture has noted its pieces, but not that the tutorial is done.
            if (record && record->PlacedShare() == 1) record = nullptr;
            return std::make_shared<GameplayData>(GameplayData{picture, record});
        }
    return nullptr;
}

std::vector<Ref<ResultPolygon>> TutorialController::LayOutCompletePicture() {
    auto controller = GameController::Instance();
    auto& puzzle = controller->Puzzle();
    puzzle.SetFontAlphaMultiplier(0);
    Engine::Bounds area = GuiScreenManager::Instance()->GetPuzzleBoundsFromLoaderScreen();
    Vector2 size = puzzle.Mesh()->GetBounds().Size();
    float scale = std::max(area.Size().x / size.x, area.Size().y / size.y);
    auto& board = puzzle.GetTransform();
    board.SetLocalScale(scale / board.ParentTransform()->Scale().x);
    board.SetPosition({board.Position().x, area.Center().y, board.Position().z});
    std::vector<Ref<ResultPolygon>> pieces;
    for (const auto& piece : Level::Current().OpenPieces()) {
        pieces.push_back(controller->CreateResultPolygon(*piece));
        pieces.back()->GetTransform().SetLocalScale(scale);
        pieces.back()->GetTransform().SetPosition({puzzle.GetWorldIncenter(piece->PolygonId), 0});
    }
    return pieces;
}

Engine::Routine TutorialController::FlyAway(std::vector<Ref<ResultPolygon>> pieces) {
    Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::Gameplay::WIND);
    Ref<Engine::SceneObject> wind;
    if (auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::PolygonsWind)) {
        auto& puzzle = GameController::Instance()->Puzzle();
        wind = ObjectCreator::CreateObject(prefab, &puzzle.Owner());
        wind->GetTransform().SetLocalPosition({puzzle.Mesh()->GetBounds().min.x, 0, -ZOffsetForWindEffect});
    }
    // They leave a wide window too.
    float further = (GuiScreenManager::Instance()->ScreenCoords().width - NarrowestWindow) / 2;
    Engine::Sequence flight;
    for (const auto& piece : pieces) {
        auto& place = piece->GetTransform();
        Vector3 start = place.Position();
        Vector2 way{Within(flyAwayDistanceRangeByX) + further, Within(flyAwayDistanceRangeByY)};
        float turn = Within(rotationAngleRange), delay = Within(flyAwayDelayRange);
        auto fly = [=, this, &place](float t) {
            Vector2 gone = way * Vector2(flyAwayHorizontalCurve.Evaluate(t), flyAwayVerticalCurve.Evaluate(t));
            place.SetPosition(start + Vector3(gone, 0));
        };
        auto spin = [=, &place](float t) { place.SetLocalEuler({0, 0, turn * t}); };
        flight.Insert(delay, Tween::Progress(fly, flyAwayDuration).SetEase(Engine::Ease::Linear));
        flight.Insert(delay, Tween::Progress(spin, rotationDuration).SetEase(Engine::Ease::Linear));
    }
    flight.SetTarget(this);
    while (flight.IsAlive()) co_await Engine::NextFrame();
    for (const auto& piece : pieces) Engine::Destroy(&piece->Owner());
    if (wind) Engine::Destroy(wind);
}

// How the board grows and moves up until its first missing piece lies above the tray, whose place depends on the
// window.
std::function<void(float)> TutorialController::WayAboveTray(Gameplay& screen) const {
    auto& board = GameController::Instance()->Puzzle().GetTransform();
    auto& tray = screen.PolygonsScrollView();
    Vector2 place = board.ToLocal({screen.ActivePolygonPosition(), 0});
    return [=, this, &board, &tray, start = board.Position(), startScale = board.LocalScale().x](float t) {
        auto easel = board.ParentTransform();
        float above = tray.GetTransform().Position().y + Engine::RectOf(tray).Size().y / 2 + polygonOffsetFromScroll;
        above = std::min(above, easel->Position().y); // in a low window
        Vector3 target(Vector2(0, above) - place * targetScale * easel->Scale().x, start.z);
        board.SetLocalScale(Engine::Lerp(startScale, targetScale.x, t));
        board.SetPosition(start + (target - start) * t);
    };
}

Engine::Routine TutorialController::ShowTray(Gameplay& screen, std::function<void(float)> moveBoard) {
    screen.FadeInBottomMask(1, scrollShowingDuration, maskShowCurve);
    auto growing = Tween::Progress(moveBoard, scrollShowingDuration).SetTarget(this);
    while (growing.IsAlive()) co_await Engine::NextFrame();

    screen.PolygonsScrollView().StartScrollShow(scrollShowingDuration);
    auto showNumbers = [](float t) { GameController::Instance()->Puzzle().SetFontAlphaMultiplier(t); };
    auto appearing = Tween::Progress(showNumbers, scrollShowingDuration).SetEase(scrollShowingCurve).SetTarget(this);
    while (appearing.IsAlive()) co_await Engine::NextFrame();
}

template <class Figure> static Ref<Figure> Create(Ref<Engine::SceneObject> prefab, Vector2 place, Gameplay& screen) {
    auto figure = ObjectCreator::CreateObject<Figure>(prefab, &screen.Owner());
    figure->GetTransform().SetPosition({place, figure->GetTransform().Position().z});
    return figure;
}

// A player who taps can also drag, so he is shown that when there is no animation of tapping.
bool TutorialController::IsTapGroup() const { return tapAnimationPrefab && CommonStats().GroupNumber() == 1; }

Ref<TutorialAnimation> TutorialController::CreateHint(Gameplay& screen) const {
    return IsTapGroup()
        ? Create<TutorialAnimation>(tapAnimationPrefab, screen.ActivePolygonPosition(), screen)
        : Create<TutorialAnimation>(swipeAnimationPrefab, screen.PolygonsScrollView().CurrentItemPosition(), screen);
}

// The hand that shows how to drag holds a piece of its own.
Ref<ResultPolygon> TutorialController::PutPieceIntoHand(TutorialAnimation& hint, const PolygonsScrollView& tray) {
    hint.Play(); // its hand is there from now on
    auto place = hint.Owner().Find("Hand/HandFigure/Piece");
    if (!place || !tray.SelectedPolygon()) return {};
    auto piece = GameController::Instance()->CreateResultPolygon(*tray.SelectedPolygon()->PolygonData());
    piece->GetComponent<Engine::MeshRenderer>()->SetSortingOrder(CarriedOrder);
    piece->Owner().SetParent(place);
    piece->GetTransform().SetLocalPosition({0, 0, 0});
    return piece;
}

// How the board has to move so that all open places can be seen, or as many as fit.
static Vector2 WayIntoView(const Gameplay& screen) {
    Vector2 low(1e9f), high(-1e9f);
    for (const auto& piece : Level::Current().OpenPieces(Level::Current().PlayedLayer())) {
        Vector2 place = GameController::Instance()->Puzzle().GetWorldIncenter(piece->PolygonId);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    auto corners = screen.PolygonVisibleArea().WorldCorners();
    Vector2 one = Vector2(corners[0]) - low, other = Vector2(corners[2]) - high;
    return glm::clamp(Vector2(0), glm::min(one, other), glm::max(one, other));
}

// The fingers show the place, the words lie over the tray, which has to wait. The window may change meanwhile.
static void PlaceZoomHint(const Gameplay& screen, Engine::SkeletonAnimation& hint) {
    Vector2 place = screen.ActivePolygonPosition();
    hint.GetTransform().SetPosition({place, hint.GetTransform().Position().z});
    hint.Owner().Find("Words")->GetTransform().SetPosition(screen.PolygonsScrollView().GetTransform().Position());
}

Engine::Routine TutorialController::TeachToZoom() {
    while (!Screen()) co_await Engine::NextFrame();
    Gameplay& screen = *Screen();
    // Large numbers ask for no closer look, and whoever takes one by himself needs no lesson.
    auto pieces = Level::Current().OpenPieces(Level::Current().PlayedLayer());
    auto small = std::count_if(pieces.begin(), pieces.end(),
        [](const auto& piece) { return piece->FontScale * NumbersFontManager::FontSize < LargeNumber; });
    if (small * 4 > std::ssize(pieces))
        co_await ShowHowToZoom(screen);
    else
        while (GameController::Instance()->GestureTarget().Scale() <= 1) co_await Engine::NextFrame();
    GameStats().IsZoomTutorialCompleted = true;
    screen.UpdateUnzoomButton(true);
    co_await TeachToBeHelped();
}

Engine::Routine TutorialController::ShowHowToZoom(Gameplay& screen) {
    currentTutorialState = TutorialState::ZoomAnimation;
    auto& board = GameController::Instance()->GestureTarget();
    // The piece that will be zoomed in on comes towards the middle, as far as the whole picture stays in view.
    auto& transform = board.GetTransform();
    Vector2 way = screen.ActivePolygonPosition() + Vector2(0, startPuzzleCenterOffset);
    transform.SetPosition(transform.Position() - Vector3(way, 0));
    transform.SetLocalPosition({board.GetClampedPosition(), transform.LocalPosition().z});
    board.IsAllowedChangePosition = false;
    screen.PolygonsScrollView().SetTouchEnabled(false);
    screen.FragmentsView().SetInputEnabled(false);
    Send("tutorial_start", 2);

    Ref<Engine::SkeletonAnimation> hint;
    // For whoever only looks on, the board zooms by itself.
    for (float time = 0; board.Scale() <= 1 && time < ZoomPatience; time += Engine::Time::Delta()) {
        board.Pivot = screen.ActivePolygonPosition(); // for every pinch, since the first ones may zoom nothing
        if (!hint && time >= delayBeforeZoomAnimationShow) hint = ShowZoomHint(screen);
        if (hint) PlaceZoomHint(screen, *hint);
        co_await Engine::NextFrame();
    }
    FadeAfterLoop(hint);
    if (hint) Tween::Fade(hint->Owner().Find("Words")->GetComponent<Engine::CanvasGroup>(), 0, HintFadeOut);
    // Fingers that stop too early are helped along, also while the next one takes a piece.
    screen.PolygonsScrollView().SetTouchEnabled(true);
    while (board.IsTouched() || board.IsMovingByItself() || board.Scale() < ZoomGoal * 0.99f) {
        if (!board.IsTouched() && !board.IsMovingByItself())
            board.ZoomToPosition(ZoomGoal, screen.ActivePolygonPosition());
        co_await Engine::NextFrame();
    }

    board.IsAllowedChangePosition = true;
    screen.FragmentsView().SetInputEnabled(true);
    board.Pivot.reset();
    board.MoveBy(WayIntoView(screen));
    Send("tutorial_finish", 2);
}

Ref<Engine::SkeletonAnimation> TutorialController::ShowZoomHint(Gameplay& screen) const {
    auto hint = Create<Engine::SkeletonAnimation>(zoomAnimationPrefab, {}, screen);
    auto group = hint->GetComponent<Engine::CanvasGroup>();
    group->SetAlpha(0);
    Tween::Fade(group, 1, ZoomHintFade);
    return hint;
}

Engine::Routine TutorialController::TeachToBeHelped() {
    currentTutorialState = TutorialState::BeforeBoosterShow;
    while (!Screen()) co_await Engine::NextFrame();
    Gameplay& screen = *Screen();
    Engine::Listening lesson;
    int placedPieces = 0;
    bool isHelped = false;
    lesson.To(Level::OnPolygonPlaced, [&](const PolygonData&) { placedPieces++; });
    lesson.To(BoosterController::OnHintSpent, [&] { isHelped = true; }); // also by the card that offers him
    bool isWelcome = false;
    lesson.To(Level::OnLayerChosen, [&](int, LayerChoice how) {
        // When one layer follows another, no hand is about to take a piece.
        const auto& info = helpButtonShowInfo;
        isWelcome |= how == LayerChoice::Next && placedPieces >= info.placedPolygonsCount &&
            CommonStats().MinutesInGame() >= info.minutesInGame &&
            std::ssize(Level::Current().OpenPieces()) >= info.openPolygonsCount;
    });
    // Nobody needs help with a complete picture.
    while (!(isHelped || isWelcome) || Level::Current().IsComplete()) co_await Engine::NextFrame();

    currentTutorialState = TutorialState::ShowBooster;
    Send("tutorial_start", 3);
    BoosterController::Instance()->Owner().SetActive(true);
    screen.ShowHelpButton(helpButtonShowInfo.delay, ButtonShowDuration);
    if (!isHelped) ExplainHelpButton(*screen.HelpButton());
    while (!isHelped) co_await Engine::NextFrame();

    currentTutorialState = TutorialState::OnBoosterClicked;
    BoostersTracker::TrackClick("tutorial");
    GuiPopupManager::Instance()->Hide();
    GameStats().IsBoosterTutorialCompleted = true;

    currentTutorialState = TutorialState::Finish;
    Send("tutorial_finish", 3);
    Engine::Destroy(&Owner());
}

// The button lies above the popup that explains it, and a hand taps it, as long as that is open. Once is enough; in the
// next pictures there is only the hand.
void TutorialController::ExplainHelpButton(HelpButton& button) const {
    BoostersTracker::TrackOffer("tutorial");
    button.StartTutorialAnimation();
    auto hand = ObjectCreator::CreateObject<Engine::SkeletonAnimation>(
        boosterAnimationPrefab, &button.TutorialAnimationRoot()->Owner());
    if (GameStats().IsBoosterExplained) return FadeAway(hand, PointingSeconds);
    GameStats().IsBoosterExplained = true;
    auto canvas = button.Owner().AddComponent<Engine::Canvas>();
    canvas->SetOwnOrder(true);
    canvas->SetSortingOrder(HelpButtonOrder);
    auto raycaster = button.Owner().AddComponent<Engine::Raycaster>();
    if (auto popup = GuiPopupManager::Instance()->ShowNow(GuiPopupType::BoosterTutorial).As<PopupWithActionOnClose>())
        popup->SetCloseCallback([canvas, raycaster, hand] {
            FadeAfterLoop(hand);
            if (raycaster) Engine::Destroy(raycaster);
            if (canvas) Engine::Destroy(canvas);
        });
}

void TutorialController::ShowDebugControls() {
    if (currentTutorialState == TutorialState::ZoomAnimation && Screen() &&
        Engine::DebugGui::Button({500, 0, 150, 100}, "Complete Zoom"))
        GameController::Instance()->GestureTarget().ZoomToPosition(ZoomGoal, {0, 0});
    if (Engine::DebugGui::Button({650, 0, 150, 100}, "Reset Zoom T")) GameStats().IsZoomTutorialCompleted = false;
}

}

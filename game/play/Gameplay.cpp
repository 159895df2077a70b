#include "game/play/Gameplay.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/debug/CustomGUI.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/GameController.h"
#include "game/play/booster/BoosterController.h"
#include "game/player/statistics/StatsManager.h"
#include "services/analytics/CommonEvents.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::Ref;
using Engine::Tween;
using Modules::General::Scheduler;

DESCRIBED(Gameplay)

static constexpr float MaskDelay = 1.5f; // seconds

void Gameplay::OnAwake() {
    bool isScrollStraight = PolygonsScrollView::IsStraight();
    isHintArrowAlwaysAvailable = !CommonStats().GetInGameAbTestData()->isHintOnDragOnly;
    bottomMask = isScrollStraight ? bottomMaskStraight : bottomMaskCircle;
    (isScrollStraight ? bottomMaskCircle : bottomMaskStraight)->Owner().SetActive(false);
}

void Gameplay::OnEnable() {
    Listen(backButton->OnClick, &Gameplay::PressBack);
    Listen(helpButton->OnClick, &Gameplay::PressHelp);
    Listen(unZoomButton->OnClick, &Gameplay::PressUnzoom);
    Listen(GameController::OnPuzzleScaleChanged, &Gameplay::UpdateUnzoomButton);
    Listen(Level::OnPolygonTaken, &Gameplay::HearHand);
    Listen(Level::OnPolygonDroped, &Gameplay::HearHand);
    Listen(Level::OnPolygonPlaced, &Gameplay::HearPlaced);
    Listen(ApplicationEvents::OnEscapeButtonClicked, &Gameplay::PressBackKey);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &Gameplay::ShowDebugControls);
}

void Gameplay::Show(Callback callback) {
    auto controller = GameController::Instance();
    const auto& show = *elementsShowSettings;
    bool canPlace = GameStats().IsPolygonPlaceTutorialCompleted,
         isHelpKnown = !GameStats().IsTutorialActive() || GameStats().IsBoosterExplained;
    GuiScreen::Show(std::move(callback));
    bottomMask->SetAlpha(0);
    HideBackButton(0, show.buttonsStartScale);
    HideHelpButton(0, show.buttonsStartScale);
    HideButton(unZoomButton, 0, 1);
    if (canPlace)
        Scheduler::Instance()->CallMethodWithDelay(
            this, [this] { FadeInBottomMask(1, bottomMaskShowDuration, bottomMaskShowCurve); }, MaskDelay);

    controller->InitializeGestureTarget(*notScaledPuzzleMovementBounds);
    CreateInput();
    BoosterController::Instance()->Owner().SetActive(isHelpKnown);

    if (canPlace) {
        const auto& layers = controller->Puzzle().LayersIdx();
        gameplayFragmentsView->Initialize(
            {layers.begin(), layers.end()}, resultSequenceSettings->DelayBeforeFragmentCompleted());
        ShowBackButton(show.buttonsShowDelay, show.buttonsShowDuration);
        gameplayFragmentsView->ShowScroll(
            show.fragmentScrollShowDelay, show.fragmentScrollShowDuration, show.fragmentScrollShowCurve);
        Scheduler::Instance()->CallMethodWithDelay(
            this, [] { OnButtonsShowStart(); }, buttonsShowDelay);
    }
    if (isHelpKnown) ShowHelpButton(show.buttonsShowDelay, show.buttonsShowDuration, [this] { helpButton->GoOn(); });
    GuiScreenManager::SetBannerLocked(GuiScreenType::VellorGameplay, false);
    if (Level::Current().BoosterTime() > 0) boosterGlow->Begin();
    Engine::Input::SetMultiTouch(true);
    OnInitialized(ActivePolygonPosition()); // a complete picture hides the screen again at once
}

void Gameplay::CreateInput() {
    auto controller = GameController::Instance();
    bool isTap = CommonStats().GroupNumber() == 1;
    auto prefab =
        ContentStorage::Instance()->PrefabByType(isTap ? GameplayInputType::TapColor : GameplayInputType::DragAndDrop);
    gameplayInputBase = ObjectCreator::CreateInPlace<GameplayInputBase>(prefab, &inputTransform->Owner());
    if (isTap) controller->GestureTarget().RemoveTap();
    auto& tray = PolygonsScrollView();
    tray.Initialize(elementsShowSettings);
    gameplayInputBase->Initialize(controller->Puzzle());
    tray.FinishInitialize();
}

void Gameplay::Hide(Callback callback, Pace pace) {
    Engine::Input::SetMultiTouch(false);
    float duration = resultSequenceSettings->GameplayFadeDuration();
    gameplayInputBase->Deinitialize();
    gameplayInputBase->SetEnabled(false);
    PolygonsScrollView().Owner().SetActive(false);
    HideBackButton(duration, 0);
    HideHelpButton(duration, 0);
    HideButton(unZoomButton, duration, 1);
    gameplayFragmentsView->HideScroll(duration);
    FadeInBottomMask(0, duration);
    boosterGlow->End();
    bool isLeft = !Level::Current().IsComplete();
    auto finish = [=, this] {
        OnScreenHide();
        float seconds =
            static_cast<float>((Engine::DateTime::Now() - GameController::Instance()->StartLevelTime()).TotalSeconds());
        GuiScreen::Hide(callback, pace);
        namespace CommonEvents = Modules::Analytics::CommonEvents;
        if (isLeft)
            CommonEvents::SendLevelFinish(
                GameStats().MatchesCount(), static_cast<int>(seconds), CommonEvents::LevelResult::Exit);
    };
    // Around a finished picture the player sees everything fade; whoever leaves sees the next screen already.
    if (isLeft) return finish();
    Scheduler::Instance()->CallMethodWithDelay(this, finish, duration + 0.05f);
}

void Gameplay::Close() {
    if (!GameController::Instance()->BeginLeaving()) return;
    GuiScreenManager::SetBannerLocked(GuiScreenType::VellorGameplay, true);
    CustomAdvertisingManager::ShowInterstitial(Modules::General::Abstraction::AdPlacementType::BeforeResult, [](bool) {
        OnBackButtonClick();
        GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Gallery);
    });
}

void Gameplay::PressBack() {
    Close();
    if (!GameStats().IsTutorialActive() || GameStats().IsZoomTutorialCompleted ||
        !GameStats().WasFirstArtworkAfterTutorialShown)
        return;
    AnalyticsStats().SendGameEvent("tutorial_skip",
        {{"minutes_in_game", CommonStats().MinutesInGame()},
            {"tutorial_picture", AnalyticsStatistics::currentPicture.name}, {"skip_type", "skip"}, {"tutorial_id", 2}});
}

void Gameplay::PressBackKey() {
    if (GameStats().IsPolygonPlaceTutorialCompleted) Close();
}

void Gameplay::HearPlaced(const PolygonData& piece) {
    HearHand(piece);
    // Until the complete picture is celebrated, no click disturbs it.
    if (Level::Current().IsComplete()) Owner().AddComponent<Engine::CanvasGroup>()->SetBlocksTouches(false);
}

void Gameplay::PressHelp() { BoosterController::Instance()->TrySpendBooster("help_button"); }

// Buttons are faded as a whole by a group of their own.
static Ref<Engine::CanvasGroup> GroupOf(Ref<Engine::Button> button) {
    return button->Owner().NeedComponent<Engine::CanvasGroup>();
}

// Buttons go the way they have come: out of sight before they are small.
static Tween FadeButton(Ref<Engine::Button> button, float alpha, float scale, float duration,
    const GameplayElementsShowSettings& settings) {
    auto group = GroupOf(button);
    auto& transform = button->GetTransform();
    Tween::KillTarget(group.Get());
    float startAlpha = group->Alpha(), startScale = transform.LocalScale().x;
    auto ease = [isGoing = alpha == 0](const Engine::Curve& curve, float t) {
        return isGoing ? 1 - curve.Evaluate(1 - t) : curve.Evaluate(t);
    };
    return Tween::Progress(
        [=, &transform, fade = settings.buttonsShowCurve, swing = settings.buttonsScaleCurve](float t) {
            group->SetAlpha(Engine::Lerp(startAlpha, alpha, ease(fade, t)));
            transform.SetLocalScale(std::max(Engine::LerpUnclamped(startScale, scale, ease(swing, t)), 0.0f));
        },
        duration)
        .SetEase(Engine::Ease::Linear)
        .SetTarget(group);
}

void Gameplay::ShowButton(Ref<Engine::Button> button, float delay, float duration, Engine::Action callback) {
    button->Owner().SetActive(true);
    button->SetInteractable(true);
    FadeButton(button, 1, 1, duration, *elementsShowSettings).SetDelay(delay).OnComplete(std::move(callback));
}

void Gameplay::HideButton(Ref<Engine::Button> button, float duration, float targetScale) {
    button->SetInteractable(false);
    if (duration > 0) return void(FadeButton(button, 0, targetScale, duration, *elementsShowSettings));
    Tween::KillTarget(GroupOf(button).Get());
    GroupOf(button)->SetAlpha(0);
    button->GetTransform().SetLocalScale(targetScale);
    button->Owner().SetActive(false);
}

void Gameplay::UpdateUnzoomButton(bool isScaled) {
    if (!GameStats().IsZoomTutorialCompleted || isScaled == isZoomButtonShown) return;
    isZoomButtonShown = isScaled;
    if (isScaled)
        ShowButton(unZoomButton, 0, elementsShowSettings->zoomButtonFadeDuration);
    else
        HideButton(unZoomButton, elementsShowSettings->zoomButtonFadeDuration, 1);
}

void Gameplay::FadeInBottomMask(float alpha, float duration, const Engine::Curve& curve) {
    Tween::KillTarget(bottomMask.Get());
    Tween::Fade(bottomMask, alpha, duration).SetEase(curve);
}

Engine::Vector2 Gameplay::ActivePolygonPosition() const {
    auto piece = gameplayInputBase ? gameplayInputBase->ActivePolygon() : Ref<Polygon>();
    return piece ? GameController::Instance()->Puzzle().GetWorldIncenter(piece->PolygonId()) : Engine::Vector2(0);
}

void Gameplay::SetSideScreenHintVisible(bool isVisible) {
    if (sideScreenHint) sideScreenHint->Owner().SetActive(isVisible);
}

void Gameplay::Update() {
    if (!gameplayInputBase) return;
    bool isWanted = isHintArrowAlwaysAvailable || gameplayInputBase->IsPlaceLit();
    if (isWanted && !gameplayInputBase->ActivePolygon()) return;
    Engine::Vector2 target = ActivePolygonPosition();
    bool isShown = isWanted && !polygonVisibleArea->Contains(target);
    if (isShown && !sideScreenHint) {
        auto prefab = ContentStorage::Instance()->PrefabByType(CommonPrefabType::SideScreenHint);
        if (!prefab) return;
        sideScreenHint = ObjectCreator::CreateObject<SideHintArray>(prefab, &Owner());
        sideScreenHint->OnMoveToActiveZone += Bind(this, &Gameplay::PressSideHint);
    }
    SetSideScreenHintVisible(isShown);
    if (!isShown) return;
    auto corners = sideHintArea->WorldCorners();
    sideScreenHint->PointTo(target, GuiScreenManager::Instance()->ScreenCoords().Center(),
        {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y});
}

void Gameplay::ShowDebugControls() {
    if (Engine::DebugGui::Button({0, 0, 300, 300}, "Result")) GameController::Instance()->ShowDebugResult();
}

}

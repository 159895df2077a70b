#include "game/play/layers/GameplayFragmentsView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/TapticManager.h"
#include "game/play/level/LevelEvents.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

DESCRIBED(FragmentsScrollSettings)
DESCRIBED(GameplayFragmentsView)

static constexpr float ScrollDuration = 0.2f;
static constexpr float LeftButton = 165, RightButton = 195; // and the gaps beside them

static void Track(const char* eventName, int layer) { AnalyticsStats().TrackFragment(eventName, layer); }
static void Play(TapticEventType type) { TapticManager::Instance()->PlayTaptic(type); }

void GameplayFragmentsView::OnEnable() {
    Listen(Level::OnLayerChosen, &GameplayFragmentsView::HearLayer);
    Listen(Level::OnLayerCompleted, &GameplayFragmentsView::HearLayerCompleted);
    Listen(Level::OnPolygonTaken, &GameplayFragmentsView::HearTaken);
    Listen(GameControllerEvents::OnResultShown, &GameplayFragmentsView::HearResult);
    Listen(GameControllerEvents::OnPuzzleTouchBeganEvent, &GameplayFragmentsView::HearBoardTouch);
    Listen(scroller->scrollerScrolled, &GameplayFragmentsView::HearScrolled);
}

void GameplayFragmentsView::Initialize(const std::vector<int>& layersIdx, float delay) {
    delayBeforeFragmentCompleted = delay;
    if (CommonStats().GroupNumber() == 1) return Owner().SetActive(false);
    fragmentsInfos.clear();
    for (int layer : layersIdx)
        fragmentsInfos.push_back(
            std::make_shared<FragmentInfo>(FragmentInfo{layer, !Level::Current().HasOpenPieces(layer)}));
    visibleDistance = fragmentsScrollSettings->minViewRange;
    reportedLayer = Level::Current().PlayedLayer();
    float room = (scroller->ScrollRectSize() - ElementSize) / 2; // the first and the last cell can reach the middle
    scroller->SetPadding({room, room});
    scroller->SetDelegate(this);
    scroller->ReloadData();
    scroller->ScrollRect()->SetAxes(false, false); // a hand moves the mark, not the row
    group->SetAlpha(0);
    ComeToRest();
}

void GameplayFragmentsView::ShowScroll(float delay, float duration, const Engine::Curve& curve) {
    Engine::Tween::Fade(group, 1, duration).SetDelay(delay).SetEase(curve);
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { isInitialized = true; }, delay);
}

void GameplayFragmentsView::HideScroll(float duration) {
    SetInputEnabled(false);
    Engine::Tween::Fade(group, 0, duration);
}

Engine::Ref<TorvikScrollerCellView> GameplayFragmentsView::GetCellView(TorvikScroller&, int dataIndex, int) {
    auto cell = scroller->GetCellView(cellViewPrefab);
    cell.As<FragmentItem>()->Initialize(fragmentsInfos[dataIndex], [this](int layer) { PressCell(layer); });
    return cell;
}

std::vector<FragmentItem*> GameplayFragmentsView::Cells() const {
    std::vector<FragmentItem*> cells;
    for (int i = 0; i < static_cast<int>(fragmentsInfos.size()); i++)
        if (auto cell = scroller->GetCellViewAtDataIndex(i)) cells.push_back(cell.As<FragmentItem>().Get());
    return cells;
}

float GameplayFragmentsView::DistanceOf(const FragmentItem& cell) const {
    return GetTransform().ToLocal(cell.GetTransform().ToWorld({Engine::RectOf(cell).GetRect().Center(), 0})).x;
}

FragmentItem* GameplayFragmentsView::CellAt(float distance) const {
    auto cells = Cells();
    auto nearest = std::min_element(cells.begin(), cells.end(),
        [&](auto* a, auto* b) { return std::abs(DistanceOf(*a) - distance) < std::abs(DistanceOf(*b) - distance); });
    return nearest == cells.end() ? nullptr : *nearest;
}

// All cells are seen, and stand still. The less room the buttons beside them leave, the closer together and the smaller
// they are. The scroller brings the chosen one to the middle of the strip, and the strip makes up for it.
void GameplayFragmentsView::LateUpdate() {
    float width = Engine::Application::ScreenSize().x, row = ElementSize * static_cast<float>(fragmentsInfos.size()),
          closeness = std::min((width - LeftButton - RightButton) / row, 1.0f),
          middle = std::min((width - closeness * row) / 2 - RightButton, 0.0f),
          scrolled = scroller->ScrollRect()->Content()->AnchoredPosition().x + (row - ElementSize) / 2;
    auto& strip = Engine::RectOf(*this);
    strip.SetLocalScale({closeness, 1, 1});
    strip.SetAnchoredPosition({middle - closeness * scrolled, strip.AnchoredPosition().y});
    const auto& settings = *fragmentsScrollSettings;
    float gradient = visibleDistance > settings.minViewRange ? settings.gradientValue : 20;
    for (FragmentItem* cell : Cells()) {
        float distance = std::abs(DistanceOf(*cell)),
              alpha = Engine::Clamp01(1 - (distance - visibleDistance) / gradient),
              nearness = Engine::Clamp01(1 - distance / distanceFromCenterToScale),
              size = Engine::Lerp(0.12f, 1, closeness); // the gaps give way first
        size *= Engine::Lerp(1, elementMaxScale, elementsScaleCurve.Evaluate(nearness));
        cell->SetLook(alpha, {size / closeness, size, 1}, nearness);
        cell->SetTappable(alpha > 0.3f);
    }
    bool isSwiped = scroller->ScrollRect()->IsDragging();
    if (std::exchange(wasSwiped, isSwiped) != isSwiped) HearSwipe(isSwiped);
    const auto& level = Level::Current();
    scrollRaycaster->SetEnabled(isInitialized && isInputEnabled && !level.IsPieceTaken());
    if (wantedLayer != Level::None && !level.IsPieceTaken() && !level.IsBoosterPlacing())
        Choose(std::exchange(wantedLayer, Level::None), LayerChoice::Tap);
    if (isInitialized) ComeToRest();
}

// The booster places its pieces first, in the layer where it has begun.
void GameplayFragmentsView::Choose(int layer, LayerChoice how) {
    if (Level::Current().IsBoosterPlacing())
        wantedLayer = layer;
    else
        Level::Current().ChooseLayer(layer, how);
}

// However the strip was moved and whatever stopped it, it ends on the layer that is played or will be at once.
void GameplayFragmentsView::ComeToRest() {
    if (scroller->IsTweening()) return;
    int layer = wantedLayer == Level::None ? Level::Current().PlayedLayer() : wantedLayer;
    auto nearest = CellAt(0);
    if (nearest && nearest->LayerIdx() == layer && std::abs(DistanceOf(*nearest)) < 1) {
        currentLayer = layer;
        if (!wasSwiped && std::exchange(reportedLayer, layer) != layer) Track("fragment_choose", layer);
        return;
    }
    auto info = std::find_if(fragmentsInfos.begin(), fragmentsInfos.end(),
        [&](const auto& candidate) { return candidate->layerIndex == layer; });
    if (info == fragmentsInfos.end()) return;
    scroller->JumpToDataIndex(static_cast<int>(info - fragmentsInfos.begin()), 0.5f, 0.5f, true,
        isInitialized ? TweenType::easeInSine : TweenType::immediate, ScrollDuration);
}

void GameplayFragmentsView::TrackCenter() {
    if (!isInitialized) return;
    auto nearest = CellAt(0);
    if (!nearest || nearest->LayerIdx() == currentLayer) return;
    if (Engine::Time::Realtime() - lastTapTime > minScrollSwitchSoundDelay) {
        if (!std::exchange(isVibrationDisabled, false)) Play(TapticEventType::ScrollFragment);
        lastTapTime = Engine::Time::Realtime();
    }
    currentLayer = nearest->LayerIdx();
    Track("fragment_scroll", currentLayer);
}

// The mark follows the finger.
void GameplayFragmentsView::OnDrag(Engine::PointerEvent& event) {
    if (event.canClick || !wasSwiped || Level::Current().IsPieceTaken()) return;
    if (auto cell = CellAt(GetTransform().ToLocal({event.WorldPosition(), 0}).x))
        Choose(cell->LayerIdx(), LayerChoice::Swipe);
}

// Each notch goes on to the next layer that isn't finished.
void GameplayFragmentsView::OnWheel(Engine::PointerEvent& event) {
    turned += event.IsWheelSideways() ? event.wheel.x : -event.wheel.y;
    const auto& level = Level::Current();
    for (int step = turned < 0 ? -1 : 1; std::abs(turned) >= 1; turned -= static_cast<float>(step)) {
        int layer = level.PlayedLayer() + step, last = fragmentsInfos.back()->layerIndex;
        while (layer >= 0 && layer <= last && !level.HasOpenPieces(layer)) layer += step;
        if (layer >= 0 && layer <= last && !level.IsPieceTaken()) Choose(layer, LayerChoice::Swipe);
    }
}

void GameplayFragmentsView::Open(bool isOpen) {
    const auto& settings = *fragmentsScrollSettings;
    dynamics.Kill();
    isShown = isOpen;
    dynamics = Engine::Tween::To<float>([this] { return visibleDistance; },
        [this](float value) { visibleDistance = value; }, isOpen ? settings.maxViewRange : settings.minViewRange,
        isOpen ? settings.showDuration : settings.hideDuration)
                   .SetEase(isOpen ? settings.showCurve : settings.hideCurve)
                   .SetTarget(this);
}

void GameplayFragmentsView::StartHideTimer(float duration) {
    hideTimer.Kill();
    hideTimer = Engine::Sequence().AppendInterval(duration).AppendCallback([this] { Open(false); }).SetTarget(this);
}

void GameplayFragmentsView::HearSwipe(bool hasBegun) {
    OnFragmentsScrollingChanged(hasBegun);
    if (!hasBegun) return StartHideTimer(fragmentsScrollSettings->shownStateDuration);
    Open(true);
    hideTimer.Kill();
}

void GameplayFragmentsView::HearLayer(int layer, LayerChoice how) {
    if (how == LayerChoice::Piece || how == LayerChoice::Next) reportedLayer = layer; // the strip didn't choose it
    if (!isInitialized || layer == Level::None || how != LayerChoice::Next) return;
    Open(true);
    StartHideTimer(fragmentsScrollSettings->shownStateDuration);
}

void GameplayFragmentsView::PressCell(int layer) {
    if (layer == currentLayer) {
        if (isShown) return;
        Play(TapticEventType::FragmentScrollOpen);
        Open(true);
    } else if (!Level::Current().HasOpenPieces(layer)) {
        return;
    }
    Choose(layer, LayerChoice::Tap);
    StartHideTimer(fragmentsScrollSettings->tapShownStateDuration);
}

void GameplayFragmentsView::HearTaken(const PolygonData&) {
    if (!Level::Current().IsPieceTaken()) return; // it was the booster
    wantedLayer = Level::None;                    // the player goes on here
    HearBoardTouch();
}

void GameplayFragmentsView::HearBoardTouch() {
    if (isShown) StartHideTimer(fragmentsScrollSettings->gameplayTapShownStateDuration);
}

void GameplayFragmentsView::HearLayerCompleted(int layer) {
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this, [=, this] { CompleteLayer(layer); }, delayBeforeFragmentCompleted);
}

void GameplayFragmentsView::CompleteLayer(int layer) {
    for (const auto& info : fragmentsInfos)
        if (info->layerIndex == layer) info->isComplete = true;
    for (FragmentItem* cell : Cells())
        if (cell->LayerIdx() == layer) cell->SetAnimation();
}

}

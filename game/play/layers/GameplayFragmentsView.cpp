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
static constexpr float BesideStrip = 210; // a button

static void Track(const char* eventName, int layer) { AnalyticsStats().TrackFragment(eventName, layer); }
static void Play(TapticEventType type) { TapticManager::Instance()->PlayTaptic(type); }

void GameplayFragmentsView::OnEnable() {
    Listen(Level::OnLayerChosen, &GameplayFragmentsView::HearLayer);
    Listen(Level::OnLayerCompleted, &GameplayFragmentsView::HearLayerCompleted);
    Listen(Level::OnPolygonTaken, &GameplayFragmentsView::HearTaken);
    Listen(GameControllerEvents::OnResultShown, &GameplayFragmentsView::HearResult);
    Listen(GameControllerEvents::OnPuzzleTouchBeganEvent, &GameplayFragmentsView::HearBoardTouch);
    Listen(scroller->scrollerScrollingChanged, &GameplayFragmentsView::HearScrolling);
    Listen(scroller->scrollerScrolled, &GameplayFragmentsView::HearScrolled);
}

void GameplayFragmentsView::Initialize(const std::vector<int>& layersIdx, float delay) {
    delayBeforeFragmentCompleted = delay;
    if (CommonStats().GroupNumber() == 1) return Owner().SetActive(false);
    for (int layer : layersIdx)
        fragmentsInfos.push_back(
            std::make_shared<FragmentInfo>(FragmentInfo{layer, !Level::Current().HasOpenPieces(layer)}));
    visibleDistance = fragmentsScrollSettings->minViewRange;
    reportedLayer = Level::Current().PlayedLayer();
    float room = (scroller->ScrollRectSize() - ElementSize) / 2; // the first and the last cell can reach the middle
    scroller->SetPadding({room, room});
    scroller->SetDelegate(this);
    scroller->ReloadData();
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
    if (scroller->IsScrolling()) Play(TapticEventType::ScrollFragment);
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

FragmentItem* GameplayFragmentsView::NearestCell() const {
    auto cells = Cells();
    auto nearest = std::min_element(cells.begin(), cells.end(),
        [&](auto* a, auto* b) { return std::abs(DistanceOf(*a)) < std::abs(DistanceOf(*b)); });
    return nearest == cells.end() ? nullptr : *nearest;
}

// All cells are seen. The less room the buttons beside them leave, the closer together and the smaller they are, down
// to half, where a mouse still hits them. They stand still, and only the mark wanders.
void GameplayFragmentsView::LateUpdate() {
    const auto& settings = *fragmentsScrollSettings;
    float room = Engine::Application::ScreenSize().x / 2 - BesideStrip,
          row = ElementSize * static_cast<float>(fragmentsInfos.size()),
          closeness = std::clamp(2 * room / row, 0.5f, 1.0f),
          middle = std::min(room - closeness * row / 2, 0.0f) / 2; // the button at the left is smaller
    GetTransform().SetLocalScale({closeness, 1, 1});
    // Moved by a hand, the row comes home later.
    const auto& scroll = *scroller->ScrollRect();
    float scrolled = scroll.Content()->AnchoredPosition().x + (row - ElementSize) / 2,
          home = middle - closeness * scrolled, step = 800 * Engine::Time::Delta();
    Engine::Vector2 place = Engine::RectOf(*this).AnchoredPosition();
    farFromHome = scroll.IsDragging() ? place.x - home : farFromHome - std::clamp(farFromHome, -step, step);
    place.x = home + farFromHome;
    Engine::RectOf(*this).SetAnchoredPosition(place);
    float gradient = visibleDistance > settings.minViewRange ? settings.gradientValue : 20;
    for (FragmentItem* cell : Cells()) {
        float distance = std::abs(DistanceOf(*cell)),
              beyondRoom = std::abs(DistanceOf(*cell) * closeness + place.x - middle) - room;
        float alpha = Engine::Clamp01(1 - std::max(beyondRoom / 20, (distance - visibleDistance) / gradient));
        float nearness = Engine::Clamp01(1 - distance / distanceFromCenterToScale);
        float size = Engine::Lerp(0.12f, 1, closeness); // the gaps give way first
        size *= Engine::Lerp(1, elementMaxScale, elementsScaleCurve.Evaluate(nearness));
        cell->SetLook(alpha, {size / closeness, size, 1}, nearness);
        cell->SetTappable(alpha > 0.3f);
    }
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
    isScrollingByItself = false;
    if (scroller->IsScrolling() || scroller->ScrollRect()->IsDragging()) return;
    int layer = wantedLayer == Level::None ? Level::Current().PlayedLayer() : wantedLayer;
    auto nearest = NearestCell();
    if (nearest && nearest->LayerIdx() == layer && std::abs(DistanceOf(*nearest)) < 1) {
        currentLayer = layer;
        if (std::exchange(reportedLayer, layer) != layer) Track("fragment_choose", layer);
        return;
    }
    auto info = std::find_if(fragmentsInfos.begin(), fragmentsInfos.end(),
        [&](const auto& candidate) { return candidate->layerIndex == layer; });
    if (info == fragmentsInfos.end()) return;
    isScrollingByItself = true;
    scroller->JumpToDataIndex(static_cast<int>(info - fragmentsInfos.begin()), 0.5f, 0.5f, true,
        isInitialized ? TweenType::easeInSine : TweenType::immediate, ScrollDuration);
}

void GameplayFragmentsView::TrackCenter() {
    if (!isInitialized) return;
    auto nearest = NearestCell();
    if (!nearest || nearest->LayerIdx() == currentLayer) return;
    if (Engine::Time::Realtime() - lastTapTime > minScrollSwitchSoundDelay) {
        if (!std::exchange(isVibrationDisabled, false)) Play(TapticEventType::ScrollFragment);
        lastTapTime = Engine::Time::Realtime();
    }
    currentLayer = nearest->LayerIdx();
    Track("fragment_scroll", currentLayer);
    if (!isScrollingByItself && !Level::Current().IsPieceTaken()) Choose(currentLayer, LayerChoice::Swipe);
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

void GameplayFragmentsView::HearScrolling(TorvikScroller&, bool value) {
    OnFragmentsScrollingChanged(value);
    if (!isInitialized) return;
    if (!value) return StartHideTimer(fragmentsScrollSettings->shownStateDuration);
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

#include "game/play/layers/GameplayFragmentsView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/TapticManager.h"
#include "game/play/GameController.h"
#include "game/play/pieces/GameplayInputBase.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

using Engine::Bind;

DESCRIBED(FragmentsScrollSettings)
DESCRIBED(GameplayFragmentsView)

static constexpr float ScrollDuration = 0.2f;

static void Track(const char* eventName, int layer) {
    AnalyticsStats().TrackFragment(eventName, layer);
}
static void Play(TapticEventType type) { TapticManager::Instance()->PlayTaptic(type); }

void GameplayFragmentsView::OnEnable() {
    Listen(GameplayInputBase::OnLayerCompleted, &GameplayFragmentsView::HearLayerCompleted);
    Listen(Polygon::OnTaken, &GameplayFragmentsView::HearTaken);
    Listen(Polygon::OnDroped, &GameplayFragmentsView::HearPlaced);
    Listen(Polygon::OnPlaced, &GameplayFragmentsView::HearPlaced);
    Listen(PolygonsScrollViewDrag::OnDraggedFromScroll, &GameplayFragmentsView::HearDraggedOut);
    Listen(GameController::OnResultShown, &GameplayFragmentsView::HearResult);
    Listen(GameController::OnPuzzleTouchBeganEvent, &GameplayFragmentsView::HearBoardTouch);
    Listen(scroller->scrollerScrollingChanged, &GameplayFragmentsView::HearScrolling);
    Listen(scroller->scrollerScrolled, &GameplayFragmentsView::HearScrolled);
    Listen(scroller->scrollerSnapped, &GameplayFragmentsView::HearSnapped);
}

void GameplayFragmentsView::OnDisable() {
    if (!scroller) return;
}

void GameplayFragmentsView::Initialize(const std::vector<int>& layersIdx, std::vector<int>& activeLayers, float delay) {
    delayBeforeFragmentCompleted = delay;
    activeLayersIdx = &activeLayers;
    if (StatsManager::Instance()->CommonStats().GroupNumber() == 1) {
        OnLayerIndexChanged(-2);
        Owner().SetActive(false);
        return;
    }
    for (int layer : layersIdx)
        fragmentsInfos.push_back(std::make_shared<FragmentInfo>(FragmentInfo{layer, !IsActive(layer)}));
    visibleDistance = fragmentsScrollSettings->minViewRange;
    scroller->SetDelegate(this);
    scroller->ReloadData();
    SetInputEnabled(false);
    group->SetAlpha(0);
    if (activeLayers.empty()) return;
    int first = activeLayers.front();
    lastActivePolygonLayer = first;
    ScrollToLayer(first, 0);
    OnLayerIndexChanged(first);
    OnFragmentFocusChanged(first, true, false);
}

bool GameplayFragmentsView::IsActive(int layer) const {
    return std::find(activeLayersIdx->begin(), activeLayersIdx->end(), layer) != activeLayersIdx->end();
}

int GameplayFragmentsView::GetNextActiveLayerIndex(int layer) const {
    if (activeLayersIdx->empty()) return -1;
    auto sorted = *activeLayersIdx;
    std::sort(sorted.begin(), sorted.end());
    auto next = std::lower_bound(sorted.begin(), sorted.end(), layer);
    return next == sorted.end() ? sorted.back() : *next;
}

void GameplayFragmentsView::ShowScroll(float delay, float duration, const Engine::Curve& curve) {
    Engine::Tween::To<float>(
        [this] { return group->Alpha(); }, [this](float value) { group->SetAlpha(value); }, 1, duration)
        .SetDelay(delay)
        .SetEase(curve)
        .SetTarget(this);
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this] {
            isInitialized = true, isAutoScroll = false;
            SetInputEnabled(true);
            TrackCenter(false);
        },
        delay);
}

void GameplayFragmentsView::HideScroll(float duration) {
    SetInputEnabled(false);
    Engine::Tween::To<float>(
        [this] { return group->Alpha(); }, [this](float value) { group->SetAlpha(value); }, 0, duration)
        .SetTarget(this);
}

Engine::Ref<TorvikScrollerCellView> GameplayFragmentsView::GetCellView(TorvikScroller&, int dataIndex, int) {
    if (scroller->IsScrolling()) Play(TapticEventType::ScrollFragment);
    auto cell = scroller->GetCellView(cellViewPrefab);
    cell.As<FragmentItem>()->Initialize(fragmentsInfos[dataIndex], [this](int layer) { PressActionHandle(layer); });
    return cell;
}

std::vector<FragmentItem*> GameplayFragmentsView::Cells() const {
    std::vector<FragmentItem*> cells;
    for (int i = 0; i < static_cast<int>(fragmentsInfos.size()); i++)
        if (auto cell = scroller->GetCellViewAtDataIndex(i)) cells.push_back(cell.As<FragmentItem>().Get());
    return cells;
}

// Cells fade out away from the middle, early when the strip is closed.
void GameplayFragmentsView::LateUpdate() {
    const auto& settings = *fragmentsScrollSettings;
    float middle = GetTransform().Position().x;
    float gradient = visibleDistance > settings.minViewRange ? settings.gradientValue : 20;
    for (FragmentItem* cell : Cells()) {
        float distance =
            std::abs(cell->GetTransform().ToWorld({Engine::RectOf(*cell).GetRect().Center(), 0}).x - middle);
        float alpha = Engine::Clamp01((visibleDistance + gradient - distance) / gradient);
        cell->SetLook(alpha, Engine::Lerp(elementMaxScale, 1, distance / distanceFromCenterToScale));
        cell->SetTappable(alpha > 0.5f);
    }
}

void GameplayFragmentsView::TrackCenter(bool isScrolled) {
    if (!isInitialized) return;
    float middle = GetTransform().Position().x, best = 1e9f;
    FragmentItem* nearest = nullptr;
    for (FragmentItem* cell : Cells())
        if (float distance =
                std::abs(cell->GetTransform().ToWorld({Engine::RectOf(*cell).GetRect().Center(), 0}).x - middle);
            distance < best)
            best = distance, nearest = cell;
    if (!nearest || nearest->LayerIdx() == currentLayer) return;
    if (Engine::Time::Realtime() - lastTapTime > minScrollSwitchSoundDelay) {
        if (!std::exchange(isVibrationDisabled, false)) Play(TapticEventType::ScrollFragment);
        lastTapTime = Engine::Time::Realtime();
    }
    SetCurrentLayer(nearest->LayerIdx());
    if (isScrolled) Track("fragment_scroll", currentLayer);
}

void GameplayFragmentsView::SetCurrentLayer(int layer) {
    if (std::exchange(currentLayer, layer) != layer && !isAutoScroll) OnLayerIndexChanged(layer);
}

void GameplayFragmentsView::ScrollToLayer(int layer, float duration, std::function<void()> callback) {
    auto info = std::find_if(fragmentsInfos.begin(), fragmentsInfos.end(),
        [&](const auto& candidate) { return candidate->layerIndex == layer; });
    if (info == fragmentsInfos.end()) return;
    isAutoScroll = true;
    scroller->JumpToDataIndex(static_cast<int>(info - fragmentsInfos.begin()), 0.5f, 0.5f, true,
        duration > 0 ? TweenType::easeInSine : TweenType::immediate, duration, [=, this] {
            SetCurrentLayer(layer);
            isAutoScroll = false;
            if (callback) callback();
        });
}

void GameplayFragmentsView::ScrollAndSnap(int layer) {
    ScrollToLayer(layer, ScrollDuration, [this] { scroller->Snap(); });
}

void GameplayFragmentsView::Focus(int layer, bool isShortSwitch, bool playGlare) {
    if (std::exchange(lastActivePolygonLayer, layer) == layer) return;
    OnLayerIndexChanged(layer);
    OnFragmentFocusChanged(layer, isShortSwitch, playGlare);
    if (!playGlare) Track("fragment_choose", layer);
}

void GameplayFragmentsView::Open(bool isOpen, Engine::Action onComplete) {
    const auto& settings = *fragmentsScrollSettings;
    dynamics.Complete(); // somebody may wait for it
    isShown = isOpen;
    dynamics = Engine::Tween::To<float>([this] { return visibleDistance; },
        [this](float value) { visibleDistance = value; }, isOpen ? settings.maxViewRange : settings.minViewRange,
        isOpen ? settings.showDuration : settings.hideDuration)
                   .SetEase(isOpen ? settings.showCurve : settings.hideCurve)
                   .SetTarget(this)
                   .OnComplete(std::move(onComplete));
}

void GameplayFragmentsView::StartHideTimer(float duration) {
    hideTimer.Kill();
    hideTimer = Engine::Sequence().AppendInterval(duration).AppendCallback([this] { Open(false); }).SetTarget(this);
}

void GameplayFragmentsView::HearScrolling(TorvikScroller&, bool value) {
    OnFragmentsScrollingChanged(value);
    if (!isInitialized || !value) return;
    Open(true);
    hideTimer.Kill();
    wasElementTapped = false;
}

void GameplayFragmentsView::HearSnapped(TorvikScroller&, int, int dataIndex, TorvikScroller::CellView) {
    if (!isInitialized || activeLayersIdx->empty()) return;
    int layer = fragmentsInfos[dataIndex]->layerIndex;
    if (!IsActive(layer)) {
        ScrollAndSnap(GetNextActiveLayerIndex(layer));
    } else {
        Focus(layer, false, false);
        if (!wasElementTapped) StartHideTimer(fragmentsScrollSettings->shownStateDuration);
    }
    wasElementTapped = false;
}

void GameplayFragmentsView::PressActionHandle(int layer) {
    wasElementTapped = true;
    if (layer == currentLayer) {
        if (isShown) return;
        Play(TapticEventType::FragmentScrollOpen);
        Open(true);
    } else if (!IsActive(layer)) {
        return;
    } else if (layer != lastActivePolygonLayer) {
        Focus(layer, true, false);
        ScrollAndSnap(layer);
    }
    StartHideTimer(fragmentsScrollSettings->tapShownStateDuration);
}

void GameplayFragmentsView::HearTaken(Polygon& piece) {
    if (fragmentsInfos.empty() || piece.Layer() == lastActivePolygonLayer) return;
    lastActivePolygonLayer = piece.Layer();
    ScrollAndSnap(piece.Layer());
}

void GameplayFragmentsView::HearDraggedOut(Engine::PointerEvent&) {
    HearBoardTouch();
    SetInputEnabled(false);
}

void GameplayFragmentsView::HearBoardTouch() {
    if (isShown) StartHideTimer(fragmentsScrollSettings->gameplayTapShownStateDuration);
}

void GameplayFragmentsView::HearLayerCompleted(int layer) {
    if (fragmentsInfos.empty()) return;
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this, [=, this] { CompleteLayer(layer); }, delayBeforeFragmentCompleted);
}

void GameplayFragmentsView::CompleteLayer(int layer) {
    auto goOn = [this, layer] {
        if (activeLayersIdx->empty()) return OnAllFragmentsCompleted();
        int next = GetNextActiveLayerIndex(layer);
        Open(true, [this, next] {
            ScrollToLayer(next, ScrollDuration, [this, next] {
                StartHideTimer(fragmentsScrollSettings->shownStateDuration);
                Focus(next, true, true);
            });
        });
    };
    for (const auto& info : fragmentsInfos)
        if (info->layerIndex == layer) info->isComplete = true;
    for (FragmentItem* cell : Cells())
        if (cell->LayerIdx() == layer) return cell->SetAnimation(goOn);
    goOn();
}

}

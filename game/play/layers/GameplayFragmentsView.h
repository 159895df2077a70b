#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Pointers.h"
#include "game/board/Polygon.h"
#include "game/play/layers/FragmentItem.h"

namespace Game {

// When the strip opens and closes. Times are seconds, distances are from its middle.
class FragmentsScrollSettings : public Engine::Asset {
public:
    float shownStateDuration = 3, tapShownStateDuration = 0.4f, gameplayTapShownStateDuration = 0.25f;
    float gradientValue = 100, minViewRange = 30, maxViewRange = 200;
    Engine::Curve showCurve, hideCurve;
    float showDuration = 0.5f, hideDuration = 0.5f;

private:
    DESCRIBE(FragmentsScrollSettings, Engine::Asset, shownStateDuration, tapShownStateDuration,
        gameplayTapShownStateDuration, gradientValue, minViewRange, maxViewRange, showCurve, hideCurve, showDuration,
        hideDuration)
};

// The strip of the picture's layers. It shows which one is played, lets the player choose another one, and goes on by
// itself when one is finished. Closed, it shows only the current layer.
class GameplayFragmentsView : public Engine::Component, public ITorvikScrollerDelegate {
public:
    static inline Engine::Event<bool> OnFragmentsScrollingChanged;
    static inline Engine::Event<int, bool /*isShortSwitch*/, bool /*playGlare*/> OnFragmentFocusChanged;
    static inline Engine::Event<int> OnLayerIndexChanged;
    static inline Engine::Event<> OnAllFragmentsCompleted;
    static constexpr float ElementSize = 120;

    // `activeLayers`, the unfinished ones, is shared with the input.
    void Initialize(
        const std::vector<int>& layersIdx, std::vector<int>& activeLayers, float delayBeforeFragmentCompleted);
    void ShowScroll(float delay, float duration, const Engine::Curve& curve);
    void HideScroll(float duration);
    void SetInputEnabled(bool value) { scrollRaycaster->SetEnabled(value); }
    int CurrentLayerIndex() const { return currentLayer; }

    int GetNumberOfCells(TorvikScroller&) override { return static_cast<int>(fragmentsInfos.size()); }
    float GetCellViewSize(TorvikScroller&, int) override { return ElementSize; }
    Engine::Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int dataIndex, int cellIndex) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void HearLayerCompleted(int layer);
    void HearTaken(Polygon& piece);
    void HearPlaced(Polygon&) { SetInputEnabled(true); }
    void HearDraggedOut(Engine::PointerEvent&);
    void HearBoardTouch();
    void HearResult() { SetEnabled(false); }
    void HearScrolling(TorvikScroller&, bool value);
    void HearScrolled(TorvikScroller&, Engine::Vector2, float) { TrackCenter(true); }
    void HearSnapped(TorvikScroller&, int cellIndex, int dataIndex, TorvikScroller::CellView cell);
    void PressActionHandle(int layer);

    std::vector<FragmentItem*> Cells() const;
    void TrackCenter(bool isScrolled);
    void SetCurrentLayer(int layer);
    // The layer itself, else the next unfinished one above it, else the highest one below.
    int GetNextActiveLayerIndex(int layer) const;
    bool IsActive(int layer) const;
    void Focus(int layer, bool isShortSwitch, bool playGlare);
    void ScrollToLayer(int layer, float duration, std::function<void()> callback = {});
    void ScrollAndSnap(int layer);
    void Open(bool isOpen, Engine::Action onComplete = {});
    void StartHideTimer(float duration);
    void CompleteLayer(int layer);

    Engine::Ref<TorvikScroller> scroller;
    Engine::Ref<Engine::SceneObject> cellViewPrefab;
    Engine::Ref<FragmentsScrollSettings> fragmentsScrollSettings;
    Engine::Ref<Engine::Raycaster> scrollRaycaster;
    Engine::Ref<Engine::CanvasGroup> group;
    float minScrollSwitchSoundDelay = 0.1f, elementMaxScale = 1.1f, distanceFromCenterToScale = 100;

    std::vector<std::shared_ptr<FragmentInfo>> fragmentsInfos;
    std::vector<int>* activeLayersIdx = nullptr;
    float delayBeforeFragmentCompleted = 0, lastTapTime = 0, visibleDistance = 0;
    int currentLayer = -1, lastActivePolygonLayer = -1;
    bool isInitialized = false, isShown = false, isAutoScroll = false, wasElementTapped = false;
    bool isVibrationDisabled = true; // for the next change of the layer in the middle
    Engine::Tween hideTimer, dynamics;

    DESCRIBE(GameplayFragmentsView, Engine::Component, scroller, cellViewPrefab, fragmentsScrollSettings,
        scrollRaycaster, group, minScrollSwitchSoundDelay, elementMaxScale, distanceFromCenterToScale, currentLayer,
        isShown)
};

}

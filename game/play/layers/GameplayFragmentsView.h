#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Pointers.h"
#include "game/play/layers/FragmentItem.h"
#include "game/play/level/Level.h"

namespace Game {

// When the strip opens and closes. Times are seconds; distances are from the chosen cell to those that are still seen.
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

// The strip of the picture's layers. It shows which one is played and lets the player choose another one. Closed, it
// may show only those around it; in this game it always shows them all.
class GameplayFragmentsView : public Engine::Component,
                              public ITorvikScrollerDelegate,
                              public Engine::IDragHandler,
                              public Engine::IWheelHandler {
public:
    static inline Engine::EventOf<GameplayFragmentsView, bool> OnFragmentsScrollingChanged;
    static constexpr float ElementSize = 120;

    void Initialize(const std::vector<int>& layersIdx, float delayBeforeFragmentCompleted);
    void ShowScroll(float delay, float duration, const Engine::Curve& curve);
    void HideScroll(float duration);
    // It also minds no finger while a piece is held.
    void SetInputEnabled(bool value) { isInputEnabled = value; }

    int GetNumberOfCells(TorvikScroller&) override { return static_cast<int>(fragmentsInfos.size()); }
    float GetCellViewSize(TorvikScroller&, int) override { return ElementSize; }
    Engine::Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int dataIndex, int cellIndex) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnWheel(Engine::PointerEvent& event) override;

protected:
    void OnEnable() override;
    void LateUpdate() override;

private:
    void HearLayer(int layer, LayerChoice how);
    void HearLayerCompleted(int layer);
    void HearTaken(const PolygonData&);
    void HearBoardTouch();
    void HearResult() { SetEnabled(false); }
    void HearSwipe(bool hasBegun);
    void HearScrolled(TorvikScroller&, Engine::Vector2, float) { TrackCenter(); }
    void PressCell(int layer);

    std::vector<FragmentItem*> Cells() const;
    // How far the cell lies to the right of the chosen one's place, where each takes ElementSize.
    float DistanceOf(const FragmentItem& cell) const;
    FragmentItem* CellAt(float distance) const;
    void TrackCenter();
    void ComeToRest();
    void Choose(int layer, LayerChoice how);
    void Open(bool isOpen);
    void StartHideTimer(float duration);
    void CompleteLayer(int layer);

    Engine::Ref<TorvikScroller> scroller;
    Engine::Ref<Engine::SceneObject> cellViewPrefab;
    Engine::Ref<FragmentsScrollSettings> fragmentsScrollSettings;
    Engine::Ref<Engine::Raycaster> scrollRaycaster;
    Engine::Ref<Engine::CanvasGroup> group;
    float minScrollSwitchSoundDelay = 0.1f, elementMaxScale = 1.1f, distanceFromCenterToScale = 100;
    Engine::Curve elementsScaleCurve = Engine::Curve::Line(0, 0, 1, 1); // how a cell grows as it nears the middle

    std::vector<std::shared_ptr<FragmentInfo>> fragmentsInfos;
    float delayBeforeFragmentCompleted = 0, lastTapTime = 0, visibleDistance = 0;
    float turned = 0;              // the wheel, since the last layer was chosen by it
    int currentLayer = -1;         // which bears the mark
    int reportedLayer = -1;        // on which the mark last rested; a swipe only passes the others
    int wantedLayer = Level::None; // chosen while the booster placed pieces
    bool isInitialized = false, isInputEnabled = true, isShown = false, wasSwiped = false;
    bool isVibrationDisabled = true; // for the next change of the marked layer
    Engine::Tween hideTimer, dynamics;

    DESCRIBE(GameplayFragmentsView, Engine::Component, scroller, cellViewPrefab, fragmentsScrollSettings,
        scrollRaycaster, group, minScrollSwitchSoundDelay, elementMaxScale, distanceFromCenterToScale,
        elementsScaleCurve, isShown)
};

}

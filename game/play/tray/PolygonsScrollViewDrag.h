#pragma once

#include "game/play/tray/PolygonsScrollView.h"

namespace Game {

// The tray from which pieces are dragged: it lets them go, closes the gap of a placed one, and brings in another layer
// when the player chooses one.
class PolygonsScrollViewDrag : public PolygonsScrollView {
public:
    static inline Engine::Event<Engine::PointerEvent&> OnDraggedFromScroll, OnEndDragFromScroll; // of the current piece
    static inline Engine::Event<int, bool /*playsEffects*/> OnPolygonsLayerChanged;

    void RemovePolygonData(const PolygonData& data);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void HearPointerUp(Engine::PointerEvent& event) override;
    void BindCell(PolygonScrollItemDrag& cell) override;

private:
    void HearDragBegin(Engine::PointerEvent& event, PolygonScrollItemDrag& cell);
    void HearDragEnd(Engine::PointerEvent& event);
    void HearFocus(int layer, bool isShortSwitch, bool playGlare);
    void HearStripScrolling(bool isScrolling) { isDragAvailable = !isScrolling; }
    void HearTaken(Polygon&) { pendingLayer = -1; }
    void UpdateCurrentFragment();

    float minScrollSwitchDelayAfterFragmentSwipe = 2, minScrollSwitchDelayAfterFragmentPress = 0; // seconds
    int pendingLayer = -1; // the row that comes next
    float switchDelay = 0;
    bool shouldPlayGlareAfterSwitch = false, isDragAvailable = true, isDragging = false;

    DESCRIBE(PolygonsScrollViewDrag, PolygonsScrollView, minScrollSwitchDelayAfterFragmentSwipe,
        minScrollSwitchDelayAfterFragmentPress)
};

}

#pragma once

#include "game/play/level/Level.h"
#include "game/play/tray/PolygonsScrollView.h"

namespace Game {

// The tray from which pieces are dragged: it lets them go, closes the gap of a placed one, and brings in another layer
// when the player chooses one.
class PolygonsScrollViewDrag : public PolygonsScrollView,
                               public Engine::IPressHandler,
                               public Engine::IReleaseHandler,
                               public Engine::IWheelHandler {
public:
    static inline Engine::EventOf<PolygonsScrollViewDrag> OnTouched;
    // The finger has dragged the current piece out.
    static inline Engine::EventOf<PolygonsScrollViewDrag, Engine::PointerEvent&> OnDraggedFromScroll;
    static inline Engine::EventOf<PolygonsScrollViewDrag, int, bool /*playsEffects*/> OnPolygonsLayerChanged;

    // The player has a finger on it and may be about to take it.
    bool IsPressed(const PolygonData& piece) const;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnWheel(Engine::PointerEvent& event) override;

protected:
    void OnEnable() override;
    void LateUpdate() override;
    bool FollowsCenter() const override;
    void BindCell(PolygonScrollItemDrag& cell) override;

private:
    bool CanChoose() const;
    Item ItemMeantAt(Engine::Vector2 screenPosition) const;
    void HearDragBegin(Engine::PointerEvent& event, PolygonScrollItemDrag& cell);
    void HearLayer(int layer, LayerChoice how);
    void HearStripScrolling(bool isScrolling) { isStripScrolling = isScrolling; }
    void HearTaken(const PolygonData& piece);
    void HearDropped(const PolygonData&);
    void RemovePolygonData(const PolygonData& data);
    void UpdateCurrentFragment();

    struct Press {
        int finger = 0;
        float time = 0;
        Item cell;
        std::shared_ptr<PolygonData> piece;
        float x = 0; // where that lay, right of the middle
    };
    Item coveredGap; // from which a piece is held
    Press press;     // the last one
    float minScrollSwitchDelayAfterFragmentSwipe = 2, minScrollSwitchDelayAfterFragmentPress = 0; // seconds
    float switchDelay = 0; // until the row follows the played layer
    float turned = 0;      // by the wheel, in notches, since it has chosen a piece
    bool shouldPlayGlareAfterSwitch = false, isStripScrolling = false;

    DESCRIBE(PolygonsScrollViewDrag, PolygonsScrollView, minScrollSwitchDelayAfterFragmentSwipe,
        minScrollSwitchDelayAfterFragmentPress)
};

}

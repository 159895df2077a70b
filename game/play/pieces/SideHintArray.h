#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/RectTransform.h"

namespace Game {

// An arrow at the screen's edge that points to the current piece's place while that is out of sight. Pressed, it asks
// for the place to be brought into view.
class SideHintArray : public Engine::Component {
public:
    Engine::EventOf<SideHintArray> OnMoveToActiveZone;

    // Puts the arrow on the area's border, where a line from the screen's middle to the target crosses it.
    void PointTo(Engine::Vector2 target, Engine::Vector2 middle, Engine::Rect area);

protected:
    void OnEnable() override;

private:
    void PressArrow();
    Engine::Ref<Engine::Button> moveToButton;
    DESCRIBE(SideHintArray, Engine::Component, moveToButton)
};

}

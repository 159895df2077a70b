#include "ui/scroll/NestedScrollRects.h"

#include "engine/ui/Pointers.h"

namespace Game {

DESCRIBED(ScrollRectEx)
DESCRIBED(ScrollCustomRectEx)
DESCRIBED(ScrollRectExCustom)
DESCRIBED(DynamicScrollRectEx)

bool ScrollRectExCustom::BelongsToParents(const PointerEvent& event) const {
    float angle = std::atan2(std::abs(event.delta.x), event.delta.y) * 180 / Engine::Pi;
    return angle > DragAngle + 0.001f;
}

void DynamicScrollRectEx::OnPotentialDrag(PointerEvent& event) {
    RouteToParents(*this, &Engine::IPotentialDragHandler::OnPotentialDrag, event);
    ScrollRect::OnPotentialDrag(event);
}
void DynamicScrollRectEx::OnBeginDrag(PointerEvent& event) {
    RouteToParents(*this, &Engine::IBeginDragHandler::OnBeginDrag, event);
}
void DynamicScrollRectEx::OnDrag(PointerEvent& event) { RouteToParents(*this, &Engine::IDragHandler::OnDrag, event); }
void DynamicScrollRectEx::OnEndDrag(PointerEvent& event) {
    RouteToParents(*this, &Engine::IEndDragHandler::OnEndDrag, event);
}

void DynamicScrollRectEx::OnPointerUp(PointerEvent& event) {
    bool isClose = glm::distance(event.pressPosition, event.position) <= Engine::Pointers::DragThreshold();
    if (event.canClick && isClose) OnClick();
}

}

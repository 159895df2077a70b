#include "ui/scroll/NestedScrollRects.h"

#include "engine/ui/Pointers.h"

namespace Game {

DESCRIBED(ScrollRectEx)
DESCRIBED(ScrollCustomRectEx)
DESCRIBED(DynamicScrollRectEx)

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

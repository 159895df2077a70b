#include "game/gallery/tags/MainGalleryScroll.h"

#include <cmath>

#include "engine/input/Hand.h"

namespace Game {

DESCRIBED(MainGalleryScroll)

void MainGalleryScroll::OnBeginDrag(Engine::PointerEvent& event) {
    SetCurrentSwipePlane(
        std::abs(event.delta.x) > std::abs(event.delta.y) ? SwipePlane::Horizontal : SwipePlane::Vertical);
}

void MainGalleryScroll::OnDrag(Engine::PointerEvent& event) {
    if (IsHorizontalDragging()) event.delta.y = 0;
}

void MainGalleryScroll::OnEndDrag(Engine::PointerEvent& event) {
    currentSwipePlane = SwipePlane::None;
    OnSwipeOccured(Engine::Hand::Of(event.pointer).Stroke());
}

}

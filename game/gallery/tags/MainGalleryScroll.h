#pragma once

#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"

namespace Game {

// Stands before the scroll rect of a grid: it keeps sideways drags from moving the grid and tells, at its end, where to
// each drag has gone.
class MainGalleryScroll : public Engine::Component,
                          public Engine::IBeginDragHandler,
                          public Engine::IDragHandler,
                          public Engine::IEndDragHandler {
public:
    enum class SwipePlane { None, Vertical, Horizontal };
    // Tells the way of the stroke, in reported pixels; 0 for a hand that has only slipped or turned back.
    Engine::EventOf<MainGalleryScroll, Engine::Vector2> OnSwipeOccured;

    SwipePlane CurrentSwipePlane() const { return currentSwipePlane; }
    // A drag keeps the plane in which it has begun.
    void SetCurrentSwipePlane(SwipePlane value) {
        if (currentSwipePlane == SwipePlane::None) currentSwipePlane = value;
    }
    bool IsVerticalDragging() const { return currentSwipePlane == SwipePlane::Vertical; }
    bool IsHorizontalDragging() const { return currentSwipePlane == SwipePlane::Horizontal; }
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    void OnDisable() override { currentSwipePlane = SwipePlane::None; }

private:
    SwipePlane currentSwipePlane = SwipePlane::None;
    DESCRIBE(MainGalleryScroll, Engine::Component)
};

}

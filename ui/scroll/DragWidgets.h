#pragma once

#include <functional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"

namespace Game {

using Engine::PointerEvent;
using Engine::Ref;

// Knows whether somebody drags.
class ScrollRectHandler : public Engine::Component, public Engine::IBeginDragHandler, public Engine::IEndDragHandler {
public:
    Engine::EventOf<ScrollRectHandler, bool> OnDragStateChanged;

    bool IsDragging() const { return isDragging; }
    void OnBeginDrag(PointerEvent&) override { SetDragging(true); }
    void OnEndDrag(PointerEvent&) override { SetDragging(false); }

protected:
    void OnDisable() override { SetDragging(false); }

private:
    void SetDragging(bool value);
    bool isDragging = false;
    DESCRIBE(ScrollRectHandler, Engine::Component)
};

// A row of dots, one for each page, with a marker on the page that is seen.
class ScrollDots : public Engine::Component, public Engine::IClickHandler {
public:
    Engine::EventOf<ScrollDots, int> OnPressed; // tells the nearest dot
    void Initialize(int dotQuantity);
    // Throws IndexOutOfRangeError when there is no such dot.
    void SetIndex(int index);
    void OnPointerClick(PointerEvent& event) override;

private:
    Ref<Engine::Transform> activeDot;
    std::vector<Ref<Engine::Transform>> allDots;
    DESCRIBE(ScrollDots, Engine::Component, activeDot, allDots)
};

// Hands drags to whoever has set the actions.
class EventSystemHelper : public Engine::Component,
                          public Engine::IBeginDragHandler,
                          public Engine::IDragHandler,
                          public Engine::IEndDragHandler {
public:
    std::function<void(PointerEvent&)> OnBeginDragAction, OnDragAction, OnEndDragAction;

    void OnBeginDrag(PointerEvent& event) override {
        if (OnBeginDragAction) OnBeginDragAction(event);
    }
    void OnDrag(PointerEvent& event) override {
        if (OnDragAction) OnDragAction(event);
    }
    void OnEndDrag(PointerEvent& event) override {
        if (OnEndDragAction) OnEndDragAction(event);
    }

private:
    DESCRIBE(EventSystemHelper, Engine::Component)
};

}

#pragma once

#include <cmath>

#include "engine/core/Math.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

enum class PointerButton { Left, Right, Middle };

// What one finger does, from its press to its release. The same object goes to every handler and is always up to date:
// without movement `delta` is 0. It ends with the touch, so keep the finger's number and ask Pointers::Current.
struct PointerEvent {
    int pointer = 0;
    PointerButton button = PointerButton::Left;
    Vector2 position{0}; // reported pixels from the lower left corner
    Vector2 pressPosition{0};
    Vector2 delta{0};    // since the last frame; when a drag begins, since the press
    float pressTime = 0; // unscaled seconds since the start
    Vector2 wheel{0};
    bool isDragging = false;
    bool canClick = false;    // whether the release may still be a click; any handler may say that it isn't one
    bool isRepeated = false;  // the second press of a double click
    bool isCanceled = false;  // the system has taken the touch away: its end means nothing
    Ref<SceneObject> pressed; // whoever took the press
    Ref<SceneObject> dragged; // whoever gets the drag
    Ref<SceneObject> under;   // what lies below the finger now

    Vector2 WorldPosition() const;
    // A stroke on a trackpad is never quite straight.
    bool IsWheelSideways() const { return std::abs(wheel.x) > std::abs(wheel.y); }
};

// What a component implements to hear of a kind of event.
struct IPressHandler : Engine::Interface {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IReleaseHandler : Engine::Interface {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
// A release over whoever was pressed. A hand may slip meanwhile, and drag a little what it clicks; handlers of drags
// may clear `canClick`.
struct IClickHandler : Engine::Interface {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
// At the press, before anybody knows whether a drag comes of it.
struct IPotentialDragHandler : Engine::Interface {
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
// A drag begins where the finger came down, so that nothing it did before the drag was noticed gets lost. The first
// movement follows at once.
struct IBeginDragHandler : Engine::Interface {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct IDragHandler : Engine::Interface {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct IEndDragHandler : Engine::Interface {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct IWheelHandler : Engine::Interface {
    virtual void OnWheel(PointerEvent& event) = 0;
};

// Calls every enabled handler of a kind on one object; false when there is none.
template <class Handler>
bool SendTo(Ref<SceneObject> object, void (Handler::*method)(PointerEvent&), PointerEvent& event) {
    bool isHandled = false;
    if (!object) return false;
    for (const auto& handler : object->GetComponents<Handler>()) {
        if (auto component = handler.template As<Component>(); !component || !component->IsActiveAndEnabled()) continue;
        isHandled = true;
        ((*handler).*method)(event);
    }
    return isHandled;
}

// The nearest object, from here upwards, that handles a kind of event.
template <class Handler> Ref<SceneObject> FindHandler(Ref<SceneObject> object) {
    for (SceneObject* candidate = object.Get(); candidate; candidate = candidate->Parent())
        for (const auto& handler : candidate->GetComponents<Handler>())
            if (auto component = handler.template As<Component>(); component && component->IsActiveAndEnabled())
                return candidate;
    return {};
}

}

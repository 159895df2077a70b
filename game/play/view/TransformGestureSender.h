#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace Game {

// What one or two fingers do to something that can be moved and zoomed. Put it on a touchable area of the interface.
class TransformGestureSender : public Engine::Component,
                               public Engine::IPressHandler,
                               public Engine::IReleaseHandler,
                               public Engine::IBeginDragHandler,
                               public Engine::IDragHandler,
                               public Engine::IEndDragHandler,
                               public Engine::IWheelHandler {
public:
    struct Gesture {
        bool isPinch = false;      // of two fingers
        Engine::Vector2 middle{0}; // between them, on the screen
        Engine::Vector2 movement{0};
        float scaleDelta = 1; // how much farther apart they are
    };
    Engine::EventOf<TransformGestureSender> OnBegan, OnEnded;
    // What has changed since the last time; for the first time since the fingers came down.
    Engine::EventOf<TransformGestureSender, const Gesture&> OnChanged;
    Engine::EventOf<TransformGestureSender, Engine::Vector2> OnTapped; // by one finger
    Engine::EventOf<TransformGestureSender, Engine::PointerEvent&> OnWheelTurned;

    bool IsGestureRunning() const { return isGestureRunning; }

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    // Being here, these three keep a drag that begins on the board from scrolling anything behind it.
    void OnBeginDrag(Engine::PointerEvent&) override {}
    void OnDrag(Engine::PointerEvent&) override {}
    void OnEndDrag(Engine::PointerEvent&) override {}
    void OnWheel(Engine::PointerEvent& event) override { OnWheelTurned(event); }

protected:
    void OnEnable() override;
    void Update() override { Follow(); }
    void OnDisable() override;

private:
    void Follow();
    void End();
    struct Finger {
        int pointer;
        Engine::Vector2 last; // place that was told; the first one until it moves far enough
    };
    std::vector<Finger> fingers;
    bool isGestureRunning = false;
    float arrival = 0; // unscaled seconds since the start

    DESCRIBE(TransformGestureSender, Engine::Component)
};

}

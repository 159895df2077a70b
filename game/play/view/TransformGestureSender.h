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
        std::vector<Engine::Vector2> touches; // screen positions
        Engine::Vector2 movement{0};          // of their middle, since the last frame
        float scaleDelta = 1;                 // how much farther apart they are than in the last frame
    };
    Engine::EventOf<TransformGestureSender> OnBegan, OnEnded;
    Engine::EventOf<TransformGestureSender, const Gesture&> OnChanged;
    Engine::EventOf<TransformGestureSender, Engine::Vector2> OnTapped;
    Engine::EventOf<TransformGestureSender, float /*notches*/, Engine::Vector2 /*pointer*/> OnWheelTurned;

    bool IsTransformEnabled = true, IsTapEnabled = true;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    // Being here, these three keep a drag that begins on the board from scrolling anything behind it.
    void OnBeginDrag(Engine::PointerEvent&) override {}
    void OnDrag(Engine::PointerEvent&) override {}
    void OnEndDrag(Engine::PointerEvent&) override {}
    void OnWheel(Engine::PointerEvent& event) override { OnWheelTurned(event.wheel.y, event.position); }

protected:
    void Update() override;
    void OnDisable() override;

private:
    void End();
    struct Finger {
        int pointer;
        Engine::Vector2 start, last;
        float pressTime;
    };
    std::vector<Finger> fingers;
    bool isGestureRunning = false, wasGesture = false;

    DESCRIBE(TransformGestureSender, Engine::Component)
};

}

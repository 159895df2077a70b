#include "game/play/view/TransformGestureSender.h"

#include "engine/core/Time.h"
#include "engine/ui/Pointers.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(TransformGestureSender)

static constexpr float TapSeconds = 0.35f;

void TransformGestureSender::OnPointerDown(Engine::PointerEvent& event) {
    if (fingers.empty()) wasGesture = false;
    if (fingers.size() < 2)
        fingers.push_back({event.pointer, event.position, event.position, Engine::Time::UnscaledNow()});
}

void TransformGestureSender::OnPointerUp(Engine::PointerEvent& event) {
    for (const Finger& finger : fingers) {
        bool isTap = finger.pointer == event.pointer && fingers.size() == 1 && !wasGesture &&
            Engine::Time::UnscaledNow() - finger.pressTime < TapSeconds && !event.isCanceled;
        if (isTap && IsTapEnabled) OnTapped(event.position);
    }
    std::erase_if(fingers, [&](const Finger& finger) { return finger.pointer == event.pointer; });
    if (fingers.empty()) End();
}

void TransformGestureSender::End() {
    if (std::exchange(isGestureRunning, false)) OnEnded();
}

void TransformGestureSender::OnDisable() {
    fingers.clear();
    End();
}

void TransformGestureSender::Update() {
    Gesture gesture;
    std::vector<Vector2> before;
    for (Finger& finger : fingers) {
        Engine::PointerEvent* event = Engine::Pointers::Current(finger.pointer);
        Vector2 position = event ? event->position : finger.last;
        gesture.touches.push_back(position);
        before.push_back(finger.last);
        finger.last = position;
        if (glm::length(position - finger.start) >= Engine::Pointers::DragThreshold()) wasGesture = true;
    }
    if (fingers.size() > 1) wasGesture = true;
    if (fingers.empty() || !wasGesture || !IsTransformEnabled) return;
    if (!std::exchange(isGestureRunning, true)) OnBegan();
    if (fingers.size() == 2) {
        float apart = glm::length(before[0] - before[1]);
        if (apart > 1) gesture.scaleDelta = glm::length(gesture.touches[0] - gesture.touches[1]) / apart;
        gesture.movement = (gesture.touches[0] + gesture.touches[1] - before[0] - before[1]) / 2.0f;
    } else {
        gesture.movement = gesture.touches[0] - before[0];
    }
    OnChanged(gesture);
}

}

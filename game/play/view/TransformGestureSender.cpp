#include "game/play/view/TransformGestureSender.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/input/Hand.h"
#include "engine/ui/Pointers.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(TransformGestureSender)

static constexpr float ThumbWidth = 120; // reported pixels; what is closer together may be one thumb, and zooms nothing
static constexpr float ArrivalTime = 0.6f; // in which a hand still goes on with what it did on the screen before

void TransformGestureSender::OnEnable() { arrival = Engine::Time::UnscaledNow(); }

void TransformGestureSender::OnPointerDown(Engine::PointerEvent& event) {
    if (fingers.size() < 2) fingers.push_back({event.pointer, event.position});
    if (fingers.size() < 2) return;
    for (const Finger& finger : fingers)
        if (auto* pinching = Engine::Pointers::Current(finger.pointer)) pinching->canClick = false;
}

void TransformGestureSender::OnPointerUp(Engine::PointerEvent& event) {
    auto isThis = [&](const Finger& finger) { return finger.pointer == event.pointer; };
    auto finger = std::find_if(fingers.begin(), fingers.end(), isThis);
    if (finger == fingers.end()) return;
    // A whole flick may lie between two frames.
    if (finger->last != event.position && !event.isCanceled) Follow();
    std::erase_if(fingers, isThis);
    const auto& hand = Engine::Hand::Of(event.pointer);
    bool isTap = event.canClick && !event.isRepeated && !hand.IsResting() && !hand.isReturn &&
        event.pressTime - arrival > ArrivalTime;
    if (isTap) OnTapped(event.pressPosition); // though the hand may have slipped, and moved the board a little
    if (fingers.empty()) End();
}

void TransformGestureSender::End() {
    if (std::exchange(isGestureRunning, false)) OnEnded();
}

void TransformGestureSender::OnDisable() {
    fingers.clear();
    End();
}

void TransformGestureSender::Follow() {
    if (fingers.empty()) return;
    auto place = [](const Finger& finger) {
        Engine::PointerEvent* event = Engine::Pointers::Current(finger.pointer);
        return event ? event->position : finger.last;
    };
    Finger &first = fingers.front(), &second = fingers.back(); // the same one, unless there are two
    bool isPinch = fingers.size() == 2;
    Vector2 a = place(first), b = place(second);
    if (!isGestureRunning) {
        if (!isPinch && glm::length(a - first.last) < Engine::Hand::Tremor()) return;
        isGestureRunning = true;
        OnBegan();
    }
    Gesture gesture{isPinch, (a + b) / 2.0f, (a + b - first.last - second.last) / 2.0f};
    auto apart = [](Vector2 from, Vector2 to) { return std::max(glm::distance(from, to), ThumbWidth); };
    gesture.scaleDelta = apart(a, b) / apart(first.last, second.last);
    first.last = a;
    second.last = b;
    OnChanged(gesture);
}

}

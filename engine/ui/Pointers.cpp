#include "engine/ui/Pointers.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Hand.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

namespace Engine {

DESCRIBED(Raycaster)
DESCRIBED(Interruption)

Vector2 PointerEvent::WorldPosition() const {
    auto camera = Camera::Main();
    return camera ? Vector2(camera->ScreenToWorld({position, 0})) : position;
}

namespace Pointers {

namespace {

struct Finger : PointerEvent {
    // Whoever lies above what is dragged and may have been told of the drag too.
    std::vector<Ref<SceneObject>> above;
    Vector2 pressedScale{1}; // before it gave way
    bool isLeftover = false; // a click that was meant for what lay here before
};

std::map<int, std::shared_ptr<Finger>> pointers;

// The press to which those that follow belong, until the hand moves.
struct {
    Vector2 position{0};
    float time = 0, lastTime = 0; // its own, and that of the last one that went to nobody
    Ref<SceneObject> pressed;
} first;

constexpr float HandTime = 0.4f;        // seconds in which a hand goes on with what it had begun
constexpr float SecondClickTime = 0.5f; // after the press before, as on most desktops
constexpr float RestingHandTime = 1.2f; // in which a hand that rests hasn't seen yet what its click has changed
constexpr float Never = -1e9f, NotSeenYet = 1e9f;
float surprise = Never;  // when people last saw an interruption come, or go unasked
float lastOrder = Never; // when they last clicked or pressed Back

// Runs a handler's code; its error must not lose the rest of the touch.
template <class Call> void Guarded(Call call) { Log::Guard(call, "pointer event"); }

// The press goes to the nearest object that wants it; without one the click's owner counts as pressed.
Ref<SceneObject> TargetOf(const PointerEvent& event) {
    auto listener = FindHandler<IPressHandler>(event.under);
    return listener ? listener : FindHandler<IClickHandler>(event.under);
}

// A quick hand may have slipped, but not if it can have gone on to what lies beside the first one.
bool IsAtFirst(Vector2 hand) {
    float way = glm::distance(first.position, hand);
    bool isQuick = Time::UnscaledNow() - first.lastTime < SecondClickTime;
    bool isStillThere = first.pressed && first.pressed->IsActiveInHierarchy();
    return isQuick && !isStillThere ? Hand::IsSlip(way) : way < Hand::Tremor();
}

// A further click is meant for what the first one has hit: whatever has come to light there since hears nothing of it
// until it has been seen. Only a row that has moved on under the hand shows there what he is after.
bool IsLeftover(PointerEvent& event) {
    auto target = TargetOf(event), before = first.pressed;
    bool isHere = !before.IsEmpty() && IsAtFirst(event.position), isSame = target == before;
    auto since = [&](float time) { return isHere ? event.pressTime - time : NotSeenYet; };
    bool isSecond = since(first.lastTime) < SecondClickTime;
    event.isRepeated = isSecond && isSame;
    if (event.isRepeated) return false;
    bool isNext = target && before && before->IsActiveInHierarchy() && before->Parent() == target->Parent();
    if (isSame || since(first.time) > RestingHandTime || (isNext && !isSecond)) {
        first = {event.position, event.pressTime, event.pressTime, target};
        return false;
    }
    first.lastTime = event.pressTime;
    return true;
}

// The mirrored finger is there to pinch what the mouse has pressed, and meets nothing else.
bool IsWithinReach(const PointerEvent& event) {
    const PointerEvent* mouse = event.pointer == Input::MirroredFinger ? Current(Input::MouseFinger) : nullptr;
    return !mouse || mouse->under == event.under;
}

void Grasp(Finger& event) {
    event.canClick = event.pointer != Input::MirroredFinger;
    event.pressed = TargetOf(event);
    if (event.pressed) event.pressedScale = event.pressed->GetTransform().LocalScale();
    Guarded([&] { SendTo(event.pressed, &IPressHandler::OnPointerDown, event); });
    event.dragged = FindHandler<IDragHandler>(event.under);
    if (event.dragged) Guarded([&] { SendTo(event.dragged, &IPotentialDragHandler::OnPotentialDrag, event); });
}

void Press(Finger& event) {
    event.pressPosition = event.position;
    event.pressTime = Time::UnscaledNow() - Time::UnscaledDelta(); // it came since the frame before
    event.under = ObjectAt(event.position);
    if (!IsWithinReach(event)) event.under = {};
    if (event.pressTime - surprise < HandTime) return;
    event.isLeftover = IsLeftover(event);
    if (!event.isLeftover) Grasp(event);
}

// What was grasped may go while it is dragged, as a cell does that leaves its list's view. Then those hear of the drag
// whom it may have passed it on to.
template <class Handler> void SendDrag(Finger& event, void (Handler::*method)(PointerEvent&)) {
    if (SendTo(event.dragged, method, event)) return;
    for (const auto& object : event.above) SendTo(object, method, event);
}

void Drag(Finger& event) {
    if (!event.isDragging) {
        Vector2 way = event.position - event.pressPosition;
        if (event.isLeftover ? Hand::Of(event.pointer).IsPress() : glm::length(way) < Hand::Tremor()) return;
        Vector2 place = std::exchange(event.position, event.pressPosition);
        // He clicks no more, and moves what he sees; what can't be moved he has only clicked with a hasty hand.
        if (event.isLeftover && FindHandler<IDragHandler>(event.under)) {
            event.isLeftover = false;
            Grasp(event);
        }
        if (!event.dragged) return void(event.position = place);
        event.isDragging = true;
        for (SceneObject* next = event.dragged->Parent(); next; next = next->Parent()) event.above.push_back(next);
        event.delta = way;
        Guarded([&] { SendTo(event.dragged, &IBeginDragHandler::OnBeginDrag, event); });
        event.position = place;
    }
    if (!Hand::Of(event.pointer).IsPress()) {
        event.canClick = false;
        // A drag that belongs to somebody else takes the press away from its owner.
        if (event.pressed != event.dragged)
            Guarded([&] { SendTo(std::exchange(event.pressed, {}), &IReleaseHandler::OnPointerUp, event); });
    }
    Guarded([&] { SendDrag(event, &IDragHandler::OnDrag); });
}

void Release(Finger& event) {
    Ref<SceneObject> clicked = FindHandler<IClickHandler>(event.pressed);
    auto isOver = [&](Vector2 place) {
        event.under = ObjectAt(place);
        return clicked && FindHandler<IClickHandler>(event.under) == clicked;
    };
    // What was pressed has followed the hand, or stayed where it was.
    bool isHit = isOver(event.position) || (Hand::Of(event.pointer).IsPress() && isOver(event.pressPosition));
    if (event.pressed) Guarded([&] { SendTo(event.pressed, &IReleaseHandler::OnPointerUp, event); });
    event.canClick &= isHit;
    if (event.canClick) {
        lastOrder = Time::UnscaledNow();
        Guarded([&] { SendTo(clicked, &IClickHandler::OnPointerClick, event); });
    }
    if (event.isDragging) Guarded([&] { SendDrag(event, &IEndDragHandler::OnEndDrag); });
    event.isDragging = false;
    event.pressed = event.dragged = {};
}

void HandleFrame() {
    if (Input::Wheel() != Vector2(0) || !IsAtFirst(Input::MousePosition())) first = {};
    for (const Touch& touch : Input::Touches()) {
        auto& event = pointers[touch.finger];
        if (touch.phase == TouchPhase::Began || !event) {
            event = std::make_shared<Finger>();
            event->pointer = touch.finger;
            event->position = touch.position;
            if (touch.phase == TouchPhase::Began) Press(*event);
            continue;
        }
        auto held = event;
        held->delta = touch.position - held->position;
        held->position = touch.position;
        if (touch.phase == TouchPhase::Moved || (touch.phase == TouchPhase::Ended && touch.movement != Vector2(0)))
            Drag(*held);
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
            held->isCanceled = touch.phase == TouchPhase::Canceled;
            held->canClick &= !held->isCanceled;
            if (held->isCanceled) first = {};
            Release(*held);
            pointers.erase(touch.finger);
        }
    }
    if (Vector2 wheel = Input::Wheel(); wheel != Vector2(0)) {
        PointerEvent event;
        event.position = Input::MousePosition();
        event.wheel = wheel;
        event.under = ObjectAt(event.position);
        Guarded([&] { SendTo(FindHandler<IWheelHandler>(event.under), &IWheelHandler::OnWheel, event); });
    }
    surprise = std::min(surprise, Time::UnscaledNow()); // the frame before has shown it
    if (Input::WasPressed(Key::Back)) {
        lastOrder = Time::UnscaledNow();
        first = {};
    }
}

const bool isHooked = [] {
    Input::OnChanged += [] { HandleFrame(); };
    return true;
}();

}

namespace {

bool IsWithin(const SceneObject* object, const SceneObject* whole) {
    while (object && object != whole) object = object->Parent();
    return object;
}

// What shrinks under a finger can be touched where it was before.
bool IsHit(const Graphic& graphic, Vector2 place) {
    for (const auto& [finger, event] : pointers) {
        if (!event || !event->pressed || !IsWithin(&graphic.Owner(), event->pressed.Get())) continue;
        const Transform& pressed = event->pressed->GetTransform();
        Vector2 middle = pressed.Position();
        place = middle + (place - middle) * Vector2(pressed.LocalScale()) / event->pressedScale;
    }
    return RectOf(graphic).Contains(place);
}

}

Ref<SceneObject> ObjectAt(Vector2 screenPosition) {
    auto camera = Camera::Main();
    if (!camera) return {};
    Vector2 place = camera->ScreenToWorld({screenPosition, 0});
    Canvas::UpdateAll();
    auto canvases = Canvas::All();
    auto key = [](const Canvas* canvas) {
        return std::tuple(canvas->SortingLayer(), canvas->SortingOrder(), -canvas->GetTransform().Position().z);
    };
    // Among equals the newest lies above.
    std::reverse(canvases.begin(), canvases.end());
    std::stable_sort(
        canvases.begin(), canvases.end(), [&](const Canvas* a, const Canvas* b) { return key(a) > key(b); });
    for (Canvas* canvas : canvases) {
        auto raycaster = canvas->GetComponent<Raycaster>();
        if (!canvas->IsOnItsOwn() || !raycaster || !raycaster->IsActiveAndEnabled()) continue;
        const auto& elements = canvas->Elements();
        for (auto element = elements.rbegin(); element != elements.rend(); ++element) {
            Graphic& graphic = *element->graphic;
            // What has faded away as a whole is gone; areas without a colour of their own are there to be touched.
            if (!element->isTouchable || element->alpha <= 0 || !graphic.TakesTouches() ||
                (element->clip && !element->clip->Contains(place)))
                continue;
            // A canvas below, switched off for touches, keeps its elements out of reach.
            if (auto nearest = graphic.Owner().GetComponentAbove<Raycaster>(); !nearest || !nearest->IsEnabled())
                continue;
            if (IsHit(graphic, place)) return &graphic.Owner();
        }
    }
    return {};
}

PointerEvent* Current(int finger) {
    auto found = pointers.find(finger);
    return found == pointers.end() ? nullptr : found->second.get();
}

}

void Interruption::OnEnable() { Pointers::surprise = Pointers::NotSeenYet; }
void Interruption::OnDisable() {
    if (Time::UnscaledNow() - Pointers::lastOrder > Pointers::HandTime) Pointers::surprise = Pointers::NotSeenYet;
}

}

#include "game/gallery/announcer/CircularScrollHorizontal.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/input/Hand.h"

namespace Game {

using Engine::Curve, Engine::PointerEvent, Engine::Tween;

DESCRIBED(BannerScrollSettings)
DESCRIBED(CircularScrollHorizontal)
DESCRIBED(NestedCircularScroll)

void CircularScrollHorizontal::Initialize(std::vector<Card> newCards, std::optional<int> middle) {
    movement.Kill();
    isDragging = false;
    cards = std::move(newCards);
    currentElement = -1;
    dragVelocity = currentTimeBeforeSwitch = 0;
    if (cards.empty()) return;
    currentElement = middle.value_or(static_cast<int>(cards.size()) / 2);
    LayOut(currentElement);
    OnCurrentElementChanged(currentElement);
}

void CircularScrollHorizontal::LayOut(int middle) {
    int count = static_cast<int>(cards.size());
    for (int i = 0; i < count; i++) {
        int steps = (i - middle + count / 2 + count) % count - count / 2;
        cards[i].root->SetAnchoredPosition({Pitch() * static_cast<float>(steps), cards[i].root->AnchoredPosition().y});
    }
}

// The cards may be as wide as the window. A moving row has taken its last step with their new width already, so only
// its destination is still sure.
void CircularScrollHorizontal::OnRectChanged() {
    if (cards.empty()) return;
    int middle = movement.IsAlive() ? destination : currentElement;
    movement.Kill();
    LayOut(middle);
    if (std::exchange(currentElement, middle) != middle) OnCurrentElementChanged(middle);
}

void CircularScrollHorizontal::OnDisable() {
    movement.Kill();
    isDragging = false;
    ResetAutoSwitchTimer();
    if (!cards.empty()) Move(-PlaceOf(FindCentral()));
}

float CircularScrollHorizontal::Pitch() const { return cards.front().root->Size().x + settings->spacing; }

int CircularScrollHorizontal::FindCentral(float afterWay) const {
    float span = Pitch() * static_cast<float>(cards.size());
    auto away = [&](int card) { return std::abs(std::remainder(PlaceOf(card) + afterWay, span)); };
    int central = 0;
    for (int i = 1; i < static_cast<int>(cards.size()); i++)
        if (away(i) < away(central)) central = i;
    return central;
}

void CircularScrollHorizontal::Move(float way) {
    float span = Pitch() * static_cast<float>(cards.size());
    for (const Card& card : cards) {
        Engine::Vector2 place = card.root->AnchoredPosition();
        place.x += way;
        // A card that leaves on one side comes back on the other.
        if (place.x > span / 2)
            place.x -= span;
        else if (place.x < -span / 2)
            place.x += span;
        card.root->SetAnchoredPosition(place);
    }
    OnElementsPositionsChanged(way);
    if (cards.empty()) return; // a listener has taken them away
    if (int central = FindCentral(); std::exchange(currentElement, central) != central)
        OnCurrentElementChanged(central);
}

void CircularScrollHorizontal::Update() {
    // A finger that rests throws nothing.
    if (isDragging && lastDragFrame != Engine::Time::Frame()) dragVelocity = lastDelta = 0;
    if (isDragging) currentSwipeDuration += Engine::Time::Delta();
    if (cards.empty() || isDragging || movement.IsAlive()) return;
    float seconds = Engine::Time::Delta(), speed = std::abs(dragVelocity);
    if (speed > settings->minVelocityToMagnetize) {
        dragVelocity *= std::pow(settings->decelerationRate, seconds * 60);
        Move(dragVelocity * seconds);
    } else if (speed > 0) {
        dragVelocity = 0;
        StartMagnetising();
    } else if (settings->shouldUseAutoSwitch && (currentTimeBeforeSwitch += seconds) >= settings->timeBetweenSwitches) {
        currentTimeBeforeSwitch = 0;
        float sign = settings->direction == HorizontalMovementDirection::Right ? 1.0f : -1.0f;
        StartMovement(sign * Pitch(), Pitch() / settings->switchSpeed, settings->movementCurve, Sides::Stretch);
    }
}

void CircularScrollHorizontal::StartMagnetising() {
    float way = -PlaceOf(FindCentral());
    if (way == 0) return;
    float time = std::clamp(std::abs(way / settings->minVelocityToMagnetize) / settings->magneticVelocityScaler,
        settings->minMagnetisingTime, settings->maxMagnetisingTime);
    StartMovement(way, time, settings->magnetizingCurve, Sides::Follow);
}

void CircularScrollHorizontal::StartMovement(float way, float time, const Curve& curve, Sides sides) {
    movement.Kill();
    destination = FindCentral(way);
    movement =
        Tween::Progress([this, way, last = 0.0f](float t) mutable { Move(way * (t - std::exchange(last, t))); }, time)
            .SetEase(curve)
            .SetTarget(this);
    const BannerScrollSettings& look = *settings;
    for (const Card& card : cards) {
        bool isRight = way > 0;
        if (sides == Sides::Stretch) {
            ScaleSide(card, isRight, look.elementMaxSizeScaleX, look.scaleUpTime, look.scaleUpCurve, look.scaleUpDelay);
            ScaleSide(card, isRight, 1, look.scaleDownTime, look.scaleDownCurveIfAlreadyScaled,
                std::max(time - look.scaleDownTimeBeforeAnimationEnd, 0.0f));
        } else {
            constexpr float startPart = 2;
            float scaling = Engine::Lerp(look.targetScaleTimeByDistance.Evaluate(std::abs(way) / Pitch()),
                look.minScaleDownTime, look.scaleDownTime);
            float scale = Engine::Lerp(
                look.minElementScale, 1, look.targetScaleByDistance.Evaluate(std::abs(way) / card.root->Size().x));
            ScaleSide(
                card, isRight, scale, scaling, look.scaleDownCurveDefault, std::max(time - scaling / startPart, 0.0f));
        }
    }
}

void CircularScrollHorizontal::ScaleSide(
    const Card& card, bool isRight, float scale, float time, const Curve& curve, float delay) const {
    auto side = isRight ? card.scalingRootRight : card.scalingRootLeft;
    if (!side) return;
    auto read = [side] { return side->LocalScale().x; };
    auto write = [side](float x) { side->SetLocalScale({x, side->LocalScale().y, side->LocalScale().z}); };
    Tween::To<float>(read, write, scale, time).SetEase(curve).SetDelay(delay).SetTarget(side);
}

void CircularScrollHorizontal::OnBeginDrag(PointerEvent&) {
    if (cards.empty()) return;
    isDragging = true;
    elementOnSwipeStart = movement.IsAlive() ? destination : currentElement;
    movement.Kill();
    constexpr float downScaleTime = 0.2f;
    for (const Card& card : cards)
        for (bool isRight : {false, true}) {
            if (auto side = isRight ? card.scalingRootRight : card.scalingRootLeft) Tween::KillTarget(side.Get());
            ScaleSide(card, isRight, 1, downScaleTime, Curve::Smooth(), 0);
        }
    currentTimeBeforeSwitch = currentSwipeDuration = dragVelocity = lastDelta = 0;
}

void CircularScrollHorizontal::OnDrag(PointerEvent& event) {
    if (!isDragging) return;
    Move(event.delta.x);
    lastDragFrame = Engine::Time::Frame();
    lastDelta = event.delta.x;
    dragVelocity = lastDelta / std::max(Engine::Time::Delta(), 0.001f);
}

void CircularScrollHorizontal::OnEndDrag(PointerEvent& event) {
    if (!std::exchange(isDragging, false)) return;
    // A quick drag counts as a whole, a slow one by how it ends.
    bool isQuick = currentSwipeDuration <= settings->minSwipeDuration;
    float swipe = isQuick ? Engine::Hand::Of(event.pointer).Stroke().x : lastDelta;
    if (std::abs(swipe) < (isQuick ? settings->minSwipeDelta : settings->maxSwipeDelta)) {
        if (std::abs(dragVelocity) <= settings->minVelocityToMagnetize) {
            dragVelocity = 0;
            StartMagnetising();
        }
        return;
    }

    // The neighbour against the finger's way comes to the middle.
    MoveCards((swipe > 0 ? Pitch() : -Pitch()) - PlaceOf(isQuick ? elementOnSwipeStart : currentElement));
}

// A stroke sideways brings the next card, however long it is and however slowly it ends. Every other turn is for the
// page below.
void CircularScrollHorizontal::OnWheel(PointerEvent& event) {
    if (!event.IsWheelSideways()) {
        Engine::SendTo(Engine::FindHandler<Engine::IWheelHandler>(Owner().Parent()), &IWheelHandler::OnWheel, event);
        return;
    }
    constexpr float pause = 0.3f; // seconds between two strokes
    float now = Engine::Time::UnscaledNow();
    bool goesOn = now - std::exchange(lastStroke, now) < pause;
    if (!goesOn && !IsMoving() && cards.size() > 1) MoveCards(event.wheel.x > 0 ? -Pitch() : Pitch());
}

void CircularScrollHorizontal::MoveCards(float way) {
    float distance = std::abs(way);
    float time =
        std::clamp(distance / settings->switchSpeed, settings->minMagnetisingTime, settings->maxMagnetisingTime);
    dragVelocity = currentTimeBeforeSwitch = 0;
    StartMovement(way, time, settings->movementCurve,
        distance > settings->minDistanceToNotScale ? Sides::Stretch : Sides::Follow);
}

}

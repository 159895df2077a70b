#include "legacy/gui/brimUIScrollView.h"

#include <cmath>

#include "engine/core/Time.h"
#include "legacy/toolkit/Colliders.h"

namespace Modules::Legacy {

DESCRIBED(brimUIScrollView)
DESCRIBED(SimpleScrollBar)

namespace {

float Slowed(float velocity, float step, float slowing) { return velocity * (1 - std::min(step * slowing, 1.0f)); }

}

void brimUIScrollView::DescribeAttributes(Type& type) {
    type.AddMethod("ResetContentPosition", &brimUIScrollView::ResetContentPosition);
    type.AddMethod("Stop", &brimUIScrollView::Stop);
}

void brimUIScrollView::OnEnable() {
    if (backgroundBtn) {
        Listen(backgroundBtn->OnDown, &brimUIScrollView::Down);
        Listen(backgroundBtn->OnUp, &brimUIScrollView::Up);
    }
    Listen(brimUIManager::Instance()->OnInputUpdate, &brimUIScrollView::OverUpdate);
    if (isDown) Interrupt(); // the finger holds the original, not its copy
}

void brimUIScrollView::Stop() {
    isInProgress = (isDown || isInProgress || isSnap) && IsOutside(ContentOffsetValue());
    isDown = isSnap = false;
    swipeVelocity = snapToLimitsVelocity = 0;
}

// The finger has lost it. What snaps goes on as soon as it can, unless it is being destroyed.
void brimUIScrollView::Interrupt() {
    swipeVelocity = 0;
    if (snap && !IsDoomed()) LetGo(true);
    if (!isSnap) Stop();
}

void brimUIScrollView::SetBackgroundBtn(Ref<brimUIItem> value) {
    bool wasEnabled = IsEnabled();
    SetEnabled(false);
    backgroundBtn = value;
    SetEnabled(wasEnabled);
}

void brimUIScrollView::OnApplicationFocus(bool hasFocus) {
    if (!hasFocus) Interrupt();
}

void brimUIScrollView::SetBackgroundBtnEnabled(bool value) {
    if (!backgroundBtn) return;
    backgroundBtn->SetEnabled(value);
    if (auto box = backgroundBtn->GetComponent<BoxCollider>()) box->SetEnabled(value);
}

float brimUIScrollView::ContentOffsetValue() const {
    float place = contentContainer ? contentContainer->LocalPosition()[int(scrollDirection)] : 0;
    return isInverse ? -place : place;
}

void brimUIScrollView::SetContentOffsetValue(float value) {
    if (!contentContainer) return;
    Vector3 place = contentContainer->LocalPosition();
    place[int(scrollDirection)] = isInverse ? -value : value;
    contentContainer->SetLocalPosition(place);
    OnContentPositionChange();
}

Vector2 brimUIScrollView::FingerOnScreen() const {
    Touch last = backgroundBtn->LastTouch();
    // The item hears of a touch later in the frame, and not at all while the finger is beside every item.
    if (brimUIManager::Instance()->IsEnabledInputTouches())
        for (const Touch& touch : Input::Touches())
            if (touch.finger == last.finger) return touch.position;
    return last.position;
}

float brimUIScrollView::PlaceInContent(Vector2 finger) const {
    auto camera = brimUIManager::GetUICameraForControl(Owner());
    if (!camera || !contentContainer) return finger[TouchAxis()];
    float depth = camera->WorldToScreen(backgroundBtn->GetTransform().Position()).z;
    Vector3 place = camera->ScreenToWorld({finger, depth});
    const Transform* around = contentContainer->ParentTransform();
    return (around ? around->ToLocal(place) : place)[TouchAxis()];
}

void brimUIScrollView::Down(brimUIItem& item) {
    if (contentLength <= 0) return;
    Hold(item.LastTouch());
    downOffset = beginOffset;
    swipeVelocity = snapToLimitsVelocity = 0;
    wasAtRest = !isInProgress && !isSnap;
    isInProgress = resetChild = isSnap = false;
    isDown = true;
    constexpr float restingSpeed = 200; // whoever catches a faster list means none of what lies on it
    if (!wasAtRest && std::abs(speed) > restingSpeed) TakePresses();
}

void brimUIScrollView::Hold(const Touch& touch) {
    finger = touch.finger;
    startTouchValue = touch.position[TouchAxis()];
    startPlace = PlaceInContent(touch.position);
    trail = {{0, startPlace}};
    beginOffset = ContentOffsetValue();
}

void brimUIScrollView::TakePresses() {
    if (!std::exchange(resetChild, true)) brimUIManager::Instance()->OverrideClearAllChildrenPresses(backgroundBtn);
}

void brimUIScrollView::Follow(float place, float step) {
    constexpr float memory = 0.1f;
    trail.push_back({trail.back().time + step, place});
    while (trail.size() > 2 && trail.back().time - trail.front().time > memory) trail.erase(trail.begin());
    float seconds = trail.back().time - trail.front().time;
    swipeVelocity = momentum && seconds > 0 ? (place - trail.front().place) / seconds / 60 : 0;
    if (limitedMaxVelocity) swipeVelocity = std::clamp(swipeVelocity, -maxVelocity, maxVelocity);
}

float brimUIScrollView::Drag(float value, float step) {
    // Another finger has taken the background over.
    if (backgroundBtn->LastTouch().finger != finger) Hold(backgroundBtn->LastTouch());
    Vector2 onScreen = FingerOnScreen();
    float place = PlaceInContent(onScreen), moved = place - startPlace;
    // In a popup that has shrunk to nothing there are no places.
    if (!std::isfinite(place)) return value;
    Follow(place, step);
    if (std::abs(onScreen[TouchAxis()] - startTouchValue) > brimUIManager::Instance()->SwipeThreshold()) TakePresses();
    if (isMapScroll) moved *= speedCoof;
    if (!isInProgress) {
        if (std::abs(moved) <= SWIPE_THRESHOLD) return value;
        isInProgress = true;
        beginOffset -= std::copysign(SWIPE_THRESHOLD, moved);
    }
    value = LerpUnclamped(value, moved + beginOffset, Clamp01(INPUT_CHANGE_APPLY_FACTOR));
    if (!IsOutside(value)) return value;
    swipeVelocity = 0;
    float limit = NearestLimit(value), factor = value < Lowest() ? leftLimitFactor : rightLimitFactor;
    return factor > 0.5f ? value - (value - limit) / factor * 0.5f : limit;
}

void brimUIScrollView::LetGo(bool isInterrupted) {
    if (!std::exchange(isDown, false)) return;
    isInProgress = true;
    // A finger that hasn't gone far enough to drag has tapped, and pushes nothing.
    swipeVelocity = resetChild ? swipeVelocity * SWIPE_VELOCITY_FACTOR : 0;
    bool isTap = !resetChild;
    if (snap) {
        // A tap leaves the content where it rested, which may be at an end between two children.
        bool returns = isTap && wasAtRest;
        float destination = returns ? downOffset : CalculateDestinationValue(swipeVelocity);
        snapItem = GetChildForSnap(Mirrored(destination));
        float place = returns || !snapItem ? destination : Mirrored(snapItem->LocalPosition()[TouchAxis()]);
        if (!isTap || (snapItem && std::abs(place - ContentOffsetValue()) >= 0.5f)) {
            if (snapItem && (snapFirstLast || !IsOutside(destination)))
                StartSnap(
                    place, IsOutside(destination) ? std::abs(destination - NearestLimit(destination)) : swipeVelocity);
            OnStartSnap(snapItem);
        }
    }
    // Whoever hears of it may send the content elsewhere.
    if (isTap && !isInterrupted) OnFinishedSnap({});
}

void brimUIScrollView::StartSnap(float place, float velocity) {
    fromSnap = ContentOffsetValue();
    toSnap = place;
    // It comes to rest within the last unit of its way.
    startSnapVelocity = currentSnapVelocity = std::max({std::abs(velocity), std::abs(toSnap - fromSnap), 1.0f});
    swipeVelocity = snapToLimitsVelocity = 0;
    isDown = isInProgress = false;
    isSnap = true;
}

void brimUIScrollView::ScrollTo(Ref<Transform> child, float velocity) {
    if (!child) return;
    snapItem = child;
    StartSnap(Mirrored(child->LocalPosition()[TouchAxis()]), velocity);
    OnStartSnap(child);
}

float brimUIScrollView::CalculateDestinationValue(float velocity) const {
    float value = ContentOffsetValue(), step = brimUITime::DeltaTime();
    if (step <= 0) step = 1 / 60.0f;
    // Content that doesn't slow down would never come to rest.
    for (int steps = 0; steps < 10000 && std::abs(velocity) >= RestingSpeed(IsOutside(value)); steps++) {
        bool wasOutside = IsOutside(value);
        value += step * velocity * scrollSpeed;
        velocity = Slowed(velocity, step, Slowing(wasOutside));
        if (pageSize > 0 && (wasOutside || std::abs(value - downOffset) > float(pageSize)))
            return value - step * velocity * scrollSpeed;
    }
    return value;
}

Ref<Transform> brimUIScrollView::GetChildForSnap(float destination) const {
    Ref<Transform> nearest;
    float shortest = 0;
    if (!contentContainer) return nearest;
    for (SceneObject* child : contentContainer->Owner().Children()) {
        float distance = std::abs(child->GetTransform().LocalPosition()[TouchAxis()] - destination);
        if (child->IsAlive() && child->IsActive() && (!nearest || distance < shortest)) {
            nearest = &child->GetTransform();
            shortest = distance;
        }
    }
    return nearest;
}

float brimUIScrollView::Snap(float step) {
    currentSnapVelocity = Slowed(currentSnapVelocity, step, Slowing(false));
    if (currentSnapVelocity < RestingSpeed(false)) currentSnapVelocity = 0;
    return Lerp(fromSnap, toSnap, 1 - currentSnapVelocity / startSnapVelocity);
}

float brimUIScrollView::Glide(float value, float step) {
    bool isOutside = IsOutside(value);
    if (isOutside && swipeVelocity == 0) {
        float limit = NearestLimit(value);
        value =
            SmoothDamp(value, limit, snapToLimitsVelocity, smoothTime, std::numeric_limits<float>::infinity(), step);
        if (std::abs(snapToLimitsVelocity) >= VELOCITY_FOR_END_MOVE_CONTENT_TO_ONE_OF_LIMITS) return value;
        isInProgress = false;
        snapToLimitsVelocity = 0;
        return limit;
    }
    value += swipeVelocity * step * scrollSpeed;
    swipeVelocity = Slowed(swipeVelocity, step, Slowing(isOutside));
    if (std::abs(swipeVelocity) >= RestingSpeed(isOutside)) return value;
    swipeVelocity = 0;
    isInProgress = IsOutside(value);
    return value;
}

void brimUIScrollView::OverUpdate() {
    float step = brimUITime::DeltaTime(), value = ContentOffsetValue();
    if (step > 0) speed = (value - std::exchange(lastValue, value)) / step;
    // Whoever takes the background away takes it from the finger too.
    if (isDown && !backgroundBtn) LetGo();
    bool hasEnded = false;
    if (isDown) {
        value = Drag(value, step);
        if (!isInProgress) return;
    } else if (isSnap) {
        value = Snap(step);
        isSnap = currentSnapVelocity != 0;
        hasEnded = !isSnap;
    } else if (isInProgress) {
        bool springsBack = swipeVelocity == 0;
        value = Glide(value, step);
        hasEnded = springsBack && !isInProgress && snap && !snapFirstLast;
    } else {
        return;
    }
    SetContentOffsetValue(value);
    // Last of all: whoever hears of it may send the content elsewhere.
    if (hasEnded) OnFinishedSnap(snapItem);
}

void SimpleScrollBar::PlaceBar() {
    if (!scrollView || !beginTransform || !endTransform || !barSprite || !scrollView->ContentContainer() ||
        scrollView->ContentLength() <= 0)
        return;
    Vector3 way = endTransform->Position() - beginTransform->Position(), direction = Normalized(way);
    float width = barSprite->GetBounds().Size().x * barSprite->GetTransform().Scale().x, offset = 0;
    if (scrollView->GetScrollDirection() != ScrollDirection::ByZ)
        offset = -scrollView->ContentContainer()->LocalPosition()[int(scrollView->GetScrollDirection())];
    float part = Clamp01((isInversed ? -offset : offset) / scrollView->ContentLength());
    barSprite->GetTransform().SetPosition(
        beginTransform->Position() + direction * (width / 2 + part * (glm::length(way) - width)));
}

}

#pragma once

#include "legacy/gui/brimUIManager.h"
#include "legacy/toolkit/brimBaseSprite.h"

namespace Modules::Legacy {

ENUMERATION(ScrollDirection, Horizontal, Vertical, ByZ)

// Moves a container along one axis under the finger that holds its background. Let go, the content glides on, springs
// back from beyond its ends, and may come to rest at one of the container's children.
class brimUIScrollView : public Component {
public:
    EventOf<brimUIScrollView> OnContentPositionChange;
    // The child may be missing: after a tap, and in an empty container.
    EventOf<brimUIScrollView, Ref<Transform>> OnStartSnap, OnFinishedSnap;

    float ContentOffsetValue() const;
    void SetContentOffsetValue(float value);
    void ResetContentPosition() { SetContentOffsetValue(0); }
    // Whoever has moved the container himself tells the others so.
    void ContentPositionChangedManually() { OnContentPositionChange(); }
    Ref<Transform> ContentContainer() const { return contentContainer; }
    void SetContentContainer(Ref<Transform> value) { contentContainer = value; }
    // The item on which the finger scrolls.
    void SetBackgroundBtn(Ref<brimUIItem> value);
    float ContentLength() const { return contentLength; }
    void SetContentLength(float value) { contentLength = value; }
    ScrollDirection GetScrollDirection() const { return scrollDirection; }
    bool IsInverse() const { return isInverse; }
    void SetBackgroundBtnEnabled(bool value);
    // Glides to one of the children.
    void ScrollTo(Ref<Transform> child, float velocity);
    // Only what the finger has pulled beyond an end still springs back.
    void Stop();

protected:
    void OnEnable() override;
    void OnDisable() override { Interrupt(); }
    void OnApplicationFocus(bool hasFocus) override;
    virtual void Down(brimUIItem& item);
    virtual void Up(brimUIItem&) { LetGo(); }
    virtual void OverUpdate();
    virtual Ref<Transform> GetChildForSnap(float destination) const;
    // Where the content would come to rest.
    float CalculateDestinationValue(float velocity) const;

private:
    int TouchAxis() const { return scrollDirection == ScrollDirection::Horizontal ? 0 : 1; }
    float Lowest() const { return scrollDirection == ScrollDirection::Horizontal ? -contentLength : 0; }
    float Highest() const { return scrollDirection == ScrollDirection::Horizontal ? 0 : contentLength; }
    bool IsOutside(float value) const { return value < Lowest() || value > Highest(); }
    float NearestLimit(float value) const { return value < Lowest() ? Lowest() : Highest(); }
    float Slowing(bool isOutside) const {
        return isOutside ? TIME_FACTOR_FOR_MOVE_CONTENT_OUTSIDE_LIMITS : TIME_FACTOR_FOR_MOVE_CONTENT_INSIDE_LIMITS;
    }
    float RestingSpeed(bool isOutside) const {
        return isOutside ? VELOCITY_FOR_END_MOVE_CONTENT_OUTSIDE_LIMITS : VELOCITY_FOR_END_MOVE_CONTENT_INSIDE_LIMITS;
    }
    // Leads from an offset to the place in the container that it brings into view, and back.
    float Mirrored(float offset) const { return isInverse ? offset : -offset; }
    Vector2 FingerOnScreen() const;
    // In the units that the content moves by.
    float PlaceInContent(Vector2 finger) const;
    // The content moves with the finger from where both are now.
    void Hold(const Touch& touch);
    void Follow(float place, float step);
    float Drag(float value, float step);
    // From now on the finger drags, and what lies under it is no longer pressed.
    void TakePresses();
    void LetGo(bool isInterrupted = false);
    void Interrupt();
    float Glide(float value, float step);
    float Snap(float step);
    void StartSnap(float place, float velocity);

    Ref<Transform> contentContainer;
    Ref<brimUIItem> backgroundBtn;
    ScrollDirection scrollDirection = ScrollDirection::Vertical;
    float contentLength = 1; // how far it can be scrolled
    bool isInverse = false;
    bool isMapScroll = false; // the content moves `speedCoof` times as far as the finger
    float speedCoof = 0;
    float leftLimitFactor = 1, rightLimitFactor = 1; // how hard it is pulled back at its ends
    bool momentum = true, snap = false;
    bool snapFirstLast = false; // also when the content would have glided beyond its ends
    int pageSize = -1;          // a push moves it no farther, unless negative
    float scrollSpeed = 40, smoothTime = 0.1f;
    bool limitedMaxVelocity = false;
    float maxVelocity = 50;
    float SWIPE_THRESHOLD = 0.02f;          // a finger that moves by fewer pixels rests
    float INPUT_CHANGE_APPLY_FACTOR = 0.5f; // the part of the way to the finger that a frame goes
    float SWIPE_VELOCITY_FACTOR = 1;        // how much of the finger's speed the content keeps when it is let go
    // How much of its speed the content loses in a second, and the speed at which it comes to rest: between its ends,
    // beyond them, and when it has sprung back to one.
    float TIME_FACTOR_FOR_MOVE_CONTENT_INSIDE_LIMITS = 5, TIME_FACTOR_FOR_MOVE_CONTENT_OUTSIDE_LIMITS = 30;
    float VELOCITY_FOR_END_MOVE_CONTENT_INSIDE_LIMITS = 1, VELOCITY_FOR_END_MOVE_CONTENT_OUTSIDE_LIMITS = 1;
    float VELOCITY_FOR_END_MOVE_CONTENT_TO_ONE_OF_LIMITS = 5;

    bool isDown = false, isInProgress = false, isSnap = false;
    int finger = 0;
    bool wasAtRest = false;         // when the finger came
    bool resetChild = false;        // the finger drags
    float speed = 0, lastValue = 0; // of the content, in units a second, and where it was a frame ago
    float swipeVelocity = 0;        // in a 60th of a second
    float snapToLimitsVelocity = 0, startTouchValue = 0, startPlace = 0, beginOffset = 0, downOffset = 0;
    struct TimedPlace {
        float time, place;
    };
    std::vector<TimedPlace> trail; // of the finger, over the last moments
    float fromSnap = 0, toSnap = 0, startSnapVelocity = 1, currentSnapVelocity = 0;
    Ref<Transform> snapItem;
    DESCRIBE(brimUIScrollView, Component, contentContainer, backgroundBtn, scrollDirection, contentLength, isInverse,
        isMapScroll, speedCoof, leftLimitFactor, rightLimitFactor, momentum, snap, snapFirstLast, pageSize, scrollSpeed,
        smoothTime, limitedMaxVelocity, maxVelocity, SWIPE_THRESHOLD, INPUT_CHANGE_APPLY_FACTOR, SWIPE_VELOCITY_FACTOR,
        TIME_FACTOR_FOR_MOVE_CONTENT_INSIDE_LIMITS, TIME_FACTOR_FOR_MOVE_CONTENT_OUTSIDE_LIMITS,
        VELOCITY_FOR_END_MOVE_CONTENT_INSIDE_LIMITS, VELOCITY_FOR_END_MOVE_CONTENT_OUTSIDE_LIMITS,
        VELOCITY_FOR_END_MOVE_CONTENT_TO_ONE_OF_LIMITS, isDown, isInProgress, isSnap, toSnap, swipeVelocity)
    static void DescribeAttributes(Type& type);
};

// Shows where a scroll view stands.
class SimpleScrollBar : public Component, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo&) override { PlaceBar(); }

protected:
    void LateUpdate() override { PlaceBar(); }

private:
    void PlaceBar();
    Ref<brimUIScrollView> scrollView;
    Ref<Transform> beginTransform, endTransform;
    Ref<brimBaseSprite> barSprite;
    bool isInversed = false;
    DESCRIBE(SimpleScrollBar, Component, scrollView, beginTransform, endTransform, barSprite, isInversed)
};

}

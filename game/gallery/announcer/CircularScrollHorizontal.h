#pragma once

#include "engine/animation/Tween.h"
#include "engine/assets/Asset.h"
#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"
#include "ui/scroll/NestedScrollRects.h"

namespace Game {

using Engine::Ref;

ENUMERATION(HorizontalMovementDirection, None, Right, Left)

// How the carousel moves. Ways are reported pixels, times seconds.
class BannerScrollSettings : public Engine::Asset {
public:
    float minVelocityToMagnetize = 0; // slower than this the nearest card comes to the middle
    float minMagnetisingTime = 0.3f, maxMagnetisingTime = 3, magneticVelocityScaler = 5;
    float decelerationRate = 0; // the part of its speed that a thrown carousel keeps in 1/60 s
    float spacing = 0;
    float minSwipeDuration = 0.5f; // of the longest drag that counts as a quick one
    float minSwipeDelta = 50;      // the way of a quick drag that goes on to the next card
    float maxSwipeDelta = 500;     // the last frame's way of a slow one
    Engine::Curve movementCurve, magnetizingCurve;
    bool shouldUseAutoSwitch = false;
    float timeBetweenSwitches = 0, switchSpeed = 0;
    HorizontalMovementDirection direction = HorizontalMovementDirection::None;
    // The cards' sides are stretched on long ways, and follow short ones a little.
    float minDistanceToNotScale = 0, elementMaxSizeScaleX = 0, minElementScale = 0.8f;
    Engine::Curve scaleUpCurve, scaleDownCurveIfAlreadyScaled, scaleDownCurveDefault, targetScaleByDistance,
        targetScaleTimeByDistance;
    float scaleUpDelay = 0, scaleUpTime = 0.2f, scaleDownTimeBeforeAnimationEnd = 0, scaleDownTime = 0,
          minScaleDownTime = 0.1f;
    DESCRIBE(BannerScrollSettings, Engine::Asset, minVelocityToMagnetize, minMagnetisingTime, maxMagnetisingTime,
        magneticVelocityScaler, decelerationRate, spacing, minSwipeDuration, minSwipeDelta, maxSwipeDelta,
        movementCurve, magnetizingCurve, shouldUseAutoSwitch, timeBetweenSwitches, switchSpeed, direction,
        minDistanceToNotScale, elementMaxSizeScaleX, minElementScale, scaleUpCurve, scaleDownCurveIfAlreadyScaled,
        scaleDownCurveDefault, targetScaleByDistance, targetScaleTimeByDistance, scaleUpDelay, scaleUpTime,
        scaleDownTimeBeforeAnimationEnd, scaleDownTime, minScaleDownTime)
};

// A row of cards without end. It follows the finger, brings a card to the middle, and goes on by itself when nobody
// touches it.
class CircularScrollHorizontal : public Engine::Component,
                                 public Engine::IPotentialDragHandler,
                                 public Engine::IBeginDragHandler,
                                 public Engine::IDragHandler,
                                 public Engine::IEndDragHandler,
                                 public Engine::IWheelHandler {
public:
    // The decorations beside a card are stretched while it moves; they may be missing.
    struct Card {
        Ref<Engine::RectTransform> root;
        Ref<Engine::Transform> scalingRootLeft, scalingRootRight;
    };
    Engine::EventOf<CircularScrollHorizontal, int> OnCurrentElementChanged; // tells which card stands in the middle
    Engine::EventOf<CircularScrollHorizontal, float> OnElementsPositionsChanged; // tells how far all cards have moved

    // The card that will stand in the middle is the one in the row's, unless it is told.
    void Initialize(std::vector<Card> cards, std::optional<int> middle = {});
    // Brings a card to the middle.
    void Show(int card) {
        if (card != currentElement) MoveCards(-PlaceOf(card));
    }
    int CurrentElement() const { return currentElement; } // below 0 without cards
    bool IsMoving() const { return isDragging || dragVelocity != 0 || movement.IsAlive(); }
    void ResetAutoSwitchTimer() { currentTimeBeforeSwitch = 0; }

    static constexpr bool MovesHorizontally() { return true; }
    static constexpr bool MovesVertically() { return false; }
    // A press while the cards change is no click: it was meant for the one that is going.
    void OnPotentialDrag(Engine::PointerEvent& event) override { event.canClick &= !movement.IsAlive(); }
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnWheel(Engine::PointerEvent& event) override;

protected:
    void Update() override;
    void OnDisable() override;
    void OnRectChanged() override;

private:
    void LayOut(int middle);
    int FindCentral(float afterWay = 0) const; // the card in the middle, now or when all have moved so far
    float PlaceOf(int card) const { return cards[card].root->AnchoredPosition().x; }
    float Pitch() const;
    void Move(float way);
    void StartMagnetising();
    void MoveCards(float way);
    // What the decorations do meanwhile: stretch and come back, or follow the way a little.
    enum class Sides { Stretch, Follow };
    void StartMovement(float way, float time, const Engine::Curve& curve, Sides sides);
    void ScaleSide(
        const Card& card, bool isRight, float scale, float time, const Engine::Curve& curve, float delay) const;

    Ref<BannerScrollSettings> settings;
    std::vector<Card> cards;
    int currentElement = -1, elementOnSwipeStart = -1;
    int destination = -1; // the card that the running movement brings to the middle
    bool isDragging = false;
    int lastDragFrame = 0;
    float dragVelocity = 0, lastDelta = 0, currentTimeBeforeSwitch = 0, currentSwipeDuration = 0;
    float lastStroke = -1; // when one was last felt
    Engine::Tween movement;
    DESCRIBE(CircularScrollHorizontal, Engine::Component, settings)
};

// A carousel on something that scrolls up and down.
class NestedCircularScroll : public NestedScrollRect<CircularScrollHorizontal> {
    DESCRIBE(NestedCircularScroll, CircularScrollHorizontal)
};

}

#pragma once

#include "legacy/gui/brimUIItem.h"
#include "legacy/toolkit/brimSprite.h"
#include "legacy/toolkit/brimTextMesh.h"
#include "legacy/tweens/Tweener.h"

namespace Modules::Legacy {

// Shows another sprite while its item is held, moves the content down with it, and can blink.
class GUIButtonStateSwitcher : public Component, public ILayoutCellHandler {
public:
    const std::string& NormalSpriteName() const { return normalSpriteName; }
    void SetNormalSpriteName(std::string name);
    const std::string& PressedSpriteName() const { return pressedSpriteName; }
    void SetPressedSpriteName(std::string name) { pressedSpriteName = std::move(name); }
    bool IsPressed() const { return isPressed; }
    // Empty when the button has another sprite.
    Ref<brimSlicedSprite> SlicedSprite() const { return buttonSprite.As<brimSlicedSprite>(); }
    bool IsSlicedSprite() const { return static_cast<bool>(SlicedSprite()); }
    void RepositionForCell(const LayoutCellInfo&) override { dimensions = {}; }

protected:
    void OnEnable() override;
    void OnDisable() override { Restore(); }
    void Update() override;

private:
    void HearItem(); // which may have come later
    void OnDown(brimUIItem& item);
    void OnRelease(brimUIItem& item);
    void Restore();
    void Show(const std::string& name);

    Ref<brimBaseSprite> buttonSprite;
    std::string normalSpriteName, pressedSpriteName, blinkSpriteName;
    float blinkSpeed = 0.5f; // seconds
    Ref<Transform> contentRoot;
    float pressedOffset = 0;
    // What a press changes. A layout may change it again before the release, and is right then.
    struct Change {
        Vector3 before{0}, pressed{0};
        Vector3 Undone(Vector3 now) const { return now == pressed ? before : now; }
        DESCRIBE(Change, (), before, pressed)
    };
    Change contentPlace, spritePlace, dimensions;
    float currentBlinkTime = 0;
    Ref<brimUIItem> heard;
    bool isPressed = false; // or was, when it was copied
    DESCRIBE(GUIButtonStateSwitcher, Component, buttonSprite, normalSpriteName, pressedSpriteName, blinkSpriteName,
        blinkSpeed, contentRoot, pressedOffset, contentPlace, spritePlace, dimensions, isPressed)
};

// Shrinks its object while the item is held and lets it spring back.
class UIButtonScaler : public Component {
public:
    Ref<brimUIItem> MyItem();
    Vector3 LocalScale() const { return GetTransform().LocalScale(); }
    // The collider keeps its size in the world unless it is told to follow.
    void SetLocalScale(Vector3 value);
    void ButtonDown() { Animate(true); }
    void ButtonUp() { Animate(false); }
    bool UseOnReleaseInsteadOfOnUp() const { return useOnReleaseInsteadOfOnUp; }
    bool IsIgnoringTimeScale() const { return isIgnoringTimeScale; }
    void SetIgnoringTimeScale(bool value) { isIgnoringTimeScale = value; }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override {
        HearItem();
        if (!isAnimated) Follow();
    }

private:
    void HearItem(); // which may have come later
    void OnItemDown(brimUIItem&) { ButtonDown(); }
    void OnItemUp(brimUIItem&) { ButtonUp(); }
    // True when somebody else has scaled the object.
    bool HearScale();
    // Once a frame. Where somebody else leaves the object's scale, as a tween does that lets the button grow, it rests
    // from then on. Whoever hides it doesn't leave it there.
    void Follow();
    void Animate(bool isDown);
    Routine Run(bool isDown);
    brimUIItem::ItemEvent& UpEvent() { return useOnReleaseInsteadOfOnUp ? MyItem()->OnRelease : MyItem()->OnUp; }

    Ref<brimUIItem> myItem;
    float downDuration = 0.1f, upDuration = 0.5f;
    Vector3 downScale{0.9f}, upScale{1};
    bool cachedUpScaleOnAwake = true; // it rests at the scale that the object has, not at a given one
    Method downMethod = Method::Linear, upMethod = Method::Linear;
    bool useDownCurve = true, useUpCurve = true;
    Curve downCurve = DefaultCurve(), upCurve = DefaultCurve();
    bool useOnReleaseInsteadOfOnUp = false, isIgnoringTimeScale = false, isScaleBoxCollider = false;
    Vector3 ownScale{0}, givenScale{0};     // as it was set here last, and by others
    Vector3 colliderSize{0}, scaledSize{0}; // at rest, once it is known, and as it was set last
    RoutineHandle animation;
    Ref<brimUIItem> heard;
    bool isAnimated = false;
    DESCRIBE(UIButtonScaler, Component, myItem, downDuration, upDuration, downScale, upScale, cachedUpScaleOnAwake,
        downMethod, upMethod, useDownCurve, useUpCurve, downCurve, upCurve, useOnReleaseInsteadOfOnUp,
        isIgnoringTimeScale, isScaleBoxCollider, ownScale, givenScale, colliderSize, scaledSize)
    static void DescribeAttributes(Type& type);
};

// Counts a text up to a value.
class GUIDynamicCounter : public Component {
public:
    EventOf<GUIDynamicCounter> OnCounterValueChanged, OnCounterValueChangeEnded;
    // An empty prefix or postfix keeps the present one.
    void SetValue(
        double value, bool immediately = false, const std::string& prefix = {}, const std::string& postfix = {});
    std::string CurrentValueString() const;
    const std::string& CurrentPrefixString() const { return prefixString; }
    void SetCurrentPrefixString(std::string value) { prefixString = std::move(value); }
    const std::string& CurrentPostfixString() const { return postfixString; }
    void SetCurrentPostfixString(std::string value) { postfixString = std::move(value); }
    Ref<brimTextMesh> CounterLabel() const { return counterLabel; }

protected:
    void Update() override;

private:
    Ref<brimTextMesh> counterLabel;
    float filterValue = 0.1f; // the part of the way that a frame goes
    bool isRoundCounter = false;
    int roundValue = 5;
    std::string prefixString, postfixString;
    double currentValue = 0, finalValue = 0;
    DESCRIBE(GUIDynamicCounter, Component, counterLabel, filterValue, isRoundCounter, roundValue, prefixString,
        postfixString, currentValue, finalValue)
};

}

#include "legacy/gui/ButtonAnimations.h"

#include <cmath>

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "legacy/gui/SizeSetters.h"
#include "legacy/gui/brimUIManager.h"

namespace Modules::Legacy {

DESCRIBED(GUIButtonStateSwitcher)
DESCRIBED(GUIButtonStateSwitcher::Change)
DESCRIBED(UIButtonScaler)
DESCRIBED(GUIDynamicCounter)

void GUIButtonStateSwitcher::HearItem() {
    if (heard || !(heard = GetComponent<brimUIItem>())) return;
    Listen(heard->OnDown, &GUIButtonStateSwitcher::OnDown);
    Listen(heard->OnRelease, &GUIButtonStateSwitcher::OnRelease);
}

void GUIButtonStateSwitcher::OnEnable() {
    heard = {};
    HearItem();
    Restore();
}

void GUIButtonStateSwitcher::Show(const std::string& name) {
    if (buttonSprite && !name.empty()) buttonSprite->SetSprite(name);
}

void GUIButtonStateSwitcher::SetNormalSpriteName(std::string name) {
    normalSpriteName = std::move(name);
    Show(normalSpriteName);
}

void GUIButtonStateSwitcher::OnDown(brimUIItem&) {
    if (std::exchange(isPressed, true)) return;
    Show(pressedSpriteName);
    auto sliced = SlicedSprite();
    float offset = brimSystem::IsRetina() ? pressedOffset * 2 : pressedOffset, half = std::floor(offset * 0.5f);
    if (contentRoot) {
        Vector3 place = contentRoot->LocalPosition();
        contentPlace = {place, place + Vector3(0, sliced ? half + std::floor(offset * 0.25f) : offset, 0)};
        contentRoot->SetLocalPosition(contentPlace.pressed);
    }
    if (!sliced) return;
    Vector3 place = sliced->GetTransform().LocalPosition(), size(sliced->Dimensions(), 0);
    spritePlace = {place, place + Vector3(0, half, 0)};
    dimensions = {size, size + Vector3(0, offset, 0)};
    sliced->GetTransform().SetLocalPosition(spritePlace.pressed);
    sliced->SetDimensions(Vector2(dimensions.pressed));
}

void GUIButtonStateSwitcher::OnRelease(brimUIItem&) { Restore(); }

void GUIButtonStateSwitcher::Restore() {
    Show(normalSpriteName);
    if (!std::exchange(isPressed, false)) return;
    if (contentRoot) contentRoot->SetLocalPosition(contentPlace.Undone(contentRoot->LocalPosition()));
    auto sliced = SlicedSprite();
    if (!sliced) return;
    sliced->GetTransform().SetLocalPosition(spritePlace.Undone(sliced->GetTransform().LocalPosition()));
    sliced->SetDimensions(Vector2(dimensions.Undone({sliced->Dimensions(), 0})));
}

void GUIButtonStateSwitcher::Update() {
    HearItem();
    currentBlinkTime += Time::Delta();
    if (currentBlinkTime < blinkSpeed || isPressed || blinkSpriteName.empty()) return;
    currentBlinkTime = 0;
    bool isNormal = buttonSprite && buttonSprite->SpriteId() == buttonSprite->GetSpriteIdByName(normalSpriteName);
    Show(isNormal ? blinkSpriteName : normalSpriteName);
}

void UIButtonScaler::DescribeAttributes(Type& type) {
    type.AddMethod("ButtonDown", &UIButtonScaler::ButtonDown);
    type.AddMethod("ButtonUp", &UIButtonScaler::ButtonUp);
}

Ref<brimUIItem> UIButtonScaler::MyItem() {
    if (!myItem) myItem = GetComponent<brimUIItem>();
    return myItem;
}

static bool IsHidden(Vector3 scale) { return std::min(std::abs(scale.x), std::abs(scale.y)) < 0.01f; }

void UIButtonScaler::OnAwake() {
    if (!cachedUpScaleOnAwake) return;
    if (auto setter = GetComponent<ScaleSetter>()) setter->Init();
    // The copy of a button that is pressed rests where the original does.
    if (LocalScale() != ownScale) upScale = givenScale = ownScale = LocalScale();
}

bool UIButtonScaler::HearScale() {
    if (LocalScale() == ownScale) return false;
    givenScale = LocalScale();
    SetLocalScale(givenScale);
    return true;
}

void UIButtonScaler::Follow() {
    if (HearScale() || !cachedUpScaleOnAwake || upScale == givenScale || IsHidden(givenScale)) return;
    upScale = givenScale;
    SetLocalScale(ownScale);
}

void UIButtonScaler::HearItem() {
    if (heard || !(heard = MyItem())) return;
    Listen(heard->OnDown, &UIButtonScaler::OnItemDown);
    Listen(UpEvent(), &UIButtonScaler::OnItemUp);
}

void UIButtonScaler::OnEnable() {
    heard = {};
    HearItem();
    StopRoutine(animation);
    // What it got before is there to stay.
    HearScale();
    Follow();
    isAnimated = false;
    SetLocalScale(givenScale = upScale);
}

void UIButtonScaler::SetLocalScale(Vector3 value) {
    GetTransform().SetLocalScale(value);
    ownScale = value;
    auto box = isScaleBoxCollider ? Ref<BoxCollider>() : GetComponent<BoxCollider>();
    if (!box) return;
    if (colliderSize == Vector3(0))
        colliderSize = brimSystem::IsRetina() ? box->size * 2.0f : box->size;
    else if (box->size != scaledSize) // a layout has given it another one
        colliderSize = box->size;
    box->size = scaledSize =
        value.x == 0 || upScale.x == 0 ? colliderSize : colliderSize * std::abs(upScale.x / value.x);
}

void UIButtonScaler::Animate(bool isDown) {
    StopRoutine(animation);
    HearScale();
    isAnimated = (isDown ? downDuration : upDuration) > 0 && IsActiveAndEnabled();
    if (isAnimated)
        animation = StartRoutine(Run(isDown));
    else
        SetLocalScale(isDown ? downScale : givenScale);
}

Routine UIButtonScaler::Run(bool isDown) {
    // The resting scale may change on the way.
    const Vector3 &to = isDown ? downScale : givenScale, from = LocalScale();
    float seconds = isDown ? downDuration : upDuration;
    for (float elapsed = 0; elapsed < seconds; elapsed += isIgnoringTimeScale ? Time::UnscaledDelta() : Time::Delta()) {
        float progress = ApplyMethod(elapsed / seconds, isDown ? downMethod : upMethod);
        if (isDown ? useDownCurve : useUpCurve) progress = (isDown ? downCurve : upCurve).Evaluate(progress);
        SetLocalScale(glm::mix(from, to, progress));
        co_await NextFrame();
        Follow();
    }
    SetLocalScale(to);
    isAnimated = false;
}

void GUIDynamicCounter::SetValue(
    double value, bool immediately, const std::string& prefix, const std::string& postfix) {
    if (isRoundCounter && roundValue > 0)
        if (double beyond = std::fmod(value, roundValue); beyond >= 1) value += roundValue - beyond;
    if (!prefix.empty()) prefixString = prefix;
    if (!postfix.empty()) postfixString = postfix;
    finalValue = value;
    if (!immediately && value != currentValue) return;
    currentValue = value;
    if (counterLabel) counterLabel->SetText(CurrentValueString());
}

std::string GUIDynamicCounter::CurrentValueString() const {
    return prefixString + Text::Fixed(currentValue, 0) + postfixString;
}

void GUIDynamicCounter::Update() {
    if (currentValue == finalValue) return;
    double before = std::floor(currentValue);
    // The part of the way that a 60th of a second takes, for as long as the frame is.
    double part = 1 - std::pow(1 - filterValue, brimUITime::DeltaTime() * 60);
    currentValue = std::min(currentValue + part * std::abs(finalValue - before), finalValue);
    if (std::floor(currentValue) != before || currentValue == finalValue) {
        if (counterLabel) counterLabel->SetText(CurrentValueString());
        OnCounterValueChanged();
    }
    if (currentValue == finalValue) OnCounterValueChangeEnded();
}

}

#include "ui/controls/Buttons.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Pointers.h"
#include "platform/device/sound/SoundManager.h"

namespace Game {

using Engine::PointerEvent;

DESCRIBED(CustomButton)
DESCRIBED(ButtonPressSettings)
DESCRIBED(ScaleButton)
DESCRIBED(TriggerScaleButton)

static constexpr float SlideDuration = 0.16f;

void CustomButton::OnPointerClick(PointerEvent& event) {
    if (event.isRepeated) return;
    // First, since a listener may switch the button off.
    if (CanInteract()) {
        OnFelt(tapticEventOnClickType);
        if (auto sounds = Modules::General::SoundManager::Instance()) sounds->PlaySound(soundEventOnClickName);
    }
    OnCustomButtonClick();
    Button::OnPointerClick(event);
}

void ScaleButton::OnAwake() {
    CustomButton::OnAwake();
    if (pressCurve.Count() > 0 || releaseCurve.Count() > 0) return;
    pressCurve = ButtonPressSettings::PressCurve();
    releaseCurve = ButtonPressSettings::ReleaseCurve();
}

void ScaleButton::ScaleTo(float scale, float seconds, const Engine::Curve& curve) {
    Engine::Tween::Scale(&GetTransform(), Engine::Vector3(scale), seconds).SetEase(curve);
}

void ScaleButton::OnPointerDown(PointerEvent& event) {
    CustomButton::OnPointerDown(event);
    finger = event.pointer;
    ScaleTo(pressedScale, pressAnimationDuration, pressCurve);
    if (!event.isRepeated) ChangeButtonState(true);
}

void ScaleButton::OnPointerUp(PointerEvent&) {
    ScaleTo(defaultScale, releaseAnimationDuration, releaseCurve);
    ChangeButtonState(false);
}

void ScaleButton::OnDisable() {
    CustomButton::OnDisable();
    auto* event = Engine::Pointers::Current(finger);
    if (!event || event->pressed != &Owner()) return;
    event->canClick = false;
    OnPointerUp(*event);
}

void TriggerScaleButton::OnAwake() {
    ScaleButton::OnAwake();
    isInteractionActive = IsInteractable();
}

void TriggerScaleButton::SetOn(bool value) {
    bool isSeen = isOn != value && Owner().IsActiveInHierarchy();
    isOn = value;
    if (!enabledRoot || !disabledRoot) return;
    slide.Complete();
    enabledRoot->SetActive(value);
    disabledRoot->SetActive(!value);
    auto knob = (value ? enabledRoot : disabledRoot)->Find("Knob"),
         other = (value ? disabledRoot : enabledRoot)->Find("Knob");
    if (isSeen && knob && other)
        slide = Engine::Tween::Move(&knob->GetTransform(), other->GetTransform().LocalPosition(), SlideDuration)
                    .From()
                    .SetEase(Engine::Ease::OutCubic);
}

void TriggerScaleButton::ChangeButtonState(bool isPressed) {
    if (!isInteractionActive || !isPressed || !shouldSwitchStateOnPressed) return;
    SetOn(!isOn);
    isSwitchedByPress = true;
}

void TriggerScaleButton::OnPointerUp(PointerEvent& event) {
    ScaleButton::OnPointerUp(event);
    bool isClick = event.canClick && Engine::FindHandler<Engine::IClickHandler>(event.under) == &Owner();
    if (std::exchange(isSwitchedByPress, false) && !isClick) SetOn(!isOn);
}

}

#pragma once

#include "engine/animation/Curve.h"
#include "engine/animation/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// A button that is felt and heard. A double click presses it once.
class CustomButton : public Engine::Button {
public:
    // A button that can be used was clicked, and the player may feel it.
    static inline Engine::EventOf<CustomButton, TapticEventType> OnFelt;
    // Raised by each click, before the button's own listeners and also while the button can't be used.
    Engine::EventOf<CustomButton> OnCustomButtonClick;

    void OnPointerClick(Engine::PointerEvent& event) override;

private:
    TapticEventType tapticEventOnClickType = TapticEventType::UiButton;
    std::string soundEventOnClickName = "ui_click";
    DESCRIBE(CustomButton, Engine::Button, tapticEventOnClickType, soundEventOnClickName)
};

// How all buttons move under the finger.
class ButtonPressSettings : public Modules::General::ScriptableSingleton<ButtonPressSettings> {
public:
    static const Engine::Curve& ReleaseCurve() { return Instance()->releaseCurve; }
    static const Engine::Curve& PressCurve() { return Instance()->pressCurve; }

private:
    Engine::Curve releaseCurve, pressCurve;
    DESCRIBE(ButtonPressSettings, ScriptableSingleton<ButtonPressSettings>, releaseCurve, pressCurve)
};

// Shrinks while it is pressed. Hidden or switched off under the finger, it is let go without a click.
class ScaleButton : public CustomButton, public Engine::IReleaseHandler {
public:
    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;

protected:
    void OnAwake() override;
    void OnDisable() override;
    virtual void ChangeButtonState(bool /*isPressed*/) {}

private:
    void ScaleTo(float scale, float seconds, const Engine::Curve& curve);

    float pressAnimationDuration = 0.05f, releaseAnimationDuration = 0.2f;
    Engine::Curve pressCurve, releaseCurve; // those of the settings when empty
    float defaultScale = 1, pressedScale = 0.9f;
    int finger = 0; // the last one that pressed it
    DESCRIBE(ScaleButton, CustomButton, pressAnimationDuration, releaseAnimationDuration, pressCurve, releaseCurve,
        defaultScale, pressedScale)
};

// A switch. Its look changes when it is pressed; whoever owns it changes the setting when it is clicked. A finger that
// leaves it before it comes up brings the look back.
class TriggerScaleButton : public ScaleButton {
public:
    void OnPointerUp(Engine::PointerEvent& event) override;

    bool IsOn() const { return isOn; }
    void SetOn(bool value);
    bool IsInteractionActive() const { return isInteractionActive; }
    void SetInteractionActive(bool value) { SetInteractable(isInteractionActive = value); }

protected:
    void OnAwake() override;
    void ChangeButtonState(bool isPressed) override;

private:
    Engine::Tween slide;
    bool shouldSwitchStateOnPressed = true;
    Engine::Ref<Engine::SceneObject> enabledRoot, disabledRoot;
    bool isOn = false, isInteractionActive = true, isSwitchedByPress = false;
    DESCRIBE(TriggerScaleButton, ScaleButton, shouldSwitchStateOnPressed, enabledRoot, disabledRoot, isOn)
};

}

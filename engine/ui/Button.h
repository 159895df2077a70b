#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {

// Calls its listeners when it is pressed and released in the same place, and could be used both times.
class Button : public Component, public IPressHandler, public IClickHandler {
public:
    EventOf<Button> OnClick;

    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);
    // Neither switched off itself nor by a group above it.
    bool CanInteract() const;
    // Shows the button's state in its colour.
    Ref<Graphic> TargetGraphic() const { return targetGraphic; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnEnable() override { ShowState(); }
    virtual void ShowState();

private:
    // A method of a component that the template names; it stays whatever becomes of the listeners.
    Ref<Component> boundTarget;
    std::string boundMethod;
    bool interactable = true, isTooEarly = false; // the press
    Ref<Graphic> targetGraphic;
    float disabledAlpha = 0.5f;
    DESCRIBE(Button, Component, interactable, targetGraphic, disabledAlpha, boundTarget, boundMethod)
};

}

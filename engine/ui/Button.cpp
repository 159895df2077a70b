/*
 * Turns a press and the click that follows into a call of the bound method and then of the
 * listeners. The press notes whether the button was usable at that moment, and the click consumes
 * that note.
 */
#include "engine/ui/Button.h"

#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/ui/Canvas.h"

namespace Engine {

DESCRIBED(Button)

void Button::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    ShowState();
}

bool Button::CanInteract() const {
    if (!interactable || !IsActiveAndEnabled()) return false;
    for (const auto& group : Owner().GetComponentsAbove<CanvasGroup>())
        if (group->IsEnabled() && !group->IsInteractable()) return false;
    return true;
}

void Button::ShowState() {
    if (targetGraphic) targetGraphic->SetStateAlpha(interactable ? 1 : disabledAlpha);
}

void Button::OnPointerDown(PointerEvent&) { isTooEarly = !CanInteract(); }

void Button::OnPointerClick(PointerEvent& event) {
    // The exchange is reached for the left button alone; it clears the mark, so a press that came
    // too early spoils one click.
    if (event.button != PointerButton::Left || std::exchange(isTooEarly, false) || !CanInteract()) return;
    if (boundTarget && !boundMethod.empty()) {
        const Type* type = Type::Of(*boundTarget);
        if (auto method = type ? type->FindMethod(boundMethod) : nullptr)
            method(boundTarget.Get());
        else
            Log::Error("Button '" + Name() + "': there is no method '" + boundMethod + "' to call.");
    }
    OnClick();
}

}

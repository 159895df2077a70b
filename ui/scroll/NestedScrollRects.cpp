#include "ui/scroll/NestedScrollRects.h"

#include "engine/animation/Tween.h"
#include "ui/controls/Buttons.h"

namespace Game {

DESCRIBED(ScrollRectEx)
DESCRIBED(DynamicScrollRectEx)

void DynamicScrollRectEx::OnPotentialDrag(PointerEvent& event) {
    RouteToParents(*this, &Engine::IPotentialDragHandler::OnPotentialDrag, event);
    ScrollRect::OnPotentialDrag(event);
}
void DynamicScrollRectEx::OnBeginDrag(PointerEvent& event) {
    ScaleTo(1);
    RouteToParents(*this, &Engine::IBeginDragHandler::OnBeginDrag, event);
}
void DynamicScrollRectEx::OnDrag(PointerEvent& event) { RouteToParents(*this, &Engine::IDragHandler::OnDrag, event); }
void DynamicScrollRectEx::OnEndDrag(PointerEvent& event) {
    RouteToParents(*this, &Engine::IEndDragHandler::OnEndDrag, event);
}

void DynamicScrollRectEx::ScaleTo(float scale) {
    constexpr float pressSeconds = 0.05f, releaseSeconds = 0.2f;
    bool isPressed = scale < 1;
    Engine::Tween::Scale(&GetTransform(), Engine::Vector3(scale), isPressed ? pressSeconds : releaseSeconds)
        .SetEase(isPressed ? ButtonPressSettings::PressCurve() : ButtonPressSettings::ReleaseCurve());
}

}

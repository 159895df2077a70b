#include "game/spare/FlyingFragmentItem.h"

#include "engine/ui/Layout.h"

namespace Game {

DESCRIBED(FlyingFragmentItem)

void FlyingFragmentItem::StartHideSequence(Engine::Vector2 target, float seconds) {
    Fly(GetTransform().ToLocal({target, 0}), 0, seconds);
}

void FlyingFragmentItem::Fly(Engine::Vector3 place, float visibility, float seconds) {
    auto group = moveTransform->Owner().NeedComponent<Engine::CanvasGroup>();
    Engine::Vector3 start = moveTransform->LocalPosition();
    float before = group->Alpha();
    flight.Kill();
    flight = Engine::Tween::Progress(
        [=, this](float t) {
            moveTransform->SetLocalPosition(start + (place - start) * t);
            group->SetAlpha(Engine::Lerp(before, visibility, t));
        },
        seconds)
                 .SetTarget(this);
}

void FlyingFragmentItem::OnDisable() {
    flight.Kill();
    moveTransform->SetLocalPosition({0, 0, 0});
    moveTransform->Owner().NeedComponent<Engine::CanvasGroup>()->SetAlpha(1);
}

void SetScrollerActive(TorvikScroller& scroller, bool value) {
    auto rect = scroller.ScrollRect();
    if (auto row = rect->Content()->GetComponent<Engine::LinearLayoutGroup>()) row->SetEnabled(value);
    rect->SetEnabled(value);
    scroller.SetEnabled(value);
}

}

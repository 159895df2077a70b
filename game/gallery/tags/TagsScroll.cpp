#include "game/gallery/tags/TagsScroll.h"

namespace Game {

using Engine::Clamp01;

DESCRIBED(CategoriesSwitchSettings)
DESCRIBED(TagsScroll)

void TagsScroll::OnEnable() {
    Listen(tagsScrollHandler->OnDragStateChanged, &TagsScroll::TagsScrollHandler_OnDragStateChanged);
    Listen(tagsScroll->OnValueChanged, &TagsScroll::AskForTagCheck);
}

void TagsScroll::Update() {
    isGliding = movement.IsAlive();
    CenterStrip();
    ShowWhetherMoreFollow();
    if (shouldCheckActiveTagPosition && ActiveTagButton && !movement.IsAlive() && !tagsScroll->IsDragging())
        CheckActiveTagPosition();
}

// Few tags stand in the middle of the bar, many take all the room beside its button.
void TagsScroll::CenterStrip() {
    if (!centersFewTags) return;
    auto& strip = Engine::RectOf(*this);
    float button = -strip.OffsetMax().x, left = strip.OffsetMin().x, content = tagsScroll->Content()->Size().x;
    float wanted = content <= strip.Size().x + left - button ? button : 0;
    if (content > 0 && left != wanted) strip.SetOffsetMin({wanted, 0});
}

void TagsScroll::ShowWhetherMoreFollow() {
    if (!fade) return;
    float room = tagsScroll->Content()->Size().x - tagsScroll->Viewport().Size().x;
    fade->SetActive(room * (1 - tagsScroll->NormalizedPosition(0)) > 1);
}

// A finger on the strip ends whatever the strip does by itself.
void TagsScroll::TagsScrollHandler_OnDragStateChanged(bool isDragging) {
    if (isDragging)
        movement.Kill();
    else
        shouldCheckActiveTagPosition = true;
}

// A tag that is too wide for the room between the lines would be sent from one to the other for ever.
void TagsScroll::AskForTagCheck(Engine::Vector2) {
    if (!isGliding) shouldCheckActiveTagPosition = true;
}

void TagsScroll::MoveTo(float normalizedPosition, float seconds, const Engine::Curve& curve) {
    movement.Kill();
    isGliding = true;
    tagsScroll->StopMovement();
    auto scroll = tagsScroll;
    movement = Engine::Tween::To<float>([scroll] { return scroll->NormalizedPosition(0); },
        [scroll](float value) { scroll->SetNormalizedPosition(value, 0); }, Clamp01(normalizedPosition), seconds)
                   .SetEase(curve)
                   .SetTarget(this);
}

void TagsScroll::ChooseElement(int index, Pace pace) {
    CenterStrip();
    float view = tagsScroll->Viewport().Size().x, content = tagsScroll->Content()->Size().x;
    if (content <= view) return;
    // The tag's place, from the strip's left end.
    float middle = Tabs[index]->Rect().LocalPosition().x - tagsScroll->Content()->GetRect().x;
    float target = (middle - view / 2) / (content - view);
    if (pace == Pace::AtOnce)
        tagsScroll->SetNormalizedPosition(Clamp01(target), 0);
    else
        MoveTo(target, SwitchSettings->SwitchDuration(), SwitchSettings->SwitchCurve());
}

void TagsScroll::CheckActiveTagPosition() {
    float speed = std::abs(tagsScroll->Velocity().x);
    if (speed >= maxVelocityToCHeckPosition) return;
    if (speed < 0.001f) shouldCheckActiveTagPosition = false;

    auto corners = tagsScroll->Viewport().WorldCorners();
    float leftBorder = corners[0].x, rightBorder = corners[2].x;
    float middle = ActiveTagButton->Rect().Position().x, width = ActiveTagButton->Rect().Size().x,
          left = middle - width / 2, right = middle + width / 2;
    auto isCutBy = [&](float line) { return left + 1 < line && line + 1 < right; };
    bool isCutRight = isCutBy(rightBorder - activeTagOffset), isCutLeft = isCutBy(leftBorder + activeTagOffset);
    float room = tagsScroll->Content()->Size().x - tagsScroll->Viewport().Size().x;
    if ((!isCutRight && !isCutLeft) || room <= 0) return;
    // Where the strip goes for the tag to come in, or to leave.
    auto moved = [&](float tagShift) { return tagsScroll->NormalizedPosition(0) - tagShift / room; };
    float in = moved(isCutRight ? rightBorder - activeTagOffset - width / 5 - right
                                : leftBorder + activeTagOffset + width / 5 - left),
          out = moved(isCutRight ? rightBorder - left : leftBorder - right);
    bool isMostlyIn = isCutRight ? middle < rightBorder : middle > leftBorder, canLeave = out == Clamp01(out);
    shouldCheckActiveTagPosition = false;
    MoveTo(isMostlyIn || !canLeave ? in : out, tagsMovementTime, tagsMovementCurve);
}

}

#include "game/spare/ScrollVariants.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/ui/DebugGui.h"

namespace Game {

DESCRIBED(CustomScrollRectHorizontal)
DESCRIBED(ScrollCustomRectEx)
DESCRIBED(TimedScrollRectHandler)
DESCRIBED(ScrollViewContent)

static std::string InBrackets(Vector2 value) {
    return "(" + Engine::Text::Fixed(value.x, 1) + ", " + Engine::Text::Fixed(value.y, 1) + ")";
}

void CustomScrollRectHorizontal::UpdateScroll(Vector2 targetDelta) {
    if (!content) return;
    content->SetLocalPosition({targetDelta, content->LocalPosition().z});
    // A listener that moves the content itself, to keep it within limits, hears only of what it has changed.
    bool hasMoved = glm::distance(targetDelta, std::exchange(lastTold, targetDelta)) > 0.01f;
    if (!hasMoved && isTelling) return;
    bool wasTelling = std::exchange(isTelling, true);
    TellMoved();
    isTelling = wasTelling;
}

void CustomScrollRectHorizontal::OnDebugGui() {
    Engine::DebugGui::Label({10, 110, 400, 100}, "Min = " + InBrackets(CurrentDelta()),
        {.fontSize = 50, .color = Engine::Color{1, 0, 0, 1}});
}

void TimedScrollRectHandler::OnBeginDrag(PointerEvent& event) {
    ScrollRectHandler::OnBeginDrag(event);
    lastTouchDuration = 0;
}

void TimedScrollRectHandler::Update() {
    if (IsDragging()) lastTouchDuration += Engine::Time::Delta();
}

void ScrollViewContent::OnRectChanged() {
    if (!rectTransform) return;
    std::string name = Owner().Parent() ? Owner().Parent()->Name() : Owner().Name();
    Engine::Log::Information(name + ": " + InBrackets(rectTransform->SizeDelta()));
}

}

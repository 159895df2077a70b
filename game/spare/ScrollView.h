#pragma once

#include <array>
#include <functional>

#include "engine/core/Routine.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace Game {

// Moves its content with the finger, lets it glide afterwards and draws it back where it belongs. A finger that begins
// in a direction in which the view doesn't move is left to the view around it.
class ScrollView : public Engine::Component,
                   public Engine::IBeginDragHandler,
                   public Engine::IDragHandler,
                   public Engine::IEndDragHandler {
public:
    // Where a glide that would end at this place ends instead.
    std::function<Engine::Vector2(Engine::Vector2)> Snapping;

    void Set(Engine::Ref<Engine::SceneObject> newContent, Engine::Ref<Engine::SceneObject> area,
        Engine::Vector2 directions) {
        content = newContent;
        workingArea = area;
        axis = directions;
    }
    void SetParent(Engine::Ref<ScrollView> value) { parent = value; }
    Engine::RectTransform& Content() const { return Engine::RectOf(*content); }
    bool Horizontal() const { return axis.x != 0; }
    bool Vertical() const { return axis.y != 0; }
    void Stop();
    // Lets the content go back to its limits; a finger that holds it has no more hold.
    void Correct();
    // These move to a place within a second; a hidden view is there at once.
    void GoToPosition(Engine::Vector2 target);
    void ScrollTo(float position);
    void ResetContentPosition() { GoToPosition(MaxOffset()); }

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    void Update() override;
    // Whoever is hidden under a finger has lost it.
    void OnDisable() override { Correct(); }

private:
    // In the parent, where (0, 0) is its pivot: the working area's middle.
    Engine::Vector2 Place() const { return Engine::Vector2(Content().LocalPosition()); }
    void SetPlace(Engine::Vector2 value) { Content().SetLocalPosition({value, 0}); }
    void Begin();
    void Move(Engine::Vector2 way);
    void End();
    Engine::Routine Travel(Engine::Vector2 target);
    Engine::Vector2 MaxOffset() const;
    void ClampPosition();

    Engine::Ref<ScrollView> parent;
    Engine::Ref<Engine::SceneObject> content, workingArea;
    Engine::Vector2 axis{0, 1}; // 1 for the directions in which it moves
    float inertia = 1, elasticity = 100, elasticityFactor = 1;

    Engine::Ref<ScrollView> moving; // this view, or the one around it that has taken the current drag
    int pointer = 0;
    Engine::Vector2 finger{0}; // in the world
    float lastMoveTime = 0;
    std::array<Engine::Vector2, 5> lastMoves{};
    std::size_t lastIdx = 0;
    bool isDragging = false;
    float elasticityValue = 0, inertiaProgress = 1;
    Engine::Vector2 inertiaStartPos{0}, inertiaDelta{0};
    DESCRIBE(ScrollView, Engine::Component, parent, content, workingArea, axis, inertia, elasticity, elasticityFactor)
};

}

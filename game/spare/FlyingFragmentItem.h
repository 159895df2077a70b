#pragma once

#include "engine/animation/Tween.h"
#include "game/play/layers/FragmentItem.h"

namespace Game {

// A layer's number that can leave the strip: it flies to a place in the world while it fades, and comes back.
class FlyingFragmentItem : public FragmentItem {
public:
    void StartHideSequence(Engine::Vector2 target, float seconds);
    void StartShowSequence(float seconds) { Fly({0, 0, 0}, 1, seconds); }

protected:
    void OnDisable() override; // the cell's next number is at home

private:
    void Fly(Engine::Vector3 place, float visibility, float seconds);
    Engine::Tween flight;
    DESCRIBE(FlyingFragmentItem, FragmentItem)
};

// Switched off, a strip stands still with all its cells.
void SetScrollerActive(TorvikScroller& scroller, bool value);

}

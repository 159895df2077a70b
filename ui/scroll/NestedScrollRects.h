#pragma once

#include <cmath>
#include <set>

#include "ui/scroll/CustomScrollRect.h"

namespace Game {

// Hands an event to every component above this one's object that handles its kind, the nearest object first.
template <class Handler>
void RouteToParents(const Engine::Component& from, void (Handler::*method)(PointerEvent&), PointerEvent& event) {
    std::vector<Ref<Engine::SceneObject>> ancestors;
    for (auto* ancestor = from.Owner().Parent(); ancestor; ancestor = ancestor->Parent()) ancestors.push_back(ancestor);
    for (const auto& ancestor : ancestors) Engine::SendTo(ancestor, method, event);
}

// A scroll rect inside others. At the start of each drag it decides whether the drag is its own or goes to those around
// it: a drag across its axis goes to them.
template <class Base> class NestedScrollRect : public Base {
public:
    void OnPotentialDrag(PointerEvent& event) override {
        RouteToParents(*this, &Engine::IPotentialDragHandler::OnPotentialDrag, event);
        Base::OnPotentialDrag(event);
    }
    void OnBeginDrag(PointerEvent& event) override {
        routedFingers.erase(event.pointer);
        if (BelongsToParents(event)) {
            routedFingers.insert(event.pointer);
            RouteToParents(*this, &Engine::IBeginDragHandler::OnBeginDrag, event);
        } else {
            BeginOwnDrag(event);
        }
    }
    void OnDrag(PointerEvent& event) override {
        if (routedFingers.contains(event.pointer))
            RouteToParents(*this, &Engine::IDragHandler::OnDrag, event);
        else
            OwnDrag(event);
    }
    void OnEndDrag(PointerEvent& event) override {
        if (routedFingers.erase(event.pointer) > 0)
            RouteToParents(*this, &Engine::IEndDragHandler::OnEndDrag, event);
        else
            EndOwnDrag(event);
    }

protected:
    bool IsRouted(const PointerEvent& event) const { return routedFingers.contains(event.pointer); }
    virtual bool BelongsToParents(const PointerEvent& event) const {
        float x = std::abs(event.delta.x), y = std::abs(event.delta.y);
        return (!this->MovesHorizontally() && x > y) || (!this->MovesVertically() && x < y);
    }
    virtual void BeginOwnDrag(PointerEvent& event) { Base::OnBeginDrag(event); }
    virtual void OwnDrag(PointerEvent& event) { Base::OnDrag(event); }
    virtual void EndOwnDrag(PointerEvent& event) { Base::OnEndDrag(event); }

private:
    std::set<int> routedFingers; // whose drags belong to the parents
};

class ScrollRectEx : public NestedScrollRect<Engine::ScrollRect> {
    DESCRIBE(ScrollRectEx, Engine::ScrollRect)
};

// A button in a list, which every drag scrolls.
class DynamicScrollRectEx : public Engine::ScrollRect,
                            public Engine::IPressHandler,
                            public Engine::IReleaseHandler,
                            public Engine::IClickHandler {
public:
    Engine::EventOf<DynamicScrollRectEx> OnClick;

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerDown(PointerEvent&) override { ScaleTo(pressedScale); }
    void OnPointerUp(PointerEvent&) override { ScaleTo(1); }
    void OnPointerClick(PointerEvent&) override { OnClick(); }

private:
    void ScaleTo(float scale);
    float pressedScale = 0.96f;
    DESCRIBE(DynamicScrollRectEx, Engine::ScrollRect, pressedScale)
};

}

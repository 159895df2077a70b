#pragma once

#include "engine/ui/Layout.h"
#include "game/board/Polygon.h"
#include "ui/scroll/NestedScrollRects.h"
#include "ui/scroll/TorvikScroller.h"

namespace Game {

// A cell from which something can be dragged out upwards. All other drags scroll what the cell lies in, until the
// finger leaves it upwards after all; the cell itself never scrolls.
class ScrollRectExCustom : public ScrollRectEx {
public:
    static constexpr float DragAngle = 70; // degrees from straight up

    Engine::EventOf<ScrollRectExCustom, PointerEvent&> OnBeginDragFromScroll, OnDraggedFromScroll, OnEndDragFromScroll;

    void OnDrag(PointerEvent& event) override;

protected:
    bool BelongsToParents(const PointerEvent& event) const override;
    void BeginOwnDrag(PointerEvent& event) override { OnBeginDragFromScroll(event); }
    void OwnDrag(PointerEvent& event) override { OnDraggedFromScroll(event); }
    void EndOwnDrag(PointerEvent& event) override { OnEndDragFromScroll(event); }

private:
    DESCRIBE(ScrollRectExCustom, ScrollRectEx)
};

// A cell of the tray with its piece.
class PolygonScrollItem : public TorvikScrollerCellView {
public:
    static inline Engine::EventOf<PolygonScrollItem, PolygonScrollItem&> OnNeedUpdate; // the cell's entry has changed
    void RefreshCellView() override { OnNeedUpdate(*this); }

    // The old piece goes back to its pool, unless it has left the cell.
    void SetData(std::shared_ptr<Game::PolygonData> data);
    void RemovePolygon();
    Engine::Ref<Game::Polygon> Polygon() const { return polygon; }
    const std::shared_ptr<Game::PolygonData>& PolygonData() const { return polygonData; }

    Engine::Transform& ContentRoot() const { return *contentRoot; }
    Engine::Transform& PolygonParent() const { return *scaleTransform; } // scaled by the tray
    Engine::Transform& MainRoot() const { return *mainRoot; }            // glides to the cell when the row changes
    // Where the cell lies in the row, and where it is seen while it glides there, in units of the world.
    void SetWidth(float value) { GetComponent<Engine::LayoutElement>()->SetPreferredSize(0, value); }
    float WorldX() const { return GetTransform().Position().x; }
    float SeenX() const { return mainRoot->Position().x; }
    float SlideOffset = 0;    // how far from its place it set out
    float RestOffset = 0;     // how far from it it comes to rest, while a piece beside it is held
    bool ComesAround = false; // it doesn't glide past the others but sinks there and rises here
    void Glide(float t);      // so far on its way, from 0 to 1

private:
    Engine::Ref<Engine::Transform> contentRoot, scaleTransform, polygonParent, mainRoot;
    std::shared_ptr<Game::PolygonData> polygonData;
    Engine::Ref<Game::Polygon> polygon;

    DESCRIBE(PolygonScrollItem, TorvikScrollerCellView, contentRoot, scaleTransform, polygonParent, mainRoot)
};

// A cell from which the piece can be dragged: a drag upwards takes it out, every other one scrolls the tray.
class PolygonScrollItemDrag : public PolygonScrollItem {
public:
    Engine::Callback<void(Engine::PointerEvent&, PolygonScrollItemDrag&)> OnItemDragBegin;

protected:
    void OnEnable() override;

private:
    void HearBegin(Engine::PointerEvent& event);

    Engine::Ref<ScrollRectExCustom> scrollRectExCustom;

    DESCRIBE(PolygonScrollItemDrag, PolygonScrollItem, scrollRectExCustom)
};

}

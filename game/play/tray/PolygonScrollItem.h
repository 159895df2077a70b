#pragma once

#include "game/board/Polygon.h"
#include "ui/scroll/NestedScrollRects.h"

namespace Game {

// A cell of the tray with its piece. A drag upwards takes the piece out, every other one scrolls the tray.
class PolygonScrollItemDrag : public Engine::Component {
public:
    std::function<void(Engine::PointerEvent&, PolygonScrollItemDrag&)> OnItemDragBegin;

    // The old piece goes back to its pool, unless it has left the cell.
    void SetData(std::shared_ptr<Game::PolygonData> data);
    void RemovePolygon();
    Engine::Ref<Game::Polygon> Polygon() const { return polygon; }
    const std::shared_ptr<Game::PolygonData>& PolygonData() const { return polygonData; }

    Engine::Transform& ContentRoot() const { return *contentRoot; }
    Engine::Transform& PolygonParent() const { return *scaleTransform; } // scaled by the tray
    Engine::Transform& MainRoot() const { return *mainRoot; }            // moved when the row changes
    // Where the cell lies in the row, in units of the world.
    float WorldX() const { return mainRoot->Position().x; }

protected:
    void OnEnable() override;

private:
    void HearBegin(Engine::PointerEvent& event);

    Engine::Ref<Engine::Transform> contentRoot, scaleTransform, polygonParent, mainRoot;
    Engine::Ref<ScrollRectExCustom> scrollRectExCustom;
    std::shared_ptr<Game::PolygonData> polygonData;
    Engine::Ref<Game::Polygon> polygon;

    DESCRIBE(PolygonScrollItemDrag, Engine::Component, contentRoot, scaleTransform, polygonParent, mainRoot,
        scrollRectExCustom)
};

}

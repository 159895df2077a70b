#pragma once

#include "game/play/tray/PolygonsScrollViewDrag.h"

// Other ways to fill and to use a tray. The game's own tray needs none of them.
namespace Game {

// Binds the cell beside it to a piece when the row sends it a number, in place of a tray that provides the pieces.
class PolygonsDragAndDropCallback : public Engine::Component, public IScrollCellIndex {
public:
    static inline Engine::EventOf<PolygonsDragAndDropCallback, PolygonScrollItem&> OnItemCreated, OnItemRemoved;

    void ScrollCellIndex(int index) override;
    void ScrollCellReturn() override;

private:
    Engine::Ref<PolygonScrollItem> polygonScrollItem;
    DESCRIBE(PolygonsDragAndDropCallback, Engine::Component, polygonScrollItem)
};

// Keeps the pieces of every layer in store and takes them out one after the other.
class PolygonsScrollViewCategories : public PolygonsScrollView {
public:
    std::map<int, PolygonsData> polygonDatasByLayers;
    // The layer's next piece, or nothing when it has none.
    std::shared_ptr<PolygonData> CreateNextPolygon(int layer);

private:
    DESCRIBE(PolygonsScrollViewCategories, PolygonsScrollView)
};

class PolygonsScrollViewCategoriesDrag : public PolygonsScrollViewDrag {
    DESCRIBE(PolygonsScrollViewCategoriesDrag, PolygonsScrollViewDrag)
};

}

#pragma once

#include "engine/ui/Graphic.h"
#include "game/play/tray/PolygonsScrollViewDrag.h"
#include "game/spare/SpindraVariants.h"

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

// Lets the content of the cell beside it shrink away and grow to its full size again. Times are seconds.
class PolygonScrollItemHiding : public Engine::Component {
public:
    void Hide(Engine::Action whenHidden, float duration);
    void Show(Engine::Action whenShown = {});
    Engine::Color ShadowColor() const { return shadowSprite ? shadowSprite->GetColor() : Engine::Color::Clear; }
    void SetShadowColor(Engine::Color value) {
        if (shadowSprite) shadowSprite->SetColor(value);
    }

protected:
    void OnDisable() override; // the cell's next piece is there as a whole

private:
    void ScaleContent(float scale, float duration, Engine::Action whenDone);

    Engine::Ref<PolygonScrollItem> polygonScrollItem;
    Engine::Ref<Engine::Graphic> shadowSprite;
    float hidingStartDelay = 0.25f, hidingDuration = 0.25f;
    Engine::Curve hidingCurve = Engine::Curve::Smooth();
    DESCRIBE(PolygonScrollItemHiding, Engine::Component, polygonScrollItem, shadowSprite, hidingStartDelay,
        hidingDuration, hidingCurve)
};

// Keeps the pieces of every layer in store and takes them out one after the other.
class PolygonsScrollViewCategories : public PolygonsScrollView {
public:
    std::map<int, PolygonsData> polygonDatasByLayers;
    // The layer's next piece, or nothing when it has none.
    std::shared_ptr<PolygonData> CreateNextPolygon(int layer);
    DESCRIBE(PolygonsScrollViewCategories, PolygonsScrollView)
};

class PolygonsScrollViewCategoriesDrag : public PolygonsScrollViewDrag {
    DESCRIBE(PolygonsScrollViewCategoriesDrag, PolygonsScrollViewDrag)
};

}

#pragma once

#include "game/pictures/ArtworkCollection.h"
#include "ui/scroll/CustomScrollRect.h"
#include "ui/scroll/TorvikScroller.h"

namespace Game {

using GalleryArtworks = std::vector<GalleryArtwork>;

// What a page wants to see in its grid.
struct DynamicScrollInfo {
    GalleryArtworks descriptions;
    Vector2 startDelta{0}; // where the grid begins
    bool isDirty = false;  // the rows are made anew

    DynamicScrollInfo() = default;
    explicit DynamicScrollInfo(GalleryArtworks descriptions) : descriptions(std::move(descriptions)) {}
};

// A cell of the grid that shows a row of pictures.
class IArtworksRow : public Engine::Interface {
public:
    // The last row may have fewer pictures than columns.
    virtual void SetData(const GalleryArtworks& artworks, int columns) = 0;
};

// Cuts a list of pictures into the rows of a grid, with as many columns as fit into the window.
class DynamicScrollController : public Engine::Component, public ITorvikScrollerDelegate {
public:
    static constexpr float RowHeight = 514, UsualWidth = 1040;

    // The rows stay as they are unless it is the first time or a reload is asked for.
    void Init(const DynamicScrollInfo& scrollInfo, bool isNeedReload);
    int GetNumberOfCells(TorvikScroller&) override { return static_cast<int>(artworksDescriptions.size()); }
    float GetCellViewSize(TorvikScroller&, int) override { return RowHeight; }
    Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int dataIndex, int cellIndex) override;

    int Columns() const { return columns; }
    // Cuts the rows anew when another number of columns fits, and tells whether it did.
    bool FitColumns();

private:
    int FittingColumns() const;
    void CutIntoRows();

    Ref<TorvikScroller> masterScroller;
    Ref<Engine::SceneObject> masterCellViewPrefab;
    int itemsPerRow = 2; // at the usual width; a wider window has more
    int columns = 2;
    GalleryArtworks pictures;
    std::vector<GalleryArtworks> artworksDescriptions; // the rows
    bool isInitialize = false;
    DESCRIBE(DynamicScrollController, Engine::Component, masterScroller, masterCellViewPrefab, itemsPerRow)
};

// The grid of pictures on a gallery page. It scrolls with the custom scroll rect beside it.
class DynamicScroll : public TorvikScroller {
public:
    static constexpr float MinContainerHeight = 2530;

    void Initialize(const DynamicScrollInfo& scrollInfo);
    // How far the grid is scrolled. Setting it moves the grid at once.
    float Offset() const { return CustomRect()->CurrentDelta().y; }
    void SetOffset(float value) { CustomRect()->SetCurrentDelta({0, value}); }
    // How far the player has come: the offset that shows the same pictures in a grid of two columns.
    float Place() const;
    void SetPlace(float value);
    // The place at which a picture's row stands at the top.
    float PlaceOf(std::ptrdiff_t picture) const {
        return PaddingBefore() + DynamicScrollController::RowHeight * static_cast<float>(picture / 2);
    }
    // So much above the pictures can always be scrolled away, however few they are.
    void SetHeader(float height) { header = height; }
    // Has the rows made anew by the next filling.
    void Clear() { isCleared = true; }

protected:
    void Update() override;
    void CalculateContainerSize() override;

private:
    Ref<CustomScrollRect> CustomRect() const { return scrollRect.As<CustomScrollRect>(); }
    Engine::Routine FitBelowTop();

    float header = 0;
    float topOffset = 0; // kept free above the grid, on a screen 1920 high
    Ref<DynamicScrollController> controller;
    bool shouldSetScrollMinSize = false;
    Ref<Engine::LayoutElement> customPadder;
    bool isCleared = false;
    DESCRIBE(DynamicScroll, TorvikScroller, topOffset, controller, shouldSetScrollMinSize)
};

}

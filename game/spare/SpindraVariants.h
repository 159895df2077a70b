#pragma once

#include "ui/scroll/SpindraRect.h"

// Columns, rows that fill themselves, and what else can be asked of them.
namespace Game {

class SpindraVerticalRect : public SpindraRect {
    int Axis() const override { return 1; }
    DESCRIBE(SpindraVerticalRect, SpindraRect)
};

// A part of a cell that fills itself by the cell's number.
class IScrollCellIndex : public Engine::Interface {
public:
    virtual void ScrollCellIndex(int index) = 0;
    virtual void ScrollCellReturn() {} // the cell leaves the row
};

// Fills the cells of a row from its own data.
class SpindraDataSource : public IDataProvider {
public:
    virtual void ProvideData(Engine::RectTransform& cell, int index) = 0;
    void GetElementAtIndex(Engine::RectTransform& cell, int index) override { ProvideData(cell, index); }
    void ElementReturnToPool(Engine::RectTransform& cell) override;
};

// Tells each cell its number.
class SpindraSendIndexSource : public SpindraDataSource {
public:
    static SpindraSendIndexSource& Instance();
    void ProvideData(Engine::RectTransform& cell, int index) override;
};

// A part of a cell that fills itself by its entry of the row's list.
template <class Entry> class IScrollCell : public Engine::Interface {
public:
    virtual void Fill(const Entry& entry) = 0;
};

// Gives each cell its entry of a list, over and over in an endless row.
template <class Entry> class SpindraArraySource : public SpindraDataSource {
public:
    explicit SpindraArraySource(std::vector<Entry> objectsToFill) : objectsToFill(std::move(objectsToFill)) {}
    void ProvideData(Engine::RectTransform& cell, int index) override {
        int count = static_cast<int>(objectsToFill.size());
        if (auto part = cell.Owner().GetComponent<IScrollCell<Entry>>(); part && count > 0)
            part->Fill(objectsToFill[(index % count + count) % count]);
    }

private:
    std::vector<Entry> objectsToFill;
};

// Fills the row beside it as soon as there is one; its cells fill themselves unless the row has a provider.
class InitOnStart : public Engine::Component {
protected:
    void OnStart() override;

private:
    int totalCount = 0;
    DESCRIBE(InitOnStart, Engine::Component, totalCount)
};

// Starts anew with the row's end in view; the offset counts from there.
void RefillCellsFromEnd(SpindraRect& row, int offset = 0);
// Fills the cells that exist once more.
void RefreshCells(SpindraRect& row);
void ClearCells(SpindraRect& row);
// Rolls towards the cell, at a speed in units a second, until it is seen.
void SrollToCell(SpindraRect& row, int index, float speed);

// When a scrollbar is seen: always, or only while there is something to scroll. The view may take its room meanwhile.
ENUMERATION(ScrollbarVisibility, Permanent, AutoHide, AutoHideAndExpandViewport)

// Shows and hides the scrollbar of the row beside it.
class SpindraScrollbar : public Engine::Component {
public:
    // The spacing keeps a view that makes room for its scrollbar away from it.
    void SetVisibility(ScrollbarVisibility value, float newSpacing = 0) {
        visibility = value;
        spacing = newSpacing;
    }

protected:
    void LateUpdate() override;

private:
    ScrollbarVisibility visibility{};
    float spacing = 0;
    DESCRIBE(SpindraScrollbar, Engine::Component, visibility, spacing)
};

}

#pragma once

#include "engine/ui/ScrollRect.h"

namespace Game {

// Fills the cells of a looping row.
class IDataProvider {
public:
    virtual ~IDataProvider() = default;
    virtual void GetElementAtIndex(Engine::RectTransform& cell, int index) = 0;
    // The cell goes back to its pool right after this call.
    virtual void ElementReturnToPool(Engine::RectTransform& cell) = 0;
};

// Fills the cells of a row that has no provider.
class SpindraDataSource {
public:
    virtual ~SpindraDataSource() = default;
    virtual void ProvideData(Engine::RectTransform& cell, int index) = 0;
};

// A part of a cell that fills itself by the cell's number.
class IScrollCellIndex {
public:
    virtual ~IScrollCellIndex() = default;
    virtual void ScrollCellIndex(int index) = 0;
    virtual void ScrollCellReturn() {} // the cell leaves the row
};

// Tells each cell its number.
class SpindraSendIndexSource : public SpindraDataSource {
public:
    static const std::shared_ptr<SpindraDataSource>& Instance();
    void ProvideData(Engine::RectTransform& cell, int index) override;
};

// A part of a cell that fills itself by its entry of the row's list.
template <class Entry> class IScrollCell {
public:
    virtual ~IScrollCell() = default;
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

// When a scrollbar is seen: always, or only while there is something to scroll. The view may take its room meanwhile.
enum class ScrollbarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };
DESCRIBE_ENUM(ScrollbarVisibility, Permanent, AutoHide, AutoHideAndExpandViewport)

// Where cells come from: the path of their template and how many are made in advance.
struct SpindraPrefabSource {
    std::string prefabName;
    int poolSize = 0;
    DESCRIBE(SpindraPrefabSource, (), prefabName, poolSize)

    Engine::Ref<Engine::SceneObject> GetObject();
    void ReturnObject(Engine::Ref<Engine::SceneObject> cell);

private:
    bool inited = false;
};

// A row or column of any length, even an endless one, of which only the cells in and near the view exist. Cells carry
// running numbers between -infosCount and infosCount; in an endless row the provider maps them onto its entries.
class SpindraRect : public Engine::ScrollRect, public Engine::IPressHandler, public Engine::IReleaseHandler {
public:
    Engine::EventOf<SpindraRect, int, int>
        OnRecalculate; // the numbering has wrapped; the first cell's number, and one past the last one's
    Engine::EventOf<SpindraRect, bool> OnScrollingChanged;
    Engine::EventOf<SpindraRect> OnDragEnded;
    Engine::EventOf<SpindraRect, Engine::PointerEvent&> OnPointerUpInternal;

    IDataProvider* dataProvider = nullptr;
    int infosCount = 0; // entries of the provider
    int totalCount = 0; // cells; below 0 the row is endless
    int itemTypeStart = 0, itemTypeEnd = 0;
    float velocityCoeff = 1; // makes the row faster than the finger that drags it

    // What fills the cells while there is no provider.
    std::shared_ptr<SpindraDataSource> dataSource = SpindraSendIndexSource::Instance();
    template <class Entry> void SetObjectsToFill(std::vector<Entry> entries) {
        dataSource = std::make_shared<SpindraArraySource<Entry>>(std::move(entries));
    }

    // Starts anew with the cell of this number at the view's beginning.
    void RefillCells(int offset = 0) { Refill(offset, Side::Start); }
    void RefillCellsFromEnd(int offset = 0) { Refill(offset, Side::End); }
    void RefreshCells();
    void ClearCells();
    // Each adds or removes the cells of one end and answers how much room they take or took, 0 when nothing was to do.
    float NewItemAtEnd(std::vector<Engine::RectTransform*>* newItems = nullptr);
    float NewItemAtStart();
    float DeleteItemAtEnd();
    float DeleteItemAtStart();
    void ReturnObject(Engine::RectTransform& cell);
    // Moves the row by code; cells come and go as they do under a finger.
    void MoveContent(Engine::Vector2 by) { SetContentPosition(content->AnchoredPosition() + by); }
    // Rolls towards the cell, at a speed in units a second, until it is seen.
    void SrollToCell(int index, float speed);

    // The spacing keeps a view that makes room for its scrollbar away from it.
    void SetScrollbarVisibility(int axis, ScrollbarVisibility value, float spacing = 0) {
        (axis == 0 ? horizontalScrollbarVisibility : verticalScrollbarVisibility) = value;
        (axis == 0 ? horizontalScrollbarSpacing : verticalScrollbarSpacing) = spacing;
    }

    bool IsScrolling() const { return isScrolling; }
    void SetScrolling(bool value);

    // How far the row is scrolled, from 0 to 1, estimated from the cells that exist; 0.5 for an endless row.
    float NormalizedPosition(int axis) const override;
    void SetNormalizedPosition(float value, int axis) override;

    void OnPointerDown(Engine::PointerEvent&) override {}
    void OnPointerUp(Engine::PointerEvent& event) override { OnPointerUpInternal(event); }
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    // 0 for a row, 1 for a column.
    virtual int Axis() const = 0;
    void LateUpdate() override;
    void SetContentPosition(Engine::Vector2 value) override;
    Engine::Rect WholeRect() const override;
    float Rubber(float overhang, float viewSize) const override {
        return ScrollRect::Rubber(overhang, viewSize) * rubberScale;
    }

private:
    // Distances along the row: to the right, or down.
    struct Span {
        float start, end;
    };
    Span Along(Engine::Rect rect) const;
    enum class Side { Start, End };
    void Refill(int offset, Side side);
    void ReturnCells();
    float GetSize(const Engine::RectTransform& cell) const;
    Engine::Vector2 GetVector(float value) const {
        return Axis() == 0 ? Engine::Vector2(-value, 0) : Engine::Vector2(0, value);
    }
    float ContentSpacing() const;
    int ContentConstraintCount() const;
    Engine::RectTransform* InstantiateNextItem(int index);
    void FillCell(Engine::RectTransform& cell, int index);
    // A row can show more cells than there are entries, so both ends move on by the same number.
    void Renumber(int by) {
        itemTypeStart += by;
        itemTypeEnd += by;
    }
    void ShowScrollbar(int axis, ScrollbarVisibility visibility, float spacing);
    bool IsMoving() const { return IsDragging() || velocity != Engine::Vector2(0); }
    bool UpdateItems();
    Engine::Routine MoveTo(int index, float speed);
    float ElementSize() const;

    SpindraPrefabSource prefabSource;
    float threshold = 0, rubberScale = 1;
    ScrollbarVisibility horizontalScrollbarVisibility{}, verticalScrollbarVisibility{};
    float horizontalScrollbarSpacing = 0, verticalScrollbarSpacing = 0;
    bool reverseDirection = false, isScrolling = false, isUpdating = false;

    DESCRIBE(SpindraRect, Engine::ScrollRect, infosCount, totalCount, velocityCoeff, prefabSource, threshold,
        rubberScale, horizontalScrollbarVisibility, verticalScrollbarVisibility, horizontalScrollbarSpacing,
        verticalScrollbarSpacing, reverseDirection)
};

class SpindraHorizontalRect : public SpindraRect {
    int Axis() const override { return 0; }
    DESCRIBE(SpindraHorizontalRect, SpindraRect)
};

class SpindraVerticalRect : public SpindraRect {
    int Axis() const override { return 1; }
    DESCRIBE(SpindraVerticalRect, SpindraRect)
};

// Fills the row beside it as soon as there is one.
class InitOnStart : public Engine::Component {
protected:
    void OnStart() override;

private:
    int totalCount = 0;
    DESCRIBE(InitOnStart, Engine::Component, totalCount)
};

}

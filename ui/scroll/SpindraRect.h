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
    // Whether a cell whose place has left the view must stay, because it is seen elsewhere.
    virtual bool IsStillSeen(Engine::RectTransform& /*cell*/) const { return false; }
};

// Where cells come from: the path of their template and how many are made in advance.
struct SpindraPrefabSource {
    std::string prefabName;
    int poolSize = 0;

    Engine::Ref<Engine::SceneObject> GetObject();
    void ReturnObject(Engine::Ref<Engine::SceneObject> cell);

private:
    bool inited = false;
    DESCRIBE(SpindraPrefabSource, (), prefabName, poolSize)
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
    int infosCount = 0; // entries, after which the numbers begin anew; 0 for a row that ends
    int totalCount = 0; // cells; below 0 the row is endless
    int itemTypeStart = 0, itemTypeEnd = 0;
    float velocityCoeff = 1; // makes the row faster than the finger that lets it go

    // Starts anew with the cell of this number at the view's beginning. Beyond the last cell the row is empty until it
    // is filled again.
    void RefillCells(int offset = 0);
    // Each adds or removes the cells of one end and answers how much room they take or took, 0 when nothing was to do.
    float NewItemAtEnd();
    float NewItemAtStart();
    float DeleteItemAtEnd();
    float DeleteItemAtStart();
    void ReturnObject(Engine::RectTransform& cell);
    void FillView(); // which has grown, while the row stays where it is
    // Moves the row by code; cells come and go as they do under a finger.
    void MoveContent(Engine::Vector2 by) { SetContentPosition(content->AnchoredPosition() + by); }
    bool IsScrolling() const { return isScrolling; }
    void SetScrolling(bool value);

    // How far the row is scrolled, from 0 to 1, estimated from the cells that exist; 0.5 for an endless row.
    float NormalizedPosition(int axis) const override;
    void SetNormalizedPosition(float value, int axis) override;

    void OnPointerDown(Engine::PointerEvent&) override {}
    void OnPointerUp(Engine::PointerEvent& event) override { OnPointerUpInternal(event); }
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    // 0 for a row, 1 for a column.
    virtual int Axis() const = 0;

protected:
    void LateUpdate() override;
    void SetContentPosition(Engine::Vector2 value) override;
    Engine::Rect WholeRect() const override;
    // A column begins at its top.
    float BarValue(float position, int axis) const override { return axis == 0 ? position : 1 - position; }
    float Rubber(float overhang, float viewSize) const override {
        return ScrollRect::Rubber(overhang, viewSize) * rubberScale;
    }

private:
    // Distances along the row: to the right, or down.
    struct Span {
        float start, end;
    };
    Span Along(Engine::Rect rect) const;
    float GetSize(const Engine::RectTransform& cell) const;
    Engine::Vector2 GetVector(float value) const {
        return Axis() == 0 ? Engine::Vector2(-value, 0) : Engine::Vector2(0, value);
    }
    float ContentSpacing() const;
    int ContentConstraintCount() const;
    Engine::RectTransform* InstantiateNextItem(int index, bool isFirst);
    void FillCell(Engine::RectTransform& cell, int index);
    bool IsStillSeen(Engine::RectTransform& cell) const { return dataProvider && dataProvider->IsStillSeen(cell); }
    // A row can show more cells than there are entries, so both ends move on by the same number.
    void Renumber(int by) {
        itemTypeStart += by;
        itemTypeEnd += by;
    }
    bool IsMoving() const { return IsDragging() || velocity != Engine::Vector2(0); }
    bool UpdateItems();
    float ElementSize() const;

    SpindraPrefabSource prefabSource;
    float threshold = 0, rubberScale = 1;
    bool reverseDirection = false, isScrolling = false, isUpdating = false;

    DESCRIBE(SpindraRect, Engine::ScrollRect, infosCount, totalCount, velocityCoeff, prefabSource, threshold,
        rubberScale, reverseDirection)
};

class SpindraHorizontalRect : public SpindraRect {
    int Axis() const override { return 0; }
    DESCRIBE(SpindraHorizontalRect, SpindraRect)
};

}

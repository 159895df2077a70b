#pragma once

#include "ui/scroll/TorvikScroller.h"

namespace Game {

ENUMERATION(ScrollbarVisibilityEnum, OnlyIfNeeded = 0, Always = 1, Never = 2)
enum class LoopJumpDirectionEnum { Closest, Up, Down };

// A list that may repeat itself without end, with a scrollbar. Its cells can also be changed by hand.
class LoopingTorvikScroller : public TorvikScroller {
public:
    bool Loop() const { return loop; }
    void SetLoop(bool value);
    void ToggleLoop() { SetLoop(!loop); }
    // The cells in view; several may show the same entry.
    int StartCellViewIndex() const { return activeStart; }
    int EndCellViewIndex() const { return activeEnd; }
    // Takes effect when the list is read again.
    void SetLoopWithowtCalculation(bool value) { loop = value; }
    // Which way the next jumps lead, when an entry comes round on both sides.
    void SetLoopJumpDirection(LoopJumpDirectionEnum value) { jumpDirection = value; }
    void SetScrollbarVisibility(ScrollbarVisibilityEnum value);

    // These change the cells in view: one more comes after the last one or before the first one, or one leaves after
    // its entry has gone.
    void AddRightCell();
    void TEMPLeft();
    void RemoveUnusedCell(CellView cell);
    void RebuildContainerLayouter();
    void RefreshActiveCellViews();

    void SetScrollPosition(float value) override { TorvikScroller::SetScrollPosition(Wrapped(value)); }
    float GetScrollPositionForDataIndex(int dataIndex, CellViewPositionEnum position) const override {
        return GetScrollPositionForCellViewIndex(loop ? NumberOfCells() + dataIndex : dataIndex, position);
    }

protected:
    void Resize(Reload reload) override;
    void ReadCellSizes() override;
    void CalculateContainerSize() override;
    void FitView() override;
    void RefreshActive() override;
    int DataIndexOf(int cellIndex) const override { return NumberOfCells() > 0 ? cellIndex % NumberOfCells() : 0; }
    float PositionToJumpTo(int dataIndex, float offset) const override;
    void UpdateActiveCellViewsSizes();

private:
    float Wrapped(float position) const;

    bool loop = false;
    ScrollbarVisibilityEnum scrollbarVisibility = ScrollbarVisibilityEnum::OnlyIfNeeded;
    LoopJumpDirectionEnum jumpDirection = LoopJumpDirectionEnum::Closest;
    int loopFirstCell = 0;
    // Where the list begins, and after how much it begins anew; both are 0 unless it loops.
    float loopFirstPosition = 0, loopLength = 0;
    float loopFirstTrigger = 0, loopLastTrigger = 0;
    DESCRIBE(LoopingTorvikScroller, TorvikScroller, loop, scrollbarVisibility)
};

}

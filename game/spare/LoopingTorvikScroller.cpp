#include "game/spare/LoopingTorvikScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Canvas.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(LoopingTorvikScroller)

void LoopingTorvikScroller::SetLoop(bool value) {
    if (value == loop) return;
    float position = scrollPosition - loopFirstPosition;
    loop = value;
    if (cellSizes.empty()) return;
    Resize(Reload::Anew);
    SetScrollPosition(loopFirstPosition + position);
    RefreshActive();
}

void LoopingTorvikScroller::SetScrollbarVisibility(ScrollbarVisibilityEnum value) {
    scrollbarVisibility = value;
    auto scrollbar = scrollRect->GetScrollbar(Axis());
    if (!scrollbar || cellOffsets.empty()) return;
    bool isNeeded = !loop && LastOffset() >= ScrollRectSize();
    scrollbar->Owner().SetActive(
        isNeeded ? value != ScrollbarVisibilityEnum::Never : value == ScrollbarVisibilityEnum::Always);
}

void LoopingTorvikScroller::Resize(Reload reload) {
    TorvikScroller::Resize(reload);
    if (reload == Reload::Anew) SetScrollPosition(loopFirstPosition);
    SetScrollbarVisibility(scrollbarVisibility);
}

// Copies before and after let a view begin anywhere in the list.
void LoopingTorvikScroller::ReadCellSizes() {
    TorvikScroller::ReadCellSizes();
    loopLength = 0;
    int count = static_cast<int>(cellSizes.size());
    if (!loop || count == 0) return;
    auto append = [&](int copies) {
        for (int copy = 0; copy < copies; copy++)
            for (int i = 0; i < count; i++) cellSizes.push_back(cellSizes[i] + (i == 0 ? spacing : 0));
    };
    float view = ScrollRectSize(), total = 0;
    for (float size : cellSizes) total += size;
    loopLength = total + spacing;
    loopFirstCell = count;
    if (total < view && total > 0) {
        int copies = 2 * static_cast<int>(std::ceil(std::ceil(view / total) / 2.0f));
        append(copies);
        loopFirstCell = count * (copies / 2 + 1);
    }
    append(2);
}

void LoopingTorvikScroller::CalculateContainerSize() {
    TorvikScroller::CalculateContainerSize();
    loopFirstPosition = 0;
    if (loopLength <= 0) return;
    loopFirstPosition = GetScrollPositionForCellViewIndex(loopFirstCell, CellViewPositionEnum::Before) + spacing / 2;
    // Both lie well before the content's ends, which would pull the list back.
    loopFirstTrigger = std::max(loopFirstPosition - ScrollRectSize(), loopLength / 2);
    loopLastTrigger = std::min(loopFirstPosition + loopLength, ScrollSize() - loopLength / 2);
}

void LoopingTorvikScroller::FitView() {
    if (loop)
        Resize(Reload::InPlace);
    else
        TorvikScroller::FitView();
}

// A place beyond the copies is the same as one within.
float LoopingTorvikScroller::Wrapped(float position) const {
    if (loopLength <= 0) return position;
    if (position > loopLastTrigger) return position - std::ceil((position - loopLastTrigger) / loopLength) * loopLength;
    if (position < loopFirstTrigger)
        return position + std::ceil((loopFirstTrigger - position) / loopLength) * loopLength;
    return position;
}

void LoopingTorvikScroller::RefreshActive() {
    if (float way = Wrapped(scrollPosition) - scrollPosition; way != 0) {
        scrollRect->ShiftContent(Axis() == 1 ? Vector2(0, way) : Vector2(-way, 0));
        scrollPosition += way;
    }
    TorvikScroller::RefreshActive();
}

float LoopingTorvikScroller::PositionToJumpTo(int dataIndex, float offset) const {
    if (!loop) return TorvikScroller::PositionToJumpTo(dataIndex, offset);
    float places[3];
    for (int i = 0; i < 3; i++)
        places[i] = GetScrollPositionForCellViewIndex(
                        loopFirstCell + dataIndex + (i - 1) * NumberOfCells(), CellViewPositionEnum::Before) +
            offset;
    auto away = [&](int i) { return std::abs(scrollPosition - places[i]); };
    int closest = away(1) <= away(0) ? 1 : 0;
    if (away(2) <= away(closest)) closest = 2;
    return jumpDirection == LoopJumpDirectionEnum::Up  ? places[0]
        : jumpDirection == LoopJumpDirectionEnum::Down ? places[2]
                                                       : places[closest];
}

void LoopingTorvikScroller::AddRightCell() {
    if (int next = activeEnd + 1; !activeCellViews.empty() && next < static_cast<int>(cellSizes.size())) {
        AddCellView(next, ListPositionEnum::Last);
        activeEnd = next;
        SetPadders();
    }
}

void LoopingTorvikScroller::TEMPLeft() {
    if (!activeCellViews.empty() && activeStart > 0) {
        AddCellView(--activeStart, ListPositionEnum::First);
        SetPadders();
    }
}

void LoopingTorvikScroller::RemoveUnusedCell(CellView cell) {
    auto place = std::find(activeCellViews.begin(), activeCellViews.end(), cell);
    if (place == activeCellViews.end()) return;
    if (loop) { // the entry's copies go as well, so that every cell gets another number
        float way = scrollPosition - loopFirstPosition;
        ReloadData(0, Reload::InPlace);
        SetScrollPosition(loopFirstPosition + way);
        RefreshActive();
        return RebuildContainerLayouter();
    }
    for (auto next = place + 1; next != activeCellViews.end(); ++next) {
        (*next)->cellIndex--;
        (*next)->dataIndex--;
    }
    RecycleCell(cell);
    Resize(Reload::InPlace);
    UpdateActiveCellViewsSizes();
    RebuildContainerLayouter();
}

void LoopingTorvikScroller::UpdateActiveCellViewsSizes() {
    for (const CellView& cell : activeCellViews)
        if (auto element = cell->GetComponent<Engine::LayoutElement>())
            element->SetMinimumSize(Axis(), cellSizes[cell->cellIndex] - (cell->cellIndex > 0 ? spacing : 0));
}

void LoopingTorvikScroller::RebuildContainerLayouter() { Engine::Canvas::UpdateAll(); }

void LoopingTorvikScroller::RefreshActiveCellViews() {
    for (const CellView& cell : std::vector(activeCellViews)) cell->RefreshCellView();
}

}

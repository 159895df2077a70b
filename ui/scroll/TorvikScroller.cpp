#include "ui/scroll/TorvikScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

namespace Game {

using Engine::Ref;
using Engine::SceneObject;
using Engine::Vector2;

DESCRIBED(TorvikScrollerCellView)
DESCRIBED(TorvikScroller)
DESCRIBED(TorvikScrollerCustom)

template <auto Curve> static float Swing(float t, float b, float c, float d) { return Curve(t, b, c, d, 1.70158f); }

float EaseTween(TweenType type, float start, float end, float t) {
    if (type == TweenType::immediate) return end;
    if (type == TweenType::linear) return start + (end - start) * t;
    if (type == TweenType::spring) {
        t = Engine::Clamp01(t);
        t = (std::sin(t * Engine::Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
        return start + (end - start) * t;
    }
    using namespace Ease;
    static constexpr EaseDelegate curves[] = {Quad::EaseIn, Quad::EaseOut, Quad::EaseInOut, Cubic::EaseIn,
        Cubic::EaseOut, Cubic::EaseInOut, Quart::EaseIn, Quart::EaseOut, Quart::EaseInOut, Quint::EaseIn,
        Quint::EaseOut, Quint::EaseInOut, Sine::EaseIn, Sine::EaseOut, Sine::EaseInOut, Expo::EaseIn, Expo::EaseOut,
        Expo::EaseInOut, Circ::EaseIn, Circ::EaseOut, Circ::EaseInOut, Bounce::EaseIn, Bounce::EaseOut,
        Bounce::EaseInOut, Swing<Back::EaseIn>, Swing<Back::EaseOut>, Swing<Back::EaseInOut>, Elastic::EaseIn,
        Elastic::EaseOut, Elastic::EaseInOut};
    return curves[static_cast<int>(type) - static_cast<int>(TweenType::easeInQuad)](t, start, end - start, 1);
}

void TorvikScroller::OnAwake() {
    scrollRect = GetComponent<Engine::ScrollRect>();
    if (scrollRect->Content()) Engine::DestroyNow(&scrollRect->Content()->Owner());
    auto object = SceneObject::Create("Container", &Owner());
    container = &Engine::RectOf(*object);
    if (Axis() == 1) {
        container->SetAnchors({0, 1}, {1, 1});
        container->SetPivot({0.5f, 1});
        layoutGroup = object->AddComponent<Engine::VerticalLayoutGroup>();
    } else {
        container->SetAnchors({0, 0}, {0, 1});
        container->SetPivot({0, 0.5f});
        layoutGroup = object->AddComponent<Engine::HorizontalLayoutGroup>();
    }
    container->SetSizeDelta({0, 0});
    container->SetAnchoredPosition({0, 0});
    layoutGroup->SetSpacing(spacing);
    layoutGroup->SetPadding(padding);
    layoutGroup->SetExpandsChildren(true, true);
    scrollRect->SetContent(container);
    scrollRect->SetAxes(Axis() == 0, Axis() == 1);

    auto addPadder = [&](const char* name) {
        auto padder = SceneObject::Create(name, object);
        padder->AddComponent<Engine::RectTransform>();
        return padder->AddComponent<Engine::LayoutElement>();
    };
    firstPadder = addPadder("First Padder");
    lastPadder = addPadder("Last Padder");
    recycledCells = SceneObject::Create("Recycled Cells", &Owner());
    recycledCells->SetActive(false);
    lastViewSize = ScrollRectSize();
}

void TorvikScroller::OnEnable() { Listen(scrollRect->OnValueChanged, &TorvikScroller::OnValueChanged); }
void TorvikScroller::OnDisable() {
    EndSnap();
    StopRoutine(tween);
    if (std::exchange(isTweening, false)) scrollerTweeningChanged(*this, false);
}

float TorvikScroller::ScrollRectSize() const { return scrollRect->Viewport().Size()[Axis()]; }
float TorvikScroller::ScrollSize() const { return std::max(container->Size()[Axis()] - ScrollRectSize(), 0.0f); }
float TorvikScroller::LastCellStart() const {
    return GetScrollPositionForCellViewIndex(static_cast<int>(cellSizes.size()) - 1, CellViewPositionEnum::Before);
}

void TorvikScroller::SetLinearVelocity(float value) {
    Vector2 velocity(0);
    velocity[Axis()] = value;
    scrollRect->SetVelocity(velocity);
}

void TorvikScroller::SetScrollPosition(float value) {
    value = std::clamp(value, 0.0f, std::max(LastCellStart(), 0.0f));
    if (value == scrollPosition) return;
    scrollPosition = value;
    float part = ScrollSize() > 0 ? scrollPosition / ScrollSize() : 0;
    scrollRect->SetNormalizedPosition(Axis() == 1 ? 1 - part : part, Axis());
}

void TorvikScroller::ReloadData(float scrollPositionFactor, Reload reload) {
    reloadData = false;
    while (!activeCellViews.empty()) RecycleCell(activeCellViews.front());
    activeStart = 0;
    activeEnd = -1;
    if (delegate) Resize(reload);
    if (reload == Reload::InPlace) return RefreshActive();
    scrollPosition = std::clamp(ScrollSize() * scrollPositionFactor, 0.0f, std::max(LastCellStart(), 0.0f));
    if (scrollPositionFactor == 0) scrollPosition = loopFirstPosition;
    float part = ScrollSize() > 0 ? scrollPosition / ScrollSize() : 0;
    scrollRect->SetNormalizedPosition(Axis() == 1 ? 1 - part : part, Axis());
    RefreshActive();
}

void TorvikScroller::Resize(Reload reload) {
    float position = scrollPosition, view = ScrollRectSize(), total = 0;
    cellSizes.clear();
    int count = NumberOfCells();
    for (int i = 0; i < count; i++) {
        cellSizes.push_back(delegate->GetCellViewSize(*this, i) + (i > 0 ? spacing : 0));
        total += cellSizes.back();
    }
    if (loop && count > 0) {
        // Copies before and after, so that a view can begin anywhere in the list.
        auto append = [&](int copies) {
            for (int copy = 0; copy < copies; copy++)
                for (int i = 0; i < count; i++) cellSizes.push_back(cellSizes[i] + (i == 0 ? spacing : 0));
        };
        loopFirstCell = count;
        if (total < view && total > 0) {
            int copies = 2 * static_cast<int>(std::ceil(std::ceil(view / total) / 2.0f));
            append(copies);
            loopFirstCell = count * (copies / 2 + 1);
        }
        append(2);
    }
    cellOffsets.clear();
    float offset = 0;
    for (float size : cellSizes) cellOffsets.push_back(offset += size);
    CalculateContainerSize();
    loopFirstPosition = loopLength = 0;
    if (loop && count > 0) {
        loopLength = total + spacing;
        loopFirstPosition =
            GetScrollPositionForCellViewIndex(loopFirstCell, CellViewPositionEnum::Before) + spacing / 2;
        // Both lie well before the content's ends, which would pull the list back.
        loopFirstTrigger = std::max(loopFirstPosition - view, loopLength / 2);
        loopLastTrigger = std::min(loopFirstPosition + loopLength, ScrollSize() - loopLength / 2);
    }
    ResetVisibleCellViews();
    SetScrollPosition(reload == Reload::InPlace ? position : loopFirstPosition);
    SetScrollbarVisibility(scrollbarVisibility);
}

void TorvikScroller::CalculateContainerSize() {
    container->SetSize(Axis(), LastOffset() + PaddingBefore() + PaddingAfter());
}

float TorvikScroller::GetScrollPositionForCellViewIndex(int cellIndex, CellViewPositionEnum position) const {
    int count = static_cast<int>(cellOffsets.size());
    if (count == 0 || cellIndex < 0 || (cellIndex == 0 && position == CellViewPositionEnum::Before)) return 0;
    if (cellIndex >= count) return cellOffsets[std::max(count - 2, 0)];
    return position == CellViewPositionEnum::Before ? cellOffsets[cellIndex - 1] + spacing + PaddingBefore()
                                                    : cellOffsets[cellIndex] + PaddingBefore();
}

float TorvikScroller::GetScrollPositionForDataIndex(int dataIndex, CellViewPositionEnum position) const {
    return GetScrollPositionForCellViewIndex(loop ? NumberOfCells() + dataIndex : dataIndex, position);
}

int TorvikScroller::GetCellViewIndexAtPosition(float position) const {
    auto found = std::lower_bound(cellOffsets.begin(), cellOffsets.end(), position + 1.00001f - PaddingBefore());
    return std::min(static_cast<int>(found - cellOffsets.begin()), static_cast<int>(cellOffsets.size()) - 1);
}

// The list repeats itself: a place beyond the copies is the same as one within.
float TorvikScroller::Wrapped(float position) const {
    if (loopLength <= 0) return position;
    if (position > loopLastTrigger) return position - std::ceil((position - loopLastTrigger) / loopLength) * loopLength;
    if (position < loopFirstTrigger)
        return position + std::ceil((loopFirstTrigger - position) / loopLength) * loopLength;
    return position;
}

void TorvikScroller::RefreshActive() {
    if (float way = Wrapped(scrollPosition) - scrollPosition; way != 0) {
        scrollRect->ShiftContent(Axis() == 1 ? Vector2(0, way) : Vector2(-way, 0));
        scrollPosition += way;
    }
    if (GetCellViewIndexAtPosition(scrollPosition) != activeStart ||
        GetCellViewIndexAtPosition(scrollPosition + ScrollRectSize()) != activeEnd)
        ResetVisibleCellViews();
}

void TorvikScroller::ResetVisibleCellViews() {
    if (cellOffsets.empty()) return;
    int start = GetCellViewIndexAtPosition(scrollPosition),
        end = GetCellViewIndexAtPosition(scrollPosition + ScrollRectSize());
    for (CellView cell : std::vector(activeCellViews))
        if (cell->cellIndex < start || cell->cellIndex > end) RecycleCell(cell);
    int firstKept = activeCellViews.empty() ? end + 1 : activeCellViews.front()->cellIndex,
        lastKept = activeCellViews.empty() ? end : activeCellViews.back()->cellIndex;
    if (activeCellViews.empty()) {
        for (int i = start; i <= end; i++) AddCellView(i, ListPositionEnum::Last);
    } else {
        for (int i = firstKept - 1; i >= start; i--) AddCellView(i, ListPositionEnum::First);
        for (int i = lastKept + 1; i <= end; i++) AddCellView(i, ListPositionEnum::Last);
    }
    activeStart = start;
    activeEnd = end;
    SetPadders();
}

void TorvikScroller::AddCellView(int cellIndex, ListPositionEnum place) {
    int count = NumberOfCells();
    if (count == 0) return;
    CellView cell = delegate->GetCellView(*this, cellIndex % count, cellIndex);
    if (!cell) return;
    cell->cellIndex = cellIndex;
    cell->dataIndex = cellIndex % count;
    cell->active = true;
    SceneObject& object = cell->Owner();
    object.SetParent(&container->Owner(), false);
    object.GetTransform().SetLocalScale(1);
    auto element = object.GetComponent<Engine::LayoutElement>();
    if (!element) element = object.AddComponent<Engine::LayoutElement>();
    SetSize(*element, cellSizes[cellIndex] - (cellIndex > 0 ? spacing : 0));
    if (place == ListPositionEnum::First) {
        activeCellViews.insert(activeCellViews.begin(), cell);
        object.SetSiblingIndex(1);
    } else {
        activeCellViews.push_back(cell);
        object.SetSiblingIndex(lastPadder->Owner().SiblingIndex());
    }
    cellViewVisibilityChanged(*cell);
}

void TorvikScroller::AddRightCell() {
    if (int next = activeEnd + 1; !activeCellViews.empty() && next < static_cast<int>(cellSizes.size())) {
        AddCellView(next, ListPositionEnum::Last);
        activeEnd = next;
        SetPadders();
    }
}

void TorvikScroller::TEMPLeft() {
    if (!activeCellViews.empty() && activeStart > 0) {
        AddCellView(--activeStart, ListPositionEnum::First);
        SetPadders();
    }
}

void TorvikScroller::RemoveUnusedCell(CellView cell) {
    auto place = std::find(activeCellViews.begin(), activeCellViews.end(), cell);
    if (place == activeCellViews.end()) return;
    for (auto next = place + 1; next != activeCellViews.end(); ++next) {
        (*next)->cellIndex--;
        (*next)->dataIndex--;
    }
    RecycleCell(cell);
    Resize(Reload::InPlace);
    RebuildContainerLayouter();
}

void TorvikScroller::UpdateActiveCellViewsSizes() {
    for (const CellView& cell : activeCellViews)
        if (auto element = cell->GetComponent<Engine::LayoutElement>())
            SetSize(*element, cellSizes[cell->cellIndex] - (cell->cellIndex > 0 ? spacing : 0));
}

void TorvikScroller::RebuildContainerLayouter() { Engine::Canvas::UpdateAll(); }

void TorvikScroller::RecycleCell(CellView cell) {
    cellViewWillRecycle(*cell);
    std::erase(activeCellViews, cell);
    recycledCellViews.push_back(cell);
    cell->Owner().SetParent(recycledCells, false);
    cell->cellIndex = cell->dataIndex = 0;
    cell->active = false;
    cellViewVisibilityChanged(*cell);
}

// Two empty objects keep the room of the cells before and after those that exist.
void TorvikScroller::SetPadders() {
    if (NumberOfCells() == 0) return;
    float before = cellOffsets[activeStart] - cellSizes[activeStart],
          after = cellOffsets.back() - cellOffsets[activeEnd];
    for (auto [padder, size] : {std::pair(firstPadder, before), std::pair(lastPadder, after)}) {
        SetSize(*padder, size);
        padder->Owner().SetActive(size > 0);
    }
}

TorvikScroller::CellView TorvikScroller::GetCellView(Ref<SceneObject> cellPrefab) {
    const std::string& identifier = cellPrefab->GetComponent<TorvikScrollerCellView>()->cellIdentifier;
    auto found = std::find_if(recycledCellViews.begin(), recycledCellViews.end(),
        [&](const CellView& cell) { return cell->cellIdentifier == identifier; });
    CellView cell;
    if (found != recycledCellViews.end()) {
        cell = *found;
        recycledCellViews.erase(found);
        cellViewReused(*this, *cell);
    } else {
        cell = Engine::Instantiate(*cellPrefab, &container->Owner())->GetComponent<TorvikScrollerCellView>();
        cell->GetTransform().SetLocalPosition({0, 0, 0});
        cell->GetTransform().SetLocalRotation({1, 0, 0, 0});
        cellViewInstantiated(*this, *cell);
    }
    return cell;
}

void TorvikScroller::RefreshActiveCellViews() {
    for (const CellView& cell : std::vector(activeCellViews)) cell->RefreshCellView();
}

static void DestroyAll(std::vector<TorvikScroller::CellView>& cells) {
    for (const auto& cell : std::exchange(cells, {}))
        if (cell) Engine::DestroyNow(&cell->Owner());
}
void TorvikScroller::ClearActive() {
    DestroyAll(activeCellViews);
    activeStart = 0;
    activeEnd = -1;
}
void TorvikScroller::ClearRecycled() { DestroyAll(recycledCellViews); }

TorvikScroller::CellView TorvikScroller::GetCellViewAtDataIndex(int dataIndex) const {
    auto found = std::find_if(activeCellViews.begin(), activeCellViews.end(),
        [&](const CellView& cell) { return cell->dataIndex == dataIndex; });
    return found == activeCellViews.end() ? CellView() : *found;
}

void TorvikScroller::SetLoop(bool value) {
    if (value == loop) return;
    float position = scrollPosition - loopFirstPosition;
    loop = value;
    if (cellSizes.empty()) return;
    Resize(Reload::Anew);
    SetScrollPosition(loopFirstPosition + position);
    RefreshActive();
}

void TorvikScroller::SetScrollbarVisibility(ScrollbarVisibilityEnum value) {
    scrollbarVisibility = value;
    auto scrollbar = scrollRect->GetScrollbar(Axis());
    if (!scrollbar || cellOffsets.empty()) return;
    bool isNeeded = !loop && LastOffset() >= ScrollRectSize();
    scrollbar->Owner().SetActive(
        isNeeded ? value != ScrollbarVisibilityEnum::Never : value == ScrollbarVisibilityEnum::Always);
}

void TorvikScroller::OnValueChanged(Vector2 value) {
    if (cellOffsets.empty()) return;
    float part = Axis() == 1 ? 1 - value.y : value.x;
    scrollPosition = std::clamp(part * ScrollSize(), 0.0f, std::max(LastCellStart(), 0.0f));
    scrollerScrolled(*this, value, scrollPosition);
    OnValueChangedInternal();
    RefreshActive();
}

void TorvikScroller::OnValueChangedInternal() {
    if (!CanSnap() || std::abs(LinearVelocity()) > snapVelocityThreshold || scrollRect->IsDragging()) return;
    float position = NormalizedScrollPosition();
    if (loop || (position > 0 && position < 1)) Snap();
}

// A jump or the list's end also stops the tween; whatever it had switched off for itself comes back, so that the list
// glides and snaps again.
void TorvikScroller::EndSnap() {
    if (std::exchange(isSnapping, false)) scrollRect->SetInertia(hadInertia);
}

void TorvikScroller::Snap() {
    if (NumberOfCells() == 0) return;
    EndSnap();
    isSnapping = true;
    SetLinearVelocity(0);
    hadInertia = scrollRect->HasInertia();
    scrollRect->SetInertia(false);
    int cellIndex = GetCellViewIndexAtPosition(scrollPosition + ScrollRectSize() * Engine::Clamp01(snapWatchOffset)),
        dataIndex = cellIndex % NumberOfCells();
    MoveTo(JumpTarget(
               dataIndex, snapJumpToOffset, snapCellCenterOffset, snapUseCellSpacing, LoopJumpDirectionEnum::Closest),
        snapTweenType, snapTweenTime, [=, this] {
            EndSnap();
            scrollerSnapped(*this, cellIndex, dataIndex, GetCellViewAtDataIndex(dataIndex));
        });
}

void TorvikScroller::JumpToDataIndex(int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing,
    TweenType tweenType, float tweenTime, std::function<void()> jumpComplete, LoopJumpDirectionEnum direction) {
    EndSnap();
    MoveTo(JumpTarget(dataIndex, scrollerOffset, cellOffset, useSpacing, direction), tweenType, tweenTime,
        std::move(jumpComplete));
}

float TorvikScroller::JumpTarget(
    int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing, LoopJumpDirectionEnum direction) const {
    int count = NumberOfCells();
    float cellPart = 0;
    if (cellOffset != 0) {
        float size = delegate ? delegate->GetCellViewSize(const_cast<TorvikScroller&>(*this), dataIndex) : 0;
        if (useSpacing) size += spacing * (dataIndex > 0 && dataIndex < count - 1 ? 2 : 1);
        cellPart = size * cellOffset;
    }
    if (scrollerOffset == 1) cellPart += padding.bottom;
    float offset = cellPart - scrollerOffset * ScrollRectSize(), target;
    if (!loop) {
        target = GetScrollPositionForDataIndex(dataIndex, CellViewPositionEnum::Before) + offset;
    } else {
        float places[3];
        for (int i = 0; i < 3; i++)
            places[i] = GetScrollPositionForCellViewIndex(
                            loopFirstCell + dataIndex + (i - 1) * count, CellViewPositionEnum::Before) +
                offset;
        auto away = [&](int i) { return std::abs(scrollPosition - places[i]); };
        int closest = away(1) <= away(0) ? 1 : 0;
        if (away(2) <= away(closest)) closest = 2;
        target = direction == LoopJumpDirectionEnum::Up ? places[0]
            : direction == LoopJumpDirectionEnum::Down  ? places[2]
                                                        : places[closest];
    }
    float last = std::max(LastCellStart(), 0.0f);
    target = std::clamp(target, 0.0f, last);
    return useSpacing ? std::clamp(target - spacing, 0.0f, last) : target;
}

void TorvikScroller::MoveTo(float target, TweenType type, float time, std::function<void()> complete) {
    StopRoutine(tween);
    bool isThere = target == scrollPosition;
    if (isThere && !isTweening) {
        if (complete) complete();
        return;
    }
    if (isThere || type == TweenType::immediate || time == 0)
        FinishTween(target, complete);
    else
        tween = StartRoutine(TweenPosition(type, time, scrollPosition, target, std::move(complete)));
}

Engine::Routine TorvikScroller::TweenPosition(
    TweenType type, float time, float start, float end, std::function<void()> complete) {
    isTweening = true;
    scrollerTweeningChanged(*this, true);
    for (float elapsed = 0; elapsed < time; elapsed += Engine::Time::UnscaledDelta()) {
        // The list's edge pulls as well, but the tween alone decides.
        scrollRect->StopMovement();
        SetScrollPosition(Wrapped(EaseTween(type, start, end, elapsed / time)));
        co_await Engine::NextFrame();
    }
    FinishTween(end, complete);
}

void TorvikScroller::FinishTween(float end, const std::function<void()>& complete) {
    scrollRect->StopMovement();
    SetScrollPosition(end);
    RefreshActive();
    if (complete) complete();
    isTweening = false;
    scrollerTweeningChanged(*this, false);
}

void TorvikScroller::Update() {
    if (!loop && ScrollRectSize() != lastViewSize) {
        CalculateContainerSize();
        RefreshActive(); // a larger window shows more cells
    }
    if (reloadData) ReloadData();
    if (loop && ScrollRectSize() != lastViewSize) Resize(Reload::InPlace);
    lastViewSize = ScrollRectSize();
    bool isMoving = LinearVelocity() != 0;
    if (isMoving == isScrolling) return;
    isScrolling = isMoving;
    scrollerScrollingChanged(*this, isMoving);
}

void TorvikScrollerCustom::OnAwake() {
    TorvikScroller::OnAwake();
    layoutGroup->SetExpandsChildren(false, true);
}

void TorvikScrollerCustom::OnEndDrag(Engine::PointerEvent&) {
    if (std::abs(LinearVelocity()) < 10) TrySnap();
}

void TorvikScrollerCustom::TrySnap() {
    if (!scrollRect->IsDragging() && !scrollRect->IsPastEnd() && CanSnap() &&
        std::abs(LinearVelocity()) < snapVelocityThreshold)
        Snap();
}

}

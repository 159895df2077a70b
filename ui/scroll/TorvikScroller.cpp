#include "ui/scroll/TorvikScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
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

void TorvikScroller::OnEnable() { Listen(scrollRect->OnValueChanged, &TorvikScroller::FollowScrollRect); }
void TorvikScroller::StopTween() {
    EndSnap();
    StopRoutine(tween);
    if (std::exchange(isTweening, false)) scrollerTweeningChanged(*this, false);
}

float TorvikScroller::ScrollRectSize() const { return scrollRect->Viewport().Size()[Axis()]; }
float TorvikScroller::ScrollSize() const { return std::max(container->Size()[Axis()] - ScrollRectSize(), 0.0f); }
float TorvikScroller::Clamped(float position) const {
    if (ScrollSize() <= 0) return 0;
    int last = static_cast<int>(cellSizes.size()) - 1;
    return std::clamp(
        position, 0.0f, std::max(GetScrollPositionForCellViewIndex(last, CellViewPositionEnum::Before), 0.0f));
}

void TorvikScroller::SetLinearVelocity(float value) {
    Vector2 velocity(0);
    velocity[Axis()] = value;
    scrollRect->SetVelocity(velocity);
}

void TorvikScroller::SetScrollPosition(float value) {
    value = Clamped(value);
    if (value == scrollPosition) return;
    scrollPosition = value;
    MoveToScrollPosition();
}

void TorvikScroller::MoveToScrollPosition() {
    float part = NormalizedScrollPosition();
    scrollRect->SetNormalizedPosition(Axis() == 1 ? 1 - part : part, Axis());
}

void TorvikScroller::ReloadData(float scrollPositionFactor, Reload reload) {
    reloadData = false;
    while (!activeCellViews.empty()) RecycleCell(activeCellViews.front());
    activeStart = 0;
    activeEnd = -1;
    if (delegate)
        Resize(reload);
    else
        scrollPosition = 0;
    if (reload == Reload::Anew) {
        StopTween();
        scrollRect->StopMovement();
        if (scrollPositionFactor > 0) scrollPosition = Clamped(ScrollSize() * scrollPositionFactor);
        MoveToScrollPosition();
    }
    RefreshActive();
}

void TorvikScroller::Resize(Reload reload) {
    float position = scrollPosition, offset = 0;
    ReadCellSizes();
    cellOffsets.clear();
    for (float size : cellSizes) cellOffsets.push_back(offset += size);
    CalculateContainerSize();
    ResetVisibleCellViews();
    SetScrollPosition(reload == Reload::InPlace ? position : 0);
}

void TorvikScroller::ReadCellSizes() {
    cellSizes.clear();
    for (int i = 0, count = NumberOfCells(); i < count; i++)
        cellSizes.push_back(delegate->GetCellViewSize(*this, i) + (i > 0 ? spacing : 0));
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

int TorvikScroller::GetCellViewIndexAtPosition(float position) const {
    auto found = std::lower_bound(cellOffsets.begin(), cellOffsets.end(), position + 1.00001f - PaddingBefore());
    return std::min(static_cast<int>(found - cellOffsets.begin()), static_cast<int>(cellOffsets.size()) - 1);
}

void TorvikScroller::RefreshActive() {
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
    if (NumberOfCells() == 0) return;
    int dataIndex = DataIndexOf(cellIndex);
    CellView cell = delegate->GetCellView(*this, dataIndex, cellIndex);
    if (!cell) return;
    cell->cellIndex = cellIndex;
    cell->dataIndex = dataIndex;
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

void TorvikScroller::FollowScrollRect(Vector2 value) {
    if (cellOffsets.empty()) return;
    float part = Axis() == 1 ? 1 - value.y : value.x;
    scrollPosition = Clamped(part * ScrollSize());
    scrollerScrolled(*this, value, scrollPosition);
    OnValueChangedInternal();
    RefreshActive();
}

// A trackpad turns the wheel a little again and again, and a list that snapped meanwhile would never get away.
static bool IsWheelTurning() {
    static float lastTurn = -1;
    if (Engine::Input::Wheel() != Vector2(0)) lastTurn = Engine::Time::UnscaledNow();
    return Engine::Time::UnscaledNow() - lastTurn < 0.1f;
}

void TorvikScroller::OnValueChangedInternal() {
    if (IsWheelTurning() || !CanSnap() || std::abs(LinearVelocity()) > snapVelocityThreshold ||
        scrollRect->IsDragging())
        return;
    float position = NormalizedScrollPosition();
    if (position > 0 && position < 1) Snap();
}

// A jump or the list's end also stops the tween; whatever it had switched off for itself comes back, so that the list
// glides and snaps again.
void TorvikScroller::EndSnap() {
    if (std::exchange(isSnapping, false)) scrollRect->SuspendInertia(false);
}

void TorvikScroller::Snap() {
    if (NumberOfCells() == 0) return;
    EndSnap();
    isSnapping = true;
    SetLinearVelocity(0);
    scrollRect->SuspendInertia(true);
    int cellIndex = GetCellViewIndexAtPosition(scrollPosition + ScrollRectSize() * Engine::Clamp01(snapWatchOffset)),
        dataIndex = DataIndexOf(cellIndex);
    MoveTo(JumpTarget(dataIndex, snapJumpToOffset, snapCellCenterOffset, snapUseCellSpacing), snapTweenType,
        snapTweenTime, [=, this] {
            EndSnap();
            scrollerSnapped(*this, cellIndex, dataIndex, GetCellViewAtDataIndex(dataIndex));
        });
}

void TorvikScroller::JumpToDataIndex(int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing,
    TweenType tweenType, float tweenTime, std::function<void()> jumpComplete) {
    EndSnap();
    MoveTo(
        JumpTarget(dataIndex, scrollerOffset, cellOffset, useSpacing), tweenType, tweenTime, std::move(jumpComplete));
}

float TorvikScroller::JumpTarget(int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing) const {
    int count = NumberOfCells();
    float cellPart = 0;
    if (cellOffset != 0) {
        float size = delegate ? delegate->GetCellViewSize(const_cast<TorvikScroller&>(*this), dataIndex) : 0;
        if (useSpacing) size += spacing * (dataIndex > 0 && dataIndex < count - 1 ? 2 : 1);
        cellPart = size * cellOffset;
    }
    if (scrollerOffset == 1) cellPart += padding.bottom;
    float target = Clamped(PositionToJumpTo(dataIndex, cellPart - scrollerOffset * ScrollRectSize()));
    return useSpacing ? Clamped(target - spacing) : target;
}

void TorvikScroller::MoveTo(float target, TweenType type, float time, std::function<void()> complete) {
    StopRoutine(tween);
    bool isThere = target == scrollPosition;
    if (isThere && !isTweening) {
        if (complete) complete();
        return;
    }
    if (isThere || type == TweenType::immediate || time == 0 || !IsActiveAndEnabled())
        FinishTween(target, complete);
    else
        tween = StartRoutine(TweenPosition(type, time, scrollPosition, target, std::move(complete)));
}

Engine::Routine TorvikScroller::TweenPosition(
    TweenType type, float time, float start, float end, std::function<void()> complete) {
    if (!std::exchange(isTweening, true)) scrollerTweeningChanged(*this, true);
    for (float elapsed = 0; elapsed < time; elapsed += Engine::Time::UnscaledDelta()) {
        // The list's edge pulls as well, but the tween alone decides.
        scrollRect->StopMovement();
        SetScrollPosition(EaseTween(type, start, end, elapsed / time));
        co_await Engine::NextFrame();
    }
    FinishTween(end, complete);
}

void TorvikScroller::FinishTween(float end, const std::function<void()>& complete) {
    scrollRect->StopMovement();
    SetScrollPosition(end);
    RefreshActive();
    tween = {};
    if (complete) complete();
    if (tween) return; // it has sent the list on
    isTweening = false;
    scrollerTweeningChanged(*this, false);
}

// A larger window shows more cells.
void TorvikScroller::FitView() {
    CalculateContainerSize();
    RefreshActive();
}

void TorvikScroller::Update() {
    if (ScrollRectSize() != lastViewSize) FitView();
    if (reloadData) ReloadData();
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
    if (!IsWheelTurning() && !scrollRect->IsDragging() && !scrollRect->IsPastEnd() && CanSnap() &&
        std::abs(LinearVelocity()) < snapVelocityThreshold)
        Snap();
}

}

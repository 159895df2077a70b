#include "ui/scroll/SpindraRect.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "framework/general/pool/PoolManager.h"
#include "framework/general/pool/PoolableObjectInfo.h"

namespace Game {

using Engine::RectTransform;
using Engine::Ref;
using Engine::SceneObject;
using Engine::Vector2;

DESCRIBED(SpindraPrefabSource)
DESCRIBED(SpindraRect)
DESCRIBED(SpindraHorizontalRect)

Ref<SceneObject> SpindraPrefabSource::GetObject() {
    auto prefab = Engine::Resources::Load<SceneObject>(prefabName);
    if (!prefab) return {};
    auto pool = Modules::General::Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    if (!std::exchange(inited, true))
        for (int i = pool->GetObjectsCount(); i < poolSize; i++) pool->Push(pool->CreateNewObject());
    return pool->Pop();
}

void SpindraPrefabSource::ReturnObject(Ref<SceneObject> cell) {
    Modules::General::ObjectPoolHelper::ReturnToPool(cell);
}

static std::vector<RectTransform*> Cells(const RectTransform& content) {
    std::vector<RectTransform*> cells;
    for (SceneObject* child : content.Owner().Children()) cells.push_back(&Engine::RectOf(*child));
    return cells;
}

SpindraRect::Span SpindraRect::Along(Engine::Rect rect) const {
    return Axis() == 0 ? Span{rect.x, rect.XMax()} : Span{-rect.YMax(), -rect.y};
}

float SpindraRect::ContentSpacing() const {
    if (auto grid = content->GetComponent<Engine::GridLayoutGroup>()) return grid->Spacing()[Axis()];
    auto group = content->GetComponent<Engine::LinearLayoutGroup>();
    return group ? group->Spacing() : 0;
}

int SpindraRect::ContentConstraintCount() const {
    auto grid = content->GetComponent<Engine::GridLayoutGroup>();
    if (!grid) return 1;
    if (grid->Constraint() == Engine::GridConstraint::Flexible)
        Engine::Log::Warning("[SpindraRect] Flexible not supported yet");
    return grid->ConstraintCount();
}

float SpindraRect::GetSize(const RectTransform& cell) const {
    auto grid = content->GetComponent<Engine::GridLayoutGroup>();
    return ContentSpacing() + (grid ? grid->CellSize()[Axis()] : Engine::Layout::PreferredSize(cell.Owner(), Axis()));
}

// An entry that can't be shown costs only itself: its cell stays as it is.
void SpindraRect::FillCell(RectTransform& cell, int index) {
    if (infosCount > 0) index %= infosCount;
    if (dataProvider) Engine::Log::Guard([&] { dataProvider->GetElementAtIndex(cell, index); }, Owner().Name());
}

RectTransform* SpindraRect::InstantiateNextItem(int index, bool isFirst) {
    auto object = prefabSource.GetObject();
    if (!object) return nullptr;
    object->SetParent(&content->Owner(), false);
    if (isFirst) object->SetSiblingIndex(0);
    RectTransform& cell = Engine::RectOf(*object);
    FillCell(cell, index);
    return &cell;
}

void SpindraRect::ReturnObject(RectTransform& cell) {
    if (dataProvider) Engine::Log::Guard([&] { dataProvider->ElementReturnToPool(cell); }, Owner().Name());
    prefabSource.ReturnObject(&cell.Owner());
}

float SpindraRect::NewItemAtEnd() {
    if (totalCount >= 0 && itemTypeEnd >= totalCount) return 0;
    int lines = ContentConstraintCount(), count = lines - static_cast<int>(content->Owner().Children().size()) % lines;
    float size = 0;
    for (int i = 0; i < count && (totalCount < 0 || itemTypeEnd < totalCount); i++) {
        RectTransform* cell = InstantiateNextItem(itemTypeEnd, false);
        if (!cell) break;
        size = std::max(size, GetSize(*cell));
        if (++itemTypeEnd >= infosCount && infosCount > 0) {
            Renumber(-infosCount);
            OnRecalculate(itemTypeStart, itemTypeEnd);
        }
    }
    threshold = std::max(threshold, size * 1.5f);
    if (reverseDirection) ShiftContent(-GetVector(size));
    return size;
}

float SpindraRect::NewItemAtStart() {
    int lines = ContentConstraintCount();
    if (totalCount >= 0 && itemTypeStart - lines < 0) return 0;
    float size = 0;
    for (int i = 0; i < lines; i++) {
        if (--itemTypeStart <= -infosCount && infosCount > 0) {
            Renumber(infosCount);
            OnRecalculate(itemTypeStart, itemTypeEnd);
        }
        RectTransform* cell = InstantiateNextItem(itemTypeStart, true);
        if (!cell) break;
        size = std::max(size, GetSize(*cell));
    }
    threshold = std::max(threshold, size * 1.5f);
    if (!reverseDirection) ShiftContent(GetVector(size));
    return size;
}

float SpindraRect::DeleteItemAtEnd() {
    int lines = ContentConstraintCount();
    if (IsMoving() && totalCount >= 0 && itemTypeStart < lines) return 0;
    float size = 0;
    for (int i = 0; i < lines; i++) {
        auto cells = Cells(*content);
        if (cells.empty() || IsStillSeen(*cells.back())) break;
        size = std::max(size, GetSize(*cells.back()));
        ReturnObject(*cells.back());
        if (--itemTypeEnd <= -infosCount && infosCount > 0) Renumber(infosCount);
        if ((cells.size() - 1) % static_cast<std::size_t>(lines) == 0) break; // the last line may be shorter
    }
    if (reverseDirection) ShiftContent(GetVector(size));
    return size;
}

float SpindraRect::DeleteItemAtStart() {
    if (IsMoving() && totalCount >= 0 && itemTypeEnd >= totalCount - 1) return 0;
    float size = 0;
    for (int i = 0, lines = ContentConstraintCount(); i < lines; i++) {
        auto cells = Cells(*content);
        if (cells.empty() || IsStillSeen(*cells.front())) break;
        size = std::max(size, GetSize(*cells.front()));
        ReturnObject(*cells.front());
        if (++itemTypeStart >= infosCount && infosCount > 0) Renumber(-infosCount);
    }
    if (!reverseDirection) ShiftContent(-GetVector(size));
    return size;
}

// Makes as many cells as fill the view.
void SpindraRect::RefillCells(int offset) {
    if (prefabSource.prefabName.empty() || !content) return;
    StopMovement();
    itemTypeStart = itemTypeEnd = reverseDirection ? totalCount - offset : offset;
    if (totalCount >= 0 && itemTypeStart % ContentConstraintCount() != 0)
        Engine::Log::Warning("Grid will become strange since we can't fill items in the first line");
    auto cells = Cells(*content);
    for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) ReturnObject(**cell);
    Span view = Along(ViewRect());
    for (float room = view.end - view.start; room > 0;) {
        float size = reverseDirection ? NewItemAtStart() : NewItemAtEnd();
        if (size <= 0) break;
        room -= size;
    }
    Vector2 position = content->AnchoredPosition();
    position[Axis()] = 0;
    content->SetAnchoredPosition(position);
}

// Cells appear where the view has come beyond the content, and leave once they are well outside.
bool SpindraRect::UpdateItems() {
    Span view = Along(ViewRect()), inner = Along(OwnContentRect());
    bool isChanged = false;
    auto repeat = [&](float room, auto change) {
        for (float done = 0, size; done < room && (size = change()) > 0; done += size) isChanged = true;
    };
    if (view.end > inner.end)
        repeat(view.end - inner.end, [&] { return NewItemAtEnd(); });
    else
        repeat(inner.end - threshold - view.end, [&] { return DeleteItemAtEnd(); });
    if (view.start < inner.start)
        repeat(inner.start - view.start, [&] { return NewItemAtStart(); });
    else
        repeat(view.start - inner.start - threshold, [&] { return DeleteItemAtStart(); });
    return isChanged;
}

// What lies beyond the cells is estimated from them. An endless row goes on farther than any movement leads.
Engine::Rect SpindraRect::WholeRect() const {
    Engine::Rect rect = ContentRect(), view = ViewRect();
    float before = ElementSize() * static_cast<float>(std::max(itemTypeStart, 0)),
          after = ElementSize() * static_cast<float>(std::max(totalCount - itemTypeEnd, 0));
    if (totalCount < 0) before = after = 10 * std::max(view.width, view.height);
    if (Axis() == 0) return {rect.x - before, rect.y, rect.width + before + after, rect.height};
    return {rect.x, rect.y - after, rect.width, rect.height + before + after};
}

void SpindraRect::SetContentPosition(Vector2 value) {
    Vector2 before = content->AnchoredPosition();
    ScrollRect::SetContentPosition(value);
    if (content->AnchoredPosition() != before) FillView();
}

void SpindraRect::FillView() {
    if (std::exchange(isUpdating, true)) return;
    if (UpdateItems()) Engine::Canvas::UpdateAll();
    isUpdating = false;
}

void SpindraRect::OnBeginDrag(Engine::PointerEvent& event) {
    ScrollRect::OnBeginDrag(event);
    if (IsDragging()) SetScrolling(true);
}

void SpindraRect::OnEndDrag(Engine::PointerEvent& event) {
    if (IsDragging()) {
        ScrollRect::OnEndDrag(event);
        if (!IsDragging()) velocity *= velocityCoeff;
    }
    if (event.button == Engine::PointerButton::Left) OnDragEnded();
}

void SpindraRect::SetScrolling(bool value) {
    if (value == isScrolling) return;
    isScrolling = value;
    OnScrollingChanged(value);
}

void SpindraRect::LateUpdate() {
    if (!content) return;
    SetScrolling(velocity != Vector2(0) ? isScrolling || IsDragging() : IsDragging());
    ScrollRect::LateUpdate();
}

float SpindraRect::ElementSize() const {
    Span inner = Along(ContentRect());
    int count = itemTypeEnd - itemTypeStart;
    return count > 0 ? (inner.end - inner.start) / static_cast<float>(count) : 0;
}

float SpindraRect::NormalizedPosition(int axis) const {
    if (axis != Axis() || totalCount <= 0 || itemTypeEnd <= itemTypeStart || !content) return 0.5f;
    Span view = Along(ViewRect());
    float size = ElementSize(), hidden = size * static_cast<float>(totalCount) - (view.end - view.start);
    float passed = view.start - (Along(ContentRect()).start - size * static_cast<float>(itemTypeStart));
    if (hidden <= 0) return passed > 0 ? 1.0f : 0.0f;
    return passed / hidden;
}

void SpindraRect::SetNormalizedPosition(float value, int axis) {
    if (axis != Axis() || totalCount <= 0 || itemTypeEnd <= itemTypeStart || !content) return;
    Engine::Canvas::UpdateAll();
    Span view = Along(ViewRect());
    float hidden = ElementSize() * static_cast<float>(totalCount) - (view.end - view.start);
    float move = (value - NormalizedPosition(axis)) * std::max(hidden, 0.0f);
    if (std::abs(move) <= 0.01f) return;
    velocity[axis] = 0;
    SetContentPosition(content->AnchoredPosition() + GetVector(move));
}

}

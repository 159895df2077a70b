#include "game/spare/SpindraVariants.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"

namespace Game {

using Engine::RectTransform;
using Engine::Vector2;

DESCRIBED(SpindraVerticalRect)
DESCRIBED(InitOnStart)
DESCRIBED(SpindraScrollbar)

void SpindraDataSource::ElementReturnToPool(RectTransform& cell) {
    if (auto part = cell.Owner().GetComponent<IScrollCellIndex>()) part->ScrollCellReturn();
}

SpindraSendIndexSource& SpindraSendIndexSource::Instance() {
    static SpindraSendIndexSource instance;
    return instance;
}

void SpindraSendIndexSource::ProvideData(RectTransform& cell, int index) {
    if (auto part = cell.Owner().GetComponent<IScrollCellIndex>()) part->ScrollCellIndex(index);
}

void InitOnStart::OnStart() {
    auto row = GetComponent<SpindraRect>();
    if (!row) return;
    if (!row->dataProvider) row->dataProvider = &SpindraSendIndexSource::Instance();
    row->totalCount = totalCount;
    row->RefillCells();
}

static std::vector<RectTransform*> CellsOf(const SpindraRect& row) {
    std::vector<RectTransform*> cells;
    for (Engine::SceneObject* child : row.Content()->Owner().Children()) cells.push_back(&Engine::RectOf(*child));
    return cells;
}

static void ReturnCells(SpindraRect& row) {
    auto cells = CellsOf(row);
    for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) row.ReturnObject(**cell);
}

// How far along the row, to the right or down, something reaches in the view's space.
struct Reach {
    float start, end;
    float Length() const { return end - start; }
};
static Reach ReachOf(const SpindraRect& row, Engine::Rect rect) {
    return row.Axis() == 0 ? Reach{rect.x, rect.XMax()} : Reach{-rect.YMax(), -rect.y};
}
static Reach ViewOf(const SpindraRect& row) { return ReachOf(row, row.Viewport().GetRect()); }

static void MoveAlong(SpindraRect& row, float way) {
    row.MoveContent(row.Axis() == 0 ? Vector2(-way, 0) : Vector2(0, way));
}

void RefillCellsFromEnd(SpindraRect& row, int offset) {
    if (!row.Content()) return;
    row.StopMovement();
    ReturnCells(row);
    row.itemTypeStart = row.itemTypeEnd = row.totalCount - offset;
    float room = ViewOf(row).Length(), filled = 0;
    for (float size; filled < room && (size = row.NewItemAtStart()) > 0;) filled += size;
    Vector2 place = row.Content()->AnchoredPosition(), end = row.Axis() == 0 ? Vector2(-1, 0) : Vector2(0, 1);
    place[row.Axis()] = end[row.Axis()] * std::max(filled - room, 0.0f);
    row.Content()->SetAnchoredPosition(place);
}

void RefreshCells(SpindraRect& row) {
    if (!row.IsActiveAndEnabled() || !row.Content()) return;
    row.itemTypeEnd = row.itemTypeStart;
    for (RectTransform* cell : CellsOf(row)) {
        if (row.totalCount < 0 || row.itemTypeEnd < row.totalCount) {
            int index = row.itemTypeEnd++;
            if (row.dataProvider)
                row.dataProvider->GetElementAtIndex(*cell, row.infosCount > 0 ? index % row.infosCount : index);
        } else {
            row.ReturnObject(*cell);
        }
    }
}

void ClearCells(SpindraRect& row) {
    row.itemTypeStart = row.itemTypeEnd = row.totalCount = 0;
    ReturnCells(row);
}

static Engine::Routine RollTo(SpindraRect* row, int index, float speed) {
    while (!row->IsDragging()) {
        auto cells = CellsOf(*row);
        Reach view = ViewOf(*row);
        int count = static_cast<int>(cells.size()), place = index - row->itemTypeStart, entries = row->infosCount;
        float way = place < 0 ? -1.0f : 1.0f;
        if ((row->totalCount < 0 || row->itemTypeStart < 0) && entries > 0) {
            // The same entry comes round again and again, under several numbers. The nearest one will do.
            place = (place % entries + entries) % entries;
            bool isBehind = row->totalCount < 0 && place >= count && entries - place < place - count + 1;
            way = isBehind ? -1.0f : 1.0f;
        }
        way *= view.Length(); // at most, so that no cell is missed
        if (place >= 0 && place < count) {
            Engine::Rect rect = cells[place]->GetRect();
            const RectTransform& port = row->Viewport();
            Vector2 low = port.ToLocal(cells[place]->ToWorld({rect.x, rect.y, 0})),
                    high = port.ToLocal(cells[place]->ToWorld({rect.XMax(), rect.YMax(), 0}));
            Reach cell = ReachOf(*row, {low.x, low.y, high.x - low.x, high.y - low.y});
            float toStart = cell.start - view.start, toEnd = cell.end - view.end;
            // A cell larger than the view is seen when it fills it.
            if ((toStart >= -0.5f && toEnd <= 0.5f) || (toStart <= 0.5f && toEnd >= -0.5f)) break;
            way = toStart < 0 ? std::max(toStart, toEnd) : std::min(toStart, toEnd);
        }
        float step = speed * Engine::Time::Delta();
        MoveAlong(*row, std::clamp(way, -step, step));
        co_await Engine::NextFrame();
    }
    row->StopMovement();
}

void SrollToCell(SpindraRect& row, int index, float speed) {
    if (row.totalCount >= 0 && (index < 0 || index >= row.totalCount))
        return Engine::Log::Warning("invalid index " + std::to_string(index));
    if (speed <= 0) return Engine::Log::Warning("invalid speed " + Engine::Text::From(speed));
    row.StopAllRoutines();
    row.StartRoutine(RollTo(&row, index, speed));
}

void SpindraScrollbar::LateUpdate() {
    auto row = GetComponent<SpindraRect>();
    auto bar = row && row->Content() ? row->GetScrollbar(row->Axis()) : Engine::Ref<Engine::Scrollbar>();
    if (!bar || visibility == ScrollbarVisibility::Permanent) return;
    int along = row->Axis(), across = 1 - along, cells = row->itemTypeEnd - row->itemTypeStart;
    float length = cells > 0 ? row->Content()->Size()[along] * float(row->totalCount) / float(cells) : 0;
    bool isNeeded = row->totalCount < 0 || length > ViewOf(*row).Length() + 0.01f;
    bar->Owner().SetActive(isNeeded);
    if (visibility != ScrollbarVisibility::AutoHideAndExpandViewport || &row->Viewport() == &Engine::RectOf(*row))
        return;
    Vector2 size = row->Viewport().SizeDelta();
    size[across] = isNeeded ? -Engine::RectOf(*bar).Size()[across] - spacing : 0;
    row->Viewport().SetSizeDelta(size);
}

}

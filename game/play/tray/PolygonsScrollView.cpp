#include "game/play/tray/PolygonsScrollView.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/ui/Canvas.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/common/VariedSound.h"
#include "game/play/level/Level.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;
using Modules::General::Scheduler;

DESCRIBED(GameplayElementsShowSettings)
DESCRIBED(PolygonScrollSettings)
DESCRIBED(PolygonsScrollView)

bool PolygonsScrollView::IsStraight() {
    return CommonStats().GetInGameAbTestData()->isStraightScroll && GameStats().IsPolygonPlaceTutorialCompleted;
}

void PolygonsScrollView::OnAwake() { scrollSettings = IsStraight() ? scrollSettingsStraight : scrollSettingsCircle; }

void PolygonsScrollView::OnEnable() {
    Listen(spindraRect->OnValueChanged, &PolygonsScrollView::HearValueChanged);
    Listen(spindraRect->OnDragEnded, &PolygonsScrollView::HearDragEnded);
}

void PolygonsScrollView::Initialize(Engine::Ref<GameplayElementsShowSettings> showSettings) {
    settings = showSettings;
    isInitializeFinished = false;
    IsBusy = true;
    SetScrollingAvailable(false);
    spindraRect->SetDecelerationRate(spindraRect->DecelerationRate() * scrollSettings->scrollVelocityReduceCoeff);
    spindraRect->velocityCoeff = scrollSettings->scrollVelocityCoeff;
    spindraRect->dataProvider = this;
}

void PolygonsScrollView::FinishInitialize() {
    FillRow();
    isInitializeFinished = true;
    // Out of sight, also should the window grow before the row comes.
    for (const auto& cell : activeItems) cell->MainRoot().SetLocalPosition({100 * ElementSize, 0, 0});

    if (!GameStats().IsPolygonPlaceTutorialCompleted) return; // the tutorial shows the row
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this] {
            StartScrollShow(settings->scrollShowDuration);
            SetScrollingAvailable(true);
            IsBusy = false;
        },
        settings->scrollShowDelay);
}

void PolygonsScrollView::StartScrollShow(float duration) {
    SlideIn(Engine::Application::ScreenSize().x + ElementSize, duration, settings->scrollShowCurve, [this] {
        isScrollShown = true;
        PlayElementsGlow();
    });
}

void PolygonsScrollView::SlideIn(float offset, float duration, const Engine::Curve& curve, Engine::Action onComplete) {
    for (const auto& cell : activeItems) cell->SlideOffset = offset;
    SlideIn(duration, curve, std::move(onComplete));
}

void PolygonsScrollView::SlideIn(float duration, const Engine::Curve& curve, Engine::Action onComplete) {
    slide.Complete();
    auto place = [this](float t) {
        for (const auto& cell : activeItems) cell->Glide(t);
    };
    place(0);
    slide = Engine::Tween::Progress(place, duration).SetEase(curve).SetTarget(this).OnComplete(std::move(onComplete));
}

void PolygonsScrollView::FillRow() {
    currentLayer = Level::Current().PlayedLayer();
    pieces = Level::Current().OpenPieces(currentLayer);
    FillRow(Turn(0, PiecesLeftOf(0)), 0);
}

static PolygonsScrollView::Item Nearest(const std::vector<PolygonsScrollView::Item>& cells, float x) {
    auto nearest = std::min_element(cells.begin(), cells.end(),
        [=](const auto& a, const auto& b) { return std::abs(a->WorldX() - x) < std::abs(b->WorldX() - x); });
    return nearest == cells.end() ? PolygonsScrollView::Item() : *nearest;
}

void PolygonsScrollView::CloseGap(int index, float x, Piece current) {
    std::vector<Item> cells;
    auto findGap = [&, place = GetTransform().Position().x + x] {
        cells = CellsFromLeft();
        return static_cast<int>(std::find(cells.begin(), cells.end(), Nearest(cells, place)) - cells.begin());
    };
    int gap = findGap();
    std::vector<float> seen;
    for (const auto& cell : cells) seen.push_back(IsEndless() ? cell->SeenX() : cell->PolygonParent().Position().x);
    seen.erase(seen.begin() + gap);
    if (spindraRect->totalCount >= 0 && !seen.empty()) seen.push_back(seen.front()); // which may be the last one now
    FillRow(index, x, current);

    // The next piece comes to the gap, and all others follow in their order; what comes into view follows its
    // neighbour.
    int moved = gap - findGap(), last = static_cast<int>(seen.size()) - 1;
    for (int i = 0; i < static_cast<int>(cells.size()); i++) {
        int before = std::clamp(i + moved, 0, last);
        cells[i]->SlideOffset = seen[before] - cells[before - moved]->WorldX();
        cells[i]->ComesAround = std::abs(cells[i]->SlideOffset) > 1.9f * ElementSize;
    }
    SlideIn(scrollSettings->shiftDuration, Engine::Curve::Smooth(), [this] { SelectCenter(); });
}

void PolygonsScrollView::CoverGap(const Item& held) {
    if (held && IsEndless() && IsInView(*CellsFromLeft().back())) { // another one comes into it
        spindraRect->NewItemAtEnd();
        Engine::Canvas::UpdateAll();
    }
    auto cells = CellsFromLeft();
    float gap = held ? held->WorldX() : std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < cells.size(); i++) {
        cells[i]->SlideOffset = cells[i]->SeenX() - cells[i]->WorldX();
        cells[i]->RestOffset = cells[i]->WorldX() > gap ? cells[i - 1]->WorldX() - cells[i]->WorldX() : 0;
        cells[i]->ComesAround = false;
    }
    SlideIn(scrollSettings->shiftDuration, Engine::Curve::Smooth(), {});
}

std::vector<PolygonsScrollView::Item> PolygonsScrollView::CellsFromLeft() const {
    auto cells = activeItems;
    std::sort(cells.begin(), cells.end(), [](const Item& a, const Item& b) { return a->WorldX() < b->WorldX(); });
    return cells;
}

int PolygonsScrollView::Turn(int index, int piecesLeft) {
    int count = CurrentScrollElementsCount();
    if (count > 0) std::rotate(pieces.begin(), pieces.begin() + (index - piecesLeft + count) % count, pieces.end());
    return piecesLeft;
}

void PolygonsScrollView::FillRow(int index, float x, Piece current) {
    snap.Kill();
    isSnapping = false;
    int count = CurrentScrollElementsCount(), before = index;
    float left = ElementSize, right = ElementSize;
    filledWidth = RowWidth();
    if (IsEndless()) { // one piece lies in the middle, and the first cell begins before the view
        float cellsRight = std::round(x / ElementSize);
        x = cellsRight * ElementSize;
        before = static_cast<int>(cellsRight + std::ceil(filledWidth / 2 / ElementSize - 0.5f));
    } else { // where there is no room for whole cells, those beside the piece are smaller
        auto widthOf = [](int cells, float room) {
            return std::min((room - ElementSize / 2) / (static_cast<float>(std::max(cells, 1)) - 0.5f), ElementSize);
        };
        x = std::clamp(x, -Edge(), Edge());
        left = widthOf(index, Edge() + x);
        right = widthOf(count - 1 - index, Edge() - x);
    }
    spindraRect->infosCount = IsEndless() ? count : 0; // a finite row doesn't begin anew
    spindraRect->totalCount = IsEndless() ? -1 : count;
    spindraRect->RefillCells(index - before);
    while (spindraRect->NewItemAtEnd() > 0 && !IsEndless()) {} // it goes on behind the view, or has all its pieces
    for (int i = 0; i < static_cast<int>(activeItems.size()); i++)
        if (i != before) activeItems[i]->SetWidth(i < before ? left : right);
    auto content = spindraRect->Content();
    content->SetAnchoredPosition(
        {x - ElementSize / 2 - left * static_cast<float>(before), content->AnchoredPosition().y});
    spindraRect->SetEnabled(IsEndless());
    Engine::Canvas::UpdateAll();
    closestToCenter = CalculateCenterElement(); // nothing has passed the middle
    auto chosen = CellOf(current);
    SetCurrentItem(chosen ? chosen : closestToCenter);
}

void PolygonsScrollView::GetElementAtIndex(Engine::RectTransform& cell, int index) {
    auto item = cell.GetComponent<PolygonScrollItemDrag>();
    int count = CurrentScrollElementsCount();
    item->SetData(pieces[((index % count) + count) % count]);
    // While the row glides, a cell that comes into view follows its neighbour, but only from outside.
    const auto& cells = cell.Owner().Parent()->Children();
    int place = cell.Owner().SiblingIndex();
    auto neighbour =
        cells.size() < 2 ? Item() : cells[place > 0 ? place - 1 : 1]->GetComponent<PolygonScrollItemDrag>();
    bool follows = neighbour && (neighbour->SlideOffset > 0) == (place > 0);
    item->SlideOffset = follows ? neighbour->SlideOffset : 0;
    item->RestOffset = neighbour && place > 0 ? neighbour->RestOffset : 0;
    item->ComesAround = false;
    item->Glide(1);
    if (follows) item->MainRoot().SetLocalPosition(neighbour->MainRoot().LocalPosition());
    item->SetWidth(ElementSize);
    BindCell(*item);
    activeItems.push_back(item);
    if (isScrollShown) OnCellAppeared(*item, spindraRect->Velocity().x);
}

void PolygonsScrollView::ElementReturnToPool(Engine::RectTransform& cell) {
    auto item = cell.GetComponent<PolygonScrollItemDrag>();
    item->RemovePolygon();
    std::erase(activeItems, item);
    if (item == currentItem) currentItem = {}; // nobody may take its piece any more
}

bool PolygonsScrollView::IsStillSeen(Engine::RectTransform& cell) const {
    auto item = cell.GetComponent<PolygonScrollItemDrag>();
    return slide.IsAlive() && IsInView(*item);
}

PolygonsScrollView::Item PolygonsScrollView::CalculateCenterElement() const {
    return Nearest(activeItems, GetTransform().Position().x);
}

PolygonsScrollView::Item PolygonsScrollView::CellOf(const Piece& piece) const {
    auto cells = activeItems;
    std::erase_if(cells, [&](const Item& cell) { return cell->PolygonData() != piece; });
    return Nearest(cells, GetTransform().Position().x);
}

void PolygonsScrollView::SetCurrentItem(Item item) {
    currentItem = item;
    OnCurrentItemChanged(item);
}

bool PolygonsScrollView::SelectCenter() {
    auto center = CalculateCenterElement();
    if (center == currentItem || (currentItem && !FollowsCenter())) return false;
    SetCurrentItem(center);
    return true;
}

void PolygonsScrollView::HearValueChanged(Vector2) {
    if (SelectCenter()) AnalyticsStats().TrackPicture("poly_scroll");
    float speed = glm::length(spindraRect->Velocity());
    if (speed < scrollSettings->velocityToSnap && !IsDragged() && lastFrameVelocity > speed && IsEndless() &&
        !isSnapping) {
        spindraRect->StopMovement();
        Snap(scrollSettings->snapDuration);
    }
    lastFrameVelocity = glm::length(spindraRect->Velocity());
    auto center = CalculateCenterElement();
    if (isScrollShown && std::exchange(closestToCenter, center) != center) PlaySnapSound();
}

void PolygonsScrollView::PlaySnapSound() {
    float now = Engine::Time::Realtime();
    if (isSnapping || now - lastSoundTime <= minScrollSwitchSoundDelay) return;
    lastSoundTime = now;
    PlayVaried(AudioKeys::Gameplay::WHEEL_POLYGON, 0.05f);
    TapticManager::Instance()->PlayTaptic(TapticEventType::ScrollPolygon);
}

void PolygonsScrollView::Snap(float duration, Item to, float x) {
    if (!to) to = currentItem ? currentItem : CalculateCenterElement(); // the row may have been pulled past it
    if (!to || !IsEndless()) return;
    snap.Kill();
    float way = GetTransform().Position().x + x - to->WorldX();
    isSnapping = true;
    // Cells may come and go meanwhile, so the row is moved step by step.
    snap = Engine::Tween::Progress(
        [this, way, done = 0.0f](float t) mutable {
            spindraRect->MoveContent({way * t - done, 0});
            done = way * t;
        },
        duration)
               .SetEase(scrollSettings->snapAnimationCurve)
               .SetTarget(this)
               .OnComplete([this] {
                   isSnapping = false;
                   PlaySnapSound();
               });
}

void PolygonsScrollView::HearDragEnded() {
    if (glm::length(spindraRect->Velocity()) < 5) Snap(scrollSettings->snapDuration);
}

void PolygonsScrollView::PlayElementsGlow() {
    float delay = 0;
    for (const auto& cell : CellsFromLeft()) {
        Scheduler::Instance()->CallMethodWithDelay(
            this,
            [cell] {
                if (cell && cell->Owner().IsActiveInHierarchy() && cell->Polygon()) cell->Polygon()->InitializeGlare();
            },
            delay);
        delay += delayBetweenElements;
    }
}

// After all that moves the row, so that no cell is ever seen with the look of another place.
void PolygonsScrollView::LateUpdate() {
    if (isSnapping && IsDragged()) {
        snap.Kill();
        isSnapping = false;
    }
    // A window of another width may have room for more cells. A held piece keeps its own until it comes back.
    if (filledWidth != RowWidth() && isScrollShown && !IsBusy && !slide.IsAlive() && currentItem && !IsDragged()) {
        int current = IndexOf(currentItem);
        float x = IsEndless()
            ? 0
            : (currentItem->WorldX() - GetTransform().Position().x) * std::min(RowWidth() / filledWidth, 1.0f);
        bool keepsOrder = spindraRect->totalCount >= 0;
        if (!Level::Current().IsPieceTaken())
            FillRow(keepsOrder ? current : Turn(current, PiecesLeftOf(x)), x, currentItem->PolygonData());
        else if (filledWidth < RowWidth())
            spindraRect->FillView();
    }
    float largest = IsEndless() || !currentItem ? 0 : currentItem->WorldX() - GetTransform().Position().x;
    constexpr float speed = 2000; // units a second
    float step = speed * Engine::Time::Delta();
    largestX += std::clamp(largest - largestX, -step, step);
    for (const auto& cell : activeItems) UpdateCell(*cell);
}

void PolygonsScrollView::UpdateCell(PolygonScrollItemDrag& cell) const {
    const auto& look = *scrollSettings;
    float distance = cell.SeenX() - GetTransform().Position().x;
    auto factorAt = [&](float x) { return Engine::Clamp01(std::abs(x) / look.maxDistanceFromCenter); };
    float factor = factorAt(distance - largestX);
    float height =
        look.baseHeightOffset + look.scrollItemHeightCurve.Evaluate(1 - factorAt(distance)) * look.maxHeightOffset;
    cell.ContentRoot().SetLocalScale(Engine::Lerp(0.8f, 0.6f, factor));
    cell.ContentRoot().SetLocalPosition({0, height / 2, 0});
    cell.PolygonParent().SetLocalScale(look.scaleFromDistanceCurve.Evaluate(factor) * look.baseScaleCoeff);
    float outwards = 0;
    if (spindraRect->totalCount < 0) {
        // A ring that is seen almost whole would show pieces at both of its ends. What lies opposite the middle stays
        // out of sight.
        float opposite = static_cast<float>(CurrentScrollElementsCount()) * ElementSize / 2;
        outwards = look.scrollItemWidthCurve.Evaluate(factor) * look.maxWidthOffset +
            Engine::Clamp01((std::abs(distance) - opposite) / (ElementSize / 2) + 1) * RowWidth() / 2;
    }
    cell.PolygonParent().SetLocalPosition({distance < largestX ? -outwards : outwards, height, 0});
}

}

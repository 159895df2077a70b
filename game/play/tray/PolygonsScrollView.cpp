#include "game/play/tray/PolygonsScrollView.h"

#include <algorithm>
#include <cmath>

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
        for (const auto& cell : activeItems) cell->MainRoot().SetLocalPosition({cell->SlideOffset * (1 - t), 0, 0});
    };
    place(0);
    slide = Engine::Tween::Progress(place, duration).SetEase(curve).SetTarget(this).OnComplete(std::move(onComplete));
}

void PolygonsScrollView::FillRow() {
    currentLayer = Level::Current().PlayedLayer();
    pieces = Level::Current().OpenPieces(currentLayer);
    FillRow(Balance(0));
}

void PolygonsScrollView::CloseGap(int center, Piece current) {
    std::vector<std::pair<Piece, float>> seen;
    for (const auto& cell : CellsFromLeft())
        if (IndexOf(cell) < CurrentScrollElementsCount()) seen.emplace_back(cell->PolygonData(), cell->SeenX());
    FillRow(center, current);

    // Both rows are parts of the same ring. From the middle piece on, their cells correspond one by one; what comes
    // into view follows its neighbour.
    auto cells = CellsFromLeft();
    float middle = GetTransform().Position().x;
    int now = static_cast<int>(std::find(cells.begin(), cells.end(), closestToCenter) - cells.begin()), before = -1;
    for (int i = 0; i < static_cast<int>(seen.size()); i++)
        if (seen[i].first == closestToCenter->PolygonData() &&
            (before < 0 || std::abs(seen[i].second - middle) < std::abs(seen[before].second - middle)))
            before = i;
    for (int i = 0; before >= 0 && i < static_cast<int>(cells.size()); i++) {
        int match = std::clamp(i - now + before, 0, static_cast<int>(seen.size()) - 1);
        cells[i]->SlideOffset = seen[match].second - cells[match - before + now]->WorldX();
    }
    SlideIn(scrollSettings->shiftDuration, Engine::Curve::Smooth(), [this] { SelectCenter(); });
}

std::vector<PolygonsScrollView::Item> PolygonsScrollView::CellsFromLeft() const {
    auto cells = activeItems;
    std::sort(cells.begin(), cells.end(), [](const Item& a, const Item& b) { return a->WorldX() < b->WorldX(); });
    return cells;
}

int PolygonsScrollView::Balance(int center) {
    int count = CurrentScrollElementsCount(), middle = (count - 1) / 2;
    if (IsEndless() || count == 0) return center;
    std::rotate(pieces.begin(), pieces.begin() + (center + count - middle) % count, pieces.end());
    return middle;
}

void PolygonsScrollView::FillRow(int center, Piece current) {
    snap.Kill();
    isSnapping = false;
    int count = CurrentScrollElementsCount();
    filledWidth = RowWidth();
    int before = IsEndless() ? Reach() : std::clamp(center, count - 1 - Room(), Room());
    spindraRect->infosCount = IsEndless() ? count : 0; // a finite row doesn't begin anew
    spindraRect->totalCount = IsEndless() ? -1 : count;
    spindraRect->RefillCells(IsEndless() ? center - before : 0);
    while (spindraRect->NewItemAtEnd() > 0 && !IsEndless()) {} // it begins before the view, or has all its pieces
    auto content = spindraRect->Content();
    content->SetAnchoredPosition({-(static_cast<float>(before) + 0.5f) * ElementSize, content->AnchoredPosition().y});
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
    item->MainRoot().SetLocalPosition(follows ? neighbour->MainRoot().LocalPosition() : Vector3(0));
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

static PolygonsScrollView::Item Nearest(const std::vector<PolygonsScrollView::Item>& cells, float x) {
    auto nearest = std::min_element(cells.begin(), cells.end(),
        [=](const auto& a, const auto& b) { return std::abs(a->WorldX() - x) < std::abs(b->WorldX() - x); });
    return nearest == cells.end() ? PolygonsScrollView::Item() : *nearest;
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

void PolygonsScrollView::Snap(float duration, Item to) {
    if (!to) to = currentItem;
    if (!to || !IsEndless()) return;
    snap.Kill();
    float way = GetTransform().Position().x - to->WorldX();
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
        bool keepsOrder = spindraRect->totalCount >= 0;
        if (!Level::Current().IsPieceTaken())
            FillRow(keepsOrder ? current : Balance(current), currentItem->PolygonData());
        else if (filledWidth < RowWidth())
            spindraRect->FillView();
    }
    float largest = 0, first = 0, last = 0, middle = GetTransform().Position().x;
    if (!IsEndless() && currentItem) {
        auto cells = CellsFromLeft();
        first = cells.front()->WorldX() - middle;
        last = cells.back()->WorldX() - middle;
        largest = Squeezed(currentItem->WorldX() - middle);
    }
    constexpr float speed = 2000; // units a second
    float step = speed * Engine::Time::Delta();
    for (auto [value, target] : {std::pair(&largestX, largest), {&firstX, first}, {&lastX, last}})
        *value += std::clamp(target - *value, -step, step);
    for (const auto& cell : activeItems) UpdateCell(*cell);
}

void PolygonsScrollView::UpdateCell(PolygonScrollItemDrag& cell) const {
    const auto& look = *scrollSettings;
    float place = cell.MainRoot().Position().x - GetTransform().Position().x, distance = Squeezed(place);
    auto factorAt = [&](float x) { return Engine::Clamp01(std::abs(x) / look.maxDistanceFromCenter); };
    float factor = factorAt(distance - largestX);
    float height =
        look.baseHeightOffset + look.scrollItemHeightCurve.Evaluate(1 - factorAt(distance)) * look.maxHeightOffset;
    cell.ContentRoot().SetLocalScale(Engine::Lerp(0.8f, 0.6f, factor));
    cell.ContentRoot().SetLocalPosition({0, height / 2, 0});
    float outwards = look.scrollItemWidthCurve.Evaluate(factor) * look.maxWidthOffset;
    // A ring that is seen almost whole would show pieces at both of its ends. What lies opposite the middle stays out
    // of sight.
    float opposite = static_cast<float>(CurrentScrollElementsCount()) * ElementSize / 2;
    if (spindraRect->totalCount < 0)
        outwards += Engine::Clamp01((std::abs(distance) - opposite) / (ElementSize / 2) + 1) * RowWidth() / 2;
    cell.PolygonParent().SetLocalScale(look.scaleFromDistanceCurve.Evaluate(factor) * look.baseScaleCoeff);
    float x = distance - place + (distance < largestX ? -outwards : outwards);
    cell.PolygonParent().SetLocalPosition({x, height, 0});
}

}

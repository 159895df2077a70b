#include "game/play/tray/PolygonsScrollViewDrag.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Hand.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/play/layers/GameplayFragmentsView.h"

namespace Game {

using Engine::Vector3;

DESCRIBED(PolygonsScrollViewDrag)

static constexpr float PolygonsSwitchOffset = 2000, SwitchDuration = 0.5f;

void PolygonsScrollViewDrag::OnEnable() {
    PolygonsScrollView::OnEnable();
    Listen(GameplayFragmentsView::OnFragmentsScrollingChanged, &PolygonsScrollViewDrag::HearStripScrolling);
    Listen(Level::OnLayerChosen, &PolygonsScrollViewDrag::HearLayer);
    Listen(Level::OnPolygonTaken, &PolygonsScrollViewDrag::HearTaken);
    Listen(Level::OnPolygonDroped, &PolygonsScrollViewDrag::HearDropped);
    Listen(Level::OnPolygonPlaced, &PolygonsScrollViewDrag::RemovePolygonData);
}

void PolygonsScrollViewDrag::BindCell(PolygonScrollItemDrag& cell) {
    cell.OnItemDragBegin = [this](Engine::PointerEvent& event, PolygonScrollItemDrag& item) {
        HearDragBegin(event, item);
    };
}

// A row that rolls in from the side goes up to a whole cell between two frames, too quick for every eye. Whoever
// presses it means the piece that comes to rest there.
PolygonsScrollView::Item PolygonsScrollViewDrag::ItemMeantAt(Engine::Vector2 screenPosition) const {
    float x = Engine::Camera::Main()->ScreenToWorld({screenPosition, 0}).x;
    auto distance = [x](const Item& item) {
        bool isQuick = std::abs(item->SlideOffset) > 2 * ElementSize;
        return std::abs(item->PolygonParent().Position().x - x + (isQuick ? item->WorldX() - item->SeenX() : 0));
    };
    auto nearest = std::min_element(activeItems.begin(), activeItems.end(),
        [&](const Item& a, const Item& b) { return distance(a) < distance(b); });
    return nearest == activeItems.end() || distance(*nearest) > ElementSize / 2 ? Item() : *nearest;
}

void PolygonsScrollViewDrag::OnPointerDown(Engine::PointerEvent& event) {
    OnTouched();
    auto seen = ItemMeantAt(event.position);
    press = {event.pointer, event.pressTime, event.under->GetComponentAbove<PolygonScrollItemDrag>(),
        seen ? seen->PolygonData() : nullptr, seen ? seen->WorldX() - GetTransform().Position().x : 0};
}

bool PolygonsScrollViewDrag::IsPressed(const PolygonData& piece) const {
    auto event = Engine::Pointers::Current(press.finger);
    return event && event->pressTime == press.time && press.piece.get() == &piece;
}

// He means the piece that he has pressed, wherever the row has gone meanwhile.
void PolygonsScrollViewDrag::HearDragBegin(Engine::PointerEvent& event, PolygonScrollItemDrag& cell) {
    if (IsBusy) return;
    if (isStripScrolling) return Snap(0.2f);
    auto item = ItemMeantAt(event.position);
    bool isPressed = event.pointer == press.finger && press.piece && IsPressed(*press.piece);
    if (isPressed && (!item || item->PolygonData() != press.piece))
        if (auto pressed = CellOf(press.piece)) item = pressed;
    SetCurrentItem(item ? item : Item(&cell));
    // The row has gone along with a hand that began sideways. It goes back, since the next piece comes to the gap.
    if (isPressed && IsScrolling()) Snap(0.2f, CurrentItem(), press.x);
    OnDraggedFromScroll(event);
}

// While the booster has pieces left, it chooses the next one, not the tray.
bool PolygonsScrollViewDrag::FollowsCenter() const {
    return PolygonsScrollView::FollowsCenter() && !Level::Current().IsBoosterPlacing();
}

bool PolygonsScrollViewDrag::CanChoose() const {
    return !IsBusy && !Level::Current().IsPieceTaken() && !Level::Current().IsBoosterPlacing();
}

void PolygonsScrollViewDrag::OnPointerUp(Engine::PointerEvent& event) {
    auto pressed = CanChoose() && Engine::Hand::Of(event.pointer).IsPress() ? ItemMeantAt(event.position) : Item();
    if (pressed && !IsEndless())
        SetCurrentItem(pressed);
    else if (!Level::Current().IsPieceTaken() && (pressed || glm::length(event.delta) < 1))
        Snap(0.2f, pressed);
}

// An endless row scrolls by itself. In one that lies still, each notch chooses the next piece, and the first after the
// last.
void PolygonsScrollViewDrag::OnWheel(Engine::PointerEvent& event) {
    if (IsEndless() || !CanChoose() || !CurrentItem()) return;
    float onwards = event.IsWheelSideways() ? event.wheel.x : -event.wheel.y;
    turned = onwards * turned < 0 ? onwards : turned + onwards;
    int notches = static_cast<int>(turned);
    turned -= static_cast<float>(notches);
    int count = CurrentScrollElementsCount(), chosen = (IndexOf(CurrentItem()) + notches % count + count) % count;
    if (notches != 0) SetCurrentItem(CellOf(pieces[chosen]));
}

void PolygonsScrollViewDrag::HearTaken(const PolygonData& piece) {
    HoldRow(true);
    if (!Level::Current().IsOpen(piece)) RemovePolygonData(piece); // the booster's doesn't come back
}

// Another finger may have held the row aside when the piece was taken.
void PolygonsScrollViewDrag::HearDropped(const PolygonData&) {
    HoldRow(false);
    if (!CurrentItem()) SelectCenter();
    if (CurrentItem() && std::abs(CurrentItem()->WorldX() - GetTransform().Position().x) > 1) Snap(0.2f);
}

void PolygonsScrollViewDrag::RemovePolygonData(const PolygonData& data) {
    auto isRemoved = [&](const auto& piece) { return piece->PolygonId == data.PolygonId; };
    auto place = std::find_if(pieces.begin(), pieces.end(), isRemoved);
    if (place == pieces.end()) return; // it has gone already, or the row shows another layer now

    // The first cell is needed as long as there is any piece, so a hand that is about to drag doesn't lose its own.
    if (press.cell) press.cell->Owner().SetSiblingIndex(0);
    // The next piece comes to the place of the one that has gone, so a hand that stays there finds all in their order.
    // A row that lies still gets shorter at the side that reaches farther. When that is the left one, its first piece
    // comes around to the end: each time for a hand at the right end.
    int index = static_cast<int>(place - pieces.begin());
    auto cell = CellOf(*place);
    float x = cell ? cell->WorldX() - GetTransform().Position().x : 0;
    bool wasEndless = IsEndless();
    pieces.erase(place);
    int piecesLeft = PiecesLeftOf(x);
    index = Turn(index, wasEndless ? piecesLeft : std::clamp(piecesLeft, index - 1, index));
    coveredGap = {};
    // The booster goes on there, and so does a hand where the row lies still.
    bool staysThere = !pieces.empty() && (!IsEndless() || Level::Current().IsBoosterPlacing());
    CloseGap(index, x, staysThere ? pieces[index] : nullptr);
}

void PolygonsScrollViewDrag::HearLayer(int, LayerChoice how) {
    switchDelay =
        how == LayerChoice::Swipe ? minScrollSwitchDelayAfterFragmentSwipe : minScrollSwitchDelayAfterFragmentPress;
    shouldPlayGlareAfterSwitch = how == LayerChoice::Next;
}

void PolygonsScrollViewDrag::LateUpdate() {
    int layer = Level::Current().PlayedLayer();
    if (isInitializeFinished && layer != currentLayer && layer != Level::None && !isStripScrolling &&
        !Level::Current().IsPieceTaken() && !IsDragged() && (switchDelay -= Engine::Time::Delta()) < 0)
        UpdateCurrentFragment();
    // The others close the gap of a piece as soon as the hand has carried it away. So the row lies still when that is
    // placed and the eye comes back for the next one.
    float edge = Engine::RectOf(*this).WorldCorners()[2].y;
    auto isAway = [=](const Item& cell) {
        auto piece = cell->Polygon();
        return piece && !piece->Owner().IsBelow(cell->Owner()) && piece->GetTransform().Position().y > edge;
    };
    auto away = std::find_if(activeItems.begin(), activeItems.end(), isAway);
    Item gap = away == activeItems.end() ? Item() : *away;
    if (gap != coveredGap && !slide.IsAlive()) CoverGap(coveredGap = gap);
    PolygonsScrollView::LateUpdate();
}

// The old row leaves on one side, the new one comes from the other.
void PolygonsScrollViewDrag::UpdateCurrentFragment() {
    int layer = Level::Current().PlayedLayer();
    OnPolygonsLayerChanged(layer, shouldPlayGlareAfterSwitch);
    float way = std::max(PolygonsSwitchOffset, RowWidth() + ElementSize), offset = layer > currentLayer ? way : -way;
    // A row that was only on its way and hasn't come into view isn't seen leaving either.
    bool isSeen =
        std::any_of(activeItems.begin(), activeItems.end(), [&](const Item& cell) { return IsInView(*cell); });
    for (const auto& cell : activeItems) {
        auto piece = cell->Polygon();
        if (!isSeen || !piece || !piece->Owner().IsBelow(cell->Owner())) continue;
        piece->TryKillGlareEffect();
        piece->Owner().SetParent(&Owner(), true);
        auto& transform = piece->GetTransform();
        float begun = cell->SeenX() - cell->WorldX();
        Engine::Tween::Move(&transform, transform.LocalPosition() - Vector3(begun + offset, 0, 0), SwitchDuration)
            .SetEase(Engine::Curve::Smooth())
            .SetTarget(piece)
            .OnComplete([piece] {
                if (!piece) return;
                piece->GetTransform().SetLocalScale(1);
                Modules::General::ObjectPoolHelper::ReturnToPool(&piece->Owner());
            });
    }
    FillRow();
    SlideIn(offset, SwitchDuration, Engine::Curve::Smooth(), [this] { PlayElementsGlow(); });
}

}

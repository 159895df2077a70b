#include "game/play/tray/PolygonsScrollViewDrag.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/play/GameController.h"
#include "game/play/layers/GameplayFragmentsView.h"
#include "game/play/pieces/GameplayInputDefault.h"

namespace Game {

using Engine::Vector3;

DESCRIBED(PolygonsScrollViewDrag)

static constexpr float PolygonsSwitchOffset = 2000, SwitchDuration = 0.5f;

void PolygonsScrollViewDrag::OnEnable() {
    PolygonsScrollView::OnEnable();
    Listen(GameplayFragmentsView::OnFragmentsScrollingChanged, &PolygonsScrollViewDrag::HearStripScrolling);
    Listen(GameController::Instance()->Layers().OnChanged, &PolygonsScrollViewDrag::HearLayer);
    Listen(Polygon::OnTaken, &PolygonsScrollViewDrag::HearTaken);
    Listen(Polygon::OnDroped, &PolygonsScrollViewDrag::HearDropped);
}

void PolygonsScrollViewDrag::BindCell(PolygonScrollItemDrag& cell) {
    cell.OnItemDragBegin = [this](Engine::PointerEvent& event, PolygonScrollItemDrag& item) {
        HearDragBegin(event, item);
    };
}

void PolygonsScrollViewDrag::HearDragBegin(Engine::PointerEvent& event, PolygonScrollItemDrag& cell) {
    if (IsBusy) return;
    // A finger that has stopped the thrown row doesn't take a piece by accident.
    if (isStripScrolling || !event.canClick) return Snap(0.2f);
    // While the row glides, he means the piece that he sees there, and otherwise the one that is about to come there.
    float x = event.WorldPosition().x;
    auto isAt = [x](const Item& item) { return std::abs(item->SeenX() - x) < ElementSize / 2; };
    auto seen = std::find_if(activeItems.begin(), activeItems.end(), isAt);
    SetCurrentItem(seen == activeItems.end() ? Item(&cell) : *seen);
    OnDraggedFromScroll(event);
}

// While the booster has pieces left, it chooses the next one, not the tray.
bool PolygonsScrollViewDrag::FollowsCenter() const {
    return PolygonsScrollView::FollowsCenter() && !GameplayInputDefault::IsBoosterRunning();
}

void PolygonsScrollViewDrag::HearPointerUp(Engine::PointerEvent& event) {
    if (!GameController::IsTouchActive()) PolygonsScrollView::HearPointerUp(event);
}

// A row that was about to leave stays when one of its pieces is taken.
void PolygonsScrollViewDrag::HearTaken(Polygon& piece) {
    HoldRow(true);
    GameController::Instance()->Layers().Choose(piece.Layer(), LayerChoice::Piece);
}

// Another finger may have held the row aside when the piece was taken.
void PolygonsScrollViewDrag::HearDropped(Polygon&) {
    HoldRow(false);
    if (CurrentItem() && std::abs(CurrentItem()->WorldX() - GetTransform().Position().x) > 1) Snap(0.2f);
}

void PolygonsScrollViewDrag::RemovePolygonData(const PolygonData& data) {
    auto layer = infosByLayer.find(data.LayerIndex);
    if (layer == infosByLayer.end()) return;
    auto isRemoved = [&](const auto& piece) { return piece->PolygonId == data.PolygonId; };
    auto place = std::find_if(layer->second.begin(), layer->second.end(), isRemoved);
    if (place == layer->second.end()) return;
    if (&layer->second != pieces) return void(layer->second.erase(place));

    // How many cells right of the middle the gap is. One that isn't seen any more is somewhere on the right.
    int gap = CurrentScrollElementsCount();
    for (const auto& cell : activeItems)
        if (int way = static_cast<int>(std::lround((cell->WorldX() - GetTransform().Position().x) / ElementSize));
            cell->PolygonData() == *place && std::abs(way) < std::abs(gap))
            gap = way;
    // The others close it from the right. In a row that lies still the middle piece stays, and after the last piece the
    // row begins anew.
    bool wasEndless = IsEndless();
    int index = static_cast<int>(place - pieces->begin()), center = IndexOf(CalculateCenterElement());
    if (gap == 0 || (gap < 0 && wasEndless)) center = (center + 1) % CurrentScrollElementsCount();
    if (center > index) center--;
    pieces->erase(place);
    // When the others fit, the row is no longer endless. The piece in its middle stays there.
    if (wasEndless) center = Balance(center);
    // The booster goes on with the piece that comes into the gap.
    CloseGap(center, GameplayInputDefault::IsBoosterRunning() ? gap : 0);
}

void PolygonsScrollViewDrag::HearLayer(int, LayerChoice how) {
    switchDelay =
        how == LayerChoice::Swipe ? minScrollSwitchDelayAfterFragmentSwipe : minScrollSwitchDelayAfterFragmentPress;
    shouldPlayGlareAfterSwitch = how == LayerChoice::Next;
}

void PolygonsScrollViewDrag::LateUpdate() {
    int layer = GameController::Instance()->Layers().Played();
    if (isInitializeFinished && layer != currentLayer && layer != PlayedLayers::None && !isStripScrolling &&
        !GameController::IsTouchActive() && !IsDragged() && (switchDelay -= Engine::Time::Delta()) < 0)
        UpdateCurrentFragment();
    PolygonsScrollView::LateUpdate();
}

// The old row leaves on one side, the new one comes from the other.
void PolygonsScrollViewDrag::UpdateCurrentFragment() {
    int layer = GameController::Instance()->Layers().Played();
    OnPolygonsLayerChanged(layer, shouldPlayGlareAfterSwitch);
    float way = std::max(PolygonsSwitchOffset, RowWidth() + ElementSize), offset = layer > currentLayer ? way : -way;
    // A row that was only on its way and hasn't come into view isn't seen leaving either.
    bool isSeen = std::any_of(activeItems.begin(), activeItems.end(), [&](const Item& cell) {
        return std::abs(cell->SeenX() - GetTransform().Position().x) < (RowWidth() + ElementSize) / 2;
    });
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
    currentLayer = layer;
    pieces = &infosByLayer[layer];
    FillRow();
    SlideIn(offset, SwitchDuration, Engine::Curve::Smooth(), [this] { PlayElementsGlow(); });
}

}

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
    if (isStripScrolling || isSnapping || HasJustMoved()) return Snap(0.2f);
    SetCurrentItem(&cell);
    OnDraggedFromScroll(event);
}

// While the booster has pieces left, it chooses the next one, not the tray.
void PolygonsScrollViewDrag::SelectCenter() {
    auto center = CalculateCenterElement();
    if (!GameplayInputDefault::IsBoosterRunning() && center != CurrentItem()) SetCurrentItem(center);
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

// The row is laid out at once as it will be without the piece, then its cells glide there from where they were.
void PolygonsScrollViewDrag::RemovePolygonData(const PolygonData& data) {
    slide.Complete();
    auto layer = infosByLayer.find(data.LayerIndex);
    if (layer == infosByLayer.end()) return;
    auto isRemoved = [&](const auto& piece) { return piece->PolygonId == data.PolygonId; };
    auto place = std::find_if(layer->second.begin(), layer->second.end(), isRemoved);
    if (place == layer->second.end()) return;
    if (&layer->second != pieces) return void(layer->second.erase(place));

    // How many cells right of the middle the gap is; the piece was taken from the current cell.
    auto centerCell = CalculateCenterElement();
    auto cell = CurrentItem() && CurrentItem()->PolygonData() == *place ? CurrentItem() : centerCell;
    float middle = GetTransform().Position().x;
    int gap = static_cast<int>(std::lround((cell->WorldX() - middle) / ElementSize));
    int index = static_cast<int>(place - pieces->begin()), before = CurrentScrollElementsCount(), count = before - 1;
    int center = IndexOf(centerCell);

    // The others close the gap from the right; where they lie still, so that they stay around the middle.
    bool wasEndless = IsEndless(), prefersLeft = index == count || count < ShortRow,
         comesFromLeft = !wasEndless && (gap < 0 || (gap == 0 && index > 0 && prefersLeft));
    int next = gap == 0 ? index + (comesFromLeft ? -1 : 1) : gap < 0 && !comesFromLeft ? center + 1 : center;
    next = (next + before) % before;
    if (next > index) next--;
    pieces->erase(place);
    // When the others fit, the row is no longer endless. The piece in its middle stays there.
    if (wasEndless) next = Balance(next);

    IsBusy = true;
    // The booster goes on with the piece that comes into the gap.
    FillRow(next, GameplayInputDefault::IsBoosterRunning() ? gap : 0);
    SlideIn(
        [=](PolygonScrollItemDrag& moved) {
            int slot = static_cast<int>(std::lround((moved.WorldX() - middle) / ElementSize));
            if (comesFromLeft) return slot <= gap ? -ElementSize : 0.0f;
            return slot >= gap ? ElementSize : 0.0f;
        },
        scrollSettings->shiftDuration, Engine::Curve::Smooth(),
        [this] {
            IsBusy = false;
            SelectCenter();
        });
}

void PolygonsScrollViewDrag::HearLayer(int, LayerChoice how) {
    switchDelay =
        how == LayerChoice::Swipe ? minScrollSwitchDelayAfterFragmentSwipe : minScrollSwitchDelayAfterFragmentPress;
    shouldPlayGlareAfterSwitch = how == LayerChoice::Next;
}

void PolygonsScrollViewDrag::Update() {
    PolygonsScrollView::Update();
    int layer = GameController::Instance()->Layers().Played();
    if (!isInitializeFinished || layer == currentLayer || layer == PlayedLayers::None || isStripScrolling ||
        GameController::IsTouchActive() || IsDragged() || (switchDelay -= Engine::Time::Delta()) >= 0)
        return;
    UpdateCurrentFragment();
}

// The old row leaves on one side, the new one comes from the other.
void PolygonsScrollViewDrag::UpdateCurrentFragment() {
    int layer = GameController::Instance()->Layers().Played();
    slide.Complete();
    OnPolygonsLayerChanged(layer, shouldPlayGlareAfterSwitch);
    float way = std::max(PolygonsSwitchOffset, RowWidth() + ElementSize), offset = layer > currentLayer ? way : -way;
    for (const auto& cell : activeItems) {
        auto piece = cell->Polygon();
        if (!piece || !piece->Owner().IsBelow(cell->Owner())) continue;
        piece->TryKillGlareEffect();
        piece->Owner().SetParent(&Owner(), true);
        auto& transform = piece->GetTransform();
        Engine::Tween::Move(&transform, transform.LocalPosition() - Vector3(offset, 0, 0), SwitchDuration)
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
    SlideIn([offset](PolygonScrollItemDrag&) { return offset; }, SwitchDuration, Engine::Curve::Smooth(),
        [this] { PlayElementsGlow(); });
}

}

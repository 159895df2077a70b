#include "game/play/tray/PolygonScrollItem.h"

#include <cmath>

#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/play/level/Level.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(ScrollRectExCustom)
DESCRIBED(PolygonScrollItem)
DESCRIBED(PolygonScrollItemDrag)

// A finger that has stopped a thrown row holds that first.
bool ScrollRectExCustom::BelongsToParents(const PointerEvent& event) const {
    float angle = std::atan2(std::abs(event.delta.x), event.delta.y) * 180 / Engine::Pi;
    return !event.canClick || angle > DragAngle + 0.001f;
}

void ScrollRectExCustom::OnDrag(PointerEvent& event) {
    ScrollRectEx::OnDrag(event);
    if (!IsRouted(event) || event.WorldPosition().y < Engine::RectOf(*this).WorldCorners()[2].y) return;
    OnEndDrag(event);
    event.canClick = true; // nobody goes so far by accident
    BeginOwnDrag(event);
}

void PolygonScrollItemDrag::OnEnable() {
    Listen(scrollRectExCustom->OnBeginDragFromScroll, &PolygonScrollItemDrag::HearBegin);
}

void PolygonScrollItemDrag::HearBegin(Engine::PointerEvent& event) {
    if (!Level::Current().IsPieceTaken() && OnItemDragBegin) OnItemDragBegin(event, *this);
}

void PolygonScrollItem::SetData(std::shared_ptr<Game::PolygonData> data) {
    RemovePolygon();
    polygonData = std::move(data);
    if (!polygonData) return;
    polygon = ObjectCreator::TakeFromPool<Game::Polygon>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::Polygon), &polygonParent->Owner());
    polygon->Init(polygonData);
    polygon->StartScrollPosition = -polygon->CenterPosition();
    polygon->GetTransform().SetLocalPosition({polygon->StartScrollPosition, 0});
    polygon->ScaleAnimationRoot().SetLocalScale(polygon->Scale());
}

void PolygonScrollItem::Glide(float t) {
    constexpr float depth = 300; // below the tray's middle no piece is seen any more
    if (ComesAround)
        mainRoot->SetLocalPosition({t < 0.5f ? SlideOffset : 0, (std::abs(2 * t - 1) - 1) * depth, 0});
    else
        mainRoot->SetLocalPosition({Engine::Lerp(SlideOffset, RestOffset, t), 0, 0});
}

void PolygonScrollItem::RemovePolygon() {
    if (polygon && polygon->Owner().IsBelow(Owner()))
        Modules::General::ObjectPoolHelper::ReturnToPool(&polygon->Owner());
    polygon = {};
    polygonData = {};
}

}

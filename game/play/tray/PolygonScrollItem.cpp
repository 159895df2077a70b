#include "game/play/tray/PolygonScrollItem.h"

#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/play/GameController.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Bind;

DESCRIBED(PolygonScrollItemDrag)

void PolygonScrollItemDrag::OnEnable() {
    Listen(scrollRectExCustom->OnBeginDragFromScroll, &PolygonScrollItemDrag::HearBegin);
    Listen(scrollRectExCustom->OnEndDragFromScroll, &PolygonScrollItemDrag::HearEnd);
}

void PolygonScrollItemDrag::HearBegin(Engine::PointerEvent& event) {
    if (!GameController::IsTouchActive() && OnItemDragBegin) OnItemDragBegin(event, *this);
}

void PolygonScrollItemDrag::HearEnd(Engine::PointerEvent& event) {
    if (OnItemDragEnded) OnItemDragEnded(event, *this);
}

void PolygonScrollItemDrag::SetData(std::shared_ptr<Game::PolygonData> data) {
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

void PolygonScrollItemDrag::RemovePolygon() {
    if (polygon && polygon->Owner().IsBelow(Owner()))
        Modules::General::ObjectPoolHelper::ReturnToPool(&polygon->Owner());
    polygon = {}, polygonData = {};
}

}

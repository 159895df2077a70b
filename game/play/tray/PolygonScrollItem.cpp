#include "game/play/tray/PolygonScrollItem.h"

#include <cmath>

#include "engine/animation/Tween.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/play/GameController.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(ScrollRectExCustom)
DESCRIBED(PolygonScrollItem)
DESCRIBED(PolygonScrollItemDrag)

bool ScrollRectExCustom::BelongsToParents(const PointerEvent& event) const {
    float angle = std::atan2(std::abs(event.delta.x), event.delta.y) * 180 / Engine::Pi;
    return angle > DragAngle + 0.001f;
}

void PolygonScrollItemDrag::OnEnable() {
    Listen(scrollRectExCustom->OnBeginDragFromScroll, &PolygonScrollItemDrag::HearBegin);
}

void PolygonScrollItemDrag::HearBegin(Engine::PointerEvent& event) {
    if (!GameController::IsTouchActive() && OnItemDragBegin) OnItemDragBegin(event, *this);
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

void PolygonScrollItem::RemovePolygon() {
    if (polygon && polygon->Owner().IsBelow(Owner()))
        Modules::General::ObjectPoolHelper::ReturnToPool(&polygon->Owner());
    polygon = {};
    polygonData = {};
}

void PolygonScrollItem::ScaleContent(float scale, float duration, Engine::Action whenDone) {
    auto& content = *contentRoot;
    Engine::Tween::KillTarget(&content);
    Engine::Tween::Scale(&content, Engine::Vector3(scale), duration)
        .SetDelay(hidingStartDelay)
        .SetEase(hidingCurve)
        .OnComplete(std::move(whenDone));
}

void PolygonScrollItem::Hide(Engine::Action whenHidden, float duration) {
    ScaleContent(0, duration, [this, whenHidden] {
        contentRoot->Owner().SetActive(false);
        if (whenHidden) whenHidden();
    });
}

void PolygonScrollItem::Show(Engine::Action whenShown) {
    contentRoot->Owner().SetActive(true);
    ScaleContent(1, hidingDuration, std::move(whenShown));
}

}

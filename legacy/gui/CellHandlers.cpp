#include "legacy/gui/CellHandlers.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "legacy/toolkit/ScreenSizing.h"

namespace Modules::Legacy {

DESCRIBED(ColliderResizer)
DESCRIBED(GUICellColliderSetter)
DESCRIBED(GUIMesh)

void ColliderResizer::RepositionForCell(const LayoutCellInfo& info) {
    auto collider = settedCollider ? settedCollider : GetComponent<BoxCollider>();
    if (!collider) return Log::Error("Collider not set !");
    collider->size = {info.cellRect.width * xCoof, info.cellRect.height * yCoof, 1};
}

void GUICellColliderSetter::RepositionForCell(const LayoutCellInfo& info) {
    auto collider = settedCollider ? settedCollider : GetComponent<BoxCollider>();
    if (!collider) return;
    Rect cell = info.cellRect;
    if (rePositionPlace) {
        cell = rePositionPlace->ReceivedRect();
        Vector2 away(rePositionPlace->GetTransform().Position() - GetTransform().Position());
        collider->center = {
            away * Vector2(ScreenDimensions::Width(), ScreenDimensions::Height()) / Application::ScreenSize(), 0};
    }
    collider->size = {cell.Size() * sizeMultiplier, 1};
}

void GUIMesh::RepositionForCell(const LayoutCellInfo& info) {
    auto renderer = meshRenderer ? meshRenderer : GetComponent<Renderer>();
    if (!renderer) return;
    Transform& place = GetTransform();
    Vector3 position = AtCellEdge(place.LocalPosition(), info);
    if (info.anchor == AnchorType::Center) position.y = 0;
    place.SetLocalPosition(position);
    if (cachedMeshDimensions == Vector3(0)) {
        cachedMeshDimensions = renderer->WorldBounds().Size();
        Vector3 scale = glm::abs(place.Scale());
        for (int axis = 0; axis < 3; axis++)
            if (scale[axis] > 0) cachedMeshDimensions[axis] /= scale[axis];
    }
    if (cachedMeshDimensions.x <= 0 || cachedMeshDimensions.y <= 0) return;
    Vector2 scale = info.cellRect.Size() / Vector2(cachedMeshDimensions);
    place.SetLocalScale(isUniformScale ? Vector3(std::min(scale.x, scale.y)) : Vector3(scale, place.LocalScale().z));
}

}

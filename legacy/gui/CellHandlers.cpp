#include "legacy/gui/CellHandlers.h"

#include "engine/core/Log.h"
#include "legacy/Places.h"
#include "legacy/textures/tmBatchObject.h"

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
        collider->center = {Vector2(Between(rePositionPlace->GetTransform(), collider->GetTransform())[3]), 0};
    }
    collider->size = {cell.Size() * sizeMultiplier, 1};
}

void GUIMesh::RepositionForCell(const LayoutCellInfo& info) {
    Vector3 position = AtCellEdge(GetTransform().LocalPosition(), info);
    if (info.anchor == AnchorType::Center) position.y = 0;
    GetTransform().SetLocalPosition(position);
    cell = info.cellRect.Size();
    Fit();
}

Vector3 GUIMesh::MeshSize() const {
    auto mesh = ShownMesh(meshRenderer ? meshRenderer->Owner() : Owner());
    return mesh ? mesh->GetBounds().Size() : Vector3(0);
}

void GUIMesh::Fit() {
    auto renderer = meshRenderer ? meshRenderer : GetComponent<Renderer>();
    if (!renderer) return;
    Transform& place = GetTransform();
    if (!IsMeasured()) {
        Bounds seen = renderer->WorldBounds();
        Vector3 size = seen.Size(), scale = glm::abs(place.Scale()), reach = glm::max(-seen.min, seen.max);
        // In a popup that has hardly begun to grow there is nothing to measure, or nothing but rounding.
        if (std::min(size.x, size.y) <= std::max(reach.x, reach.y) * 1e-4f) return;
        for (int axis = 0; axis < 3; axis++)
            if (scale[axis] > 0) size[axis] /= scale[axis];
        cachedMeshDimensions = size;
        measured = MeshSize();
    }
    Vector2 scale = cell / Vector2(cachedMeshDimensions);
    place.SetLocalScale(isUniformScale ? Vector3(std::min(scale.x, scale.y)) : Vector3(scale, place.LocalScale().z));
}

}

#include "legacy/gui/brimUIMask.h"

#include "engine/scene/Scene.h"
#include "legacy/toolkit/Colliders.h"

namespace Modules::Legacy {

DESCRIBED(brimUIMask)

void brimUIMask::Build() {
    Rect area = Place(anchor, size);
    if (!mesh) mesh = Make<Mesh>();
    if (auto filter = GetComponent<MeshFilter>()) filter->SetSharedMesh(mesh);
    mesh->SetVertices({{area.x, area.y, -depth}, {area.XMax(), area.y, -depth}, {area.x, area.YMax(), -depth},
        {area.XMax(), area.YMax(), -depth}});
    mesh->SetTexCoords(0, {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    mesh->SetTriangles({0, 3, 1, 2, 3, 0});
    mesh->SetBounds({{area.x, area.y, 0}, {area.XMax(), area.YMax(), 0}});

    Ref<BoxCollider> box = GetComponent<BoxCollider>();
    if (!createBoxCollider) return Destroy(box);
    if (!box) box = Owner().AddComponent<BoxCollider>();
    box->center = {area.Center(), -depth};
    box->size = {size, 0.0002f};
}

void brimUIMask::ReshapeBounds(Vector3 minDelta, Vector3 maxDelta) {
    Vector2 corner = -PartOf(anchor) * size;
    size += Vector2(maxDelta - minDelta);
    GetTransform().SetPosition(GetTransform().ToWorld({corner + Vector2(minDelta) + PartOf(anchor) * size, 0}));
    Build();
}

void brimUIMask::RepositionForCell(const LayoutCellInfo& info) {
    size = info.cellRect.Size();
    Build();
}

void brimUIMask::OnDestroy() { Destroy(mesh); }

}

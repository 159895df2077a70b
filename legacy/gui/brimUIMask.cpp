#include "legacy/gui/brimUIMask.h"

#include "engine/scene/Scene.h"
#include "legacy/toolkit/Colliders.h"

namespace Modules::Legacy {

DESCRIBED(brimUIMask)

void brimUIMask::Build() {
    Rect area = Place(anchor, size);
    Show({{{area.x, area.y, -depth}, {area.XMax(), area.y, -depth}, {area.x, area.YMax(), -depth},
              {area.XMax(), area.YMax(), -depth}},
        {}, {{0, 0}, {1, 0}, {0, 1}, {1, 1}}, {0, 3, 1, 2, 3, 0}});

    if (!createBoxCollider) return Destroy(GetComponent<BoxCollider>());
    auto box = Owner().NeedComponent<BoxCollider>();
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

}

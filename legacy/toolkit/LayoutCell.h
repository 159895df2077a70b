#pragma once

#include "engine/core/Type.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(GUILayouterType, Horizontal, Vertical)
ENUMERATION(AnchorType, Top, Bottom, Left, Right, Center)

// What a cell tells those that lie in it.
struct LayoutCellInfo {
    GUILayouterType type = GUILayouterType::Horizontal;
    AnchorType anchor = AnchorType::Center;
    Rect cellRect; // in pixels
};

// A component that fits itself into a layout cell.
class ILayoutCellHandler : public Engine::Interface {
public:
    virtual void RepositionForCell(const LayoutCellInfo& info) = 0;
};

// Moves something of this size to the cell's edge, or with size 0 onto it. What the anchor doesn't speak of stays.
inline Vector3 AtCellEdge(Vector3 place, const LayoutCellInfo& info, Vector2 size = Vector2(0)) {
    Vector2 free = (info.cellRect.Size() - size) * 0.5f;
    switch (info.anchor) {
    case AnchorType::Top: return {place.x, free.y, place.z};
    case AnchorType::Bottom: return {place.x, -free.y, place.z};
    case AnchorType::Left: return {-free.x, place.y, place.z};
    case AnchorType::Right: return {free.x, place.y, place.z};
    case AnchorType::Center: return {0, place.y, place.z};
    }
    return place;
}

}

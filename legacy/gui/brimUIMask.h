#pragma once

#include "legacy/toolkit/Anchor.h"
#include "legacy/toolkit/LayoutCell.h"
#include "legacy/toolkit/brimBaseMesh.h"

namespace Modules::Legacy {

// A flat area that covers the items behind it.
class brimUIMask : public brimBaseMesh, public ILayoutCellHandler {
public:
    Anchor anchor = Anchor::MiddleCenter;
    Vector2 size{1};
    float depth = 1;
    bool createBoxCollider = true;

    // Shows a change of the values above.
    void Build();
    // Moves the lower left and the upper right corner.
    void ReshapeBounds(Vector3 minDelta, Vector3 maxDelta);
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    void OnAwake() override { Build(); }
    DESCRIBE(brimUIMask, brimBaseMesh, anchor, size, depth, createBoxCollider)
};

}

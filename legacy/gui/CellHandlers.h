#pragma once

#include "engine/graphics/Renderer.h"
#include "legacy/gui/GUILayouter.h"
#include "legacy/toolkit/Colliders.h"

namespace Modules::Legacy {

// Makes a collider as large as the cell, or a part of it.
class ColliderResizer : public Component, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;

private:
    float xCoof = 1, yCoof = 1;
    Ref<BoxCollider> settedCollider; // the object's own one unless set
    DESCRIBE(ColliderResizer, Component, xCoof, yCoof, settedCollider)
};

// Lays a collider over this cell, or over another one.
class GUICellColliderSetter : public Component, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    // The other cell may be laid out later.
    void LateUpdate() override {
        if (rePositionPlace && rePositionPlace->ReceivedRect() != Rect()) RepositionForCell({});
    }

private:
    Ref<GUILayoutCell> rePositionPlace;
    Ref<BoxCollider> settedCollider; // the object's own one unless set
    float sizeMultiplier = 1;
    DESCRIBE(GUICellColliderSetter, Component, rePositionPlace, settedCollider, sizeMultiplier)
};

// Scales a mesh into the cell.
class GUIMesh : public Component, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    void LateUpdate() override;

private:
    std::optional<LayoutCellInfo> waiting; // until the mesh has a size
    Ref<Renderer> meshRenderer;            // the object's own one unless set
    bool isUniformScale = true;
    Vector3 cachedMeshDimensions{0};
    DESCRIBE(GUIMesh, Component, meshRenderer, isUniformScale)
};

}

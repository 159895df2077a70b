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

// Scales a mesh into the cell, also when it comes late or becomes another one.
class GUIMesh : public Component, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    void LateUpdate() override {
        if (cell != Vector2(0) && !IsMeasured()) Fit();
    }

private:
    Vector3 MeshSize() const;
    bool IsMeasured() const { return cachedMeshDimensions != Vector3(0) && measured == MeshSize(); }
    void Fit();

    Ref<Renderer> meshRenderer; // the object's own one unless set
    bool isUniformScale = true;
    Vector2 cell{0};
    // What the mesh measures in the world, at a scale of 1, and by itself.
    Vector3 cachedMeshDimensions{0}, measured{0};
    DESCRIBE(GUIMesh, Component, meshRenderer, isUniformScale, cell)
};

}

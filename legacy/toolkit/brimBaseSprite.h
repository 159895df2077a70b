#pragma once

#include <vector>

#include "engine/graphics/Colored.h"
#include "engine/ui/BoxCollider2d.h"
#include "legacy/toolkit/Colliders.h"
#include "legacy/toolkit/LayoutCell.h"
#include "legacy/toolkit/brimBaseMesh.h"
#include "legacy/toolkit/brimSpriteCollectionData.h"

namespace Modules::Legacy {

// Whatever draws from a collection and has to be built anew when that changes.
class ISpriteCollectionForceBuild : public Engine::Interface {
public:
    virtual bool UsesSpriteCollection(Ref<brimSpriteCollectionData> spriteCollection) const = 0;
    virtual void ForceBuild() = 0;
};

// A sprite of a collection: which one, how large, in which colour.
class brimBaseSprite : public brimBaseMesh, public ISpriteCollectionForceBuild, public IColored {
public:
    // Raised when the sprite shows something else, or in another size.
    EventOf<brimBaseSprite, brimBaseSprite&> SpriteChanged;

    Ref<brimSpriteCollectionData> Collection() const { return collection; }
    void SetCollection(Ref<brimSpriteCollectionData> value);
    Ref<brimSpriteCollectionData> CollectionInst() const { return collection ? collection->Inst() : collection; }
    Color GetColor() const override { return color; }
    void SetColor(Color value) override;
    Vector3 Scale() const { return scale; }
    void SetScale(Vector3 value);
    void SetSortingOrder(int value) override { brimBaseMesh::SetSortingOrder(renderLayer = value); }
    bool FlipX() const { return scale.x < 0; }
    bool FlipY() const { return scale.y < 0; }
    void SetFlipX(bool value);
    void SetFlipY(bool value);

    int SpriteId() const { return spriteId; }
    // Shows the collection's sprite with this number, or the nearest one when there is no such.
    void SetSprite(int id);
    void SetSprite(Ref<brimSpriteCollectionData> newCollection, int id);
    // False, and no change, when the name is unknown.
    bool SetSprite(const std::string& name) { return SetSprite(collection, name); }
    bool SetSprite(Ref<brimSpriteCollectionData> newCollection, const std::string& name);
    // 0 for an unknown name.
    int GetSpriteIdByName(const std::string& name) const {
        return collection ? collection->GetSpriteIdByName(name) : 0;
    }
    // Null without a collection.
    const brimSpriteDefinition* CurrentSprite() const;

    int GetNumVertices() const { return CurrentSprite() ? static_cast<int>(CurrentSprite()->positions.size()) : 0; }
    int GetNumIndices() const { return CurrentSprite() ? static_cast<int>(CurrentSprite()->indices.size()) : 0; }

    // In the object's own space.
    Bounds GetBounds() const;
    Bounds GetUntrimmedBounds() const;
    // One pixel of the sprite becomes one of the screen.
    void MakePixelPerfect();
    // Moves the lower left and the upper right corner of the sprite.
    virtual void ReshapeBounds(Vector3, Vector3) {}
    // Gives the object a box of the kind that the sprite's collider has, in place of one of the other kind.
    void CreateSimpleBoxCollider();

    bool UsesSpriteCollection(Ref<brimSpriteCollectionData> spriteCollection) const override {
        return collection == spriteCollection;
    }
    void ForceBuild() override;

protected:
    void OnAwake() override;
    void OnDestroy() override;
    void RoundShiftChanged() override { UpdateVertices(); }
    Sources GetSources() override { return brimSpriteCollectionData::StateOf(collection); }
    void SourcesChanged() override { ForceBuild(); }

    virtual void Build() = 0;
    // It fills its cell whatever it shows, and whatever size a picture has that comes late.
    virtual void FillCell(const brimSpriteDefinition& sprite);
    virtual void UpdateVertices() { Build(); }
    virtual void UpdateColors() { ShowColor(MeshColor()); }
    virtual void UpdateMaterial() { ShowWith(CurrentSprite() ? CurrentSprite()->materialInst : Ref<Material>()); }
    virtual void UpdateCollider();
    template <class T> void Change(T& field, T value) {
        if (std::exchange(field, value) == value) return;
        UpdateVertices();
        UpdateCollider();
    }
    // The colour as the material wants it.
    Color MeshColor() const;
    bool isLayoutSizeLocked = false; // a layout cell may move the sprite, but not stretch it
    Vector2 cell{0};                 // that the sprite fills, until it gets another scale

private:
    // The object's collider of this kind while the sprite wants one, made when it is missing. Else those that were made
    // here are off, and so are others if the sprite has a say in it.
    template <class T> Ref<T> GetCollider(bool isWanted, bool hasSay);

    Ref<brimSpriteCollectionData> collection;
    Color color = Color::White;
    Vector3 scale{1};
    int spriteId = 0, renderLayer = 0;
    std::vector<Ref<PolygonCollider2d>> outlines; // made here, as the next, and a copy's own in a copy
    std::vector<Ref<Component>> colliders;
    Ref<Mesh> meshColliderMesh;
    DESCRIBE(brimBaseSprite, brimBaseMesh, cell, collection, color, scale, spriteId, renderLayer, isLayoutSizeLocked,
        outlines, colliders)
};

}

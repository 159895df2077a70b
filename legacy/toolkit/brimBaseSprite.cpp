/*
 * Shows one definition of a sprite collection, with its colliders, on top of the mesh base.
 * ForceBuild is the full path: it repairs the number, fits the cell, lets the derived class build
 * the mesh, then updates material and colliders and reports the change. Setters take shorter ways
 * where they can: a new scale refreshes only vertices and colliders, a new colour only the
 * colours. The retain count follows the collection, so replace that through SetCollection.
 */
#include "legacy/toolkit/brimBaseSprite.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Modules::Legacy {

DESCRIBED(brimBaseSprite)

void brimBaseSprite::OnAwake() {
    // An order already set on the renderer wins; 0 is taken as not chosen.
    if (SortingOrder() == 0) SetSortingOrder(renderLayer);
    brimSpriteCollectionDataRetainCount::AddRetain(collection, *this);
    ForceBuild();
}

void brimBaseSprite::OnDestroy() {
    brimSpriteCollectionDataRetainCount::RemoveRetain(collection, *this);
    // The override hides the base's version, which takes the mesh off the filter, so it has to be
    // called by name.
    brimBaseMesh::OnDestroy();
}

void brimBaseSprite::ForceBuild() {
    if (collection && (spriteId < 0 || spriteId >= collection->Count())) spriteId = 0;
    const brimSpriteDefinition* sprite = CurrentSprite();
    // Has to come before the colliders are updated, as they are multiplied by the scale found
    // here.
    if (sprite && cell != Vector2(0)) FillCell(*sprite);
    // An empty shape clears the former picture. The material and colliders are still updated
    // without a sprite, but no change is reported.
    sprite ? Build() : Show({});
    UpdateMaterial();
    UpdateCollider();
    if (!sprite) return;
    if (sprite->physicsEngine == PhysicsEngine::Physics3D && sprite->colliderType == ColliderType::Custom)
        Log::Error("Invalid mesh collider on sprite '" + Owner().Name() + "', please remove and try again.");
    SpriteChanged(*this);
}

// A cell of 200 x 50 around a natural size of 100 x 100 gives the scale (2, 0.5, 1). The untrimmed
// size is used, so transparent margins count as part of the picture. The scale is written directly
// because SetScale would forget the cell.
void brimBaseSprite::FillCell(const brimSpriteDefinition& sprite) {
    Vector2 natural(sprite.untrimmedBoundsData[1]);
    if (natural.x > 0 && natural.y > 0) scale = {cell / natural, 1};
}

const brimSpriteDefinition* brimBaseSprite::CurrentSprite() const {
    auto inst = CollectionInst();
    return inst && spriteId >= 0 && spriteId < static_cast<int>(inst->SpriteDefinitions().size())
        ? &inst->SpriteDefinitions()[spriteId]
        : nullptr;
}

// Moves the retain count from the old collection to the new one but redraws nothing; the number
// may be out of range until SetSprite or ForceBuild runs.
void brimBaseSprite::SetCollection(Ref<brimSpriteCollectionData> value) {
    brimSpriteCollectionDataRetainCount::RemoveRetain(collection, *this);
    brimSpriteCollectionDataRetainCount::AddRetain(value, *this);
    collection = value;
}

void brimBaseSprite::SetColor(Color value) {
    if (std::exchange(color, value) != value) UpdateColors();
}

Color brimBaseSprite::MeshColor() const {
    return CollectionInst() && CollectionInst()->premultipliedAlpha ? Premultiplied(color) : color;
}

void brimBaseSprite::SetScale(Vector3 value) {
    // A scale set by hand ends the fitting to a cell, even when the value is the same; otherwise
    // the next ForceBuild would overwrite it.
    cell = Vector2(0);
    if (std::exchange(scale, value) == value) return;
    UpdateVertices();
    UpdateCollider();
    SpriteChanged(*this);
}

void brimBaseSprite::SetFlipX(bool value) {
    // The absolute value makes a repeated call harmless: -2 stays -2 when flipped again. Going
    // through SetScale, a flip also gives up the cell.
    SetScale({value ? -std::abs(scale.x) : std::abs(scale.x), scale.y, scale.z});
}
void brimBaseSprite::SetFlipY(bool value) {
    SetScale({scale.x, value ? -std::abs(scale.y) : std::abs(scale.y), scale.z});
}

void brimBaseSprite::SetSprite(int id) {
    if (id == spriteId) return;
    // In a collection of 10, 12 becomes 9. The outer max comes last, so an empty collection gives
    // 0 and not -1.
    spriteId = std::max(collection ? std::min(id, collection->Count() - 1) : id, 0);
    ForceBuild();
}

void brimBaseSprite::SetSprite(Ref<brimSpriteCollectionData> newCollection, int id) {
    if (collection != newCollection) {
        SetCollection(newCollection);
        // The same number means another picture in the new collection; -1 keeps SetSprite from
        // returning early for any number from 0 up.
        spriteId = -1;
    }
    SetSprite(id);
}

bool brimBaseSprite::SetSprite(Ref<brimSpriteCollectionData> newCollection, const std::string& name) {
    int id = newCollection ? newCollection->GetSpriteIdByName(name, -1) : -1;
    if (id < 0) {
        Log::Error("SetSprite - Sprite not found in collection: " + name);
        return false;
    }
    SetSprite(newCollection, id);
    return true;
}

// The centre takes the sign of the scale but the half size doesn't, so the minimum stays below the
// maximum when mirrored: centre 1 and size 4 at scale -2 reach from -6 to 2.
static Bounds Scaled(const std::array<Vector3, 2>& centerAndSize, Vector3 scale) {
    Vector3 center = centerAndSize[0] * scale, half = centerAndSize[1] * glm::abs(scale) * 0.5f;
    return {center - half, center + half};
}

Bounds brimBaseSprite::GetBounds() const {
    return CurrentSprite() ? Scaled(CurrentSprite()->boundsData, scale) : Bounds();
}
Bounds brimBaseSprite::GetUntrimmedBounds() const {
    return CurrentSprite() ? Scaled(CurrentSprite()->untrimmedBoundsData, scale) : Bounds();
}

void brimBaseSprite::MakePixelPerfect() {
    if (!CurrentSprite()) return;
    auto inst = CollectionInst();
    if (inst->version < 2) Log::Error("Need to rebuild sprite collection.");
    // WithSigns keeps flips: at a pixel scale of 0.5, (-3, 1, 1) becomes (-0.5, 0.5, 0.5).
    SetScale(
        WithSigns(PixelPerfectScale(inst->invOrthoSize, inst->halfTargetHeight, CurrentSprite()->texelSize.y), scale));
}

void brimBaseSprite::CreateSimpleBoxCollider() {
    if (!CurrentSprite()) return;
    bool isSolid = CurrentSprite()->physicsEngine == PhysicsEngine::Physics3D;
    // The box of the other physics engine goes first, so that the object ends up with only the
    // kind its sprite uses.
    DestroyNow(isSolid ? Ref<Component>(GetComponent<BoxCollider2d>()) : Ref<Component>(GetComponent<BoxCollider>()));
    if (isSolid && !GetComponent<BoxCollider>()) Owner().AddComponent<BoxCollider>();
    if (!isSolid && !GetComponent<BoxCollider2d>()) Owner().AddComponent<BoxCollider2d>();
}

// Finds or adds the collider when it is wanted and remembers those added here. An unwanted one is
// disabled only if the sprite has a say in this kind or the collider was added here; any other is
// left as it was. The result is null when unwanted, so callers fill in only what is in use.
template <class T> Ref<T> brimBaseSprite::GetCollider(bool isWanted, bool hasSay) {
    Ref<T> found = GetComponent<T>();
    if (!found && isWanted) colliders.push_back(found = Owner().AddComponent<T>());
    bool isOwn = std::find(colliders.begin(), colliders.end(), Ref<Component>(found)) != colliders.end();
    if (found && (isWanted || hasSay || isOwn)) found->SetEnabled(isWanted);
    return isWanted ? found : Ref<T>();
}

void brimBaseSprite::UpdateCollider() {
    static const brimSpriteDefinition none;
    const brimSpriteDefinition& sprite = CurrentSprite() ? *CurrentSprite() : none;
    const auto& corners = sprite.colliderVertices;
    bool isSolid = sprite.physicsEngine == PhysicsEngine::Physics3D, isSet = sprite.colliderType != ColliderType::Unset,
         isBox = sprite.colliderType == ColliderType::Box && corners.size() >= 2,
         isMesh = sprite.colliderType == ColliderType::Mesh;
    if (auto box = GetCollider<BoxCollider>(isSolid && isBox, isSolid && isSet)) {
        box->center = corners[0] * scale;
        // The second corner is half the size, hence the doubling: 3 at scale -2 gives 12. The
        // centre above keeps its sign and moves over with the mirrored picture.
        box->size = corners[1] * glm::abs(scale) * 2.0f;
    }
    if (auto solid = GetCollider<MeshCollider>(isSolid && isMesh, isSolid && isSet)) {
        if (!meshColliderMesh) meshColliderMesh = Make<Mesh>();
        std::vector<Vector3> scaled = corners;
        for (Vector3& corner : scaled) corner *= scale;
        meshColliderMesh->SetVertices(std::move(scaled));
        // Mirroring one axis or all three turns the triangles inside out, so the reversed indices
        // are used. Two mirrored axes amount to a rotation and keep the forward ones.
        meshColliderMesh->SetTriangles(
            scale.x * scale.y * scale.z < 0 ? sprite.colliderIndicesBack : sprite.colliderIndicesFwd);
        solid->mesh = meshColliderMesh;
        solid->isConvex = sprite.colliderConvex;
    }
    // For a Custom type the sprite has no say here, so a 2D box that somebody else added stays as
    // it is.
    if (auto box = GetCollider<BoxCollider2d>(
            !isSolid && isBox, !isSolid && isSet && sprite.colliderType != ColliderType::Custom)) {
        box->offset = Vector2(corners[0] * scale);
        box->size = glm::abs(Vector2(corners[1] * scale)) * 2.0f;
    }
    std::size_t used = 0;
    // Takes colliders from the outlines list in order and adds one only when they run out. Both
    // calls below share the counter, so open chains follow on after the closed ones.
    auto outline = [&](const std::vector<std::vector<Vector2>>& chains, bool isClosed) {
        // Anything but a 2D mesh type loops over an empty list, which leaves the counter at 0.
        for (const auto& chain : !isSolid && isMesh ? chains : std::vector<std::vector<Vector2>>()) {
            if (used == outlines.size()) outlines.push_back(Owner().AddComponent<PolygonCollider2d>());
            PolygonCollider2d& collider = *outlines[used++];
            collider.points = chain;
            collider.isClosed = isClosed;
            for (Vector2& point : collider.points) point *= Vector2(scale);
            collider.SetEnabled(true);
        }
    };
    outline(sprite.polygonCollider2D, true);
    outline(sprite.edgeCollider2D, false);
    // Left-over colliders are disabled and kept for later: after three chains, a sprite with two
    // reuses the first two and switches off the third.
    for (; used < outlines.size(); used++) outlines[used]->SetEnabled(false);
}

}

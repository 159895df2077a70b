#include "engine/graphics/SpriteRenderer.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(SpriteRenderer)
DESCRIBED(SpriteMask)

Bounds SpriteRenderer::WorldBounds() const {
    Vector2 half = Size() * 0.5f, pivot = sprite ? sprite->Pivot() : Vector2(0.5f),
            middle = (Vector2(0.5f) - pivot) * Size();
    return ToWorld({{middle - half, 0}, {middle + half, 0}});
}

void SpriteRenderer::Collect(DrawList& list, const Camera&) {
    if (!mesh) mesh = Make<Mesh>();
    if (!material && !plain) {
        plain = Make<Material>("Colored");
        isChanged = true;
    }
    if (std::exchange(isChanged, false)) {
        Vector2 extent = Size(), low = -(sprite ? sprite->Pivot() : Vector2(0.5f)) * extent, high = low + extent;
        Rect part = sprite ? sprite->TextureArea() : Rect{0, 0, 1, 1};
        mesh->SetVertices({{low, 0}, {low.x, high.y, 0}, {high, 0}, {high.x, low.y, 0}});
        mesh->SetTexCoords(
            0, {{part.x, part.y}, {part.x, part.YMax()}, {part.XMax(), part.YMax()}, {part.XMax(), part.y}});
        mesh->SetColors(std::vector<Color>(4, color));
        mesh->SetTriangles({0, 1, 2, 0, 2, 3});
        mesh->RecalculateBounds();
        if (plain) plain->SetMainTexture(sprite ? sprite->GetTexture() : Ref<Texture>());
    }
    DrawItem item{mesh.Get(), (material ? material : plain).Get(), &Values(), GetTransform().LocalToWorld(), {}};
    if (auto mask = Owner().GetComponentAbove<SpriteMask>(); mask && mask->IsActiveAndEnabled())
        item.clip = mask->WorldArea();
    list.Add(item, *this);
}

Rect SpriteMask::WorldArea() const {
    Vector3 low = GetTransform().ToWorld({-size * 0.5f, 0}), high = GetTransform().ToWorld({size * 0.5f, 0});
    return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
}

}

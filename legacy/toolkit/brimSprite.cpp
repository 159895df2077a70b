#include "legacy/toolkit/brimSprite.h"

#include "engine/core/Log.h"
#include "engine/scene/Transform.h"

namespace Modules::Legacy {

DESCRIBED(brimSprite)
DESCRIBED(brimSlicedSprite)
DESCRIBED(brimClippedSprite)

void brimSprite::Build() {
    const brimSpriteDefinition* sprite = CurrentSprite();
    if (!sprite) return;
    std::vector<Vector3> vertices = sprite->positions;
    for (Vector3& vertex : vertices) vertex = Shifted(vertex * Scale());
    std::vector<Color> colors(vertices.size(), MeshColor());
    Show({std::move(vertices), std::move(colors), sprite->uvs, sprite->indices, sprite->normals, sprite->tangents});
}

void brimSprite::RepositionForCell(const LayoutCellInfo& info) {
    if (isLayoutSizeLocked)
        return GetTransform().SetLocalPosition(
            AtCellEdge(GetTransform().LocalPosition(), info, Vector2(GetUntrimmedBounds().Size())));
    cell = info.cellRect.Size();
    ForceBuild();
    GetTransform().SetLocalPosition({0, 0, GetTransform().LocalPosition().z});
}

void brimSprite::ReshapeBounds(Vector3 minDelta, Vector3 maxDelta) {
    const brimSpriteDefinition* sprite = CurrentSprite();
    Vector2 natural = sprite ? Vector2(sprite->untrimmedBoundsData[1]) : Vector2(0);
    if (natural.x <= 0 || natural.y <= 0) return;
    Bounds old = GetUntrimmedBounds();
    Vector2 size = glm::max(Vector2(old.Size() + maxDelta - minDelta) / natural, sprite->texelSize * 0.1f);
    SetScale({FlipX() ? -size.x : size.x, FlipY() ? -size.y : size.y, Scale().z});
    Vector3 away = old.min + minDelta - GetUntrimmedBounds().min;
    GetTransform().SetPosition(GetTransform().ToWorld({Vector2(away), 0}));
}

void brimSlicedSprite::PermanentUpgradeLegacyMode() {
    if (!CurrentSprite() || !std::exchange(legacyMode, false)) return;
    const brimSpriteDefinition& sprite = *CurrentSprite();
    Vector2 center(sprite.untrimmedBoundsData[0]), size(sprite.untrimmedBoundsData[1]);
    anchor = Anchor::MiddleCenter;
    bool isFound = false;
    for (int i = 0; i < 9 && !isFound; i++) {
        Vector2 away = glm::abs(center - (Vector2(0.5f) - PartOf(Anchor(i))) * size) / size;
        if ((isFound = away.x < 0.01f && away.y < 0.01f)) anchor = Anchor(i);
    }
    if (!isFound)
        Log::Error("brimSlicedSprite (" + Owner().Name() +
            ") error - Unable to determine anchor upgrading from legacy mode. Please fix this manually.");
    dimensions = size / sprite.texelSize * Vector2(Scale());
    SetScale(Vector3(1));
}

void brimSlicedSprite::SetDimensions(Vector2 value) {
    PermanentUpgradeLegacyMode();
    cell = Vector2(0);
    Change(dimensions, value);
}

void brimSlicedSprite::SetAnchor(Anchor value) {
    PermanentUpgradeLegacyMode();
    Change(anchor, value);
}

void brimSlicedSprite::FillCell(const brimSpriteDefinition& sprite) {
    Vector2 room = cell;
    PermanentUpgradeLegacyMode();
    cell = room;
    Vector2 unit = sprite.texelSize * glm::abs(Vector2(Scale()));
    if (unit.x != 0 && unit.y != 0) dimensions = cell / unit;
}

void brimSlicedSprite::Build() {
    PermanentUpgradeLegacyMode();
    const brimSpriteDefinition* sprite = CurrentSprite();
    if (!sprite || sprite->complexGeometry || sprite->positions.size() != 4 || sprite->uvs.size() != 4) return Show({});
    brimSliceBorders borders = Borders();
    Vector2 size = dimensions * sprite->texelSize * Vector2(Scale()),
            natural = Vector2(sprite->untrimmedBoundsData[1]) * glm::abs(Vector2(Scale()));
    Rect area = Place(anchor, size);
    // Where the lines between the parts run, in the sprite and on the screen. Borders that don't fit give way evenly.
    Vector2 low(borders.borderLeft, borders.borderBottom), high(borders.borderRight, borders.borderTop);
    Vector2 room = glm::min(Vector2(1), glm::abs(size) / glm::max((low + high) * natural, Vector2(1e-6f))) * natural *
        glm::sign(size);
    Vector2 lines[4] = {{0, 0}, low, Vector2(1) - high, {1, 1}},
            places[4] = {{0, 0}, low * room, size - high * room, size};
    std::vector<Vector3> vertices;
    std::vector<Vector2> coordinates;
    std::vector<int> triangles;
    for (int row = 0; row < 4; row++)
        for (int column = 0; column < 4; column++) {
            vertices.push_back(Shifted({area.x + places[column].x, area.y + places[row].y, 0}));
            coordinates.push_back(sprite->uvs[0] + (sprite->uvs[1] - sprite->uvs[0]) * lines[column].x +
                (sprite->uvs[2] - sprite->uvs[0]) * lines[row].y);
            if (row == 3 || column == 3 || (borderOnly && row == 1 && column == 1)) continue;
            int corner = row * 4 + column;
            for (int offset : {0, 5, 1, 4, 5, 0}) triangles.push_back(corner + offset);
        }
    auto alike = [](auto corners) { return corners.empty() ? corners : decltype(corners)(16, corners[0]); };
    Show({std::move(vertices), std::vector<Color>(16, MeshColor()), std::move(coordinates), std::move(triangles),
        alike(sprite->normals), alike(sprite->tangents)});
}

void brimSlicedSprite::UpdateCollider() {
    if (!createBoxCollider) return;
    Vector2 center(CachedMesh().GetBounds().Center()), size(CachedMesh().GetBounds().Size());
    if (auto box = GetComponent<BoxCollider>()) {
        box->center = {center, box->center.z};
        box->size = {size, box->size.z};
    }
    if (auto box = GetComponent<BoxCollider2d>()) {
        box->offset = center;
        box->size = size;
    }
}

void brimSlicedSprite::RepositionForCell(const LayoutCellInfo& info) {
    const brimSpriteDefinition* sprite = CurrentSprite();
    if (isLayoutSizeLocked)
        return GetTransform().SetLocalPosition(AtCellEdge(GetTransform().LocalPosition(), info,
            dimensions * (sprite ? sprite->texelSize : Vector2(1)) * glm::abs(Vector2(Scale()))));
    cell = info.cellRect.Size();
    ForceBuild();
}

void brimClippedSprite::Build() {
    brimSprite::Build();
    const brimSpriteDefinition* sprite = CurrentSprite();
    if (!sprite || sprite->positions.size() != 4 || sprite->uvs.size() != 4) return;
    std::vector<Vector3> vertices = CachedMesh().Vertices(), clipped;
    std::vector<Vector2> coordinates;
    auto inside = [](const auto& corners, Vector2 part) {
        return corners[0] + (corners[1] - corners[0]) * part.x + (corners[2] - corners[0]) * part.y;
    };
    for (Vector2 part : {Vector2(clipRect.x, clipRect.y), Vector2(clipRect.XMax(), clipRect.y),
             Vector2(clipRect.x, clipRect.YMax()), Vector2(clipRect.XMax(), clipRect.YMax())}) {
        part = glm::clamp(part, Vector2(0), Vector2(1));
        clipped.push_back(inside(vertices, part));
        coordinates.push_back(inside(sprite->uvs, part));
    }
    Show({std::move(clipped), std::vector<Color>(4, MeshColor()), std::move(coordinates), {0, 3, 1, 2, 3, 0},
        sprite->normals, sprite->tangents});
}

}

#include "legacy/gui/ShapeMeshes.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "legacy/toolkit/ScreenSizing.h"

namespace Modules::Legacy {

DESCRIBED(ShapeMesh)
DESCRIBED(QuadMesh)
DESCRIBED(ColorQuad)
DESCRIBED(GradientQuad)
DESCRIBED(DrawableMesh)
DESCRIBED(TorMesh)
DESCRIBED(TrapezoidMesh)
DESCRIBED(TweenTextureOffset)

// A material, or its texture, may come last.
brimBaseMesh::Sources QuadMesh::GetSources() {
    auto material = GetMaterial();
    return {material.InstanceId(), material ? material->MainTexture().InstanceId() : 0};
}

Rect QuadMesh::Area() {
    if (std::exchange(shownScale, TotalScale()) != TotalScale())
        GetTransform().SetLocalScale({TotalScale(), GetTransform().LocalScale().z});
    if (auto material = GetMaterial()) {
        // How often the texture repeats is up to the material.
        Vector4 place =
            material->HasProperty("_MainTexPlace") ? material->GetVector("_MainTexPlace") : Vector4(0, 0, 1, 1);
        material->SetMainTexturePlace(offset, {place.z, place.w});
        Ref<Texture> texture = material->MainTexture();
        if (texture && texture != Texture::White() && texture->Wrap() != WrapMode::Repeat)
            texture->SetWrap(WrapMode::Repeat);
    }
    return Place(anchor, size);
}

Shape ColorQuad::Build() {
    Rect area = Area();
    Vector2 repeats = TotalScale();
    bool isSeen = std::min(repeats.x, repeats.y) > 0.01f && std::min(Size().x, Size().y) > 0;
    ShowFading(isSeen ? tintColor : Color::Clear);
    if (auto own = GetMaterial()) own->SetColor("_TintColor", tintColor);
    return {{{area.x, area.y, 0}, {area.x, area.YMax(), 0}, {area.XMax(), area.y, 0}, {area.XMax(), area.YMax(), 0}},
        {}, {{0, 0}, {0, repeats.y}, {repeats.x, 0}, repeats}, {0, 1, 2, 1, 3, 2}};
}

Shape GradientQuad::Build() {
    Rect area = Area();
    std::vector<float> portions = gradientColors.Times();
    Shape shape;
    for (std::size_t i = 0; i < portions.size(); i++) {
        for (float side : {0.0f, 1.0f}) {
            Vector2 part = gradientDirection == GradientDirection::Horizontal ? Vector2(portions[i], side)
                                                                              : Vector2(side, portions[i]);
            shape.vertices.push_back({Vector2(area.x, area.y) + area.Size() * part, 0});
            shape.places.push_back(part * TotalScale());
            shape.colors.push_back(gradientColors.Evaluate(portions[i]));
        }
        if (i > 0)
            for (int offset : {0, 1, 2, 1, 3, 2}) shape.triangles.push_back(int(i - 1) * 2 + offset);
    }
    return shape;
}

Shape DrawableMesh::Build() {
    Shape shape = BuildShape();
    if (auto inst = data ? data->Inst() : data) {
        int id = data->GetSpriteIdByName(spriteAtlasName, -1);
        const brimSpriteDefinition* sprite = id < 0 ? nullptr : &inst->SpriteDefinitions()[id];
        if (sprite && !sprite->uvs.empty()) {
            shape.places.assign(shape.vertices.size(), sprite->Paint());
            ShowWith(sprite->materialInst);
        }
    }
    Bounds bounds;
    for (Vector3 vertex : shape.vertices) bounds.Include(vertex);
    Vector3 middle(0);
    if (horizAnchor != HorizontalAnchor::Center)
        middle.x = horizAnchor == HorizontalAnchor::Left ? bounds.min.x : bounds.max.x;
    if (vertAnchor != VerticalAnchor::Center)
        middle.y = vertAnchor == VerticalAnchor::Top ? bounds.max.y : bounds.min.y;
    // Only a shape in its own size has depth.
    for (Vector3& vertex : shape.vertices) vertex = (vertex - middle) * Vector3(scale, scale == Vector2(1) ? 1 : 0);
    for (Color& each : shape.colors) each = Tinted(each, color);
    return shape;
}

void TorMesh::SetBaseMeshColor(Color value) {
    for (auto& key : gradientColors.colorKeys) key.color = value;
    Rebuild();
}

Shape TorMesh::BuildShape() {
    Gradient gradient = gradientColors;
    float smooth = float(std::max(smoothWidth, 0)), fade = smooth / (bigRadius + smooth);
    if (smooth > 0 && gradient.colorKeys.size() > 1 && gradient.alphaKeys.size() > 1) {
        if (smallRadius < 0.1f)
            gradient.alphaKeys = {{0, 1}, {1 - fade, 1}, {1, 0}};
        else
            gradient.alphaKeys = {{0, 0}, {fade, 1}, {1 - fade, 1}, {1, 0}};
    }
    std::vector<float> rings = gradient.Times();
    int steps = int(segmentAngle / 360 * float(vertexCount)), columns = steps + 2,
        ringCount = static_cast<int>(rings.size());
    float factor = SizeHelper::HeightFactor();
    Shape shape;
    for (int column = 0; column < columns; column++) {
        float angle = (startAngle + segmentAngle * float(column) / float(steps + 1)) * Pi / 180,
              along = float(column) / float(columns);
        // What lies on an axis stays there, and isn't stretched to one of its sides.
        Vector2 direct = glm::round(Vector2(std::sin(angle), std::cos(angle)) * 1e6f) / 1e6f;
        for (int ring = 0; ring < ringCount; ring++) {
            Vector2 place = direct * (smallRadius + (bigRadius + smooth - smallRadius) * rings[ring]) * factor;
            shape.vertices.push_back({place + glm::sign(place) * stretchSize * factor, 0});
            shape.places.push_back({along, rings[ring]});
            shape.colors.push_back(gradient.Evaluate(direction == TorGradientDirection::Radial ? rings[ring] : along));
            int first = column * ringCount + ring, next = first + ringCount;
            if (column + 1 < columns && ring + 1 < ringCount)
                shape.triangles.insert(shape.triangles.end(), {first, first + 1, next, next, first + 1, next + 1});
        }
    }
    return shape;
}

Shape TrapezoidMesh::BuildShape() {
    Vector2 corners[4] = {{-bottomWidth / 2, -height / 2}, {-topWidth / 2, height / 2}, {topWidth / 2, height / 2},
        {bottomWidth / 2, -height / 2}};
    Shape shape;
    for (bool isOuter : {false, true})
        for (Vector2 corner : corners) {
            if (isOuter) corner *= Vector2(1 + smoothFactorX, 1 + smoothFactorY);
            shape.vertices.push_back(Vector3(corner, isOuter ? 1 : 0) * SizeHelper::HeightFactor());
            shape.colors.push_back({1, 1, 1, isOuter ? 0.0f : 1.0f});
        }
    shape.places.assign(8, Vector2(0));
    shape.triangles = {0, 2, 1, 0, 3, 2, 4, 3, 0, 4, 7, 3, 7, 2, 3, 7, 6, 2, 6, 1, 2, 6, 5, 1, 5, 0, 1, 5, 4, 0};
    return shape;
}

Vector2 TweenTextureOffset::Current() {
    auto quad = GetComponent<QuadMesh>();
    return quad ? quad->Offset() : Vector2(-1);
}
void TweenTextureOffset::SetCurrent(Vector2 value) {
    if (auto quad = GetComponent<QuadMesh>()) quad->SetOffset(value);
}

}

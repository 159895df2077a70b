/*
 * Turns sprites, plain shapes and raw textures into triangles when Graphic asks for a filling.
 * Image::Fill settles the area and the part of the texture, then picks one way to draw: a pie, a
 * soft shape when there is no sprite, nine pieces for a sprite with borders, or a single quad.
 */
#include "engine/ui/Image.h"

#include <cmath>

namespace Engine {

DESCRIBED(Image)
DESCRIBED(RawImage)

void Image::SetNativeSize() {
    if (!sprite) return;
    GetRectTransform().SetSize(0, sprite->Size().x);
    GetRectTransform().SetSize(1, sprite->Size().y);
}

void Image::Fill(GraphicMesh& mesh) {
    Rect area = GetRectTransform().GetRect();
    if (preservesAspect && sprite && area.width > 0 && area.height > 0) {
        Vector2 size = sprite->Size();
        // The smaller factor makes both sides fit: a sprite of 200 by 100 in an area of 100 by 100
        // gets 0.5, so it becomes 100 by 50 with 25 free above and below.
        float scale = std::min(area.width / size.x, area.height / size.y);
        Vector2 middle = area.Center();
        area = {middle.x - size.x * scale / 2, middle.y - size.y * scale / 2, size.x * scale, size.y * scale};
    }
    Rect texture = sprite ? sprite->TextureArea() : Rect{0, 0, 1, 1};
    if (fillMethod == FillMethod::Radial) return FillRadial(mesh, area, texture);
    // Area and texture are cut by the same share, so a plain sprite is uncovered from the left
    // instead of squeezed.
    if (fillMethod == FillMethod::Horizontal) {
        area.width *= fillAmount;
        texture.width *= fillAmount;
    }
    if (fillMethod == FillMethod::Vertical) {
        area.height *= fillAmount;
        texture.height *= fillAmount;
    }
    if (area.width <= 0 || area.height <= 0) return;
    if (!sprite)
        mesh.AddShape(area, radius, color, softness, outline);
    else if (sprite->Border() != Vector4(0))
        FillSliced(mesh, area);
    else
        mesh.AddQuad(area, texture, color);
}

// A piece of a pie, clockwise from the top.
void Image::FillRadial(GraphicMesh& mesh, Rect area, Rect texture) const {
    if (fillAmount <= 0) return;
    constexpr int steps = 64;
    Vector2 middle = area.Center(), half = area.Size() * 0.5f;
    auto add = [&](Vector2 side) {
        Vector2 part = (side + Vector2(1)) * 0.5f;
        GraphicCorner corner{{middle + side * half, 0}, color,
            {texture.x + texture.width * part.x, texture.y + texture.height * part.y}};
        if (!sprite) {
            corner.kind = {2, std::min({radius, half.x, half.y})};
            corner.place = side * half;
            corner.halfSize = half;
            corner.edge = {softness, outline, 0, 0};
        }
        mesh.corners.push_back(corner);
    };
    add({0, 0});
    // An amount of 0.3 needs 19.2 steps, so 20 triangles; the last angle is held at exactly 0.3 of
    // a turn.
    int count = std::max(static_cast<int>(std::ceil(steps * fillAmount)), 1);
    for (int i = 0; i <= count; i++) {
        float angle = std::min(float(i) / steps, fillAmount) * 2 * Pi;
        Vector2 way(std::sin(angle), std::cos(angle));
        // Dividing by the larger part moves the point from the circle to the square around it, so
        // the pie reaches the rectangle's corners: at 45 degrees 0.71, 0.71 becomes 1, 1.
        add(way / std::max(std::abs(way.x), std::abs(way.y)));
        // Corner 0 is the middle and the rim starts at 1. These indices need a mesh that was empty
        // before, as GetMesh provides.
        if (i > 0) mesh.triangles.insert(mesh.triangles.end(), {0, i, i + 1});
    }
}

void Image::FillSliced(GraphicMesh& mesh, Rect area) const {
    Vector4 border = sprite->Border();
    Rect source = sprite->Area();
    float textureWidth = sprite->GetTexture() ? sprite->GetTexture()->Width() : 1,
          textureHeight = sprite->GetTexture() ? sprite->GetTexture()->Height() : 1;
    float scale = 1 / sprite->PixelsPerUnit();
    // Borders shrink together when there is no room for them.
    float fitX = std::min(1.0f, area.width / std::max((border.x + border.z) * scale, 0.001f)),
          fitY = std::min(1.0f, area.height / std::max((border.y + border.w) * scale, 0.001f));
    // One factor for both axes keeps the corners in proportion. With borders of 20 and 20 in a
    // width of 30, at one pixel per unit and enough height, each gets 15.
    float fit = std::min(fitX, fitY) * scale;
    float x[] = {area.x, area.x + border.x * fit, area.XMax() - border.z * fit, area.XMax()};
    float y[] = {area.y, area.y + border.y * fit, area.YMax() - border.w * fit, area.YMax()};
    // The borders count in full here, so shrunken corners still show their whole part of the
    // picture.
    float u[] = {source.x, source.x + border.x, source.XMax() - border.z, source.XMax()};
    float v[] = {source.y, source.y + border.y, source.YMax() - border.w, source.YMax()};
    // Columns and rows without any extent are left out, such as the middle when the borders take
    // all the room.
    for (int i = 0; i < 3; i++)
        for (int k = 0; k < 3; k++)
            if (x[i + 1] > x[i] && y[k + 1] > y[k])
                mesh.AddQuad({x[i], y[k], x[i + 1] - x[i], y[k + 1] - y[k]},
                    {u[i] / textureWidth, v[k] / textureHeight, (u[i + 1] - u[i]) / textureWidth,
                        (v[k + 1] - v[k]) / textureHeight},
                    color);
}

void RawImage::Fill(GraphicMesh& mesh) {
    Rect area = GetRectTransform().GetRect();
    // The canvas draws many elements at once, so a picture without a texture would show somebody else's.
    if (texture || GetMaterial())
        mesh.AddQuad(area, texturePart, color);
    else
        mesh.AddShape(area, 0, color);
}

}

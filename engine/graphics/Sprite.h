#pragma once

#include "engine/graphics/Texture.h"

namespace Engine {

// A part of a texture that is shown as one picture. Its border keeps its width when the picture is stretched.
class Sprite : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Ref<Texture> texture)
        : Sprite(texture, texture ? Rect{0, 0, float(texture->Width()), float(texture->Height())} : Rect{}) {}
    Sprite(Ref<Texture> texture, Rect area, Vector2 pivot = Vector2(0.5f), float pixelsPerUnit = 1)
        : texture(texture), area(area), pivot(pivot), pixelsPerUnit(pixelsPerUnit) {}

    Ref<Texture> GetTexture() const { return texture; }
    Rect Area() const { return area; } // in pixels
    Vector2 Pivot() const { return pivot; }
    Vector2 Size() const { return area.Size() / pixelsPerUnit; }
    // Left, bottom, right, top, in pixels.
    Vector4 Border() const { return border; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    // The area in texture coordinates.
    Rect TextureArea() const {
        float width = texture ? texture->Width() : 1, height = texture ? texture->Height() : 1;
        return {area.x / width, area.y / height, area.width / width, area.height / height};
    }

private:
    Ref<Texture> texture;
    Rect area;
    Vector2 pivot{0.5f};
    Vector4 border{0};
    float pixelsPerUnit = 1;
    DESCRIBE(Sprite, Asset, texture, area, pivot, border, pixelsPerUnit)
};

}

#pragma once

#include "engine/graphics/Colored.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

namespace Engine {

// Shows a sprite in the world, in its own size or a given one. Without a sprite it is a plain rectangle.
class SpriteRenderer : public Renderer, public IColored {
public:
    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value) {
        sprite = value;
        isChanged = true;
    }
    Vector2 Size() const { return size.x > 0 ? size : sprite ? sprite->Size() : Vector2(1); }
    void SetSize(Vector2 value) {
        size = value;
        isChanged = true;
    }
    Color GetColor() const override { return color; }
    void SetColor(Color value) override {
        color = value;
        isChanged = true;
    }

    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

protected:
    void OnAwake() override { isChanged = true; }

private:
    Ref<Sprite> sprite;
    Vector2 size{0};
    Color color = Color::White;
    bool isChanged = true;
    Ref<Mesh> mesh;
    Ref<Material> plain;
    DESCRIBE(SpriteRenderer, Renderer, sprite, size, color)
};

// Cuts off what the renderers below it show outside its rectangle.
class SpriteMask : public Component {
public:
    Rect WorldArea() const;
    void SetSize(Vector2 value) { size = value; }

private:
    Vector2 size{1};
    DESCRIBE(SpriteMask, Component, size)
};

}

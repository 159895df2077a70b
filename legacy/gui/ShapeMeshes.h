#pragma once

#include "engine/graphics/Colored.h"
#include "legacy/gui/Gradient.h"
#include "legacy/toolkit/brimBaseMesh.h"
#include "legacy/toolkit/brimSpriteCollectionData.h"
#include "legacy/tweens/TweenComponents.h"

namespace Modules::Legacy {

// A component that draws a shape of its own, built when it wakes and after every change.
class ShapeMesh : public brimBaseMesh {
public:
    void Rebuild() { Show(Build()); }

protected:
    void OnAwake() override {
        NeedMaterial();
        Rebuild();
    }
    void SourcesChanged() override { Rebuild(); }
    virtual Shape Build() = 0;
    template <class T> void Change(T& field, T value) {
        if (std::exchange(field, value) != value) Rebuild();
    }
    DESCRIBE(ShapeMesh, brimBaseMesh)
};

// A rectangle whose texture repeats when it grows.
class QuadMesh : public ShapeMesh {
public:
    Anchor GetAnchor() const { return anchor; }
    void SetAnchor(Anchor value) { Change(anchor, value); }
    Vector2 Size() const { return size; }
    void SetSize(Vector2 value) { Change(size, value); }
    Vector2 Scale() const { return scale; }
    void SetScale(Vector2 value) { Change(scale, value); }
    // How far the texture is moved.
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 value) { Change(offset, value); }

protected:
    Sources GetSources() override;
    virtual Ref<Material> GetMaterial() { return CurrentMaterial(); }
    Vector2 TotalScale() const { return scale * sizeMultiplier; }
    // Gives the object its scale when that has changed, and lets the texture repeat and lie where it should.
    Rect Area();

private:
    Anchor anchor = Anchor::MiddleCenter;
    Vector2 size{0}, sizeMultiplier{1}, scale{1}, offset{0};
    Vector2 shownScale{1}; // which the object got here; others may have changed it since
    DESCRIBE(QuadMesh, ShapeMesh, anchor, size, sizeMultiplier, scale, offset, shownScale)
};

// Its colour and offset are its own, whoever else has the same material.
class ColorQuad : public QuadMesh, public IColored {
public:
    Color GetColor() const override { return tintColor; }
    void SetColor(Color value) override { Change(tintColor, value); }

protected:
    Shape Build() override;
    Ref<Material> GetMaterial() override { return CachedRenderer().OwnMaterial(); }

private:
    Color tintColor = Color::White;
    DESCRIBE(ColorQuad, QuadMesh, tintColor)
};

ENUMERATION(GradientDirection, Horizontal, Vertical)

// Moves its texture for all that have the same material.
class GradientQuad : public QuadMesh {
public:
    void SetGradientDirection(GradientDirection value) { Change(gradientDirection, value); }
    void SetGradient(Gradient value) {
        gradientColors = std::move(value);
        Rebuild();
    }

protected:
    Shape Build() override;

private:
    GradientDirection gradientDirection = GradientDirection::Horizontal;
    Gradient gradientColors;
    DESCRIBE(GradientQuad, QuadMesh, gradientDirection, gradientColors)
};

ENUMERATION(VerticalAnchor, Top, Center, Bottom)
ENUMERATION(HorizontalAnchor, Left, Center, Right)

// A shape that is tinted, and that takes its paint from one spot of a sprite when a collection is given.
class DrawableMesh : public ShapeMesh, public IColored {
public:
    Color GetColor() const override { return color; }
    void SetColor(Color value) override { Change(color, value); }
    Vector2 Scale() const { return scale; }
    void SetScale(Vector2 value) { Change(scale, value); }
    void SetAnchors(HorizontalAnchor horizontal, VerticalAnchor vertical) {
        horizAnchor = horizontal;
        vertAnchor = vertical;
        Rebuild();
    }
    // The colour that the shape itself has, under the tint.
    virtual void SetBaseMeshColor(Color value) { SetColor(value); }

protected:
    Shape Build() override;
    Sources GetSources() override { return brimSpriteCollectionData::StateOf(data); }
    virtual Shape BuildShape() = 0;

private:
    Ref<brimSpriteCollectionData> data;
    std::string spriteAtlasName;
    VerticalAnchor vertAnchor = VerticalAnchor::Top;
    HorizontalAnchor horizAnchor = HorizontalAnchor::Left;
    Color color = Color::White;
    Vector2 scale{1};
    DESCRIBE(DrawableMesh, ShapeMesh, data, spriteAtlasName, vertAnchor, horizAnchor, color, scale)
};

ENUMERATION(TorGradientDirection, Radial = 1, Circle = 2)

// A ring or a part of one, stretched into a rounded rectangle if wanted.
class TorMesh : public DrawableMesh {
public:
    // How many steps a full circle has.
    void SetVertexCount(int value) { Change(vertexCount, value); }
    void SetRadii(float small, float big) {
        smallRadius = small;
        bigRadius = big;
        Rebuild();
    }
    float BigRadius() const { return bigRadius; }
    void SetStretchSize(Vector2 value) { Change(stretchSize, value); }
    // Where the ring begins and how far it goes, in degrees, from straight up towards the right.
    void SetSegment(float start, float angle) {
        startAngle = start;
        segmentAngle = angle;
        Rebuild();
    }
    void SetGradient(Gradient value, TorGradientDirection newDirection) {
        gradientColors = std::move(value);
        direction = newDirection;
        Rebuild();
    }
    Vector2 BoundingBox() const { return (Vector2(bigRadius) + stretchSize) * 2.0f; }
    // Stretches it, as far as the radius lets it.
    void SetBoundingBox(Vector2 value) { SetStretchSize(glm::max(value * 0.5f - bigRadius, Vector2(0))); }
    void SetBaseMeshColor(Color value) override;

protected:
    Shape BuildShape() override;

private:
    int vertexCount = 20;
    float segmentAngle = 360, smallRadius = 0, bigRadius = 20;
    Vector2 stretchSize{0};
    float startAngle = 0;
    TorGradientDirection direction = TorGradientDirection::Circle;
    Gradient gradientColors;
    int smoothWidth = 0; // how wide the fading edge is
    DESCRIBE(TorMesh, DrawableMesh, vertexCount, segmentAngle, smallRadius, bigRadius, stretchSize, startAngle,
        direction, gradientColors, smoothWidth)
};

class TrapezoidMesh : public DrawableMesh {
public:
    void SetWidths(float top, float bottom) {
        topWidth = top;
        bottomWidth = bottom;
        Rebuild();
    }
    void SetHeight(float value) { Change(height, value); }

protected:
    Shape BuildShape() override;

private:
    float topWidth = 0, bottomWidth = 0, height = 0;
    float smoothFactorX = 0.01f, smoothFactorY = 0.01f; // the fading border, as parts of the size
    DESCRIBE(TrapezoidMesh, DrawableMesh, topWidth, bottomWidth, height, smoothFactorX, smoothFactorY)
};

// Moves the texture on a quad.
class TweenTextureOffset : public ValueTween<Vector2> {
public:
    TweenTextureOffset() { end = Vector2(1); }
    // Prepares the tween; Play starts it.
    static Ref<TweenTextureOffset> SetOffset(SceneObject& object, float duration, Vector2 offset) {
        return Start<TweenTextureOffset>(object, offset, duration, false);
    }
    Vector2 Current() override;
    void SetCurrent(Vector2 value) override;

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override {
        ValueTween::TweenUpdateRuntime(Clamp01(progress), isFinished);
    }
    DESCRIBE(TweenTextureOffset, ValueTween<Vector2>)
};

}

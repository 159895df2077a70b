#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace Engine {

ENUMERATION(FillMethod, None, Horizontal, Vertical, Radial)

// A sprite, or without one a plain shape with round corners.
class Image : public Graphic, public ILayoutElement {
public:
    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value) {
        if (Change(sprite, value)) Layout::MarkForRebuild(Owner());
    }
    void SetRadius(float value) { Change(radius, value); }
    // Draws only a line of this width along the shape's edge.
    void SetOutline(float value) { Change(outline, value); }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value) { Change(fillAmount, Clamp01(value)); }
    // Takes the sprite's own size.
    void SetNativeSize();

    Ref<Texture> MainTexture() const override { return sprite ? sprite->GetTexture() : Ref<Texture>(); }
    float PreferredSize(int axis) const override { return sprite ? sprite->Size()[axis] : -1; }

protected:
    void Fill(GraphicMesh& mesh) override;

private:
    void FillRadial(GraphicMesh& mesh, Rect area, Rect texture) const;
    void FillSliced(GraphicMesh& mesh, Rect area) const;
    Ref<Sprite> sprite;
    float radius = 0, outline = 0, fillAmount = 1;
    float softness = 0; // blurs the edge this far to both sides, for shadows and glows
    FillMethod fillMethod = FillMethod::None;
    bool preservesAspect = false;
    DESCRIBE(Image, Graphic, sprite, radius, softness, outline, fillAmount, fillMethod, preservesAspect)
};

// A texture as it is; without one, a plain rectangle.
class RawImage : public Graphic {
public:
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> value) { Change(texture, value); }
    Ref<Texture> MainTexture() const override { return texture; }
    // What is shown of it, from 0 to 1; beyond that it wraps.
    void SetTexturePart(Rect value) { Change(texturePart, value); }

protected:
    void Fill(GraphicMesh& mesh) override;

private:
    Ref<Texture> texture;
    Rect texturePart{0, 0, 1, 1};
    DESCRIBE(RawImage, Graphic, texture, texturePart)
};

}

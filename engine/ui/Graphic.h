#pragma once

#include <vector>

#include "engine/graphics/Colored.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Material.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

// What an interface element looks like: triangles that the canvas gathers into few large meshes. The shader "Interface"
// draws pictures, letters and soft shapes from the same corners.
struct GraphicCorner {
    Vector3 position{0};
    Color color = Color::White;
    Vector2 place{0};    // in the texture, or from the middle of a shape
    Vector2 kind{0, 0};  // 0 picture, 1 letter, 2 shape; and the shape's radius
    Vector2 halfSize{0}; // of a shape
    Vector4 edge{0};     // of a shape: softness, width of its outline (0 fills it)
};

class GraphicMesh {
public:
    std::vector<GraphicCorner> corners;
    std::vector<int> triangles;

    void Clear() {
        corners.clear();
        triangles.clear();
    }
    // Texture places from the lower left to the upper right.
    void AddQuad(Rect area, Rect texture, Color color, float kind = 0);
    // A rectangle with round corners, drawn exactly at any size. `softness` blurs its edge, `outline` draws only that.
    void AddShape(Rect area, float radius, Color color, float softness = 0, float outline = 0);
};

// Something of the interface that can be seen.
class Graphic : public Component, public IColored {
public:
    Color GetColor() const override { return color; }
    void SetColor(Color value) override { Change(color, value); }
    float Alpha() const { return color.a; }
    void SetAlpha(float value) { SetColor({color.r, color.g, color.b, value}); }
    // A part of its opacity that fading it doesn't change: a button that is switched off is paler all the while.
    void SetStateAlpha(float value) { Change(stateAlpha, value); }
    // Whether fingers meet it or go through.
    bool TakesTouches() const { return takesTouches; }
    void SetTakesTouches(bool value) { takesTouches = value; }
    // A material of one's own instead of the interface's; its main texture is the graphic's.
    Ref<Material> GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> value) { Change(material, value); }

    virtual Ref<Texture> MainTexture() const { return {}; }
    virtual Ref<Font> GetFont() const { return {}; }
    // Whether any of it lies on the screen, where no mask hides it.
    bool IsInSight() const;
    // Whether triangles end without a soft edge, inside the graphic or because it is turned.
    virtual bool HasHardEdges() const;
    // The corners around the pivot, made anew only after a change.
    const GraphicMesh& GetMesh();
    int Version() const { return version; }
    // To be called after every change of what is seen.
    void MarkChanged() { version++; }

protected:
    virtual void Fill(GraphicMesh& mesh) = 0;
    // False when it has that value already.
    template <class Value> bool Change(Value& member, Value value) {
        if (member == value) return false;
        member = std::move(value);
        MarkChanged();
        return true;
    }
    RectTransform& GetRectTransform() const { return RectOf(*this); }

    Color color = Color::White;

private:
    bool takesTouches = true;
    float stateAlpha = 1;
    Ref<Material> material;
    GraphicMesh mesh;
    int version = 1, filledVersion = 0;
    Vector2 filledSize{-1};
    DESCRIBE(Graphic, Component, color, takesTouches, material)
};

}

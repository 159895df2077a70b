#pragma once

#include <array>
#include <vector>

#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

// Keeps corners on whole units.
namespace BRIM_RoundShiftExtentions {

inline Vector2 FloorVector(Vector2 value) { return glm::floor(value); }
inline Vector3 FloorVector(Vector3 value) { return glm::floor(value); }
// Rounds halves to the even neighbour.
inline Vector3 RoundVector(Vector3 value) { return glm::roundEven(value); }
// How far the object lies from whole units, summed over its parents.
Vector2 RoundShift(const Transform& transform, bool useSelfShift = true);

}

// The size in every direction, mirrored where the vector is.
inline Vector3 WithSigns(float size, Vector3 signs) {
    return glm::mix(Vector3(size), Vector3(-size), glm::lessThan(signs, Vector3(0)));
}

inline Color Tinted(Color color, Color tint) {
    return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}
inline Color Premultiplied(Color color) { return {color.r * color.a, color.g * color.a, color.b * color.a, color.a}; }

// What a mesh is made of. Lists are as long as that of the corners, or empty.
struct Shape {
    std::vector<Vector3> vertices;
    std::vector<Color> colors;
    std::vector<Vector2> places; // in the texture
    std::vector<int> triangles;
    std::vector<Vector3> normals{};
    std::vector<Vector4> tangents{};
};

// A component that draws a mesh of its own.
class brimBaseMesh : public Component, public tmISkinned {
public:
    // A mesh whose object lies between whole units can move its corners back onto them. While this is set, none does.
    static inline bool globalDisableRoundShift = true;
    void SetRoundShiftDisabled(bool value);
    Vector3 TotalShift() const { return totalShift; }

    // Made at the first call, with the filter and renderer that show it.
    Mesh& CachedMesh();
    MeshRenderer& CachedRenderer();
    // The batch object beside this component, if there is one.
    Ref<tmBatchObject> BatchObject() const { return GetComponent<tmBatchObject>(); }

    Ref<Material> CurrentMaterial() { return CachedRenderer().SharedMaterial(); }
    void SetCurrentMaterial(Ref<Material> value) {
        CachedRenderer().SetSharedMaterial(value);
        isMaterialGiven = true;
    }
    int SortingOrder() { return CachedRenderer().SortingOrder(); }
    virtual void SetSortingOrder(int value) { CachedRenderer().SetSortingOrder(value); }
    // What has faded away isn't drawn until it gets a colour again, unless a batch decides that.
    void ShowFading(Color color);

protected:
    void LateUpdate() override;
    void OnDestroy() override;
    virtual void RoundShiftChanged() {}
    // What is drawn follows not only from the component's own settings but from these objects, which may change without
    // a word: a picture that comes late, another material. Then it is drawn anew.
    using Sources = std::array<std::int32_t, 3>;
    virtual Sources GetSources() { return {}; }
    virtual void SourcesChanged() {}
    // Draws this from now on.
    void Show(Shape shape);
    // Colours the corners anew, each for itself or all alike.
    void ShowColors(std::vector<Color> colors);
    void ShowColor(Color color) { ShowColors(std::vector<Color>(CachedMesh().VertexCount(), color)); }
    // Gives the renderer the material that belongs to what is shown. Whoever has put another one in its place, to let
    // it fade or glow, keeps that and all that he has changed in it: only what is still as it was follows.
    void ShowWith(Ref<Material> value);
    // Gives the renderer a plain material when it has none.
    void NeedMaterial();
    // Where a corner is drawn.
    Vector3 Shifted(Vector3 vertex) const {
        return isRoundShiftDisabled ? vertex : BRIM_RoundShiftExtentions::FloorVector(vertex) - totalShift;
    }
    // The scale at which a pixel of a picture is one of the screen; 1 when there is no main camera. The picture was
    // made for a camera of this size on a screen of this height, or, with 0 for its size, has so many units in a pixel.
    float PixelPerfectScale(float invOrthoSize, float halfTargetHeight, float unitsPerPixel = 1) const;

    bool isRoundShiftDisabled = true;
    Vector3 totalShift{0};

private:
    Ref<Mesh> cachedMesh;
    Ref<MeshRenderer> cachedRenderer;
    Ref<Material> dueMaterial; // which the renderer has, unless somebody has chosen another one
    Ref<Texture> dueTexture;   // that this had then
    bool isMaterialGiven = false;
    bool hasFaded = false;
    Sources drawnFrom{};
    DESCRIBE(brimBaseMesh, Component, isRoundShiftDisabled, hasFaded, dueMaterial, dueTexture, isMaterialGiven)
};

}

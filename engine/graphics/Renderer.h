#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

class Camera;

// One thing to draw. What has the higher queue, layer, order lies above; among equals the nearer one does.
struct DrawItem {
    const Mesh* mesh;
    const Material* material;
    const ShaderValueSet* values = nullptr;
    Matrix matrix{1};
    std::optional<Rect> clip; // in the world
    // A piece of the mesh that changes on its own. Where the look is equal, so is the picture.
    struct Part {
        std::uint64_t look;
        Rect area;                  // in the world
        Rect opaque;                // a part of it through which nothing is seen
        Vector2 arms{0};            // how far that reaches beyond its sides, but not beyond its corners
        Color color = Color::Clear; // of all of that part; invisible when there are several
        int lastIndex{};            // of the mesh's triangles up to its end
        bool isPicture{};           // opaque only if the material's texture is, too
    };
    // All that the mesh is put together from; without them it is one thing.
    std::span<const Part> parts;
};

// Takes what renderers show to one camera.
class DrawList {
public:
    virtual void Add(const DrawItem& item, const class Renderer& renderer) = 0;

protected:
    ~DrawList() = default;
};

// Makes everything below it lie together, above or below what is outside.
class SortingGroup : public Component {
public:
    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value) { sortingLayer = value; }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }

private:
    int sortingLayer = 0, sortingOrder = 0;
    DESCRIBE(SortingGroup, Component, sortingLayer, sortingOrder)
};

// Shows something to the cameras while it is enabled.
class Renderer : public Component {
public:
    ~Renderer() override;
    static const std::vector<Renderer*>& All();

    // The material that many may share. OwnMaterial makes a copy at its first call, for this renderer alone.
    const Ref<Material>& SharedMaterial() const { return material; }
    void SetSharedMaterial(Ref<Material> value);
    Ref<Material> OwnMaterial();
    void OnAfterRead(); // a copy's own material isn't the original's

    // Values that lie over the material's.
    const ShaderValueSet& Values() const { return values; }
    ShaderValueSet& ChangeValues() { return values; }

    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value) { sortingLayer = value; }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }

    virtual Bounds WorldBounds() const = 0;
    // Adds what is to be drawn now.
    virtual void Collect(DrawList& list, const Camera& camera) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
    Bounds ToWorld(const Bounds& local) const;

    Ref<Material> material;

private:
    Ref<Material> own;
    ShaderValueSet values;
    int sortingLayer = 0, sortingOrder = 0;
    DESCRIBE(Renderer, Component, material, Engine::Named(own, "own", NotInJson), sortingLayer, sortingOrder)
};

// Holds the mesh that the object shows.
class MeshFilter : public Component {
public:
    // The mesh itself, which others may show too.
    const Ref<Mesh>& SharedMesh() const { return mesh; }
    void SetSharedMesh(Ref<Mesh> value) {
        mesh = value;
        isOwn = false;
    }
    // A copy made at the first call, for this object alone.
    Ref<Mesh> OwnMesh();
    void OnAfterRead(); // the same for its copy

private:
    Ref<Mesh> mesh;
    bool isOwn = false;
    DESCRIBE(MeshFilter, Component, mesh, Engine::Named(isOwn, "isOwn", NotInJson))
};

// Draws the mesh of the filter beside it.
class MeshRenderer : public Renderer {
public:
    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

private:
    Ref<Mesh> GetMesh() const;
    mutable Ref<MeshFilter> filter;
    DESCRIBE(MeshRenderer, Renderer)
};

}

#pragma once

#include "engine/graphics/Renderer.h"

namespace Game {

// Whether a polygon's colour lies in its mesh or in a material of its own.
ENUMERATION(PolygonColorMode, Mesh, Material)

// Shows one flat polygon, given by its outline.
class PolygonMesh : public Engine::Component {
public:
    const std::vector<Engine::Vector3>& Vertices() const { return vertices; }
    void SetVertices(std::vector<Engine::Vector3> value) {
        vertices = std::move(value);
        isChanged = true;
    }
    std::vector<int> Triangles() const;
    Engine::Color GetColor() const { return color; }
    void SetColor(Engine::Color value) {
        color = value;
        isChanged = true;
    }
    PolygonColorMode ColorMode() const { return colorMode; }
    void SetColorMode(PolygonColorMode value) {
        colorMode = value;
        isChanged = true;
    }
    Engine::Ref<Engine::Material> Material();
    void SetMaterial(Engine::Ref<Engine::Material> value) {
        material = value;
        isChanged = true;
    }
    Engine::Vector3 Size();
    // Builds the mesh at once instead of in the next frame.
    void UpdateView();

protected:
    void OnAwake() override {
        isChanged = true;
        UpdateView();
    }
    void Update() override { UpdateView(); }

private:
    std::vector<Engine::Vector3> vertices;
    Engine::Color color = Engine::Color::White;
    PolygonColorMode colorMode = PolygonColorMode::Mesh;
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::Mesh> mesh;
    Engine::Ref<Engine::MeshFilter> filter;
    Engine::Ref<Engine::MeshRenderer> renderer;
    bool isChanged = true;
    DESCRIBE(PolygonMesh, Engine::Component, vertices, color, colorMode, material)
};

// Makes one mesh of all polygons below it, which then go.
class MeshBaker : public Engine::Component {
public:
    // With incentres each triangle carries its number and its incentre, as a board's pieces do.
    void Bake(bool placeIncenters);
    DESCRIBE(MeshBaker, Engine::Component)
};

}

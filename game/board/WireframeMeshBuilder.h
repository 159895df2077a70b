#pragma once

#include <optional>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Object.h"
#include "game/board/PolygonData.h"

namespace Engine {
class Mesh;
}

namespace Game {

// Collects the outlines of pieces, and the numbers in them, into one mesh.
//
// An outline has four corners for each corner of the piece, at the same place; their normals say where they are pushed,
// in units of the line's width, so that the line keeps its width at every zoom. Texture places of (2, 2) tell them from
// digits.
//
// Tangents say how the digits of a small number may grow on the screen: around its middle (x, y), up to the scale z, at
// which it meets another one. At scale 1 the number is 2 w wide. By then it has stepped aside by its normal's y and z.
class WireframeMeshBuilder {
public:
    static constexpr int VerticesPerTriangle = 12;

    explicit WireframeMeshBuilder(int capacity);

    Engine::Color Color;
    float MinFontScale = 0, MaxFontScale = 0;

    void AddPolygon(
        const std::vector<Engine::Vector3>& perimeterVertices, std::optional<Engine::Color> color, int layerIdx);
    void AddNumber(Engine::Vector3 center, PieceNumber number, Engine::Color color, float scale, int layerIndex);
    // The same on a plate that hides what lies below: four corners more, with texture places from (3, 3) to (5, 5).
    void AddPlatedNumber(Engine::Vector3 center, PieceNumber number, Engine::Color color, float scale, int layerIndex);

    Engine::Ref<Engine::Mesh> BuildMesh() const;
    void FillMesh(Engine::Mesh& mesh) const;

private:
    struct Number {
        int firstVertex, endVertex, layer;
        float scale;
        Engine::Vector2 middle, halfSize; // the size at scale 1
    };
    // Gives the mesh its normals and tangents.
    void GrowNumbers(Engine::Mesh& mesh) const;

    std::vector<Number> numbers;
    std::vector<Engine::Vector3> vertices, normals;
    std::vector<Engine::Vector2> uvs, fontScale, layersIdx;
    std::vector<Engine::Color> colors;
    std::vector<int> triangles, numberTriangles;
};

// A line of width 1 that turns around a corner has one corner inside and three outside, which round it off. Each is
// given as its distance from the corner.
struct CornerOffsets {
    Engine::Vector3 inner, incoming, middle, outgoing;
    // From the corner to the point that lies one unit from both edges.
    Engine::Vector3 unitMitre;
};
CornerOffsets OffsetsAt(Engine::Vector3 previous, Engine::Vector3 corner, Engine::Vector3 next);

}

#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Game {

// One piece. The board, the piece's view, the tray and the waves share the record.
struct PolygonData {
    int Idx = 0;                           // the number printed on it, within its layer
    int PolygonId = 0;                     // its place in the mesh, which is also its target on the board
    std::vector<Engine::Vector3> Vertices; // around its incentre
    Engine::Vector2 Incetner{0};
    Engine::Color Color;
    float FontScale = 0;
    float PolygonScale = 1;
    int LayerIndex = 0;

    static std::shared_ptr<PolygonData> Create(int number, int index, int layer, std::vector<Engine::Vector3> vertices,
        Engine::Vector2 incenter, Engine::Color color, float fontScale);

    void SetPolygonScale(float value) { PolygonScale = value; }
    // The area, measured once.
    float Square() const;
    float Width() const { return Extent(0); }
    float Height() const { return Extent(1); }

    // The circle through which the piece fits, brought to a diameter: its middle, and the piece's scale in it.
    struct Fit {
        Engine::Vector2 center;
        float scale;
    };
    Fit GetCustomCenter(float diameter) const;
    // For the lengths of the edges 0-1, 1-2 and 2-0: the corners of the shortest one, then the third; those of the
    // longest.
    static std::array<int, 3> MinEdgeVertices(float a, float b, float c);
    static std::pair<int, int> MaxEdgeVertices(float a, float b, float c);
    std::string ToText() const;

private:
    float Extent(int axis) const;
    mutable std::optional<float> square;
};

using PolygonsData = std::vector<std::shared_ptr<PolygonData>>;

}

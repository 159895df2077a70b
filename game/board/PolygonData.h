#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Game {

// The number printed on a piece, which counts within its layer. A type of its own, so that nobody takes it for the
// piece's place in the mesh.
enum class PieceNumber : int {};
inline std::string Digits(PieceNumber number) { return std::to_string(static_cast<int>(number)); }

// One piece. The board, the piece's view, the tray and the waves share the record.
struct PolygonData {
    PieceNumber Idx{0};                    // printed on it
    int PolygonId = 0;                     // its place in the mesh, which is also its target on the board
    std::vector<Engine::Vector3> Vertices; // around its incentre
    Engine::Vector2 Incetner{0};
    Engine::Color Color;
    float FontScale = 0;
    int LayerIndex = 0;

    static std::shared_ptr<PolygonData> Create(PieceNumber number, int index, int layer,
        std::vector<Engine::Vector3> vertices, Engine::Vector2 incenter, Engine::Color color, float fontScale);

    // The area, measured once.
    float Square() const;

    // How a piece fits into a round hole: which of its points lies in the hole's middle, and its scale there.
    struct Fit {
        Engine::Vector2 center;
        float scale;
    };
    Fit GetCustomCenter(float diameter) const;

private:
    mutable std::optional<float> square;
};

using PolygonsData = std::vector<std::shared_ptr<PolygonData>>;

}

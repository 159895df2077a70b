#pragma once

#include <map>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"
#include "engine/core/Type.h"

namespace Engine {
class Mesh;
}

namespace Game {

class PolygonsShuffleSettings : public Engine::Asset {
public:
    // How far the next piece should lie from the one before, in units of the pieces' average size.
    float minPolygonsDistanceMultiplier = 1.5f, maxPolygonsDistanceMultiplier = 4;
    float polygonsAverageDiagonalScaler = 1;
    DESCRIBE(PolygonsShuffleSettings, Engine::Asset, minPolygonsDistanceMultiplier, maxPolygonsDistanceMultiplier,
        polygonsAverageDiagonalScaler)
};

// Numbers the pieces of every layer along a walk that grows from the middle of the picture outwards, so that
// consecutive numbers are seldom neighbours. The same picture always gets the same numbers.
namespace PuzzleShuffler {

void ShuffleMesh(Engine::Mesh& mesh, const PolygonsShuffleSettings& settings);
// Maps the index of each triangle's first vertex to the triangle's new number.
std::map<int, int> CalculateRelocationTable(const std::vector<Engine::Vector3>& vertices,
    const std::vector<Engine::Vector3>& normals, const PolygonsShuffleSettings& settings);

}

}

#pragma once
#include "tools/drawings/Mesh.h"

namespace Drawings {

// Moves, turns, merges and splits the pieces of a mesh until they are well shaped and alike in size.
class Polisher {
public:
    // Borders stray from their shapes a little, and more with a higher give.
    Polisher(const Picture& picture, Mesh& mesh, Dice& dice, double give = 1);

    // Only pieces of uneven layers change when onlyUneven is set. Returns what is left to wish for; lower is better.
    double Polish(int rounds, bool onlyUneven = false);

private:
    double Cost(const Triangle& triangle) const {
        return Cost(triangle.corners[0], triangle.corners[1], triangle.corners[2], triangle.region);
    }
    double Cost(int a, int b, int c, int region) const;
    double EdgeCost(int a, int b, int border) const;
    double StrayCost(const Vertex& node) const;
    double CostAround(int vertex) const;
    bool MayChange(int triangle) const;
    void Rebuild();
    void Move(int vertex, double step, double heat);
    bool Turn(int triangle, int side);
    // Whether two places where borders meet are so close that they can be one.
    bool MayFuse(int gone, int kept) const;
    bool Merge(int triangle, int side, bool force = false);
    bool Split(int triangle, int side, bool force = false);
    double WholeCost() const;
    // Merges and splits that only pay after the neighbourhood has settled.
    void TryBoldly();
    void Settle(int vertex);
    int Neighbour(int triangle, int side) const;

    const Picture& picture;
    Mesh& mesh;
    Dice& dice;
    double give;
    bool onlyUneven = false;
    std::vector<std::vector<int>> around;                      // triangles of each vertex
    std::vector<std::vector<std::pair<int, int>>> fixedAround; // other end and border of each vertex's fixed edges
};

} // namespace Drawings

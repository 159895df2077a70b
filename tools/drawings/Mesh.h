#pragma once
#include <cstdint>
#include <map>

#include "tools/drawings/Borders.h"

namespace Drawings {

// Chance that gives the same numbers on every machine.
class Dice {
public:
    explicit Dice(uint64_t seed) : state(seed * 0x9E3779B97F4A7C15u + 1) {}

    // 0 to 1.
    double Roll() {
        uint64_t z = (state += 0x9E3779B97F4A7C15u);
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
        z = (z ^ z >> 27) * 0x94D049BB133111EBu;
        return double((z ^ z >> 31) >> 11) / 9007199254740992.0;
    }
    double Between(double low, double high) { return low + (high - low) * Roll(); }
    int Below(int count) { return std::min(int(Roll() * count), count - 1); }

private:
    uint64_t state;
};

struct Vertex {
    enum Kind { Free, OnBorder, Node, Fixed };
    Point position;
    Kind kind = Free;
    int border = -1;  // of a vertex on a border; a node of a border is one of its corners
    double place = 0; // on the border
    Point home{};     // of a node, which strays only a little
};

struct Triangle {
    std::array<int, 3> corners; // clockwise on the screen
    int region = -1;
};

using Edge = std::pair<int, int>;
inline Edge EdgeOf(int a, int b) { return a < b ? Edge(a, b) : Edge(b, a); }

double Area(Point a, Point b, Point c);

// The triangles of a picture. Neighbours share their corners.
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<Triangle> triangles;
    std::map<Edge, int> fixedEdges; // to the border each lies on
    std::vector<Line> lines;        // of the borders
    std::vector<double> areas;      // wanted piece area, by region
};

// Divides the picture's (left) part into triangles that keep its borders.
Mesh Triangulate(const Picture& picture, const Borders& borders, Dice& dice);

// Adds the right half of a mirrored picture; layers that are uneven may then change on their own.
void Mirror(const Picture& picture, Mesh& mesh, Dice& dice);

} // namespace Drawings

#include "game/spare/Triangulator.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace Game::Triangulator {

using Engine::Vector3;
using Points = std::vector<Vector3>;

static float Cross(Vector3 a, Vector3 b) { return a.x * b.y - a.y * b.x; }

float Area(const Points& points) {
    float area = 0;
    for (std::size_t i = 0; i < points.size(); i++) area += Cross(points[i ? i - 1 : points.size() - 1], points[i]);
    return area / 2;
}

static bool InsideTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 point) {
    return Cross(c - b, point - b) >= 0 && Cross(b - a, point - a) >= 0 && Cross(a - c, point - c) >= 0;
}

// Whether the corner v can be cut off: it points outwards, and no other corner lies in the triangle.
static bool Snip(const Points& points, const std::vector<int>& left, int u, int v, int w) {
    Vector3 a = points[left[u]], b = points[left[v]], c = points[left[w]];
    if (Cross(b - a, c - a) < std::numeric_limits<float>::denorm_min()) return false;
    for (int p = 0; p < static_cast<int>(left.size()); p++)
        if (p != u && p != v && p != w && InsideTriangle(a, b, c, points[left[p]])) return false;
    return true;
}

std::vector<int> Triangulate(const Points& points, int offset) {
    std::vector<int> triangles, left(points.size());
    if (points.size() < 3) return triangles;
    std::iota(left.begin(), left.end(), 0);
    if (Area(points) <= 0) std::reverse(left.begin(), left.end());
    int count = static_cast<int>(left.size()), v = count - 1;
    for (int attempts = 2 * count; count > 2;) {
        if (attempts-- <= 0) return triangles;
        int u = v >= count ? 0 : v;
        v = u + 1 >= count ? 0 : u + 1;
        int w = v + 1 >= count ? 0 : v + 1;
        if (!Snip(points, left, u, v, w)) continue;
        for (int corner : {u, v, w}) triangles.push_back(left[corner] + offset);
        left.erase(left.begin() + v);
        attempts = 2 * --count;
    }
    std::reverse(triangles.begin(), triangles.end());
    return triangles;
}

}

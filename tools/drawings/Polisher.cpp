#include "tools/drawings/Polisher.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

namespace Drawings {

namespace {

constexpr double Impossible = 1e6;

double Square(double value) { return value * value; }

double SmallestAngle(Point a, Point b, Point c) {
    double ab = glm::length(b - a), bc = glm::length(c - b), ca = glm::length(a - c);
    double shortest = std::min({ab, bc, ca});
    double one = shortest == ab ? bc : ab, two = shortest == ca ? bc : ca;
    if (shortest == bc) {
        one = ab;
        two = ca;
    }
    double cosine = (one * one + two * two - shortest * shortest) / (2 * one * two);
    return std::acos(std::clamp(cosine, -1.0, 1.0)) * 180 / std::numbers::pi;
}

} // namespace

Polisher::Polisher(const Picture& picture, Mesh& mesh, Dice& dice, double give)
    : picture(picture), mesh(mesh), dice(dice), give(give) {
    Rebuild();
}

double Polisher::Cost(int i, int j, int k, int region) const {
    Point a = mesh.vertices[i].position, b = mesh.vertices[j].position, c = mesh.vertices[k].position;
    double area = Area(a, b, c), wanted = mesh.areas[region];
    if (area < wanted * 0.02) return Impossible * (2 - area / wanted);
    double angle = SmallestAngle(a, b, c), cost = 0;
    if (angle < 20) cost += Square((20 - angle) / 3) + (angle < 16 ? 20 : 0);
    const Region& form = picture.regions[region];
    if (form.grainRatio > 1) {
        Point along(std::cos(form.grainAngle), std::sin(form.grainAngle)), across(-along.y, along.x);
        auto squeeze = [&](Point p) { return Point(glm::dot(p, along) / form.grainRatio, glm::dot(p, across)); };
        angle = SmallestAngle(squeeze(a), squeeze(b), squeeze(c));
    }
    if (angle < 36) cost += 5 * Square((36 - angle) / 36);
    double size = area / wanted;
    cost += 0.35 * Square(std::log(size));
    if (size < 0.5) cost += Square((0.5 - size) / 0.08);
    if (size > 2) cost += Square((size - 2) / 0.7);
    double radius = 2 * area / (glm::distance(a, b) + glm::distance(b, c) + glm::distance(c, a));
    if (radius < ReadableRadius + 0.1) cost += 1.5 + 0.5 * Square((ReadableRadius + 0.1 - radius) / 2);
    double least = picture.roomy ? ReadableRadius + 0.1 : LeastRadius + 0.5;
    if (radius < least) cost += 5 + Square((least - radius) / 0.3);
    return cost;
}

double Polisher::EdgeCost(int i, int j, int border) const {
    const Line& line = mesh.lines[border];
    const Vertex &one = mesh.vertices[i], &two = mesh.vertices[j];
    // A border's ends belong to no border; on a ring they are both its start and its end.
    auto end = [&](const Vertex& vertex, double other) {
        double toStart = glm::distance(vertex.home, line.points.front()),
               toEnd = glm::distance(vertex.home, line.points.back());
        if (std::abs(toStart - toEnd) < 1e-6) return other < line.Length() / 2 ? 0 : line.Length();
        return toStart < toEnd ? 0 : line.Length();
    };
    double first = one.border == border ? one.place : -1, second = two.border == border ? two.place : -1;
    if (first < 0) first = end(one, second);
    if (second < 0) second = end(two, first);
    double length = glm::distance(one.position, two.position);
    return Square(line.Bulge(first, second, one.position, two.position) / (0.05 * length + 1) / give);
}

double Polisher::StrayCost(const Vertex& node) const {
    return Square(glm::distance(node.position, node.home) / (2.5 * give));
}

double Polisher::CostAround(int index) const {
    const Vertex& vertex = mesh.vertices[index];
    double cost = 0;
    for (int triangle : around[index]) cost += Cost(mesh.triangles[triangle]);
    for (auto [other, border] : fixedAround[index]) cost += EdgeCost(index, other, border);
    if (vertex.kind == Vertex::Node) cost += StrayCost(vertex);
    return cost;
}

bool Polisher::MayChange(int triangle) const {
    return !onlyUneven || picture.layers[picture.regions[mesh.triangles[triangle].region].layer].uneven;
}

void Polisher::Rebuild() {
    around.resize(mesh.vertices.size());
    fixedAround.resize(mesh.vertices.size());
    for (auto& list : around) list.clear();
    for (auto& list : fixedAround) list.clear();
    for (size_t i = 0; i < mesh.triangles.size(); i++)
        for (int corner : mesh.triangles[i].corners) around[corner].push_back(int(i));
    for (auto& [edge, border] : mesh.fixedEdges) {
        fixedAround[edge.first].push_back({edge.second, border});
        fixedAround[edge.second].push_back({edge.first, border});
    }
}

int Polisher::Neighbour(int triangle, int side) const {
    int a = mesh.triangles[triangle].corners[side], b = mesh.triangles[triangle].corners[(side + 1) % 3];
    for (int other : around[a])
        if (other != triangle && std::find(around[b].begin(), around[b].end(), other) != around[b].end()) return other;
    return -1;
}

void Polisher::Move(int index, double step, double heat) {
    Vertex& vertex = mesh.vertices[index];
    if (vertex.kind == Vertex::Fixed || around[index].empty()) return;
    Vertex before = vertex;
    double cost = CostAround(index);
    double width = 1.5 * std::sqrt(mesh.areas[mesh.triangles[around[index][0]].region]);
    Point place = before.position + Point(dice.Between(-1, 1), dice.Between(-1, 1)) * width * step;
    if (vertex.kind == Vertex::OnBorder) {
        vertex.place = mesh.lines[vertex.border].PlaceNear(place);
        place = mesh.lines[vertex.border].At(vertex.place);
    } else if (vertex.kind == Vertex::Node) {
        place = vertex.home + (place - vertex.home) * 0.5;
        for (double limit : {0.0, picture.Width(), Side})
            if (std::abs(vertex.home.x - limit) < 1e-6) place.x = limit;
        for (double limit : {0.0, Side})
            if (std::abs(vertex.home.y - limit) < 1e-6) place.y = limit;
    }
    vertex.position = place;
    if (CostAround(index) - cost > -heat * std::log(dice.Roll() + 1e-12)) vertex = before;
}

bool Polisher::Turn(int s, int side) {
    int t = Neighbour(s, side);
    if (t < 0 || !MayChange(s) || mesh.triangles[s].region != mesh.triangles[t].region) return false;
    auto& one = mesh.triangles[s].corners;
    auto& two = mesh.triangles[t].corners;
    int u = one[side], v = one[(side + 1) % 3], top = one[(side + 2) % 3], bottom = two[0] + two[1] + two[2] - u - v;
    if (top == bottom || mesh.fixedEdges.count(EdgeOf(u, v))) return false;
    int region = mesh.triangles[s].region;
    double before = Cost(mesh.triangles[s]) + Cost(mesh.triangles[t]);
    if (Cost(top, u, bottom, region) + Cost(top, bottom, v, region) >= before) return false;
    one = {top, u, bottom};
    two = {top, bottom, v};
    Rebuild();
    return true;
}

bool Polisher::MayFuse(int gone, int kept) const {
    const Vertex &one = mesh.vertices[gone], &two = mesh.vertices[kept];
    double least = 1e300;
    for (int triangle : around[gone]) least = std::min(least, mesh.areas[mesh.triangles[triangle].region]);
    if (glm::distance(one.position, two.position) > 0.45 * give * std::sqrt(least)) return false;
    // What lies on the picture's rim stays there.
    for (double limit : {0.0, picture.Width(), Side})
        if (std::abs(one.position.x - limit) < 1e-6 && std::abs(two.position.x - limit) > 1e-6) return false;
    for (double limit : {0.0, Side})
        if (std::abs(one.position.y - limit) < 1e-6 && std::abs(two.position.y - limit) > 1e-6) return false;
    return true;
}

bool Polisher::Merge(int s, int side, bool force) {
    int gone = mesh.triangles[s].corners[side], kept = mesh.triangles[s].corners[(side + 1) % 3];
    const Vertex vertex = mesh.vertices[gone];
    if (vertex.kind == Vertex::Fixed) return false;
    bool fuse = vertex.kind == Vertex::Node && vertex.border < 0;
    auto edge = mesh.fixedEdges.find(EdgeOf(gone, kept));
    if (vertex.kind != Vertex::Free && edge == mesh.fixedEdges.end()) return false;
    if (fuse ? !MayFuse(gone, kept) : vertex.kind != Vertex::Free && edge->second != vertex.border) return false;
    for (int triangle : around[gone])
        if (!MayChange(triangle)) return false;
    // The two ends may share no neighbours but those across the edge.
    std::set<int> near, shared, across;
    for (int triangle : around[gone])
        near.insert(mesh.triangles[triangle].corners.begin(), mesh.triangles[triangle].corners.end());
    for (int triangle : around[kept])
        for (int corner : mesh.triangles[triangle].corners)
            if (corner != gone && corner != kept && near.count(corner)) shared.insert(corner);
    for (int triangle : around[gone]) {
        const Triangle& lost = mesh.triangles[triangle];
        if (!std::count(lost.corners.begin(), lost.corners.end(), kept)) continue;
        int top = lost.corners[0] + lost.corners[1] + lost.corners[2] - gone - kept;
        across.insert(top);
        // Two borders become one only where next to nothing lies between them.
        if (mesh.fixedEdges.count(EdgeOf(top, gone)) && mesh.fixedEdges.count(EdgeOf(top, kept)) &&
            Area(mesh.vertices[lost.corners[0]].position, mesh.vertices[lost.corners[1]].position,
                mesh.vertices[lost.corners[2]].position) > 0.2 * mesh.areas[lost.region])
            return false;
    }
    if (shared != across) return false;

    double before = CostAround(gone), after = 0;
    for (int triangle : around[gone]) {
        Triangle moved = mesh.triangles[triangle];
        if (std::count(moved.corners.begin(), moved.corners.end(), kept)) continue;
        std::replace(moved.corners.begin(), moved.corners.end(), gone, kept);
        after += Cost(moved);
    }
    for (auto [other, border] : fixedAround[gone])
        if (other != kept) after += EdgeCost(other, kept, border);
    if (after >= before && !force) return false;
    for (auto [other, border] : fixedAround[gone]) {
        mesh.fixedEdges.erase(EdgeOf(gone, other));
        if (other != kept) mesh.fixedEdges.insert({EdgeOf(kept, other), border});
    }
    if (fuse) {
        Vertex& node = mesh.vertices[kept];
        if (node.kind != Vertex::Node || node.border >= 0) {
            node.kind = Vertex::Node;
            node.border = -1;
            node.home = node.position;
        }
    }
    std::erase_if(mesh.triangles, [&](const Triangle& triangle) {
        return std::count(triangle.corners.begin(), triangle.corners.end(), gone) &&
            std::count(triangle.corners.begin(), triangle.corners.end(), kept);
    });
    for (auto& triangle : mesh.triangles) std::replace(triangle.corners.begin(), triangle.corners.end(), gone, kept);
    Rebuild();
    return true;
}

bool Polisher::Split(int s, int side, bool force) {
    int t = Neighbour(s, side);
    if (!MayChange(s) || (t >= 0 && !MayChange(t))) return false;
    Triangle one = mesh.triangles[s], two = t >= 0 ? mesh.triangles[t] : Triangle{};
    int u = one.corners[side], v = one.corners[(side + 1) % 3], top = one.corners[(side + 2) % 3];
    int bottom = two.corners[0] + two.corners[1] + two.corners[2] - u - v;
    Vertex middle{(mesh.vertices[u].position + mesh.vertices[v].position) / 2.0};
    auto edge = mesh.fixedEdges.find(EdgeOf(u, v));
    if (edge == mesh.fixedEdges.end() && t < 0) return false;
    double before = Cost(one) + (t >= 0 ? Cost(two) : 0), after = 0;
    int border = -1, index = int(mesh.vertices.size());
    if (edge != mesh.fixedEdges.end()) {
        border = edge->second;
        middle.kind = Vertex::OnBorder;
        middle.border = border;
        middle.place = mesh.lines[border].PlaceNear(middle.position);
        middle.position = middle.home = mesh.lines[border].At(middle.place);
        before += EdgeCost(u, v, border);
    }
    mesh.vertices.push_back(middle);
    if (border >= 0) after += EdgeCost(u, index, border) + EdgeCost(index, v, border);
    after += Cost(top, u, index, one.region) + Cost(top, index, v, one.region);
    if (t >= 0) after += Cost(bottom, v, index, two.region) + Cost(bottom, index, u, two.region);
    if (after >= before && !force) {
        mesh.vertices.pop_back();
        return false;
    }
    mesh.triangles[s].corners = {top, u, index};
    mesh.triangles.push_back({{top, index, v}, one.region});
    if (t >= 0) {
        mesh.triangles[t].corners = {bottom, v, index};
        mesh.triangles.push_back({{bottom, index, u}, two.region});
    }
    if (border >= 0) {
        mesh.fixedEdges.erase(EdgeOf(u, v));
        mesh.fixedEdges[EdgeOf(u, index)] = mesh.fixedEdges[EdgeOf(index, v)] = border;
    }
    Rebuild();
    return true;
}

double Polisher::WholeCost() const {
    double total = 0;
    for (auto& triangle : mesh.triangles) total += Cost(triangle);
    for (auto& [edge, border] : mesh.fixedEdges) total += EdgeCost(edge.first, edge.second, border);
    for (auto& vertex : mesh.vertices)
        if (vertex.kind == Vertex::Node) total += StrayCost(vertex);
    return total;
}

void Polisher::Settle(int vertex) {
    if (around[vertex].empty()) return;
    for (int pass = 0; pass < 4; pass++) {
        std::set<int> ring;
        for (int triangle : around[vertex])
            ring.insert(mesh.triangles[triangle].corners.begin(), mesh.triangles[triangle].corners.end());
        for (int near : ring)
            for (int tries = 0; tries < 8; tries++) Move(near, 0.4 / (pass + 1) * dice.Roll(), 0);
        auto triangles = around[vertex];
        for (int triangle : triangles)
            for (int side = 0; side < 3; side++) Turn(triangle, side);
    }
}

void Polisher::TryBoldly() {
    double cost = WholeCost();
    for (size_t i = 0; i < mesh.triangles.size(); i++)
        for (int side = 0; side < 3 && i < mesh.triangles.size(); side++) {
            if (!MayChange(int(i))) break;
            bool merge = dice.Roll() < 0.6;
            Mesh before = mesh;
            int kept = mesh.triangles[i].corners[(side + 1) % 3];
            if (merge ? !Merge(int(i), side, true) : !Split(int(i), side, true)) continue;
            Settle(merge ? kept : int(mesh.vertices.size()) - 1);
            double result = WholeCost();
            if (result < cost - 1e-9) {
                cost = result;
            } else {
                mesh = std::move(before);
                Rebuild();
            }
        }
}

double Polisher::Polish(int rounds, bool uneven) {
    onlyUneven = uneven;
    for (int round = 0; round < rounds; round++) {
        if (round == rounds / 2 || round == rounds * 3 / 4) TryBoldly();
        double left = 1 - double(round) / rounds, heat = 0.25 * std::max(0.0, left - 0.3);
        for (size_t i = 0; i < mesh.vertices.size(); i++)
            for (int tries = 0; tries < 6; tries++) Move(int(i), 0.02 + 0.3 * left * dice.Roll(), heat);
        for (size_t i = 0; i < mesh.triangles.size(); i++)
            for (int side = 0; side < 3; side++) Turn(int(i), side);
        if (round % 3 == 0 && left > 0.1)
            for (size_t i = 0; i < mesh.triangles.size(); i++)
                for (int side = 0; side < 3; side++)
                    if (Merge(int(i), side) || Split(int(i), side)) break;
    }
    TryBoldly();
    return WholeCost();
}

} // namespace Drawings

/*
 * Builds the triangle mesh of a picture. Triangulate cuts the borders into straight stretches,
 * scatters free points between them, lets Insert connect all points, has Join force the stretches
 * in as edges and lets AssignRegions colour the areas they enclose. Mirror then completes a
 * picture of which only the left half was built. The order matters: regions spread up to the fixed
 * edges, so those must exist first, and triangles have to keep one winding throughout, since
 * Insert and Join depend on it.
 */
#include "tools/drawings/Mesh.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Drawings {

// Signed: positive when a, b, c run clockwise with y pointing down. (0,0), (1,0), (0,1) gives 0.5,
// and swapping two corners gives -0.5.
double Area(Point a, Point b, Point c) { return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2; }

namespace {

// True only when each segment has its ends strictly on both sides of the other. Segments that
// merely touch or share an end give a product of 0 and don't count, so neighbouring stretches of a
// border pass.
bool Crossing(Point a, Point b, Point c, Point d) {
    return Area(a, b, c) * Area(a, b, d) < 0 && Area(c, d, a) * Area(c, d, b) < 0;
}

// Of a well shaped piece whose number can be read.
constexpr double LeastArea = 6 * ReadableRadius * ReadableRadius;

// Shares each layer's pieces among its regions by sampling the square on a grid. Dividing by size
// makes a region of larger pieces ask for fewer. With 30 pieces and two regions of area 1000,
// sizes 1 and 2, the sum is 1000 + 500 = 1500, a share is 50 and the areas are 50 and 100: 20 + 10
// = 30 pieces.
std::vector<double> WantedAreas(const Picture& picture) {
    std::vector<double> seen(picture.layers.size()), areas;
    // Layers with the same like value pool their area, and the number of pieces is taken from the
    // layer it points to.
    auto layerOf = [&](const Region& region) { return picture.layers[region.layer].like; };
    constexpr int Steps = 250;
    for (int y = 0; y < Steps; y++)
        for (int x = 0; x < Steps; x++) {
            int region = picture.RegionAt(Point(x + 0.5, y + 0.5) * Side / double(Steps));
            if (region >= 0)
                seen[layerOf(picture.regions[region])] += Side * Side / Steps / Steps / picture.regions[region].size;
        }
    for (auto& region : picture.regions) {
        int layer = layerOf(region);
        areas.push_back(std::max(seen[layer] / picture.layers[layer].pieces, LeastArea) * region.size);
    }
    return areas;
}

// Places along a border, its corners among them, about as far apart as its pieces are wide.
std::vector<double> Divide(const Line& line, double width, bool ring) {
    // Each section between corners is divided evenly by itself, so corners stay in place. A length
    // of 100 with a corner at 40 and a width of 25 gives 2 parts of 20 and 2 of 30: places 20, 40
    // and 70.
    std::vector<double> stops = line.corners, result;
    stops.push_back(line.Length());
    double start = 0;
    // A ring starts and ends at one node, so it needs three stretches or more to enclose anything.
    // Without corners there is one stop, hence 4 - 1 = 3 parts.
    int least = ring ? std::max(1, 4 - int(stops.size())) : 1;
    for (double stop : stops) {
        int parts = std::max(least, int(std::lround((stop - start) / width)));
        for (int i = 1; i <= parts; i++) result.push_back(start + (stop - start) * i / parts);
        start = stop;
    }
    // The end of the line is a node that already has its vertex.
    result.pop_back();
    return result;
}

// Puts a point into a mesh in which no other point lies inside a triangle's circle, beyond what rounding makes up.
void Insert(Mesh& mesh, int vertex, double rounding) {
    Point p = mesh.vertices[vertex].position;
    std::vector<Edge> rim;
    // Removes the triangles whose circle holds p, then fills the hole from its rim. An edge
    // between two removed triangles turns up once in each direction and cancels out, so only the
    // outline is left, still clockwise.
    std::erase_if(mesh.triangles, [&](const Triangle& triangle) {
        auto [i, j, k] = triangle.corners;
        Point a = mesh.vertices[i].position - p, b = mesh.vertices[j].position - p, c = mesh.vertices[k].position - p;
        glm::dvec3 parts(glm::dot(a, a) * (b.x * c.y - c.x * b.y), -glm::dot(b, b) * (a.x * c.y - c.x * a.y),
            glm::dot(c, c) * (a.x * b.y - b.x * a.y));
        // The usual in-circle determinant with p as origin, positive inside for clockwise corners.
        // Its rounding error grows with its terms, so the tolerance is relative to their sum.
        double inside = parts.x + parts.y + parts.z;
        if (inside <= rounding * (std::abs(parts.x) + std::abs(parts.y) + std::abs(parts.z))) return false;
        for (Edge edge : {Edge(i, j), Edge(j, k), Edge(k, i)}) {
            auto twin = std::find(rim.begin(), rim.end(), Edge(edge.second, edge.first));
            if (twin != rim.end())
                rim.erase(twin);
            else
                rim.push_back(edge);
        }
        return true;
    });
    for (auto [a, b] : rim) mesh.triangles.push_back({{a, b, vertex}});
}

// Turns edges until a and b are joined.
void Join(Mesh& mesh, int a, int b, Dice& dice) {
    // Each try picks one edge that crosses a-b and swaps it for the other diagonal of its two
    // triangles. Edges that don't cross a-b are left alone, so stretches joined earlier survive as
    // long as borders don't cross. The limit ends a search that gets nowhere.
    for (int tries = 0; tries < 3000; tries++) {
        std::map<Edge, int> first;
        std::vector<std::pair<int, int>> crossing;
        for (size_t t = 0; t < mesh.triangles.size(); t++)
            for (int k = 0; k < 3; k++) {
                int u = mesh.triangles[t].corners[k], v = mesh.triangles[t].corners[(k + 1) % 3];
                if (EdgeOf(u, v) == EdgeOf(a, b)) return;
                if (u == a || u == b || v == a || v == b ||
                    !Crossing(mesh.vertices[a].position, mesh.vertices[b].position, mesh.vertices[u].position,
                        mesh.vertices[v].position))
                    continue;
                // An edge is met once in each of its two triangles; the second meeting yields the
                // pair to turn.
                auto [entry, isNew] = first.insert({EdgeOf(u, v), int(t)});
                if (!isNew) crossing.push_back({entry->second, int(t)});
            }
        // Nothing crosses and yet a and b aren't joined, for example because another vertex lies
        // on the line between them. Turning edges can't help then.
        if (crossing.empty()) break;
        auto [s, t] = crossing[dice.Below(int(crossing.size()))];
        auto& one = mesh.triangles[s].corners;
        auto& two = mesh.triangles[t].corners;
        int k = 0;
        while (std::find(two.begin(), two.end(), one[k]) != two.end()) k++;
        // Together the two triangles form the quadrilateral top, u, bottom, v with the diagonal
        // u-v.
        int top = one[k], u = one[(k + 1) % 3], v = one[(k + 2) % 3], bottom = 0;
        for (int corner : two)
            if (corner != u && corner != v) bottom = corner;
        auto at = [&](int vertex) { return mesh.vertices[vertex].position; };
        // Both new triangles must be clockwise with some area, which fails when the quadrilateral
        // isn't convex. A later roll may pick another edge and make this one possible.
        if (Area(at(top), at(u), at(bottom)) <= 1e-9 || Area(at(top), at(bottom), at(v)) <= 1e-9) continue;
        one = {top, u, bottom};
        two = {top, bottom, v};
    }
    Point place = mesh.vertices[a].position;
    throw std::runtime_error("two borders are too close to each other near " + std::to_string(int(place.x)) + "," +
        std::to_string(int(place.y)));
}

// Gives every triangle the region that most of its neighbourhood within the borders belongs to.
void AssignRegions(const Picture& picture, Mesh& mesh) {
    // Spreads from triangle to triangle across edges that aren't fixed, so a group is one area
    // closed in by borders. Straight stretches cut off bits of curved borders and single samples
    // may land next door; the vote over the whole group evens that out.
    std::map<Edge, std::vector<int>> users;
    for (size_t t = 0; t < mesh.triangles.size(); t++)
        for (int k = 0; k < 3; k++)
            users[EdgeOf(mesh.triangles[t].corners[k], mesh.triangles[t].corners[(k + 1) % 3])].push_back(int(t));
    std::vector<bool> done(mesh.triangles.size());
    for (size_t start = 0; start < mesh.triangles.size(); start++) {
        if (done[start]) continue;
        std::vector<int> group{int(start)};
        done[start] = true;
        std::map<int, double> votes;
        // By index, since the group grows while it is walked.
        for (size_t g = 0; g < group.size(); g++) {
            auto& corners = mesh.triangles[group[g]].corners;
            Point a = mesh.vertices[corners[0]].position, b = mesh.vertices[corners[1]].position,
                  c = mesh.vertices[corners[2]].position;
            for (double u = 0.1; u < 1; u += 0.2)
                for (double v = 0.1; u + v < 1; v += 0.2) {
                    Point place = a * u + b * v + c * (1 - u - v);
                    // Weighted by area, so large triangles count for more than slivers.
                    if (place.x <= picture.Width()) votes[picture.RegionAt(place)] += Area(a, b, c);
                }
            for (int k = 0; k < 3; k++) {
                Edge edge = EdgeOf(corners[k], corners[(k + 1) % 3]);
                if (mesh.fixedEdges.count(edge)) continue;
                for (int other : users[edge])
                    if (!done[other]) {
                        done[other] = true;
                        group.push_back(other);
                    }
            }
        }
        // A tie goes to the lowest region number. A group without votes becomes -1 and is dropped
        // by Triangulate.
        auto best = std::max_element(votes.begin(), votes.end(), [](auto& a, auto& b) { return a.second < b.second; });
        for (int t : group) mesh.triangles[t].region = best == votes.end() ? -1 : best->first;
    }
}

} // namespace

Mesh Triangulate(const Picture& picture, const Borders& borders, Dice& dice) {
    Mesh mesh;
    mesh.areas = WantedAreas(picture);
    // An equal-sided triangle of area A has sides of about 1.52 times the root of A: 15.2 for an
    // area of 100. Outside the picture the width is huge, so that the region on the other side of
    // a border decides.
    auto width = [&](int region) { return region < 0 ? 1e9 : 1.52 * std::sqrt(mesh.areas[region]); };

    // Divide the borders until no two of them cross.
    std::vector<double> widths;
    for (auto& border : borders.borders) {
        widths.push_back(std::min(width(border.left), width(border.right)));
        mesh.lines.push_back(border.line);
    }
    std::vector<std::vector<double>> places(widths.size());
    struct Part {
        Point a, b;
        size_t border;
    };
    // Straight stretches may cross where the curves don't. The borders concerned get shorter
    // stretches, a width of 20 becoming 14 and then 9.8, while the others stay as they are.
    for (int pass = 0; pass < 12; pass++) {
        std::vector<Part> all;
        for (size_t i = 0; i < widths.size(); i++) {
            places[i] = Divide(mesh.lines[i], widths[i], borders.borders[i].from == borders.borders[i].to);
            Point before = mesh.lines[i].points.front();
            for (double place : places[i]) {
                all.push_back({before, mesh.lines[i].At(place), i});
                before = all.back().b;
            }
            all.push_back({before, mesh.lines[i].points.back(), i});
        }
        std::vector<bool> finer(widths.size());
        for (size_t i = 0; i < all.size(); i++)
            for (size_t j = i + 1; j < all.size(); j++) {
                // Two borders between the same points would become one edge, with nothing left of
                // the region between them.
                bool same =
                    (all[i].a == all[j].a && all[i].b == all[j].b) || (all[i].a == all[j].b && all[i].b == all[j].a);
                if (same || Crossing(all[i].a, all[i].b, all[j].a, all[j].b))
                    finer[all[i].border] = finer[all[j].border] = true;
            }
        if (std::find(finer.begin(), finer.end(), true) == finer.end()) break;
        for (size_t i = 0; i < widths.size(); i++)
            if (finer[i]) widths[i] *= 0.7;
    }

    // Nodes come first because from and to of a border are used as vertex numbers below.
    for (Point node : borders.nodes) mesh.vertices.push_back({node, Vertex::Node, -1, 0, node});
    std::vector<Edge> wanted;
    std::vector<int> wantedBorder;
    for (size_t i = 0; i < places.size(); i++) {
        int before = borders.borders[i].from;
        // Chains the stretches from node to node; wanted and wantedBorder run in parallel.
        auto link = [&](int next) {
            wanted.push_back({before, next});
            wantedBorder.push_back(int(i));
            before = next;
        };
        auto& corners = mesh.lines[i].corners;
        for (double place : places[i]) {
            bool corner = std::count(corners.begin(), corners.end(), place);
            Point point = mesh.lines[i].At(place);
            mesh.vertices.push_back({point, corner ? Vertex::Node : Vertex::OnBorder, int(i), place, point});
            link(int(mesh.vertices.size()) - 1);
        }
        link(borders.borders[i].to);
    }
    int missed = 0;
    // Throws random points until 600 in a row find no room. With a width of 20, a point keeps 16
    // away from free points and 12 from those on borders. Outside, the room is so large that any
    // existing vertex rules a point out.
    while (missed < 600) {
        Point place(dice.Between(0, picture.Width()), dice.Between(0, Side));
        double room = 0.8 * width(picture.RegionAt(place));
        bool taken = std::any_of(mesh.vertices.begin(), mesh.vertices.end(), [&](const Vertex& vertex) {
            return glm::distance(vertex.position, place) < (vertex.kind == Vertex::Free ? room : room * 0.75);
        });
        if (taken) {
            missed++;
        } else {
            mesh.vertices.push_back({place});
            missed = 0;
        }
    }

    // The three far corners go behind the real vertices, so a number of count or more marks a
    // helper to be removed later. They are clockwise too, and enclose the picture so that each
    // point falls into a triangle.
    int count = int(mesh.vertices.size());
    for (Point far : {Point(-40000, -30000), Point(40000, -30000), Point(400, 50000)}) mesh.vertices.push_back({far});
    for (double rounding : {0.0, 1e-12}) {
        mesh.triangles = {{{count, count + 1, count + 2}}};
        for (int i = 0; i < count; i++) Insert(mesh, i, rounding);
        // An insertion that removes n triangles leaves a rim of n + 2 edges and so adds two in
        // total. From the one at the start, 3 points must lead to 7.
        if (int(mesh.triangles.size()) == 2 * count + 1)
            break; // else a wheel, whose corners lie on one circle, has holes
    }
    // All stretches are joined before any is recorded, since Join may still turn edges away.
    for (size_t i = 0; i < wanted.size(); i++) Join(mesh, wanted[i].first, wanted[i].second, dice);
    for (size_t i = 0; i < wanted.size(); i++)
        mesh.fixedEdges[EdgeOf(wanted[i].first, wanted[i].second)] = wantedBorder[i];
    std::erase_if(mesh.triangles, [&](const Triangle& triangle) {
        return *std::max_element(triangle.corners.begin(), triangle.corners.end()) >= count;
    });
    mesh.vertices.resize(count);
    AssignRegions(picture, mesh);
    std::erase_if(mesh.triangles, [](const Triangle& triangle) { return triangle.region < 0; });
    return mesh;
}

// Appends a flipped twin of each line, vertex and triangle. The twin of line i is line i + lines,
// and a place along it stays valid as its points keep their order.
void Mirror(const Picture& picture, Mesh& mesh, Dice& dice) {
    auto flip = [](Point point) { return Point(Side - point.x, point.y); };
    int lines = int(mesh.lines.size());
    for (int i = 0; i < lines; i++) {
        Line line = mesh.lines[i];
        for (auto& point : line.points) point = flip(point);
        mesh.lines.push_back(line);
    }
    std::vector<int> twins(mesh.vertices.size());
    for (size_t i = 0; i < twins.size(); i++) {
        Vertex vertex = mesh.vertices[i];
        twins[i] = int(i);
        // A vertex on the centre line is its own twin, which is what sews the halves together. It
        // is put exactly on the line so that no gap or overlap remains.
        if (vertex.position.x > Side / 2 - 1e-6) {
            mesh.vertices[i].position.x = Side / 2;
            continue;
        }
        twins[i] = int(mesh.vertices.size());
        vertex.position = flip(vertex.position);
        vertex.home = flip(vertex.home);
        if (vertex.border >= 0) vertex.border += lines;
        mesh.vertices.push_back(vertex);
    }
    size_t count = mesh.triangles.size();
    for (size_t i = 0; i < count; i++) {
        auto [a, b, c] = mesh.triangles[i].corners;
        // Flipping reverses the winding, so two corners are swapped to keep the triangle
        // clockwise.
        mesh.triangles.push_back({{twins[a], twins[c], twins[b]}, mesh.triangles[i].region});
    }
    auto edges = mesh.fixedEdges;
    for (auto& [edge, line] : edges) {
        Edge twin = EdgeOf(twins[edge.first], twins[edge.second]);
        // An edge along the centre line now has the same region on both sides and separates
        // nothing.
        if (twin == edge)
            mesh.fixedEdges.erase(edge);
        else
            mesh.fixedEdges[twin] = line + lines;
    }

    // Only what touches nothing but uneven layers may move from here on.
    std::vector<bool> uneven(mesh.vertices.size(), true);
    for (auto& triangle : mesh.triangles)
        if (!picture.layers[picture.regions[triangle.region].layer].uneven)
            for (int corner : triangle.corners) uneven[corner] = false;
    // Vertices touching an even layer are locked to keep it symmetrical. The rest on the centre
    // line become free, except at the top and bottom, where they would leave the picture's edge.
    for (size_t i = 0; i < mesh.vertices.size(); i++) {
        Vertex& vertex = mesh.vertices[i];
        bool rim = vertex.position.y < 1e-6 || vertex.position.y > Side - 1e-6;
        if (!uneven[i])
            vertex.kind = Vertex::Fixed;
        else if (std::abs(vertex.position.x - Side / 2) < 1e-6 && !rim)
            vertex.kind = Vertex::Free;
        // A shift of at most 0.01 each way, enough that free vertices no longer mirror each other
        // exactly.
        if (vertex.kind == Vertex::Free) vertex.position += Point(dice.Between(-1, 1), dice.Between(-1, 1)) * 0.01;
    }
}

} // namespace Drawings

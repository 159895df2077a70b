#include <algorithm>
#include <cmath>
#include <future>
#include <numbers>
#include <tuple>

#include "tools/drawings/Drawing.h"
#include "tools/drawings/Polisher.h"

namespace Drawings {

namespace {

struct Attempt {
    Drawing drawing;
    size_t faults = 0;
    double cost = 0;
};

// Keeps neighbours apart where the light or the shadow is strongest.
double Soften(double tone) {
    double away = tone - 0.5;
    return 0.5 + away / std::cbrt(1 + std::pow(std::abs(2 * away), 3));
}

// Moves the colours of the pieces in a wash towards its own. They differ a bit more than before. A light may be seen,
// but a shadow that people notice looks like a stain.
void Apply(const Wash& wash, const Picture& picture, const Mesh& mesh, std::vector<glm::dvec3>& colors) {
    constexpr double Contrast = 1.2;
    std::vector<double> parts(colors.size());
    glm::dvec3 mean(0);
    double whole = 0;
    for (size_t i = 0; i < colors.size(); i++) {
        auto& [corners, region] = mesh.triangles[i];
        if (!picture.Reaches(wash, region)) continue;
        Point a = mesh.vertices[corners[0]].position, b = mesh.vertices[corners[1]].position,
              c = mesh.vertices[corners[2]].position;
        parts[i] = wash.At((a + b + c) / 3.0);
        double weight = parts[i] * Area(a, b, c);
        mean += weight * colors[i];
        whole += weight;
    }
    mean /= whole;
    double strength = wash.color.x > mean.x ? 0.7 : 0.4;
    for (size_t i = 0; i < colors.size(); i++)
        if (parts[i] > 0)
            colors[i] = glm::mix(colors[i], wash.color + Contrast * (colors[i] - mean), strength * parts[i]);
}

Drawing Paint(const Picture& picture, const Mesh& mesh) {
    Drawing drawing{picture.name, picture.collection, {}, {}};
    for (auto& layer : picture.layers) drawing.layers.push_back(layer.name);
    Dice dice(picture.seed);
    std::vector<double> bumps;
    for (size_t i = 0; i < mesh.vertices.size(); i++) bumps.push_back(dice.Between(-1, 1));
    std::vector<glm::dvec3> colors;
    for (auto& triangle : mesh.triangles) {
        const Region& region = picture.regions[triangle.region];
        Facet facet;
        std::array<glm::dvec3, 3> corners;
        Point center(0);
        double bump = region.rough * 0.09 * std::sqrt(mesh.areas[triangle.region]);
        for (int i = 0; i < 3; i++) {
            Point place = mesh.vertices[triangle.corners[i]].position;
            facet.corners[i] = glm::round(place * 1000.0) / 1000.0;
            center += place / 3.0;
        }
        facet.layer = picture.PartOf(region.layer, center);
        for (int i = 0; i < 3; i++) {
            // Heights are read just inside the piece, where they belong to its own region.
            Point place = mesh.vertices[triangle.corners[i]].position;
            corners[i] = {place,
                picture.HeightAt(triangle.region, glm::mix(place, center, 0.02)) + bump * bumps[triangle.corners[i]]};
        }
        glm::dvec3 normal = glm::normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
        double light = glm::dot(normal, picture.light) - picture.light.z;
        double tone = 0.5 + picture.ToneAt(triangle.region, center) + 0.9 * region.contrast * light +
            region.vary * dice.Between(-0.025, 0.025);
        glm::dvec3 color = picture.RampOf(triangle.region).At(Soften(tone));
        color.y += region.vary * dice.Between(-0.004, 0.004);
        color.z += region.vary * dice.Between(-0.004, 0.004);
        colors.push_back(color);
        drawing.facets.push_back(facet);
    }
    for (auto& wash : picture.washes) Apply(wash, picture, mesh, colors);
    for (size_t i = 0; i < colors.size(); i++) drawing.facets[i].color = Ramp::ToRgb(colors[i]);
    return drawing;
}

// For each region, whether more of it can be seen than a narrow rim beside what lies on it.
std::vector<bool> FindSeen(const Picture& picture) {
    constexpr int Step = 2, Around = 8;
    constexpr double Radius = 6;
    std::vector<bool> seen(picture.regions.size());
    for (int y = 0; y < Side; y += Step)
        for (int x = 0; x < Side; x += Step) {
            int region = picture.RegionAt(Point(x, y)), same = 0;
            if (region < 0 || seen[region]) continue;
            for (int i = 0; i < Around; i++) {
                double angle = 2 * std::numbers::pi * i / Around;
                same += picture.RegionAt(Point(x, y) + Radius * Point(std::cos(angle), std::sin(angle))) == region;
            }
            seen[region] = same == Around;
        }
    return seen;
}

Attempt Try(const Picture& picture, const Borders& borders, const std::vector<bool>& seen, unsigned seed, double give) {
    Dice dice(seed);
    Mesh mesh = Triangulate(picture, borders, dice);
    double cost = Polisher(picture, mesh, dice, give).Polish(150);
    if (picture.mirrored) {
        Mirror(picture, mesh, dice);
        cost = Polisher(picture, mesh, dice, give).Polish(100, true);
    }
    Attempt attempt{Paint(picture, mesh), 0, cost};
    for (int i = 0; i < int(seen.size()); i++)
        if (seen[i] &&
            std::none_of(mesh.triangles.begin(), mesh.triangles.end(), [i](auto& piece) { return piece.region == i; }))
            attempt.drawing.lost.push_back(picture.regions[i].name);
    std::string text;
    attempt.faults = attempt.drawing.Check(text).size();
    return attempt;
}

} // namespace

Drawing Draw(const Picture& picture, unsigned attemptCount) {
    Borders borders(picture);
    std::vector<bool> seen = FindSeen(picture);
    Attempt best;
    // Shapes that leave no room for good pieces must give way.
    for (double give : {1.0, 1.6, 2.4}) {
        std::vector<std::future<Attempt>> attempts;
        for (unsigned i = 0; i < attemptCount; i++)
            attempts.push_back(std::async(std::launch::async, Try, std::cref(picture), std::cref(borders),
                std::cref(seen), picture.seed * 100 + i, give));
        bool first = give == 1;
        for (auto& next : attempts) {
            Attempt attempt = next.get();
            if (first || std::tie(attempt.faults, attempt.cost) < std::tie(best.faults, best.cost))
                best = std::move(attempt);
            first = false;
        }
        if (best.faults == 0) break;
    }
    return best.drawing;
}

} // namespace Drawings

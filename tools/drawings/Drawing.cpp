#include "tools/drawings/Drawing.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace Drawings {

namespace {

constexpr double LeastAngle = 15, LeastPart = 0.25, LeastReadable = 2.0 / 3;

// Pictures that players have begun, with their number of pieces. These stay as they are, also where they leave no room
// for a number or a region. A picture that is drawn anew has another number of pieces and keeps the rule; none is ever
// added.
const std::map<std::string_view, size_t> Elders{{"Balloon", 235}, {"Cabin", 321}, {"Cactus", 256}, {"Camper", 338},
    {"Cat", 224}, {"Cupcake", 269}, {"Fox", 231}, {"Hedgehog", 233}, {"Island", 266}, {"Lighthouse", 220}, {"Owl", 341},
    {"Parrot", 292}, {"Pineapple", 208}, {"Rocket", 207}, {"Scallop", 186}, {"Sunflower", 268}, {"Train", 383},
    {"Trophy", 222}};

std::string Print(const char* format, auto... values) {
    char text[256];
    std::snprintf(text, sizeof text, format, values...);
    return text;
}

std::string Attribute(const std::string& line, const std::string& name) {
    size_t start = line.find(" " + name + "=\"");
    if (start == std::string::npos) return "";
    start += name.size() + 3;
    return line.substr(start, line.find('"', start) - start);
}

double AreaOf(const Facet& facet) {
    Point ab = facet.corners[1] - facet.corners[0], ac = facet.corners[2] - facet.corners[0];
    return (ab.x * ac.y - ab.y * ac.x) / 2;
}

double AngleOf(const Facet& facet) {
    double least = 180;
    for (int i = 0; i < 3; i++) {
        Point one = glm::normalize(facet.corners[(i + 1) % 3] - facet.corners[i]);
        Point two = glm::normalize(facet.corners[(i + 2) % 3] - facet.corners[i]);
        least = std::min(least, std::acos(std::clamp(glm::dot(one, two), -1.0, 1.0)) * 180 / std::numbers::pi);
    }
    return least;
}

double RadiusOf(const Facet& facet) {
    auto& [a, b, c] = facet.corners;
    return 2 * AreaOf(facet) / (glm::distance(a, b) + glm::distance(b, c) + glm::distance(c, a));
}

using Grid = std::array<long, 4>;

// The sides of all triangles, from corner to corner, with the triangles that have them.
std::multimap<Grid, const Facet*> SidesOf(const std::vector<Facet>& facets) {
    std::multimap<Grid, const Facet*> sides;
    auto grid = [](double value) { return std::lround(value * 1000); };
    for (auto& facet : facets)
        for (int i = 0; i < 3; i++) {
            Point a = facet.corners[i], b = facet.corners[(i + 1) % 3];
            sides.insert({{grid(a.x), grid(a.y), grid(b.x), grid(b.y)}, &facet});
        }
    return sides;
}

// Where sides have no neighbour: each belongs to two triangles that run along it in opposite directions, or lies on the
// rim.
std::vector<Point> FindLooseSides(const std::vector<Facet>& facets) {
    std::vector<Point> loose;
    auto sides = SidesOf(facets);
    for (auto& [side, facet] : sides) {
        auto [ax, ay, bx, by] = side;
        long full = std::lround(Side * 1000);
        bool rim = (ax == bx && (ax == 0 || ax == full)) || (ay == by && (ay == 0 || ay == full));
        if (sides.count(side) != 1 || sides.contains({bx, by, ax, ay}) == rim)
            loose.push_back(Point(ax + bx, ay + by) / 2000.0);
    }
    return loose;
}

std::string Near(Point place) { return Print(" near %.0f,%.0f", place.x, place.y); }

} // namespace

void Drawing::Write(const std::filesystem::path& file) const {
    std::vector<unsigned> palette;
    for (auto& facet : facets) palette.push_back(facet.color);
    std::sort(palette.begin(), palette.end());
    palette.erase(std::unique(palette.begin(), palette.end()), palette.end());
    std::ostringstream out;
    out << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
           "<svg version=\"1.1\" xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 800 800\">\n<style "
           "type=\"text/css\">\n";
    for (size_t i = 0; i < palette.size(); i++) out << "\t.st" << i << Print("{fill:#%06X;}\n", palette[i]);
    out << "</style>\n";
    for (size_t layer = 0; layer < layers.size(); layer++) {
        out << "<g id=\"Layer_" << layer << "\" data-name=\"" << layers[layer] << "\">\n";
        for (auto& facet : facets) {
            if (facet.layer != int(layer)) continue;
            out << "\t<polygon class=\"st"
                << std::lower_bound(palette.begin(), palette.end(), facet.color) - palette.begin() << "\" points=\"";
            for (int i = 0; i < 3; i++)
                out << (i ? " " : "") << Print("%.3f,%.3f", facet.corners[i].x, facet.corners[i].y);
            out << "\"/>\n";
        }
        out << "</g>\n";
    }
    out << "</svg>\n";
    std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file);
    if (!(stream << out.str()) || !stream.flush()) throw std::runtime_error("can't write " + file.string());
}

Drawing Drawing::Read(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error("can't read " + file.string());
    Drawing drawing;
    drawing.name = file.stem().string();
    drawing.collection = file.parent_path().filename().string();
    std::map<std::string, unsigned> palette;
    for (std::string line; std::getline(stream, line);) {
        if (size_t fill = line.find("{fill:#"); fill != std::string::npos) {
            size_t name = line.find('.') + 1;
            palette[line.substr(name, fill - name)] = unsigned(std::stoul(line.substr(fill + 7, 6), nullptr, 16));
        } else if (line.find("<g ") != std::string::npos) {
            drawing.layers.push_back(Attribute(line, "data-name"));
        } else if (line.find("<polygon ") != std::string::npos) {
            Facet facet;
            facet.layer = int(drawing.layers.size()) - 1;
            facet.color = palette.at(Attribute(line, "class"));
            std::istringstream points(Attribute(line, "points"));
            char comma;
            for (auto& corner : facet.corners)
                if (!(points >> corner.x >> comma >> corner.y))
                    throw std::runtime_error(file.string() + " holds no triangles");
            drawing.facets.push_back(facet);
        }
    }
    return drawing;
}

void Drawing::TakeLayers(const Picture& picture) {
    auto named = [&](const std::string& layer) {
        auto found =
            std::find_if(picture.layers.begin(), picture.layers.end(), [&](auto& l) { return l.name == layer; });
        if (found == picture.layers.end()) throw std::runtime_error(name + ": no layer " + layer);
        return int(found - picture.layers.begin());
    };
    for (auto& facet : facets) {
        int whole = named(layers[facet.layer]);
        while (!picture.layers[whole].part.points.empty()) whole = picture.layers[whole].like;
        facet.layer = picture.PartOf(whole, (facet.corners[0] + facet.corners[1] + facet.corners[2]) / 3.0);
    }
    layers.clear();
    for (auto& layer : picture.layers) layers.push_back(layer.name);
}

std::vector<std::string> Drawing::Check(std::string& text) const {
    std::vector<std::string> faults;
    auto begun = Elders.find(name);
    bool elder = begun != Elders.end() && begun->second == facets.size();
    auto expect = [&](double value, double low, double high, const std::string& what) {
        if (value < low || value > high) faults.push_back(what + Print(": %g, wanted %g to %g", value, low, high));
    };
    text += collection + "/" + name + Print(": %d pieces\n", int(facets.size()));
    if (!elder)
        for (auto& region : lost) faults.push_back("region " + region + " is too small for a piece");
    expect(double(facets.size()), 24, 450, "pieces");
    expect(double(layers.size()), 3, 12, "layers");
    double whole = 0;
    for (size_t layer = 0; layer < layers.size(); layer++) {
        std::vector<double> areas;
        double angle = 180, radius = Side, readable = 0;
        Facet smallest{}, sharpest{}, narrowest{};
        for (auto& facet : facets) {
            if (facet.layer != int(layer)) continue;
            double area = AreaOf(facet);
            if (areas.empty() || area < *std::min_element(areas.begin(), areas.end())) smallest = facet;
            areas.push_back(area);
            if (AngleOf(facet) < angle) {
                angle = AngleOf(facet);
                sharpest = facet;
            }
            if (RadiusOf(facet) < radius) {
                radius = RadiusOf(facet);
                narrowest = facet;
            }
            readable += RadiusOf(facet) >= ReadableRadius;
            whole += area;
        }
        if (areas.empty()) {
            faults.push_back("layer " + layers[layer] + " is empty");
            continue;
        }
        std::sort(areas.begin(), areas.end());
        double part = areas.front() / areas[areas.size() / 2];
        readable /= double(areas.size());
        text += Print(
            "  %zu %-12s %3zu pieces, %3.0f%% with a number to be read, smallest radius %4.1f, smallest angle "
            "%4.1f, smallest piece %.2f of the median %.0f\n",
            layer, layers[layer].c_str(), areas.size(), readable * 100, radius, angle, part, areas[areas.size() / 2]);
        auto at = [](const Facet& facet) {
            return Near((facet.corners[0] + facet.corners[1] + facet.corners[2]) / 3.0);
        };
        // A new player finds all the rest of his first picture in place.
        double most = collection != "Tutorial" ? 50 : layer + 1 == layers.size() ? 12 : 70;
        expect(double(areas.size()), 4, most, "pieces of " + layers[layer]);
        expect(angle, LeastAngle, 60, "smallest angle of " + layers[layer] + at(sharpest));
        expect(part, LeastPart, 1, "smallest piece of " + layers[layer] + at(smallest));
        expect(
            radius, elder ? LeastRadius : ReadableRadius, Side, "smallest radius of " + layers[layer] + at(narrowest));
        expect(readable, LeastReadable, 1, "readable numbers of " + layers[layer]);
    }
    expect(whole, Side * Side - 1, Side * Side + 1, "area");
    auto loose = FindLooseSides(facets);
    expect(double(loose.size()), 0, 0, "sides without a neighbour" + (loose.empty() ? "" : Near(loose.front())));
    return faults;
}

double Drawing::HiddenEdges(int layer) const {
    constexpr double LeastSeen = 2.5;
    auto sides = SidesOf(facets);
    int all = 0, hidden = 0;
    for (auto& [side, facet] : sides) {
        auto twin = sides.find({side[2], side[3], side[0], side[1]});
        if (facet->layer != layer || twin == sides.end() || twin->second->layer != layer) continue;
        all++;
        hidden += DifferenceOf(facet->color, twin->second->color) < LeastSeen;
    }
    return all ? double(hidden) / all : 0;
}

} // namespace Drawings

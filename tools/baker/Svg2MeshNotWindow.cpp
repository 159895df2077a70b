#include "tools/baker/Svg2MeshNotWindow.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <pugixml.hpp>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/graphics/Mesh.h"
#include "game/spare/CommonHelpers.h"
#include "game/spare/GeometryHelpers.h"

namespace Baker {

using namespace Engine;
using Game::GeometryHelper::ComputeTriangleIncenter;

static constexpr float PictureSize = 400;

// Exporters write underscores as "_x5F_" and add a number to names that exist twice.
static std::string CleanId(std::string id) {
    id = Text::Replace(id, "_x5F_", "");
    if (id.ends_with('_')) id.resize(id.size() >= 3 ? id.size() - 3 : 0);
    return Text::Replace(id, "_", "");
}

unsigned Svg2MeshNotWindow::LoadXml(const TextAsset& drawing) {
    pugi::xml_document document;
    auto parsed = document.load_buffer(drawing.GetBytes().data(), drawing.GetBytes().size());
    if (!parsed) {
        Log::Error(drawing.Name() + ": " + parsed.description());
        return CriticalError;
    }
    unsigned result = OK;
    struct Walker : pugi::xml_tree_walker {
        std::function<void(pugi::xml_node&)> visit;
        bool for_each(pugi::xml_node& node) override {
            visit(node);
            return true;
        }
    } walker;
    walker.visit = [&](pugi::xml_node& node) {
        std::string id = CleanId(node.attribute("id").value());
        if (id.find("Layer") != std::string::npos || id.find("layer") != std::string::npos)
            currentLayerIndex = Text::ToInt(id.substr(std::min<std::size_t>(5, id.size()))).value_or(0);
        else if (id.find("XMLID") != std::string::npos)
            return;

        std::string_view name = node.name();
        if (name == "style" && !LoadPalette(node.child_value())) result |= WrongColors;
        std::vector<Vector3> vertices;
        unsigned found = OK;
        if (name == "polygon" || name == "polyline")
            found = AddPolygonVertices(node.attribute("points").value(), vertices);
        else if (name == "path")
            found = AddPathVertices(node.attribute("d").value(), vertices);
        else
            return;

        Color color = found & DuplicateTriangle ? Color::Clear : Color::Black;
        std::string style = node.attribute("style").value();
        if (auto className = node.attribute("class")) {
            std::string digits;
            for (char letter : std::string_view(className.value()))
                if (std::isdigit(static_cast<unsigned char>(letter))) digits += letter;
            std::size_t index = Text::ToInt(digits).value_or(-1);
            color = index < palette.size() ? palette[index] : Color::White;
            if (index >= palette.size()) found |= WrongColors;
        } else if (std::size_t fill = style.find("fill:rgb"); fill != std::string::npos) {
            std::string inside = style.substr(fill + 8);
            auto parts = Text::Split(inside.substr(0, inside.find(')')), ',');
            auto part = [&](std::size_t i) {
                std::string digits;
                for (char letter : parts[i])
                    if (std::isdigit(static_cast<unsigned char>(letter))) digits += letter;
                return static_cast<float>(Text::ToInt(digits).value_or(255)) / 255;
            };
            color = parts.size() < 3 ? Color::White : Color{part(0), part(1), part(2), 1};
        } else if (!style.empty()) {
            color = Color::White;
        }
        for (std::size_t i = 0; i + 2 < vertices.size(); i += 3)
            polygonsByLayer[currentLayerIndex].push_back({{vertices[i], vertices[i + 1], vertices[i + 2]}, color});
        result |= found;
    };
    document.traverse(walker);
    return decimals == 3 ? result : result | WrongAccuracy;
}

// The palette of the drawing: style class number k is its entry k.
bool Svg2MeshNotWindow::LoadPalette(std::string_view style) {
    for (const std::string& entry : Text::Split(style, '.')) {
        std::string part = Text::Trim(entry);
        std::size_t hash = part.find('#');
        if (part.find("fill:none") != std::string::npos || part.find("display:none") != std::string::npos) {
            palette.push_back(Color::White);
        } else if (hash != std::string::npos) {
            std::string digits = "#";
            for (char letter : part.substr(hash + 1))
                if (std::isalnum(static_cast<unsigned char>(letter))) digits += letter;
            auto color = Text::ToColor(digits);
            if (!color) return false;
            palette.push_back(*color);
        }
    }
    return true;
}

// The numbers of a list such as "10,20.500-3".
std::vector<float> Svg2MeshNotWindow::ReadNumbers(std::string_view text) {
    std::vector<float> numbers;
    for (std::size_t start = 0; (start = text.find_first_of("+-.0123456789", start)) != std::string_view::npos;) {
        std::size_t end = text.find_first_not_of("0123456789", start + (text[start] != '.'));
        if (end != std::string_view::npos && text[end] == '.') end = text.find_first_not_of("0123456789", end + 1);
        std::string_view number = text.substr(start, end - start);
        decimals = std::max(decimals, Game::ParseExt::GetTailLength(number));
        numbers.push_back(Text::ToFloat(number).value_or(std::numeric_limits<float>::lowest()));
        start = std::min(end, text.size());
    }
    return numbers;
}

// Each point is written as "x,y".
unsigned Svg2MeshNotWindow::AddPolygonVertices(std::string_view text, std::vector<Vector3>& vertices) {
    std::vector<float> numbers = ReadNumbers(text);
    std::size_t commas = std::count(text.begin(), text.end(), ',');
    if (numbers.size() != commas * 2 || text.find_first_not_of("+-.0123456789, \t\r\n") != std::string_view::npos)
        return CriticalError;
    Points points;
    for (std::size_t i = 0; i < numbers.size(); i += 2) points.push_back({numbers[i], -numbers[i + 1]});
    return AppendVertices(std::move(points), vertices);
}

// Straight lines only. The reading ends where the shape is closed; a curve, or another shape behind it, is told.
unsigned Svg2MeshNotWindow::AddPathVertices(std::string_view path, std::vector<Vector3>& vertices) {
    Points points;
    auto isLetter = [](char letter) { return std::isalpha(static_cast<unsigned char>(letter)); };
    for (std::size_t at = std::find_if(path.begin(), path.end(), isLetter) - path.begin(); at < path.size();) {
        char command = path[at], kind = static_cast<char>(std::tolower(static_cast<unsigned char>(command)));
        std::size_t end = std::find_if(path.begin() + at + 1, path.end(), isLetter) - path.begin();
        std::vector<float> numbers = ReadNumbers(path.substr(at + 1, end - at - 1));
        at = end;
        if (kind == 'z' && at == path.size()) break;
        if (kind != 'm' && kind != 'l' && kind != 'h') return FoundCurves | AppendVertices(std::move(points), vertices);
        std::size_t step = kind == 'h' ? 1 : 2;
        if (numbers.empty() || numbers.size() % step) return CriticalError;
        for (std::size_t i = 0; i < numbers.size(); i += step) {
            Vector2 last = points.empty() ? Vector2(0) : points.back();
            Vector2 from = command == kind ? last : Vector2(0, kind == 'h' ? last.y : 0);
            points.push_back(from + Vector2(numbers[i], kind == 'h' ? 0 : -numbers[i + 1]));
        }
    }
    return AppendVertices(std::move(points), vertices);
}

unsigned Svg2MeshNotWindow::AppendVertices(Points points, std::vector<Vector3>& vertices) {
    if (points.size() >= 3 && points.front() == points.back()) points.pop_back();
    unsigned result = OK;
    for (std::size_t i = 2; i < points.size(); i++)
        result |= AppendTriangle({points[0], 0}, {points[i - 1], 0}, {points[i], 0}, vertices);
    return result;
}

unsigned Svg2MeshNotWindow::AppendTriangle(Vector3 a, Vector3 b, Vector3 c, std::vector<Vector3>& vertices) const {
    Vector2 centroid = Game::GeometryHelper::Compute2DPolygonCentroid({a, b, c});
    if (!std::isfinite(centroid.x) || !std::isfinite(centroid.y)) return DegeneratedTriangle;
    if (Game::GeometryHelper::GetSide(a, b, c) < 0) std::swap(a, c);
    for (const auto& [layer, polygons] : polygonsByLayer)
        for (const PolygonInfo& other : polygons) {
            auto isCorner = [&](Vector3 point) {
                return std::find(other.vertices.begin(), other.vertices.end(), point) != other.vertices.end();
            };
            if (isCorner(a) && isCorner(b) && isCorner(c)) return DuplicateTriangle;
        }
    vertices.insert(vertices.end(), {a, b, c});
    return OK;
}

bool Svg2MeshNotWindow::CheckIssuesAndLog(unsigned result, const std::string& name) const {
    static const std::pair<ParsingResult, const char*> warnings[] = {
        {FoundCurves, "Found path with curves! Possible missed triangle!"},
        {WrongAccuracy, "SVG saved with wrong accuracy, that's can cause gaps! Use 3 decimal places!"},
        {DegeneratedTriangle, "Found degenerated polygons (potentially safe)..."},
        {DuplicateTriangle, "Found duplicate polygons! Can cause wrong colors!"},
    };
    for (auto [flag, text] : warnings)
        if (result & flag) {
            Log::Warning(name + ": " + text);
            result &= ~flag;
        }
    if (result == OK) return true;
    std::string excluded = name + " was excluded from library: ";
    if (result & CriticalError)
        Log::Error(excluded + "Wrong file format!");
    else
        Log::Warning(excluded + "Can't parse palette! Remove effects stuff like stroke, etc.");
    return false;
}

// Numbers the pieces along a walk: it begins with the piece nearest to the middle, and each next one lies close to the
// last and as near to the first as possible.
void Svg2MeshNotWindow::SortPolygonsDictionary(Vector2 center) {
    auto longestEdge = [](const PolygonInfo& polygon) {
        const auto& v = polygon.vertices;
        return std::max({glm::length(v[0] - v[1]), glm::length(v[1] - v[2]), glm::length(v[2] - v[0])});
    };
    auto isAdjacent = [](const PolygonInfo& a, const PolygonInfo& b) {
        for (Vector3 from : a.vertices)
            for (Vector3 to : b.vertices)
                if (glm::length(from - to) <= 0.5f) return true;
        return false;
    };
    for (auto& [layer, remaining] : polygonsByLayer) {
        std::vector<PolygonInfo> ordered;
        auto middle = [](const PolygonInfo& polygon) { return ComputeTriangleIncenter(polygon.vertices); };
        auto take = [&](std::size_t index) {
            ordered.push_back(std::move(remaining[index]));
            remaining.erase(remaining.begin() + static_cast<std::ptrdiff_t>(index));
        };
        std::size_t first = 0;
        for (std::size_t i = 1; i < remaining.size(); i++)
            if (glm::length(middle(remaining[i]) - center) < glm::length(middle(remaining[first]) - center)) first = i;
        take(first);
        Vector2 start = middle(ordered[0]);
        while (!remaining.empty()) {
            const PolygonInfo& current = ordered.back();
            Vector2 place = middle(current);
            constexpr std::size_t None = -1;
            std::size_t near = None, adjacent = None, any = 0;
            float nearDistance = 0, adjacentDistance = 0, anyDistance = std::numeric_limits<float>::max();
            for (std::size_t i = remaining.size(); i-- > 0;) {
                Vector2 other = middle(remaining[i]);
                float toStart = glm::length(other - start), toCurrent = glm::length(other - place);
                if (isAdjacent(remaining[i], current)) {
                    if (adjacent == None || toStart < adjacentDistance) {
                        adjacent = i;
                        adjacentDistance = toStart;
                    }
                } else if (toCurrent < longestEdge(remaining[i]) + longestEdge(current)) {
                    if (near == None || toStart < nearDistance) {
                        near = i;
                        nearDistance = toStart;
                    }
                }
                if (toStart + toCurrent <= anyDistance) {
                    any = i;
                    anyDistance = toStart + toCurrent;
                }
            }
            take(near != None ? near : adjacent != None ? adjacent : any);
        }
        remaining = std::move(ordered);
    }
}

void Svg2MeshNotWindow::SnapNearbyPoints(std::vector<Vector3>& vertices, std::vector<int>& layers, float precision) {
    for (std::size_t i = 0; i < vertices.size(); i++)
        for (std::size_t earlier = 0; earlier < i; earlier++)
            if (glm::distance(vertices[i], vertices[earlier]) <= precision) {
                vertices[i] = vertices[earlier];
                layers[i] = layers[earlier];
            }
}

static bool IsShatter(const Vector3* v) {
    Vector2 center = ComputeTriangleIncenter({v[0], v[1], v[2]});
    if (!std::isfinite(center.x) || !std::isfinite(center.y) ||
        Game::GeometryHelper::GetDistance(center, v[0], v[1]) <= 0.1f)
        return true;
    for (int i = 0; i < 3; i++) {
        Vector3 a = Normalized(v[(i + 1) % 3] - v[i]), b = Normalized(v[(i + 2) % 3] - v[i]);
        if (std::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f)) * 180 / Pi < 1) return true;
    }
    return false;
}

Ref<Mesh> Svg2MeshNotWindow::Convert(const TextAsset& drawing) {
    Svg2MeshNotWindow reader;
    if (!reader.CheckIssuesAndLog(reader.LoadXml(drawing), drawing.Name())) return {};
    auto collect = [&](std::vector<Vector3>& vertices) {
        for (const auto& [layer, polygons] : reader.polygonsByLayer)
            for (const PolygonInfo& polygon : polygons)
                vertices.insert(vertices.end(), polygon.vertices.begin(), polygon.vertices.end());
    };
    std::vector<Vector3> vertices;
    collect(vertices);
    if (vertices.empty()) return {};
    reader.SortPolygonsDictionary(Game::GeometryHelper::GetCenter(vertices));
    if (reader.polygonsByLayer.size() < 2)
        Log::Error(
            "Artwork " + drawing.Name() + " has " + std::to_string(reader.polygonsByLayer.size()) + " fragments");
    vertices.clear();
    collect(vertices);
    Game::GeometryHelper::OptimizeCenter(vertices);
    Game::GeometryHelper::Rescale(vertices, PictureSize);

    // Slivers go after the numbering, so they leave gaps in it.
    std::vector<Vector3> kept, normals;
    std::vector<Color> colors;
    std::vector<int> triangles;
    std::size_t index = 0;
    for (const auto& [layer, polygons] : reader.polygonsByLayer)
        for (std::size_t i = 0; i < polygons.size(); i++, index += 3) {
            if (IsShatter(&vertices[index])) continue;
            for (int corner = 0; corner < 3; corner++) {
                triangles.push_back(static_cast<int>(kept.size()));
                kept.push_back(vertices[index + corner]);
                normals.push_back(Vector3(i + 1, layer, 0));
                colors.push_back(polygons[i].color);
            }
        }
    auto mesh = Make<Mesh>();
    mesh->SetVertices(std::move(kept));
    mesh->SetNormals(std::move(normals));
    mesh->SetColors(std::move(colors));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
    return mesh;
}

}

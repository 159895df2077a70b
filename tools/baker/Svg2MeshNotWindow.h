#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/core/Math.h"
#include "engine/graphics/Mesh.h"

namespace Baker {

// Turns a drawing of flat triangles and polygons into the mesh of a picture. Its groups "Layer_0", "Layer_1" … become
// the layers, and the pieces of each are numbered along a walk from the middle. Colours come from style classes.
class Svg2MeshNotWindow {
public:
    enum ParsingResult : std::uint8_t {
        OK = 0,
        CriticalError = 1,
        FoundCurves = 2,
        WrongAccuracy = 4,
        WrongColors = 8,
        DegeneratedTriangle = 16,
        DuplicateTriangle = 32
    };

    // Three corners for each piece; 400 units wide. Empty, with the reason in the log, for a drawing that can't be
    // used.
    static Engine::Ref<Engine::Mesh> Convert(const Engine::TextAsset& drawing);
    // Corners that lie close together become one, in the same layer.
    static void SnapNearbyPoints(std::vector<Engine::Vector3>& vertices, std::vector<int>& layers, float precision);

private:
    struct PolygonInfo {
        std::vector<Engine::Vector3> vertices;
        Engine::Color color;
    };
    using Points = std::vector<Engine::Vector2>;

    unsigned LoadXml(const Engine::TextAsset& drawing);
    bool CheckIssuesAndLog(unsigned result, const std::string& name) const;
    unsigned AddPolygonVertices(std::string_view points, std::vector<Engine::Vector3>& vertices);
    unsigned AddPathVertices(std::string_view path, std::vector<Engine::Vector3>& vertices);
    std::vector<float> ReadNumbers(std::string_view text);
    unsigned AppendVertices(Points points, std::vector<Engine::Vector3>& vertices);
    unsigned AppendTriangle(
        Engine::Vector3 a, Engine::Vector3 b, Engine::Vector3 c, std::vector<Engine::Vector3>& vertices) const;
    bool LoadPalette(std::string_view style);
    void SortPolygonsDictionary(Engine::Vector2 center);

    std::map<int, std::vector<PolygonInfo>> polygonsByLayer;
    std::vector<Engine::Color> palette;
    int currentLayerIndex = -1, decimals = 0;
};

}

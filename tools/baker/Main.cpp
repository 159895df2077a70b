// Makes the game's pictures and collections from the drawings: baker [DRAWINGS RESOURCES]
#include <cstdio>

#include "engine/core/JsonNode.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "engine/graphics/Mesh.h"
#include "game/board/Puzzle.h"
#include "tools/baker/Svg2MeshNotWindow.h"

using namespace Engine;

static JsonNode Number(float value) { return std::round(value * 1000) / 1000; }

static void WriteMesh(const Mesh& mesh, const std::filesystem::path& file) {
    std::string corners, colors, normals;
    auto add = [](std::string& list, const std::string& value) { list += (list.empty() ? "" : ",") + value; };
    for (int i = 0; i < mesh.VertexCount(); i++) {
        add(corners, Number(mesh.Vertices()[i].x).Write());
        add(corners, Number(mesh.Vertices()[i].y).Write());
        if (i % 3) continue;
        add(colors, "\"" + Text::FromColor(ToColor32(mesh.Colors()[i])).substr(0, 7) + "\"");
        for (int axis = 0; axis < 3; axis++) add(normals, std::to_string(static_cast<int>(mesh.Normals()[i][axis])));
    }
    Files::CreateFolder(file.parent_path());
    Files::WriteSafely(file, "{\"corners\":[" + corners + "],\n\"colors\":[" + colors + "],\n\"normals\":[" + normals + "]}\n");
}

// Each layer's middle by area, on the board.
static std::map<int, Vector2> FindCenters(const Mesh& mesh) {
    std::map<int, std::pair<Vector2, float>> sums;
    const auto& v = mesh.Vertices();
    float scale = Game::Puzzle::RefSize / std::max(mesh.GetBounds().Size().x, mesh.GetBounds().Size().y);
    for (int i = 0; i < mesh.VertexCount(); i += 3) {
        Vector2 a = v[i + 1] - v[i], b = v[i + 2] - v[i];
        float area = std::abs(a.x * b.y - a.y * b.x);
        auto& [sum, weight] = sums[static_cast<int>(mesh.Normals()[i].y)];
        sum += Vector2(v[i] + v[i + 1] + v[i + 2]) * (scale / 3 * area);
        weight += area;
    }
    std::map<int, Vector2> centers;
    for (const auto& [layer, sum] : sums) centers[layer] = sum.first / sum.second;
    return centers;
}

static std::string Describe(const std::string& name, const std::string& path, const Mesh& mesh) {
    std::string centers;
    for (const auto& [layer, center] : FindCenters(mesh))
        centers += (centers.empty() ? "" : ", ") + ("\"" + std::to_string(layer) + "\": { \"centerPoint\": [" + Number(center.x).Write() + ", " + Number(center.y).Write() + "] }");
    return "    {\n      \"name\": \"" + name + "\",\n      \"values\": [\n        { \"$type\": \"MeshData\", \"mesh\": \"" + path + "\" },\n        { \"$type\": \"FragmentsData\", \"fragmentsInfos\": { " + centers +
           " } },\n        { \"$type\": \"StateData\", \"polygonsCount\": " + std::to_string(mesh.VertexCount() / 3) + " }\n      ]\n    }";
}

int main(int count, char** arguments) {
    std::filesystem::path drawings = count > 2 ? arguments[1] : "assets/Drawings", resources = count > 2 ? arguments[2] : "assets/Resources";
    std::map<std::string, std::string> collections;
    for (const char* folder : {"Pictures", "Collections"}) Files::DeleteFolder(resources / folder); // what has no drawing any more goes
    bool isGood = true;
    for (const auto& file : Files::List(drawings, "*.svg")) {
        std::string collection = file.parent_path().filename(), name = file.stem();
        TextAsset drawing(Files::Read(file));
        drawing.SetName(name);
        auto mesh = Baker::Svg2MeshNotWindow::Convert(drawing);
        if (!mesh) {
            isGood = false;
            continue;
        }
        std::string path = "Pictures/" + collection + "/" + name;
        WriteMesh(*mesh, resources / (path + ".mesh"));
        std::string& entries = collections[collection];
        entries += (entries.empty() ? "" : ",\n") + Describe(name, path, *mesh);
    }
    for (const auto& [name, entries] : collections) {
        Files::CreateFolder(resources / "Collections/Tags");
        Files::WriteSafely(resources / "Collections/Tags" / ("Tag_" + name + ".json"), "{ \"$type\": \"GalleryTag\" }\n");
        Files::WriteSafely(resources / "Collections" / (name + ".json"),
            "{\n  \"$type\": \"ArtworkCollection\",\n  \"tags\": { \"tags\": [ \"Collections/Tags/Tag_" + name + "\" ] },\n  \"artworks\": [\n" + entries + "\n  ]\n}\n");
    }
    return isGood ? 0 : 1;
}

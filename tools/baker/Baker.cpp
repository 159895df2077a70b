#include "tools/baker/Baker.h"

#include <numeric>

#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/MeshFile.h"
#include "game/board/Puzzle.h"
#include "tools/baker/Svg2MeshNotWindow.h"

using namespace Engine;

namespace Baker {

namespace {

JsonNode Number(float value) { return std::round(value * 1000) / 1000; }

// Where the middle of each layer lies on the board, by area.
std::map<int, Vector2> FindCenters(const Mesh& mesh) {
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

struct Picture {
    std::string name, collection;
    Ref<Mesh> mesh;
    std::array<Vector3, 9> look{};
    int index = 0; // in the gallery
    std::string Path() const { return "Pictures/" + collection + "/" + name; }
};

// All but its day.
std::string Describe(const Picture& picture) {
    std::string centers;
    for (const auto& [layer, center] : FindCenters(*picture.mesh))
        centers += (centers.empty() ? "" : ", ") +
            ("\"" + std::to_string(layer) + "\": { \"centerPoint\": [" + Number(center.x).Write() + ", " +
                Number(center.y).Write() + "] }");
    return "{ \"$type\": \"MeshData\", \"mesh\": \"" + picture.Path() +
        "\" },\n        { \"$type\": \"FragmentsData\", \"fragmentsInfos\": { " + centers +
        " } },\n        { \"$type\": \"StateData\", \"polygonsCount\": " +
        std::to_string(picture.mesh->VertexCount() / 3) + ", \"default_index\": " + std::to_string(picture.index) +
        " }";
}

// The gallery's entries: the collections, the calendar, and what is put together from all of them.
class Gallery {
public:
    explicit Gallery(std::filesystem::path folder) : folder(std::move(folder)) {
        Files::CreateFolder(this->folder / "Tags");
    }

    // A collection with a tag of its own; the game knows it by the tag's name after its first four letters.
    void Add(const std::string& name, const std::string& type, const std::string& artworks) {
        Write("Tags/Tag_" + name, "{ \"$type\": \"GalleryTag\" }");
        Write(name,
            "{\n  \"$type\": \"ArtworkCollection\",\n  \"tags\": { \"tags\": [ " + Tag(name) +
                " ] },\n  \"artworks\": [\n" + artworks + "\n  ]\n}");
        Write("Only" + name, "{ \"$type\": \"GalleryMatcher\", \"anyOf\": [ " + Tag(name) + " ] }");
        AddEntry(name, type, "Only" + name, name);
    }
    void AddEntry(const std::string& title, const std::string& type, const std::string& matcher,
        const std::string& collection = {}) {
        entries += std::string(entries.empty() ? "" : ",") + "\n    { \"localizedTagName\": \"" + title +
            "\", \"collectionType\": \"" + type + "\", \"galleryMatcher\": \"Collections/" + matcher + "\"" +
            (collection.empty() ? "" : ", \"artworkCollection\": \"Collections/" + collection + "\"") + " }";
    }
    void Write(const std::string& name, const std::string& text) const {
        Files::WriteSafely(folder / (name + ".json"),
            "// Made from assets/Drawings by tools/baker. The next build makes it anew.\n" + text + "\n");
    }
    void Finish() const {
        Write("Gallery",
            "{\n  \"$type\": \"GallerySettings\",\n  \"galleryTagDescriptions\": [" + entries +
                "\n  ],\n  \"dailyTag\": " + Tag("Daily") + "\n}");
    }
    static std::string Tag(const std::string& name) { return "\"Collections/Tags/Tag_" + name + "\""; }

private:
    std::filesystem::path folder;
    std::string entries;
};

std::string WriteArtwork(const Picture& picture) {
    return "    {\n      \"name\": \"" + picture.name + "\",\n      \"values\": [\n        " + Describe(picture) +
        "\n      ]\n    }";
}

// Pictures of the collection "Days" hang in the calendar only.
std::string TypeOf(const std::string& collection) {
    return collection == "Tutorial" ? collection : collection == "Days" ? "None" : "Category";
}

void WriteGallery(const std::vector<Picture>& pictures, const std::filesystem::path& folder) {
    Gallery gallery(folder);
    auto join = [](std::string& list, const std::string& item) { list += (list.empty() ? "" : ",\n") + item; };
    std::map<std::string, std::string> collections;
    for (const Picture& picture : pictures) join(collections[picture.collection], WriteArtwork(picture));
    gallery.Write("Tags/Tag_Daily", "{ \"$type\": \"GalleryTag\" }");
    std::string categories;
    for (const auto& [name, artworks] : collections)
        if (TypeOf(name) == "Category") categories += (categories.empty() ? "" : ", ") + Gallery::Tag(name);
    gallery.Write("All", "{ \"$type\": \"GalleryMatcher\", \"anyOf\": [ " + categories + " ] }");
    gallery.Write(
        "Begun", "{ \"$type\": \"GalleryMatcher\", \"noneOf\": [ " + Gallery::Tag("Daily") + " ], \"allOf\": [] }");
    gallery.AddEntry("All", "Popular", "All");
    for (const auto& [name, artworks] : collections) gallery.Add(name, TypeOf(name), artworks);
    gallery.AddEntry("", "AllCategories", "All");
    gallery.AddEntry("", "MyWorks", "Begun");
    gallery.Finish();
}

// What is seen of a picture from afar: the mean colours of its nine parts.
std::array<Vector3, 9> LookOf(const Mesh& mesh) {
    std::array<Vector3, 9> look{};
    Vector2 corner = mesh.GetBounds().min, part = glm::max(Vector2(mesh.GetBounds().Size()) / 3.0f, 1.0f);
    const auto& v = mesh.Vertices();
    for (int i = 0; i < mesh.VertexCount(); i += 3) {
        Vector2 a = v[i + 1] - v[i], b = v[i + 2] - v[i];
        Vector2 place = glm::min((Vector2(v[i] + v[i + 1] + v[i + 2]) / 3.0f - corner) / part, 2.9f);
        Color color = mesh.Colors()[i];
        look[static_cast<int>(place.x) * 3 + static_cast<int>(place.y)] +=
            Vector3(color.r, color.g, color.b) * (std::abs(a.x * b.y - a.y * b.x) / (2 * part.x * part.y));
    }
    return look;
}

bool LookAlike(const Picture& a, const Picture& b) {
    constexpr float sameLight = 0.3f;
    return std::inner_product(a.look.begin(), a.look.end(), b.look.begin(), 0.0f, std::plus(),
               [](Vector3 one, Vector3 other) { return glm::distance(one, other); }) < 9 * sameLight;
}

// Begins with what is quickly done. Of the next ones comes the first that is unlike those beside it and above it.
template <class IsAlike> void Arrange(std::span<Picture> pictures, IsAlike isAlike) {
    constexpr std::size_t neighbours = 2; // that came before it, in a grid of two columns
    std::stable_sort(pictures.begin(), pictures.end(),
        [](auto& a, auto& b) { return a.mesh->VertexCount() < b.mesh->VertexCount(); });
    for (std::size_t i = 0; i < pictures.size(); i++) {
        auto before = pictures.subspan(i - std::min(i, neighbours), std::min(i, neighbours)),
             rest = pictures.subspan(i);
        auto next = std::find_if(rest.begin(), rest.end(), [&](const Picture& picture) {
            return std::none_of(before.begin(), before.end(), [&](auto& other) { return isAlike(picture, other); });
        });
        if (next != rest.end()) std::rotate(rest.begin(), next, next + 1);
    }
}

// All pictures of the gallery hang together, and those of each collection by themselves.
void ArrangeGallery(std::vector<Picture>& pictures) {
    auto end = std::stable_partition(
        pictures.begin(), pictures.end(), [](auto& picture) { return TypeOf(picture.collection) == "Category"; });
    Arrange(std::span(pictures.begin(), end),
        [](auto& a, auto& b) { return a.collection == b.collection || LookAlike(a, b); });
    for (auto picture = pictures.begin(); picture != end; ++picture)
        picture->index = static_cast<int>(picture - pictures.begin());
    std::stable_sort(pictures.begin(), pictures.end(), [](auto& a, auto& b) { return a.collection < b.collection; });
    for (auto first = pictures.begin(), last = first; first != pictures.end(); first = last) {
        last =
            std::find_if(first, pictures.end(), [&](auto& picture) { return picture.collection != first->collection; });
        Arrange(std::span(first, last), LookAlike);
    }
}

}

bool Bake() {
    auto drawings = Application::AssetsFolder() / "Drawings", resources = Application::AssetsFolder() / "Resources";
    std::vector<Picture> pictures;
    std::map<std::string, std::filesystem::path> files; // by name, which is what the game knows a picture by
    bool isGood = true;
    for (const auto& file : Files::List(drawings, "*.svg")) {
        if (auto [twin, isNew] = files.try_emplace(file.stem(), file); !isNew) {
            Log::Error("'" + file.string() + "' has the name of '" + twin->second.string() +
                "'; give it another one. The pictures stay as they are.");
            return false;
        }
        TextAsset drawing(Files::Read(file));
        drawing.SetName(file.stem());
        Picture picture{file.stem(), file.parent_path().filename(), Svg2MeshNotWindow::Convert(drawing)};
        if (!picture.mesh) {
            isGood = false;
            if (!Resources::Has(picture.Path())) continue;
            picture.mesh = Resources::Load<Mesh>(picture.Path());
        }
        if (picture.mesh) pictures.push_back(picture);
    }
    if (pictures.empty()) {
        Log::Error("There are no drawings in '" + drawings.string() + "'; the pictures stay as they are.");
        return false;
    }
    for (Picture& picture : pictures) picture.look = LookOf(*picture.mesh);
    ArrangeGallery(pictures);
    for (const char* folder : {"Pictures", "Collections"})
        Files::DeleteFolder(resources / folder); // what has no drawing any more goes
    for (const Picture& picture : pictures) {
        auto file = resources / (picture.Path() + ".mesh");
        Files::CreateFolder(file.parent_path());
        Files::WriteSafely(file, MeshFile::Write(*picture.mesh));
    }
    WriteGallery(pictures, resources / "Collections");
    return isGood;
}

}

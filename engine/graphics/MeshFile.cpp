/*
 * Packs a mesh into bytes and unpacks it again, as flat triangles that share no corners. The
 * memory layout of FlatTriangle is the format itself, so changing its fields makes earlier content
 * unreadable.
 */
#include "engine/graphics/MeshFile.h"

#include <cmath>
#include <cstring>

#include "engine/core/Errors.h"

namespace Engine::MeshFile {

namespace {

struct FlatTriangle {
    Vector2 corners[3];
    Vector3 normal{0};
    Color32 color{255, 255, 255, 255};
};

}

std::string Write(const Mesh& mesh) {
    const auto& corners = mesh.Triangles();
    // Indices beyond the last whole triangle are dropped: seven make two triangles.
    auto count = static_cast<std::uint32_t>(corners.size() / 3);
    std::string content(reinterpret_cast<const char*>(&count), sizeof count);
    for (std::uint32_t i = 0; i < count; i++) {
        FlatTriangle triangle;
        // Only x and y are kept; Read puts every corner at z = 0.
        for (int corner = 0; corner < 3; corner++) triangle.corners[corner] = mesh.Vertices()[corners[i * 3 + corner]];
        // The first corner speaks for the whole triangle. Without normals or colours the zero
        // normal and white are written.
        if (!mesh.Normals().empty()) triangle.normal = mesh.Normals()[corners[i * 3]];
        if (!mesh.Colors().empty()) triangle.color = ToColor32(mesh.Colors()[corners[i * 3]]);
        content.append(reinterpret_cast<const char*>(&triangle), sizeof triangle);
    }
    return content;
}

Mesh* Read(const Bytes& content) {
    std::uint32_t count = 0;
    if (content.size() >= sizeof count) std::memcpy(&count, content.data(), sizeof count);
    // The size must fit exactly, which keeps the copying below inside the content. Empty content
    // fails too, as 0 isn't the 4 bytes of the number.
    if (content.size() != sizeof count + count * sizeof(FlatTriangle)) throw FormatError("this is no whole mesh.");
    std::vector<Vector3> vertices, normals;
    std::vector<Color> colors;
    std::vector<int> triangles;
    for (std::uint32_t i = 0; i < count; i++) {
        FlatTriangle triangle;
        std::memcpy(&triangle, content.data() + sizeof count + i * sizeof triangle, sizeof triangle);
        for (Vector2 corner : triangle.corners) {
            // NaN or infinity in either coordinate carries over into the sum, so one test does for
            // both.
            if (!std::isfinite(corner.x + corner.y)) throw FormatError("a corner is nowhere.");
            triangles.push_back(static_cast<int>(vertices.size()));
            vertices.push_back({corner, 0});
            normals.push_back(triangle.normal);
            colors.push_back(ToColor(triangle.color));
        }
    }
    auto mesh = std::make_unique<Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetColors(std::move(colors));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
    return mesh.release();
}

}

#pragma once

#include <cmath>

#include "engine/graphics/Mesh.h"

// A picture for tests: a disc of crooked triangles in colours that run through it, 400 units wide. Its layers are
// sectors.
inline Engine::Ref<Engine::Mesh> MakeSamplePicture(int pieces, int layers = 3) {
    using namespace Engine;
    int side = std::max(static_cast<int>(std::sqrt(pieces / 2.0f)), 1);
    auto corner = [&](int x, int y) {
        // A square pushed into a disc, with a little disorder that is the same every time.
        Vector2 place = Vector2(x, y) / float(side) * 2.0f - 1.0f;
        bool isInside = x > 0 && y > 0 && x < side && y < side;
        if (isInside)
            place += Vector2(std::sin(x * 12.9f + y * 78.2f), std::cos(x * 39.3f + y * 11.1f)) * (0.55f / side);
        return Vector3(
                   place.x * std::sqrt(1 - place.y * place.y / 2), place.y * std::sqrt(1 - place.x * place.x / 2), 0) *
            200.0f;
    };
    std::vector<Vector3> vertices, normals;
    std::vector<Color> colors;
    std::vector<int> triangles, counts(layers);
    auto add = [&](Vector3 a, Vector3 b, Vector3 c) {
        Vector3 middle = (a + b + c) / 3.0f;
        int layer = std::min(
            static_cast<int>((std::atan2(middle.y, middle.x) + Engine::Pi) / (2 * Engine::Pi) * layers), layers - 1);
        float light = 0.5f + 0.12f * std::sin(middle.x * 0.9f + middle.y * 1.7f), place = (middle.y + 200) / 400;
        Color color{Lerp(0.95f, 0.35f, place) * (light + 0.4f), Lerp(0.45f, 0.55f, place) * (light + 0.4f),
            Lerp(0.35f, 0.95f, place) * (light + 0.4f), 1};
        int number = ++counts[layer];
        for (Vector3 vertex : {a, b, c}) {
            triangles.push_back(static_cast<int>(vertices.size()));
            vertices.push_back(vertex);
            normals.push_back(Vector3(number, layer, 0));
            colors.push_back({Clamp01(color.r), Clamp01(color.g), Clamp01(color.b), 1});
        }
    };
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            add(corner(x, y), corner(x, y + 1), corner(x + 1, y + 1));
            add(corner(x, y), corner(x + 1, y + 1), corner(x + 1, y));
        }
    auto mesh = Make<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetNormals(normals);
    mesh->SetColors(colors);
    mesh->SetTriangles(triangles);
    mesh->RecalculateBounds();
    return mesh;
}

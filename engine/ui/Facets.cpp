/*
 * Splits a rectangle into a grid of cells with two flat triangles each, shifts the inner corners
 * by a fixed hash and shades each triangle by height, tilt and time. Update moves the time on and
 * marks the graphic as changed, and Fill builds the triangles from it.
 */
#include "engine/ui/Facets.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"

namespace Engine {

DESCRIBED(Facets)

void Facets::Update() {
    if (isStill) return;
    time += Time::UnscaledDelta();
    MarkChanged();
}

void Facets::Fill(GraphicMesh& mesh) {
    if (colors.empty()) return;
    Rect area = GetRectTransform().GetRect();
    // Rounded to whole cells, at least one: a width of 1000 with facets of 180 gives 5.56, so 6
    // columns.
    int columns = std::max(int(std::lround(area.width / facetSize.x)), 1),
        rows = std::max(int(std::lround(area.height / facetSize.y)), 1);
    // From -0.5 to 0.5; a fixed scatter, so that every frame has the same facets.
    auto scatter = [=, this](int column, int row, int salt) {
        // Salts 1 and 2 shift corners. On the left and right border they ignore column and seed,
        // so neighbouring fields meet without gaps even with different seeds.
        bool isSeam = isRepeated && (column == 0 || column == columns) && salt < 3;
        unsigned bits = unsigned(isSeam ? 0 : column) * 73856093 ^ unsigned(row) * 19349663 ^
            unsigned(salt + 7 * (isSeam ? 0 : seed)) * 83492791;
        bits = (bits ^ (bits >> 13)) * 1274126177u;
        return float((bits >> 8) & 0xffff) / 65535 - 0.5f;
    };
    auto corner = [&](int column, int row) {
        bool isEdgeX = !isRepeated && (column == 0 || column == columns), isEdgeY = row == 0 || row == rows;
        // A shift is at most 0.7 * 0.5 = 0.35 of a cell, so neighbouring corners can't pass each
        // other. Corners on an outer edge stay on it, except at the sides of a repeated field.
        return Vector2((float(column) + (isEdgeX ? 0 : 0.7f * scatter(column, row, 1))) / float(columns),
            (float(row) + (isEdgeY ? 0 : 0.7f * scatter(column, row, 2))) / float(rows));
    };
    auto colorAt = [this](float height) {
        // With four colours, height 0.5 gives place 1.5, halfway between the second and the third.
        float place = Clamp01(height) * float(colors.size() - 1);
        std::size_t index = std::min(static_cast<std::size_t>(place), colors.size() - 1),
                    next = std::min(index + 1, colors.size() - 1);
        return Lerp(colors[index], colors[next], place - float(index));
    };
    auto add = [&](Vector2 a, Vector2 b, Vector2 c, float tilt) {
        Vector2 middle = (a + b + c) / 3.0f;
        float light = 0.16f * tilt + 0.1f * std::sin(time * 0.9f + tilt * 5 + middle.x * 4 - middle.y * 6);
        Color shade = colorAt(middle.y);
        shade = light > 0 ? Lerp(shade, Color::White, light) : Lerp(shade, colors.front(), -1.6f * light);
        shade = {shade.r * color.r, shade.g * color.g, shade.b * color.b, color.a};
        // Corners aren't shared between triangles, because each triangle has a single shade.
        int first = static_cast<int>(mesh.corners.size());
        // The inside of a shape that is far larger than the facet.
        for (Vector2 part : {a, b, c})
            mesh.corners.push_back({Vector3(area.x + part.x * area.width, area.y + part.y * area.height, 0), shade,
                {0, 0}, {2, 0}, {1000, 1000}});
        for (int i = 0; i < 3; i++) mesh.triangles.push_back(first + i);
    };
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            Vector2 a = corner(column, row), b = corner(column + 1, row), c = corner(column, row + 1),
                    d = corner(column + 1, row + 1);
            float first = 2 * scatter(column, row, 3), second = 2 * scatter(column, row, 4);
            // Chooses which diagonal splits the cell, b to c or a to d, so the pattern looks less
            // regular.
            if (scatter(column, row, 5) > 0) {
                add(a, c, b, first);
                add(b, c, d, second);
            } else {
                add(a, c, d, first);
                add(a, d, b, second);
            }
        }
}

}

/*
 * Builds the corners and triangles of interface elements and keeps them until something changes.
 * GetMesh compares the version and size of the last filling with the present ones, and on a
 * difference has the subclass's Fill append new geometry through AddQuad and AddShape.
 */
#include "engine/ui/Graphic.h"

#include "engine/device/Application.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace Engine {

DESCRIBED(Graphic)

void GraphicMesh::AddQuad(Rect area, Rect texture, Color color, float kind) {
    int first = static_cast<int>(corners.size());
    auto add = [&](float x, float y, float u, float v) { corners.push_back({{x, y, 0}, color, {u, v}, {kind, 0}}); };
    add(area.x, area.y, texture.x, texture.y);
    add(area.x, area.YMax(), texture.x, texture.YMax());
    add(area.XMax(), area.YMax(), texture.XMax(), texture.YMax());
    add(area.XMax(), area.y, texture.XMax(), texture.y);
    for (int index : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + index);
}

void GraphicMesh::AddShape(Rect area, float radius, Color color, float softness, float outline) {
    int first = static_cast<int>(corners.size());
    Vector2 half = area.Size() * 0.5f, middle = area.Center();
    // At most half the shorter side: in an area of 40 by 20 a radius of 15 becomes 10, and the
    // ends are half circles.
    radius = std::min({radius, half.x, half.y});
    // Room for the soft edge and for smoothing.
    float margin = softness + 1.5f;
    for (Vector2 side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
        Vector2 place = side * (half + margin);
        corners.push_back({{middle + place, 0}, color, place, {2, radius}, half, {softness, outline, 0, 0}});
    }
    for (int index : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + index);
}

bool Graphic::HasHardEdges() const {
    if (!MainTexture()) return false;
    const Matrix& matrix = GetTransform().LocalToWorld();
    // Upright or at a quarter turn one of the two entries is about 0, so edges follow the pixel
    // rows. At 45 degrees both are equally large, and the answer is true.
    return std::min(std::abs(matrix[0][0]), std::abs(matrix[0][1])) > 1e-4f * std::abs(matrix[0][0] + matrix[0][1]);
}

// Narrows the screen, with the origin in its middle, by the bounding box of the element and of
// each mask above. Boxes that merely touch leave no width or height and count as out of sight.
bool Graphic::IsInSight() const {
    Vector2 high = Application::ScreenSize() * 0.5f, low = -high;
    auto narrow = [&](const RectTransform& rect) {
        auto corners = rect.WorldCorners();
        auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
        auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
        low = glm::max(low, {left, bottom});
        high = glm::min(high, {right, top});
    };
    narrow(GetRectTransform());
    for (const auto& mask : Owner().GetComponentsAbove<RectMask>()) narrow(RectOf(*mask));
    return low.x < high.x && low.y < high.y;
}

const GraphicMesh& Graphic::GetMesh() {
    Vector2 size = GetRectTransform().Size();
    // The versions start as 1 and 0, so the first call fills the mesh.
    if (filledVersion == version && filledSize == size) return mesh;
    mesh.Clear();
    Fill(mesh);
    for (GraphicCorner& corner : mesh.corners) corner.color.a *= stateAlpha;
    filledVersion = version;
    filledSize = size;
    return mesh;
}

}

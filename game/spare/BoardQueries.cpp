#include "game/spare/BoardQueries.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/graphics/Mesh.h"
#include "game/spare/CommonHelpers.h"
#include "game/spare/GeometryHelpers.h"

namespace Game::BoardQueries {

static constexpr float Width = 220, Height = 350, MinScale = 0.5f;

float FillRatio(const Puzzle& board) {
    int count = board.PiecesCount();
    return count == 0 ? 0 : static_cast<float>(board.FilledPolygonsCount()) / static_cast<float>(count);
}

std::vector<int> GetInsertedPolygonsIdx(const Puzzle& board) {
    std::vector<int> result;
    for (int i = 0; i < board.PiecesCount(); i++)
        if (IsPlaced((*board.Progress())[i])) result.push_back(i);
    return result;
}

float ScaleForPositionToBeInsidePolygon(const Engine::Mesh& picture, Vector2 position) {
    auto hull = GeometryHelper::ConvexHull({picture.Vertices().begin(), picture.Vertices().end()});
    // Where the ray from the middle to the place leaves the outline. The board moves against the view, so the outline
    // counts turned about.
    auto cross = [](Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; };
    float result = 1;
    for (std::size_t i = 0; i < hull.size(); i++) {
        Vector2 from = -hull[i], edge = -hull[(i + 1) % hull.size()] - from;
        float turn = cross(position, edge);
        if (turn == 0) continue;
        float along = cross(from, edge) / turn, onEdge = cross(from, position) / turn;
        if (along > 0 && along < 1 && onEdge >= 0 && onEdge <= 1) result = std::max(result, 1 / along);
    }
    return result;
}

Vector2 GetIncenter(const PreviewPuzzle& preview, int idx) {
    if (!preview.IsMeshValid()) return Vector2(0);
    const auto& corners = preview.Mesh()->Vertices();
    auto first = corners.begin() + std::clamp(idx, 0, static_cast<int>(corners.size()) / 3 - 1) * 3;
    return GeometryHelper::ComputeTriangleIncenter({first, first + 3});
}

std::map<int, Engine::Rect> CalculateLayerBounds(
    const std::vector<Vector3>& vertices, const std::vector<int>& layerOfTriangle) {
    std::map<int, Engine::Bounds> boxes;
    for (std::size_t i = 0; i < std::min(vertices.size(), layerOfTriangle.size() * 3); i++)
        boxes.try_emplace(layerOfTriangle[i / 3], Engine::Bounds{vertices[i], vertices[i]})
            .first->second.Include(vertices[i]);
    std::map<int, Engine::Rect> result;
    for (const auto& [layer, box] : boxes) result[layer] = {box.min.x, box.min.y, box.Size().x, box.Size().y};
    return result;
}

bool IsVerticesTouches(Vector3 a, Vector3 b) {
    constexpr float Epsilon = 0.1f; // squared
    return glm::dot(a - b, a - b) <= Epsilon;
}

bool IsTrianglesTouches(const std::vector<Vector3>& vertices, int firstVertexOfA, int firstVertexOfB) {
    for (int a = 0; a < 3; a++)
        for (int b = 0; b < 3; b++)
            if (IsVerticesTouches(vertices[firstVertexOfA + a], vertices[firstVertexOfB + b])) return true;
    return false;
}

void HideNumbers(WireframeView& outlines) {
    auto mesh = outlines.MeshFilter()->SharedMesh();
    if (!mesh) return;
    std::vector<Vector2> uvs = mesh->TexCoords(0);
    for (Vector2& place : uvs)
        if (place != Vector2(2)) place = Vector2(std::numeric_limits<float>::lowest()); // what belongs to no outline
    mesh->SetTexCoords(0, std::move(uvs));
}

void SetColor(WireframeView& outlines, Engine::Color color) {
    auto mesh = outlines.MeshFilter()->SharedMesh();
    if (mesh) mesh->SetColors(std::vector<Engine::Color>(mesh->VertexCount(), color));
}

std::pair<int, int> MaxEdgeVertices(float a, float b, float c) {
    if (a > b && a > c) return {0, 1};
    return b > c ? std::pair(1, 2) : std::pair(2, 0);
}

Vector2 SizeOf(const PolygonData& piece) {
    const auto& corners = piece.Vertices;
    return glm::max(glm::max(corners[0], corners[1]), corners[2]) -
        glm::min(glm::min(corners[0], corners[1]), corners[2]);
}

std::string ToText(const PolygonData& piece) {
    return Engine::Text::Format("[{0}]: {1} vertices, color: {2}",
        {Digits(piece.Idx), std::to_string(piece.Vertices.size()),
            Engine::Text::FromColor(Engine::ToColor32(piece.Color))});
}

void SetOpacity(const Polygon& piece, float opacity) { Utils::SetOpacity(piece.Mesh(), opacity); }

ResultPolygonSize::ResultPolygonSize(const Engine::Mesh& piece, float maxScale)
    : size(piece.GetBounds().Size()), center(piece.GetBounds().Center()) {
    scale = std::clamp(std::min(Width / size.x, Height / size.y), MinScale, maxScale);
}

void ResultPolygonSize::PlanShiningIfNeed(float delay) {
    if (appearingDelay == std::numeric_limits<float>::max()) appearingDelay = delay;
}

}

#pragma once

#include <limits>
#include <map>

#include "game/board/Polygon.h"
#include "game/board/PreviewPuzzle.h"
#include "game/board/Puzzle.h"

// What else can be asked of a board and its pieces, and done to them.
namespace Game::BoardQueries {

using Engine::Vector2;
using Engine::Vector3;

float FillRatio(const Puzzle& board); // 0 to 1
std::vector<int> GetInsertedPolygonsIdx(const Puzzle& board);
// 1 for a place inside the picture's outline; outside, how many times farther from the middle it lies than the outline.
float ScaleForPositionToBeInsidePolygon(const Engine::Mesh& picture, Vector2 position);
// The middle of a piece; of the nearest one for a wrong index.
Vector2 GetIncenter(const PreviewPuzzle& preview, int idx);

// The box around each of the given layers.
std::map<int, Engine::Rect> CalculateLayerBounds(
    const std::vector<Vector3>& vertices, const std::vector<int>& layerOfTriangle);
// Whether two corners are the same, up to a third of a unit, and whether two triangles have one in common.
bool IsVerticesTouches(Vector3 a, Vector3 b);
bool IsTrianglesTouches(const std::vector<Vector3>& vertices, int firstVertexOfA, int firstVertexOfB);

// Hides the numbers until the font's texture is rebuilt.
void HideNumbers(WireframeView& outlines);
void SetColor(WireframeView& outlines, Engine::Color color);

inline Vector2 GetMedianPoint(Vector2 a, Vector2 b) { return (a + b) / 2.0f; }
// Takes the lengths of the edges 0-1, 1-2 and 2-0, and answers the two corners of the longest one.
std::pair<int, int> MaxEdgeVertices(float a, float b, float c);
Vector2 SizeOf(const PolygonData& piece);
std::string ToText(const PolygonData& piece);
void SetOpacity(const Polygon& piece, float opacity);

// How large a piece is that is shown alone: it fits a frame, but is never smaller than half its size.
struct ResultPolygonSize {
    ResultPolygonSize(const Engine::Mesh& piece, float maxScale);
    Vector2 ScaledSize() const { return size * scale; }
    // How far the piece reaches to the left and to the right of its object's place.
    float LeftScaledWidth() const { return (size.x / 2 - center.x) * scale; }
    float RightScaledWidth() const { return (center.x + size.x / 2) * scale; }
    // Later calls change nothing.
    void PlanShiningIfNeed(float delay);

    Vector2 size, center;
    float scale, appearingDelay = std::numeric_limits<float>::max();
};

}

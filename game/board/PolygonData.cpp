#include "game/board/PolygonData.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Game {

using Engine::Vector2;

std::shared_ptr<PolygonData> PolygonData::Create(PieceNumber number, int index, int layer,
    std::vector<Engine::Vector3> vertices, Vector2 incenter, Engine::Color color, float fontScale) {
    auto data = std::make_shared<PolygonData>();
    data->Idx = number;
    data->PolygonId = index;
    data->LayerIndex = layer;
    data->Vertices = std::move(vertices);
    data->Incetner = incenter;
    data->Color = color;
    data->FontScale = fontScale;
    return data;
}

static float Distance(const PolygonData& data, int a, int b) {
    return glm::length(Vector2(data.Vertices[a]) - Vector2(data.Vertices[b]));
}

float PolygonData::Square() const {
    if (!square) {
        float a = Distance(*this, 0, 2), b = Distance(*this, 1, 2), c = Distance(*this, 0, 1), s = (a + b + c) / 2;
        square = std::sqrt(std::max(s * (s - a) * (s - b) * (s - c), 0.0f));
    }
    return *square;
}

// Takes the lengths of the edges 0-1, 1-2 and 2-0, and answers the two corners of the shortest edge and then the third.
static std::array<int, 3> MinEdgeVertices(float a, float b, float c) {
    if (a < b && a < c) return {0, 1, 2};
    return b < c ? std::array{1, 2, 0} : std::array{2, 0, 1};
}

PolygonData::Fit PolygonData::GetCustomCenter(float diameter) const {
    float d01 = Distance(*this, 0, 1), d12 = Distance(*this, 1, 2), d20 = Distance(*this, 2, 0),
          longest = std::max({d01, d12, d20});
    std::array<int, 3> order = MinEdgeVertices(d01, d12, d20);
    Vector2 first = Vertices[order[0]], second = Vertices[order[1]], s = Vertices[order[2]],
            m = (first + second) / 2.0f;
    Vector2 e = Engine::Approximately(glm::length(s - first), longest) ? first : second;
    Vector2 toMiddle = s - m, toEnd = s - e;
    float cosine = std::clamp(glm::dot(toMiddle, toEnd) / (glm::length(toMiddle) * glm::length(toEnd)), -1.0f, 1.0f);
    float length = longest / cosine;
    return {s + Engine::Normalized(m - s) * length / 2.0f, diameter / length};
}

}

#include "game/board/GameplayWaveGenerator.h"

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>
#include <tuple>

#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(WaveShape)
DESCRIBED(ResultPolygonsWaveSettings)
DESCRIBED(ResultSequenceSettings)
DESCRIBED(GameplayWaveGenerator)

static constexpr Vector2 LiftDirection{-0.707f, 0.707f}, StartLine{-0.707f, -0.707f};
static constexpr Engine::Color ShadowColor{0.13f, 0.1f, 0.3f, 1};
static constexpr int ResultLayer = 9;

void GameplayWaveGenerator::PlayResultAnimation() {
    Clear();
    if (Puzzle && Puzzle->MeshRenderer()) Puzzle->MeshRenderer()->SetEnabled(true);
}

// A diagonal wave starts at the corner on the lower right. Distances count in diagonals of the picture.
float GameplayWaveGenerator::StartDelay(Vector2 place, Vector2 boundsSize) const {
    const Engine::Bounds& bounds = picture->GetBounds();
    auto fromCorner = [&](Vector2 corner) {
        return std::abs(StartLine.x * (place.y - corner.y) - StartLine.y * (place.x - corner.x)) /
            glm::length(boundsSize);
    };
    float first = fromCorner({bounds.max.x, bounds.min.y});
    switch (resultPolygonsWaveSettings->currentPolygonWaveType) {
    case PolygonWaveType::Diagonal: return first;
    case PolygonWaveType::BothDiagonal: return std::min(first, fromCorner({bounds.min.x, bounds.max.y}));
    default: return glm::length(place - Vector2(bounds.Center())) / glm::length(boundsSize);
    }
}

void GameplayWaveGenerator::PlayWave(Vector2 meshBoundsSize, std::function<void()> callback) {
    Clear();
    picture = Puzzle ? Puzzle->Mesh() : Engine::Ref<Engine::Mesh>();
    if (picture && IsActiveAndEnabled())
        for (const auto& data : polygonsData)
            if (int piece = data->PolygonId; picture->Normals()[piece * 3].z > 0) // it is placed
                risers.push_back({piece,
                    StartDelay(Puzzle->GetIncenter(piece), meshBoundsSize) /
                        resultPolygonsWaveSettings->Shape().speed});
    if (risers.empty()) {
        if (callback) callback();
        return;
    }
    onCompleted = std::move(callback);
    auto [first, last] =
        std::minmax_element(risers.begin(), risers.end(), [](Riser a, Riser b) { return a.delay < b.delay; });
    time = first->delay; // not at an empty corner
    lastDelay = last->delay;
    SortRisers();
    risen->GetComponent<Engine::MeshRenderer>()->SetSharedMaterial(Puzzle->Material());
}

namespace {

// A piece as seen by those that lean to it: x runs across their way, y along it.
struct Outline {
    std::array<Vector2, 3> corners;
    float low, high; // its ends across

    explicit Outline(const Vector3* vertices) {
        for (int i = 0; i < 3; i++)
            corners[i] = {glm::dot(Vector2(vertices[i]), StartLine), glm::dot(Vector2(vertices[i]), LiftDirection)};
        std::tie(low, high) = std::minmax({corners[0].x, corners[1].x, corners[2].x});
    }
    // The middle of what a line along the way has of it.
    float MiddleAt(float x) const {
        float first = std::numeric_limits<float>::max(), last = -first;
        for (int i = 0; i < 3; i++) {
            Vector2 a = corners[i], b = corners[(i + 1) % 3];
            if (a.x == b.x || (a.x - x) * (b.x - x) > 0) continue;
            float y = a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x);
            first = std::min(first, y);
            last = std::max(last, y);
        }
        return (first + last) / 2;
    }
    bool LeansTo(const Outline& other) const {
        float from = std::max(low, other.low), to = std::min(high, other.high);
        return to - from > 0.01f && MiddleAt((from + to) / 2) < other.MiddleAt((from + to) / 2);
    }
};

}

// Each piece lies above all those to which it leans. Which one rises first doesn't tell: a large one may begin behind
// its neighbour and still reach in front of it.
void GameplayWaveGenerator::SortRisers() {
    std::vector<Outline> outlines;
    for (Riser riser : risers) outlines.emplace_back(&picture->Vertices()[riser.piece * 3]);
    std::vector<Riser> sorted;
    std::vector<bool> isSeen(risers.size());
    auto add = [&](auto& self, std::size_t above) -> void {
        if (isSeen[above]) return;
        isSeen[above] = true;
        for (std::size_t below = 0; below < risers.size(); below++)
            if (!isSeen[below] && outlines[above].LeansTo(outlines[below])) self(self, below);
        sorted.push_back(risers[above]);
    };
    for (std::size_t i = 0; i < risers.size(); i++) add(add, i);
    risers = std::move(sorted);
}

// A sharp tip that moved farther than it is wide would uncover its neighbours' tips on its other side, so it stays.
static float Freedom(const Vector3* piece, int corner) {
    Vector3 left = Engine::Normalized(piece[(corner + 1) % 3] - piece[corner]),
            right = Engine::Normalized(piece[(corner + 2) % 3] - piece[corner]);
    return std::min(glm::distance(left, right) / 0.7f, 1.0f); // from an angle of 40 degrees on it is free
}

float GameplayWaveGenerator::Lift(float age) const {
    const WaveShape& shape = resultPolygonsWaveSettings->Shape();
    if (age <= 0 || age >= shape.durationIn + shape.durationOut) return 0;
    return age < shape.durationIn ? shape.curveIn.Evaluate(age / shape.durationIn)
                                  : 1 - shape.curveOut.Evaluate((age - shape.durationIn) / shape.durationOut);
}

void GameplayWaveGenerator::Update() {
    if (!IsWaveStarted()) return;
    const WaveShape& shape = resultPolygonsWaveSettings->Shape();
    time += Engine::Time::Delta();
    if (!picture || picture != Puzzle->Mesh() || time >= lastDelay + shape.durationIn + shape.durationOut) {
        auto callback = std::exchange(onCompleted, nullptr);
        Clear();
        if (callback) callback();
        return;
    }
    Vector2 low(picture->GetBounds().min), high(picture->GetBounds().max);
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> middles, light;
    std::vector<Engine::Color> colors;
    for (bool isShadow : {true, false})
        for (auto [piece, delay] : risers) {
            float lift = Lift(time - delay), up = std::clamp(lift, 0.0f, 1.0f);
            if (lift == 0) continue;
            // The light runs along the crest only, and no two neighbours shine alike.
            float facet = glm::fract(static_cast<float>(piece) * 0.618034f),
                  shine = isShadow ? 0 : shape.shine * up * up * (0.55f + 0.45f * facet);
            Engine::Color shadow{ShadowColor.r, ShadowColor.g, ShadowColor.b, shape.shade * up};
            Vector2 way = isShadow ? Vector2(0) : LiftDirection * (shape.offset * lift);
            for (int corner = piece * 3; corner < piece * 3 + 3; corner++) {
                // The nearer to the picture's edges, the less: they stay where they are.
                Vector2 place(picture->Vertices()[corner]), room = glm::min(place - low, high - place) / shape.offset;
                vertices.emplace_back(place +
                        way * glm::clamp(room, 0.0f, 1.0f) *
                            Freedom(&picture->Vertices()[piece * 3], corner - piece * 3),
                    0);
                normals.push_back(picture->Normals()[corner]);
                middles.push_back(Puzzle->GetIncenter(piece));
                light.emplace_back(shine, 0);
                colors.push_back(isShadow ? shadow : picture->Colors()[corner]);
            }
        }
    std::vector<int> triangles(vertices.size());
    std::iota(triangles.begin(), triangles.end(), 0);
    Engine::Mesh& mesh = *Risen();
    mesh.SetVertices(std::move(vertices));
    mesh.SetNormals(std::move(normals));
    mesh.SetTexCoords(0, std::move(middles));
    mesh.SetTexCoords(1, std::move(light));
    mesh.SetColors(std::move(colors));
    mesh.SetTriangles(std::move(triangles));
    mesh.RecalculateBounds();
}

void GameplayWaveGenerator::Clear() {
    if (IsWaveStarted()) Risen()->Clear();
    risers.clear();
    onCompleted = nullptr;
}

Engine::Ref<ResultPolygon> GameplayWaveGenerator::CreateResultPolygon(const PolygonData& data) {
    auto piece = ObjectCreator::CreateObject<ResultPolygon>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::ResultPolygon), {});
    piece->Init(data);
    piece->Owner().SetLayer(ResultLayer);
    return piece;
}

}

#include "game/board/GameplayWaveGenerator.h"

#include <algorithm>
#include <numeric>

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

void GameplayWaveGenerator::OnAwake() { risen->SetSharedMesh(Engine::Make<Engine::Mesh>()); }

void GameplayWaveGenerator::Initialize(PolygonsData data) { polygonsData = std::move(data); }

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
    if (picture)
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
    // Whoever rises first lies above those to which he leans.
    std::stable_sort(risers.begin(), risers.end(), [](Riser a, Riser b) { return a.delay > b.delay; });
    time = risers.back().delay; // not at an empty corner
    risen->GetComponent<Engine::MeshRenderer>()->SetSharedMaterial(Puzzle->Material());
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
    if (!picture || picture != Puzzle->Mesh() || time >= risers.front().delay + shape.durationIn + shape.durationOut) {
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
                vertices.emplace_back(place + way * glm::clamp(room, 0.0f, 1.0f), 0);
                normals.push_back(picture->Normals()[corner]);
                middles.push_back(picture->TexCoords()[corner]);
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
    risers.clear();
    onCompleted = nullptr;
    if (risen) Risen()->Clear();
}

Engine::Ref<ResultPolygon> GameplayWaveGenerator::CreateResultPolygon(const PolygonData& data) {
    auto piece = ObjectCreator::CreateObject<ResultPolygon>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::ResultPolygon), {});
    piece->Init(data);
    piece->Owner().SetLayer(ResultLayer);
    return piece;
}

}

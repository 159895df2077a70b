#include "game/board/GameplayWaveGenerator.h"

#include <algorithm>
#include <limits>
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

// Brighter in its own hue, as far as that goes, with a little warm light on it.
static Engine::Color Lit(Engine::Color color, float light) {
    float gain = std::min(1 + 0.75f * light, 1 / std::max({color.r, color.g, color.b, 0.01f}));
    Engine::Color bright{color.r * gain, color.g * gain, color.b * gain, color.a};
    return Engine::Lerp(bright, {1, 0.96f, 0.88f, color.a}, 0.18f * light);
}

void GameplayWaveGenerator::Initialize(PolygonsData data) { polygonsData = std::move(data); }

void GameplayWaveGenerator::PlayResultAnimation() {
    Clear();
    if (!Puzzle || !Puzzle->Mesh()) return;
    if (Puzzle->MeshRenderer()) Puzzle->MeshRenderer()->SetEnabled(true);
    auto mesh = Puzzle->Mesh();
    restVertices = mesh->Vertices();
    restColors = mesh->Colors();
    restTriangles = mesh->Triangles();
}

// A diagonal wave starts at the corner on the lower right. Distances count in diagonals of the picture.
float GameplayWaveGenerator::StartDelay(Vector2 place, Vector2 boundsSize) const {
    const Engine::Bounds& bounds = Puzzle->Mesh()->GetBounds();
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
    if (isWaveStarted || restVertices.empty()) PlayResultAnimation();
    if (!resultPolygonsWaveSettings || restVertices.empty()) {
        if (callback) callback();
        return;
    }
    onCompleted = std::move(callback);
    delays.clear();
    for (const auto& data : polygonsData)
        delays.push_back(StartDelay(Puzzle->GetIncenter(data->PolygonId), meshBoundsSize) /
            resultPolygonsWaveSettings->Shape().speed);
    // It begins at the first piece that is seen, not at an empty corner. Pieces that aren't seen have no delay.
    auto isSeen = [progress = Puzzle->Progress()](
                      std::size_t piece) { return !progress || piece >= progress->size() || (*progress)[piece] > 0; };
    float first = std::numeric_limits<float>::max();
    for (std::size_t piece = 0; piece < delays.size(); piece++)
        if (isSeen(piece)) first = std::min(first, delays[piece]);
    for (std::size_t piece = 0; piece < delays.size(); piece++)
        delays[piece] = isSeen(piece) ? delays[piece] - first : 0;
    isWhole = Puzzle->IsFullyPainted();
    time = 0;
    isWaveStarted = true;
    auto mesh = Puzzle->Mesh();
    if (ground) {
        ground->GetComponent<Engine::MeshFilter>()->SetSharedMesh(Engine::Duplicate(*mesh));
        ground->SetSharedMaterial(Puzzle->Material());
    }
    // Whoever rises first lies above those to which he leans.
    std::vector<int> order(restTriangles.size() / 3), triangles;
    std::iota(order.begin(), order.end(), 0);
    auto delay = [&](int triangle) {
        auto piece = static_cast<std::size_t>(restTriangles[triangle * 3] / 3);
        return piece < delays.size() ? delays[piece] : 0;
    };
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return delay(a) > delay(b); });
    for (int triangle : order)
        for (int corner = 0; corner < 3; corner++) triangles.push_back(restTriangles[triangle * 3 + corner]);
    mesh->SetTriangles(std::move(triangles));
}

float GameplayWaveGenerator::Lift(float age) const {
    const WaveShape& shape = resultPolygonsWaveSettings->Shape();
    if (age <= 0 || age >= shape.durationIn + shape.durationOut) return 0;
    return age < shape.durationIn ? shape.curveIn.Evaluate(age / shape.durationIn)
                                  : 1 - shape.curveOut.Evaluate((age - shape.durationIn) / shape.durationOut);
}

void GameplayWaveGenerator::Update() {
    if (!isWaveStarted || !Puzzle || !Puzzle->Mesh()) return;
    const WaveShape& shape = resultPolygonsWaveSettings->Shape();
    time += Engine::Time::Delta();
    const Engine::Bounds& frame = Puzzle->Mesh()->GetBounds();
    std::vector<Vector3> vertices = restVertices;
    std::vector<Engine::Color> colors = restColors, below = restColors;
    bool isOver = true;
    for (std::size_t piece = 0; piece < delays.size() && piece * 3 + 2 < vertices.size(); piece++) {
        float age = time - delays[piece], lift = Lift(age);
        isOver = isOver && age >= shape.durationIn + shape.durationOut;
        if (lift == 0) continue;
        // The light runs along the crest only, and no two neighbours shine alike.
        float up = std::clamp(lift, 0.0f, 1.0f), facet = glm::fract(static_cast<float>(piece) * 0.618034f),
              shine = shape.shine * up * up * (0.55f + 0.45f * facet);
        for (std::size_t corner = piece * 3; corner < piece * 3 + 3; corner++) {
            // The picture keeps its straight edges.
            vertices[corner] =
                glm::clamp(vertices[corner] + Vector3(LiftDirection * (shape.offset * lift), 0), frame.min, frame.max);
            if (corner >= colors.size()) continue;
            colors[corner] = Lit(colors[corner], shine);
            below[corner] = isWhole
                ? Engine::Lerp(below[corner], ShadowColor, shape.shade * up)
                : Engine::Color{ShadowColor.r, ShadowColor.g, ShadowColor.b, shape.shade * up * 0.6f};
        }
    }
    if (!isOver) {
        Puzzle->Mesh()->SetVertices(std::move(vertices));
        Puzzle->Mesh()->SetColors(std::move(colors));
        if (ground) {
            auto mesh = ground->GetComponent<Engine::MeshFilter>()->SharedMesh();
            mesh->SetColors(std::move(below));
            mesh->SetNormals(Puzzle->Mesh()->Normals()); // more pieces may have been placed
        }
        return;
    }
    auto callback = std::exchange(onCompleted, nullptr);
    Clear();
    if (callback) callback();
}

void GameplayWaveGenerator::Clear() {
    if (isWaveStarted && Puzzle && Puzzle->Mesh() &&
        Puzzle->Mesh()->VertexCount() == static_cast<int>(restVertices.size())) {
        Puzzle->Mesh()->SetVertices(restVertices);
        Puzzle->Mesh()->SetColors(restColors);
        Puzzle->Mesh()->SetTriangles(restTriangles);
    }
    if (ground) ground->GetComponent<Engine::MeshFilter>()->SetSharedMesh({});
    isWaveStarted = false;
    onCompleted = nullptr;
    restVertices.clear();
    delays.clear();
}

Engine::Ref<ResultPolygon> GameplayWaveGenerator::CreateResultPolygon(const PolygonData& data) {
    auto piece = ObjectCreator::CreateObject<ResultPolygon>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::ResultPolygon), {});
    piece->Init(data);
    piece->Owner().SetLayer(ResultLayer);
    return piece;
}

}

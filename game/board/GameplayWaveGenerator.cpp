#include "game/board/GameplayWaveGenerator.h"

#include <algorithm>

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
static constexpr int ResultLayer = 9;

void GameplayWaveGenerator::Initialize(PolygonsData data) { polygonsData = std::move(data); }

void GameplayWaveGenerator::PlayResultAnimation() {
    Clear();
    if (!Puzzle || !Puzzle->Mesh()) return;
    if (Puzzle->MeshRenderer()) Puzzle->MeshRenderer()->SetEnabled(true);
    restVertices = Puzzle->Mesh()->Vertices();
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
    time = 0;
    isWaveStarted = true;
}

void GameplayWaveGenerator::Update() {
    if (!isWaveStarted || !Puzzle || !Puzzle->Mesh()) return;
    const WaveShape& shape = resultPolygonsWaveSettings->Shape();
    time += Engine::Time::Delta();
    std::vector<Vector3> vertices = restVertices;
    bool isOver = true;
    for (std::size_t piece = 0; piece < delays.size() && piece * 3 + 2 < vertices.size(); piece++) {
        float age = time - delays[piece];
        isOver = isOver && age >= shape.durationIn + shape.durationOut;
        if (age <= 0 || age >= shape.durationIn + shape.durationOut) continue;
        float lift = age < shape.durationIn ? shape.curveIn.Evaluate(age / shape.durationIn)
                                            : 1 - shape.curveOut.Evaluate((age - shape.durationIn) / shape.durationOut);
        for (int corner = 0; corner < 3; corner++)
            vertices[piece * 3 + corner] += Vector3(LiftDirection * (shape.offset * lift), 0);
    }
    if (!isOver) return Puzzle->Mesh()->SetVertices(std::move(vertices));
    auto callback = std::exchange(onCompleted, nullptr);
    Clear();
    if (callback) callback();
}

void GameplayWaveGenerator::Clear() {
    if (isWaveStarted && Puzzle && Puzzle->Mesh() &&
        Puzzle->Mesh()->VertexCount() == static_cast<int>(restVertices.size()))
        Puzzle->Mesh()->SetVertices(restVertices);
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

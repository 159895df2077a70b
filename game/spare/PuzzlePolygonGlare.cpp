#include "game/spare/PuzzlePolygonGlare.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/board/Polygon.h"

namespace Game {

DESCRIBED(PuzzlePolygonGlare)

void PuzzlePolygonGlare::OnEnable() {
    meshRenderer->ChangeValues().Set("_Offset", -1.0f);
    meshRenderer->ChangeValues().Set("_Shine", 0.0f);
}

void PuzzlePolygonGlare::Initialize(const PolygonData& data, std::function<void()> callback) {
    hittedIndex = data.PolygonId;
    hittedIndexes.push_back(hittedIndex);
    meshFilter->SetSharedMesh(Polygon::CreateMeshPolygonStatic(data));
    StartRoutine(Shine(std::move(callback)));
}

Engine::Routine PuzzlePolygonGlare::Shine(std::function<void()> callback) {
    for (float t = 0; t < glareDuration; t += Engine::Time::Delta()) {
        meshRenderer->ChangeValues().Set("_Shine", glareCurve.Evaluate(t));
        co_await Engine::NextFrame();
    }
    if (callback) callback();
    Engine::Destroy(&Owner());
}

void PuzzlePolygonGlare::OnReturnToPool() {
    if (auto found = std::find(hittedIndexes.begin(), hittedIndexes.end(), std::exchange(hittedIndex, -1));
        found != hittedIndexes.end())
        hittedIndexes.erase(found);
    meshFilter->SetSharedMesh({});
}

}

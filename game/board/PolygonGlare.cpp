#include "game/board/PolygonGlare.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/board/Polygon.h"
#include "game/common/CommonUtility.h"

namespace Game {

DESCRIBED(BaseGlare)
DESCRIBED(PolygonGlare)
DESCRIBED(PuzzlePolygonGlare)

static constexpr float Speed = 6; // both the swelling and the sweep

void BaseGlare::OnEnable() {
    Write("_Offset", -1);
    Write("_Shine", 0);
}

Engine::Routine BaseGlare::StartEffect(Callback callback) {
    StartRoutine(Shine());
    co_await Engine::Seconds(0.1f);
    co_await Glare(std::move(callback));
}

Engine::Routine BaseGlare::Shine() {
    Engine::Vector3 size = GetTransform().LocalScale();
    for (float t = 0; t < 1; t += Speed * Engine::Time::Delta()) {
        float value = std::sin(Engine::Pi * t);
        GetTransform().SetLocalScale(size * (1 + value / 6));
        Write("_Shine", value);
        co_await Engine::NextFrame();
    }
    GetTransform().SetLocalScale(size);
    Write("_Shine", 0);
}

Engine::Routine BaseGlare::Glare(Callback callback) {
    for (float t = 1; t > -1; t -= Speed * Engine::Time::Delta()) {
        Write("_Offset", t);
        co_await Engine::NextFrame();
    }
    Write("_Offset", -1);
    if (callback) callback();
}

void PolygonGlare::Initialize(Polygon& piece, Callback callback) {
    Begin(Utils::CreateMeshWithUV(piece.Mesh()), std::move(callback));
}
void PolygonGlare::Initialize(const PolygonData& data, Callback callback) {
    Begin(Polygon::CreateMeshPolygonStatic(data), std::move(callback));
}

void PolygonGlare::Begin(Engine::Ref<Engine::Mesh> mesh, Callback callback) {
    meshFilter->SetSharedMesh(mesh);
    StartRoutine(StartEffect([this, callback = std::move(callback)] {
        if (callback) callback();
        Modules::General::ObjectPoolHelper::ReturnToPool(&Owner());
    }));
}

void PolygonGlare::OnReturnToPool() { meshFilter->SetSharedMesh({}); }

void PuzzlePolygonGlare::Initialize(const PolygonData& data, Callback callback) {
    hittedIndex = data.PolygonId;
    hittedIndexes.push_back(hittedIndex);
    meshFilter->SetSharedMesh(Polygon::CreateMeshPolygonStatic(data));
    StartRoutine(StartEffect([this, callback = std::move(callback)] {
        if (callback) callback();
        Engine::Destroy(&Owner());
    }));
}

Engine::Routine PuzzlePolygonGlare::StartEffect(Callback callback) {
    for (float t = 0; t < glareDuration; t += Engine::Time::Delta()) {
        Write("_Shine", glareCurve.Evaluate(t));
        co_await Engine::NextFrame();
    }
    Write("_Shine", 0);
    if (callback) callback();
}

void PuzzlePolygonGlare::OnReturnToPool() {
    if (auto found = std::find(hittedIndexes.begin(), hittedIndexes.end(), std::exchange(hittedIndex, -1));
        found != hittedIndexes.end())
        hittedIndexes.erase(found);
    meshFilter->SetSharedMesh({});
}

}

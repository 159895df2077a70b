#include "game/board/PolygonGlare.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/board/Polygon.h"
#include "game/common/CommonUtility.h"

namespace Game {

DESCRIBED(PolygonGlare)

static constexpr float Speed = 6; // both the swelling and the sweep

void PolygonGlare::OnEnable() {
    Write("_Offset", -1);
    Write("_Shine", 0);
}

void PolygonGlare::Initialize(Polygon& piece, Callback callback) {
    Begin(Utils::CreateMeshWithUV(piece.Mesh()), std::move(callback));
}
void PolygonGlare::Initialize(const PolygonData& data) { Begin(Polygon::CreateMeshPolygonStatic(data), {}); }

void PolygonGlare::Begin(Engine::Ref<Engine::Mesh> mesh, Callback callback) {
    meshFilter->SetSharedMesh(mesh);
    StartRoutine(Shine());
    StartRoutine(Sweep(std::move(callback)));
}

Engine::Routine PolygonGlare::Shine() {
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

Engine::Routine PolygonGlare::Sweep(Callback callback) {
    co_await Engine::Seconds(0.1f);
    for (float t = 1; t > -1; t -= Speed * Engine::Time::Delta()) {
        Write("_Offset", t);
        co_await Engine::NextFrame();
    }
    if (callback) callback();
    Modules::General::ObjectPoolHelper::ReturnToPool(&Owner());
}

}

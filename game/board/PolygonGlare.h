#pragma once

#include <functional>

#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/PolygonData.h"

namespace Game {

class Polygon;

// A light that runs over a piece, in the tray or on its place, while the piece swells a little. It comes from a pool
// and goes back to it by itself.
class PolygonGlare : public Engine::Component, public Modules::General::IPoolCallback {
public:
    using Callback = std::function<void()>; // when it is over
    void Initialize(Polygon& piece, Callback callback = {});
    void Initialize(const PolygonData& data);
    void OnReturnToPool() override { meshFilter->SetSharedMesh({}); }

protected:
    void OnEnable() override;

private:
    void Begin(Engine::Ref<Engine::Mesh> mesh, Callback callback);
    Engine::Routine Shine();
    Engine::Routine Sweep(Callback callback);
    void Write(const char* property, float value) { meshRenderer->ChangeValues().Set(property, value); }

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    DESCRIBE(PolygonGlare, (Engine::Component, Modules::General::IPoolCallback), meshFilter, meshRenderer)
};

}

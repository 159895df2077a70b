#pragma once

#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/Polygon.h"

namespace Game {

// Marks the place of the tray's current piece on the board: it fades in, then a band of light sweeps over it again and
// again.
class PolygonGlowHint : public Engine::Component, public Modules::General::IPoolCallback {
public:
    void Initialize(Polygon& piece, Engine::Vector2 targetPosition);
    // Fades away and goes back to its pool.
    void Hide();
    void OnReturnToPool() override;

protected:
    void OnAwake() override;
    void OnEnable() override { Begin(); }

private:
    void Begin();
    Engine::Routine Play();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    float delayBeforeShow = 0.5f, showDuration = 0.2f, delayBeforeFirstGlare = 0.2f,
          delayBeforeGlares = 0.2f;         // seconds
    float glareSpeed = 0;                   // of the band of light, which crosses the piece from -1.5 to 1.5
    Engine::Ref<Engine::Material> material; // its own

    DESCRIBE(PolygonGlowHint, (Engine::Component, Modules::General::IPoolCallback), meshFilter, meshRenderer,
        delayBeforeShow, showDuration, delayBeforeFirstGlare, delayBeforeGlares, glareSpeed)
};

}

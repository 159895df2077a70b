#pragma once

#include "engine/graphics/Renderer.h"
#include "game/board/Polygon.h"

namespace Game {

// Pulses over a piece, twice every few seconds, in a material of its own.
class PolygonGlow : public Engine::Component {
public:
    static Engine::Ref<PolygonGlow> Create(Engine::Transform& parent, Polygon& piece, Engine::Vector2 targetPosition);

    void SetGlow(float value) { material->SetFloat("_Alpha", value); }
    // The brightness of a pulse at time t. It starts at `a`, grows by `b`, and is at its brightest after `d` seconds.
    void SetGlow(float t, float a, float b, float d);

protected:
    void OnAwake() override;
    void OnStart() override { StartRoutine(Glow()); }

private:
    Engine::Routine Glow();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::Material> material;
    DESCRIBE(PolygonGlow, Engine::Component, meshFilter, meshRenderer)
};

}

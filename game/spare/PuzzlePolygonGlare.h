#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/PolygonData.h"

namespace Game {

// A shine over a piece of the picture. It destroys its object when it is over.
class PuzzlePolygonGlare : public Engine::Component, public Modules::General::IPoolCallback {
public:
    // The pieces that shine now.
    static const std::vector<int>& HittedIndexes() { return hittedIndexes; }
    void Initialize(const PolygonData& data, std::function<void()> callback);
    void OnReturnToPool() override;

protected:
    void OnEnable() override;
    void OnDestroy() override { OnReturnToPool(); }

private:
    Engine::Routine Shine(std::function<void()> callback);

    static inline std::vector<int> hittedIndexes;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Curve glareCurve;
    float glareDuration = 0; // seconds
    int hittedIndex = -1;
    DESCRIBE(PuzzlePolygonGlare, (Engine::Component, Modules::General::IPoolCallback), meshFilter, meshRenderer,
        glareCurve, glareDuration)
};

}

#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/PolygonData.h"

namespace Game {

class Polygon;

// A light that runs over one triangle while it swells a little.
class BaseGlare : public Engine::Component {
protected:
    using Callback = std::function<void()>;
    void OnEnable() override;
    virtual Engine::Routine StartEffect(Callback callback);
    virtual Engine::Routine Shine();
    void Write(const char* property, float value) {
        if (meshRenderer) meshRenderer->ChangeValues().Set(property, value);
    }

    Engine::Ref<Engine::MeshRenderer> meshRenderer;

private:
    Engine::Routine Glare(Callback callback);
    DESCRIBE(BaseGlare, Engine::Component, meshRenderer)
};

// A glare over a piece in the tray or a placed one. It comes from a pool and goes back to it by itself.
class PolygonGlare : public BaseGlare, public Modules::General::IPoolCallback {
public:
    void Initialize(Polygon& piece, Callback callback);
    void Initialize(const PolygonData& data, Callback callback);
    void OnReturnToPool() override;

private:
    void Begin(Engine::Ref<Engine::Mesh> mesh, Callback callback);
    Engine::Ref<Engine::MeshFilter> meshFilter;
    DESCRIBE(PolygonGlare, (BaseGlare, Modules::General::IPoolCallback), meshFilter)
};

// A shine over a piece of the picture. It destroys its object when it is over.
class PuzzlePolygonGlare : public BaseGlare, public Modules::General::IPoolCallback {
public:
    // The pieces that shine now.
    static const std::vector<int>& HittedIndexes() { return hittedIndexes; }
    void Initialize(const PolygonData& data, Callback callback);
    void OnReturnToPool() override;

protected:
    void OnDestroy() override { OnReturnToPool(); }
    Engine::Routine StartEffect(Callback callback) override;

private:
    static inline std::vector<int> hittedIndexes;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Curve glareCurve;
    float glareDuration = 0; // seconds
    int hittedIndex = -1;
    DESCRIBE(PuzzlePolygonGlare, (BaseGlare, Modules::General::IPoolCallback), meshFilter, glareCurve, glareDuration)
};

}

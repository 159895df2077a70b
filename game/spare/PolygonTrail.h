#pragma once

#include "engine/assets/Asset.h"
#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"

namespace Game {

class TrailSettings : public Engine::Asset {
public:
    float mainOpacity = 0.5f, tailOpacity = 0;
    float minSpeed = 300, maxSpeed = 4000; // units a second, the faster the farther the tail is behind
    DESCRIBE(TrailSettings, Engine::Asset, mainOpacity, tailOpacity, minSpeed, maxSpeed)
};

// A shade of a piece whose hindmost corner lags behind while the piece moves.
class PolygonTrail : public Engine::Component, public Modules::General::IPoolCallback {
public:
    // The piece's mesh; its first triangle casts the shade.
    void Initialize(const Engine::Mesh& piece);
    void SetSettings(Engine::Ref<TrailSettings> value) { trailSettings = value; }
    // How far the hindmost corner lags behind its place.
    float TailOffset() const { return glm::length(tail); }

    void OnReturnToPool() override;

protected:
    void LateUpdate() override;
    void OnDestroy() override;

private:
    std::size_t FindTail(Engine::Vector3 movement) const;

    Engine::Ref<TrailSettings> trailSettings;
    Engine::Ref<Engine::SceneObject> trailObject;
    Engine::Ref<Engine::Mesh> mesh;
    std::vector<Engine::Vector3> corners;
    std::size_t tailCorner = 0;
    Engine::Vector3 tail{0}, lastPosition{0}; // in the world
    DESCRIBE(PolygonTrail, (Engine::Component, Modules::General::IPoolCallback), trailSettings)
};

}

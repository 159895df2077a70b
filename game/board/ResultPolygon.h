#pragma once

#include "engine/graphics/Renderer.h"
#include "game/board/PolygonData.h"

namespace Game {

// A single piece that flies by itself, large enough to be seen.
class ResultPolygon : public Engine::Component {
public:
    void Init(std::shared_ptr<PolygonData> data, float maxScale);
    const std::shared_ptr<Game::PolygonData>& GetPolygonData() const { return polygonData; }
    float Scale() const { return scale; }
    Engine::Vector2 ScaledSize() const { return size * scale; }
    // How far the piece reaches to the left and to the right of its object's place.
    float LeftScaledWidth() const { return (size.x / 2 - center.x) * scale; }
    float RightScaledWidth() const { return (center.x + size.x / 2) * scale; }
    // Later calls change nothing.
    void PlanShiningIfNeed(float delay);
    float AppearingDelay() const { return appearingDelay; }

private:
    Engine::Ref<Engine::MeshFilter> filter;
    float appearingDelay = std::numeric_limits<float>::max(), scale = 1;
    Engine::Vector2 center{0}, size{0};
    std::shared_ptr<Game::PolygonData> polygonData;
    DESCRIBE(ResultPolygon, Engine::Component, filter)
};

}

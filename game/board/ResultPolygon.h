#pragma once

#include "engine/graphics/Renderer.h"
#include "game/board/PolygonData.h"

namespace Game {

// A single piece that flies by itself.
class ResultPolygon : public Engine::Component {
public:
    void Init(const PolygonData& data);

private:
    Engine::Ref<Engine::MeshFilter> filter;
    DESCRIBE(ResultPolygon, Engine::Component, filter)
};

}

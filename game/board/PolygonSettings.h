#pragma once

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

// How a piece looks. A settings asset sets the values; what stands here is what a new one holds.
namespace Game {

// A tint along the edges of pieces that lie in the tray.
class PolygonFadeSettings : public Engine::Asset {
public:
    Engine::Color FadeColor() const { return fadeColor; }
    float FadeSize() const { return fadeSize; }
    float FadeWeight() const { return fadeWeight; }

private:
    Engine::Color fadeColor{0, 0, 0, 0};
    float fadeSize = 0, fadeWeight = 0;
    DESCRIBE(PolygonFadeSettings, Engine::Asset, fadeColor, fadeSize, fadeWeight)
};

// The soft shadow under a piece.
class PolygonShadowSettings : public Engine::Asset {
public:
    Engine::Vector3 shadowOffset{0};
    float shadowOpacity = 0, shadowScale = 0;
    std::string shadowTexture; // below Textures/

private:
    DESCRIBE(PolygonShadowSettings, Engine::Asset, shadowOffset, shadowOpacity, shadowScale, shadowTexture)
};

}

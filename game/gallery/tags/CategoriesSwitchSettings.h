#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace Game {

// How the gallery goes from one collection to the next.
class CategoriesSwitchSettings : public Engine::Asset {
public:
    float SwitchDuration() const { return switchDuration; } // seconds
    const Engine::Curve& SwitchCurve() const { return switchCurve; }

private:
    float switchDuration = 0.35f;
    Engine::Curve switchCurve = Engine::Curve::Smooth();
    DESCRIBE(CategoriesSwitchSettings, Engine::Asset, switchDuration, switchCurve)
};

}

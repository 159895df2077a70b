#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace Game {

// How far lists glide after the finger has let go.
class ScrollSettings : public Engine::Asset {
public:
    // Those of the resource "Settings/ScrollSettings"; the values below when it is missing.
    static Engine::Ref<ScrollSettings> Get();

    // The part of the way that is done, over the part of the time that has passed.
    const Engine::Curve& InertiaCurve() const { return inertiaCurve; }
    float InertiaDuration() const { return inertiaDuration; } // seconds
    float InertiaPower() const { return inertiaPower; }       // way for each unit of speed

private:
    // Starts at full speed and lands softly.
    Engine::Curve inertiaCurve{{{.time = 0, .value = 0, .outTangent = 3}, {.time = 1, .value = 1}}};
    float inertiaDuration = 0.8f, inertiaPower = 0.3f;
    DESCRIBE(ScrollSettings, Engine::Asset, inertiaCurve, inertiaDuration, inertiaPower)
};

}

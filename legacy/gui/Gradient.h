#pragma once

#include <vector>

#include "engine/core/Type.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

struct GradientColorKey {
    float time = 0;
    Color color = Color::White;
    DESCRIBE(GradientColorKey, (), time, color)
};
struct GradientAlphaKey {
    float time = 0, alpha = 1;
    DESCRIBE(GradientAlphaKey, (), time, alpha)
};

// Colours that run into one another; the alpha has keys of its own.
struct Gradient {
    std::vector<GradientColorKey> colorKeys{{0, Color::White}, {1, Color::White}};
    std::vector<GradientAlphaKey> alphaKeys{{0, 1}, {1, 1}};

    Color Evaluate(float time) const;
    // The times of all keys, each once, ascending; at least 0 and 1.
    std::vector<float> Times() const;
    DESCRIBE(Gradient, (), colorKeys, alphaKeys)
};

}

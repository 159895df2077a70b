#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Textures {

// How far a place lies from a shape's edge; below 0 inside. Icons fill the square from -1 to 1.
using Shape = std::function<float(Engine::Vector2)>;

struct Icon {
    std::string name;
    Shape shape;
};
std::vector<Icon> Icons();
// Points up; the tip lies at (-0.1, 0.78).
Shape Hand();

}

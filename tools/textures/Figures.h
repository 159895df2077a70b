#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Textures {

// A triangle of one colour.
struct Facet {
    Engine::Vector2 corners[3];
    Engine::Color color;
};
// Coloured pictures of facets in the square from -1 to 1.
struct Figure {
    std::string name;
    std::vector<Facet> facets;
};
std::vector<Figure> Figures();
// What is seen of the facets at a place; without alpha where there are none.
Engine::Color ColorAt(const std::vector<Facet>& facets, Engine::Vector2 place);

}

#pragma once

#include <cstdlib>
#include <string>
#include <string_view>

namespace Modules::General {

// A place on a grid. As text it is "3  -4"; a text that isn't two numbers is read as the origin.
struct Vector2i {
    int x = 0, y = 0;

    static int Distance(Vector2i a, Vector2i b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }
    Vector2i operator+(Vector2i other) const { return {x + other.x, y + other.y}; }
    bool operator==(const Vector2i&) const = default;

    std::string ToText() const { return std::to_string(x) + "  " + std::to_string(y); }
    static Vector2i Parse(std::string_view text);
};

}

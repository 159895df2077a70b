#pragma once

#include <cstdlib>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace Modules::General {

// A place on a grid. As text it is "3  -4"; a text that isn't two numbers is read as the origin.
struct Vector2i {
    int x = 0, y = 0;

    static const Vector2i zero, one, left, right, up, down;
    Engine::Vector3 ConvertToV3() const { return {x, y, 0}; }
    // How far it is from one place to the other along the grid's lines.
    static int Distance(Vector2i a, Vector2i b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }
    Vector2i operator+(Vector2i other) const { return {x + other.x, y + other.y}; }
    bool operator==(const Vector2i&) const = default;

    std::string ToText() const { return std::to_string(x) + "  " + std::to_string(y); }
    static Vector2i Parse(std::string_view text);
};
inline constexpr Vector2i Vector2i::zero{0, 0}, Vector2i::one{1, 1}, Vector2i::left{-1, 0}, Vector2i::right{1, 0},
    Vector2i::up{0, 1}, Vector2i::down{0, -1};

}

template <> struct std::hash<Modules::General::Vector2i> {
    std::size_t operator()(Modules::General::Vector2i value) const {
        return static_cast<std::size_t>(value.x ^ value.y);
    }
};

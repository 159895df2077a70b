#include "tools/textures/Figures.h"

#include <cmath>

namespace Textures {

using Engine::Color;
using Engine::Vector2;

// A cut stone: a ring of corners, a smaller one turned by half a step, and a flat table. Light comes from the upper
// left.
static std::vector<Facet> Stone(int sides, Vector2 size, float table, Color dark, Color middle, Color light) {
    auto corner = [&](int i, float radius, float offset) {
        float angle = Engine::Pi / 2 + (static_cast<float>(i) + offset) * 2 * Engine::Pi / static_cast<float>(sides);
        return Vector2(std::cos(angle), std::sin(angle)) * size * radius;
    };
    auto shade = [&](Vector2 a, Vector2 b, Vector2 c, float tilt) {
        Vector2 away = (a + b + c) / 3.0f / size;
        float brightness = Engine::Clamp01(0.5f + glm::dot(away, Engine::Normalized(Vector2(-0.55f, 0.83f))) * tilt);
        return brightness < 0.5f ? Engine::Lerp(dark, middle, brightness * 2)
                                 : Engine::Lerp(middle, light, brightness * 2 - 1);
    };
    std::vector<Facet> facets;
    auto add = [&](Vector2 a, Vector2 b, Vector2 c, float tilt) {
        facets.push_back({{a, b, c}, shade(a, b, c, tilt)});
    };
    for (int i = 0; i < sides; i++) {
        add(corner(i, 1, 0), corner(i + 1, 1, 0), corner(i, table, 0.5f), 0.62f);
        add(corner(i + 1, 1, 0), corner(i, table, 0.5f), corner(i + 1, table, 0.5f), 0.52f);
        add({0, 0}, corner(i, table, 0.5f), corner(i + 1, table, 0.5f), 0.3f);
    }
    return facets;
}

static Color Hex(unsigned value) {
    return Engine::ToColor({static_cast<std::uint8_t>(value >> 16), static_cast<std::uint8_t>(value >> 8),
        static_cast<std::uint8_t>(value), 255});
}

std::vector<Figure> Figures() {
    return {
        {"Spark", Stone(7, {0.94f, 0.94f}, 0.6f, Hex(0xf0522f), Hex(0xff9c2e), Hex(0xffe27a))},
        {"Bronze", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0x8a3f3a), Hex(0xd07a52), Hex(0xf7c79c))},
        {"Silver", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0x7a8089), Hex(0xb8bdc5), Hex(0xffffff))},
        {"Gold", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0xc9692a), Hex(0xf9b53a), Hex(0xfff0a3))},
        {"Ruby", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0xa31c5e), Hex(0xff4d79), Hex(0xffb3b8))},
        {"Emerald", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0x0f7358), Hex(0x2fbf87), Hex(0xb8f5d0))},
        {"Sapphire", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0x2b3f9c), Hex(0x4f7dfa), Hex(0xbad2ff))},
        {"Locked", Stone(6, {0.9f, 0.98f}, 0.55f, Hex(0xcbc9e2), Hex(0xcbc9e2), Hex(0xcbc9e2))},
    };
}

Color ColorAt(const std::vector<Facet>& facets, Vector2 place) {
    for (const Facet& facet : facets) {
        auto side = [&](int i) {
            Vector2 a = facet.corners[i], b = facet.corners[(i + 1) % 3];
            return (b.x - a.x) * (place.y - a.y) - (b.y - a.y) * (place.x - a.x);
        };
        float first = side(0), second = side(1), third = side(2);
        if ((first >= 0 && second >= 0 && third >= 0) || (first <= 0 && second <= 0 && third <= 0)) return facet.color;
    }
    return Color::Clear;
}

}

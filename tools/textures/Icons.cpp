#include "tools/textures/Icons.h"

#include <algorithm>
#include <cmath>

namespace Textures {

using Engine::Vector2;

namespace {

constexpr float Line = 0.1f; // half of what all lines are wide

Shape Circle(Vector2 center, float radius) {
    return [=](Vector2 p) { return glm::length(p - center) - radius; };
}
Shape Stroke(Vector2 from, Vector2 to, float width = Line) {
    return [=](Vector2 p) {
        Vector2 way = to - from;
        return glm::length(p - from - way * Engine::Clamp01(glm::dot(p - from, way) / glm::dot(way, way))) - width;
    };
}
Shape Box(Vector2 center, Vector2 half, float radius) {
    return [=](Vector2 p) {
        Vector2 away = glm::abs(p - center) - half + radius;
        return glm::length(glm::max(away, Vector2(0))) + std::min(std::max(away.x, away.y), 0.0f) - radius;
    };
}
// A part of a ring, around an angle in degrees.
Shape Arc(Vector2 center, float radius, float middle, float spread, float width = Line) {
    float turn = middle * Engine::Pi / 180, half = spread * Engine::Pi / 360;
    return [=](Vector2 p) {
        Vector2 local = p - center;
        float angle = std::remainder(std::atan2(local.y, local.x) - turn, 2 * Engine::Pi);
        float nearest = turn + std::clamp(angle, -half, half);
        return glm::length(local - Vector2(std::cos(nearest), std::sin(nearest)) * radius) - width;
    };
}
Shape Polygon(std::vector<Vector2> corners, float round = 0.05f) {
    return [=](Vector2 p) {
        float distance = 1e9f;
        bool isInside = false;
        for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
            Vector2 a = corners[i], b = corners[j];
            distance = std::min(distance, Stroke(a, b, 0)(p));
            if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
        }
        return (isInside ? -distance : distance) - round;
    };
}
Shape Outline(Shape shape, float width = Line) {
    return [=](Vector2 p) { return std::abs(shape(p)) - width; };
}
Shape Both(Shape a, Shape b) {
    return [=](Vector2 p) { return std::max(a(p), b(p)); };
}
Shape Without(Shape a, Shape b) {
    return [=](Vector2 p) { return std::max(a(p), -b(p)); };
}
Shape Any(std::vector<Shape> shapes) {
    return [=](Vector2 p) {
        float distance = 1e9f;
        for (const Shape& shape : shapes) distance = std::min(distance, shape(p));
        return distance;
    };
}
Shape Star(int rays, float outer, float inner, float round) {
    std::vector<Vector2> corners;
    for (int i = 0; i < rays * 2; i++) {
        float angle = Engine::Pi / 2 + i * Engine::Pi / rays;
        corners.push_back(Vector2(std::cos(angle), std::sin(angle)) * (i % 2 ? inner : outer));
    }
    return Polygon(corners, round);
}

}

std::vector<Icon> Icons() {
    Shape speaker = Polygon(
        {{-0.72f, 0.2f}, {-0.45f, 0.2f}, {-0.08f, 0.52f}, {-0.08f, -0.52f}, {-0.45f, -0.2f}, {-0.72f, -0.2f}}, 0.08f);
    Shape leaf = Both(Circle({-0.35f, 0.35f}, 0.95f), Circle({0.35f, -0.35f}, 0.95f));
    Shape trophy = Any({Both(Box({0, 0.32f}, {0.42f, 0.42f}, 0.05f), Circle({0, 0.42f}, 0.62f)),
        Stroke({0, -0.15f}, {0, -0.5f}), Stroke({-0.28f, -0.62f}, {0.28f, -0.62f}),
        Arc({-0.45f, 0.36f}, 0.22f, 180, 190, 0.07f), Arc({0.45f, 0.36f}, 0.22f, 0, 190, 0.07f)});
    Shape gear =
        Without(Any({Circle({0, 0}, 0.52f), Stroke({0, -0.66f}, {0, 0.66f}, 0.14f),
                    Stroke({-0.57f, -0.33f}, {0.57f, 0.33f}, 0.14f), Stroke({-0.57f, 0.33f}, {0.57f, -0.33f}, 0.14f)}),
            Circle({0, 0}, 0.24f));
    return {
        {"Close", Any({Stroke({-0.45f, -0.45f}, {0.45f, 0.45f}), Stroke({-0.45f, 0.45f}, {0.45f, -0.45f})})},
        {"Back", Any({Stroke({0.22f, 0.55f}, {-0.33f, 0}), Stroke({0.22f, -0.55f}, {-0.33f, 0})})},
        {"Next", Any({Stroke({-0.22f, 0.55f}, {0.33f, 0}), Stroke({-0.22f, -0.55f}, {0.33f, 0})})},
        {"Check", Any({Stroke({-0.5f, 0.02f}, {-0.14f, -0.36f}), Stroke({-0.14f, -0.36f}, {0.52f, 0.4f})})},
        {"Sound", Any({speaker, Arc({-0.1f, 0}, 0.42f, 0, 90), Arc({-0.1f, 0}, 0.76f, 0, 90)})},
        {"SoundOff", Any({speaker, Stroke({0.24f, 0.24f}, {0.7f, -0.24f}), Stroke({0.24f, -0.24f}, {0.7f, 0.24f})})},
        {"Music",
            Any({Circle({-0.4f, -0.48f}, 0.22f), Circle({0.42f, -0.34f}, 0.22f),
                Stroke({-0.24f, -0.45f}, {-0.24f, 0.52f}, 0.08f), Stroke({0.58f, -0.3f}, {0.58f, 0.68f}, 0.08f),
                Polygon({{-0.24f, 0.54f}, {0.58f, 0.7f}, {0.58f, 0.48f}, {-0.24f, 0.32f}}, 0.07f)})},
        {"MusicOff",
            Any({Circle({-0.4f, -0.48f}, 0.22f), Stroke({-0.24f, -0.45f}, {-0.24f, 0.6f}, 0.08f),
                Stroke({0.12f, 0.3f}, {0.62f, -0.2f}), Stroke({0.12f, -0.2f}, {0.62f, 0.3f})})},
        {"Vibration",
            Any({Outline(Box({0, 0}, {0.3f, 0.52f}, 0.1f), 0.08f), Stroke({-0.6f, 0.26f}, {-0.6f, -0.26f}, 0.07f),
                Stroke({0.6f, 0.26f}, {0.6f, -0.26f}, 0.07f), Stroke({-0.84f, 0.12f}, {-0.84f, -0.12f}, 0.07f),
                Stroke({0.84f, 0.12f}, {0.84f, -0.12f}, 0.07f)})},
        {"Leaf",
            Any({Without(leaf, Stroke({-0.5f, -0.5f}, {0.3f, 0.3f}, 0.05f)),
                Stroke({-0.74f, -0.74f}, {-0.5f, -0.5f}, 0.07f)})},
        {"Star", Star(5, 0.66f, 0.3f, 0.1f)},
        {"Terms",
            Without(Both(Box({0, 0.1f}, {0.55f, 0.62f}, 0.1f), Circle({0, 0.22f}, 0.86f)),
                Any({Stroke({-0.22f, 0.02f}, {-0.06f, -0.14f}, 0.07f),
                    Stroke({-0.06f, -0.14f}, {0.24f, 0.2f}, 0.07f)}))},
        {"Bolt",
            Polygon(
                {{0.14f, 0.74f}, {-0.42f, -0.08f}, {-0.06f, -0.08f}, {-0.14f, -0.74f}, {0.42f, 0.12f}, {0.06f, 0.12f}},
                0.06f)},
        {"Grid",
            Any({Box({-0.33f, 0.33f}, {0.25f, 0.25f}, 0.08f), Box({0.33f, 0.33f}, {0.25f, 0.25f}, 0.08f),
                Box({-0.33f, -0.33f}, {0.25f, 0.25f}, 0.08f), Box({0.33f, -0.33f}, {0.25f, 0.25f}, 0.08f)})},
        {"Share",
            Any({Stroke({0, -0.1f}, {0, 0.62f}), Stroke({0, 0.64f}, {-0.26f, 0.36f}),
                Stroke({0, 0.64f}, {0.26f, 0.36f}), Stroke({-0.5f, 0.05f}, {-0.5f, -0.58f}),
                Stroke({0.5f, 0.05f}, {0.5f, -0.58f}), Stroke({-0.5f, -0.58f}, {0.5f, -0.58f})})},
        {"Restart",
            Any({Arc({0, 0}, 0.5f, 200, 280), Polygon({{0.53f, 0.27f}, {0.38f, 0.66f}, {0.12f, 0.21f}}, 0.05f)})},
        {"Calendar",
            Any({Outline(Box({0, -0.06f}, {0.56f, 0.52f}, 0.14f), 0.08f), Box({0, 0.28f}, {0.56f, 0.14f}, 0.05f),
                Stroke({-0.27f, 0.62f}, {-0.27f, 0.4f}, 0.08f), Stroke({0.27f, 0.62f}, {0.27f, 0.4f}, 0.08f),
                Box({0.2f, -0.26f}, {0.13f, 0.13f}, 0.04f)})},
        {"News",
            Any({Outline(Box({0, 0}, {0.62f, 0.5f}, 0.14f), 0.08f), Box({-0.24f, 0.12f}, {0.15f, 0.14f}, 0.04f),
                Stroke({0.12f, 0.2f}, {0.36f, 0.2f}, 0.06f), Stroke({0.12f, 0.02f}, {0.36f, 0.02f}, 0.06f),
                Stroke({-0.36f, -0.23f}, {0.36f, -0.23f}, 0.06f)})},
        {"Gear", gear},
        {"Trophy", trophy},
        {"Play", Polygon({{-0.3f, 0.5f}, {0.5f, 0}, {-0.3f, -0.5f}}, 0.1f)},
        {"Heart",
            Any({Circle({-0.27f, 0.2f}, 0.32f), Circle({0.27f, 0.2f}, 0.32f),
                Polygon({{-0.44f, 0.03f}, {0.44f, 0.03f}, {0, -0.41f}}, 0.08f)})},
        {"Zoom", Any({Outline(Circle({-0.12f, 0.12f}, 0.42f)), Stroke({0.24f, -0.24f}, {0.58f, -0.58f}, 0.12f)})},
        {"ZoomOut",
            Any({Outline(Circle({-0.12f, 0.12f}, 0.42f)), Stroke({0.24f, -0.24f}, {0.58f, -0.58f}, 0.12f),
                Stroke({-0.28f, 0.12f}, {0.04f, 0.12f}, 0.07f)})},
        {"Cloud",
            Any({Circle({-0.32f, -0.08f}, 0.3f), Circle({0.08f, 0.14f}, 0.4f), Circle({0.42f, -0.1f}, 0.28f),
                Box({0.04f, -0.22f}, {0.6f, 0.17f}, 0.16f)})},
        {"Camera",
            Any({Outline(Box({0, 0}, {0.56f, 0.56f}, 0.2f), 0.08f), Outline(Circle({0, 0}, 0.24f), 0.08f),
                Circle({0.33f, 0.33f}, 0.08f)})},
        {"Piece", Polygon({{-0.52f, -0.4f}, {0.58f, -0.28f}, {0, 0.56f}}, 0.1f)},
        {"Sun",
            Any({Circle({0, 0}, 0.3f), Stroke({0, 0.56f}, {0, 0.68f}, 0.08f), Stroke({0, -0.56f}, {0, -0.68f}, 0.08f),
                Stroke({0.56f, 0}, {0.68f, 0}, 0.08f), Stroke({-0.56f, 0}, {-0.68f, 0}, 0.08f),
                Stroke({0.4f, 0.4f}, {0.48f, 0.48f}, 0.08f), Stroke({-0.4f, 0.4f}, {-0.48f, 0.48f}, 0.08f),
                Stroke({0.4f, -0.4f}, {0.48f, -0.48f}, 0.08f), Stroke({-0.4f, -0.4f}, {-0.48f, -0.48f}, 0.08f)})},
        {"Paw",
            Any({Box({0, -0.28f}, {0.36f, 0.26f}, 0.24f), Circle({-0.5f, 0.08f}, 0.14f), Circle({-0.19f, 0.38f}, 0.16f),
                Circle({0.19f, 0.38f}, 0.16f), Circle({0.5f, 0.08f}, 0.14f)})},
        {"Mountain",
            Polygon({{-0.66f, -0.42f}, {-0.16f, 0.42f}, {0.1f, 0.02f}, {0.26f, 0.2f}, {0.66f, -0.42f}}, 0.08f)},
        {"Plane",
            Any({Stroke({0, -0.56f}, {0, 0.56f}, 0.12f),
                Polygon({{0, 0.2f}, {0.62f, -0.12f}, {0.62f, -0.22f}, {0, -0.06f}, {-0.62f, -0.22f}, {-0.62f, -0.12f}}),
                Polygon({{0, -0.42f}, {0.26f, -0.58f}, {0.26f, -0.64f}, {-0.26f, -0.64f}, {-0.26f, -0.58f}})})},
        {"Picture",
            Any({Outline(Box({0, 0}, {0.6f, 0.52f}, 0.14f), 0.08f), Circle({-0.26f, 0.18f}, 0.11f),
                Polygon({{-0.4f, -0.3f}, {-0.06f, 0.06f}, {0.1f, -0.08f}, {0.24f, 0.06f}, {0.42f, -0.3f}}, 0.05f)})},
    };
}

Shape Hand() {
    return Any({Stroke({-0.1f, 0.64f}, {-0.1f, -0.3f}, 0.14f), Stroke({0.17f, 0.12f}, {0.17f, -0.3f}, 0.135f),
        Stroke({0.43f, 0.04f}, {0.43f, -0.3f}, 0.13f), Stroke({0.66f, -0.08f}, {0.64f, -0.32f}, 0.115f),
        Box({0.26f, -0.42f}, {0.5f, 0.34f}, 0.24f), Stroke({-0.48f, -0.02f}, {-0.1f, -0.46f}, 0.135f)});
}

}

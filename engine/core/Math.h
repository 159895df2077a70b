#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// The small values that everything visible is made of.
namespace Engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix = glm::mat4;

struct Color {
    float r = 0, g = 0, b = 0, a = 1;
    bool operator==(const Color&) const = default;
    static const Color White, Black, Clear;
};
inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

// A colour in bytes, as textures and vertices store it.
struct Color32 {
    std::uint8_t r = 0, g = 0, b = 0, a = 255;
    bool operator==(const Color32&) const = default;
};

Color ToColor(Color32 color);
Color32 ToColor32(Color color);

// Position is the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;
    float XMax() const { return x + width; }
    float YMax() const { return y + height; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    Vector2 Size() const { return {width, height}; }
    bool Contains(Vector2 point) const { return point.x >= x && point.x < XMax() && point.y >= y && point.y < YMax(); }
};

struct Bounds {
    Vector3 min{0}, max{0};
    bool operator==(const Bounds&) const = default;
    Vector3 Center() const { return (min + max) * 0.5f; }
    Vector3 Size() const { return max - min; }
    void Include(Vector3 point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
};

constexpr float Pi = 3.14159265358979f;

float Clamp01(float value);
// Values between two others; `t` is held between 0 and 1.
float Lerp(float from, float to, float t);
Vector2 Lerp(Vector2 from, Vector2 to, float t);
Vector3 Lerp(Vector3 from, Vector3 to, float t);
Color Lerp(Color from, Color to, float t);
// The same without the limits of `t`.
float LerpUnclamped(float from, float to, float t);
// Equal up to a millionth of the larger value.
bool Approximately(float a, float b);
// A vector of length 1, or zero for a vector that has no direction.
Vector2 Normalized(Vector2 vector);
Vector3 Normalized(Vector3 vector);
// Moves `current` towards `target` like a critically damped spring and keeps its speed in `velocity`.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float step);
// Angles in degrees around x, y and z; turned about z first, then x, then y.
Quaternion FromEuler(Vector3 degrees);
Vector3 ToEuler(Quaternion rotation);

}

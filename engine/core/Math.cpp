/*
 * Converts colours, blends and compares values, eases them over time and turns Euler angles into
 * quaternions and back. The functions keep no state: SmoothDamp's speed lives with the caller, who
 * passes it in again at the next step. Clamp01 bounds the share in Lerp and the channels in
 * ToColor32.
 */
#include "engine/core/Math.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <limits>

namespace Engine {

Color ToColor(Color32 color) { return {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f}; }

Color32 ToColor32(Color color) {
    auto part = [](float value) { return static_cast<std::uint8_t>(std::nearbyint(Clamp01(value) * 255)); };
    return {part(color.r), part(color.g), part(color.b), part(color.a)};
}

// NaN fails the comparison and becomes 0.
float Clamp01(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }

float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
Vector2 Lerp(Vector2 from, Vector2 to, float t) { return from + (to - from) * Clamp01(t); }
Vector3 Lerp(Vector3 from, Vector3 to, float t) { return from + (to - from) * Clamp01(t); }
Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

bool Approximately(float a, float b) {
    // The tiny second bound lets 0 equal 0, as the relative one is 0 there.
    return std::abs(b - a) <
        std::max(1e-6f * std::max(std::abs(a), std::abs(b)), std::numeric_limits<float>::denorm_min() * 8);
}

Vector2 Normalized(Vector2 vector) {
    float length = glm::length(vector);
    return length > 1e-5f ? vector / length : Vector2(0);
}
Vector3 Normalized(Vector3 vector) {
    float length = glm::length(vector);
    return length > 1e-5f ? vector / length : Vector3(0);
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float step) {
    if (step <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    float frequency = 2 / smoothTime;
    float x = frequency * step;
    // A cheap stand-in for e^-x that stays stable at any step.
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float limit = maximumSpeed * smoothTime;
    float change = std::clamp(current - target, -limit, limit);
    // The target itself or, when the speed limit cuts the change, a point that far from current.
    float reached = current - change;
    // From 0 to 10 with smoothTime 1, step 0.5, no speed yet and an ample maximumSpeed: change is
    // -10, temporary -10 and decay about 0.368, so velocity becomes 7.37 and the result 2.63.
    float temporary = (velocity + frequency * change) * step;
    velocity = (velocity - frequency * temporary) * decay;
    float result = reached + (change + temporary) * decay;
    // True once the result has passed the target from either side, so it stops there instead of
    // swinging back.
    if ((target - current > 0) == (result > target)) {
        result = target;
        velocity = 0;
    }
    return result;
}

Quaternion FromEuler(Vector3 degrees) {
    // Quaternions take half the angle: 90 degrees become Pi / 4.
    Vector3 half = degrees * (Pi / 360);
    auto turn = [](float angle, Vector3 axis) { return Quaternion(std::cos(angle), axis * std::sin(angle)); };
    return turn(half.y, {0, 1, 0}) * turn(half.x, {1, 0, 0}) * turn(half.z, {0, 0, 1});
}

Vector3 ToEuler(Quaternion q) {
    float sinX = 2 * (q.w * q.x - q.y * q.z);
    float x, y, z;
    // With x near 90 degrees either way, y and z turn about the same axis, so y takes the whole
    // turn.
    if (std::abs(sinX) > 0.999999f) {
        x = std::copysign(Pi / 2, sinX);
        y = 2 * std::atan2(q.y, q.w);
        z = 0;
    } else {
        x = std::asin(sinX);
        y = std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y));
        z = std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z));
    }
    auto positive = [](float radians) {
        float degrees = radians * 180 / Pi;
        return degrees < 0 ? degrees + 360 : degrees;
    };
    return {positive(x), positive(y), positive(z)};
}

}

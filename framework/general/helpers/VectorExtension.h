/*
 * Small helpers that take vectors and rectangles by value and return changed copies, so the
 * caller's own stay as they were. Mixed calls first bring the second operand to the dimensions of
 * the first, by dropping z or by adding a z of 0. The flips are built on the setters, and the
 * Translate overloads lead to plain addition.
 */
#pragma once

#include "engine/core/Math.h"

// Vectors of two and three dimensions together, and copies of them with a part changed.
namespace Modules::General::VectorExtension {

using Engine::Vector2;
using Engine::Vector3;

inline Vector2 ToVector2(Vector3 vector) { return Vector2(vector); }
inline Vector3 ToVector3(Vector2 vector) { return {vector, 0}; }

// The first vector says how many dimensions the result has.
inline Vector3 Add(Vector3 a, Vector2 b) { return a + ToVector3(b); }
// The z of the second vector is lost here.
inline Vector2 Add(Vector2 a, Vector3 b) { return a + ToVector2(b); }
inline Vector3 Sub(Vector3 a, Vector2 b) { return a - ToVector3(b); }
inline Vector2 Sub(Vector2 a, Vector3 b) { return a - ToVector2(b); }

inline Vector3 Translate(Vector3 vector, float dx, float dy, float dz) { return vector + Vector3(dx, dy, dz); }
inline Vector3 Translate(Vector3 vector, Vector3 offset) { return vector + offset; }
inline Vector3 Translate(Vector3 vector, Vector2 offset) { return Add(vector, offset); }
inline Vector2 Translate(Vector2 vector, float dx, float dy) { return vector + Vector2(dx, dy); }
inline Vector2 Translate(Vector2 vector, Vector2 offset) { return vector + offset; }
// The depth starts at 0, so the result's z is dz.
inline Vector3 Translate(Vector2 vector, float dx, float dy, float dz) {
    return Translate(ToVector3(vector), dx, dy, dz);
}

template <class Vector> Vector SetX(Vector vector, float x) {
    vector.x = x;
    return vector;
}
template <class Vector> Vector SetY(Vector vector, float y) {
    vector.y = y;
    return vector;
}
inline Vector3 SetZ(Vector3 vector, float z) {
    vector.z = z;
    return vector;
}
template <class Vector> Vector FlipX(Vector vector) { return SetX(vector, -vector.x); }
template <class Vector> Vector FlipY(Vector vector) { return SetY(vector, -vector.y); }
inline Vector3 FlipZ(Vector3 vector) { return SetZ(vector, -vector.z); }

// Whether every part differs by less than epsilon.
template <class Vector> bool CompareTo(Vector a, Vector b, float epsilon) {
    // The comparison is strict: a difference of exactly epsilon fails, and with an epsilon of 0
    // even equal vectors do.
    return glm::all(glm::lessThan(glm::abs(a - b), Vector(epsilon)));
}
// Each part is limited on its own; a must not be greater than b.
template <class Vector> Vector Clamp(Vector vector, float a, float b) { return glm::clamp(vector, a, b); }

}

namespace Modules::General::RectExtension {

// Larger or smaller around a point, the middle if none is given.
inline Engine::Rect ScaleSizeBy(Engine::Rect rect, float scale, Engine::Vector2 pivot) {
    // The pivot keeps its place: with x 0, width 10, pivot x 5 and scale 2, the new x is -5 and
    // the width 20.
    return {pivot.x + (rect.x - pivot.x) * scale, pivot.y + (rect.y - pivot.y) * scale, rect.width * scale,
        rect.height * scale};
}
inline Engine::Rect ScaleSizeBy(Engine::Rect rect, float scale) { return ScaleSizeBy(rect, scale, rect.Center()); }

}

/*
 * Puts shorter calls in front of the factories of Actions.h, taking single numbers instead of
 * vectors and colours. Parts that the caller doesn't name are filled with 0. In a By call that is
 * enough, since a change of 0 leaves the part alone; a To call needs a mask as well, or the filler
 * would be taken for an end value. ChangeOfVector gets its two factories as template arguments, so
 * that position and rotation share one set of calls.
 */
#pragma once

#include <type_traits>

#include "legacy/tweens/Actions.h"

// Short ways to tweens that change single parts.
namespace HalvexTween {

// Parts go from 0 to 1, or up to 255 when they are given as whole numbers.
namespace ChangeColor {

// The type decides, not the size: Part(1) is 1/255, almost nothing, while Part(1.0f) is the full
// 1. Nothing is clamped, so -51 gives -0.2, which takes away in a By call.
template <class T> float Part(T value) { return std::is_integral_v<T> ? float(value) / 255 : float(value); }

// The four parts share one type, so a call that mixes 1 and 0.5f doesn't compile.
template <class T> IntervalTween By(T r, T g, T b, T a, float duration) {
    return ColorBy({Part(r), Part(g), Part(b), Part(a)}, duration);
}
template <class T> IntervalTween ByRGB(T r, T g, T b, float duration) { return By(r, g, b, T(0), duration); }
template <class T> IntervalTween ByR(T r, float duration) { return By(r, T(0), T(0), T(0), duration); }
template <class T> IntervalTween ByG(T g, float duration) { return By(T(0), g, T(0), T(0), duration); }
template <class T> IntervalTween ByB(T b, float duration) { return By(T(0), T(0), b, T(0), duration); }
template <class T> IntervalTween ByA(T a, float duration) { return By(T(0), T(0), T(0), a, duration); }
template <class T> IntervalTween To(T r, T g, T b, T a, float duration, int channels = RGBA) {
    return ColorTo({Part(r), Part(g), Part(b), Part(a)}, duration, channels);
}
// Without the RGB mask the 0 for alpha would fade the target out.
template <class T> IntervalTween ToRGB(T r, T g, T b, float duration) { return To(r, g, b, T(0), duration, RGB); }
template <class T> IntervalTween ToR(T r, float duration) { return To(r, T(0), T(0), T(0), duration, R); }
template <class T> IntervalTween ToG(T g, float duration) { return To(T(0), g, T(0), T(0), duration, G); }
template <class T> IntervalTween ToB(T b, float duration) { return To(T(0), T(0), b, T(0), duration, B); }
template <class T> IntervalTween ToA(T a, float duration) { return To(T(0), T(0), T(0), a, duration, A); }

}

// Without a space the change is one in the world.
template <IntervalTween (*Adding)(Vector3, float, Space, int), IntervalTween (*Ending)(Vector3, float, Space, int)>
struct ChangeOfVector {
    static IntervalTween By(Vector3 change, float duration, Space space = Space::World) {
        // Adding is called through a pointer, which carries no default arguments, so space and
        // axes must be passed. All is just the upper limit: PositionBy and RotationBy drop the
        // axes whose change is 0.
        return Adding(change, duration, space, All);
    }
    static IntervalTween By(float x, float y, float z, float duration, Space space = Space::World) {
        return By({x, y, z}, duration, space);
    }
    static IntervalTween ByX(float x, float duration, Space space = Space::World) {
        return By(x, 0, 0, duration, space);
    }
    static IntervalTween ByY(float y, float duration, Space space = Space::World) {
        return By(0, y, 0, duration, space);
    }
    static IntervalTween ByZ(float z, float duration, Space space = Space::World) {
        return By(0, 0, z, duration, space);
    }
    // ByXY(0, 5, 1) moves y and leaves x to others, but ToXY(0, 5, 1) drives x to 0.
    static IntervalTween ByXY(float x, float y, float duration, Space space = Space::World) {
        return By(x, y, 0, duration, space);
    }
    static IntervalTween To(Vector3 end, float duration, Space space = Space::World, int axes = All) {
        return Ending(end, duration, space, axes);
    }
    static IntervalTween To(float x, float y, float z, float duration, Space space = Space::World, int axes = All) {
        return To({x, y, z}, duration, space, axes);
    }
    static IntervalTween ToX(float x, float duration, Space space = Space::World) {
        return To(x, 0, 0, duration, space, X);
    }
    static IntervalTween ToY(float y, float duration, Space space = Space::World) {
        return To(0, y, 0, duration, space, Y);
    }
    static IntervalTween ToZ(float z, float duration, Space space = Space::World) {
        return To(0, 0, z, duration, space, Z);
    }
    static IntervalTween ToXY(float x, float y, float duration, Space space = Space::World) {
        return To(x, y, 0, duration, space, XY);
    }
};

using ChangePosition = ChangeOfVector<PositionBy, PositionTo>;

// In degrees.
inline IntervalTween ShortRotationTo(Vector3 end, float duration, Space space, int axes) {
    return RotationTo(end, duration, RotationDirection::ShortestArc, space, axes);
}
using ChangeRotation = ChangeOfVector<RotationBy, ShortRotationTo>;

// Scales are added, not multiplied.
namespace ChangeScale {

// The scale factories take no space, so they don't fit ChangeOfVector and the calls are written
// out here.
inline IntervalTween By(Vector3 change, float duration) { return ScaleBy(change, duration); }
inline IntervalTween By(float x, float y, float z, float duration) { return ScaleBy({x, y, z}, duration); }
// On a width of 2, ByX(0.5f, 1) ends at 2.5, not at 1.
inline IntervalTween ByX(float x, float duration) { return ScaleBy({x, 0, 0}, duration); }
inline IntervalTween ByY(float y, float duration) { return ScaleBy({0, y, 0}, duration); }
inline IntervalTween ByZ(float z, float duration) { return ScaleBy({0, 0, z}, duration); }
inline IntervalTween ByXY(float x, float y, float duration) { return ScaleBy({x, y, 0}, duration); }
inline IntervalTween To(Vector3 end, float duration, int axes = All) { return ScaleTo(end, duration, axes); }
inline IntervalTween To(float x, float y, float z, float duration, int axes = All) {
    return ScaleTo({x, y, z}, duration, axes);
}
// The mask keeps the 0 for y and z from flattening the target.
inline IntervalTween ToX(float x, float duration) { return ScaleTo({x, 0, 0}, duration, X); }
inline IntervalTween ToY(float y, float duration) { return ScaleTo({0, y, 0}, duration, Y); }
inline IntervalTween ToZ(float z, float duration) { return ScaleTo({0, 0, z}, duration, Z); }
inline IntervalTween ToXY(float x, float y, float duration) { return ScaleTo({x, y, 0}, duration, XY); }

}

}

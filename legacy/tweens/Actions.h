#pragma once

#include <functional>

#include "legacy/tweens/ActionTween.h"

// The tweens that change something. Those named "By" add to what they find when they start, those named "To" end at a
// given value; only the parts of the mask change, and the others may be moved by somebody else meanwhile. A part to
// which "By" adds nothing counts as one of the others.
namespace HalvexTween {

enum class Space { World, Self };
enum Axes { X = 1, Y = 2, XY = 3, Z = 4, All = 7 };
enum ColorChannels { R = 1, G = 2, B = 4, RGB = 7, A = 8, RGBA = 15 };
enum class RotationDirection { Clockwise, Counterclockwise, ShortestArc };

IntervalTween ColorBy(Color change, float duration, int channels = RGBA);
IntervalTween ColorTo(Color end, float duration, int channels = RGBA);
// This end colour has red in its lowest byte, then green, blue and alpha.
IntervalTween ColorTo(std::uint32_t end, float duration, int channels = RGBA);
inline IntervalTween OpacityTo(float opacity, float duration) { return ColorTo({0, 0, 0, opacity}, duration, A); }

IntervalTween PositionBy(Vector3 change, float duration, Space space = Space::World, int axes = All);
IntervalTween PositionTo(Vector3 end, float duration, Space space = Space::World, int axes = All);
// Goes to a place between two circles.
IntervalTween PositionRandom(
    Vector3 center, float minRadius, float maxRadius, float duration, Space space = Space::World, int axes = XY);
// These lie in their new depth from the first frame on. The first goes along a bend: one axis by the root of the time,
// the other by a power of it.
IntervalTween PositionDropTo(
    Vector3 end, float duration, float flection, bool leftFlection, Space space = Space::World);
IntervalTween JumpBy(Vector3 change, int jumps, float height, float duration, Space space = Space::World);
IntervalTween JumpTo(Vector3 end, int jumps, float height, float duration, Space space = Space::World);

// Angles are given in degrees.
IntervalTween RotationBy(Vector3 change, float duration, Space space = Space::World, int axes = All);
IntervalTween RotationTo(Vector3 end, float duration, RotationDirection direction = RotationDirection::ShortestArc,
    Space space = Space::World, int axes = All);

// Scales are added, not multiplied.
IntervalTween ScaleBy(Vector3 change, float duration, int axes = All);
IntervalTween ScaleTo(Vector3 end, float duration, int axes = All);

FiniteTween DestroyObject(Ref<Object> object, float delay = 0);

// Calls back once in its life, unless it is reusable.
class InvokeTween : public TweenInstant {
public:
    using Callback = std::function<void(Ref<ITarget>)>;
    explicit InvokeTween(Callback callback, bool isReusable = false)
        : callback(std::move(callback)), isReusable(isReusable) {}
    bool Reusable() const { return isReusable; }
    // It has called and won't do it again.
    bool Invoked() const { return isInvoked && !isReusable; }

protected:
    void Act() override {
        if ((!std::exchange(isInvoked, true) || isReusable) && callback) callback(target);
    }

private:
    Callback callback;
    bool isReusable, isInvoked = false;
};
inline std::shared_ptr<InvokeTween> Invoke(InvokeTween::Callback callback, bool isReusable = false) {
    return std::make_shared<InvokeTween>(std::move(callback), isReusable);
}

// The component through which tweens reach an object: its place, and the colour of whatever it shows. RunTween adds it.
class TweenTarget : public Component, public ITarget {
public:
    Transform& Place() override { return GetTransform(); }
    // White, with a warning, for an object without a colour.
    Color GetColor() override;
    void SetColor(Color value) override;

protected:
    void OnDestroy() override { StopAllTweens(); }
    DESCRIBE(TweenTarget, Component)
};

// The object's target, added when it has none. A button's tweens act on what it shows.
Ref<TweenTarget> GetTweenTarget(const Component& component);
void RunTween(const Component& component, TweenPointer tween, TimeMode timeMode = TimeMode::Default);
void StopTween(const Component& component, const TweenPointer& tween);
void StopTween(const Component& component, int tag);
void StopAllTweens(const Component& component);

}

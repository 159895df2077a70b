/*
 * Makes the tweens that move, turn, scale or recolour a target, and defines the component they act
 * through. Apart from DestroyObject, a factory pairs a Property, which reads and writes one value
 * of the target as a Vector4, with a Plan that turns the value found at the start into the whole
 * change, and gives both to a Change. Start has to come before Update, because it stores the start
 * and the change from which Update works out each value. Running and stopping both go through
 * GetTweenTarget.
 */
#include "legacy/tweens/Actions.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/graphics/Colored.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"

namespace HalvexTween {

DESCRIBED(TweenTarget)

namespace {

// How an action reads and writes what it changes.
struct Property {
    // Vectors use x, y and z, a colour all four as r, g, b and a, so bit i of a mask stands for
    // part i in both.
    std::function<Vector4(ITarget&)> read;
    std::function<void(ITarget&, Vector4)> write;
};

const Property color{[](ITarget& target) {
                         Color now = target.GetColor();
                         return Vector4(now.r, now.g, now.b, now.a);
                     },
    [](ITarget& target, Vector4 value) {
        target.SetColor({value.x, value.y, value.z, value.w});
    }};
const Property scale{[](ITarget& target) { return Vector4(target.Place().LocalScale(), 0); },
    [](ITarget& target, Vector4 value) { target.Place().SetLocalScale(Vector3(value)); }};

Property Position(Space space) {
    if (space == Space::Self)
        return {[](ITarget& target) { return Vector4(target.Place().LocalPosition(), 0); },
            [](ITarget& target, Vector4 value) { target.Place().SetLocalPosition(Vector3(value)); }};
    return {[](ITarget& target) { return Vector4(target.Place().Position(), 0); },
        [](ITarget& target, Vector4 value) { target.Place().SetPosition(Vector3(value)); }};
}

Property Rotation(Space space) {
    if (space == Space::Self)
        return {[](ITarget& target) { return Vector4(target.Place().LocalEuler(), 0); },
            [](ITarget& target, Vector4 value) { target.Place().SetLocalEuler(Vector3(value)); }};
    return {[](ITarget& target) { return Vector4(target.Place().Euler(), 0); },
        [](ITarget& target, Vector4 value) { target.Place().SetEuler(Vector3(value)); }};
}

class Change : public TweenInterval {
public:
    // The whole change, worked out from the value at the start.
    using Plan = std::function<Vector4(Vector4 start)>;
    // What a part of the time makes of the whole change.
    using Path = std::function<Vector4(Vector4 change, float progress)>;

    Change(
        Property property, Plan plan, float duration, int mask,
        Path path = [](Vector4 change, float progress) { return change * progress; })
        : TweenInterval(duration), property(std::move(property)), plan(std::move(plan)), path(std::move(path)),
          mask(mask) {}

    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override {
        TweenInterval::Start(newTarget);
        start = property.read(*target);
        // This uses the change planned by an earlier normal Start, which is 0 before there was
        // one. With 10 found and a change of 4 the start becomes 6, so progress 1 gives 10 again
        // and progress 0 gives 6.
        if (isAtEnd)
            start -= path(change, 1);
        else
            change = plan(start);
    }
    void Update(float progress) override {
        // The new value is counted from the start, not from the last frame, so uneven steps add up
        // no error. The present one is still read afresh, so that parts outside the mask are
        // written back as they are now.
        Vector4 value = property.read(*target), moved = start + path(change, progress);
        for (int i = 0; i < 4; i++)
            if (mask >> i & 1) value[i] = moved[i];
        property.write(*target, value);
    }

private:
    Property property;
    Plan plan;
    Path path;
    int mask;
    Vector4 start{0}, change{0};
};

Change::Plan By(Vector4 change) {
    return [=](Vector4) { return change; };
}
Change::Plan To(Vector4 end) {
    return [=](Vector4 start) { return end - start; };
}
Vector4 Flat(Vector3 value) { return {value, 0}; }
Vector4 Flat(Color value) { return {value.r, value.g, value.b, value.a}; }
// A mask with a bit for each part that isn't 0.
int Moving(Vector4 change) {
    // (0, 5, 0, 0) gives 2, the bit of y alone. If nothing changes the mask is 0, and Update
    // writes back just what it read.
    int mask = 0;
    for (int i = 0; i < 4; i++) mask |= (change[i] != 0) << i;
    return mask;
}

IntervalTween Jump(Change::Plan plan, int jumps, float height, float duration, Space space) {
    float count = float(std::max(jumps, 1));
    return std::make_shared<Change>(
        Position(space), std::move(plan), duration, All, [=](Vector4 change, float progress) {
            // Each jump is a parabola, 0 at both ends and the full height at part 0.5. With 2
            // jumps, progress 0.25 is the top of the first, and progress 0.5 gives part 0, back on
            // the straight line. Progress 1 gives part 0 too, so the end is met.
            float part = std::fmod(count * progress, 1.0f);
            return Vector4(change.x * progress, change.y * progress + 4 * height * part * (1 - part), change.z, 0);
        });
}

}

IntervalTween ColorBy(Color change, float duration, int channels) {
    return std::make_shared<Change>(color, By(Flat(change)), duration, channels & Moving(Flat(change)));
}
// The mask isn't narrowed as in ColorBy, since the change is known only at the start. A channel
// that already has its end value is therefore held there.
IntervalTween ColorTo(Color end, float duration, int channels) {
    return std::make_shared<Change>(color, To(Flat(end)), duration, channels);
}
IntervalTween ColorTo(std::uint32_t end, float duration, int channels) {
    return ColorTo(
        ToColor(Color32{std::uint8_t(end), std::uint8_t(end >> 8), std::uint8_t(end >> 16), std::uint8_t(end >> 24)}),
        duration, channels);
}
IntervalTween PositionBy(Vector3 change, float duration, Space space, int axes) {
    return std::make_shared<Change>(Position(space), By(Flat(change)), duration, axes & Moving(Flat(change)));
}
IntervalTween PositionTo(Vector3 end, float duration, Space space, int axes) {
    return std::make_shared<Change>(Position(space), To(Flat(end)), duration, axes);
}
IntervalTween ScaleBy(Vector3 change, float duration, int axes) {
    return std::make_shared<Change>(scale, By(Flat(change)), duration, axes & Moving(Flat(change)));
}
IntervalTween ScaleTo(Vector3 end, float duration, int axes) {
    return std::make_shared<Change>(scale, To(Flat(end)), duration, axes);
}
// The angles aren't folded as in RotationTo, so 720 makes two whole turns.
IntervalTween RotationBy(Vector3 change, float duration, Space space, int axes) {
    return std::make_shared<Change>(Rotation(space), By(Flat(change)), duration, axes & Moving(Flat(change)));
}
IntervalTween JumpBy(Vector3 change, int jumps, float height, float duration, Space space) {
    return Jump(By(Flat(change)), jumps, height, duration, space);
}
IntervalTween JumpTo(Vector3 end, int jumps, float height, float duration, Space space) {
    return Jump(To(Flat(end)), jumps, height, duration, space);
}

IntervalTween PositionRandom(Vector3 center, float minRadius, float maxRadius, float duration, Space space, int axes) {
    // The place is drawn in the plan, so each normal Start picks a new one, while a start at the
    // end keeps the last. The depth of the center isn't used: z gets a change of 0.
    auto plan = [=](Vector4 start) {
        float angle = Random::Range(0.0f, 2 * Pi), radius = Random::Range(minRadius, maxRadius);
        return Vector4(
            center.x + radius * std::cos(angle) - start.x, center.y + radius * std::sin(angle) - start.y, 0, 0);
    };
    return std::make_shared<Change>(Position(space), plan, duration, axes);
}

IntervalTween PositionDropTo(Vector3 end, float duration, float flection, bool leftFlection, Space space) {
    return std::make_shared<Change>(Position(space), To(Flat(end)), duration, All, [=](Vector4 change, float progress) {
        // Below 0, where some eases begin, there are no roots.
        progress = std::max(progress, 0.0f);
        // With a flection of 2, progress 0.25 gives bent 0.0625 and straight 0.5. Both are 1 at
        // progress 1, so the axes arrive together.
        float bent = std::pow(progress, flection), straight = std::sqrt(progress);
        return change * (leftFlection ? Vector4(bent, straight, 1, 0) : Vector4(straight, bent, 1, 0));
    });
}

// Makes it one turn less or more when it lies outside.
static float Folded(float turn, float least, float most) {
    // Only one turn is taken off or added: between -180 and 180, 300 becomes -60 but 800 becomes
    // 440. A value on a bound stays.
    return turn > most ? turn - 360 : turn < least ? turn + 360 : turn;
}

IntervalTween RotationTo(Vector3 end, float duration, RotationDirection direction, Space space, int axes) {
    auto plan = [=](Vector4 start) {
        Vector4 change(0);
        for (int i = 0; i < 3; i++) {
            // From 350 to 10 the turn is -340. Clockwise keeps it, the other two directions make
            // it 20.
            float turn = end[i] - std::fmod(start[i], 360.0f);
            // Whole turns are left to z, around which flat things turn.
            if (i < 2) turn = Folded(turn, -180, 180);
            change[i] = direction == RotationDirection::Clockwise  ? Folded(turn, -360, 0)
                : direction == RotationDirection::Counterclockwise ? Folded(turn, 0, 360)
                                                                   : Folded(turn, -180, 180);
        }
        return change;
    };
    return std::make_shared<Change>(Rotation(space), plan, duration, axes);
}

FiniteTween DestroyObject(Ref<Object> object, float delay) {
    // The target given to the callback is ignored, so the object may be another than the one the
    // tween runs on. The tween isn't reusable, so repeating it asks for the destruction just once.
    return Invoke([=](Ref<ITarget>) { Destroy(object, std::max(delay, 0.0f)); });
}

static void WarnOfNoColor(const SceneObject& object) {
    Log::Warning("Color is not supported by unspecified TweenTarget component on game object " + object.Name());
}

Color TweenTarget::GetColor() {
    if (auto tinted = GetComponent<IColored>()) return tinted->GetColor();
    if (auto renderer = GetComponent<Renderer>(); renderer && renderer->SharedMaterial())
        return renderer->SharedMaterial()->MainColor();
    WarnOfNoColor(Owner());
    return Color::White;
}

void TweenTarget::SetColor(Color value) {
    // The order is the same as in GetColor. Change reads by one and writes by the other, so a
    // different order could take the start from one thing and colour another.
    if (auto tinted = GetComponent<IColored>()) return tinted->SetColor(value);
    if (auto renderer = GetComponent<Renderer>(); renderer && renderer->SharedMaterial())
        return renderer->SharedMaterial()->SetMainColor(value);
    WarnOfNoColor(Owner());
}

Ref<TweenTarget> GetTweenTarget(const Component& component) {
    // Other components, and buttons without a graphic, use their own object. If a button's graphic
    // lies on another object, its tweens must be stopped through the button or through a component
    // of that object.
    auto button = dynamic_cast<const Button*>(&component);
    SceneObject& object = button && button->TargetGraphic() ? button->TargetGraphic()->Owner() : component.Owner();
    return object.NeedComponent<TweenTarget>();
}

void RunTween(const Component& component, TweenPointer tween, TimeMode timeMode) {
    GetTweenTarget(component)->RunTween(std::move(tween), timeMode);
}
// Stopping adds a TweenTarget too when the object has none, since it asks GetTweenTarget as well.
void StopTween(const Component& component, const TweenPointer& tween) { GetTweenTarget(component)->StopTween(tween); }
void StopTween(const Component& component, int tag) { GetTweenTarget(component)->StopTween(tag); }
void StopAllTweens(const Component& component) { GetTweenTarget(component)->StopAllTweens(); }

}

#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "engine/animation/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Game {

ENUMERATION(
    AnimationType, None = 0, LocalMove = 1, LocalRotate = 2, Scale = 3, Fade = 4, SizeDelta = 5, AnchorPosition = 6)

// One movement of one element.
struct AnimationInfo {
    AnimationType animationType = AnimationType::None;
    std::vector<Engine::Curve> animationCurves; // one of them is drawn each time
    bool isBackwards = false;                   // from the end value to where the element is
    float delay = 0, duration = 0;              // seconds
    Engine::Vector3 endVector3Value{0};
    float endFloatValue = 0;
    DESCRIBE(
        AnimationInfo, (), animationType, animationCurves, isBackwards, delay, duration, endVector3Value, endFloatValue)
};

struct ElementAnimationInfo {
    Engine::Ref<Engine::Transform> transform;
    std::vector<AnimationInfo> animations;
    DESCRIBE(ElementAnimationInfo, (), transform, animations)
};

// How elements of the interface come and go.
class UIElementAnimationInfo : public Engine::Component {
public:
    const std::vector<ElementAnimationInfo>& ShowElementsInfos() const { return showElementsInfos; }
    const std::vector<ElementAnimationInfo>& HideElementsInfos() const { return hideElementsInfos; }

private:
    std::vector<ElementAnimationInfo> showElementsInfos, hideElementsInfos;
    DESCRIBE(UIElementAnimationInfo, Engine::Component, showElementsInfos, hideElementsInfos)
};

namespace BaseAnimationSettings {

enum class Order { SideBySide, OneAfterTheOther };
// Plays the animations and then calls back.
Engine::Sequence CreateSequence(Engine::Ref<Engine::Transform> target, const std::vector<AnimationInfo>& animations,
    Order order, Engine::Action callback = {});
// Empty for an animation that the element has no part for, such as a fade without a picture.
Engine::Tween CreateTweener(Engine::Ref<Engine::Transform> target, const AnimationInfo& animation);

}

// Whether something waits for its animation before it counts as gone.
enum class Pace { Animated, AtOnce };

// A part of the interface that shows and hides itself with the animations that its template describes. Backwards ones
// lead to where the element is just then: a control that is shown again and again needs others.
class EngineUiControl : public Engine::Component {
public:
    using Callback = std::function<void(EngineUiControl&)>;

    // The callback comes at the animation's end; at once without one, or under an inactive parent. Hidden at once, the
    // control reports at once too, while the rest of the animation still plays.
    virtual void Show(Callback callback = {});
    virtual void Hide(Callback callback = {}, Pace pace = Pace::Animated);
    void HideImmediately() { Hide({}, Pace::AtOnce); }

    // Whether it isn't being shown, or hidden, just now: both are true of a control at rest, whether it is seen or not.
    bool IsShown() const { return !showSequence.IsAlive(); }
    bool IsHidden() const { return !hideSequence.IsAlive(); }
    bool IsAnimating() const { return !IsShown() || !IsHidden(); }

protected:
    // Whoever waits for it to be hidden hears of it, too, when it is destroyed meanwhile.
    void OnDestroy() override { hideSequence.Complete(); }

private:
    using Elements = std::vector<ElementAnimationInfo>;
    Engine::Tween Play(const Elements& (UIElementAnimationInfo::*elements)() const) const;
    void ReportAtEnd(const Engine::Tween& sequence, Callback callback, Pace pace);

    std::vector<Engine::Ref<Engine::SceneObject>> deactivateOnHideObjects;
    std::vector<Engine::Ref<UIElementAnimationInfo>> elementsInfos;
    Engine::Tween showSequence, hideSequence;

    DESCRIBE(EngineUiControl, Engine::Component, deactivateOnHideObjects, elementsInfos)
};

}

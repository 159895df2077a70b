#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace Game {

// A hint that shows a new player what to do. It is seen while its root is on.
class TutorialAnimation : public Engine::Component {
public:
    virtual void Play(Engine::Action /*onComplete*/ = {}) {}
    virtual void Stop() {}
    virtual bool IsPlaying() const { return root->IsActive(); }

protected:
    void OnAwake() override { root->SetActive(false); }

    Engine::Ref<Engine::SceneObject> root;
    Engine::Ref<Engine::Graphic> image;
    DESCRIBE(TutorialAnimation, Engine::Component, root, image)
};

// A hand that drags a piece, again and again. Stopped, it finishes its movement before it goes.
class TutorialSwipeAnimation : public TutorialAnimation {
public:
    void Play(Engine::Action onComplete = {}) override;
    void Stop() override { isStopping = true; }

protected:
    void OnAwake() override;

private:
    void HearLoop(const std::string&) {
        if (isStopping) root->SetActive(false);
    }
    Engine::Ref<Engine::SkeletonAnimation> skeletonAnimation;
    bool isStopping = false;

    DESCRIBE(TutorialSwipeAnimation, TutorialAnimation, skeletonAnimation)
};

// A picture that appears and then taps a place.
class TutorialTapAnimation : public TutorialAnimation {
public:
    struct AnimationInfo {
        float delay = 0, duration = 0; // seconds
        Engine::Curve animationCurve;
        DESCRIBE(AnimationInfo, (), delay, duration, animationCurve)
    };

    void Play(Engine::Action onComplete = {}) override;
    void Stop() override;
    bool IsPlaying() const override { return show.IsAlive() || tap.IsAlive(); }

private:
    void Tap();

    AnimationInfo showInfo, tapAnimationInfo;
    float maxScale = 1;
    Engine::Action callback; // when it is stopped
    Engine::Vector3 ownScale{1};
    Engine::Tween show, tap;

    DESCRIBE(TutorialTapAnimation, TutorialAnimation, showInfo, maxScale, tapAnimationInfo)
};

}

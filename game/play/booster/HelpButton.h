#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "ui/controls/Buttons.h"

namespace Game {

class HelpButtonAnimationSettings : public Engine::Asset {
public:
    // The balance bounces when it grows, the countdown when time is added and in its last seconds.
    float hintsCounterBounceDuration = 0.3f, hintsCounterScaleMultiplier = 1.2f;
    Engine::Curve hintsCounterBounceCurve;
    float timeCounterAppearDuration = 0.3f;
    float timeCounterBigBounceDuration = 0.3f, timeCounterBigBounceScale = 1.05f;
    float timeCounterLittleBounceDuration = 0.6f, timeCounterLittleBounceScale = 1.05f;
    Engine::Curve timeCounterBounceCurve; // from 0 up to 1 and back again

private:
    DESCRIBE(HelpButtonAnimationSettings, Engine::Asset, hintsCounterBounceDuration, hintsCounterScaleMultiplier,
        hintsCounterBounceCurve, timeCounterAppearDuration, timeCounterBigBounceDuration, timeCounterBigBounceScale,
        timeCounterLittleBounceDuration, timeCounterLittleBounceScale, timeCounterBounceCurve)
};

// The booster's button: a little figure, the hints that are left, and how long the booster runs.
class HelpButton : public ScaleButton {
public:
    Engine::Ref<Engine::Transform> TutorialAnimationRoot() const { return tutorialAnimationRoot; }
    void StartTutorialAnimation();
    // The booster may be running since the last picture: call it when the button has appeared.
    void GoOn();
    // The time that is left, such as "01:05".
    static std::string CounterText(float seconds);

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void HearClip(const std::string& clip);
    void HearEvent(const std::string& name);
    void HearHints(int count);
    void HearStarted();
    void HearEnded();
    void ShowBalance(int count);
    void FadeCounter(bool isShown);
    void ShowActiveEffect();
    void ShowRotatingEffect();
    static void Bounce(
        Engine::Tween& bounce, Engine::Transform& target, float scale, float duration, const Engine::Curve& curve);

    Engine::Ref<Engine::TextGraphic> textLabel, timeCounter;
    Engine::Ref<Engine::SceneObject>
        videoMark; // in place of the balance when there is none left: the next help costs a video
    Engine::Ref<Engine::Transform> scalingRoot, effectRoot, rotatingEffectRoot, tutorialAnimationRoot;
    Engine::Ref<Engine::CanvasGroup> counterRoot;
    Engine::Ref<Engine::SkeletonAnimation> boosterAnimation;
    Engine::Ref<HelpButtonAnimationSettings> helpButtonAnimationSettings;
    float delayBeforeBoosterIdleEffect = 0.4f;

    Engine::Ref<Engine::SceneObject> startEffect, activeEffect, rotatingEffect;
    Engine::Tween balanceBounce, counterBounce;
    int lastSecondsCount = 0, currentValue = 0, idleLoops = 0, activeLoops = 0;

    DESCRIBE(HelpButton, ScaleButton, videoMark, textLabel, timeCounter, scalingRoot, effectRoot, rotatingEffectRoot,
        tutorialAnimationRoot, counterRoot, boosterAnimation, helpButtonAnimationSettings, delayBeforeBoosterIdleEffect)
};

}

#include "game/play/booster/HelpButton.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/level/Level.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Bind;
using Engine::Ref;
using Engine::SceneObject;
using Modules::General::Scheduler;

DESCRIBED(HelpButtonAnimationSettings)
DESCRIBED(HelpButton)

// The figure's clips.
static constexpr const char *Idle = "idle", *IdleRoll = "idle_roll", *Start = "start", *Active = "active", *End = "end",
                            *Tutorial = "tutorial";
static constexpr int IdleLoopsBeforeRoll = 10, ActiveLoopsBeforeRoll = 7;

static Ref<SceneObject> CreateEffect(EffectType type, Ref<Engine::Transform> root,
    Ref<SceneObject> (*create)(Ref<SceneObject>, Ref<SceneObject>) = ObjectCreator::TakeFromPool) {
    auto prefab = ContentStorage::Instance()->PrefabByType(type);
    return prefab ? create(prefab, &root->Owner()) : Ref<SceneObject>();
}

static void GiveBack(Ref<SceneObject>& effect) {
    if (effect) Modules::General::ObjectPoolHelper::ReturnToPool(effect);
    effect = {};
}

void HelpButton::OnAwake() {
    ScaleButton::OnAwake();
    if (GameStats().IsPolygonPlaceTutorialCompleted) ShowBalance(CommonStats().HintsCount());
    counterRoot->SetAlpha(0);
    boosterAnimation->Loop(Idle);
    boosterAnimation->OnComplete += Bind(this, &HelpButton::HearClip);
    boosterAnimation->OnEvent += Bind(this, &HelpButton::HearEvent);
}

void HelpButton::OnEnable() {
    ScaleButton::OnEnable();
    Listen(CommonStatistics::OnHintsCountUpdated, &HelpButton::HearHints);
    Listen(BoosterController::OnBoosterStarted, &HelpButton::HearStarted);
    Listen(BoosterController::OnBoosterEnded, &HelpButton::HearEnded);
}

void HelpButton::OnDisable() {
    ScaleButton::OnDisable();
    GiveBack(activeEffect);
    GiveBack(rotatingEffect);
    if (startEffect) Engine::Destroy(startEffect);
}

void HelpButton::HearClip(const std::string& clip) {
    if (clip == Idle && ++idleLoops >= IdleLoopsBeforeRoll) {
        idleLoops = 0;
        boosterAnimation->Play(IdleRoll);
        boosterAnimation->QueueLoop(Idle);
    } else if (clip == Active && ++activeLoops >= ActiveLoopsBeforeRoll) {
        activeLoops = 0;
        boosterAnimation->Play(End);
        boosterAnimation->Queue(Start);
        boosterAnimation->QueueLoop(Active);
        Scheduler::Instance()->CallMethodWithDelay(this, Bind(this, &HelpButton::ShowRotatingEffect), 1.6f);
    } else if (clip == Tutorial && tutorialAnimationRoot->Owner().Children().empty()) {
        boosterAnimation->Loop(Idle); // nobody points at him any more
    }
}

void HelpButton::ShowRotatingEffect() {
    if (rotatingEffect || Level::Current().BoosterTime() <= 0) return;
    rotatingEffect = CreateEffect(EffectType::BoosterActiveRotating, rotatingEffectRoot);
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { GiveBack(rotatingEffect); }, 2);
}

void HelpButton::HearEvent(const std::string& name) {
    if (name == "jump") TapticManager::Instance()->PlayTaptic(TapticEventType::BoosterTutorAnimation);
}

void HelpButton::StartTutorialAnimation() { boosterAnimation->Loop(Tutorial); }

void HelpButton::Bounce(
    Engine::Tween& bounce, Engine::Transform& target, float scale, float duration, const Engine::Curve& curve) {
    bounce.Complete(); // which brings the target back to its own size
    bounce = Engine::Tween::Progress(
        [&target, scale, own = target.LocalScale()](float t) { target.SetLocalScale(own * (1 + (scale - 1) * t)); },
        duration)
                 .SetEase(curve)
                 .SetTarget(&target);
}

void HelpButton::ShowBalance(int count) {
    currentValue = count;
    if (videoMark) videoMark->SetActive(count <= 0);
    if (!textLabel) return;
    textLabel->SetText(std::to_string(std::clamp(count, 0, 99)));
    textLabel->Owner().SetActive(count > 0 || !videoMark);
}

void HelpButton::HearHints(int count) {
    const auto& settings = *helpButtonAnimationSettings;
    if (currentValue < count)
        Bounce(balanceBounce, *scalingRoot, settings.hintsCounterScaleMultiplier, settings.hintsCounterBounceDuration,
            settings.hintsCounterBounceCurve);
    ShowBalance(count);
}

std::string HelpButton::CounterText(float seconds) {
    int whole = std::min(static_cast<int>(std::ceil(std::abs(seconds))), 99 * 60 + 59);
    auto twoDigits = [](int value) { return (value < 10 ? "0" : "") + std::to_string(value); };
    return twoDigits(whole / 60) + ":" + twoDigits(whole % 60);
}

void HelpButton::Update() {
    const auto& settings = *helpButtonAnimationSettings;
    float seconds = Level::Current().BoosterTime();
    int whole = static_cast<int>(std::ceil(seconds));
    if (std::exchange(lastSecondsCount, whole) == whole) return;
    timeCounter->SetText(CounterText(seconds));
    if (whole > 0 && whole <= 10)
        Bounce(counterBounce, counterRoot->GetTransform(), settings.timeCounterLittleBounceScale,
            settings.timeCounterLittleBounceDuration, settings.timeCounterBounceCurve);
}

void HelpButton::FadeCounter(bool isShown) {
    Engine::Tween::Fade(counterRoot, isShown ? 1 : 0, helpButtonAnimationSettings->timeCounterAppearDuration);
}

void HelpButton::HearStarted() {
    const auto& settings = *helpButtonAnimationSettings;
    if (counterRoot->Alpha() > 0)
        Bounce(counterBounce, counterRoot->GetTransform(), settings.timeCounterBigBounceScale,
            settings.timeCounterBigBounceDuration, settings.timeCounterBounceCurve);
    if (startEffect) Engine::Destroy(startEffect);
    startEffect = CreateEffect(EffectType::BoosterStartBurst, effectRoot, ObjectCreator::CreateObject);
    if (startEffect) Engine::Destroy(startEffect, 3);
    FadeCounter(true);
    boosterAnimation->Play(Start);
    boosterAnimation->QueueLoop(Active);
    Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::Gameplay::BOOSTER_ACTIVATION);
    TapticManager::Instance()->PlayTaptic(TapticEventType::BoosterUse);
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this] {
            if (Level::Current().BoosterTime() > 0) ShowActiveEffect();
        },
        delayBeforeBoosterIdleEffect);
}

void HelpButton::ShowActiveEffect() {
    if (!activeEffect)
        activeEffect = CreateEffect(EffectType::BoosterActiveDefault, effectRoot);
    else
        for (auto& system : activeEffect->GetComponentsBelow<Engine::ParticleSystem>()) system->Play(false);
}

void HelpButton::HearEnded() {
    FadeCounter(false);
    boosterAnimation->Play(End);
    boosterAnimation->QueueLoop(Idle);
    if (activeEffect)
        for (auto& system : activeEffect->GetComponentsBelow<Engine::ParticleSystem>()) system->Stop(false);
}

void HelpButton::GoOn() {
    if (Level::Current().BoosterTime() <= 0) return;
    boosterAnimation->Loop(Active);
    ShowActiveEffect();
    FadeCounter(true);
}

}

#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Game {

// How particles end: those that fly live on, or vanish at once.
ENUMERATION(ParticleSystemStopBehavior, StopEmittingAndClear = 0, StopEmitting = 1)

// Lets an effect play, fade and go back to its pool by itself.
class AutoReturnToPoolEffect : public Engine::Component {
public:
    Engine::EventOf<AutoReturnToPoolEffect> OnEffectReturnedToPool;

    float LifeTime() const { return lifeTime; }
    float BeforeMoveToPoolDelay() const { return beforeMoveToPoolDelay; }
    // Effects that don't start by themselves are sent on their way by this.
    void StartMoveToPool();

protected:
    void OnEnable() override;

private:
    Engine::Routine MoveToPool();

    bool isOnStart = true;
    float lifeTime = 0; // seconds
    ParticleSystemStopBehavior particleSystemStopBehavior = ParticleSystemStopBehavior::StopEmitting;
    float beforeMoveToPoolDelay = 2;

    DESCRIBE(AutoReturnToPoolEffect, Engine::Component, isOnStart, lifeTime, particleSystemStopBehavior,
        beforeMoveToPoolDelay)
};

}

/*
 * Runs an effect through its last stages: it plays for lifeTime, its particle systems stop, and
 * after a further delay the object goes back to its pool. OnEnable starts this by itself when
 * isOnStart is set, otherwise StartMoveToPool has to be called.
 */
#include "ui/registry/AutoReturnToPoolEffect.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/pool/PoolableObjectInfo.h"

namespace Game {

DESCRIBED(AutoReturnToPoolEffect)

void AutoReturnToPoolEffect::OnEnable() {
    if (isOnStart) StartMoveToPool();
}

void AutoReturnToPoolEffect::StartMoveToPool() {
    // An inactive object goes back at once, without the delays and without the event.
    if (IsActiveAndEnabled())
        StartRoutine(MoveToPool());
    else
        Modules::General::ObjectPoolHelper::ReturnToPool(&Owner());
}

Engine::Routine AutoReturnToPoolEffect::MoveToPool() {
    auto systems = Owner().GetComponentsBelow<Engine::ParticleSystem>();
    co_await Engine::Seconds(lifeTime);
    // The systems were collected before the wait, so each is tested again in case it has been
    // destroyed since.
    for (const auto& system : systems)
        if (system) system->Stop(true, particleSystemStopBehavior == ParticleSystemStopBehavior::StopEmittingAndClear);
    co_await Engine::Seconds(beforeMoveToPoolDelay);
    // Going back ends this routine, so the listeners are told through a handle on the component.
    Engine::Ref<AutoReturnToPoolEffect> self = this;
    Modules::General::ObjectPoolHelper::ReturnToPool(&Owner());
    self->OnEffectReturnedToPool();
}

}

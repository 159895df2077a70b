#pragma once

#include <functional>
#include <vector>

#include "engine/core/Guid.h"
#include "engine/graphics/ParticleSystem.h"

namespace Game {

// What the running booster does to the play screen: light along its edges, and music of its own.
class BoosterGlow : public Engine::Component {
public:
    // Call it when the play screen opens while the booster runs.
    void Begin();
    // Call it when the play screen closes.
    void End();

protected:
    void OnEnable() override;
    void OnRectChanged() override;

private:
    void HearEnded();
    void PlayBoosterBackEffect();
    Engine::Routine Fade(bool isIn);
    void PlayBoosterSound();
    void StopBoosterSound();
    void FadeTo(Engine::Guid playing, float volume, std::function<void(Engine::Guid)> callback = {}) const;
    void FadeMusic(float volume) const;

    Engine::Ref<Engine::Transform> boosterBackEffectRoot;
    float backEffectFadeVelocity = 100; // opacity a second
    float boosterSoundFadeDuration = 5; // seconds over the whole volume
    Engine::Ref<Engine::SceneObject> boosterBackEffect;
    std::vector<Engine::Ref<Engine::ParticleSystem>> boosterBackSystems;
    float opacity = 0;
    Engine::RoutineHandle fade;
    Engine::Guid boosterSoundGuid;

    DESCRIBE(BoosterGlow, Engine::Component, boosterBackEffectRoot, backEffectFadeVelocity, boosterSoundFadeDuration)
};

}

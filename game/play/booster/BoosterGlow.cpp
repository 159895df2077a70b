#include "game/play/booster/BoosterGlow.h"

#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/common/GameNames.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/level/Level.h"
#include "platform/device/sound/IAudioSourceWrapper.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Modules::General::SoundManager;

DESCRIBED(BoosterGlow)

static constexpr float ReferenceWidth = 1080; // for which the glow is made
static constexpr const char *MusicKey = AudioKeys::Music::BACKGROUND_SOUND, *BoosterKey = AudioKeys::Gameplay::BOOSTER;

void BoosterGlow::OnEnable() {
    Listen(BoosterController::OnBoosterStarted, &BoosterGlow::Begin);
    Listen(BoosterController::OnBoosterEnded, &BoosterGlow::HearEnded);
}

void BoosterGlow::Begin() {
    PlayBoosterSound();
    PlayBoosterBackEffect();
}

void BoosterGlow::End() {
    if (boosterBackEffect) Engine::Destroy(boosterBackEffect);
    boosterBackSystems.clear();
    if (Level::Current().BoosterTime() > 0) StopBoosterSound();
}

void BoosterGlow::HearEnded() {
    StopRoutine(fade);
    if (boosterBackEffect) fade = StartRoutine(Fade(false));
    StopBoosterSound();
}

// As wide as the window, which may change meanwhile.
void BoosterGlow::OnRectChanged() {
    float width = GuiScreenManager::Instance()->RootRectTransform()->Size().x;
    for (const auto& system : boosterBackSystems) {
        system->SetRateMultiplier(width / ReferenceWidth);
        if (system->Shape() == Engine::ParticleShape::Rectangle)
            system->SetShape(Engine::ParticleShape::Rectangle, {width + 120, 1});
        if (system->Shape() == Engine::ParticleShape::Edge)
            system->SetShape(Engine::ParticleShape::Edge, {2 * (width / 20 - 8), 1});
    }
}

void BoosterGlow::PlayBoosterBackEffect() {
    auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::BoosterActiveBack);
    if (!boosterBackEffect && prefab) {
        boosterBackEffect = ObjectCreator::CreateObject(prefab, &boosterBackEffectRoot->Owner());
        boosterBackSystems = boosterBackEffect->GetComponentsBelow<Engine::ParticleSystem>();
        opacity = 0;
        OnRectChanged();
    }
    for (const auto& system : boosterBackSystems) {
        system->SetLoops(true);
        system->Play();
    }
    StopRoutine(fade);
    fade = StartRoutine(Fade(true));
}

Engine::Routine BoosterGlow::Fade(bool isIn) {
    while (opacity != (isIn ? 1.0f : 0.0f)) {
        opacity = Engine::Clamp01(
            opacity + Engine::Time::Delta() * (isIn ? backEffectFadeVelocity : -backEffectFadeVelocity));
        for (const auto& system : boosterBackSystems) system->ChangeValues().Set("_Opacity", opacity);
        co_await Engine::NextFrame();
    }
    if (!isIn)
        for (const auto& system : boosterBackSystems) system->Stop();
}

static float VolumeOf(const char* key) {
    auto config = SoundManager::Instance()->SoundConfigByKey(key);
    return config ? config->Volume() : 0;
}

// Both pieces of music together stay as loud as one: their power changes evenly, not their volume.
static void CrossFade(
    Engine::Guid playing, float volume, float duration, std::function<void(Engine::Guid)> callback = {}) {
    auto source = SoundManager::Instance()->GetSourceByPlaybackGuid(playing);
    if (!source) return;
    auto change = [from = source->Volume(), volume](auto& changed, double progress) {
        changed.SetVolume(std::sqrt(std::lerp(from * from, volume * volume, static_cast<float>(progress))));
    };
    SoundManager::Instance()->RunActionForSoundByGuid(playing, change, duration, std::move(callback));
}

// A change by the music's whole volume takes the full time, a smaller one less.
void BoosterGlow::FadeTo(Engine::Guid playing, float volume, std::function<void(Engine::Guid)> callback) const {
    auto source = SoundManager::Instance()->GetSourceByPlaybackGuid(playing);
    Engine::Tween::KillId(playing.ToText()); // an earlier fade would go on beside this one
    float music = VolumeOf(MusicKey), way = source ? std::abs(volume - source->Volume()) : 0;
    CrossFade(playing, volume, music > 0 ? way / music * boosterSoundFadeDuration : 0, std::move(callback));
}

void BoosterGlow::FadeMusic(float volume) const {
    for (const auto& playing : SoundManager::Instance()->ActiveSoundsGuidsByKey(MusicKey)) FadeTo(playing, volume);
}

void BoosterGlow::PlayBoosterSound() {
    auto sounds = SoundManager::Instance();
    if (!sounds->IsMusicEnabled()) return;
    if (sounds->IsPlaybackActive(boosterSoundGuid)) {
        FadeTo(boosterSoundGuid, VolumeOf(BoosterKey));
    } else {
        boosterSoundGuid = sounds->PlaySound(BoosterKey, true);
        if (boosterSoundGuid.IsEmpty()) return; // the player wants no sounds, and keeps his music
        sounds->GetSourceByPlaybackGuid(boosterSoundGuid)->SetVolume(0);
        CrossFade(boosterSoundGuid, VolumeOf(BoosterKey), boosterSoundFadeDuration);
    }
    FadeMusic(0);
}

void BoosterGlow::StopBoosterSound() {
    FadeTo(boosterSoundGuid, 0, [](Engine::Guid ended) { SoundManager::Instance()->StopSound(ended); });
    FadeMusic(VolumeOf(MusicKey));
}

}

#include "game/play/BoosterGlow.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/play/BoosterController.h"
#include "platform/device/sound/IAudioSourceWrapper.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Modules::General::SoundManager;

static constexpr const char *MusicKey = "background_sound", *BoosterKey = "booster";

void BoosterGlow::OnEnable() {
    BoosterController::OnBoosterStarted += Bind(this, &BoosterGlow::HearStarted);
    BoosterController::OnBoosterEnded += Bind(this, &BoosterGlow::HearEnded);
}

void BoosterGlow::OnDisable() {
    BoosterController::OnBoosterStarted -= Bind(this, &BoosterGlow::HearStarted);
    BoosterController::OnBoosterEnded -= Bind(this, &BoosterGlow::HearEnded);
}

void BoosterGlow::Begin() {
    PlayBoosterSound();
    PlayBoosterBackEffect();
}

void BoosterGlow::End() {
    if (boosterBackEffect) Engine::Destroy(boosterBackEffect);
    boosterBackSystems.clear();
    if (BoosterController::RemainBoosterTime() > 0) StopBoosterSound();
}

void BoosterGlow::HearEnded() {
    StopRoutine(fade);
    if (boosterBackEffect) fade = StartRoutine(Fade(false));
    StopBoosterSound();
}

void BoosterGlow::PlayBoosterBackEffect() {
    auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::BoosterActiveBack);
    if (!boosterBackEffect && prefab) {
        boosterBackEffect = ObjectCreator::CreateObject(prefab, &boosterBackEffectRoot->Owner(), false, true);
        boosterBackSystems = boosterBackEffect->GetComponentsBelow<Engine::ParticleSystem>();
        opacity = 0;
        float width = GuiScreenManager::Instance()->RootRectTransform()->Size().x;
        for (const auto& system : boosterBackSystems)
            if (system->Shape() == Engine::ParticleShape::Rectangle) system->SetShape(Engine::ParticleShape::Rectangle, {width + 120, 1});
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
        opacity = Engine::Clamp01(opacity + Engine::Time::Delta() * (isIn ? backEffectFadeVelocity : -backEffectFadeVelocity));
        for (const auto& system : boosterBackSystems) system->ChangeValues().Set("_Opacity", opacity);
        co_await Engine::NextFrame();
    }
    if (!isIn)
        for (const auto& system : boosterBackSystems) system->Stop();
}

// The whole way takes the full time, a part of it a part of that.
static float FadeTime(float way, float wholeWay, float duration) { return wholeWay > 0 ? std::abs(way) / wholeWay * duration : 0; }

static void FadeMusic(float target, float duration) {
    auto sounds = SoundManager::Instance();
    auto config = sounds->SoundConfigByKey(MusicKey);
    float volume = config ? config->Volume() : 0;
    for (const auto& playing : sounds->ActiveSoundsGuidsByKey(MusicKey)) {
        auto source = sounds->GetSourceByPlaybackGuid(playing);
        float current = source ? source->Volume() : 0;
        sounds->ChangeVolumeSmoothly(playing, target * volume, FadeTime(target * volume - current, volume, duration));
    }
}

void BoosterGlow::PlayBoosterSound() {
    auto sounds = SoundManager::Instance();
    if (!sounds->IsMusicEnabled()) return;
    FadeMusic(0, boosterSoundFadeDuration);
    auto config = sounds->SoundConfigByKey(BoosterKey);
    float volume = config ? config->Volume() : 0;
    if (!sounds->IsPlaybackActive(boosterSoundGuid)) {
        boosterSoundGuid = sounds->PlaySound(BoosterKey, true);
        sounds->FadeInSoundByGuid(boosterSoundGuid, volume, boosterSoundFadeDuration);
    } else if (auto source = sounds->GetSourceByPlaybackGuid(boosterSoundGuid)) {
        sounds->ChangeVolumeSmoothly(boosterSoundGuid, volume, FadeTime(volume - source->Volume(), volume, boosterSoundFadeDuration));
    }
}

void BoosterGlow::StopBoosterSound() {
    auto sounds = SoundManager::Instance();
    if (auto guid = std::exchange(boosterSoundGuid, {}); sounds->IsPlaybackActive(guid)) sounds->FadeOutSoundByGuid(guid, boosterSoundFadeDuration / 2, [sounds](Engine::Guid ended) { sounds->StopSound(ended); });
    FadeMusic(1, boosterSoundFadeDuration);
}

}

#include "game/common/VariedSound.h"

#include "engine/core/Random.h"
#include "platform/device/sound/SoundManager.h"

namespace Game {

void PlayVaried(const std::string& key, float pitchRange) {
    auto sounds = Modules::General::SoundManager::Instance();
    auto playing = sounds->PlaySound(key);
    auto source = sounds->GetSourceByPlaybackGuid(playing);
    if (!source) return;
    source->SetPitch(source->Pitch() * Engine::Random::Range(1 - pitchRange, 1 + pitchRange));
    sounds->SetSoundVolume(playing, Engine::Random::Range(0.8f, 1.0f));
}

}

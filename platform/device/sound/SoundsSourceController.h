#pragma once

#include "framework/general/pool/ObjectPool.h"
#include "platform/device/sound/SoundConfig.h"
#include "platform/device/sound/SoundSourceContainer.h"

namespace Modules::General {

// Plays sounds on sources of its own. Switched off, it is silent.
class SoundsSourceController : public Engine::Component, public IPoolCallback {
public:
    // Answer the playback's Guid, empty when too many sounds play already. A muted playback starts in silence.
    Engine::Guid PlaySound(
        const SoundConfig& sound, bool isLooping, bool isMuted, bool ignoreSourcesLimit, const std::string& mixerGroup);
    Engine::Guid PlayOneShot(
        const SoundConfig& sound, float volume, bool isMuted, bool ignoreSourcesLimit, const std::string& mixerGroup);
    void SetPlaybackVolume(Engine::Guid guid, float targetVolume);
    // For everything else that can be done to a playback.
    SoundSourceContainer& Sources() { return simpleSourceContainer; }

protected:
    void Update() override { simpleSourceContainer.CustomUpdate(); }
    void OnReturnToPool() override { simpleSourceContainer.OnReturnToPool(); }

private:
    template <class Start> Engine::Guid Begin(
        const SoundConfig& sound, bool isLooping, bool ignoreSourcesLimit, const std::string& mixerGroup, Start start);

    SoundSourceContainer simpleSourceContainer{*this};
    DESCRIBE(SoundsSourceController, (Engine::Component, IPoolCallback))
};

}

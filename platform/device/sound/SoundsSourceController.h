#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"
#include "framework/general/assets/AssetLink.h"
#include "framework/general/pool/ObjectPool.h"
#include "platform/device/sound/SoundSourceContainer.h"

namespace Modules::General {

class IAudioSourceWrapper;

// How one sound is played. It stands on an object template whose name is the sound's key.
class SoundConfig : public Engine::Component {
public:
    void Init(Engine::Ref<Engine::AudioClip> clip, float clipVolume) {
        audioClip = clip;
        volume = clipVolume;
    }
    Engine::Ref<Engine::AudioClip> Clip() const { return audioClip; }
    float Volume() const { return volume; }
    // The sound plays even when too many others do.
    bool ShouldIgnoreSourcesLimit() const { return shouldIgnoreSourcesLimit; }
    void ApplySelfToSource(IAudioSourceWrapper& source) const;

private:
    Engine::Ref<Engine::AudioClip> audioClip;
    float volume = 1, pitch = 1;
    bool shouldIgnoreSourcesLimit = false;
    DESCRIBE(SoundConfig, Engine::Component, audioClip, volume, pitch, shouldIgnoreSourcesLimit)
};

// The sounds of one category.
class SoundConfigsContainer : public Engine::Asset {
public:
    const std::vector<AssetLink>& SoundConfigsAssetsLink() const { return soundConfigsAssetsLink; }
    void SetSoundConfigsAssetsLink(std::vector<AssetLink> value) { soundConfigsAssetsLink = std::move(value); }

private:
    std::vector<AssetLink> soundConfigsAssetsLink;
    DESCRIBE(SoundConfigsContainer, Engine::Asset, soundConfigsAssetsLink)
};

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

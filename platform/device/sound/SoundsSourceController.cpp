#include "platform/device/sound/SoundsSourceController.h"

#include "platform/device/sound/IAudioSourceWrapper.h"

namespace Modules::General {

using Engine::Guid;

DESCRIBED(SoundConfig)
DESCRIBED(SoundConfigsContainer)
DESCRIBED(SoundsSourceController)

template <class Start> Guid SoundsSourceController::Begin(
    const SoundConfig& sound, bool isLooping, bool ignoreSourcesLimit, const std::string& mixerGroup, Start start) {
    auto source =
        IsActiveAndEnabled() ? simpleSourceContainer.PopFreeSource(ignoreSourcesLimit) : SoundSourceContainer::Source();
    if (!source) return {};
    Guid guid = Guid::New();
    source->SetEnabled(true);
    sound.ApplySelfToSource(*source);
    source->SetLoop(isLooping);
    source->SetAudioMixerGroup(mixerGroup);
    simpleSourceContainer.WatchSource(guid, source);
    start(*source);
    return guid;
}

Guid SoundsSourceController::PlaySound(
    const SoundConfig& sound, bool isLooping, bool isMuted, bool ignoreSourcesLimit, const std::string& mixerGroup) {
    return Begin(sound, isLooping, ignoreSourcesLimit, mixerGroup, [&](IAudioSourceWrapper& source) {
        if (isMuted) source.SetVolume(0);
        source.Play();
    });
}

Guid SoundsSourceController::PlayOneShot(
    const SoundConfig& sound, float volume, bool isMuted, bool ignoreSourcesLimit, const std::string& mixerGroup) {
    return Begin(sound, false, ignoreSourcesLimit, mixerGroup, [&](IAudioSourceWrapper& source) {
        // The shot takes the sound's own volume, so that muting can change the source's volume and restore it.
        float ownVolume = source.Volume();
        source.SetVolume(isMuted ? 0 : volume);
        source.PlayOneShot(ownVolume);
    });
}

void SoundsSourceController::SetPlaybackVolume(Guid guid, float targetVolume) {
    if (auto source = simpleSourceContainer.GetSourceByPlaybackGuid(guid)) source->SetVolume(targetVolume);
}

void SoundConfig::ApplySelfToSource(IAudioSourceWrapper& source) const {
    source.SetClip(audioClip);
    source.SetVolume(std::clamp(volume, 0.0f, 1.0f));
    source.SetPitch(std::clamp(pitch, -3.0f, 3.0f));
    source.IsNonPausable = false;
}

}

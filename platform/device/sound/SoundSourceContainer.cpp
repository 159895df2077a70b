#include "platform/device/sound/SoundSourceContainer.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "platform/device/sound/SoundManager.h"

namespace Modules::General {

using Engine::Guid;

SoundSourceContainer::Source SoundSourceContainer::PopFreeSource(bool ignoreSourcesLimit) {
    if (playing.size() >= SOURCES_LIMIT && !ignoreSourcesLimit) return {};
    if (freeSources.empty()) {
        auto object = Engine::SceneObject::Create(
            "EngineAudioSourceWrapper_AudioSource_" + std::to_string(managedSources.size()));
        object->SetParent(&owner->Owner(), false);
        freeSources.push_back(managedSources.emplace_back(
            std::make_shared<EngineAudioSourceWrapper>(object->AddComponent<Engine::AudioSource>())));
    }
    Source source = freeSources.front();
    freeSources.erase(freeSources.begin());
    return source;
}

void SoundSourceContainer::WatchSource(Guid playbackGuid, Source source) {
    playing.push_back({playbackGuid, std::move(source)});
}

SoundSourceContainer::Playback* SoundSourceContainer::Find(Guid guid) {
    auto found =
        std::find_if(playing.begin(), playing.end(), [&](const Playback& playback) { return playback.guid == guid; });
    return found == playing.end() ? nullptr : &*found;
}

SoundSourceContainer::Source SoundSourceContainer::GetSourceByPlaybackGuid(Guid guid) {
    Playback* playback = Find(guid);
    return playback ? playback->source : nullptr;
}

void SoundSourceContainer::CustomUpdate() {
    std::vector<Guid> ended;
    for (const Playback& playback : playing)
        if (!playback.source->Loop() && !playback.isPaused && !playback.source->IsPlaying())
            ended.push_back(playback.guid);
    for (Guid guid : ended) PerformRemoval(guid);
}

void SoundSourceContainer::PerformRemoval(Guid guid) {
    Source source = GetSourceByPlaybackGuid(guid);
    if (!source) return;
    std::erase_if(playing, [&](const Playback& playback) { return playback.guid == guid; });
    // The source is stopped too, or it would go on with the old sound when it serves again.
    source->Stop();
    source->SetEnabled(false);
    freeSources.push_back(source);
    if (auto manager = SoundManager::InstanceIfExist()) manager->StopSound(guid);
}

void SoundSourceContainer::SetPlaybackPauseByGuid(Guid guid, bool isPaused) {
    Playback* playback = Find(guid);
    if (!playback) return;
    playback->isPaused = isPaused && !playback->source->IsNonPausable;
    playback->isPaused ? playback->source->Pause() : playback->source->UnPause();
}

void SoundSourceContainer::StopSoundByGuid(Guid guid) {
    // The callback of a change that still runs may stop the same sound.
    Playback* playback = Find(guid);
    if (!playback || std::exchange(playback->isStopping, true)) return;
    Engine::Tween::KillId(guid.ToText(), true);
    PerformRemoval(guid);
}

void SoundSourceContainer::StopAllSounds() {
    for (const Playback& playback : std::vector(playing)) StopSoundByGuid(playback.guid);
}

void SoundSourceContainer::OnReturnToPool() {
    StopAllSounds();
    playing.clear();
    freeSources = managedSources;
}

void SoundSourceContainer::RunActionForSoundByGuid(
    Guid guid, std::function<void(IAudioSourceWrapper&, double)> action, float duration, Callback callback) {
    Source source = GetSourceByPlaybackGuid(guid);
    if (!source) return;
    // The source may serve another playback before the change has run its time.
    auto step = [this, guid, source, action](float progress) {
        if (action && GetSourceByPlaybackGuid(guid) == source) action(*source, progress);
    };
    Engine::Tween::Progress(step, duration)
        .SetUnscaled()
        .SetId(guid.ToText())
        .SetTarget(owner)
        .OnComplete([guid, callback] {
            if (callback) callback(guid);
        });
}

void SoundSourceContainer::ChangeVolumeSmoothly(Guid guid, float targetVolume, float duration, Callback callback) {
    Source source = GetSourceByPlaybackGuid(guid);
    if (!source) return;
    auto change = [from = source->Volume(), targetVolume](IAudioSourceWrapper& changed, double progress) {
        changed.SetVolume(from + (targetVolume - from) * static_cast<float>(progress));
    };
    RunActionForSoundByGuid(guid, change, duration, std::move(callback));
}

void SoundSourceContainer::FadeInSoundByGuid(Guid guid, float targetVolume, float duration, Callback callback) {
    if (Source source = GetSourceByPlaybackGuid(guid)) source->SetVolume(0);
    ChangeVolumeSmoothly(guid, targetVolume, duration, std::move(callback));
}

}

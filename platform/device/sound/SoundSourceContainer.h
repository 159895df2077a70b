#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Guid.h"
#include "engine/scene/SceneObject.h"
#include "platform/device/sound/IAudioSourceWrapper.h"

namespace Modules::General {

// Audio sources for as many sounds as play at once. Each is made when it is needed, plays under the Guid of a playback
// and serves again afterwards. The sound manager hears of every playback that ends.
class SoundSourceContainer {
public:
    using Source = std::shared_ptr<IAudioSourceWrapper>;
    using Callback = std::function<void(Engine::Guid)>;
    static constexpr int SOURCES_LIMIT = 25;

    // New sources become children of the owner's object.
    explicit SoundSourceContainer(Engine::Component& owner) : owner(&owner) {}

    // Empty when too many sounds play already.
    Source PopFreeSource(bool ignoreSourcesLimit);
    void WatchSource(Engine::Guid playbackGuid, Source source);
    // To be called in every frame: takes back the sources that have played to their end.
    void CustomUpdate();

    void SetPlaybackPauseByGuid(Engine::Guid guid, bool isPaused);
    // Changes that still run jump to their end first, callbacks included.
    void StopSoundByGuid(Engine::Guid guid);
    void StopAllSounds();

    // These run in unscaled time as tweens whose id is the Guid's text. The callback hears of the end. Nothing happens
    // for a playback that has ended. Changes of one playback run side by side: whoever wants the last one to count ends
    // those before it with Tween::KillId.
    void RunActionForSoundByGuid(Engine::Guid guid, std::function<void(IAudioSourceWrapper&, double progress)> action,
        float duration, Callback callback = {});
    void ChangeVolumeSmoothly(Engine::Guid guid, float targetVolume, float duration, Callback callback = {});
    void FadeInSoundByGuid(Engine::Guid guid, float targetVolume, float duration, Callback callback = {});
    // The sound goes on in silence until it is stopped.
    void FadeOutSoundByGuid(Engine::Guid guid, float duration, Callback callback = {}) {
        ChangeVolumeSmoothly(guid, 0, duration, std::move(callback));
    }

    Source GetSourceByPlaybackGuid(Engine::Guid guid);
    bool IsAnyPlaybackActive() const { return !playing.empty(); }
    void OnReturnToPool();

private:
    struct Playback {
        Engine::Guid guid;
        Source source;
        bool isPaused = false, isStopping = false;
    };
    Playback* Find(Engine::Guid guid);
    void PerformRemoval(Engine::Guid guid);

    Engine::Ref<Engine::Component> owner;
    std::vector<Source> managedSources, freeSources;
    std::vector<Playback> playing;
};

}

#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/general/helpers/SingletonBehaviour.h"
#include "platform/device/sound/SoundsSourceController.h"

namespace Modules::General {

ENUMERATION(MusicCategory, None, UI, InGame, Music)

// The game's sounds and music, played by key: the name of the sound's object template. Each playback has a Guid; one
// that has ended, or never began, is passed over by everything here. The player's switches are kept in the preferences.
class SoundManager : public SingletonBehaviour<SoundManager> {
public:
    using Guid = Engine::Guid;
    using Callback = SoundSourceContainer::Callback;
    struct SoundContainerByCategory {
        MusicCategory category{};
        Engine::Ref<SoundConfigsContainer> itemsContainer;
        std::string categoryMixerGroup;
        DESCRIBE(SoundContainerByCategory, (), category, itemsContainer, categoryMixerGroup)
    };

    bool IsMusicEnabled() const;
    bool IsSoundsEnabled() const;
    // Switching off stops what plays; switching on starts nothing.
    void SetIsMusicEnabled(bool isEnabled);
    void SetIsSoundsEnabled(bool isEnabled);
    bool IsMusicMuted() const;
    bool IsSoundsMuted() const;
    void SetIsMusicMuted(bool isMuted);
    void SetIsSoundsMuted(bool isMuted);
    bool IsMusicPaused() const;
    bool IsSoundsPaused() const;
    // A pause ends with the program: the next run starts unpaused. Sounds of the interface are never paused.
    void SetIsMusicPaused(bool isPaused);
    void SetIsSoundsPaused(bool isPaused);

    // These answer an empty Guid when nothing plays. Music takes the place of what played before.
    Guid PlayMusic(const std::string& key, bool isLooping);
    Guid PlaySound(const std::string& key, bool isLooping = false, bool ignoreSourcesLimit = false);
    Guid PlayOneShot(const std::string& key, float volume);
    void StopMusic();
    void StopSound(Guid guid);
    void StopAllSounds();
    void PlayPauseSound(Guid guid, bool isPause);
    void SetSoundVolume(Guid guid, float volume);

    // Volumes are parts of each playback's own volume.
    void SetSoundsVolumeForCategory(MusicCategory category, float volume);
    void SetSoundsPauseByCategory(MusicCategory category, bool isPaused);
    // What plays is paused or goes on; what is started meanwhile is silent until this is lifted.
    void SetSoundsMutingByCategory(MusicCategory category, bool isMuted);

    // These change a playback over unscaled time; see SoundSourceContainer.
    void RunActionForSoundByGuid(Guid guid, std::function<void(IAudioSourceWrapper&, double progress)> action,
        float duration, Callback callback = {});
    void ChangeVolumeSmoothly(Guid guid, float targetVolume, float duration, Callback callback = {});
    void FadeInSoundByGuid(Guid guid, float targetVolume, float duration, Callback callback = {});
    void FadeOutSoundByGuid(Guid guid, float duration, Callback callback = {});

    bool IsPlaybackActive(Guid guid) const { return Find(guid); }
    std::vector<Guid> ActiveSoundsGuidsByCategory(MusicCategory category) const;
    std::vector<Guid> ActiveSoundsGuidsByKey(const std::string& key) const;
    Engine::Ref<SoundConfig> SoundConfigByKey(const std::string& key) { return FindConfig(key).soundConfig; }
    std::shared_ptr<IAudioSourceWrapper> GetSourceByPlaybackGuid(Guid guid) const;

protected:
    void OnAwake() override;

private:
    struct SoundConfigInfo {
        Engine::Ref<SoundConfig> soundConfig;
        MusicCategory musicCategory = MusicCategory::None;
    };
    struct ActiveSound {
        Guid guid;
        std::string key;
        MusicCategory category;
        Engine::Ref<SoundsSourceController> controller;
        float initialVolume;
        bool hasStartedMuted;
    };
    struct CategoryState {
        bool isMuted = false, isPaused = false;
    };

    void FillSoundsDictionary();
    const SoundConfigInfo& FindConfig(const std::string& key);
    SoundConfigInfo LoadConfig(const std::string& key);
    std::string AudioMixerGroupForCategory(MusicCategory category) const;
    Guid Play(const std::string& key, Engine::Ref<SoundsSourceController> controller, bool isLooping,
        bool shouldIgnoreSourcesLimit);
    Guid AddActiveGuid(ActiveSound sound);
    const ActiveSound* Find(Guid guid) const;
    SoundSourceContainer* SourcesOf(Guid guid) const;

    Engine::Ref<SoundsSourceController> musicController, soundController;
    std::vector<SoundContainerByCategory> containers;

    std::vector<std::pair<MusicCategory, std::map<std::string, AssetLink>>> sourceDictionaries;
    std::map<std::string, SoundConfigInfo> soundConfigCache;
    std::vector<ActiveSound> activeSounds;
    std::map<MusicCategory, CategoryState> categories;
    bool isStoppingMusic = false;

    DESCRIBE(SoundManager, SingletonBehaviour<SoundManager>, musicController, soundController, containers)
};

}

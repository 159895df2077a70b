#include "platform/device/sound/SoundManager.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "framework/general/storage/CustomPreferences.h"

namespace Modules::General {

DESCRIBED(SoundManager::SoundContainerByCategory)
DESCRIBED(SoundManager)

static constexpr const char* MUSIC_KEY = "music_key";
static constexpr const char* MUSIC_MUTED_KEY = "music_muted_key";
static constexpr const char* MUSIC_PAUSED_KEY = "music_paused_key";
static constexpr const char* SOUNDS_KEY = "sounds_key";
static constexpr const char* SOUNDS_MUTED_KEY = "sounds_muted_key";
static constexpr const char* SOUNDS_PAUSED_KEY = "sounds_paused_key";

// Stores a switch; true when that changes it.
static bool Store(const char* key, bool value) {
    if (CustomPreferences::GetBool(key) == value) return false;
    CustomPreferences::SetBool(key, value, true);
    return true;
}

void SoundManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    categories[MusicCategory::UI].isMuted = categories[MusicCategory::InGame].isMuted = IsSoundsMuted();
    categories[MusicCategory::Music].isMuted = IsMusicMuted();
    FillSoundsDictionary();
}

void SoundManager::FillSoundsDictionary() {
    for (const auto& [category, container, mixerGroup] : containers) {
        for (const auto& known : sourceDictionaries)
            if (known.first == category)
                throw Engine::DuplicateKeyError("An item with the same key has already been added.");
        auto& links = sourceDictionaries.emplace_back(category, std::map<std::string, AssetLink>()).second;
        if (!container) continue;
        for (const AssetLink& link : container->SoundConfigsAssetsLink())
            if (std::string name = link.Name(); !name.empty()) links.emplace(name, link);
    }
}

const SoundManager::SoundConfigInfo& SoundManager::FindConfig(const std::string& key) {
    auto found = soundConfigCache.find(key);
    // A sound that is missing once is kept as missing, so that nobody looks for it again.
    return found != soundConfigCache.end() ? found->second
                                           : soundConfigCache.emplace(key, LoadConfig(key)).first->second;
}

SoundManager::SoundConfigInfo SoundManager::LoadConfig(const std::string& key) {
    for (auto& [category, links] : sourceDictionaries) {
        auto link = links.find(key);
        if (link == links.end()) continue;
        auto asset = link->second.GetAsset();
        if (!asset) return {};
        auto* object = dynamic_cast<Engine::SceneObject*>(asset.Get());
        if (!object) throw Engine::InvalidCastError("The sound '" + key + "' is no object template.");
        return {object->GetComponent<SoundConfig>(), category};
    }
    return {};
}

std::string SoundManager::AudioMixerGroupForCategory(MusicCategory category) const {
    for (const auto& container : containers)
        if (container.category == category) return container.categoryMixerGroup;
    return {};
}

const SoundManager::ActiveSound* SoundManager::Find(Guid guid) const {
    auto found = std::find_if(
        activeSounds.begin(), activeSounds.end(), [&](const ActiveSound& sound) { return sound.guid == guid; });
    return found == activeSounds.end() ? nullptr : &*found;
}

SoundSourceContainer* SoundManager::SourcesOf(Guid guid) const {
    const ActiveSound* sound = Find(guid);
    return sound && sound->controller ? &sound->controller->Sources() : nullptr;
}

SoundManager::Guid SoundManager::AddActiveGuid(ActiveSound sound) {
    if (sound.guid.IsEmpty()) return {};
    activeSounds.push_back(sound);
    if (categories[sound.category].isPaused) PlayPauseSound(sound.guid, true);
    return sound.guid;
}

SoundManager::Guid SoundManager::Play(const std::string& key, Engine::Ref<SoundsSourceController> controller,
    bool isLooping, bool shouldIgnoreSourcesLimit) {
    const auto& [config, category] = FindConfig(key);
    if (!config || !controller) {
        Engine::Log::Error("No sound " + key);
        return {};
    }
    bool isMuted = categories[category].isMuted;
    Guid guid = controller->PlaySound(*config, isLooping, isMuted,
        shouldIgnoreSourcesLimit || config->ShouldIgnoreSourcesLimit(), AudioMixerGroupForCategory(category));
    return AddActiveGuid({guid, key, category, controller, config->Volume(), isMuted});
}

SoundManager::Guid SoundManager::PlayMusic(const std::string& key, bool isLooping) {
    if (isStoppingMusic) return {}; // whoever waited for the end of a fade wants the next piece
    StopMusic();
    return IsMusicEnabled() ? Play(key, musicController, isLooping, false) : Guid();
}

SoundManager::Guid SoundManager::PlaySound(const std::string& key, bool isLooping, bool ignoreSourcesLimit) {
    if (!IsSoundsEnabled() || Engine::Text::Trim(key).empty()) return {};
    return Play(key, soundController, isLooping, ignoreSourcesLimit);
}

SoundManager::Guid SoundManager::PlayOneShot(const std::string& key, float volume) {
    if (!IsSoundsEnabled() || Engine::Text::Trim(key).empty()) return {};
    const auto& [config, category] = FindConfig(key);
    if (!config || !soundController) {
        Engine::Log::Error("No one shot sound " + key);
        return {};
    }
    bool isMuted = categories[category].isMuted;
    Guid guid = soundController->PlayOneShot(*config, volume, isMuted, false, AudioMixerGroupForCategory(category));
    return AddActiveGuid({guid, key, category, soundController, volume, isMuted});
}

void SoundManager::StopSound(Guid guid) {
    // The sources report the end to this method, which then finds nothing left to do.
    if (auto* sources = SourcesOf(guid)) sources->StopSoundByGuid(guid);
    std::erase_if(activeSounds, [&](const ActiveSound& sound) { return sound.guid == guid; });
}

void SoundManager::StopMusic() {
    if (std::exchange(isStoppingMusic, true)) return;
    for (Guid guid : ActiveSoundsGuidsByCategory(MusicCategory::Music)) StopSound(guid);
    isStoppingMusic = false;
}

void SoundManager::StopAllSounds() {
    StopMusic();
    for (const auto& controller : {musicController, soundController})
        if (controller) controller->Sources().StopAllSounds();
}

bool SoundManager::IsMusicEnabled() const { return CustomPreferences::GetBool(MUSIC_KEY, true); }
bool SoundManager::IsSoundsEnabled() const { return CustomPreferences::GetBool(SOUNDS_KEY, true); }
bool SoundManager::IsMusicMuted() const { return CustomPreferences::GetBool(MUSIC_MUTED_KEY); }
bool SoundManager::IsSoundsMuted() const { return CustomPreferences::GetBool(SOUNDS_MUTED_KEY); }
bool SoundManager::IsMusicPaused() const { return CustomPreferences::GetBool(MUSIC_PAUSED_KEY); }
bool SoundManager::IsSoundsPaused() const { return CustomPreferences::GetBool(SOUNDS_PAUSED_KEY); }

void SoundManager::SetIsMusicEnabled(bool isEnabled) {
    CustomPreferences::SetBool(MUSIC_KEY, isEnabled, true);
    if (!isEnabled && musicController) musicController->Sources().StopAllSounds();
}
void SoundManager::SetIsSoundsEnabled(bool isEnabled) {
    CustomPreferences::SetBool(SOUNDS_KEY, isEnabled, true);
    if (!isEnabled && soundController) soundController->Sources().StopAllSounds();
}

void SoundManager::SetIsMusicMuted(bool isMuted) {
    if (!Store(MUSIC_MUTED_KEY, isMuted)) return;
    SetSoundsVolumeForCategory(MusicCategory::Music, isMuted ? 0 : 1);
    categories[MusicCategory::Music].isMuted = isMuted;
}
void SoundManager::SetIsSoundsMuted(bool isMuted) {
    if (!Store(SOUNDS_MUTED_KEY, isMuted)) return;
    for (auto category : {MusicCategory::InGame, MusicCategory::UI}) {
        SetSoundsVolumeForCategory(category, isMuted ? 0 : 1);
        categories[category].isMuted = isMuted;
    }
}

void SoundManager::SetIsMusicPaused(bool isPaused) {
    if (Store(MUSIC_PAUSED_KEY, isPaused)) SetSoundsPauseByCategory(MusicCategory::Music, isPaused);
}
void SoundManager::SetIsSoundsPaused(bool isPaused) {
    if (Store(SOUNDS_PAUSED_KEY, isPaused)) SetSoundsPauseByCategory(MusicCategory::InGame, isPaused);
}

void SoundManager::PlayPauseSound(Guid guid, bool isPause) {
    if (auto* sources = SourcesOf(guid)) sources->SetPlaybackPauseByGuid(guid, isPause);
}
void SoundManager::SetSoundVolume(Guid guid, float volume) {
    if (const ActiveSound* sound = Find(guid); sound && sound->controller)
        sound->controller->SetPlaybackVolume(guid, volume);
}

void SoundManager::SetSoundsVolumeForCategory(MusicCategory category, float volume) {
    for (ActiveSound& sound : activeSounds) {
        if (sound.category != category) continue;
        SetSoundVolume(sound.guid, volume * sound.initialVolume);
        sound.hasStartedMuted = false;
    }
}
void SoundManager::SetSoundsPauseByCategory(MusicCategory category, bool isPaused) {
    for (Guid guid : ActiveSoundsGuidsByCategory(category)) PlayPauseSound(guid, isPaused);
    categories[category].isPaused = isPaused;
}
void SoundManager::SetSoundsMutingByCategory(MusicCategory category, bool isMuted) {
    for (ActiveSound& sound : activeSounds) {
        if (sound.category != category) continue;
        PlayPauseSound(sound.guid, isMuted);
        if (!isMuted && std::exchange(sound.hasStartedMuted, false)) SetSoundVolume(sound.guid, sound.initialVolume);
    }
    categories[category].isMuted = isMuted;
}

void SoundManager::RunActionForSoundByGuid(
    Guid guid, std::function<void(IAudioSourceWrapper&, double)> action, float duration, Callback callback) {
    if (auto* sources = SourcesOf(guid))
        sources->RunActionForSoundByGuid(guid, std::move(action), duration, std::move(callback));
}
void SoundManager::ChangeVolumeSmoothly(Guid guid, float targetVolume, float duration, Callback callback) {
    if (auto* sources = SourcesOf(guid))
        sources->ChangeVolumeSmoothly(guid, targetVolume, duration, std::move(callback));
}
void SoundManager::FadeInSoundByGuid(Guid guid, float targetVolume, float duration, Callback callback) {
    if (auto* sources = SourcesOf(guid)) sources->FadeInSoundByGuid(guid, targetVolume, duration, std::move(callback));
}
void SoundManager::FadeOutSoundByGuid(Guid guid, float duration, Callback callback) {
    if (auto* sources = SourcesOf(guid)) sources->FadeOutSoundByGuid(guid, duration, std::move(callback));
}

std::vector<SoundManager::Guid> SoundManager::ActiveSoundsGuidsByCategory(MusicCategory category) const {
    std::vector<Guid> guids;
    for (const ActiveSound& sound : activeSounds)
        if (sound.category == category) guids.push_back(sound.guid);
    return guids;
}
std::vector<SoundManager::Guid> SoundManager::ActiveSoundsGuidsByKey(const std::string& key) const {
    std::vector<Guid> guids;
    for (const ActiveSound& sound : activeSounds)
        if (sound.key == key) guids.push_back(sound.guid);
    return guids;
}
std::shared_ptr<IAudioSourceWrapper> SoundManager::GetSourceByPlaybackGuid(Guid guid) const {
    auto* sources = SourcesOf(guid);
    return sources ? sources->GetSourceByPlaybackGuid(guid) : nullptr;
}

}

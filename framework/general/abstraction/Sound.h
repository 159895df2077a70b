#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/core/Math.h"

// How a game with its own sound service would offer it to the framework; this game has none.
namespace Modules::General::Abstraction {

class IAudioSourceWrapper {
public:
    using FinishCallback = std::function<void(IAudioSourceWrapper&)>;
    virtual ~IAudioSourceWrapper() = default;
    virtual bool IsValid() const = 0;
    virtual bool IsDone() const = 0;
    virtual FinishCallback FinishPlayCallback() const = 0;
    virtual Engine::Ref<Engine::AudioSource> Source() const = 0;
    virtual float Time() const = 0;
    bool IsMuted = false, Loop = false;
    float Volume = 1;
};

class ISoundConfig : public Engine::Interface {
public:
    Engine::Ref<Engine::AudioClip> Clip;
    std::string OutputGroup;
    bool Loop = false;
    int Priority = 128, Spread = 0, RolloffMode = 0;
    float Volume = 1, Pitch = 1, StereoPan = 0, SpatialBlend = 0, DopplerLevel = 1, MinDistance = 1, MaxDistance = 500;
    virtual void Initialize(Engine::Ref<Engine::AudioClip> currentClip) = 0;
};

class ISoundManager {
public:
    using Wrapper = std::shared_ptr<IAudioSourceWrapper>;
    using FinishCallback = IAudioSourceWrapper::FinishCallback;
    virtual ~ISoundManager() = default;
    bool IsSoundEnabled = true, IsMusicEnabled = true;
    virtual void SetMutedGlobally(bool value) = 0;
    virtual void AddSound(
        const std::string& key, std::shared_ptr<ISoundConfig> config, bool replaceIfExists, int limiter) = 0;
    virtual void AddSound(
        const std::string& key, Engine::Ref<Engine::AudioClip> clip, bool replaceIfExists, int limiter) = 0;
    virtual bool ContainsSound(const std::string& key) const = 0;
    virtual Wrapper Play(const std::string& key, FinishCallback finishPlayCallback) = 0;
    virtual Wrapper AddSoundAndPlay(
        const std::string& key, Engine::Ref<Engine::AudioClip> soundClip, FinishCallback finishPlayCallback) = 0;
    virtual Wrapper Play(const std::string& key, Engine::Vector3 position, FinishCallback finishPlayCallback) = 0;
    virtual void Pause(const Wrapper& wrapper, const std::string& reason) = 0;
    virtual void PauseAll(const std::string& reason) = 0;
    virtual void Unpause(const Wrapper& wrapper, const std::string& reason) = 0;
    virtual void UnpauseAll(const std::string& reason) = 0;
    virtual void Mute(const Wrapper& wrapper, const std::string& reason) = 0;
    virtual void MuteAll(const std::string& reason) = 0;
    virtual void Unmute(const Wrapper& wrapper, const std::string& reason) = 0;
    virtual void UnmuteAll(const std::string& reason) = 0;
    virtual bool Stop(const Wrapper& wrapper) = 0;
    virtual void StopAll() = 0;
    virtual void SetMuted(const Wrapper& wrapper, bool isMuted, const std::string& reason) = 0;
    virtual void SetMutedAll(bool isMuted, const std::string& reason) = 0;
    virtual void ToggleSoundAvailability(bool isEnabled) = 0;
    virtual void SetBlocked(bool isBlocked, const std::string& reason) = 0;
};

class ILocalizationManager : public Engine::EventOwner<ILocalizationManager> {
public:
    Engine::EventOf<ILocalizationManager, const std::string&> OnLocaleChanged;
    virtual std::string CurrentLocale() const = 0;
    virtual std::string DeviceLocale() const = 0;
    virtual bool HasLocale(const std::string& locale) const = 0;
    virtual bool TrySetLocale(const std::string& locale, bool isForce) = 0;
    virtual std::vector<std::string> GetAllLocales() const = 0;
    virtual std::string GetLocalizedText(const std::string& key) const = 0;
};

}

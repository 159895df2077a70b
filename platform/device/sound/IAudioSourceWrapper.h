#pragma once

#include "engine/audio/AudioSource.h"

namespace Modules::General {

// What the sound manager needs of something that plays a clip.
class IAudioSourceWrapper : public Engine::Interface {
public:
    virtual Engine::Ref<Engine::AudioClip> Clip() const = 0;
    virtual void SetClip(Engine::Ref<Engine::AudioClip> value) = 0;
    virtual bool Loop() const = 0;
    virtual void SetLoop(bool value) = 0;
    virtual bool IsPlaying() const = 0;
    virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool value) = 0; // silent while it is off
    virtual float Volume() const = 0;
    virtual void SetVolume(float value) = 0;
    virtual float Pitch() const = 0;
    virtual void SetPitch(float value) = 0;
    virtual std::string AudioMixerGroup() const = 0;
    virtual void SetAudioMixerGroup(const std::string& value) = 0;
    virtual void Play() = 0;
    virtual void PlayOneShot(float volumeScale) = 0; // its clip, without interrupting what it plays
    virtual void Pause() = 0;
    virtual void UnPause() = 0;
    virtual void Stop() = 0;
    virtual int GetInstanceID() const = 0;

    bool IsNonPausable = false;
};

class EngineAudioSourceWrapper : public IAudioSourceWrapper {
public:
    explicit EngineAudioSourceWrapper(Engine::Ref<Engine::AudioSource> source) : boundSource(source) {}
    Engine::Ref<Engine::AudioSource> BoundSource() const { return boundSource; }

    Engine::Ref<Engine::AudioClip> Clip() const override { return boundSource->Clip(); }
    void SetClip(Engine::Ref<Engine::AudioClip> value) override { boundSource->SetClip(value); }
    bool Loop() const override { return boundSource->Loops(); }
    void SetLoop(bool value) override { boundSource->SetLoops(value); }
    bool IsPlaying() const override { return boundSource->IsPlaying(); }
    bool IsEnabled() const override { return boundSource->IsEnabled(); }
    void SetEnabled(bool value) override { boundSource->SetEnabled(value); }
    float Volume() const override { return boundSource->Volume(); }
    void SetVolume(float value) override { boundSource->SetVolume(value); }
    float Pitch() const override { return boundSource->Pitch(); }
    void SetPitch(float value) override { boundSource->SetPitch(value); }
    std::string AudioMixerGroup() const override { return boundSource->MixerGroup(); }
    void SetAudioMixerGroup(const std::string& value) override { boundSource->SetMixerGroup(value); }
    void Play() override { boundSource->Play(); }
    void PlayOneShot(float volumeScale) override { boundSource->PlayOnce(boundSource->Clip(), volumeScale); }
    void Pause() override { boundSource->Pause(); }
    void UnPause() override { boundSource->Resume(); }
    void Stop() override { boundSource->Stop(); }
    int GetInstanceID() const override { return boundSource->InstanceId(); }

private:
    Engine::Ref<Engine::AudioSource> boundSource;
};

}

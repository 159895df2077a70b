#include "engine/audio/AudioSource.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Time.h"

namespace Engine {

DESCRIBED(AudioSource)

namespace {

class Device {
public:
    Device() : device(alcOpenDevice(nullptr)), context(device ? alcCreateContext(device, nullptr) : nullptr) {
        isOpen = context && alcMakeContextCurrent(context);
        if (!isOpen) Log::Tell("There is no sound device; the game plays silently.");
    }
    ~Device() {
        isOpen = false;
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    static inline bool isOpen = false;

private:
    ALCdevice* device;
    ALCcontext* context;
};

// Opened at the first sound. Without a device everything goes on in silence.
bool HasDevice() {
    static const Device device;
    return Device::isOpen;
}

}

AudioSource::Voice::~Voice() {
    if (source && Device::isOpen) alDeleteSources(1, &source);
}

// Brings what is heard in line with what the source says.
void AudioSource::Voice::Sound(const AudioSource& owner) {
    if (!HasDevice() || !clip) return;
    auto samples = clip->Unpacked();
    if (!samples || !samples->isReady) return;
    if (!samples->buffer) {
        alGenBuffers(1, &samples->buffer);
        alBufferData(samples->buffer, samples->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
            samples->values.data(), static_cast<ALsizei>(samples->values.size() * 2), samples->rate);
        samples->values = {};
    }
    if (!source) {
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) source = 0;
        if (!source) return;
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcei(source, AL_BUFFER, static_cast<ALint>(samples->buffer));
    }
    bool shouldSound = !owner.isPaused && owner.IsActiveAndEnabled();
    alSourcef(source, AL_GAIN, Clamp01(owner.volume * scale));
    alSourcef(source, AL_PITCH, std::clamp(owner.pitch, 0.01f, 4.0f));
    alSourcei(source, AL_LOOPING, this == owner.main.get() && owner.loop);
    if (shouldSound && !isSounding) {
        alSourcef(source, AL_SEC_OFFSET, static_cast<float>(position));
        alSourcePlay(source);
    } else if (!shouldSound && isSounding) {
        alSourcePause(source);
    }
    isSounding = shouldSound;
}

void AudioSource::OnEnable() {
    if (std::exchange(playsOnWake, false)) Play();
}
void AudioSource::OnDisable() {
    for (auto* voice : {main.get()})
        if (voice) voice->Sound(*this);
    for (auto& voice : others) voice->Sound(*this);
}
void AudioSource::OnDestroy() { Stop(); }

void AudioSource::Play() {
    isPaused = false;
    main.reset();
    if (!clip) return;
    main = std::make_unique<Voice>();
    main->clip = clip;
    OnPlayed(*this, *clip);
    main->Sound(*this);
}

void AudioSource::PlayOnce(Ref<AudioClip> once, float volumeScale) {
    if (!once) return;
    auto voice = std::make_unique<Voice>();
    voice->clip = once;
    voice->scale = volumeScale;
    OnPlayed(*this, *once);
    voice->Sound(*this);
    others.push_back(std::move(voice));
}

void AudioSource::Pause() { isPaused = true, OnDisable(); }
void AudioSource::Resume() { isPaused = false, OnDisable(); }
void AudioSource::Stop() { main.reset(), others.clear(), isPaused = false; }
bool AudioSource::IsPlaying() const { return !isPaused && (main || !others.empty()); }
float AudioSource::Position() const { return main ? static_cast<float>(main->position) : 0; }

void AudioSource::Advance(std::unique_ptr<Voice>& voice, bool loops) {
    if (!voice) return;
    if (!isPaused) voice->position += Time::UnscaledDelta() * std::abs(pitch);
    float length = voice->clip ? voice->clip->Length() : 0;
    if (voice->position >= length) {
        if (!loops || length <= 0) return voice.reset();
        voice->position = std::fmod(voice->position, length);
    }
    voice->Sound(*this);
}

void AudioSource::Update() {
    Advance(main, loop);
    for (auto& voice : others) Advance(voice, false);
    std::erase(others, nullptr);
}

}

#include "engine/audio/AudioSource.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"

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
    static inline std::atomic<bool> isOpen = false;

    // A device that can't rest goes on in silence.
    static void SetResting(bool rests) {
        ALCdevice* current = alcGetContextsDevice(alcGetCurrentContext());
        auto change = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
            alcGetProcAddress(current, rests ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
        if (change) change(current);
    }

private:
    ALCdevice* device;
    ALCcontext* context;
};

constexpr float MusicBegins = 1, SoundEnds = 0.1f, DeviceWakes = 0.5f; // seconds until it is heard wholly, or no more

// What is kept ready of music.
constexpr int Pieces = 12;
constexpr double PieceSeconds = 0.1;

// Opened at the first sound, which some systems take their time for; until then, and without a device, everything goes
// on in silence.
bool HasDevice() {
    static bool isAsked = false;
    if (!std::exchange(isAsked, true)) Workers::Post([] { static const Device device; });
    return Device::isOpen;
}

}

AudioClip::Samples::~Samples() {
    if (buffer && Device::isOpen) alDeleteBuffers(1, &buffer);
}

AudioSource::Voice::~Voice() {
    if (!source || !Device::isOpen) return;
    alSourceStop(source);
    std::vector<ALuint> pieces(reader ? Pieces : 0);
    if (reader) alSourceUnqueueBuffers(source, Pieces, pieces.data());
    alDeleteSources(1, &source);
    if (reader) alDeleteBuffers(Pieces, pieces.data());
}

// A sound that is kept whole.
bool AudioSource::Voice::PrepareWhole() {
    auto samples = clip->Unpacked();
    if (!samples || !samples->isReady) return false;
    if (!samples->buffer) {
        alGenBuffers(1, &samples->buffer);
        alBufferData(samples->buffer, samples->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
            samples->values.data(), static_cast<ALsizei>(samples->values.size() * 2), samples->rate);
        std::vector<std::int16_t>().swap(samples->values);
    }
    if (!hasSounded) alSourcei(source, AL_BUFFER, static_cast<ALint>(samples->buffer));
    return true;
}

// Keeps the next second ready. A frame unpacks little at a time.
bool AudioSource::Voice::PrepareMusic(bool loops) {
    std::vector<std::int16_t> piece(std::size_t(clip->Rate() * PieceSeconds) * clip->Channels());
    auto fill = [&](ALuint buffer) {
        std::size_t length = reader->Read(piece);
        if (length < piece.size() && loops) {
            reader->Seek(0);
            length += reader->Read(std::span(piece).subspan(length));
        }
        std::fill(piece.begin() + static_cast<std::ptrdiff_t>(length), piece.end(), std::int16_t(0));
        alBufferData(buffer, clip->Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, piece.data(),
            static_cast<ALsizei>(piece.size() * 2), clip->Rate());
        alSourceQueueBuffers(source, 1, &buffer);
    };
    if (!reader) {
        reader = std::make_unique<AudioClip::Reader>(*clip);
        reader->Seek(position - late);
        ALuint pieces[Pieces];
        alGenBuffers(Pieces, pieces);
        for (ALuint buffer : pieces) fill(buffer);
    }
    ALint played = 0, state = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; played--) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source, 1, &buffer);
        fill(buffer);
    }
    // After a long frame all may have been played.
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) isSounding = false;
    return true;
}

// Brings what is heard in line with what the source says.
void AudioSource::Voice::Sound(const AudioSource& owner) {
    if (!HasDevice() || !clip) return;
    if (!source) {
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) source = 0;
        if (!source) return;
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    // A sound that took a moment to open or unpack is heard whole.
    if (!hasSounded) late = std::min(position, 0.25);
    bool loops = this == owner.main.get() && owner.loop, isMusic = clip->IsMusic();
    if (!(isMusic ? PrepareMusic(loops) : PrepareWhole())) return;
    bool shouldSound = !owner.isPaused && owner.IsActiveAndEnabled();
    if (!isSounding) playing = 0;
    float begun = isMusic ? Clamp01(playing / MusicBegins) : 1;
    alSourcef(source, AL_GAIN, shouldSound ? Clamp01(owner.volume * scale) * loudness * begun : 0);
    alSourcef(source, AL_PITCH, std::clamp(owner.pitch, 0.01f, 4.0f));
    if (!isMusic) alSourcei(source, AL_LOOPING, loops);
    if (shouldSound && !isSounding) {
        hasSounded = true;
        if (!isMusic) alSourcef(source, AL_SEC_OFFSET, static_cast<float>(std::max(position - late, 0.0)));
        alSourcePlay(source);
    } else if (!shouldSound && isSounding) {
        alSourcePause(source);
    }
    isSounding = shouldSound;
}

static const char* const WakingId = "the sound device wakes";

void AudioSource::LetDeviceRest() {
    using namespace std::chrono_literals;
    if (!Device::isOpen) return;
    Tween::KillId(WakingId);
    float gain = 1;
    alGetListenerf(AL_GAIN, &gain);
    constexpr int steps = 10;
    for (int left = steps - 1; left >= 0; left--) {
        alListenerf(AL_GAIN, gain * static_cast<float>(left) / steps);
        std::this_thread::sleep_for(6ms);
    }
    std::this_thread::sleep_for(60ms); // what is mixed already would be heard when the device goes on
    Device::SetResting(true);
}

void AudioSource::WakeDevice() {
    if (!Device::isOpen) return;
    Device::SetResting(false);
    Tween::Progress([](float t) { alListenerf(AL_GAIN, t); }, DeviceWakes).SetUnscaled().SetId(WakingId);
}

void AudioSource::OnEnable() {
    if (!std::exchange(hasWoken, true) && playsOnWake) Play();
}
void AudioSource::SoundAll() {
    if (main) main->Sound(*this);
    for (auto& voice : others) voice->Sound(*this);
}

void AudioSource::Play() {
    isPaused = false;
    EndSoftly(std::move(main));
    if (!clip) return;
    main = std::make_unique<Voice>();
    main->clip = clip;
    if (const auto& parts = clip->Parts(); !parts.empty())
        main->position = parts[static_cast<std::size_t>(Random::Range(0, static_cast<int>(parts.size())))];
    main->Sound(*this);
    OnPlayed(*this, *clip); // who hears it may stop it
}

void AudioSource::PlayOnce(Ref<AudioClip> once, float volumeScale) {
    if (!once) return;
    auto voice = std::make_unique<Voice>();
    voice->clip = once;
    voice->scale = volumeScale;
    voice->Sound(*this);
    others.push_back(std::move(voice));
    OnPlayed(*this, *once);
}

void AudioSource::Pause() {
    isPaused = true;
    SoundAll();
}
void AudioSource::Resume() {
    isPaused = false;
    SoundAll();
}
void AudioSource::Stop() {
    EndSoftly(std::move(main));
    for (auto& voice : others) EndSoftly(std::move(voice));
    others.clear();
    isPaused = false;
}
void AudioSource::EndSoftly(std::unique_ptr<Voice> voice) {
    if (!voice || !voice->isSounding) return;
    float gain = 0;
    alGetSourcef(voice->source, AL_GAIN, &gain);
    Tween::Progress([ending = std::shared_ptr<Voice>(std::move(voice)), gain](
                        float t) { alSourcef(ending->source, AL_GAIN, gain * (1 - t)); },
        SoundEnds)
        .SetUnscaled();
}
float AudioSource::Position() const { return main ? static_cast<float>(main->position) : 0; }

void AudioSource::Advance(std::unique_ptr<Voice>& voice, bool loops) {
    if (!voice) return;
    if (!isPaused) {
        voice->position += Time::UnscaledDelta() * std::abs(pitch);
        voice->playing += Time::UnscaledDelta();
    }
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

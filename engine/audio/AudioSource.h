#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Engine {

// Plays a clip. Its time follows the frames, so it ends at the same moment without a sound device too. While its object
// is hidden time stands still: what was playing, or was started meanwhile, is heard once the object is shown again.
class AudioSource : public Component {
public:
    // Every start of a sound, for whoever keeps count.
    static inline EventOf<AudioSource, AudioSource&, AudioClip&> OnPlayed;

    // How much of all sounds is heard, from 0 to 1.
    static float Loudness() { return loudness; }
    static void SetLoudness(float value) { loudness = value; }
    // All sounds fade, and the device rests until it is woken. Returns when nothing is heard any more.
    static void LetDeviceRest();
    static void WakeDevice();

    Ref<AudioClip> Clip() const { return clip; }
    void SetClip(Ref<AudioClip> value) { clip = value; }
    bool Loops() const { return loop; }
    void SetLoops(bool value) { loop = value; }
    // Any value is kept; what is heard lies between 0 and 1.
    float Volume() const { return volume; }
    void SetVolume(float value) { volume = value; }
    float Pitch() const { return pitch; }
    void SetPitch(float value) { pitch = value; }
    // The group of sounds that this one belongs to, as a name only.
    const std::string& MixerGroup() const { return mixerGroup; }
    void SetMixerGroup(std::string value) { mixerGroup = std::move(value); }

    // Music begins where one of its parts does.
    void Play();
    // Over what is playing, without interrupting it.
    void PlayOnce(Ref<AudioClip> once, float volumeScale = 1);
    void Pause();
    void Resume();
    void Stop();
    // False while paused, and once the clip has run to its end.
    bool IsPlaying() const { return !isPaused && IsActiveAndEnabled() && (main || !others.empty()); }
    float Position() const; // seconds into the clip

protected:
    void OnEnable() override;
    void OnDisable() override { SoundAll(); }
    void OnDestroy() override { Stop(); }
    void Update() override;

private:
    // One sound that can be heard.
    struct Voice {
        Ref<AudioClip> clip;
        float scale = 1;
        double position = 0;
        double late = 0;   // when it could be heard first
        float playing = 0; // for how many seconds without a pause
        unsigned source = 0;
        bool isSounding = false, hasSounded = false;
        ~Voice();
        void Sound(const AudioSource& owner);

    private:
        bool PrepareWhole();
        bool PrepareMusic(bool loops);
        std::unique_ptr<AudioClip::Reader> reader; // of music
    };
    // What ends at once cracks.
    static void EndSoftly(std::unique_ptr<Voice> voice);
    void SoundAll();
    void Advance(std::unique_ptr<Voice>& voice, bool loops);

    static inline float loudness = 1;
    Ref<AudioClip> clip;
    bool loop = false, playsOnWake = false, hasWoken = false, isPaused = false;
    float volume = 1, pitch = 1;
    std::string mixerGroup;
    std::unique_ptr<Voice> main;
    std::vector<std::unique_ptr<Voice>> others;
    DESCRIBE(AudioSource, Component, clip, loop, playsOnWake, volume, pitch, mixerGroup)
};

}

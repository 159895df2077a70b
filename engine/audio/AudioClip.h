#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Encoding.h"

namespace Engine {

// A recorded sound, kept as an Ogg Vorbis file. It is unpacked beside the game: a short one, which may answer a touch,
// as soon as it is there, the others when they are first needed. Music is unpacked piece by piece while it plays.
class AudioClip : public Asset {
public:
    AudioClip() = default;
    explicit AudioClip(Bytes file); // throws FormatError when it is none
    ~AudioClip() override;
    AudioClip* Copy() const override { return file ? new AudioClip(*file) : new AudioClip(); }

    float Length() const { return length; } // seconds
    int Channels() const { return channels; }
    // Where the parts of a piece of music begin, in seconds; the file lists them as its chapters.
    const std::vector<double>& Parts() const { return parts; }

    struct Samples {
        std::vector<std::int16_t> values; // channels side by side
        int channels = 1, rate = 44100;
        std::atomic<bool> isReady = false;
        unsigned buffer = 0; // the device's, made by the main thread
        ~Samples();
    };
    // Reads the sound from any place on.
    class Reader {
    public:
        explicit Reader(const AudioClip& clip);
        ~Reader();
        void Seek(double seconds);
        // As much as there is room for, channels side by side; less only at the end.
        std::size_t Read(std::span<std::int16_t> into);

    private:
        std::shared_ptr<Bytes> file;
        std::unique_ptr<class SoundDecoder> decoder;
    };
    bool IsMusic() const { return length > 20; }
    int Rate() const { return rate; }
    // Starts unpacking at the first call; look at isReady.
    std::shared_ptr<Samples> Unpacked();

private:
    std::shared_ptr<Bytes> file;
    std::shared_ptr<Samples> samples;
    float length = 0;
    int channels = 1, rate = 44100;
    std::vector<double> parts;
    DESCRIBE(AudioClip, Asset)
};

}

#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Encoding.h"

namespace Engine {

// A recorded sound, kept as an Ogg Vorbis file. It is unpacked beside the game: a short one, which may answer a touch,
// as soon as it is there, the others when they are first needed.
class AudioClip : public Asset {
public:
    AudioClip() = default;
    explicit AudioClip(Bytes file); // throws FormatError when it is none
    ~AudioClip() override;

    float Length() const { return length; } // seconds
    int Channels() const { return channels; }

    struct Samples {
        std::vector<std::int16_t> values; // channels side by side
        int channels = 1, rate = 44100;
        std::atomic<bool> isReady = false;
        unsigned buffer = 0; // the device's, made by the main thread
        ~Samples();
    };
    // Starts unpacking at the first call; look at isReady.
    std::shared_ptr<Samples> Unpacked();

private:
    std::shared_ptr<Bytes> file;
    std::shared_ptr<Samples> samples;
    float length = 0;
    int channels = 1, rate = 44100;
    DESCRIBE(AudioClip, Asset)
};

}

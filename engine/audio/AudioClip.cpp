#include "engine/audio/AudioClip.h"

#include <cstring>
#include <vorbis/vorbisfile.h>

#include "engine/assets/Resources.h"
#include "engine/core/Workers.h"

namespace Engine {

DESCRIBED(AudioClip)

namespace {

struct MemoryFile {
    const Bytes& bytes;
    std::size_t at = 0;

    static std::size_t Read(void* target, std::size_t size, std::size_t count, void* source) {
        auto& file = *static_cast<MemoryFile*>(source);
        std::size_t length = std::min(size * count, file.bytes.size() - file.at);
        std::memcpy(target, file.bytes.data() + file.at, length);
        file.at += length;
        return length / std::max<std::size_t>(size, 1);
    }
    static int Seek(void* source, ogg_int64_t offset, int from) {
        auto& file = *static_cast<MemoryFile*>(source);
        ogg_int64_t start = from == SEEK_SET ? 0
            : from == SEEK_CUR               ? ogg_int64_t(file.at)
                                             : ogg_int64_t(file.bytes.size());
        if (start + offset < 0 || start + offset > ogg_int64_t(file.bytes.size())) return -1;
        file.at = std::size_t(start + offset);
        return 0;
    }
    static long Tell(void* source) { return long(static_cast<MemoryFile*>(source)->at); }
};

class Decoder {
public:
    explicit Decoder(const Bytes& bytes) : memory{bytes} {
        isOpen = ov_open_callbacks(&memory, &file, nullptr, 0,
                     {&MemoryFile::Read, &MemoryFile::Seek, nullptr, &MemoryFile::Tell}) == 0;
    }
    ~Decoder() {
        if (isOpen) ov_clear(&file);
    }
    MemoryFile memory;
    OggVorbis_File file{};
    bool isOpen = false;
};

constexpr float ShortSeconds = 4;

const Resources::ReaderRegistration reader(
    {".ogg"}, [](const std::string&, const Bytes& content) -> Object* { return new AudioClip(content); });

}

AudioClip::AudioClip(Bytes content) : file(std::make_shared<Bytes>(std::move(content))) {
    Decoder decoder(*file);
    if (!decoder.isOpen) throw FormatError("this is no sound that can be played.");
    vorbis_info* info = ov_info(&decoder.file, -1);
    channels = info->channels;
    rate = static_cast<int>(info->rate);
    length = static_cast<float>(ov_time_total(&decoder.file, -1));
    if (channels > 2) throw FormatError("a sound has one or two channels.");
    if (length <= ShortSeconds) Unpacked();
}

AudioClip::~AudioClip() = default;

std::shared_ptr<AudioClip::Samples> AudioClip::Unpacked() {
    if (samples || !file) return samples;
    samples = std::make_shared<Samples>();
    samples->channels = channels;
    samples->rate = rate;
    Workers::Post([file = file, samples = samples] {
        Decoder decoder(*file);
        char block[16384];
        int part = 0;
        for (long got; (got = ov_read(&decoder.file, block, sizeof block, 0, 2, 1, &part)) != 0;) {
            if (got == OV_HOLE) continue; // a damaged stretch
            if (got < 0) break;
            auto* values = reinterpret_cast<std::int16_t*>(block);
            samples->values.insert(samples->values.end(), values, values + got / 2);
        }
        samples->isReady = true;
    });
    return samples;
}

}

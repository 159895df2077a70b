#include "engine/audio/AudioClip.h"

#include <cstdio>
#include <cstring>
#include <vorbis/vorbisfile.h>

#include "engine/assets/Resources.h"
#include "engine/core/Workers.h"

namespace Engine {

DESCRIBED(AudioClip)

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

static constexpr float ShortSeconds = 4;

class SoundDecoder {
public:
    explicit SoundDecoder(const Bytes& bytes) : memory{bytes} {
        isOpen = ov_open_callbacks(&memory, &file, nullptr, 0,
                     {&MemoryFile::Read, &MemoryFile::Seek, nullptr, &MemoryFile::Tell}) == 0;
    }
    ~SoundDecoder() {
        if (isOpen) ov_clear(&file);
    }

    // 0 at the end.
    std::size_t Read(std::span<std::int16_t> into) {
        std::size_t read = 0;
        for (int part = 0; read < into.size();) {
            long got = ov_read(&file, reinterpret_cast<char*>(into.data() + read),
                static_cast<int>(std::min<std::size_t>((into.size() - read) * 2, 1 << 20)), 0, 2, 1, &part);
            if (got == OV_HOLE) continue; // a damaged stretch
            if (got <= 0) break;
            read += static_cast<std::size_t>(got) / 2;
        }
        return read;
    }

    MemoryFile memory;
    OggVorbis_File file{};
    bool isOpen = false;
};

static const Resources::ReaderRegistration soundReader(
    {".ogg"}, [](const std::string&, const Bytes& content) -> Object* { return new AudioClip(content); });

AudioClip::Reader::Reader(const AudioClip& clip) : file(clip.file), decoder(std::make_unique<SoundDecoder>(*file)) {}
AudioClip::Reader::~Reader() = default;
void AudioClip::Reader::Seek(double seconds) { ov_time_seek(&decoder->file, seconds); }
std::size_t AudioClip::Reader::Read(std::span<std::int16_t> into) { return decoder->Read(into); }

static std::vector<double> Chapters(OggVorbis_File& file, float length) {
    std::vector<double> chapters;
    const vorbis_comment& comments = *ov_comment(&file, -1);
    for (int i = 0; i < comments.comments; i++) {
        int number = 0, hours = 0, minutes = 0;
        double seconds = 0;
        if (std::sscanf(comments.user_comments[i], "CHAPTER%3d=%2d:%2d:%6lf", &number, &hours, &minutes, &seconds) != 4)
            continue;
        if (double start = (hours * 60 + minutes) * 60 + seconds; start >= 0 && start < length)
            chapters.push_back(start);
    }
    return chapters;
}

AudioClip::AudioClip(Bytes content) : file(std::make_shared<Bytes>(std::move(content))) {
    SoundDecoder decoder(*file);
    if (!decoder.isOpen) throw FormatError("this is no sound that can be played.");
    vorbis_info* info = ov_info(&decoder.file, -1);
    channels = info->channels;
    rate = static_cast<int>(info->rate);
    length = static_cast<float>(ov_time_total(&decoder.file, -1));
    parts = Chapters(decoder.file, length);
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
        SoundDecoder decoder(*file);
        std::int16_t block[8192];
        while (std::size_t got = decoder.Read(block)) samples->values.insert(samples->values.end(), block, block + got);
        samples->isReady = true;
    });
    return samples;
}

}

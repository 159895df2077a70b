#include "tools/sounds/OggFile.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <stdexcept>
#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

namespace Sounds {

namespace {

// The encoder's parts, in the order in which they are made.
struct Encoder {
    vorbis_info info;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;

    Encoder(int channels, float quality) {
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, channels, Rate, quality) != 0) {
            vorbis_info_clear(&info);
            throw std::runtime_error("The encoder refuses this format.");
        }
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, 1); // always the same number, so that the same sound gives the same file
    }
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_info_clear(&info);
    }
};

void WritePage(std::ofstream& file, const ogg_page& page) {
    file.write(reinterpret_cast<const char*>(page.header), page.header_len);
    file.write(reinterpret_cast<const char*>(page.body), page.body_len);
}

}

void Write(const std::filesystem::path& path, const Wave& wave, float quality) {
    Encoder encoder(int(wave.channels.size()), quality);
    std::ofstream file(path, std::ios::binary);
    ogg_page page;
    ogg_packet packets[3];
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    for (std::size_t i = 0; i < wave.parts.size(); i++) {
        int minutes = int(wave.parts[i] / 60);
        char chapter[40];
        std::snprintf(
            chapter, sizeof(chapter), "CHAPTER%03d=00:%02d:%06.3f", int(i + 1), minutes, wave.parts[i] - 60 * minutes);
        vorbis_comment_add(&comment, chapter);
    }
    vorbis_analysis_headerout(&encoder.state, &comment, &packets[0], &packets[1], &packets[2]);
    for (auto& packet : packets) ogg_stream_packetin(&encoder.stream, &packet);
    while (ogg_stream_flush(&encoder.stream, &page)) WritePage(file, page);
    vorbis_comment_clear(&comment);

    constexpr std::size_t step = 1024;
    for (std::size_t at = 0, length = wave.Length(); at <= length; at += step) {
        std::size_t count = std::min(step, length - at);
        if (count > 0) {
            float** target = vorbis_analysis_buffer(&encoder.state, int(count));
            for (std::size_t i = 0; i < wave.channels.size(); i++) std::copy_n(&wave.channels[i][at], count, target[i]);
            vorbis_analysis_wrote(&encoder.state, int(count));
        }
        if (count < step) vorbis_analysis_wrote(&encoder.state, 0); // the end
        while (vorbis_analysis_blockout(&encoder.state, &encoder.block) == 1) {
            vorbis_analysis(&encoder.block, nullptr);
            vorbis_bitrate_addblock(&encoder.block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&encoder.state, &packet)) {
                ogg_stream_packetin(&encoder.stream, &packet);
                while (ogg_stream_pageout(&encoder.stream, &page)) WritePage(file, page);
            }
        }
    }
    while (ogg_stream_flush(&encoder.stream, &page)) WritePage(file, page);
    file.close();
    if (!file) throw std::runtime_error("Can't write " + path.string());
}

Wave Read(const std::filesystem::path& path) {
    OggVorbis_File file;
    if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error("Can't read " + path.string());
    Wave wave;
    vorbis_info* info = ov_info(&file, -1);
    bool isGood = info->rate == Rate;
    wave.channels.resize(std::size_t(info->channels));
    int part = 0;
    float** block = nullptr;
    for (long count; isGood && (count = ov_read_float(&file, &block, 4096, &part)) != 0;) {
        isGood = count > 0 && part == 0;
        if (!isGood) break;
        for (std::size_t i = 0; i < wave.channels.size(); i++)
            wave.channels[i].insert(wave.channels[i].end(), block[i], block[i] + count);
    }
    ov_clear(&file);
    if (!isGood) throw std::runtime_error(path.string() + " is damaged or has another sample rate.");
    return wave;
}

}

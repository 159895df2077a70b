/*
 * Reads films and JPEG pictures through FFmpeg and gives both out as colours. A film opens its
 * file, picks a video stream and decodes the first frame in its constructor, which throws on any
 * failure, so a finished film has a current frame from the start. ReadFrame moves on by one frame,
 * Rewind goes back to the first, and Pixels converts the current frame only when asked. DecodeJpeg
 * goes the whole way in one call and answers an empty picture where the film would throw.
 */
#include <algorithm>
#include <cmath>

#include "engine/media/Codecs.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include "engine/core/Errors.h"
#include "engine/media/codecs/FramePixels.h"

namespace Engine {

namespace {

std::string Explain(int error) {
    char text[AV_ERROR_MAX_STRING_SIZE]{};
    av_strerror(error, text, sizeof text);
    return text;
}

class OpenFilm final : public Film {
public:
    explicit OpenFilm(const std::string& path) {
        // A file from elsewhere may name others; only itself is read.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", "file", 0);
        av_dict_set(&options, "format_whitelist", "mov,mp4,m4a,3gp,3g2,mj2,matroska,webm", 0);
        AVFormatContext* opened = nullptr;
        // The prefix keeps a path with a colon in it from being taken for the name of another
        // protocol. When opening fails, FFmpeg frees the context itself, so `opened` needs an
        // owner only after the check.
        int error = avformat_open_input(&opened, ("file:" + path).c_str(), nullptr, &options);
        // Freed before Check, which may throw.
        av_dict_free(&options);
        Check(error);
        file.reset(opened);
        Check(avformat_find_stream_info(opened, nullptr));
        const AVCodec* codec = nullptr;
        // The call answers either the stream's index or a negative error, so one number serves as
        // both result and test.
        Check(index = av_find_best_stream(opened, AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0));
        stream = opened->streams[index];
        context.reset(avcodec_alloc_context3(codec));
        Check(avcodec_parameters_to_context(context.get(), stream->codecpar));
        // A second thread costs a fifth of the work, which only large films are worth.
        context->thread_count = context->width * context->height > 1280 * 720 ? 2 : 1;
        Check(avcodec_open2(context.get(), codec, nullptr));
        constexpr double fastest = 240;
        if (context->width <= 0 || context->height <= 0 || std::max(context->width, context->height) > LargestSide ||
            context->width * context->height > MostPixels || FrameRate() > fastest)
            throw InvalidDataError("No phone shows a video of this size and speed.");
        // Sets the number to 0 and gives Pixels a frame to convert before anybody calls ReadFrame.
        if (!ReadFrame()) throw InvalidDataError("The video is empty.");
    }

    int Width() const override { return context->width; }
    int Height() const override { return context->height; }
    double FrameRate() const override {
        // An unknown rate of 0/1 gives 0 and one of 0/0 gives NaN. Neither is greater than 0, so
        // both end as 25.
        double rate = av_q2d(stream->avg_frame_rate);
        return rate > 0 ? rate : 25;
    }
    // Takes the container's own count when it has one, else reckons it from the duration in
    // microseconds: 10,000,000 at 25 frames a second gives 250. 0 means that neither is known.
    int FrameCount() const override {
        if (stream->nb_frames > 0) return static_cast<int>(stream->nb_frames);
        return file->duration > 0
            ? static_cast<int>(std::lround(static_cast<double>(file->duration) / AV_TIME_BASE * FrameRate()))
            : 0;
    }
    int FrameNumber() const override { return number; }

    // Asks the decoder first and feeds it one packet whenever it wants more. Decoding goes into
    // `next`, and the swap comes only after success, so at the end of the film the last picture
    // stays readable.
    bool ReadFrame() override {
        for (;;) {
            int received = avcodec_receive_frame(context.get(), next.get());
            if (received == 0) {
                std::swap(frame, next);
                number++;
                return true;
            }
            if (received != AVERROR(EAGAIN)) return false;
            int read = av_read_frame(file.get(), packet.get());
            // A null packet tells the decoder that no more will come. It then gives out the frames
            // it has held back and at last answers something other than EAGAIN, which ends the
            // loop.
            if (read < 0)
                avcodec_send_packet(context.get(), nullptr);
            else if (packet->stream_index == index)
                avcodec_send_packet(context.get(), packet.get());
            // Packets of other streams, such as sound, are let go here too.
            av_packet_unref(packet.get());
        }
    }

    void Rewind() override {
        av_seek_frame(
            file.get(), index, stream->start_time == AV_NOPTS_VALUE ? 0 : stream->start_time, AVSEEK_FLAG_BACKWARD);
        // After its end the decoder takes no more packets until it is flushed, and before it, it
        // may still hold frames from the old place.
        avcodec_flush_buffers(context.get());
        // ReadFrame counts up, so the first frame gets number 0 again.
        number = -1;
        ReadFrame();
    }

    std::span<const Color32> Pixels(int width, int height) override { return converter.Read(*frame, width, height); }

private:
    // FFmpeg's errors are negative; zero, counts and indices pass.
    static void Check(int result) {
        if (result < 0) throw InvalidDataError(Explain(result));
    }

    std::unique_ptr<AVFormatContext, Freeing<avformat_close_input>> file;
    std::unique_ptr<AVCodecContext, Freeing<avcodec_free_context>> context;
    std::unique_ptr<AVFrame, Freeing<av_frame_free>> frame{av_frame_alloc()}, next{av_frame_alloc()};
    std::unique_ptr<AVPacket, Freeing<av_packet_free>> packet{av_packet_alloc()};
    FramePixels converter;
    // Belongs to `file` and goes with it.
    AVStream* stream = nullptr;
    int index = 0, number = -1;
};

DecodedPicture DecodeJpeg(std::span<const std::uint8_t> file) {
    const AVCodec* codec = avcodec_find_decoder(AV_CODEC_ID_MJPEG);
    bool isJpeg = file.size() > 3 && file[0] == 0xFF && file[1] == 0xD8 && file[2] == 0xFF;
    // The packet's size is an int and grows by some padding, so half the range leaves room for
    // both.
    if (!codec || !isJpeg || file.size() > INT32_MAX / 2) return {};
    std::unique_ptr<AVCodecContext, Freeing<avcodec_free_context>> context(avcodec_alloc_context3(codec));
    std::unique_ptr<AVPacket, Freeing<av_packet_free>> packet(av_packet_alloc());
    std::unique_ptr<AVFrame, Freeing<av_frame_free>> frame(av_frame_alloc());
    // The packet gets its own memory because decoders may read a little beyond the data, and
    // av_new_packet adds that room.
    if (!context || !packet || !frame || av_new_packet(packet.get(), int(file.size())) < 0) return {};
    std::copy(file.begin(), file.end(), packet->data);
    // A small file can't ask for all the memory there is.
    context->max_pixels = MostPixels;
    context->thread_count = 1;
    // Damage that the decoder notices becomes an error instead of being patched over, so the
    // answer is then an empty picture.
    context->err_recognition = AV_EF_CRCCHECK | AV_EF_EXPLODE;
    if (avcodec_open2(context.get(), codec, nullptr) < 0 || avcodec_send_packet(context.get(), packet.get()) < 0 ||
        avcodec_receive_frame(context.get(), frame.get()) < 0)
        return {};
    if (std::max(frame->width, frame->height) > LargestSide) return {};
    FramePixels reader;
    auto pixels = reader.Read(*frame, frame->width, frame->height);
    auto* bytes = reinterpret_cast<const std::uint8_t*>(pixels.data());
    // The pixels lie inside `reader`, which ends with this call, so they are copied into the
    // answer.
    return {frame->width, frame->height, {bytes, bytes + pixels.size_bytes()}};
}

}

}

// A const at this level is private to its file unless it is declared extern, as it is here.
extern "C" const Engine::Codecs codecs{
    [](const std::string& path) -> std::shared_ptr<Engine::Film> { return std::make_shared<Engine::OpenFilm>(path); },
    &Engine::DecodeJpeg};

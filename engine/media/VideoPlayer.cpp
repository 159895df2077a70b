#include "engine/media/VideoPlayer.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

namespace Engine {

DESCRIBED(VideoPlayer)

namespace {

std::string Explain(int error) {
    char text[AV_ERROR_MAX_STRING_SIZE]{};
    av_strerror(error, text, sizeof text);
    return text;
}

}

// One open file. It holds the frame that was read last.
class VideoPlayer::Decoder {
public:
    explicit Decoder(const std::string& path) {
        // A file from elsewhere may name others; only itself is read.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", "file", 0);
        av_dict_set(&options, "format_whitelist", "mov,mp4,m4a,3gp,3g2,mj2,matroska,webm", 0);
        AVFormatContext* opened = nullptr;
        int error = avformat_open_input(&opened, ("file:" + path).c_str(), nullptr, &options);
        av_dict_free(&options);
        Check(error);
        file.reset(opened);
        Check(avformat_find_stream_info(opened, nullptr));
        const AVCodec* codec = nullptr;
        Check(index = av_find_best_stream(opened, AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0));
        stream = opened->streams[index];
        context.reset(avcodec_alloc_context3(codec));
        Check(avcodec_parameters_to_context(context.get(), stream->codecpar));
        context->thread_count = 2;
        Check(avcodec_open2(context.get(), codec, nullptr));
        constexpr double fastest = 240;
        if (context->width <= 0 || context->height <= 0 || std::max(context->width, context->height) > LargestSide ||
            context->width * context->height > MostPixels || FrameRate() > fastest)
            throw InvalidDataError("No phone shows a video of this size and speed.");
        if (!ReadFrame()) throw InvalidDataError("The video is empty.");
    }

    int Width() const { return context->width; }
    int Height() const { return context->height; }
    double FrameRate() const {
        double rate = av_q2d(stream->avg_frame_rate);
        return rate > 0 ? rate : 25;
    }
    int FrameCount() const {
        if (stream->nb_frames > 0) return static_cast<int>(stream->nb_frames);
        return file->duration > 0
            ? static_cast<int>(std::lround(static_cast<double>(file->duration) / AV_TIME_BASE * FrameRate()))
            : 0;
    }
    int FrameNumber() const { return number; }
    // Seconds since the first frame.
    double FrameTime() const { return number / FrameRate(); }

    // False at the end. Broken parts are passed over.
    bool ReadFrame() {
        for (;;) {
            int received = avcodec_receive_frame(context.get(), next.get());
            if (received == 0) return std::swap(frame, next), number++, true;
            if (received != AVERROR(EAGAIN)) return false;
            int read = av_read_frame(file.get(), packet.get());
            if (read < 0)
                avcodec_send_packet(context.get(), nullptr);
            else if (packet->stream_index == index)
                avcodec_send_packet(context.get(), packet.get());
            av_packet_unref(packet.get());
        }
    }

    void Rewind() {
        av_seek_frame(
            file.get(), index, stream->start_time == AV_NOPTS_VALUE ? 0 : stream->start_time, AVSEEK_FLAG_BACKWARD);
        avcodec_flush_buffers(context.get());
        number = -1;
        ReadFrame();
    }

    std::span<const Color32> Pixels(int width, int height) { return converter.Read(*frame, width, height); }

private:
    static void Check(int result) {
        if (result < 0) throw InvalidDataError(Explain(result));
    }

    std::unique_ptr<AVFormatContext, Freeing<avformat_close_input>> file;
    std::unique_ptr<AVCodecContext, Freeing<avcodec_free_context>> context;
    std::unique_ptr<AVFrame, Freeing<av_frame_free>> frame{av_frame_alloc()}, next{av_frame_alloc()};
    std::unique_ptr<AVPacket, Freeing<av_packet_free>> packet{av_packet_alloc()};
    FramePixels converter;
    AVStream* stream = nullptr;
    int index = 0, number = -1;
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetSource(std::string path) {
    Stop();
    source = std::move(path);
}

void VideoPlayer::Prepare() {
    Stop();
    auto opening = std::make_shared<int>();
    auto task = Workers::Run([path = source] { return std::make_shared<Decoder>(path); });
    preparation = opening;
    auto finish = [self = Ref<VideoPlayer>(this), weak = std::weak_ptr(opening)](
                      const Task<std::shared_ptr<Decoder>>& done) {
        if (!self || weak.expired()) return;
        self->preparation.reset();
        if (!done.HasSucceeded()) return self->OnError(DescribeError(done.Error()));
        self->decoder = done.Result();
        self->isPrepared = true;
        self->ShowFrame();
        self->OnPrepared();
    };
    // A file may be open, or refused, before this returns; its caller hears of that later all the same.
    task.OnWorker(
        [finish](const Task<std::shared_ptr<Decoder>>& done) { MainThread::Post([finish, done] { finish(done); }); });
}

void VideoPlayer::Play() {
    if (!isPrepared || isPlaying) return;
    isPlaying = true;
    if (!hasEnded) return;
    hasEnded = false;
    time = 0;
    decoder->Rewind();
    ShowFrame();
}

void VideoPlayer::OnDestroy() { Stop(); }

void VideoPlayer::Stop() {
    preparation.reset();
    decoder.reset();
    isPrepared = isPlaying = hasEnded = false;
    time = 0;
}

void VideoPlayer::Update() {
    if (!isPlaying || !isSeen) return;
    time += Time::UnscaledDelta();
    bool isNew = false;
    double frameLength = 1 / decoder->FrameRate();
    // A film that asks for more runs slower, and the game doesn't.
    int pixelsLeft = MostPixels;
    while (time >= decoder->FrameTime() + frameLength) {
        if (pixelsLeft <= 0) {
            time = decoder->FrameTime();
            break;
        }
        pixelsLeft -= Width() * Height();
        if (decoder->ReadFrame()) {
            isNew = true;
            continue;
        }
        if (isLooping) {
            // A long frame doesn't play it many times.
            time = 0;
            decoder->Rewind();
            isNew = true;
        } else {
            isPlaying = false;
            hasEnded = true;
        }
        if (isNew) ShowFrame();
        return OnEndReached();
    }
    if (isNew) ShowFrame();
}

void VideoPlayer::ShowFrame() {
    // Pictures are made fastest in widths of eights.
    int width = std::min(Width(), (static_cast<int>(shownSize.x) + 7) / 8 * 8),
        height = std::min(Height(), static_cast<int>(shownSize.y));
    if (!texture || texture->Width() != width || texture->Height() != height) texture = Make<Texture>(width, height);
    if (auto pixels = decoder->Pixels(width, height); !pixels.empty()) texture->SetPixels(pixels);
}

int VideoPlayer::Width() const { return decoder ? decoder->Width() : 0; }
int VideoPlayer::Height() const { return decoder ? decoder->Height() : 0; }
int VideoPlayer::Frame() const { return decoder ? decoder->FrameNumber() : 0; }
int VideoPlayer::FrameCount() const { return decoder ? decoder->FrameCount() : 0; }

}

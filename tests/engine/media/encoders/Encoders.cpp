#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <vector>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

// What VideoFile.h calls.

extern "C" void WriteVideo(
    const std::filesystem::path& path, const std::vector<int>& brightness, int width, int height, int perSecond) {
    AVFormatContext* file = nullptr;
    avformat_alloc_output_context2(&file, nullptr, "mp4", path.c_str());
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_MPEG4);
    AVStream* stream = avformat_new_stream(file, codec);
    AVCodecContext* encoder = avcodec_alloc_context3(codec);
    encoder->width = width;
    encoder->height = height;
    encoder->time_base = {1, perSecond};
    encoder->framerate = {perSecond, 1};
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    avcodec_open2(encoder, codec, nullptr);
    avcodec_parameters_from_context(stream->codecpar, encoder);
    stream->time_base = encoder->time_base;
    stream->avg_frame_rate = encoder->framerate;
    avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE);
    if (avformat_write_header(file, nullptr) < 0) return;

    AVFrame* frame = av_frame_alloc();
    frame->width = width;
    frame->height = height;
    frame->format = encoder->pix_fmt;
    av_frame_get_buffer(frame, 0);
    AVPacket* packet = av_packet_alloc();
    auto write = [&](AVFrame* next) {
        avcodec_send_frame(encoder, next);
        while (avcodec_receive_packet(encoder, packet) == 0) {
            packet->duration = 1;
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            av_interleaved_write_frame(file, packet);
        }
    };
    for (std::size_t i = 0; i < brightness.size(); i++) {
        av_frame_make_writable(frame);
        for (int plane = 0; plane < 3; plane++)
            std::fill_n(frame->data[plane], frame->linesize[plane] * (plane ? height / 2 : height),
                std::uint8_t(plane ? 128 : brightness[i]));
        frame->pts = static_cast<std::int64_t>(i);
        write(frame);
    }
    write(nullptr);
    av_write_trailer(file);
    avio_closep(&file->pb);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
    avformat_free_context(file);
}

extern "C" void EncodeJpeg(int width, int height, std::vector<std::uint8_t>& file) {
    AVCodecContext* encoder = avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_MJPEG));
    encoder->width = width;
    encoder->height = height;
    encoder->time_base = {1, 1};
    encoder->pix_fmt = AV_PIX_FMT_YUVJ420P;
    avcodec_open2(encoder, nullptr, nullptr);
    AVFrame* frame = av_frame_alloc();
    frame->width = width;
    frame->height = height;
    frame->format = encoder->pix_fmt;
    av_frame_get_buffer(frame, 0);
    for (int plane = 0; plane < 3; plane++)
        for (int i = 0; i < frame->linesize[plane] * height / (plane ? 2 : 1); i++)
            frame->data[plane][i] = static_cast<std::uint8_t>(i * (plane + 3));
    AVPacket* packet = av_packet_alloc();
    avcodec_send_frame(encoder, frame);
    avcodec_receive_packet(encoder, packet);
    file.assign(packet->data, packet->data + packet->size);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
}

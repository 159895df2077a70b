/*
 * Turns a decoded frame into closely packed RGBA colours of the wanted size, bottom row first.
 * Read sends the frame through libswscale only if its format or size differs, then copies it row
 * by row in reverse order. The scaler, its target and the colours are kept between calls, so a run
 * of like frames needs no new memory.
 */
#include "engine/media/codecs/FramePixels.h"

#include <algorithm>
#include <vector>

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/pixdesc.h>
#include <libswscale/swscale.h>
}

namespace Engine {

struct FramePixels::Buffers {
    SwsContext* scaler = nullptr;
    AVFrame* target = nullptr;
    std::vector<Color32> pixels;
    // Both calls accept null, so buffers that were never used can go as well.
    ~Buffers() {
        sws_freeContext(scaler);
        av_frame_free(&target);
    }
};

FramePixels::FramePixels() : buffers(std::make_unique<Buffers>()) {}
// Stands here because unique_ptr can only delete Buffers where its members are known.
FramePixels::~FramePixels() = default;

std::span<const Color32> FramePixels::Read(const AVFrame& frame, int width, int height) {
    auto& [scaler, target, pixels] = *buffers;
    if (frame.width <= 0 || frame.height <= 0 || width <= 0 || height <= 0) return {};
    const AVFrame* source = &frame;
    if (frame.format != AV_PIX_FMT_RGBA || frame.width != width || frame.height != height) {
        // The quick way leaves out what lies beyond a multiple of eight.
        int quality = width % 8 ? SWS_BILINEAR | SWS_FULL_CHR_H_INT | SWS_ACCURATE_RND : SWS_BILINEAR;
        // Answers the same scaler while sizes, format and quality stay the same; otherwise it
        // frees the old one, so the old pointer must be replaced.
        scaler = sws_getCachedContext(scaler, frame.width, frame.height, static_cast<AVPixelFormat>(frame.format),
            width, height, AV_PIX_FMT_RGBA, quality, nullptr, nullptr, nullptr);
        if (!scaler) return {};
        if (!target || target->width != width || target->height != height) {
            av_frame_free(&target);
            target = av_frame_alloc();
            if (!target) return {};
            target->format = AV_PIX_FMT_RGBA;
            target->width = width;
            target->height = height;
            // The scaler writes whole blocks, so its rows need room behind them.
            if (av_frame_get_buffer(target, 64) < 0) {
                // A target of the right size but without memory would pass for a ready one in the
                // next call.
                av_frame_free(&target);
                return std::span<const Color32>();
            }
        }
        if (sws_scale(scaler, frame.data, frame.linesize, 0, frame.height, target->data, target->linesize) != height)
            return {};
        source = target;
    }
    pixels.resize(std::size_t(width) * height);
    // Source rows may have padding behind them, hence the step by linesize. With a height of 3,
    // row 0 goes to place 2.
    for (int y = 0; y < height; y++)
        std::copy_n(reinterpret_cast<const Color32*>(source->data[0] + std::ptrdiff_t(source->linesize[0]) * y), width,
            pixels.data() + std::size_t(height - 1 - y) * width);
    return pixels;
}

}

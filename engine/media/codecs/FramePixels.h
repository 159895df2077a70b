#pragma once

#include <memory>
#include <span>

#include "engine/core/Math.h"

struct AVFrame;
struct SwsContext;

namespace Engine {

// For what FFmpeg makes: std::unique_ptr<AVFrame, Freeing<av_frame_free>>.
template <auto Free> struct Freeing {
    template <class T> void operator()(T* pointer) const { Free(&pointer); }
};

// Turns the frames of FFmpeg's decoders, in whatever form they come, into colours. One object for frames that follow
// each other.
class FramePixels {
public:
    FramePixels();
    ~FramePixels();

    // Rows from the bottom, in the given size, until the next call; empty when the frame can't be read.
    std::span<const Color32> Read(const AVFrame& frame, int width, int height);

private:
    struct Buffers;
    std::unique_ptr<Buffers> buffers;
};

}

#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Encoding.h"
#include "engine/core/Math.h"

namespace Engine {

// No phone shows larger pictures and films. Those that come from outside are refused beyond it.
constexpr int MostPixels = 1 << 23, LargestSide = 4096;

// One open file. It holds the frame that was read last.
class Film {
public:
    virtual ~Film() = default;
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual double FrameRate() const = 0;
    virtual int FrameCount() const = 0; // 0 when the file doesn't tell
    virtual int FrameNumber() const = 0;
    // False at the end. Broken parts are passed over.
    virtual bool ReadFrame() = 0;
    virtual void Rewind() = 0;
    // Rows from the bottom, in the given size, until the next call; empty when the frame can't be read.
    virtual std::span<const Color32> Pixels(int width, int height) = 0;
};

struct DecodedPicture {
    int width = 0, height = 0;
    Bytes pixels; // four for each, rows from the bottom; none when the file is no such picture
};

// Reads films and photographs. That takes more than a hundred libraries, so it is a library of its own, in `codecs/`,
// which is opened when the first of them comes.
struct Codecs {
    std::shared_ptr<Film> (*openFilm)(const std::string& path); // throws InvalidDataError
    DecodedPicture (*decodeJpeg)(std::span<const std::uint8_t> file);

    static const Codecs& Get();
};

}

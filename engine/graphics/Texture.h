#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Encoding.h"
#include "engine/core/Math.h"

namespace Engine {

enum class TextureFormat { Alpha8 = 1, Rgba32 = 4, Argb32 = 5, Rgb565 = 7 };
enum class FilterMode { Point, Bilinear, Trilinear };
enum class WrapMode { Repeat, Clamp };

// A picture for materials. Rows count from the bottom.
class Texture : public Asset {
public:
    Texture() = default;
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba32, bool hasMipMaps = false);
    ~Texture() override;
    Texture* Copy() const override;

    // Shared by everybody; never changed.
    static Ref<Texture> Black();
    static Ref<Texture> White();
    // Uses what another part of the program has drawn into a texture of the device.
    static Ref<Texture> OverNative(unsigned handle, int width, int height);

    int Width() const { return width; }
    int Height() const { return height; }
    TextureFormat Format() const { return format; }
    FilterMode Filter() const { return filter; }
    void SetFilter(FilterMode value) {
        filter = value;
        version++;
    }
    WrapMode Wrap() const { return wrap; }
    void SetWrap(WrapMode value) {
        wrap = value;
        version++;
    }

    // Takes over size and content of a PNG or JPEG picture; false, and no change, when it is none. A texture that lay
    // over another one gets pixels of its own.
    bool Decode(std::span<const std::uint8_t> file);
    // The same, but the content of a PNG picture waits in its file until somebody needs it. Many never do.
    bool DecodeLater(Bytes file);
    // Empty on failure.
    Bytes EncodePng() const;

    std::vector<Color32> Pixels() const;
    Color32 Pixel(int x, int y) const;
    void SetPixels(std::span<const Color32> pixels);
    // Whether nothing can be seen through it.
    bool IsOpaque() const {
        Unpack();
        return isOpaque;
    }
    // Coverage for textures of the format Alpha8.
    void SetCoverage(Bytes coverage);
    virtual const Bytes& Content() const;

    // Another number after every change of the picture.
    virtual int ContentVersion() const;
    // The device's name for the texture, brought up to date.
    virtual unsigned NativeHandle() const;
    void SetNativeHandle(unsigned value);
    // Whether another part of the program has made it and will free it.
    bool IsForeign() const { return isForeign; }

protected:
    int width = 0, height = 0;
    mutable unsigned handle = 0;
    mutable bool isOnDeviceAlone = false; // which keeps the only copy, until somebody wants to read it

private:
    void Keep(Bytes pixels); // four for each
    void Unpack() const;

    TextureFormat format = TextureFormat::Rgba32;
    FilterMode filter = FilterMode::Bilinear;
    WrapMode wrap = WrapMode::Clamp;
    bool hasMipMaps = false, isForeign = false;
    mutable bool isOpaque = false;
    mutable Bytes content, packed;
    int version = 0;
    mutable int versionOnDevice = -1;
    DESCRIBE(Texture, Asset)
};

// A texture that cameras draw into, and nobody else: setting its pixels throws InvalidOperationError.
class RenderTexture : public Texture {
public:
    RenderTexture() : RenderTexture(256, 256) {}
    RenderTexture(int width, int height, int samples = 1);
    ~RenderTexture() override;
    RenderTexture* Copy() const override;

    const Bytes& Content() const override;
    int ContentVersion() const override { return drawings; }
    unsigned NativeHandle() const override;
    // Makes it the target of everything drawn from now on; null is the screen. Answers the one before.
    static Ref<RenderTexture> SetActive(Ref<RenderTexture> target);
    static Ref<RenderTexture> Active();
    // Copies a part of the active target's content into a texture of that size.
    static void ReadPixels(Texture& into, int x, int y, int width, int height);

    // For drawing only.
    void Bind();
    void BindForReading();
    int Samples() const { return samples; }

private:
    void Create();
    void Resolve() const;
    int samples;
    unsigned frame = 0, drawnFrame = 0, drawnBuffer = 0;
    int drawings = 0;
    mutable bool isResolved = true;
    DESCRIBE(RenderTexture, Texture)
};

}

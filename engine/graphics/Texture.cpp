#include "engine/graphics/Texture.h"

#include <algorithm>
#include <png.h>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Device.h"
#include "engine/media/Codecs.h"

namespace Engine {

DESCRIBED(Texture)
DESCRIBED(RenderTexture)

Texture::Texture(int width, int height, TextureFormat format, bool hasMipMaps)
    : width(std::max(width, 1)), height(std::max(height, 1)), format(format), hasMipMaps(hasMipMaps) {
    content.resize(std::size_t(this->width) * this->height * (format == TextureFormat::Alpha8 ? 1 : 4));
}

Texture::~Texture() {
    if (Device::isRunning && handle && !isForeign) glDeleteTextures(1, &handle);
}

Texture* Texture::Copy() const {
    auto* copy = new Texture(width, height, format, hasMipMaps);
    copy->filter = filter;
    copy->wrap = wrap;
    if (isForeign) {
        copy->handle = handle;
        copy->isForeign = true;
    } else {
        copy->content = Content();
        copy->isOpaque = isOpaque;
    }
    return copy;
}

// Of the kind that most pictures are: where the processor draws, a shader is compiled anew for every other kind.
static Ref<Texture> MakePlain(Color32 color, const char* name) {
    auto texture = Make<Texture>(5, 5, TextureFormat::Rgba32, true);
    texture->SetPixels(std::vector<Color32>(25, color));
    texture->SetName(name);
    return texture;
}
Ref<Texture> Texture::Black() {
    static Ref<Texture> black = MakePlain({0, 0, 0, 255}, "black");
    return black;
}
Ref<Texture> Texture::White() {
    static Ref<Texture> white = MakePlain({255, 255, 255, 255}, "white");
    return white;
}

Ref<Texture> Texture::OverNative(unsigned handle, int width, int height) {
    auto texture = Make<Texture>(1, 1);
    texture->width = width;
    texture->height = height;
    texture->SetNativeHandle(handle);
    return texture;
}

void Texture::SetNativeHandle(unsigned value) {
    if (Device::isRunning && handle && !isForeign) glDeleteTextures(1, &handle);
    handle = value;
    isForeign = true;
    content.clear();
    packed.clear();
    isOnDeviceAlone = isOpaque = false;
}

static bool IsPng(std::span<const std::uint8_t> file) { return file.size() > 8 && png_sig_cmp(file.data(), 0, 8) == 0; }

// Without its pixels when only the size is asked for.
static DecodedPicture DecodePng(std::span<const std::uint8_t> file, bool hasPixels = true) {
    png_image image{.version = PNG_IMAGE_VERSION};
    std::unique_ptr<png_image, decltype(&png_image_free)> guard(&image, &png_image_free);
    // A small file can't ask for all the memory there is.
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size()) ||
        std::max(image.width, image.height) > LargestSide || image.width * image.height > MostPixels)
        return {};
    if (!hasPixels) return {int(image.width), int(image.height), {}};
    image.format = PNG_FORMAT_RGBA;
    Bytes pixels(std::size_t(image.width) * image.height * 4);
    int rowsFromBottom = -static_cast<int>(image.width) * 4;
    if (!png_image_finish_read(&image, nullptr, pixels.data(), rowsFromBottom, nullptr)) return {};
    return {int(image.width), int(image.height), std::move(pixels)};
}

bool Texture::Decode(std::span<const std::uint8_t> file) {
    DecodedPicture picture = IsPng(file) ? DecodePng(file) : Codecs::Get().decodeJpeg(file);
    if (picture.pixels.empty()) return false;
    if (isForeign) {
        handle = 0;
        isForeign = false;
    }
    width = picture.width;
    height = picture.height;
    Keep(std::move(picture.pixels));
    return true;
}

bool Texture::DecodeLater(Bytes file) {
    if (!IsPng(file)) return Decode(file);
    DecodedPicture picture = DecodePng(file, false);
    if (!picture.width) return false;
    SetNativeHandle(0);
    isForeign = false;
    width = picture.width;
    height = picture.height;
    format = TextureFormat::Rgba32;
    packed = std::move(file);
    version++;
    return true;
}

static bool HasNoGaps(const Bytes& pixels) {
    std::uint8_t alpha = 255;
    for (std::size_t i = 3; i < pixels.size(); i += 4) alpha &= pixels[i];
    return alpha == 255;
}

void Texture::Unpack() const {
    if (packed.empty()) return;
    content = DecodePng(std::exchange(packed, {})).pixels;
    if (content.empty()) {
        Log::Warning("The picture '" + Name() + "' is damaged.");
        content.resize(std::size_t(width) * height * 4);
    }
    isOpaque = HasNoGaps(content);
}

Bytes Texture::EncodePng() const {
    auto pixels = Pixels();
    std::vector<Color32> rows;
    for (int y = height - 1; y >= 0; y--)
        rows.insert(rows.end(), pixels.begin() + std::size_t(y) * width, pixels.begin() + std::size_t(y + 1) * width);
    Bytes file;
    auto write = [](void* target, void* data, int size) {
        auto* bytes = static_cast<std::uint8_t*>(data);
        static_cast<Bytes*>(target)->insert(static_cast<Bytes*>(target)->end(), bytes, bytes + size);
    };
    if (!stbi_write_png_to_func(write, &file, width, height, 4, rows.data(), width * 4)) return {};
    return file;
}

const Bytes& Texture::Content() const {
    Unpack();
    if (!std::exchange(isOnDeviceAlone, false)) return content;
    GLint before = 0;
    GLuint frame = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
    content.resize(std::size_t(width) * height * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, content.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(before));
    glDeleteFramebuffers(1, &frame);
    if (format != TextureFormat::Alpha8) return content;
    for (std::size_t i = 0; i < content.size() / 4; i++) content[i] = content[i * 4];
    content.resize(content.size() / 4);
    return content;
}

std::vector<Color32> Texture::Pixels() const {
    Content();
    std::vector<Color32> pixels(std::size_t(width) * height);
    if (content.size() == pixels.size() * 4)
        std::copy_n(content.data(), content.size(), reinterpret_cast<std::uint8_t*>(pixels.data()));
    else if (content.size() == pixels.size())
        std::transform(content.begin(), content.end(), pixels.begin(), [](std::uint8_t a) {
            return Color32{255, 255, 255, a};
        });
    return pixels;
}

Color32 Texture::Pixel(int x, int y) const {
    if (Content().size() != std::size_t(width) * height * 4) return {};
    const std::uint8_t* pixel =
        &content[(std::size_t(std::clamp(y, 0, height - 1)) * width + std::clamp(x, 0, width - 1)) * 4];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

void Texture::SetPixels(std::span<const Color32> pixels) {
    if (pixels.size() != std::size_t(width) * height)
        throw ArgumentError("There must be one colour for each pixel.", "pixels");
    auto* bytes = reinterpret_cast<const std::uint8_t*>(pixels.data());
    Keep({bytes, bytes + pixels.size_bytes()});
}

void Texture::Keep(Bytes pixels) {
    if (dynamic_cast<RenderTexture*>(this)) throw InvalidOperationError("Only cameras draw into this texture.");
    format = TextureFormat::Rgba32;
    content = std::move(pixels);
    packed.clear();
    isOpaque = HasNoGaps(content);
    isOnDeviceAlone = false;
    version++;
}

void Texture::SetCoverage(Bytes coverage) {
    if (coverage.size() != std::size_t(width) * height)
        throw ArgumentError("There must be one value for each pixel.", "coverage");
    format = TextureFormat::Alpha8;
    content = std::move(coverage);
    packed.clear();
    isOpaque = false;
    isOnDeviceAlone = false;
    version++;
}

// Nobody tells when something is drawn into a texture that isn't ours.
int Texture::ContentVersion() const { return isForeign ? Time::Frame() : version; }

// A picture of half the size, each of whose pixels is the mean of four. The driver would first compile programs for it.
static Bytes Halve(const Bytes& pixels, int width, int height, int channels) {
    int halfWidth = std::max(width / 2, 1), halfHeight = std::max(height / 2, 1);
    std::size_t right = width > 1 ? channels : 0, below = height > 1 ? std::size_t(width) * channels : 0;
    Bytes half(std::size_t(halfWidth) * halfHeight * channels);
    std::uint8_t* to = half.data();
    for (int y = 0; y < halfHeight; y++)
        for (int x = 0; x < halfWidth; x++) {
            const std::uint8_t* from = &pixels[(std::size_t(y) * 2 * width + x * 2) * channels];
            for (int i = 0; i < channels; i++, from++)
                *to++ = static_cast<std::uint8_t>((from[0] + from[right] + from[below] + from[right + below] + 2) / 4);
        }
    return half;
}

unsigned Texture::NativeHandle() const {
    if (!Device::isRunning || isForeign) return handle;
    if (!handle) glGenTextures(1, &handle);
    if (versionOnDevice == version) return handle;
    Unpack();
    bool isFirst = std::exchange(versionOnDevice, version) < 0, isCoverage = format == TextureFormat::Alpha8;
    glBindTexture(GL_TEXTURE_2D, handle);
    if (!isOnDeviceAlone) {
        Device::textureUploads++;
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        auto upload = [&](int level, int levelWidth, int levelHeight, const Bytes& pixels) {
            glTexImage2D(GL_TEXTURE_2D, level, isCoverage ? GL_R8 : GL_RGBA8, levelWidth, levelHeight, 0,
                isCoverage ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, pixels.empty() ? nullptr : pixels.data());
        };
        upload(0, width, height, content);
        if (hasMipMaps) {
            Bytes smaller;
            for (int level = 1, w = width, h = height; w > 1 || h > 1; level++) {
                smaller = Halve(level == 1 ? content : smaller, w, h, isCoverage ? 1 : 4);
                w = std::max(w / 2, 1);
                h = std::max(h / 2, 1);
                upload(level, w, h, smaller);
            }
        }
        // Most pictures never change again.
        if (isFirst && !content.empty()) {
            Bytes().swap(content);
            isOnDeviceAlone = true;
        }
    }
    // Coverage reads as white with that opacity.
    const GLint swizzle[] = {isCoverage ? GL_ONE : GL_RED, isCoverage ? GL_ONE : GL_GREEN,
        isCoverage ? GL_ONE : GL_BLUE, isCoverage ? GL_RED : GL_ALPHA};
    const GLenum targets[] = {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A};
    for (int i = 0; i < 4; i++) glTexParameteri(GL_TEXTURE_2D, targets[i], swizzle[i]);
    GLint magnify = filter == FilterMode::Point ? GL_NEAREST : GL_LINEAR;
    GLint around = wrap == WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipMaps ? GL_LINEAR_MIPMAP_LINEAR : magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, around);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, around);
    return handle;
}

}

/*
 * Keeps a texture that can be drawn on, with its device objects made at first need. With several
 * samples the drawing goes to a separate buffer, and Resolve brings it into the texture before
 * anyone reads it. Bind marks the texture as outdated and NativeHandle brings it up to date, so
 * readers must go through NativeHandle. Since all this may happen in the middle of another
 * drawing, Create and Resolve put the earlier framebuffer and scissor test back.
 */
#include <algorithm>

#include "engine/graphics/Device.h"
#include "engine/graphics/Graphics.h"

namespace Engine {

static Ref<RenderTexture> active;

RenderTexture::RenderTexture(int width, int height, int samples) : samples(samples) {
    // The device can't draw on a texture without pixels, so each side has at least one.
    this->width = std::max(width, 1);
    this->height = std::max(height, 1);
}

// Without a frame nothing was created, and the second frame and its buffer exist only with several
// samples.
RenderTexture::~RenderTexture() {
    if (!Device::isRunning || !frame) return;
    glDeleteFramebuffers(1, &frame);
    if (!drawnFrame) return;
    glDeleteFramebuffers(1, &drawnFrame);
    glDeleteRenderbuffers(1, &drawnBuffer);
}

RenderTexture* RenderTexture::Copy() const {
    auto* copy = new RenderTexture(width, height, samples);
    Graphics::Blit(const_cast<RenderTexture*>(this), copy, *Make<Material>("Copy"));
    return copy;
}

// What cameras draw lies on the device alone.
const Bytes& RenderTexture::Content() const {
    // Asking for the handle also creates and resolves, so the texture is up to date before its
    // content is read.
    isOnDeviceAlone = NativeHandle() != 0;
    return Texture::Content();
}

void RenderTexture::Create() {
    if (frame || !Device::isRunning) return;
    // Perhaps something is being drawn that shows this texture.
    GLint before = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
    GLboolean isClipped = glIsEnabled(GL_SCISSOR_TEST);
    // The scissor test would limit the clearing below to a part and leave the rest undefined.
    glDisable(GL_SCISSOR_TEST);
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum size : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, size, Filter() == FilterMode::Point ? GL_NEAREST : GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
    // A texture here holds one sample a pixel, so the several samples need a renderbuffer with a
    // frame of its own.
    if (samples > 1) {
        glGenRenderbuffers(1, &drawnBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, drawnBuffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glGenFramebuffers(1, &drawnFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, drawnBuffer);
    }
    glClearColor(0, 0, 0, 0);
    // Clears the frame bound last, which is the one that gets drawn on.
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
    if (isClipped) glEnable(GL_SCISSOR_TEST);
}

void RenderTexture::Bind() {
    Create();
    glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame ? drawnFrame : frame);
    Device::targetWidth = width;
    Device::targetHeight = height;
    // With one sample the drawing lands in the texture itself and there is nothing to resolve.
    isResolved = !drawnFrame;
    drawings++;
}

void RenderTexture::BindForReading() {
    // Called for what it does, not for the handle: it creates the frame and resolves into it.
    NativeHandle();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
}

void RenderTexture::Resolve() const {
    if (isResolved) return;
    // Set first, and corrected at the end if this target is still the one being drawn on.
    isResolved = true;
    GLint before = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
    GLboolean isClipped = glIsEnabled(GL_SCISSOR_TEST);
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawnFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    // Resolving several samples needs equal areas on both sides, and the scissor test would clip
    // it too.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
    if (isClipped) glEnable(GL_SCISSOR_TEST);
    // More may be drawn before the next look at it.
    isResolved = before != static_cast<GLint>(drawnFrame);
}

unsigned RenderTexture::NativeHandle() const {
    if (!Device::isRunning) return 0;
    const_cast<RenderTexture*>(this)->Create();
    Resolve();
    return handle;
}

Ref<RenderTexture> RenderTexture::Active() { return active; }

// Returns the target before, so that a caller can set it back. An empty target is remembered but
// binds nothing, so the framebuffer stays as it was.
Ref<RenderTexture> RenderTexture::SetActive(Ref<RenderTexture> target) {
    auto before = active;
    active = target;
    if (Device::isRunning && active) active->Bind();
    return before;
}

void RenderTexture::ReadPixels(Texture& into, int x, int y, int width, int height) {
    if (!Device::isRunning || !active) return;
    x = std::clamp(x, 0, active->width);
    y = std::clamp(y, 0, active->height);
    // Cuts the part to the target: 20 pixels from x 90 in a target 100 wide become 10. The texture
    // must have this cut size, not the one asked for.
    width = std::min(width, active->width - x);
    height = std::min(height, active->height - y);
    if (width <= 0 || height <= 0) return;
    active->BindForReading();
    std::vector<Color32> pixels(std::size_t(width) * height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Reading moved the read binding to the resolved frame. Binding again comes before the size
    // check, so the target is ready for drawing even if that throws.
    active->Bind();
    if (into.Width() != width || into.Height() != height)
        throw ArgumentError("The texture must have the size of the part.", "into");
    into.SetPixels(pixels);
}

}

#include "engine/graphics/SmoothLayer.h"

namespace Engine {

void SmoothLayer::Begin(int newWidth, int newHeight) {
    if (!drawnFrame) {
        glGenFramebuffers(1, &drawnFrame);
        glGenRenderbuffers(1, &drawnBuffer);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame);
    if (width == newWidth && height == newHeight) return;
    width = newWidth, height = newHeight;
    constexpr int samples = 4;
    glBindRenderbuffer(GL_RENDERBUFFER, drawnBuffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, drawnBuffer);
    sheet = Make<RenderTexture>(width, height);
}

static void Join(GLuint from, RenderTexture& into, int left, int bottom, int right, int top) {
    glDisable(GL_SCISSOR_TEST);
    into.Bind();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
}

Ref<Texture> SmoothLayer::End(int left, int bottom, int right, int top) {
    Join(drawnFrame, *sheet, left, bottom, right, top);
    return sheet;
}

Ref<Texture> SmoothLayer::Cut(int cutWidth, int cutHeight) {
    auto picture = Make<RenderTexture>(cutWidth, cutHeight);
    Join(drawnFrame, *picture, 0, 0, cutWidth, cutHeight);
    return picture;
}

}

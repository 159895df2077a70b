#include "engine/graphics/SmoothLayer.h"

namespace Engine {

void SmoothLayer::Begin(int newWidth, int newHeight) {
    if (!drawnFrame) {
        glGenFramebuffers(1, &drawnFrame);
        glGenFramebuffers(1, &frame);
        glGenRenderbuffers(1, &drawnBuffer);
        glGenTextures(1, &texture);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame);
    if (width == newWidth && height == newHeight) return;
    width = newWidth, height = newHeight;
    constexpr int samples = 4;
    glBindRenderbuffer(GL_RENDERBUFFER, drawnBuffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, drawnBuffer);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame);
    result = Texture::OverNative(texture, width, height);
}

Ref<Texture> SmoothLayer::End(int left, int bottom, int right, int top) {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawnFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    return result;
}

}

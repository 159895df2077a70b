#include "engine/graphics/SmoothLayer.h"

namespace Engine {

void SmoothLayer::Begin(int newWidth, int newHeight) {
    if (!drawnFrame) {
        glGenFramebuffers(1, &drawnFrame);
        glGenRenderbuffers(1, &drawnBuffer);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, drawnFrame);
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    constexpr int samples = 4;
    glBindRenderbuffer(GL_RENDERBUFFER, drawnBuffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, drawnBuffer);
    sheet = Make<RenderTexture>(width, height);
    sheet->SetFilter(FilterMode::Point);
}

// Clearing a part would leave some samples of its edge as they were, and the whole costs less.
void SmoothLayer::Clear() {
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
}

Ref<Texture> SmoothLayer::End(int usedWidth, int usedHeight) {
    glDisable(GL_SCISSOR_TEST);
    sheet->Bind();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawnFrame);
    glBlitFramebuffer(0, 0, usedWidth, usedHeight, 0, 0, usedWidth, usedHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    return sheet;
}

}

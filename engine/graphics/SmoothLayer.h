// For engine/graphics/ alone.
#pragma once

#include <GLES3/gl3.h>

#include "engine/graphics/Material.h"

namespace Engine {

// A strip on which triangles are drawn with several samples a pixel, so that their edges are smooth. The target itself
// then needs only one, which costs far less where the processor draws. What is higher than the strip is drawn strip by
// strip, which saves memory.
class SmoothLayer {
public:
    // What is drawn from now on goes to the strip. The scissor chooses the part that is used.
    void Begin(int width, int height);
    void Clear();
    // Joins the samples of its lower left corner. The answer holds until the next call.
    Ref<Texture> End(int width, int height);

private:
    int width = 0, height = 0;
    GLuint drawnFrame = 0, drawnBuffer = 0;
    Ref<RenderTexture> sheet;
};

}

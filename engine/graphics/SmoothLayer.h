// For engine/graphics/ alone.
#pragma once

#include <GLES3/gl3.h>

#include "engine/graphics/Material.h"

namespace Engine {

// A sheet of a target's size on which triangles are drawn with several samples a pixel, so that their edges are smooth.
// The target itself then needs only one, which costs far less where the processor draws.
class SmoothLayer {
public:
    // What is drawn from now on goes to the sheet. The scissor chooses the part that is used.
    void Begin(int width, int height);
    // Joins the samples of that part.
    Ref<Texture> End(int left, int bottom, int right, int top);
    // Joins those of the lower left corner in a picture of its own.
    Ref<Texture> Cut(int width, int height);

private:
    int width = 0, height = 0;
    GLuint drawnFrame = 0, drawnBuffer = 0;
    Ref<RenderTexture> sheet;
};

}

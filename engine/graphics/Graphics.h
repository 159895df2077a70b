#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

// The graphics device: one context, used by the main thread alone.
namespace Engine::Graphics {

// Takes over the context that is current on this thread. Nothing is drawn, and drawing calls do nothing, before that.
void Start();
bool IsRunning();

// Draws what has changed for every enabled camera; the frame loop does it when the frame is drawn.
void DrawFrame();
// Changes whenever something is drawn on the screen.
int ScreenVersion();
// Off, the frame loop draws nothing, for tests that only look now and then.
void SetDrawsFrames(bool value);
// Brings the drawn frame into the window's own buffer, or only what has changed if the last one is still there.
void Present(int windowWidth, int windowHeight, bool isOldPictureThere);
// The size in which the screen is really drawn.
void SetScreenPixels(int width, int height);
Vector2 ScreenPixels();

// The drawn frame as a texture, for screenshots.
Ref<Texture> Screenshot();
// The same for showing it again: nobody waits until its pixels have come from the device.
Ref<Texture> CopyFrame();

// Draws into the active target at once.
void DrawNow(const Mesh& mesh, const Matrix& worldToClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values = nullptr);
void Clear(Color color);
// Fills a target with a material that reads `source` as its main texture.
void Blit(Ref<Texture> source, Ref<RenderTexture> target, const Material& material);

// What the last frame is made of and what it cost. What looks like the frame before isn't drawn again.
struct Statistics {
    int drawCalls = 0, meshUploads = 0, textureUploads = 0;
};
const Statistics& LastFrame();

}

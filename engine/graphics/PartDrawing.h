// For engine/graphics/ alone.
#pragma once

#include <functional>
#include <span>

#include "engine/graphics/CameraList.h"

namespace Engine {

// Draws what a camera sees of a part of its target, which is bound.
class PartDrawing {
public:
    // Smooth edges cost several samples a pixel.
    PartDrawing(RenderTexture& target, const Camera& camera, const CameraList& list, const Rect& view,
        const PixelArea& part, bool isSmooth)
        : target(target), camera(camera), list(list), view(view), part(part), isSmooth(isSmooth) {}

    void Run();
    // The first smooth edges take the driver long, so it gets ready for them while a picture stands still.
    static void PrepareEdges(const RenderTexture& target);

private:
    void ChooseSeen();
    bool IsSmoothed(const ListedItem& listed) const;
    void Draw(const ListedItem& listed);
    void DrawSmoothed(std::span<const ListedItem* const> together);
    // Draws an area with several samples a pixel and lays the result over the same area of a target.
    void DrawStrips(RenderTexture& into, const PixelArea& area, Vector2 viewCorner, const std::function<void()>& draw);
    // A picture that is drawn once and then only laid where it belongs, at whole pixels.
    bool MovesWhole(const ListedItem& listed) const;
    void DrawKept(const ListedItem& listed);
    // Lays pixels over those of a target.
    void Lay(RenderTexture& into, const Ref<Texture>& picture, Vector2 corner, const PixelArea& area);
    void SetView(Vector2 corner);
    void SetScissor(const PixelArea& area);

    RenderTexture& target;
    const Camera& camera;
    const CameraList& list;
    const Rect& view;
    PixelArea part;
    bool isSmooth;
    glm::ivec2 origin{0}; // of the pixels that are drawn on, in the target
    std::vector<const ListedItem*> seen;
    int firstIndex = 0; // of the lowest thing, without the plain colour at its bottom
};

}

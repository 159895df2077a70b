// For engine/graphics/ alone.
#pragma once

#include <functional>
#include <span>

#include "engine/graphics/Cover.h"
#include "engine/graphics/KeptPictures.h"

namespace Engine {

// Draws what a camera sees of a part of its target.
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
    // One of the list's things, without what lies under something opaque.
    struct Seen {
        struct Piece {
            int firstIndex, lastIndex;
            std::vector<PixelArea> areas;
            std::vector<PixelArea> plain{}; // that have nothing but the colour
            Color color{};
            bool isWhole = false;
        };
        void Add(Piece piece, const PixelArea& whole);
        const ListedItem* listed;
        PixelArea area;
        std::vector<Piece> pieces{}; // the highest first
        KeptPicture kept{};          // that shows all of it
        glm::ivec2 corner{0};        // of that in the target
    };
    void ChooseSeen();
    bool IsSmoothed(const ListedItem& listed) const;
    void Draw(const Seen& thing);
    void DrawSmoothed(std::span<const Seen> together);
    // Draws an area with several samples a pixel and lays the result over the same area of a target.
    void DrawStrips(RenderTexture& into, const PixelArea& area, Vector2 viewCorner, const std::function<void()>& draw);
    // What moves whole is drawn once and then only laid where it belongs, at whole pixels. False for everything else.
    bool Keep(Seen& thing);
    // Lays pixels over those of a target.
    void Lay(RenderTexture& into, const Ref<Texture>& picture, glm::ivec2 corner, std::span<const PixelArea> areas);
    void SetView(Vector2 corner);
    void SetScissor(const PixelArea& area);
    void Fill(const PixelArea& area, Color color);

    RenderTexture& target;
    const Camera& camera;
    const CameraList& list;
    const Rect& view;
    PixelArea part;
    bool isSmooth;
    glm::ivec2 origin{0};   // of the pixels that are drawn on, in the target
    std::vector<Seen> seen; // the lowest first
    Cover cover;
};

}

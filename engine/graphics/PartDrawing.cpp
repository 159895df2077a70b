/*
 * Draws one part of a target while touching as few pixels as it can. Run first has the list walked
 * from front to back, noting what each thing still shows and covering what is opaque, and then
 * draws the rest from back to front. Shapes with hard edges go through a shared layer in strips,
 * and those that look the same wherever they lie are kept as pictures and only laid down. `origin`
 * ties this together: it is the target's pixel at which the layer begins, and SetView and
 * SetScissor subtract it.
 */
#include "engine/graphics/PartDrawing.h"

#include <algorithm>
#include <limits>

#include "engine/graphics/Device.h"
#include "engine/graphics/KeptPictures.h"
#include "engine/graphics/Look.h"
#include "engine/graphics/SmoothLayer.h"

namespace Engine {

// There is one layer for all drawing, so a strip must be ended before another begins; strips can't
// be nested.
static SmoothLayer layer;

// Reads the pixels back from the target, so Keep asks this only for a picture it has just drawn.
static bool IsOpaque(RenderTexture& picture, const PixelArea& area) {
    Texture inside(area.right - area.left, area.top - area.bottom);
    auto before = RenderTexture::SetActive(&picture);
    RenderTexture::ReadPixels(inside, area.left, area.bottom, inside.Width(), inside.Height());
    RenderTexture::SetActive(before);
    return inside.IsOpaque();
}

// Pixels are drawn in squares of four, which must stay the same ones.
static int StripHeight(const RenderTexture& target) { return (target.Height() / 4 + 2) & ~1; }

void PartDrawing::Run() {
    glEnable(GL_SCISSOR_TEST);
    ChooseSeen();
    // Bound only now, because choosing may draw new pictures into targets of their own.
    target.Bind();
    SetView({view.x, view.y});
    // By now the cover knows all opaque pixels, so the background is cleared only where it can
    // still show.
    if (camera.Clears() == ClearMode::Color) Fill(cover.Seen(part), camera.ClearColor());
    for (std::size_t i = 0; i < seen.size();) {
        if (seen[i].kept.texture) {
            Lay(target, seen[i].kept.texture, seen[i].corner, seen[i].pieces[0].areas);
            i++;
        } else if (!IsSmoothed(*seen[i].listed)) {
            Draw(seen[i++]);
        } else {
            // All that follow each other share a layer.
            std::size_t first = i;
            while (i < seen.size() && !seen[i].kept.texture && IsSmoothed(*seen[i].listed)) i++;
            // Only direct neighbours may share a layer: something drawn between them would
            // otherwise change its place in the order.
            DrawSmoothed({&seen[first], i - first});
        }
    }
    glDisable(GL_SCISSOR_TEST);
}

// Goes from the topmost item down, since what lies in front decides what is seen of the things
// behind it.
void PartDrawing::ChooseSeen() {
    constexpr int all = std::numeric_limits<int>::max();
    for (std::size_t number = list.Items().size(); number-- > 0;) {
        const ListedItem& listed = list.Items()[number];
        Seen thing{&listed, cover.Seen(listed.area.Common(part))};
        if (thing.area.IsEmpty()) continue;
        const auto& parts = listed.item.parts;
        if (Keep(thing)) {
            auto inTarget = [&](const PixelArea& area) { return area.MovedBy(thing.corner).Common(thing.area); };
            const Texture& picture = *thing.kept.texture;
            // The areas are taken before the picture's own opaque pixels are covered, or it would
            // hide itself.
            thing.pieces = {{0, all, cover.Uncovered(inTarget({0, 0, picture.Width(), picture.Height()}))}};
            cover.Add(inTarget(thing.kept.opaque));
        } else if (parts.empty()) {
            // Without parts nothing is known to be opaque, so the item is drawn in one piece and
            // covers nothing. Draw cuts `all` down to the real number of indices.
            thing.pieces = {{0, all, {thing.area}}};
        }
        for (std::size_t i = parts.size(); i-- > 0;) {
            PixelArea area = list.ToPixels(parts[i].area).Common(thing.area);
            // A part begins where the one before it ends: with last indices 6 and 18 the second
            // piece runs from 6 to 18.
            Seen::Piece piece{i > 0 ? parts[i - 1].lastIndex : 0, parts[i].lastIndex, cover.Uncovered(area)};
            bool isPlain = parts[i].color.a > 0;
            for (const PixelArea& opaque : list.OpaquePixels(listed.item, parts[i])) {
                PixelArea inside = cover.Seen(opaque.Common(thing.area));
                // What goes into `plain` is filled by clearing, without the shape's triangles. A
                // part whose colour has alpha 0 covers as well but isn't filled this way.
                if (cover.Add(inside) && isPlain) piece.plain.push_back(inside);
            }
            // A plain colour needs its shape at the edges only.
            if (!piece.plain.empty()) piece.areas = cover.Uncovered(area);
            piece.color = parts[i].color;
            thing.Add(std::move(piece), area);
        }
        if (!thing.pieces.empty()) seen.push_back(std::move(thing));
    }
    // Drawing needs the opposite order, the hindmost first.
    std::reverse(seen.begin(), seen.end());
}

void PartDrawing::Seen::Add(Piece piece, const PixelArea& whole) {
    if (piece.areas.empty() && piece.plain.empty()) return;
    // `areas[0]` exists here: with `plain` empty, the test above has ruled out empty areas.
    piece.isWhole = piece.plain.empty() && piece.areas[0] == whole;
    // Neighbours that are seen whole are drawn together.
    if (piece.isWhole && !pieces.empty() && pieces.back().isWhole) {
        // Parts arrive from last to first, so the joined piece grows downwards: 18 to 30 and then
        // 6 to 18 become 6 to 30.
        pieces.back().firstIndex = piece.firstIndex;
        pieces.back().areas[0].Include(whole);
    } else {
        pieces.push_back(std::move(piece));
    }
}

// A shader without a usable program counts as not smoothed.
bool PartDrawing::IsSmoothed(const ListedItem& listed) const {
    ShaderProgram* program = Device::Prepare(*listed.item.material);
    return program && program->hasHardEdges && isSmooth &&
        listed.item.material->GetShader()->Blend() != BlendMode::None;
}

// Pieces were gathered from front to back and are therefore drawn in reverse. One preparation
// serves them all, since Fill changes only the scissor and the clear colour.
void PartDrawing::Draw(const Seen& thing) {
    const DrawItem& item = thing.listed->item;
    int count = Device::PrepareDrawing(*item.mesh, list.ToClip(), item.matrix, *item.material, item.values);
    for (auto piece = thing.pieces.rbegin(); piece != thing.pieces.rend(); ++piece) {
        for (const PixelArea& area : piece->plain) Fill(area, piece->color);
        for (const PixelArea& area : piece->areas) {
            SetScissor(area);
            Device::DrawIndices(piece->firstIndex, std::min(piece->lastIndex, count));
        }
    }
}

// The strips span all the things together, while Draw still limits each to its own areas.
void PartDrawing::DrawSmoothed(std::span<const Seen> together) {
    PixelArea area;
    for (const Seen& thing : together) area.Include(thing.area);
    DrawStrips(target, area, {view.x, view.y}, [&] {
        for (const Seen& thing : together) Draw(thing);
    });
}

void PartDrawing::DrawStrips(
    RenderTexture& into, const PixelArea& area, Vector2 viewCorner, const std::function<void()>& draw) {
    // A target 1080 high gives (270 + 2) & ~1 = 272, so its whole height takes four strips, from
    // rows 0, 272, 544 and 816.
    int height = StripHeight(target);
    // Begins on an even row to keep the squares in place: an area from row 5 starts at 4, and the
    // strip's scissor leaves out row 4.
    for (int row = area.bottom & ~1; row < area.top; row += height) {
        PixelArea strip{area.left, std::max(row, area.bottom), area.right, std::min(row + height, area.top)};
        layer.Begin(target.Width(), height);
        // Must be set before SetView and SetScissor, which both count from it.
        origin = {strip.left & ~1, row};
        SetView(viewCorner);
        layer.Clear();
        SetScissor(strip);
        draw();
        Ref<Texture> sheet = layer.End(strip.right - origin.x, strip.top - origin.y);
        // The layer's corner is handed to Lay while `origin` goes back to zero, because Lay sets
        // its scissor in the target's own pixels.
        Lay(into, sheet, std::exchange(origin, {0, 0}), {&strip, 1});
    }
}

// Finds or draws a picture of the thing and returns whether it has one. Otherwise the thing is
// left to be drawn in the usual way.
bool PartDrawing::Keep(Seen& thing) {
    const DrawItem& item = thing.listed->item;
    if (!IsSmoothed(*thing.listed) || !Device::Prepare(*item.material)->movesWhole || !camera.IsOrthographic())
        return false;
    Matrix toClip = list.ToClip() * item.matrix;
    const Bounds& bounds = item.mesh->GetBounds();
    Vector2 low(1e9f), high(-1e9f), half = view.Size() * 0.5f;
    for (Vector2 corner : {Vector2(bounds.min), Vector2(bounds.max), Vector2(bounds.min.x, bounds.max.y),
             Vector2(bounds.max.x, bounds.min.y)}) {
        Vector2 place = (Vector2(toClip * Vector4(corner, 0, 1)) + 1.0f) * half;
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    // A width of 100 becomes 102, with one pixel of margin on each side. The 0.01 keeps a rounding
    // error from adding another pixel.
    Vector2 size = glm::ceil(high - low - 0.01f) + 2.0f;
    if (size.x > float(target.Width()) || size.y > float(target.Height())) return false;
    // Pictures lie on whole pixels: a left edge at 240.3 puts the corner at 239, so the margin
    // ends at 240.
    thing.corner = glm::ivec2(glm::round(low)) - 1 + glm::ivec2(view.x, view.y);

    LookNumber look;
    // Scale and rotation in pixels count, but the position is left out; that lets the same shape
    // elsewhere find this picture.
    look.Add(size).Add(Vector2(toClip[0]) * half).Add(Vector2(toClip[1]) * half);
    look.Add(item.mesh->InstanceId()).Add(item.mesh->Version());
    Device::Look(*item.material, item.values, [&](const auto& value) { look.Add(value); });
    static KeptPictures pictures;
    thing.kept = pictures.Find(look.Get());
    if (thing.kept.texture) return true;
    auto drawn = Make<RenderTexture>(int(size.x), int(size.y));
    drawn->SetFilter(FilterMode::Point);
    Matrix moved = list.ToClip();
    // Shifts the lowest corner to pixel 1, just inside the margin. The shift is made in clip
    // space, where half the view's size in pixels is one unit.
    moved[3] += Vector4((1.0f - low) / half, 0, 0);
    PixelArea all{0, 0, int(size.x), int(size.y)};
    DrawStrips(*drawn, all, {0, 0}, [&] { Device::Draw(*item.mesh, moved, item.matrix, *item.material, item.values); });
    // The pixels at its edge may be covered in part.
    PixelArea inside{1, 1, int(high.x - low.x + 0.01f) + 1, int(high.y - low.y + 0.01f) + 1};
    // One pixel inside that isn't opaque is enough for the picture to cover nothing.
    thing.kept = {drawn, IsOpaque(*drawn, inside) ? inside : PixelArea{}};
    // The store holds at most two targets' worth of pixels. A picture that drops out of it stays
    // alive here through `thing.kept`.
    pictures.Keep(look.Get(), thing.kept, 2 * target.Width() * target.Height());
    return true;
}

void PartDrawing::Lay(
    RenderTexture& into, const Ref<Texture>& picture, glm::ivec2 corner, std::span<const PixelArea> areas) {
    static Ref<Material> over = Make<Material>("Layer");
    // The material is shared by all calls, so its picture and area must be set anew each time
    // before drawing.
    over->SetMainTexture(picture);
    over->SetVector("_Area", {corner, picture->Width(), picture->Height()});
    into.Bind();
    glViewport(0, 0, into.Width(), into.Height());
    int count = Device::PrepareDrawing(*Device::WholeTarget(), Matrix(1), Matrix(1), *over);
    for (const PixelArea& area : areas) {
        SetScissor(area);
        Device::DrawIndices(0, count);
    }
    // Puts back the part's viewport, which the drawing after this relies on.
    SetView({view.x, view.y});
}

// Only the corner moves, not the size: a view at x = 100 with the layer beginning at 96 starts at
// 4.
void PartDrawing::SetView(Vector2 corner) {
    glViewport(int(corner.x) - origin.x, int(corner.y) - origin.y, int(view.width), int(view.height));
}

// Clearing ignores the viewport and blending but keeps to the scissor, so the scissor test must be
// on, as it is during Run.
void PartDrawing::Fill(const PixelArea& area, Color color) {
    if (area.IsEmpty()) return;
    SetScissor(area);
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

// OpenGL refuses negative sizes, so an inverted area becomes an empty one, in which nothing is
// drawn.
void PartDrawing::SetScissor(const PixelArea& area) {
    glScissor(area.left - origin.x, area.bottom - origin.y, std::max(area.right - area.left, 0),
        std::max(area.top - area.bottom, 0));
}

// Puts the layer through one empty round at the size that strips use. This happens once in the
// whole program; later calls return at once, whatever their target.
void PartDrawing::PrepareEdges(const RenderTexture& target) {
    static bool isReady = false;
    if (std::exchange(isReady, true)) return;
    layer.Begin(target.Width(), StripHeight(target));
    layer.Clear();
    layer.End(target.Width(), StripHeight(target));
    glDisable(GL_SCISSOR_TEST);
}

}

#include "engine/graphics/PartDrawing.h"

#include <array>
#include <optional>

#include "engine/graphics/Device.h"
#include "engine/graphics/KeptPictures.h"
#include "engine/graphics/Look.h"
#include "engine/graphics/SmoothLayer.h"

namespace Engine {

static SmoothLayer layer;

// Pixels are drawn in squares of four, which must stay the same ones.
static int StripHeight(const RenderTexture& target) { return (target.Height() / 4 + 2) & ~1; }

void PartDrawing::Run() {
    SetView({view.x, view.y});
    glEnable(GL_SCISSOR_TEST);
    ChooseSeen();
    for (std::size_t i = 0; i < seen.size();) {
        if (!IsSmoothed(*seen[i])) {
            Draw(*seen[i++]);
        } else if (MovesWhole(*seen[i])) {
            DrawKept(*seen[i++]);
        } else {
            // All that follow each other share a layer.
            std::size_t first = i;
            while (i < seen.size() && IsSmoothed(*seen[i]) && !MovesWhole(*seen[i])) i++;
            DrawSmoothed({&seen[first], i - first});
        }
    }
    glDisable(GL_SCISSOR_TEST);
}

void PartDrawing::ChooseSeen() {
    std::optional<Color> ground;
    if (camera.Clears() == ClearMode::Color) ground = camera.ClearColor();
    for (const ListedItem& listed : list.Items()) {
        if (!listed.area.Meets(part)) continue;
        // What lies under something opaque needs no drawing, and a plain colour none of its shape.
        for (const DrawItem::Part& covering : listed.item.parts)
            if (list.OpaquePixels(listed.item, covering).Common(listed.area).Contains(part)) {
                seen.clear();
                ground = {};
                firstIndex = 0;
                if (covering.color.a > 0) {
                    ground = covering.color;
                    firstIndex = covering.lastIndex;
                }
            }
        seen.push_back(&listed);
    }
    SetScissor(part);
    if (!ground) return;
    glClearColor(ground->r, ground->g, ground->b, ground->a);
    glClear(GL_COLOR_BUFFER_BIT);
}

bool PartDrawing::IsSmoothed(const ListedItem& listed) const {
    ShaderProgram* program = Device::Prepare(*listed.item.material);
    return program && program->hasHardEdges && isSmooth &&
        listed.item.material->GetShader()->Blend() != BlendMode::None;
}

void PartDrawing::Draw(const ListedItem& listed) {
    SetScissor(listed.area.Common(part));
    Device::Draw(*listed.item.mesh, list.ToClip(), listed.item.matrix, *listed.item.material, listed.item.values,
        &listed == seen.front() ? firstIndex : 0);
}

void PartDrawing::DrawSmoothed(std::span<const ListedItem* const> together) {
    PixelArea area;
    for (const ListedItem* listed : together) area.Include(listed->area.Common(part));
    DrawStrips(target, area, {view.x, view.y}, [&] {
        for (const ListedItem* listed : together) Draw(*listed);
    });
}

void PartDrawing::DrawStrips(
    RenderTexture& into, const PixelArea& area, Vector2 viewCorner, const std::function<void()>& draw) {
    int height = StripHeight(target);
    for (int row = area.bottom & ~1; row < area.top; row += height) {
        PixelArea strip{area.left, std::max(row, area.bottom), area.right, std::min(row + height, area.top)};
        layer.Begin(target.Width(), height);
        origin = {strip.left & ~1, row};
        SetView(viewCorner);
        layer.Clear();
        SetScissor(strip);
        draw();
        Ref<Texture> sheet = layer.End(strip.right - origin.x, strip.top - origin.y);
        Lay(into, sheet, std::exchange(origin, {0, 0}), strip);
    }
}

bool PartDrawing::MovesWhole(const ListedItem& listed) const {
    return Device::Prepare(*listed.item.material)->movesWhole && camera.IsOrthographic();
}

void PartDrawing::DrawKept(const ListedItem& listed) {
    const DrawItem& item = listed.item;
    Matrix toClip = list.ToClip() * item.matrix;
    const Bounds& bounds = item.mesh->GetBounds();
    Vector2 low(1e9f), high(-1e9f), half = view.Size() * 0.5f;
    for (Vector2 corner : {Vector2(bounds.min), Vector2(bounds.max), Vector2(bounds.min.x, bounds.max.y),
             Vector2(bounds.max.x, bounds.min.y)}) {
        Vector2 place = (Vector2(toClip * Vector4(corner, 0, 1)) + 1.0f) * half;
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    Vector2 size = glm::ceil(high - low - 0.01f) + 2.0f, corner = glm::round(low) - 1.0f;
    if (size.x > float(target.Width()) || size.y > float(target.Height())) return DrawSmoothed(std::array{&listed});

    LookNumber look;
    look.Add(size).Add(Vector2(toClip[0]) * half).Add(Vector2(toClip[1]) * half);
    look.Add(item.mesh->InstanceId()).Add(item.mesh->Version());
    Device::Look(*item.material, item.values, [&](const auto& value) { look.Add(value); });
    static KeptPictures kept;
    Ref<Texture> picture = kept.Find(look.Get());
    if (!picture) {
        auto drawn = Make<RenderTexture>(int(size.x), int(size.y));
        Matrix moved = list.ToClip();
        moved[3] += Vector4((1.0f - low) / half, 0, 0);
        DrawStrips(*drawn, {0, 0, int(size.x), int(size.y)}, {0, 0},
            [&] { Device::Draw(*item.mesh, moved, item.matrix, *item.material, item.values); });
        kept.Keep(look.Get(), picture = drawn, 2 * target.Width() * target.Height());
    }
    corner += Vector2(view.x, view.y);
    PixelArea area{int(corner.x), int(corner.y), int(corner.x + size.x), int(corner.y + size.y)};
    Lay(target, picture, corner, area.Common(listed.visible).Common(part));
}

void PartDrawing::Lay(RenderTexture& into, const Ref<Texture>& picture, Vector2 corner, const PixelArea& area) {
    static Ref<Material> over = Make<Material>("Layer");
    over->SetMainTexture(picture);
    over->SetVector("_Corner", {corner, 0, 0});
    into.Bind();
    glViewport(0, 0, into.Width(), into.Height());
    SetScissor(area);
    Device::Draw(*Device::WholeTarget(), Matrix(1), Matrix(1), *over);
    SetView({view.x, view.y});
}

void PartDrawing::SetView(Vector2 corner) {
    glViewport(int(corner.x) - origin.x, int(corner.y) - origin.y, int(view.width), int(view.height));
}

void PartDrawing::SetScissor(const PixelArea& area) {
    glScissor(area.left - origin.x, area.bottom - origin.y, std::max(area.right - area.left, 0),
        std::max(area.top - area.bottom, 0));
}

void PartDrawing::PrepareEdges(const RenderTexture& target) {
    static bool isReady = false;
    if (std::exchange(isReady, true)) return;
    layer.Begin(target.Width(), StripHeight(target));
    layer.Clear();
    layer.End(target.Width(), StripHeight(target));
    glDisable(GL_SCISSOR_TEST);
}

}

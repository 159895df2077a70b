/*
 * Gathers what one camera sees into a list sorted for drawing. For each renderer, Begin tests
 * layer and visibility and stores the sorting places and covered area, then the renderer's own
 * Collect calls Add, which combines these with each item. That shared state belongs to the
 * renderer at hand, so Add relies on Begin having run just before. Sorting waits until all items
 * are in.
 */
#include "engine/graphics/CameraList.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Engine {

void CameraList::Collect(Camera& from) {
    // Loops over a copy, so the loop stays valid if the list of renderers changes meanwhile.
    for (Renderer* renderer : std::vector(Renderer::All())) {
        auto collect = [&] {
            if (Begin(*renderer)) renderer->Collect(*this, from);
        };
        Log::Guard(collect, renderer->Name());
    }
    std::sort(items.begin(), items.end(), [](const ListedItem& a, const ListedItem& b) {
        // The group's id comes before the inner place, so two groups at the same place don't mix.
        // The number settles ties in order of adding, which std::sort alone wouldn't keep.
        return std::tie(a.outer, a.group, a.inner, a.number) < std::tie(b.outer, b.group, b.inner, b.number);
    });
}

void CameraList::Add(const DrawItem& item, const Renderer&) {
    // A mesh that isn't readable is kept even if its list of triangles is empty.
    if (item.mesh->Triangles().empty() && IsReadable(*item.mesh)) return;
    inner.queue = item.material->Queue();
    // Within a group the material's queue orders only the inside, so the group keeps together
    // among everything else.
    outer.queue = group ? 3000 : inner.queue;
    PixelArea visible = item.clip ? Whole().Common(ToPixels(*item.clip)) : Whole(), area;
    for (const DrawItem::Part& part : item.parts) area.Include(ToPixels(part.area));
    if (item.parts.empty()) area = rendererArea;
    items.push_back({outer, inner, group, items.size(), item, area.Common(visible), visible});
}

PixelArea CameraList::ToPixels(const Rect& area) const {
    Vector2 low = ToTarget({area.x, area.y}), high = ToTarget({area.XMax(), area.YMax()});
    // Rounds to the nearest pixel border: 10.4 to 20.6 becomes 10 to 21.
    return {int(std::round(low.x)), int(std::round(low.y)), int(std::round(high.x)), int(std::round(high.y))};
}

std::array<PixelArea, 2> CameraList::OpaquePixels(const DrawItem& item, const DrawItem::Part& part) const {
    const Rect& area = part.opaque;
    if (area.width <= 0 || (part.isPicture && !item.material->MainTexture()->IsOpaque())) return {};
    // A shape fades into the pixels at its edges, and a picture fills those whose middle it reaches.
    constexpr float tiny = 0.001f;
    // From 10.3 to 20.6 a picture fills pixels 10 to 21, as ceil(9.801) is 10 and floor(21.099) is
    // 21. A shape gets just the whole pixels, 11 to 20. The tiny part forgives rounding errors.
    float reach = part.isPicture ? 0.5f - tiny : tiny;
    auto inside = [&](Vector2 arms) {
        Vector2 low = glm::ceil(ToTarget(Vector2(area.x, area.y) - arms) - reach),
                high = glm::floor(ToTarget(Vector2(area.XMax(), area.YMax()) + arms) + reach);
        return PixelArea{int(low.x), int(low.y), int(high.x), int(high.y)};
    };
    return {inside({part.arms.x, 0}), inside({0, part.arms.y})};
}

Vector2 CameraList::ToTarget(Vector2 point) const {
    // Points are taken to lie in the plane z = 0.
    Vector4 place = toClip * Vector4(point, 0, 1);
    return InView(Vector2(place) / place.w);
}

Vector2 CameraList::InView(Vector2 clip) const {
    // Clip 0 in a view that starts at 100 and is 200 wide gives 200. Clip 3 is clamped to 1 and
    // gives the edge, 300.
    return Vector2(view.x, view.y) + (glm::clamp(clip, -1.0f, 1.0f) + 1.0f) / 2.0f * view.Size();
}

bool CameraList::Begin(const Renderer& renderer) {
    if (!(camera.CullingMask() >> renderer.Owner().Layer() & 1)) return false;
    Bounds bounds = renderer.WorldBounds();
    // Also sets rendererArea, which Add uses for items without parts.
    if (!IsSeen(bounds)) return false;
    // The distance is negated so that farther things sort first. Add fills in the queue, which
    // depends on the material.
    inner = {0, renderer.SortingLayer(), renderer.SortingOrder(), -DistanceOf(bounds.Center())};
    outer = inner;
    group = 0;
    if (auto found = renderer.Owner().GetComponentAbove<SortingGroup>(); found && found->IsEnabled()) {
        group = found->InstanceId();
        // Uses the group's own position, so all renderers under it share one outer place.
        outer = {0, found->SortingLayer(), found->SortingOrder(), -DistanceOf(found->GetTransform().Position())};
    }
    return true;
}

float CameraList::DistanceOf(Vector3 point) const {
    return (glm::inverse(camera.GetTransform().Rotation()) * (point - camera.GetTransform().Position())).z;
}

bool CameraList::IsSeen(const Bounds& bounds) {
    // Everything beside one of the frustum's sides is invisible.
    Vector4 corners[8];
    // The bits of i pick the corner: 5 is binary 101, so it takes the largest x, the smallest y
    // and the largest z.
    for (int i = 0; i < 8; i++)
        corners[i] = toClip *
            Vector4(i & 1 ? bounds.max.x : bounds.min.x, i & 2 ? bounds.max.y : bounds.min.y,
                i & 4 ? bounds.max.z : bounds.min.z, 1);
    // Hidden only if all eight corners lie beyond the same side. Comparing with w instead of
    // dividing by it also works for corners behind the camera.
    for (int axis = 0; axis < 3; axis++)
        for (float side : {-1.0f, 1.0f})
            if (std::all_of(corners, corners + 8, [&](Vector4 corner) { return corner[axis] * side > corner.w; }))
                return false;
    rendererArea = Whole();
    // Such corners can't be divided by w, so the whole view is assumed.
    if (std::any_of(corners, corners + 8, [](Vector4 corner) { return corner.w <= 0; })) return true;
    Vector2 low(1), high(-1);
    for (Vector4 corner : corners) {
        low = glm::min(low, Vector2(corner) / corner.w);
        high = glm::max(high, Vector2(corner) / corner.w);
    }
    // Some shaders move corners a little.
    const int margin = 2 + int(view.height) / 32;
    low = InView(low);
    high = InView(high);
    // A view 1920 high gets a margin of 2 + 60 = 62 pixels. The extra 1 makes up for int() cutting
    // off the fraction at the right and top.
    rendererArea = rendererArea.Common(
        {int(low.x) - margin, int(low.y) - margin, int(high.x) + 1 + margin, int(high.y) + 1 + margin});
    return true;
}

}

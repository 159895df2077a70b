// For engine/graphics/ alone.
#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

namespace Engine {

// Pixels of a target.
struct PixelArea {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const PixelArea&) const = default;
    bool IsEmpty() const { return left >= right || bottom >= top; }
    bool Meets(const PixelArea& other) const { return !Common(other).IsEmpty(); }
    PixelArea Common(const PixelArea& other) const {
        return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
    }
    bool Contains(const PixelArea& other) const {
        return left <= other.left && bottom <= other.bottom && right >= other.right && top >= other.top;
    }
    int Pixels() const { return IsEmpty() ? 0 : (right - left) * (top - bottom); }
    PixelArea MovedBy(glm::ivec2 way) const { return {left + way.x, bottom + way.y, right + way.x, top + way.y}; }
    void Include(const PixelArea& other) {
        if (other.IsEmpty()) return;
        if (IsEmpty()) return void(*this = other);
        *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
            std::max(top, other.top)};
    }
};

// One thing that a camera sees, and its place among the others.
struct ListedItem {
    struct Place {
        int queue, layer, order;
        float distance;
        auto operator<=>(const Place&) const = default;
    };
    Place outer, inner; // of the sorting group, if there is one, and inside it
    int group;
    std::size_t number;
    DrawItem item;
    PixelArea area;    // that it may cover
    PixelArea visible; // outside of which nothing of it is shown
};

// Everything that a camera sees, the lowest first.
class CameraList final : public DrawList {
public:
    CameraList(const Camera& camera, const Rect& view) : camera(camera), toClip(camera.ViewProjection()), view(view) {}

    void Collect(Camera& from);
    void Add(const DrawItem& item, const Renderer&) override;

    const std::vector<ListedItem>& Items() const { return items; }
    const Matrix& ToClip() const { return toClip; }
    PixelArea Whole() const {
        return {int(view.x), int(view.y), int(view.x) + int(view.width), int(view.y) + int(view.height)};
    }
    // The part of the target that a rectangle of the world covers.
    PixelArea ToPixels(const Rect& area) const;
    // The pixels through which nothing is seen that lies under a part: a wide and a high area, which cross.
    std::array<PixelArea, 2> OpaquePixels(const DrawItem& item, const DrawItem::Part& part) const;

private:
    Vector2 ToTarget(Vector2 point) const;
    Vector2 InView(Vector2 clip) const;
    // Fills what all of the renderer's items share.
    bool Begin(const Renderer& renderer);
    float DistanceOf(Vector3 point) const;
    bool IsSeen(const Bounds& bounds);

    const Camera& camera;
    Matrix toClip;
    Rect view;
    std::vector<ListedItem> items;
    ListedItem::Place outer{}, inner{};
    int group = 0;
    PixelArea rendererArea;
};

}

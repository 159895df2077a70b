/*
 * Turns line segments into a picture of signed distances. AddLine lowers the squared distances of
 * the pixels nearby and notes, in the rows it crosses, the pixel where the winding changes; Draw
 * sums these notes along a row to tell inside from outside. An outline must be complete before
 * Draw, or pixels right of a gap get the wrong sign.
 */
#include "engine/graphics/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace Engine {

DistanceField::DistanceField(int width, int height, float reach)
    : width(width), height(height), reach(reach), nearest(std::size_t(width) * height, reach * reach),
      turns(nearest.size()) {}

void DistanceField::AddLine(Vector2 from, Vector2 to) {
    Vector2 along = to - from;
    float length = glm::dot(along, along);
    if (length == 0) return;
    // Pixels lie around their middles.
    auto first = [&](int axis) { return std::max(int(std::min(from[axis], to[axis]) - reach), 0); };
    auto last = [&](int axis, int size) { return std::min(int(std::max(from[axis], to[axis]) + reach) + 1, size); };
    for (int y = first(1); y < last(1, height); y++)
        for (int x = first(0), end = last(0, width); x < end; x++) {
            Vector2 way = Vector2(x + 0.5f, y + 0.5f) - from;
            way -= along * std::clamp(glm::dot(way, along) / length, 0.0f, 1.0f);
            float& known = nearest[std::size_t(y) * width + x];
            known = std::min(known, glm::dot(way, way));
        }
    int direction = from.y < to.y ? 1 : -1;
    // A row counts if its middle lies between the ends, the upper one excluded, so an outline
    // running on through a corner is counted once there. From 1 to 3 these are rows 1 and 2. A
    // level line has no rows, so the division by `along.y` is never by zero.
    auto rowAbove = [&](float y) { return std::clamp(int(std::ceil(y - 0.5f)), 0, height); };
    for (int y = rowAbove(std::min(from.y, to.y)); y < rowAbove(std::max(from.y, to.y)); y++) {
        int x = std::max(int(std::ceil(from.x + along.x * (y + 0.5f - from.y) / along.y - 0.5f)), 0);
        if (x < width) turns[std::size_t(y) * width + x] += direction;
    }
}

Bytes DistanceField::Draw() const {
    Bytes pixels(nearest.size());
    for (int y = 0, turn = 0; y < height; y++, turn = 0)
        for (std::size_t i = std::size_t(y) * width; i < std::size_t(y + 1) * width; i++) {
            turn += turns[i];
            // With a reach of 8, a pixel 2 away gets 160 inside and 96 outside.
            float distance = std::sqrt(nearest[i]) / reach * 128;
            pixels[i] = static_cast<std::uint8_t>(std::clamp(128 + (turn ? distance : -distance), 0.0f, 255.0f));
        }
    return pixels;
}

}

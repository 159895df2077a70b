#pragma once

#include <vector>

#include "engine/core/Encoding.h"
#include "engine/core/Math.h"

namespace Engine {

// Draws closed outlines as distances to their edge: 128 on it, more inside and less outside, with nothing left to tell
// `reach` pixels away. Rows go upwards.
class DistanceField {
public:
    DistanceField(int width, int height, float reach);
    // The outlines' lines, in any order. Where they run around a place in both directions alike, it lies outside.
    void AddLine(Vector2 from, Vector2 to);
    Bytes Draw() const;

private:
    int width, height;
    float reach;
    std::vector<float> nearest; // the square of the distance to the nearest line
    std::vector<int> turns;     // how many lines pass left of a pixel and not of the one before, with their directions
};

}

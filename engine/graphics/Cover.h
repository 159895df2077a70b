// For engine/graphics/ alone.
#pragma once

#include <vector>

#include "engine/graphics/CameraList.h"

namespace Engine {

// The areas through which nothing is seen that lies lower, gathered from the top.
class Cover {
public:
    // False if the area is too small to count.
    bool Add(const PixelArea& area);
    // What is seen of an area, in parts that don't overlap.
    std::vector<PixelArea> Uncovered(const PixelArea& area) const;
    // The smallest area around that.
    PixelArea Seen(const PixelArea& area) const;

private:
    std::vector<PixelArea> areas; // the largest first
};

}

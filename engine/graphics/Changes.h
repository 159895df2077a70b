// For engine/graphics/ alone.
#pragma once

#include "engine/graphics/CameraList.h"

namespace Engine {

// One thing that was drawn: equal numbers are the same picture.
struct DrawnLook {
    std::uint64_t number;
    PixelArea area;
};

// Adds everything that a camera's picture depends on, thing by thing.
void AddLooks(const Camera& camera, const CameraList& list, std::vector<DrawnLook>& looks);
// Where two pictures differ. Things that keep their order among each other stay as they are.
PixelArea Difference(const std::vector<DrawnLook>& before, const std::vector<DrawnLook>& now);

}

/*
 * Keeps large opaque areas and subtracts them from others, to tell what still shows beneath.
 * Uncovered cuts an area by one stored area after another, and Seen puts a single box around the
 * remains. The answers depend on what has been added until then.
 */
#include "engine/graphics/Cover.h"

#include <utility>

namespace Engine {

// Smaller areas cost less than their edges.
static constexpr int WorthCutting = 4000;

bool Cover::Add(const PixelArea& area) {
    if (area.Pixels() < WorthCutting) return false;
    auto isLarger = [](const PixelArea& a, const PixelArea& b) { return a.Pixels() > b.Pixels(); };
    areas.insert(std::upper_bound(areas.begin(), areas.end(), area, isLarger), area);
    return true;
}

std::vector<PixelArea> Cover::Uncovered(const PixelArea& area) const {
    std::vector<PixelArea> before, left;
    auto add = [&](const PixelArea& rest) {
        if (!rest.IsEmpty()) left.push_back(rest);
    };
    add(area);
    for (const PixelArea& above : areas) {
        before = std::exchange(left, {});
        for (const PixelArea& one : before) {
            PixelArea common = one.Common(above);
            if (common.Pixels() < WorthCutting && common != one) {
                add(one);
                continue;
            }
            // The strips below and above take the full width, those at the sides only the common
            // height, so none overlap. {0, 0, 200, 100} under {50, 0, 150, 100} leaves {0, 0, 50,
            // 100} and {150, 0, 200, 100}.
            add({one.left, one.bottom, one.right, common.bottom});
            add({one.left, common.top, one.right, one.top});
            add({one.left, common.bottom, common.left, common.top});
            add({common.right, common.bottom, one.right, common.top});
        }
    }
    return left;
}

PixelArea Cover::Seen(const PixelArea& area) const {
    PixelArea seen;
    for (const PixelArea& one : Uncovered(area)) seen.Include(one);
    return seen;
}

}

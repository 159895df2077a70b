/*
 * Reduces a camera's picture to a list of numbers with areas, so that two frames can be compared
 * without reading pixels. AddLooks walks the items from the top down, leaves out what Cover
 * reports as hidden, and appends the rest in drawing order. Difference then matches an earlier
 * list with a later one and gathers the areas of whatever has no partner.
 */
#include "engine/graphics/Changes.h"

#include <unordered_map>

#include "engine/graphics/Cover.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Look.h"

namespace Engine {

void AddLooks(const Camera& camera, const CameraList& list, std::vector<DrawnLook>& looks) {
    PixelArea whole = list.Whole();
    Cover cover;
    std::vector<DrawnLook> fromTop;
    // What nobody sees makes no difference.
    auto add = [&](const LookNumber& look, const PixelArea& area) {
        if (PixelArea seen = cover.Seen(area); !seen.IsEmpty()) fromTop.push_back({look.Get(), seen});
    };
    for (std::size_t number = list.Items().size(); number-- > 0;) {
        const ListedItem& listed = list.Items()[number];
        const DrawItem& item = listed.item;
        LookNumber look;
        // The view counts too: an item that hasn't changed looks different once the camera's
        // matrix or area has.
        look.Add(whole).Add(list.ToClip()).Add(item.matrix);
        Device::Look(*item.material, item.values, [&](const auto& value) { look.Add(value); });
        if (item.clip) look.Add(listed.visible);
        for (std::size_t i = item.parts.size(); i-- > 0;) {
            const DrawItem::Part& part = item.parts[i];
            add(LookNumber(look).Add(part.look), list.ToPixels(part.area).Common(listed.visible));
            // Only after the part itself has been added, or it would hide itself.
            for (const PixelArea& opaque : list.OpaquePixels(item, part)) cover.Add(opaque.Common(listed.area));
        }
        if (item.parts.empty()) add(look.Add(item.mesh->InstanceId()).Add(item.mesh->Version()), listed.area);
    }
    if (camera.Clears() == ClearMode::Color) add(LookNumber().Add(whole).Add(camera.ClearColor()), whole);
    looks.insert(looks.end(), fromTop.rbegin(), fromTop.rend());
}

PixelArea Difference(const std::vector<DrawnLook>& before, const std::vector<DrawnLook>& now) {
    PixelArea difference;
    std::size_t start = 0, reached = 0;
    while (start < std::min(before.size(), now.size()) && before[start].number == now[start].number) start++;
    if (start == before.size() && start == now.size()) return difference;
    std::unordered_multimap<std::uint64_t, std::size_t> places;
    for (std::size_t i = start; i < before.size(); i++) places.emplace(before[i].number, i);
    std::vector<char> stays(before.size());
    reached = start;
    for (std::size_t i = start; i < now.size(); i++) {
        std::size_t place = before.size();
        for (auto [found, end] = places.equal_range(now[i].number); found != end; ++found)
            if (found->second >= reached) place = std::min(place, found->second);
        if (place < before.size()) {
            stays[place] = true;
            // Later things must find their partners further on. With A B C before and B A C now, B
            // takes place 1, A at place 0 is already passed, and C takes place 2, so only A's old
            // and new areas are included.
            reached = place + 1;
        } else {
            difference.Include(now[i].area);
        }
    }
    for (std::size_t i = start; i < before.size(); i++)
        if (!stays[i]) difference.Include(before[i].area);
    return difference;
}

}

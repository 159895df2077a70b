// For engine/graphics/ alone.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/graphics/Texture.h"

namespace Engine {

// The pixels of things that look the same wherever they lie, by their look. Those used last stay.
class KeptPictures {
public:
    Ref<Texture> Find(std::uint64_t look) {
        auto found =
            std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.look == look; });
        if (found == entries.end()) return {};
        std::rotate(found, found + 1, entries.end());
        return entries.back().picture;
    }
    void Keep(std::uint64_t look, Ref<Texture> picture, int mostPixels) {
        entries.push_back({look, picture});
        int pixels = 0;
        auto first = entries.end();
        while (first != entries.begin() && (pixels += PixelsOf(*std::prev(first))) <= mostPixels) --first;
        entries.erase(entries.begin(), first);
    }

private:
    struct Entry {
        std::uint64_t look;
        Ref<Texture> picture;
    };
    static int PixelsOf(const Entry& entry) { return entry.picture->Width() * entry.picture->Height(); }
    std::vector<Entry> entries;
};

}

// For engine/graphics/ alone.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/graphics/CameraList.h"
#include "engine/graphics/Texture.h"

namespace Engine {

// The pixels of something that looks the same wherever it lies.
struct KeptPicture {
    Ref<Texture> texture;
    PixelArea opaque; // through which nothing is seen
};

// Such pictures by their look. Those used last stay.
class KeptPictures {
public:
    // Empty when there is none.
    KeptPicture Find(std::uint64_t look) {
        auto found =
            std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.look == look; });
        if (found == entries.end()) return {};
        std::rotate(found, found + 1, entries.end());
        return entries.back().picture;
    }
    void Keep(std::uint64_t look, const KeptPicture& picture, int mostPixels) {
        entries.push_back({look, picture});
        int pixels = 0;
        auto first = entries.end();
        while (first != entries.begin() && (pixels += PixelsOf(*std::prev(first))) <= mostPixels) --first;
        entries.erase(entries.begin(), first);
    }

private:
    struct Entry {
        std::uint64_t look;
        KeptPicture picture;
    };
    static int PixelsOf(const Entry& entry) { return entry.picture.texture->Width() * entry.picture.texture->Height(); }
    std::vector<Entry> entries;
};

}

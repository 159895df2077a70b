#include "game/gallery/tags/GalleryHeader.h"

#include <algorithm>

namespace Game {

DESCRIBED(GalleryHeader)

void GalleryHeader::UpdateHeader(float offset) {
    auto& rect = Engine::RectOf(*this);
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, std::clamp(offset, startOffset, startOffset + maxOffset)});
}

}

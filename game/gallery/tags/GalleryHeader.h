#pragma once

#include "engine/ui/RectTransform.h"

namespace Game {

// What stands above the tags and leaves as the player scrolls down.
class GalleryHeader : public Engine::Component {
public:
    // How far the header can be scrolled away.
    float MaxOffset() const { return maxOffset; }
    void UpdateHeader(float offset);

protected:
    void OnAwake() override { startOffset = Engine::RectOf(*this).AnchoredPosition().y; }

private:
    float maxOffset = 500, startOffset = 0;
    DESCRIBE(GalleryHeader, Engine::Component, maxOffset)
};

}

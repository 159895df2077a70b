#pragma once

#include "engine/ui/RectTransform.h"

namespace Game {

// Makes room for the banner at the bottom of the play screen: what lies above it moves up while it is shown. In a low
// window the tray is lower, and all this comes down.
class AboveBanner : public Engine::Component {
protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    void MakeRoom();

    std::vector<Engine::Ref<Engine::RectTransform>> moved, stretched;
    float share = 0.5f; // of the banner's height, by which they rise; beside a straight tray it is always half
    float lowered = 1;  // share of what the tray saves
    float room = 0;     // that they have made

    DESCRIBE(AboveBanner, Engine::Component, moved, stretched, share, lowered)
};

}

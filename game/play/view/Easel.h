#pragma once

#include "engine/scene/Component.h"

namespace Game {

// Carries the board in the middle of the room between the buttons and the tray, as large as fits. Its scale is how many
// units of the screen a unit of the picture takes at zoom 1; nobody else knows it.
class Easel : public Engine::Component {
public:
    // How much less room the tray takes in a low window, so that the board keeps its share.
    static float SavedRoom();

protected:
    void OnEnable() override;

private:
    void FitScreen();

    float above = 0, below = 0, beside = 0; // how far the board keeps from the screen's edges

    DESCRIBE(Easel, Engine::Component, above, below, beside)
};

}

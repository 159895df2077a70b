#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "framework/general/helpers/SingletonBehaviour.h"

namespace Modules::General {

// The switch of the makers' controls, in debug builds only: quick taps in a corner of the screen, four fingers at once,
// or the right mouse button.
class CustomGUI : public SingletonBehaviour<CustomGUI> {
public:
    // Raised whenever the controls are to be drawn, with DebugGui.
    static inline Engine::EventOf<CustomGUI> OnDebugGUI;

    static bool IsShown() { return needShowDebugGui; }

protected:
    void OnAwake() override;
    void Update() override;
    void OnDebugGui() override;

private:
    void CatchClick();
    bool IsSwitched() const;
    void ResetClicks() { clickTimes.assign(std::max(clicksCount, 0), std::numeric_limits<float>::lowest()); }

    static inline bool needShowDebugGui = false;
    static inline bool needShowDebugSwitch = false; // the gesture goes on

    bool shouldStopTouches = false; // while the controls are shown the game feels no finger
    int clicksCount = 5;
    float secondsForClicks = 2;
    Engine::Vector2 clicksRectMinRelativePosition{0}, clicksRectMaxRelativePosition{0}; // parts of the screen
    std::vector<float> clickTimes;
    std::size_t clickTimesIndex = 0;

    DESCRIBE(CustomGUI, SingletonBehaviour<CustomGUI>, shouldStopTouches, clicksCount, secondsForClicks,
        clicksRectMinRelativePosition, clicksRectMaxRelativePosition)
};

}

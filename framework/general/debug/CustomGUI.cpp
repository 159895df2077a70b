#include "framework/general/debug/CustomGUI.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General {

namespace Input = Engine::Input;

DESCRIBED(CustomGUI)

void CustomGUI::OnAwake() {
    SingletonBehaviour::OnAwake();
    if (CustomDebug::Enable()) return ResetClicks();
    SetEnabled(false);
    Engine::Destroy(this);
}

void CustomGUI::CatchClick() {
    if (clickTimes.empty() || Input::Touches().empty() || Input::Touches().front().phase != Engine::TouchPhase::Began)
        return;
    Engine::Vector2 place = Input::Touches().front().position / Engine::Application::ScreenSize();
    if (glm::any(glm::lessThan(place, clicksRectMinRelativePosition)) ||
        glm::any(glm::greaterThan(place, clicksRectMaxRelativePosition)))
        return;
    clickTimes[clickTimesIndex] = Engine::Time::Realtime();
    clickTimesIndex = (clickTimesIndex + 1) % clickTimes.size();
}

bool CustomGUI::IsSwitched() const {
    if (Input::Touches().size() == 4 || Input::WasPressed(Engine::Key::RightMouseButton)) return true;
    float earliest = Engine::Time::Realtime() - secondsForClicks;
    return !clickTimes.empty() &&
        std::all_of(clickTimes.begin(), clickTimes.end(), [earliest](float time) { return time >= earliest; });
}

void CustomGUI::Update() {
    CatchClick();
    bool isSwitched = IsSwitched();
    if (isSwitched && !needShowDebugSwitch) {
        needShowDebugGui = !needShowDebugGui;
        ResetClicks();
    }
    needShowDebugSwitch = isSwitched;
    if (needShowDebugGui && shouldStopTouches) Input::Reset();
}

void CustomGUI::OnDebugGui() {
    if (needShowDebugGui) OnDebugGUI();
}

}

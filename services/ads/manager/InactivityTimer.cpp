#include "services/ads/manager/InactivityTimer.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"

namespace Modules::Advertising {

DESCRIBED(InactivityTimer)

void InactivityTimer::Update() {
    if (Engine::Input::IsMouseHeld()) {
        inactivityTime = 0;
    } else if (!UpdateTimerCondition || UpdateTimerCondition()) {
        inactivityTime += Engine::Time::Delta();
        OnUpdateInactivityTimer();
    }
}

}

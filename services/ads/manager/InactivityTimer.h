#pragma once

#include "engine/core/Event.h"
#include "framework/general/helpers/SingletonBehaviour.h"

namespace Modules::Advertising {

// Counts the seconds since the screen was touched.
class InactivityTimer : public General::SingletonBehaviour<InactivityTimer> {
public:
    // Raised in every frame whose time counts.
    Engine::EventOf<InactivityTimer> OnUpdateInactivityTimer;
    // Time counts only while this answers true.
    std::function<bool()> UpdateTimerCondition;
    float inactivityTime = 0;

protected:
    void Update() override;
    DESCRIBE(InactivityTimer, General::SingletonBehaviour<InactivityTimer>)
};

}

#pragma once

#include "engine/core/Event.h"
#include "framework/general/helpers/SingletonBehaviour.h"

namespace Modules::Advertising {

// Counts the seconds since the screen was touched.
class InactivityTimer : public General::SingletonBehaviour<InactivityTimer> {
public:
    // In every frame that counts.
    Engine::Event<> OnUpdateInactivityTimer;
    // While it answers false the time stands still.
    std::function<bool()> UpdateTimerCondition;
    float inactivityTime = 0;

protected:
    void Update() override;

private:
    DESCRIBE(InactivityTimer, General::SingletonBehaviour<InactivityTimer>, inactivityTime)
};

}

#pragma once

#include "engine/scene/Component.h"

namespace Modules::General {

// For the game's makers: a button for each kind of vibration.
class TestVibration : public Engine::Component {
protected:
    void OnDebugGui() override;

private:
    DESCRIBE(TestVibration, Engine::Component)
};

}

#pragma once

#include "engine/scene/Component.h"

namespace Modules::MoPub {

// For the game's makers: buttons for the mediation itself, without the advertising manager, and every report in the
// log.
class TestMoPub : public Engine::Component {
protected:
    void OnAwake() override;
    void OnDebugGui() override;
    DESCRIBE(TestMoPub, Engine::Component)
};

}

#pragma once

#include "engine/scene/Component.h"

namespace Modules::Notification {

// For the game's makers: notifications soon, later and for a week.
class DemoNotificationController : public Engine::Component {
protected:
    void OnStart() override;
    void OnDebugGui() override;

private:
    DESCRIBE(DemoNotificationController, Engine::Component)
};

}

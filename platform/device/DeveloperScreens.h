#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Modules::General {

// For the game's makers: tries the phone's share sheet and shows what it answers.
class TestSharing : public Engine::Component {
protected:
    void OnEnable() override;
    void OnDebugGui() override;

private:
    void Log(const std::string& line);
    void OnShareComplete(int number) { Log("Scheme Clicked == " + std::to_string(number)); }
    void OnShareDismiss(int number) { Log("Scheme CDismissed == " + std::to_string(number)); }

    std::string log;
    int lines = 0;
    bool isLogShown = false;
    float scrolled = 0;
    DESCRIBE(TestSharing, Engine::Component)
};

// For the game's makers: a button for each kind of vibration.
class TestVibration : public Engine::Component {
protected:
    void OnDebugGui() override;
    DESCRIBE(TestVibration, Engine::Component)
};

}

namespace Modules::Notification {

// For the game's makers: notifications soon, later and for a week.
class DemoNotificationController : public Engine::Component {
protected:
    void OnStart() override;
    void OnDebugGui() override;
    DESCRIBE(DemoNotificationController, Engine::Component)
};

}

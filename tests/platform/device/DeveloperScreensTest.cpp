#include "platform/device/DeveloperScreens.h"

#include "engine/device/Application.h"
#include "phone/Calls.h"
#include "phone/Plugin.h"
#include "tests/engine/ui/Interface.h"

namespace {

struct DeveloperScreensTest : InterfaceTest {
    DeveloperScreensTest() { Engine::Application::SetDebugBuild(true); }
    // Counted from the upper edge, in parts of the screen.
    void TapAt(float y) {
        Engine::Vector2 screen = Engine::Application::ScreenSize();
        Tap({screen.x / 2, screen.y * (1 - y)});
        Phone::Plugin::Flush();
        Step(2);
    }
};

TEST_F(DeveloperScreensTest, EachKindOfVibrationHasItsButton) {
    Engine::SceneObject::Create("Test")->AddComponent<Modules::General::TestVibration>();
    Step(2);
    Shoot("vibrations");
    Phone::Calls::Take();
    TapAt(0.03f + 13 * 0.06f + 0.02f);
    EXPECT_EQ(Phone::Calls::Take(), std::vector<std::string>{"ZkVibrationManagerPlayVibration(15, 15, true)"});
}

TEST_F(DeveloperScreensTest, SharingShowsWhatThePhoneAnswers) {
    Engine::SceneObject::Create("Test")->AddComponent<Modules::General::TestSharing>();
    Step(2);
    for (int button : {0, 1, 2, 3, 4}) TapAt(0.05f + static_cast<float>(button) * 0.08f + 0.03f);
    Shoot("sharing");
    EXPECT_EQ(Phone::Calls::Count("ZkSharingManagerInit"), 1);
    EXPECT_EQ(Phone::Calls::Count("ZkSharingManagerShare"), 1);
}

}

#include "framework/general/debug/CustomGUI.h"

#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DebugGui.h"

using namespace Modules::General;
using namespace Engine;

namespace {

class CustomGUITest : public testing::Test {
protected:
    CustomGUITest() {
        Application::SetDebugBuild(true);
        Application::SetScreenSize({1000, 2000});
        Time::DriveRealtimeByFrames(true);
        CustomGUI::OnDebugGUI += [] { DebugGui::Label({0, 0, 100, 50}, "hint"); };
    }
    ~CustomGUITest() override { Scene::Clear(); }

    static void Tap(int times, Vector2 place) {
        for (int i = 0; i < times; i++) {
            Input::Press(0, place);
            Scene::Step(0.1f);
            Input::Release(0, place);
            Scene::Step(0.1f);
        }
    }

    static bool IsDrawn() {
        auto label = Scene::Find("Debug controls/Control");
        return label && label->IsActive();
    }
};

TEST_F(CustomGUITest, QuickTapsInTheCornerSwitchItOnAndOff) {
    auto gui = Template::Read(
        JsonNode::Parse(R"({"components":[{"type":"CustomGUI","clicksRectMaxRelativePosition":[0.2,0.1]}]})"), "gui");
    Instantiate(*gui);
    Tap(4, {200, 200});
    Scene::Step(3);
    Tap(4, {200, 200});
    Tap(3, {201, 0});
    EXPECT_FALSE(CustomGUI::IsShown());
    EXPECT_FALSE(IsDrawn());
    Scene::Step(3);
    Tap(5, {0, 0});
    EXPECT_TRUE(CustomGUI::IsShown());
    EXPECT_TRUE(IsDrawn());
    Tap(4, {0, 0});
    EXPECT_TRUE(CustomGUI::IsShown());
    Tap(1, {0, 0});
    EXPECT_FALSE(CustomGUI::IsShown());
    EXPECT_FALSE(IsDrawn());

    // Fingers that stay down switch it once.
    Input::SetMultiTouch(true);
    for (int finger = 0; finger < 4; finger++) Input::Press(finger, {900, 900});
    for (int i = 0; i < 3; i++) {
        Scene::Step(0.1f);
        EXPECT_TRUE(CustomGUI::IsShown());
    }
}

TEST_F(CustomGUITest, BuildsForPlayersHaveNone) {
    Application::SetDebugBuild(false);
    auto gui = SceneObject::Create("gui")->AddComponent<CustomGUI>();
    EXPECT_FALSE(gui);
}

}

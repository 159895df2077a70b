#include "phone/Screen.h"

#include "engine/ui/Image.h"
#include "phone/Activity.h"
#include "phone/Advertising.h"
#include "phone/Plugin.h"
#include "platform/device/ZkActivity.h"
#include "tests/engine/ui/Interface.h"

using namespace Phone;

namespace {

TEST_F(InterfaceTest, ThePhonesPopupsCanBeTouched) {
    auto screen = Screen::Create();
    JavaClass activity(Plugin::ClassName("ZkActivity"));
    bool isPressed = false;
    auto callback = std::make_shared<JavaProxy>("x", [&](const std::string&, const JavaValues&) {
        isPressed = true;
        return JavaValue();
    });
    activity.CallStatic("ZkActivityShowPopup",
        {std::string("No connection"),
            std::string("The picture of the day needs the internet. Check the connection and try again."), false,
            std::vector<std::string>{"Try again", "Later", ""}, callback, std::monostate(), std::monostate(), true});
    Step(30);
    Shoot("popup");
    auto button = screen->Owner().Find("Popup/Card/Try again");
    ASSERT_TRUE(button);
    Tap(camera->WorldToScreen(button->GetTransform().Position()));
    Plugin::Flush();
    Step(15);
    EXPECT_TRUE(isPressed);
    EXPECT_FALSE(screen->Owner().Find("Popup"));
}

// Nothing else closes such a popup.
TEST_F(InterfaceTest, ALongMessageLeavesItsButtonOnTheScreen) {
    auto screen = Screen::Create();
    std::string terms, pressed;
    for (int i = 0; i < 200; i++) terms += "many words ";
    Modules::General::ZkActivity::ShowPopup("Terms", terms, false, {{"Accept", [&] { pressed = "accept"; }}}, true);
    Step(60);
    Shoot("terms");
    Engine::Vector2 place = camera->WorldToScreen(screen->Owner().Find("Popup/Card/Accept")->GetTransform().Position());
    EXPECT_GT(place.y, 0);
    Tap(place);
    Plugin::Flush();
    EXPECT_EQ(pressed, "accept");
}

// In some language they say the same.
TEST_F(InterfaceTest, ButtonsOfOneNameHaveTheirOwnCallbacks) {
    using Index = Modules::General::ZkAndroidButtonOnPopup::ButtonIndex;
    auto screen = Screen::Create();
    std::string pressed;
    Modules::General::ZkActivity::ShowPopup("Title", "Text", false,
        {{"OK", [&] { pressed += "positive"; }, Index::Positive},
            {"OK", [&] { pressed += "negative"; }, Index::Negative}},
        false);
    Step(60);
    Tap(camera->WorldToScreen(screen->Owner().Find("Popup/Card")->Children().back()->GetTransform().Position()));
    Plugin::Flush();
    EXPECT_EQ(pressed, "negative");
}

TEST_F(InterfaceTest, AMessageStandsByWhatWasPressedUntilItIsReadOrSomethingElseIsPressed) {
    auto screen = Screen::Create();
    auto toast = [&] { return screen->Owner().Find("Toast"); };
    const std::string words = "Saved in Pictures/Facets";
    for (auto [middle, hit] : {std::pair(Engine::Vector2(210, 190), Engine::Vector2(0, -50)), {{210, 190}, {30, 50}},
             {{870, 410}, {0, 0}}, {{1000, 80}, {0, 20}}}) {
        auto button = Add<Engine::Image>("button", middle - Middle(0, 0), {132, 132});
        Step();
        Tap(middle + hit);
        Activity::ShowToast(words);
        Tap(middle + hit); // the rest of a double click
        Step(200);
        ASSERT_TRUE(toast());
        Engine::Vector2 place = camera->WorldToScreen(toast()->GetTransform().Position()),
                        half = Engine::RectOf(*toast()).Size() / 2.0f;
        EXPECT_GT(std::abs(place.y - middle.y), 66 + half.y) << "it covers the button or its neighbours";
        EXPECT_LT(std::abs(place.y - middle.y), 150);
        EXPECT_LT(std::abs(place.x - middle.x), half.x + 30);
        for (int axis : {0, 1})
            EXPECT_TRUE(place[axis] > half[axis] && place[axis] < Middle(0, 0)[axis] * 2 - half[axis]) << place[axis];
        Shoot("toast");
        Tap({540, 1500});
        Step(15);
        EXPECT_FALSE(toast());
        Engine::Destroy(&button->Owner());
    }
    Activity::ShowToast(words);
    Step(300);
    EXPECT_FALSE(toast());
}

TEST_F(InterfaceTest, AMessageStaysWhileAnotherOneWaits) {
    auto screen = Screen::Create();
    auto show = [](const std::string& title) {
        JavaClass(Plugin::ClassName("ZkActivity"))
            .CallStatic("ZkActivityShowPopup",
                {title, std::string("Text"), false, std::vector<std::string>{title, "", ""}, std::monostate(),
                    std::monostate(), std::monostate(), true});
        Step();
    };
    show("First");
    auto first = screen->Owner().Find("Popup");
    Step(60);
    show("Second");
    EXPECT_EQ(screen->Owner().Children().size(), 1u);
    Tap(camera->WorldToScreen(first->Find("Card/First")->GetTransform().Position()));
    Step(15);
    EXPECT_FALSE(first);
    EXPECT_TRUE(screen->Owner().Find("Popup/Card/Second"));
}

struct BackListener : Engine::Component {
    int heard = 0;
    void Update() override { heard += Engine::Input::WasPressed(Engine::Key::Back); }
    DESCRIBE(BackListener, Engine::Component)
};
DESCRIBED(BackListener)

TEST_F(InterfaceTest, BackClosesThePhonesPopupBeforeTheGameHearsOfIt) {
    auto screen = Screen::Create();
    auto game = Engine::SceneObject::Create("game")->AddComponent<BackListener>();
    auto goBack = [] {
        Engine::Input::PressKey(Engine::Key::Back);
        Step(15);
    };
    for (bool isCancelable : {false, true}) {
        JavaClass(Plugin::ClassName("ZkActivity"))
            .CallStatic("ZkActivityShowPopup",
                {std::string("Title"), std::string("Text"), isCancelable, std::vector<std::string>{"Yes", "", ""},
                    std::monostate(), std::monostate(), std::monostate(), true});
        Step();
        goBack();
        EXPECT_EQ(screen->Owner().Find("Popup") == nullptr, isCancelable);
        EXPECT_EQ(game->heard, 0);
        if (!isCancelable) {
            Activity::PressButton("Yes");
            Step();
        }
    }
    goBack();
    EXPECT_EQ(game->heard, 1);
}

}

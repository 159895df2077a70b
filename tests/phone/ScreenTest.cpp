#include "phone/Screen.h"

#include "phone/Activity.h"
#include "phone/Advertising.h"
#include "phone/Plugin.h"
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

TEST_F(InterfaceTest, AMessageStandsByWhatWasPressedUntilItIsReadOrSomethingElseIsPressed) {
    auto screen = Screen::Create();
    auto toast = [&] { return screen->Owner().Find("Toast"); };
    const std::string words = "Saved in Pictures/Facets";
    for (Engine::Vector2 button : {Engine::Vector2(210, 192), Engine::Vector2(870, 410), Engine::Vector2(1000, 60)}) {
        Tap(button);
        Activity::ShowToast(words);
        Tap(button); // the rest of a double click
        Step(200);
        ASSERT_TRUE(toast());
        Engine::Vector2 place = camera->WorldToScreen(toast()->GetTransform().Position()),
                        half = Engine::RectOf(*toast()).Size() / 2.0f;
        EXPECT_LT(std::abs(place.y - button.y), 150);
        EXPECT_LT(std::abs(place.x - button.x), half.x);
        for (int axis : {0, 1})
            EXPECT_TRUE(place[axis] > half[axis] && place[axis] < Middle(0, 0)[axis] * 2 - half[axis]) << place[axis];
        Shoot("toast");
        Tap({540, 1500});
        Step(15);
        EXPECT_FALSE(toast());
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

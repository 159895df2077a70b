#include "engine/ui/Pointers.h"

#include <SDL.h>

#include "engine/device/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Engine;

namespace {

std::string heard;

struct Listener : Component, IPressHandler, IReleaseHandler, IClickHandler {
    std::string mark;
    void OnPointerDown(PointerEvent&) override { heard += mark + "down "; }
    void OnPointerUp(PointerEvent& event) override { heard += mark + (event.isCanceled ? "canceled " : "up "); }
    void OnPointerClick(PointerEvent&) override { heard += mark + "click "; }
    DESCRIBE(Listener, Component)
};
DESCRIBED(Listener)

struct Dragger : Component, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler {
    PointerEvent* kept = nullptr;
    Vector2 start{0}, way{0};
    void OnPotentialDrag(PointerEvent&) override { heard += "potential "; }
    void OnBeginDrag(PointerEvent& event) override {
        heard += "begin" + std::to_string(int(event.delta.x)) + " ";
        kept = &event;
        way = {0, 0};
        start = event.position;
    }
    void OnDrag(PointerEvent& event) override {
        heard += "drag ";
        way += event.delta;
    }
    void OnEndDrag(PointerEvent&) override { heard += "end "; }
    DESCRIBE(Dragger, Component)
};
DESCRIBED(Dragger)

struct PointersTest : InterfaceTest {
    PointersTest() { heard.clear(); }
    // Later touches are no second clicks.
    static std::string Take() {
        Step(30);
        return std::exchange(heard, {});
    }
};

TEST_F(PointersTest, TheTopmostElementGetsTheTouch) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    auto above = Add<Image>("above", {100, 0}, {200, 200});
    above->Owner().AddComponent<Listener>()->mark = "b";
    Tap(Middle(100, 0));
    EXPECT_EQ(Take(), "bdown bup bclick ");
    above->SetTakesTouches(false);
    Tap(Middle(100, 0));
    EXPECT_EQ(Take(), "adown aup aclick ");
    Tap(Middle(-500, 0));
    EXPECT_EQ(Take(), "");
}

TEST_F(PointersTest, ADragOfAnotherObjectEndsThePressWithoutAClick) {
    auto list = Add<Image>("list", {0, 0}, {400, 400});
    list->Owner().AddComponent<Dragger>();
    Add<Image>("cell", {0, 0}, {300, 300}, &list->Owner())->Owner().AddComponent<Listener>();
    Drag(Middle(0, 0), Middle(5, 0), 1);
    EXPECT_EQ(Take(), "down potential up click ");
    Drag(Middle(0, 0), Middle(60, 0), 2);
    EXPECT_EQ(Take(), "down potential begin30 drag up drag end ");
}

TEST_F(PointersTest, OneLiveEventForTheWholeDrag) {
    auto dragger = Add<Image>("list", {0, 0}, {400, 400})->Owner().AddComponent<Dragger>();
    Drag(Middle(0, 0), Middle(60, 0), 2, false);
    PointerEvent* event = dragger->kept;
    EXPECT_EQ(event->delta, Vector2(30, 0));
    Step();
    EXPECT_EQ(event->delta, Vector2(0, 0));
    // Switching touches off stops new ones only.
    canvas->GetComponent<Raycaster>()->SetEnabled(false);
    Input::Move(0, Middle(70, 20));
    Step();
    EXPECT_EQ(event->position, Middle(70, 20));
    EXPECT_EQ(event->delta, Vector2(10, 20));
    Take();
    Input::Release(0, Middle(70, 20));
    Step();
    EXPECT_EQ(Take(), "end ");
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "");
}

// However quick or slow he is.
TEST_F(PointersTest, ADragBeginsWhereTheFingerCameDown) {
    auto dragger = Add<Image>("list", {0, 0}, {400, 400})->Owner().AddComponent<Dragger>();
    for (int frames : {0, 1, 3, 60}) {
        Drag(Middle(0, 0), Middle(90, 30), frames);
        EXPECT_EQ(dragger->start, Middle(0, 0)) << frames;
        EXPECT_NEAR(glm::distance(dragger->way, Vector2(90, 30)), 0, 0.01f) << frames;
    }
}

// The window is drawn at half its size, so a drag begins after 20 units; a hand slips by up to 52.
TEST_F(PointersTest, AHandMaySlipWhenItClicks) {
    auto list = Add<Image>("list", {0, 0}, {400, 400});
    list->Owner().AddComponent<Dragger>();
    Add<Image>("cell", {0, 0}, {40, 40}, &list->Owner())->Owner().AddComponent<Listener>();
    struct {
        float way;
        const char* heard;
    } cases[] = {{19, "down potential up click "}, {51, "down potential begin0 drag up click end "},
        {54, "down potential begin0 up drag end "}};
    for (auto& [way, expected] : cases) {
        Drag(Middle(0, 0), Middle(0, way), 1);
        EXPECT_EQ(Take(), expected) << way;
    }
    Drag(Middle(0, 0), Middle(0, 100), 4, false);
    Input::Release(0, Middle(0, 0));
    Step();
    EXPECT_EQ(Take().find("click"), std::string::npos) << "it has pulled the list, and come back";
}

TEST_F(PointersTest, AFingerThatRestsMakesWayForTheNextOne) {
    for (float x : {-200.0f, 200.0f})
        Add<Image>("button", {x, 0}, {300, 300})->Owner().AddComponent<Listener>()->mark = x < 0 ? "a" : "b";
    for (int frames : {30, 90}) {
        Input::Press(11, Middle(-200, 0));
        Step(frames);
        Tap(Middle(200, 0));
        Input::Release(11, Middle(-200, 0));
        EXPECT_EQ(Take(), frames == 30 ? "adown aup aclick " : "adown acanceled bdown bup bclick ");
    }
}

TEST_F(PointersTest, AHigherCanvasAndAButtonsState) {
    auto popup = Add<Image>("popup", {0, 0}, {300, 300});
    popup->Owner().AddComponent<Canvas>()->SetOwnOrder(true);
    popup->Owner().GetComponent<Canvas>()->SetSortingOrder(5);
    popup->Owner().AddComponent<Raycaster>();
    auto button = popup->Owner().AddComponent<Button>();
    button->OnClick += [] { heard += "clicked "; };
    Add<Image>("later", {0, 0}, {400, 400})->Owner().AddComponent<Listener>();
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "clicked ");
    button->SetInteractable(false);
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "");
    popup->Owner().AddComponent<CanvasGroup>()->SetBlocksTouches(false);
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "down up click ");
}

TEST_F(PointersTest, ASecondClickIsMeantForWhatTheFirstOneHasHit) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    Tap(Middle(0, 0));
    auto popup = Add<Image>("popup", {0, 0}, {300, 300});
    popup->Owner().AddComponent<Listener>()->mark = "b";
    auto clickOn = [](int times) {
        for (int click = 0; click < times; click++) {
            Step(15);
            Tap(Middle(0, 0));
        }
        return Take();
    };
    EXPECT_EQ(clickOn(4), "adown aup aclick ");
    EXPECT_EQ(clickOn(1), "bdown bup bclick ") << "by now he means what he sees";
    Tap(Middle(100, 0)); // another place is another click
    popup->Owner().SetActive(false);
    Tap(Middle(100, 0)); // nor is it meant for what comes to light
    EXPECT_EQ(Take(), "bdown bup bclick ");
}

TEST_F(PointersTest, AHandThatRestsStillMeansWhatItHasClosed) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    auto popup = Add<Image>("popup", {0, 0}, {300, 300});
    popup->Owner().AddComponent<Listener>()->mark = "b";
    auto again = [&](int frames, const std::function<void()>& meanwhile) {
        popup->Owner().SetActive(true);
        Step(90);
        Tap(Middle(0, 0));
        popup->Owner().SetActive(false);
        Step(frames / 2);
        meanwhile();
        Step(frames / 2);
        heard.clear();
        Tap(Middle(3, 0));
        return Take();
    };
    auto rests = [] {};
    EXPECT_EQ(again(34, rests), "");
    EXPECT_EQ(again(60, rests), "");
    EXPECT_EQ(again(80, rests), "adown aup aclick ") << "he has seen what lies there now";
    EXPECT_EQ(again(34, [] { Input::PointMouse(Middle(50, 0)); }), "adown aup aclick ");
    EXPECT_EQ(again(34, [] { Input::TurnWheel({0, 1}); }), "adown aup aclick ");
}

TEST_F(PointersTest, AHandThatRestsMayDragWhatHasComeToLight) {
    auto list = Add<Image>("list", {0, 0}, {400, 400})->Owner().AddComponent<Dragger>();
    auto popup = Add<Image>("popup", {0, 0}, {300, 300});
    popup->Owner().AddComponent<Listener>();
    Tap(Middle(0, 0));
    popup->Owner().SetActive(false);
    Step(20);
    heard.clear();
    Drag(Middle(0, 0), Middle(60, 0), 2);
    EXPECT_EQ(Take(), "potential begin60 drag end ");
    EXPECT_EQ(list->start, Middle(0, 0));
}

TEST_F(PointersTest, AHastyClickThatSlipsIsNoClickOnWhatHasComeToLight) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>();
    auto popup = Add<Image>("popup", {0, 0}, {300, 300});
    popup->Owner().AddComponent<Listener>();
    Tap(Middle(0, 0));
    popup->Owner().SetActive(false);
    Step(10);
    heard.clear();
    Drag(Middle(0, 0), Middle(30, 0), 2);
    EXPECT_EQ(Take(), "");
}

// Buttons that people press again and again, and rows that go on by a cell with each click.
TEST_F(PointersTest, WhatIsClickedOftenHearsEveryClick) {
    auto row = Add<Image>("row", {0, 0}, {1000, 200});
    for (int cell = 0; cell < 4; cell++)
        Add<Image>("cell", {cell * 200, 0}, {200, 200}, &row->Owner())->Owner().AddComponent<Listener>()->mark =
            std::to_string(cell);
    for (int way : {0, 0, 200, 200, 200}) {
        RectOf(*row).SetAnchoredPosition(RectOf(*row).AnchoredPosition() - Vector2(way, 0));
        Tap(Middle(0, 0));
        Step(31);
    }
    EXPECT_EQ(Take(), "0down 0up 0click 0down 0up 0click 1down 1up 1click 2down 2up 2click 3down 3up 3click ");
}

TEST_F(PointersTest, WhatComesOrGoesByItselfTakesNoClickAtOnce) {
    Add<Image>("game", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    auto cover = Add<Image>("cover", {0, 0}, {800, 800});
    cover->Owner().AddComponent<Listener>()->mark = "b";
    cover->Owner().AddComponent<Interruption>();
    auto tapAfter = [&](int frames) {
        Step(frames);
        Tap(Middle(0, 0));
        return Take();
    };
    EXPECT_EQ(tapAfter(18), "") << "it has come, and the click was meant for the game";
    EXPECT_EQ(tapAfter(0), "bdown bup bclick ");
    Take();
    cover->Owner().SetActive(false);
    EXPECT_EQ(tapAfter(18), "") << "it has gone, and the click was meant for it";
    EXPECT_EQ(tapAfter(0), "adown aup aclick ");

    // Whoever has sent it away himself means what he sees.
    cover->Owner().SetActive(true);
    EXPECT_EQ(tapAfter(30), "bdown bup bclick ");
    Tap(Middle(0, 0));
    cover->Owner().SetActive(false);
    Tap(Middle(100, 0));
    EXPECT_EQ(Take(), "bdown bup bclick adown aup aclick ");
}

TEST_F(PointersTest, AFlickMayFollowAFlick) {
    auto list = Add<Image>("list", {0, 0}, {400, 400});
    list->Owner().AddComponent<Dragger>();
    for (const char* name : {"first", "second"}) { // which lies where the first one was
        Add<Image>(name, {0, 0}, {300, 300}, &list->Owner())->Owner().AddComponent<Listener>();
        Drag(Middle(0, 0), Middle(60, 0), 2);
    }
    EXPECT_EQ(Take(), "down potential begin30 drag up drag end down potential begin30 drag up drag end ");
}

// The finger came down before anybody could see that.
TEST_F(PointersTest, AButtonThatIsReadyBetweenPressAndReleaseIsNotPressed) {
    auto button = Add<Image>("button", {0, 0}, {300, 300})->Owner().AddComponent<Button>();
    button->OnClick += [] { heard += "clicked "; };
    for (bool isReady : {false, true}) {
        button->SetInteractable(isReady);
        Input::Press(0, Middle(0, 0));
        Step();
        button->SetInteractable(true);
        Input::Release(0, Middle(0, 0));
        Step();
        EXPECT_EQ(Take(), isReady ? "clicked " : "");
    }
}

TEST_F(PointersTest, AListGoesOnWithADragWhoseCellHasGone) {
    struct Cell {
        const char* name;
        void (*takeAway)(SceneObject&);
    };
    for (Cell way : {Cell{"switched off", [](SceneObject& cell) { cell.SetActive(false); }},
             Cell{"destroyed", [](SceneObject& cell) { Destroy(&cell); }}}) {
        SCOPED_TRACE(way.name);
        auto list = Add<Image>("list", {0, 0}, {400, 400});
        auto dragger = list->Owner().AddComponent<Dragger>();
        auto cell = Add<Image>("cell", {0, 0}, {300, 300}, &list->Owner());
        cell->Owner().AddComponent<Dragger>();
        Drag(Middle(0, 0), Middle(60, 0), 2, false);
        way.takeAway(cell->Owner());
        Step();
        Take();
        Input::Move(0, Middle(80, 0));
        Step();
        Input::Release(0, Middle(80, 0));
        Step();
        EXPECT_EQ(Take(), "drag end ");
        Destroy(&list->Owner());
        Step();
    }
}

TEST_F(PointersTest, ATouchThatIsTakenAwayIsNoClickAndTheNextOneCounts) {
    Add<Image>("button", {0, 0}, {400, 400})->Owner().AddComponent<Listener>();
    Input::Press(12, Middle(0, 0));
    Input::CancelAll();
    Step(2);
    EXPECT_EQ(Take(), "down canceled ");
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "down up click ");
}

TEST_F(PointersTest, WhatHasFadedAwayAsAWholeTakesNoTouch) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    auto above = Add<Image>("above", {0, 0}, {200, 200});
    above->Owner().AddComponent<Listener>()->mark = "b";
    above->SetAlpha(0); // an area that is there to be touched
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "bdown bup bclick ");
    above->Owner().AddComponent<CanvasGroup>()->SetAlpha(0);
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "adown aup aclick ");
}

TEST_F(PointersTest, TheGameBelowTheMakersControlsFeelsNothing) {
    struct Control : Component {
        void OnDebugGui() override {
            if (DebugGui::Button({0, 0, 200, 200}, "lamp")) heard += "lamp ";
            // The press that makes it appear isn't meant for it.
            if (!Input::HiddenTouches().empty() && DebugGui::Button({0, 0, 100, 200}, "door")) heard += "door ";
        }
    };
    Add<Image>("game", {0, 0}, {1080, 1920})->Owner().AddComponent<Listener>();
    canvas->Owner().AddComponent<Control>();
    Application::SetDebugBuild(true);
    Step();
    Tap({100, 1820});
    EXPECT_EQ(Take(), "lamp ");
    Tap({300, 1820});
    EXPECT_EQ(Take(), "down up click ");
    Tap({50, 1820});
    EXPECT_EQ(Take(), "lamp ");
    Drag({300, 1820}, {100, 1820}, 3);
    EXPECT_EQ(Take().find("lamp"), std::string::npos) << "the press began elsewhere";
    Application::SetDebugBuild(false);
}

TEST_F(PointersTest, OfTwoCanvasesWithTheSameOrderTheUpperOneGetsTheTouch) {
    Add<Image>("below", {0, 0}, {400, 400})->Owner().AddComponent<Listener>()->mark = "a";
    auto second = SceneObject::Create("second canvas")->AddComponent<Canvas>();
    second->Owner().AddComponent<Raycaster>();
    Add<Image>("above", {0, 0}, {400, 400}, &second->Owner())->Owner().AddComponent<Listener>()->mark = "b";
    Tap(Middle(0, 0));
    EXPECT_EQ(Take(), "bdown bup bclick ");
}

// A window of 540 x 960 points, in which the mouse does what a test says.
struct MouseTest : InterfaceTest {
    MouseTest() { Input::SetMultiTouch(true); }
    ~MouseTest() override {
        Input::SetMultiTouch(false);
        SDL_SetModState(KMOD_NONE);
    }

    static void Send(SDL_Event event) {
        SDL_PushEvent(&event);
        Window::Poll();
        Step();
    }
    static void Mouse(Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.tfinger = {.type = type, .touchId = SDL_MOUSE_TOUCHID, .x = x / 540.0f, .y = y / 960.0f};
        }
        Send(event);
    }
};

TEST_F(MouseTest, WhoeverTurnsToAnotherWindowLetsGo) {
    Mouse(SDL_FINGERDOWN, 270, 480);
    Mouse(SDL_MOUSEMOTION, 270, 400);
    ASSERT_EQ(Input::Touches().size(), 1u);
    SDL_Event event{};
    event.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST};
    Send(event);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Canceled);
    Mouse(SDL_MOUSEMOTION, 270, 300);
    EXPECT_TRUE(Input::Touches().empty());
    // The release in the other window is told with the next press.
    Mouse(SDL_FINGERUP, 270, 300);
    EXPECT_TRUE(Input::Touches().empty());
    Mouse(SDL_FINGERDOWN, 270, 300);
    EXPECT_EQ(Input::Touches().size(), 1u);
    Mouse(SDL_FINGERUP, 270, 300);
}

// Two fingers on the one, one on the other, whatever lies opposite.
TEST_F(MouseTest, WithCtrlTheMousePinchesAndPressesNothingElse) {
    int presses = 0;
    Add<Image>("field", {0, 0}, {600, 600});
    for (float x : {-400.0f, 400.0f})
        Add<Image>("button", {x, 0}, {100, 100})->Owner().AddComponent<Button>()->OnClick += [&] { presses++; };
    SDL_SetModState(KMOD_LCTRL);
    auto fieldFingers = [](int x) {
        Mouse(SDL_FINGERDOWN, x, 480);
        int count = 0;
        for (int finger : {Input::MouseFinger, Input::MirroredFinger}) count += bool(Pointers::Current(finger)->under);
        Mouse(SDL_FINGERUP, x, 480);
        return count;
    };
    EXPECT_EQ(fieldFingers(170), 2);
    EXPECT_EQ(fieldFingers(270 - 200), 1);
    EXPECT_EQ(presses, 1);
}

}

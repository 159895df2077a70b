#include "engine/assets/Template.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/ButtonAnimations.h"
#include "legacy/gui/GUIControl.h"
#include "legacy/gui/brimUIScrollView.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct ControlsTest : LegacyTest {
    // An object that a template describes, alive.
    static Ref<SceneObject> Read(const char* text) {
        return Instantiate(*Template::Read(JsonNode::Parse(text), "object"));
    }
};

TEST_F(ControlsTest, ButtonsGiveWayToTheFinger) {
    auto button = Read(
        R"({ "components": [ { "type": "BoxCollider", "size": [100, 100, 1] }, { "type": "brimUIItem" }, { "type": "brimSprite" },
        { "type": "UIButtonScaler" }, { "type": "GUIButtonStateSwitcher", "buttonSprite": ".", "normalSpriteName": "plain", "pressedSpriteName": "frame",
        "contentRoot": "content", "pressedOffset": -6 } ], "children": [ { "name": "content" } ] })");
    auto sprite = button->GetComponent<brimSprite>();
    sprite->SetSprite(MakeSprites(), 0);
    Press({0, 0});
    Step(10);
    EXPECT_EQ(button->GetTransform().LocalScale(), Vector3(0.9f));
    EXPECT_NEAR(button->GetComponent<BoxCollider>()->size.x, 111.11f, 0.01f);
    EXPECT_EQ(sprite->SpriteId(), 1);
    EXPECT_EQ(button->Find("content")->GetTransform().LocalPosition().y, -6);
    Release({0, 0});
    Step(40);
    EXPECT_EQ(button->GetTransform().LocalScale(), Vector3(1));
    EXPECT_EQ(sprite->SpriteId(), 0);
    EXPECT_EQ(button->Find("content")->GetTransform().LocalPosition().y, 0);
}

TEST_F(ControlsTest, AButtonBlinksOnAfterAPress) {
    auto button = Read(
        R"({ "components": [ { "type": "BoxCollider", "size": [100, 100, 1] }, { "type": "brimUIItem" }, { "type": "brimSprite" },
        { "type": "GUIButtonStateSwitcher", "buttonSprite": ".", "normalSpriteName": "plain", "blinkSpriteName": "frame", "blinkSpeed": 0.1 } ] })");
    auto sprite = button->GetComponent<brimSprite>();
    sprite->SetSprite(MakeSprites(), 0);
    Step(8);
    EXPECT_EQ(sprite->SpriteId(), 1);
    Press({0, 0});
    Step(8);
    Release({0, 0});
    Step();
    EXPECT_EQ(sprite->SpriteId(), 1);
    Step(8);
    EXPECT_EQ(sprite->SpriteId(), 0);
    // Switched off it isn't lit.
    Step(6);
    EXPECT_EQ(sprite->SpriteId(), 1);
    button->GetComponent<GUIButtonStateSwitcher>()->SetEnabled(false);
    EXPECT_EQ(sprite->SpriteId(), 0);
}

TEST_F(ControlsTest, AButtonThatGrowsInComesBackAfterEveryTap) {
    auto button = Read(R"({ "components": [ { "type": "Transform", "scale": [0, 0, 1] },
        { "type": "TweenScale", "begin": [0, 0, 1], "duration": 0.5 }, { "type": "BoxCollider", "size": [100, 100, 1] },
        { "type": "brimUIItem" }, { "type": "UIButtonScaler" } ] })");
    button->GetComponent<TweenScale>()->Play(true);
    // Also while it still grows.
    for (int wait : {10, 60}) {
        Step(wait);
        Press({0, 0});
        Step(10);
        Release({0, 0});
        Step(60);
        EXPECT_EQ(button->GetTransform().LocalScale(), Vector3(1)) << wait;
        EXPECT_EQ(button->GetComponent<BoxCollider>()->size.x, 100) << wait;
    }
}

TEST_F(ControlsTest, AButtonReactsWhoseItemComesLast) {
    auto button =
        Read(R"({ "components": [ { "type": "BoxCollider", "size": [100, 100, 1] }, { "type": "UIButtonScaler" },
        { "type": "GUIButtonStateSwitcher", "contentRoot": "content", "pressedOffset": -6 } ], "children": [ { "name": "content" } ] })");
    Step();
    button->AddComponent<brimUIItem>();
    Step();
    Press({0, 0});
    Step(10);
    EXPECT_LT(button->GetTransform().LocalScale().x, 1);
    EXPECT_NE(button->Find("content")->GetTransform().LocalPosition().y, 0);
    Release({0, 0});
    Step(60);
    EXPECT_EQ(button->GetTransform().LocalScale(), Vector3(1));
    EXPECT_EQ(button->Find("content")->GetTransform().LocalPosition().y, 0);
}

TEST_F(ControlsTest, CountersCountUp) {
    auto counter = Read(
        R"({ "components": [ { "type": "brimTextMesh" }, { "type": "GUIDynamicCounter", "counterLabel": ".", "isRoundCounter": true } ] })")
                       ->GetComponent<GUIDynamicCounter>();
    int ends = 0;
    counter->OnCounterValueChangeEnded += [&] { ends++; };
    counter->SetValue(7, false, "x");
    Step();
    EXPECT_EQ(counter->CounterLabel()->GetText(), "x1");
    Step(60);
    EXPECT_EQ(counter->CounterLabel()->GetText(), "x10");
    EXPECT_EQ(ends, 1);
    // In the same time, however many frames it takes.
    for (int rate : {30, 60, 120}) {
        counter->SetValue(0, true);
        counter->SetValue(1000);
        for (int i = 0; i < rate / 5; i++) Scene::Step(1.0f / float(rate));
        EXPECT_NEAR(std::stoi(counter->CounterLabel()->GetText().substr(1)), 718, 5) << rate;
    }
}

TEST_F(ControlsTest, BouncesUntilItIsStopped) {
    auto control = Read(
        R"({ "components": [ { "type": "TweenScale" }, { "type": "GUIBounceControl", "loopBounce": true, "middleDelay": 0.2, "duration": 0.1 } ] })")
                       ->GetComponent<GUIBounceControl>();
    control->Play();
    int starts = 0;
    float before = 1;
    for (int i = 0; i < 120; i++) {
        Step();
        float now = control->GetTransform().LocalScale().x;
        starts += now < before;
        before = now;
    }
    EXPECT_NEAR(starts, 6, 1);
    control->Stop(true);
    EXPECT_EQ(control->GetTransform().LocalScale().x, 0);
}

TEST_F(ControlsTest, ControlsWithoutTweensShowTheirObjects) {
    auto control = Read(
        R"({ "components": [ { "type": "GUIControl", "deactivateOnHideObjects": [ "inside" ] } ], "children": [ { "name": "inside" } ] })")
                       ->GetComponent<GUIControl>();
    for (bool isShown : {true, false, true}) {
        isShown ? control->Show() : control->Hide();
        Step(20);
        EXPECT_EQ(control->Owner().Find("inside")->IsActive(), isShown);
    }
}

TEST_F(ControlsTest, WhoeverWaitsHearsThatAControlHasComeToRest) {
    auto control = Read(
        R"({ "components": [ { "type": "TweenScale", "duration": 0.2 }, { "type": "GUIControl", "tweensData": [ { "tween": "." } ] } ] })")
                       ->GetComponent<GUIControl>();
    for (int frames = 1; frames < 8; frames++) {
        std::string heard;
        control->Show([&](GUIControl&) { heard += "shown "; });
        Step(frames);
        control->Hide([&](GUIControl&) { heard += "hidden "; });
        Step(30);
        EXPECT_EQ(heard, "shown hidden ") << frames;
        EXPECT_FALSE(control->Owner().IsActive());
    }
}

TEST_F(ControlsTest, CountersReachLargeNumbers) {
    auto counter = Read(
        R"({ "components": [ { "type": "brimTextMesh" }, { "type": "GUIDynamicCounter", "counterLabel": "." } ] })")
                       ->GetComponent<GUIDynamicCounter>();
    int ends = 0;
    counter->OnCounterValueChangeEnded += [&] { ends++; };
    counter->SetValue(3000001);
    Step(200);
    EXPECT_EQ(counter->CounterLabel()->GetText(), "3000001");
    EXPECT_EQ(ends, 1);
}

// Writes down which item has called it by name.
class Receiver : public Component {
public:
    void Hear() { heard += brimUIItem::Sender()->Name() + " "; }
    std::string heard;
    DESCRIBE(Receiver, Component)
    static void DescribeAttributes(Type& type) { type.AddMethod("Hear", &Receiver::Hear); }
};
DESCRIBED(Receiver)

TEST_F(ControlsTest, MethodsAreCalledByName) {
    auto clicked = Read(R"({ "components": [ { "type": "Receiver" }, { "type": "brimUIItem", "sendMessageTarget": ".",
        "SendMessageOnDownMethodName": "Hear", "SendMessageOnReleaseMethodName": "Hear" } ] })");
    clicked->GetComponent<brimUIItem>()->SimulateClick();
    EXPECT_EQ(clicked->GetComponent<Receiver>()->heard, "object object ");

    auto button =
        Read(R"({ "components": [ { "type": "TweenScale", "duration": 0.1 }, { "type": "TweenRotation", "duration": 0.1,
        "end": [0, 0, 90], "invokeWhenFinished": { "script": ".", "method": "SetEndStateDefault" } },
        { "type": "brimUIItem", "sendMessageTarget": ".", "SendMessageOnClickMethodName": "SetEndStateDefault" } ] })");
    button->GetComponent<brimUIItem>()->SimulateClick();
    Step(10);
    EXPECT_TRUE(button->GetComponent<TweenScale>()->IsEndStateSet());
    // The component itself goes before the others on its object.
    InvokeData last;
    last.script = button->GetComponent<TweenRotation>();
    last.method = "SetBeginStateDefault";
    EXPECT_TRUE(last.Call());
    EXPECT_TRUE(button->GetComponent<TweenRotation>()->IsRun());
    EXPECT_FALSE(button->GetComponent<TweenScale>()->IsRun());

    auto control = Read(
        R"({ "components": [ { "type": "GUIControl" }, { "type": "TweenScale", "duration": 0.1, "invokeWhenFinished": { "script": ".", "method": "Grow" } } ] })");
    control->GetComponent<TweenScale>()->Play(true);
    Step(10);
    EXPECT_EQ(complaints, "'object' has no method 'Grow' to call.\n");
}

struct ScrollViewTest : LegacyTest {
    // Four pages of 200 units, 600 to scroll; the finger moves up to see what is below.
    ScrollViewTest() {
        auto item = AddItem("view", {0, 0, 0}, {600, 1000});
        content = SceneObject::Create("content", &item->Owner());
        for (int i = 0; i < 4; i++)
            SceneObject::Create("page", content)->GetTransform().SetLocalPosition({0, -200 * i, 0});
        view = Instantiate(
            *Template::Read(
                JsonNode::Parse(
                    R"({ "components": [ { "type": "brimUIScrollView", "contentLength": 600, "snap": true } ] })"),
                "scroll"))
                   ->GetComponent<brimUIScrollView>();
        view->SetContentContainer(&content->GetTransform());
        view->SetBackgroundBtn(item);
        view->OnFinishedSnap += [this](Ref<Transform> child) { snapped = child ? child->Owner().SiblingIndex() : -1; };
    }
    void Swipe(float from, float to, int frames) {
        Press({0, from});
        for (int i = 1; i <= frames; i++) Move({0, from + (to - from) * float(i) / float(frames)});
        Release({0, to});
    }
    Ref<SceneObject> content;
    Ref<brimUIScrollView> view;
    int snapped = -2;
};

TEST_F(ScrollViewTest, ComesToRestAtAPage) {
    Swipe(-100, 0, 10);
    EXPECT_GT(view->ContentOffsetValue(), 50);
    Step(200);
    EXPECT_GE(snapped, 1);
    EXPECT_NEAR(view->ContentOffsetValue(), snapped * 200, 0.01f);

    view->ScrollTo(&content->Children()[3]->GetTransform(), 20);
    Step(200);
    EXPECT_NEAR(view->ContentOffsetValue(), 600, 0.01f);
    Press({0, 0});
    Release({5, 5});
    EXPECT_EQ(snapped, -1);
}

TEST_F(ScrollViewTest, ATapMovesNothing) {
    // The end lies between two pages.
    view->SetContentLength(480);
    view->SetContentOffsetValue(480);
    Press({0, 0});
    Release({0, 0});
    Step(100);
    EXPECT_EQ(view->ContentOffsetValue(), 480);
    // A finger is never quite still.
    Press({0, 0});
    Move({3, -8});
    Release({3, -8});
    Step(100);
    EXPECT_NEAR(view->ContentOffsetValue(), 480, 0.01f);
}

TEST_F(ScrollViewTest, SpringsBackFromItsEnds) {
    Press({0, 0});
    for (int i = 1; i < 20; i++) Move({0, -10.0f * i});
    EXPECT_LT(view->ContentOffsetValue(), -20);
    EXPECT_GT(view->ContentOffsetValue(), -190);
    Release({0, -190});
    Step(100);
    EXPECT_NEAR(view->ContentOffsetValue(), 0, 0.01f);
    view->SetContentLength(0);
    Swipe(0, 300, 5);
    EXPECT_NEAR(view->ContentOffsetValue(), 0, 0.01f);
}

TEST_F(ScrollViewTest, WhatIsPulledBeyondAnEndSpringsBackWhenItIsSeenAgain) {
    for (bool isSwitchedOff : {true, false}) {
        Press({0, 0});
        for (int i = 1; i < 20; i++) Move({0, -10.0f * i});
        EXPECT_LT(view->ContentOffsetValue(), -20);
        if (isSwitchedOff)
            view->Owner().SetActive(false);
        else
            Scene::SendFocus(false);
        Release({0, -190});
        Step(10);
        view->Owner().SetActive(true);
        Step(100);
        EXPECT_NEAR(view->ContentOffsetValue(), 0, 0.01f) << isSwitchedOff;
    }
}

TEST_F(ScrollViewTest, APagedListThatLosesItsFingerComesToRestAtAPage) {
    for (int way = 0; way < 2; way++)
        for (int pulled : {20, 90, 130, 330}) {
            view->SetContentOffsetValue(0);
            Press({0, 0});
            for (int i = 1; i <= 10; i++) Move({0, float(pulled * i) / 10});
            way == 0 ? view->Owner().SetActive(false) : Scene::SendFocus(false);
            Release({0, float(pulled)});
            view->Owner().SetActive(true);
            Step(200);
            float page = view->ContentOffsetValue() / 200;
            EXPECT_NEAR(page, std::round(page), 0.001f) << way << " " << pulled;
            Swipe(-100, 0, 10);
            EXPECT_GT(view->ContentOffsetValue(), page * 200 + 50) << "deaf";
            Step(200);
        }
}

TEST_F(ScrollViewTest, APressThatIsInterruptedIsNoTap) {
    for (bool isHidden : {true, false}) {
        Press({0, 0});
        isHidden ? view->Owner().SetActive(false) : Scene::SendFocus(false);
        EXPECT_EQ(snapped, -2) << isHidden;
        Release({0, 0});
        view->Owner().SetActive(true);
        Step();
    }
}

TEST_F(ScrollViewTest, AListThatGoesUnderTheFingerTurnsToNoPage) {
    int turned = 0;
    view->OnStartSnap += [&](Ref<Transform>) { turned++; };
    Press({0, 0});
    for (int i = 1; i <= 10; i++) Move({0, 13.0f * float(i)});
    DestroyNow(&view->Owner());
    EXPECT_EQ(turned, 0);
}

TEST_F(ScrollViewTest, WhoeverHearsThatTheContentRestsMaySendItOn) {
    bool isSent = false;
    view->OnFinishedSnap += [&](Ref<Transform>) {
        if (!std::exchange(isSent, true)) view->SetContentOffsetValue(400);
    };
    // After a tap, and when it has sprung back from its end.
    for (float pulled : {0, -190}) {
        view->SetContentOffsetValue(0);
        isSent = false;
        Swipe(0, pulled, 20);
        Step(200);
        EXPECT_NEAR(view->ContentOffsetValue(), 400, 0.01f) << pulled;
    }
}

TEST_F(ScrollViewTest, AMirroredListComesToRestAtAPageToo) {
    auto mirrored = Instantiate(
        *Template::Read(
            JsonNode::Parse(
                R"({ "components": [ { "type": "brimUIScrollView", "contentLength": 600, "snap": true, "isInverse": true } ] })"),
            "scroll"))
                        ->GetComponent<brimUIScrollView>();
    DestroyNow(view);
    for (SceneObject* page : content->Children())
        page->GetTransform().SetLocalPosition(-page->GetTransform().LocalPosition());
    mirrored->SetContentContainer(&content->GetTransform());
    mirrored->ScrollTo(&content->Children()[2]->GetTransform(), 20);
    Step(200);
    // The page lies where the first one was.
    EXPECT_NEAR(content->Children()[2]->GetTransform().Position().y, 0, 0.01f);
}

TEST_F(ScrollViewTest, ASecondFingerTakesTheListAsItIs) {
    Input::SetMultiTouch(true);
    Press({0, -100}, 1);
    for (int i = 1; i < 10; i++) Move({0, -100 + 10 * i}, 1);
    float before = view->ContentOffsetValue();
    Press({0, 300}, 2);
    Step(3);
    EXPECT_NEAR(view->ContentOffsetValue(), before, 10);
}

TEST_F(ControlsTest, AScrollbarThatWasOffShowsWhereTheListIs) {
    auto list =
        Read(R"({ "components": [ { "type": "brimUIScrollView", "contentLength": 100, "contentContainer": "content" } ],
        "children": [ { "name": "content" }, { "name": "begin" },
            { "name": "end", "components": [ { "type": "Transform", "position": [0, 50, 0] } ] },
            { "name": "bar", "components": [ { "type": "brimSprite" }, { "type": "SimpleScrollBar", "scrollView": ".",
                "beginTransform": "begin", "endTransform": "end", "barSprite": "bar", "isInversed": true } ] } ] })");
    auto bar = list->Find("bar");
    bar->SetActive(false);
    list->GetComponent<brimUIScrollView>()->SetContentOffsetValue(40);
    bar->SetActive(true);
    Step();
    EXPECT_EQ(bar->GetTransform().Position().y, 20);
}

TEST_F(ControlsTest, AControlThatIsSwitchedOffOnItsWayComesToItsEnd) {
    for (const char* type : {"GUIControl", "GUIBounceControl"}) {
        auto page = SceneObject::Create("page");
        auto control = Instantiate(*Template::Read(JsonNode::Parse(
                                                       R"({ "components": [ { "type": "TweenScale", "duration": 0.2 },
            { "type": ")" + std::string(type) + R"(", "tweensData": [ { "tween": "." } ] } ] })"),
                                       "control"),
            page)
                           ->GetComponent<GUIControl>();
        control->ShowImmediately();
        Step(60);
        int calls = 0;
        control->Hide([&](GUIControl&) { calls++; });
        Step(5);
        page->SetActive(false);
        Step(5);
        page->SetActive(true);
        Step(60);
        EXPECT_EQ(calls, 1) << type;
        EXPECT_FALSE(control->Owner().IsActive()) << type;
    }
}

constexpr const char* Scaled =
    R"({ "components": [ { "type": "Transform", "scale": [2, 2, 1] }, { "type": "BoxCollider", "size": [100, 100, 1] },
    { "type": "brimUIItem" }, { "type": "UIButtonScaler" }, { "type": "TweenScale", "begin": [0, 0, 1], "end": [2, 2, 1], "duration": 0.2 } ] })";

TEST_F(ControlsTest, AButtonThatWasHiddenComesBackInItsSize) {
    auto button = Read(Scaled);
    auto hide = button->GetComponent<TweenScale>();
    hide->SetEndStateImmediately();
    Step(2);
    hide->SetBeginState();
    Step(30);
    button->SetActive(false);
    button->SetActive(true);
    EXPECT_EQ(button->GetTransform().LocalScale(), Vector3(2, 2, 1));
}

TEST_F(ControlsTest, ALargeButtonIsTouchedUpToItsEdge) {
    auto button = Read(Scaled);
    int clicks = 0;
    button->GetComponent<brimUIItem>()->OnClick += [&](brimUIItem&) { clicks++; };
    Step();
    Press({95, 0});
    Step(20);
    Release({95, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, TheCopyOfAPressedButtonIsNotPressed) {
    auto button = Read(R"({ "components": [ { "type": "BoxCollider", "size": [100, 100, 1] }, { "type": "brimUIItem" },
        { "type": "UIButtonScaler" }, { "type": "GUIButtonStateSwitcher", "contentRoot": "content", "pressedOffset": -6 } ],
        "children": [ { "name": "content" } ] })");
    Press({0, 0});
    Step(20);
    auto copy = Instantiate(*button);
    EXPECT_EQ(copy->GetTransform().LocalScale(), Vector3(1));
    EXPECT_EQ(copy->Find("content")->GetTransform().LocalPosition().y, 0);
    EXPECT_EQ(copy->GetComponent<BoxCollider>()->size.x, 100);
}

TEST_F(ControlsTest, TheCopyOfAMovementComesToTheSameEnd) {
    for (bool isBouncing : {false, true})
        for (int frames : {5, 25, 45}) {
            auto object = Read(R"({ "components": [ { "type": "TweenScale", "end": [2, 2, 1], "duration": 0.4 },
                { "type": "GUIBounceControl", "loopBounce": true, "duration": 0.4, "middleDelay": 0.3 } ] })");
            if (isBouncing)
                object->GetComponent<GUIBounceControl>()->Play();
            else
                object->GetComponent<TweenScale>()->SetEndState(0.3f);
            Step(frames);
            auto copy = Instantiate(*object);
            for (int i = 0; i < 120; i++) {
                ASSERT_EQ(copy->GetTransform().LocalScale(), object->GetTransform().LocalScale())
                    << isBouncing << " " << frames << " " << i;
                Step();
            }
        }
}

TEST_F(ControlsTest, TheCopyOfAMovingListComesToRest) {
    for (int frames : {0, 2, 5}) {
        auto list =
            Read(R"({ "components": [ { "type": "BoxCollider", "size": [600, 1000, 1] }, { "type": "brimUIItem" },
            { "type": "brimUIScrollView", "contentLength": 200, "snap": true, "contentContainer": "content", "backgroundBtn": "." } ],
            "children": [ { "name": "content", "children": [ { "name": "first" },
                { "name": "second", "components": [ { "type": "Transform", "position": [0, -200, 0] } ] } ] } ] })")
                ->GetComponent<brimUIScrollView>();
        for (float pull : {-10, 13}) {
            Press({0, 0});
            for (int i = 1; i < 12; i++) Move({0, pull * float(i)});
            auto held = Instantiate(*list);
            held->GetComponent<BoxCollider>()->SetEnabled(false);
            Release({0, pull * 11});
            Step(frames);
            auto copy = Instantiate(*list);
            Step(200);
            for (const auto& each : {list, held, copy})
                EXPECT_NEAR(std::fmod(each->ContentOffsetValue(), 200), 0, 0.01f) << frames << pull;
            EXPECT_NEAR(copy->ContentOffsetValue(), list->ContentOffsetValue(), 0.01f);
            DestroyNow(&held->Owner());
            DestroyNow(&copy->Owner());
        }
        DestroyNow(&list->Owner());
    }
}

TEST_F(ControlsTest, ACounterWritesWhatItIsGiven) {
    auto counter = Read(
        R"({ "components": [ { "type": "brimTextMesh", "data": { "text": "?" } }, { "type": "GUIDynamicCounter", "counterLabel": "." } ] })")
                       ->GetComponent<GUIDynamicCounter>();
    counter->SetValue(0);
    Step();
    EXPECT_EQ(counter->CounterLabel()->GetText(), "0");
}

// The panel shrinks to nothing while a button on it is still on its way.
TEST_F(ControlsTest, AScreenIsHiddenWhenItsPanelGoesBeforeWhatLiesOnIt) {
    auto add = [](const char* name, Ref<SceneObject> parent, float duration) {
        auto control = Add<GUIControl>(name, Vector3(0), parent);
        TweenData data;
        data.tween = control->Owner().AddComponent<TweenScale>();
        data.tween->duration = duration;
        control->tweensData = {data};
        return control;
    };
    auto screen = Add<GUIControl>("screen");
    auto panel = add("panel", &screen->Owner(), 0.1f), button = add("button", &panel->Owner(), 0.5f);
    for (const auto& control : {panel, button}) {
        screen->controlsData.emplace_back();
        screen->controlsData.back().control = control;
    }
    screen->ShowImmediately();
    int calls = 0;
    screen->Hide([&](GUIControl&) { calls++; });
    button->Hide([&](GUIControl&) { calls++; });
    Step(120);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(screen->IsHidden());
    // It comes back as a whole.
    screen->Show();
    Step(120);
    EXPECT_TRUE(screen->IsShown());
    EXPECT_EQ(button->GetTransform().Scale(), Vector3(1));
}

}

}

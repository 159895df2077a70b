#include "engine/core/Json.h"
#include "legacy/gui/GUIControl.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/toolkit/brimTextMesh.h"
#include "legacy/tweens/TweenComponents.h"
#include "legacy/tweens/TweensCurves.h"
#include "tests/LastWish.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct TweenerTest : LegacyTest {
    static void StepBy(float seconds) { Scene::Step(seconds); }
    Ref<TweenScale> tween = Add<TweenScale>("tween");
};

TEST_F(TweenerTest, GoesOnceToAndFro) {
    std::string heard;
    tween->SetEndState(0, [&](Tweener&) { heard += "end "; });
    tween->invokeWhenFinished.toDo = [&] { heard += "action "; };
    tween->AddTimedCallback("once", 0.5f, [&](Tweener&) { tween->RemoveTimedCallback("once"); });
    tween->AddTimedCallback("half", 0.5f, [&](Tweener&) { heard += "half "; });
    tween->duration = 2;
    tween->scaleDuration = 0.5f;
    StepBy(0.25f);
    EXPECT_FLOAT_EQ(tween->Factor(), 0.25f);
    EXPECT_FLOAT_EQ(tween->Current().x, 0.25f);
    for (int i = 0; i < 4; i++) StepBy(0.3f);
    EXPECT_EQ(heard, "half end action ");
    EXPECT_TRUE(tween->IsEndStateSet());
    EXPECT_FALSE(tween->IsRun());

    tween->SetBeginState(1);
    StepBy(0.9f);
    EXPECT_EQ(tween->Factor(), 1);
    for (int i = 0; i < 3; i++) StepBy(0.6f);
    EXPECT_TRUE(tween->IsBeginStateSet());

    // Below an inactive object it is there at once.
    tween->Owner().SetActive(false);
    bool isCalled = false;
    tween->SetEndState(5, [&](Tweener&) { isCalled = true; });
    EXPECT_TRUE(isCalled);
    EXPECT_EQ(tween->Current(), Vector3(1));
}

TEST_F(TweenerTest, WhatIsSetWhileAnObjectSleepsHolds) {
    // A popup that has never been seen grows when it opens.
    auto popup = SceneObject::Create("popup"), page = SceneObject::Create("page");
    popup->SetActive(false);
    page->SetActive(false);
    auto content = SceneObject::Create("content", popup);
    content->GetTransform().SetLocalScale(0);
    TweenScale::SetScale(*content, Vector3(1), 0.2f);
    auto placed = Add<TweenScale>("placed", Vector3(0), page);
    Json::Fill(*placed, JsonNode::Parse(R"({ "shouldSetBeginStateAtStart": true })"));
    placed->SetEndState();
    StepBy(1);
    popup->SetActive(true);
    page->SetActive(true);
    StepBy(0.1f);
    EXPECT_FLOAT_EQ(content->GetTransform().LocalScale().x, 0.5f);
    StepBy(0.2f);
    EXPECT_EQ(content->GetTransform().LocalScale(), Vector3(1));
    EXPECT_EQ(placed->Current(), Vector3(1));

    // On its way back it is switched off, and then told to be at its end.
    tween->SetEndStateImmediately();
    tween->SetBeginState();
    StepBy(0.5f);
    tween->Owner().SetActive(false);
    tween->SetEndState();
    tween->Owner().SetActive(true);
    for (int i = 0; i < 5; i++) StepBy(0.3f);
    EXPECT_EQ(tween->Current(), Vector3(1));
}

TEST_F(TweenerTest, ACallMaySetTheNextOne) {
    std::string heard;
    auto burden = std::make_shared<std::string>("first ");
    tween->duration = 0.1f;
    tween->invokeWhenFinished.toDo = [&, burden = std::move(burden)] {
        std::weak_ptr<std::string> kept = burden;
        tween->invokeWhenFinished.toDo = [&] { heard += "second"; };
        heard += kept.expired() ? "lost " : *burden;
        tween->SetBeginState();
    };
    tween->SetEndState();
    for (int i = 0; i < 6; i++) StepBy(0.1f);
    EXPECT_EQ(heard, "first second");
    // Also a timer, and at once.
    tween->RunWaitTimer(0, [&] { tween->RunWaitTimer(1, [&] { heard += " never"; }); });
    tween->ResetWaitTimer();
    for (int i = 0; i < 3; i++) StepBy(1);
    EXPECT_EQ(heard, "first second");
}

struct RestlessScale {
    Ref<SceneObject> object = SceneObject::Create("object");
    Ref<TweenScale> tween = object->AddComponent<TweenScale>();
    ~RestlessScale() { DestroyNow(object); }
    void Live(std::mt19937& chance) {
        float some = static_cast<float>(chance() % 4) / 4;
        switch (chance() % 8) {
        case 0: tween->SetEndState(some); break;
        case 1: tween->SetBeginState(some); break;
        case 2: tween->SetDelay(some); break;
        case 3: object->SetActive(!object->IsActive()); break;
        case 4: TweenScale::SetScale(*object, Vector3(some), some); break;
        default: Scene::Step(some); break;
        }
    }
    void Wish() {
        object->SetActive(true);
        object->GetTransform().SetLocalScale(1);
        TweenScale::SetScale(*object, Vector3(3), 0.5f);
    }
    std::string Outcome() {
        std::string scales;
        for (int i = 0; i < 7; i++) {
            Scene::Step(0.1f);
            scales += std::to_string(std::lround(object->GetTransform().LocalScale().x * 100)) + " ";
        }
        return scales;
    }
};

TEST_F(TweenerTest, TheLastWishCounts) { ExpectTheLastWishCounts<RestlessScale>(); }

TEST_F(TweenerTest, AGameRestsOnlyWhileNothingMoves) {
    EXPECT_GT(Scene::SecondsToNext(), 1000);
    tween->SetEndState(1);
    StepBy(0.1f);
    EXPECT_EQ(Scene::SecondsToNext(), 0);
    for (int i = 0; i < 3; i++) StepBy(1);
    EXPECT_GT(Scene::SecondsToNext(), 1000);
}

TEST_F(TweenerTest, EndsWhenThereIsNothingToChange) {
    auto blind = Add<TweenCameraSize>("blind");
    int ends = 0;
    blind->SetEndState(0, [&](Tweener&) { ends++; });
    for (int i = 0; i < 5; i++) StepBy(0.1f);
    EXPECT_EQ(complaints, "blind: there is no Camera to change.\n");
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(blind->IsEndStateSet());
}

TEST_F(TweenerTest, WaitsInTheTimeOfTheGame) {
    int calls = 0;
    tween->RunWaitTimer(1, [&] { calls++; });
    StepBy(0.9f);
    tween->RunWaitTimer(1, [&] { calls += 10; });
    StepBy(0.9f);
    EXPECT_EQ(calls, 0);
    StepBy(0.2f);
    EXPECT_EQ(calls, 10);
    tween->RunWaitTimer(1, [&] { calls++; });
    tween->ResetWaitTimer();
    StepBy(2);
    EXPECT_EQ(calls, 10);
}

TEST_F(TweenerTest, LoopsAndBounces) {
    struct Case {
        Style style;
        bool isReversed;
        float from, to, then;
    };
    for (const Case& each :
        {Case{Style::PingPong, false, 0.98f, 0.97f, 0.92f}, Case{Style::PingPong, true, 0.02f, 0.03f, 0.08f},
            Case{Style::Loop, false, 0.98f, 0.03f, 0.08f}, Case{Style::Loop, true, 0.02f, 0.97f, 0.92f}}) {
        auto fresh = Add<TweenScale>("fresh");
        fresh->style = each.style;
        fresh->SetReversed(false);
        fresh->SetEnabled(true);
        StepBy(each.from);
        fresh->SetReversed(each.isReversed);
        StepBy(0.05f);
        EXPECT_NEAR(fresh->Factor(), each.to, 1e-5f) << int(each.style) << each.isReversed;
        StepBy(0.05f);
        EXPECT_NEAR(fresh->Factor(), each.then, 1e-5f) << int(each.style) << each.isReversed;
    }
    // Switched to "once" on its way back, it goes to its end all the same.
    tween->style = Style::PingPong;
    tween->Play(true);
    StepBy(0.9f);
    StepBy(0.3f);
    tween->style = Style::Once;
    tween->SetEndState();
    StepBy(0.1f);
    StepBy(1);
    EXPECT_TRUE(tween->IsEndStateSet());
    for (Method method : {Method::Linear, Method::EaseIn, Method::EaseOut, Method::EaseInOut})
        for (bool isSteep : {false, true}) {
            EXPECT_NEAR(ApplyMethod(0, method, isSteep), 0, 1e-6f);
            EXPECT_NEAR(ApplyMethod(1, method, isSteep), 1, 1e-6f);
        }
    EXPECT_NEAR(ApplyMethod(0.5f, Method::EaseInOut), 0.5f, 1e-6f);
    EXPECT_LT(ApplyMethod(0.25f, Method::EaseIn), ApplyMethod(0.25f, Method::EaseIn, false));
}

TEST_F(TweenerTest, ColoursWhateverTheObjectShows) {
    auto sprite = Add<brimSprite>("sprite");
    sprite->SetSprite(MakeSprites(), 0);
    auto fade = TweenColor::SetColor(sprite->Owner(), {0, 0, 0, 0}, 1);
    fade->useChanelMask = {false, false, false, true};
    StepBy(0.5f);
    EXPECT_EQ(sprite->GetColor(), (Color{1, 1, 1, 0.5f}));
    StepBy(0.6f);
    EXPECT_FALSE(sprite->GetComponent<MeshRenderer>()->IsEnabled());
    sprite->SetColor(Color::White);
    EXPECT_TRUE(sprite->GetComponent<MeshRenderer>()->IsEnabled());

    auto text = Add<brimTextMesh>("text");
    auto quad = Add<ColorQuad>("quad");
    auto plain = Add<MeshRenderer>("plain");
    plain->SetSharedMaterial(Make<Material>("Colored"));
    for (const Component* shown : {(Component*)text.Get(), (Component*)quad.Get(), (Component*)plain.Get()})
        TweenColor::SetColor(shown->Owner(), {1, 0, 0, 1}, 1)->SetEndStateImmediately();
    // One whose target has gone leaves its own object alone.
    auto shared = TweenColor::SetColor(sprite->Owner(), Color::White, 1);
    shared->SetTarget(SceneObject::Create("target"));
    Destroy(shared->Target());
    StepBy(0.1f);
    sprite->SetColor({0, 1, 0, 1});
    StepBy(0.5f);
    EXPECT_EQ(sprite->GetColor(), (Color{0, 1, 0, 1}));
    EXPECT_EQ(text->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(quad->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(plain->SharedMaterial()->MainColor(), (Color{1, 0, 0, 1}));
}

TEST_F(TweenerTest, ControlsTellWhenTheirTreeIsAtRest) {
    tween->SetBeginStateImmediately();
    tween->duration = 0.5f;
    auto inner = Add<GUIControl>("inner"), outer = Add<GUIControl>("outer");
    TweenData grow;
    grow.tween = tween;
    grow.showDelay = 0.2f;
    grow.showDurationScale = 2;
    inner->tweensData = {grow};
    ControlData child;
    child.control = inner;
    child.showDelay = 0.1f;
    outer->controlsData = {child};
    EXPECT_FLOAT_EQ(outer->ShowDuration(), 1.3f);

    int calls = 0;
    outer->Show([&](GUIControl& control) { calls += &control == outer.Get(); });
    Step(75);
    EXPECT_TRUE(outer->IsAnimating());
    EXPECT_EQ(calls, 0);
    Step(15);
    EXPECT_TRUE(outer->IsShown());
    EXPECT_EQ(calls, 1);

    outer->Owner().SetActive(false);
    outer->Hide([&](GUIControl&) { calls++; });
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(outer->IsHidden());
}

TEST(TweensCurvesTest, KeepsCurvesByName) {
    TweensCurves curves;
    curves.AddCurve("default", Curve::Line(0, 0, 2, 2));
    auto found = curves.FindCurve("default_new"); // stays what it is
    curves.AddCurve("default", Curve::Line(0, 0, 3, 3));
    EXPECT_EQ(curves.IdList(), (std::vector<std::string>{"default", "default_new", "default_new_new"}));
    EXPECT_EQ(curves.GetCurve("default_new")->Duration(), 2);
    EXPECT_EQ(found->curve.Duration(), 2);
    EXPECT_EQ(curves.GetCurve("default")->Duration(), 1);
    EXPECT_FALSE(curves.GetCurve("other"));
    Curve curve = Curve::Line(0.1f, 0.25f, 0.9f, -0.75f);
    Json::Fill(curve, JsonNode::Parse(R"({"ends":"Loop"})"));
    AnimationCurveExtention::RoundEdges(curve, 0, 1, 0.5f);
    EXPECT_EQ(curve.Keys().front().value, 0);
    EXPECT_EQ(curve.Keys().back().value, -1);
    EXPECT_EQ(curve.Keys().back().time, 1);
    EXPECT_EQ(curve.Evaluate(1.5f), curve.Evaluate(0.5f));
}

TEST_F(TweenerTest, APositionIsGivenForTheBaseScreenAlsoBeforeTheTweenWakes) {
    // Everything is twice as large there.
    brimSystem::SetCurrentPlatform("4x");
    auto object = SceneObject::Create("object");
    object->SetActive(false);
    auto move = object->AddComponent<TweenPosition>();
    move->end = {10, 0, 0};
    move->SetEndState();
    object->SetActive(true);
    EXPECT_EQ(object->GetTransform().LocalPosition().x, 20);
}

}

}

#include "engine/core/Errors.h"
#include "engine/ui/Image.h"
#include "legacy/tweens/Changes.h"
#include "legacy/tweens/Eases.h"
#include "tests/LastWish.h"
#include "tests/legacy/LegacyFixture.h"

namespace HalvexTween {

namespace {

// Writes down the progress it sees.
struct Probe : TweenInterval {
    explicit Probe(float duration) : TweenInterval(duration) {}
    void Update(float progress) override { seen.push_back(progress); }
    std::vector<float> seen;
};

struct ActionTweenTest : Modules::Legacy::LegacyTest {
    void Run(TweenPointer tween, std::initializer_list<float> steps = {}) {
        RunTween(place, std::move(tween));
        for (float step : steps) Scene::Step(step);
    }
    // What a tween makes of a progress.
    float At(IntervalTween (*ease)(IntervalTween), float progress) {
        auto probe = std::make_shared<Probe>(1.0f);
        ease(probe)->Update(progress);
        return probe->seen[0];
    }
    Transform& place = SceneObject::Create("target")->GetTransform();
};

TEST_F(ActionTweenTest, IntervalsRunFromZeroToOne) {
    auto probe = std::make_shared<Probe>(0.5f);
    Run(probe, {0.1f, 0.125f, 0.125f, 0.25f, 0.1f});
    EXPECT_EQ(probe->seen, (std::vector<float>{0, 0.25f, 0.5f, 1}));
    EXPECT_FALSE(probe->Target());
    auto instant = std::make_shared<Probe>(0.0f);
    Run(instant, {0.1f, 0.1f, 0.1f});
    EXPECT_EQ(instant->seen, (std::vector<float>{0, 1}));
}

TEST_F(ActionTweenTest, TweensArePutTogether) {
    auto first = std::make_shared<Probe>(1.0f), second = std::make_shared<Probe>(3.0f);
    Sequence sequence({first, second});
    sequence.Start(place.Owner().AddComponent<TweenTarget>());
    sequence.Update(0.5f);
    EXPECT_EQ(first->seen, std::vector<float>{1});
    ASSERT_EQ(second->seen.size(), 1u);
    EXPECT_FLOAT_EQ(second->seen[0], 1 / 3.0f);
    sequence.Update(0);
    EXPECT_EQ(first->seen.back(), 0);

    Union both({first, second});
    both.Start(place.Owner().GetComponent<TweenTarget>());
    both.Update(0.25f);
    EXPECT_FLOAT_EQ(first->seen.back(), 0.75f);
    EXPECT_FLOAT_EQ(second->seen.back(), 0.25f);
    EXPECT_THROW(Repeat(first, 0), ArgumentError);

    // Steps that begin anew go on from where the last one has led.
    Run(std::make_shared<Repeat>(PositionBy({10, 0, 0}, 0.5f), 3), {0.1f, 0.7f, 0.1f, 1});
    EXPECT_FLOAT_EQ(place.Position().x, 30);
}

TEST_F(ActionTweenTest, CallsBackOnceOrInEveryRound) {
    // Alone, at the head, amid and beside others: once a round everywhere.
    int once = 0, alone = 0, head = 0, middle = 0, beside = 0;
    auto count = [](int& calls) { return Invoke([&](auto) { calls++; }, true); };
    auto pause = [] { return std::make_shared<Delay>(0.1f); };
    auto round = std::make_shared<Sequence>(std::vector<FiniteTween>{count(head), Invoke([&](auto) { once++; }),
        pause(), count(middle), std::make_shared<Union>(std::vector<FiniteTween>{count(beside), pause()})});
    Run(std::make_shared<Repeat>(round, 6));
    Run(std::make_shared<Repeat>(count(alone), 6));
    for (int i = 0; i < 60; i++) Scene::Step(0.03f);
    EXPECT_EQ((std::vector{once, alone, head, middle, beside}), (std::vector{1, 6, 6, 6, 6}));

    // A callback may end its own tween.
    auto forever = std::make_shared<RepeatForever>(
        std::make_shared<Sequence>(std::vector<FiniteTween>{Invoke(
                                                                [&](auto) {
                                                                    if (++head == 10) StopTween(place, 69);
                                                                },
                                                                true),
            pause()}));
    forever->Tag = 69;
    Run(forever);
    for (int i = 0; i < 60; i++) Scene::Step(0.03f);
    EXPECT_EQ(head, 10);
    EXPECT_EQ(complaints, "");
}

// Its own calls end it or start it anew.
struct RestlessTween {
    Transform& place = SceneObject::Create("target")->GetTransform();
    std::string heard;
    std::mt19937* chance = nullptr; // once it has its last wish, nobody disturbs it
    FiniteTween Say(const char* word) {
        return Invoke(
            [this, word](auto) {
                heard += word;
                int choice = chance ? (*chance)() % 8 : 8;
                if (choice < 2) StopAllTweens(place);
                if (choice == 0) RunTween(place, tween);
            },
            true);
    }
    FiniteTween Round(const char* first, const char* second) {
        return std::make_shared<Sequence>(
            std::vector<FiniteTween>{Say(first), std::make_shared<Delay>(0.1f), Say(second)});
    }
    TweenPointer tween = std::make_shared<Sequence>(
        std::vector<FiniteTween>{Round("a", "b"), std::make_shared<Repeat>(Round("c", "d"), 2),
            std::make_shared<Union>(std::vector<FiniteTween>{Round("e", "f"), Say("g")})});

    ~RestlessTween() { DestroyNow(&place.Owner()); }
    void Live(std::mt19937& random) {
        chance = &random;
        switch (random() % 8) {
        case 0: StopAllTweens(place); break;
        case 1:
            StopAllTweens(place);
            RunTween(place, tween);
            break;
        default: Scene::Step(0.01f * static_cast<float>(random() % 20));
        }
        chance = nullptr;
    }
    void Wish() {
        StopAllTweens(place);
        heard.clear();
        RunTween(place, tween);
    }
    std::string Outcome() {
        for (int i = 0; i < 30; i++) Scene::Step(0.03f);
        return heard;
    }
};

TEST_F(ActionTweenTest, TheLastWishCounts) { ExpectTheLastWishCounts<RestlessTween>(); }

TEST_F(ActionTweenTest, ASequenceMayStartItselfAnew) {
    std::string heard;
    TweenPointer tween;
    auto say = [&](const char* word) {
        return Invoke(
            [&, word](auto) {
                heard += word;
                if (heard != "ab") return;
                StopTween(place, tween);
                RunTween(place, tween);
            },
            true);
    };
    tween = std::make_shared<Sequence>(
        std::vector<FiniteTween>{say("a"), std::make_shared<Delay>(0.1f), say("b"), say("c")});
    Run(tween);
    for (int i = 0; i < 20; i++) Scene::Step(0.03f);
    EXPECT_EQ(heard, "ababc");
}

TEST_F(ActionTweenTest, ActionsChangeTheObject) {
    auto check = [&](IntervalTween tween, float progress, Vector3 expected, auto read) {
        place.SetPosition({1, 2, 5});
        place.SetEuler({0, 0, 0});
        tween->Start(place.Owner().AddComponent<TweenTarget>());
        tween->Update(progress);
        Vector3 value = read();
        for (int i = 0; i < 3; i++) EXPECT_NEAR(value[i], expected[i], 0.001f) << i;
    };
    auto position = [&] { return place.Position(); };
    check(PositionBy({3, 0, 0}, 1), 0.5f, {2.5f, 2, 5}, position);
    check(PositionTo({3, 6, 9}, 1, Space::World, XY), 0.5f, {2, 4, 5}, position);
    check(JumpBy({0, 4, 2}, 2, 1, 1), 0.25f, {1, 4, 7}, position);
    check(JumpBy({0, 4, 0}, 0, 1, 1), 0.5f, {1, 5, 5}, position);
    check(PositionDropTo({5, 10, 3}, 1, 2, true), 0.25f, {1.25f, 6, 3}, position);
    check(PositionRandom({1, 2, 0}, 3, 3, 1), 0, {1, 2, 5}, position);
    check(ScaleTo({3, 3, 3}, 1, XY), 1, {3, 3, 1}, [&] { return place.LocalScale(); });

    struct Case {
        float from, to;
        RotationDirection direction;
        float quarter;
    };
    for (auto [from, to, direction, quarter] : {Case{350, 10, RotationDirection::Clockwise, -85},
             Case{350, 10, RotationDirection::ShortestArc, 5}, Case{350, 10, RotationDirection::Counterclockwise, 5},
             Case{0, 90, RotationDirection::Clockwise, -67.5f}, Case{0, -360, RotationDirection::Clockwise, -90}}) {
        place.SetEuler({0, 0, from});
        auto tween = RotationTo({0, 0, to}, 1, direction);
        tween->Start(place.Owner().AddComponent<TweenTarget>());
        tween->Update(0.25f);
        EXPECT_NEAR(std::remainder(place.Euler().z - from - quarter, 360.0f), 0, 0.01f) << from << " " << to;
    }

    // Half a turn goes over the top.
    place.SetEuler({0, 0, 0});
    Run(ChangeRotation::ByX(180, 0.1f), {0.1f, 0.06f, 0.04f});
    EXPECT_NEAR((place.Rotation() * Vector3(0, 1, 0)).y, -1, 0.001f);

    // What one leaves alone another may change.
    place.SetPosition({0, 0, 0});
    Run(ChangePosition::ByX(4, 0.1f));
    Run(ChangePosition::ToY(5, 0.1f), {0.1f, 0.1f});
    EXPECT_EQ(place.Position(), Vector3(4, 5, 0));

    auto picture = place.Owner().AddComponent<Image>();
    Run(ChangeColor::ByRGB(0, -255, -51, 0.1f), {0.1f, 0.1f});
    EXPECT_EQ(ToColor32(picture->GetColor()), (Color32{255, 0, 204}));
    Run(ColorTo(0xFFFFFFFFu, 0.1f), {0.1f, 0.1f});
    Run(OpacityTo(0.5f, 0.1f), {0.1f, 0.1f});
    EXPECT_EQ(picture->GetColor(), (Color{1, 1, 1, 0.5f}));
    Run(DestroyObject(picture), {0.1f});
    EXPECT_FALSE(picture);
}

TEST_F(ActionTweenTest, AGameRestsOnlyWhileNothingRuns) {
    Run(std::make_shared<Delay>(0.5f), {0.1f, 0.1f});
    EXPECT_EQ(Scene::SecondsToNext(), 0);
    Scene::Step(1);
    EXPECT_GT(Scene::SecondsToNext(), 1000);
}

TEST_F(ActionTweenTest, ABrokenTweenStopsAlone) {
    struct Broken : TweenInstant {
        void Act() override { throw InvalidOperationError("broken"); }
    };
    auto after = std::make_shared<Probe>(1.0f);
    Run(std::make_shared<Broken>());
    Run(after, {0.1f, 0.1f});
    EXPECT_EQ(after->seen.size(), 1u); // it waited for a frame
    EXPECT_NE(complaints.find("broken"), std::string::npos);
    DestroyNow(&place.Owner());
    Scene::Step(0.1f);
    EXPECT_FALSE(after->Target());
    EXPECT_EQ(after->seen.size(), 1u);
}

TEST_F(ActionTweenTest, WhatFollowsADestructionHappens) {
    std::string heard;
    auto tell = [&](const char* what) { return Invoke([&heard, what](auto) { heard += what; }); };
    Run(std::make_shared<Sequence>(
            std::vector<FiniteTween>{PositionBy({1, 0, 0}, 0.1f), DestroyObject(&place.Owner()), tell("sequence ")}),
        {0.1f, 0.2f, 0.1f});
    Transform& other = SceneObject::Create("other")->GetTransform();
    RunTween(other, std::make_shared<Union>(std::vector<FiniteTween>{DestroyObject(&other.Owner()), tell("union ")}));
    Scene::Step(0.1f);
    EXPECT_EQ(heard, "sequence union ");
    EXPECT_EQ(complaints, "");
}

TEST_F(ActionTweenTest, ATweenThatCannotStopHoldsNobodyUp) {
    struct Clinging : TweenInstant {
        void Act() override {}
        void Stop() override { throw InvalidOperationError("clinging"); }
    };
    Run(std::make_shared<Clinging>(), {0.1f});
    Run(ChangePosition::ToX(5, 0.1f), {0.1f, 0.1f});
    EXPECT_EQ(place.Position().x, 5);
    EXPECT_NE(complaints.find("clinging"), std::string::npos);
}

TEST_F(ActionTweenTest, StepsThatBounceEndAtTheirPlace) {
    auto step = [](float way) { return PositionBy({way, 0, 0}, 0.5f); };
    auto sequence = [&] { return std::make_shared<Sequence>(std::vector<FiniteTween>{step(10), step(20), step(5)}); };
    const std::pair<IntervalTween, float> cases[] = {{sequence(), 35}, {std::make_shared<Repeat>(step(10), 5), 50},
        {std::make_shared<Repeat>(sequence(), 3), 105},
        {std::make_shared<Sequence>(std::vector<FiniteTween>{EaseBounceIn(sequence()), sequence()}), 70}};
    for (const auto& [steps, end] : cases)
        for (auto* bounce : {EaseBounceIn, EaseBounceOut, EaseBounceInOut}) {
            place.SetPosition({0, 0, 0});
            Run(bounce(steps));
            for (int i = 0; i < 400; i++) {
                Scene::Step(0.02f);
                EXPECT_LE(place.Position().x, end + 0.01f);
            }
            EXPECT_NEAR(place.Position().x, end, 0.01f);
        }
}

TEST_F(ActionTweenTest, EasesBendTheProgress) {
    auto backIn = [](IntervalTween tween) { return EaseBackIn(tween, 1.70158f); };
    auto rateOut = [](IntervalTween tween) { return EaseRateOut(tween, 2); };
    auto elastic = [](IntervalTween tween) { return EaseElasticOut(tween, 0.7853982f); };
    EXPECT_NEAR(At(backIn, 0.5f), -0.0876975f, 1e-6f);
    EXPECT_FLOAT_EQ(At(EaseExponentialIn, 0.5f), 0.03125f);
    EXPECT_FLOAT_EQ(At(rateOut, 0.25f), 0.5f);
    EXPECT_NEAR(At(elastic, 0.5f), 1 + std::exp2(-5.0f) * std::sin((0.5f - 0.19634955f) * 8), 1e-5f);
    for (auto* ease : {EaseBounceIn, EaseBounceOut, EaseBounceInOut, EaseExponentialIn, EaseExponentialOut,
             EaseExponentialInOut, EaseSinIn, EaseSinOut, EaseSinInOut}) {
        EXPECT_NEAR(At(ease, 0), 0, 1e-6f);
        EXPECT_NEAR(At(ease, 1), 1, 1e-6f);
    }
    EXPECT_THROW(EaseCurve("missing", std::make_shared<Delay>(1.0f)), KeyNotFoundError);
}

TEST_F(ActionTweenTest, EasesThatSwingBackStayNumbers) {
    // The eases go below 0 and beyond 1, where roots and powers end.
    for (auto* swing : {+[](IntervalTween tween) { return EaseBackInOut(tween); },
             +[](IntervalTween tween) { return EaseElasticInOut(tween); }}) {
        for (auto* bend : {+[](IntervalTween tween) { return EaseRateIn(tween, 2.5f); },
                 +[](IntervalTween tween) { return EaseRateOut(tween, 2.5f); },
                 +[](IntervalTween tween) { return EaseRateInOut(tween, 2.5f); }}) {
            auto probe = std::make_shared<Probe>(1.0f);
            for (int i = 0; i <= 40; i++) swing(bend(probe))->Update(float(i) / 40);
            for (float seen : probe->seen) EXPECT_TRUE(std::isfinite(seen));
        }
        for (bool isLeft : {false, true}) {
            place.SetPosition({0, 0, 0});
            Run(swing(PositionDropTo({10, 20, 0}, 1, 2.5f, isLeft)));
            for (int i = 0; i < 25; i++) {
                Scene::Step(0.05f);
                EXPECT_TRUE(std::isfinite(place.Position().x + place.Position().y)) << i;
            }
            EXPECT_EQ(place.Position(), Vector3(10, 20, 0));
        }
    }
}

TEST_F(ActionTweenTest, TargetsMayEndOneAnother) {
    std::vector<Ref<SceneObject>> objects;
    int calls = 0;
    for (int i = 0; i < 4; i++) objects.push_back(SceneObject::Create("object"));
    for (int i = 0; i < 4; i++)
        RunTween(objects[i]->GetTransform(),
            std::make_shared<RepeatForever>(
                std::make_shared<Sequence>(std::vector<FiniteTween>{Invoke(
                                                                        [&, i](auto) {
                                                                            calls++;
                                                                            if (i == 1)
                                                                                for (int other : {0, 2})
                                                                                    DestroyNow(objects[other]);
                                                                        },
                                                                        true),
                    std::make_shared<Delay>(1.0f)})));
    Scene::Step(0.1f);
    EXPECT_EQ(calls, 3);
    StopAllTweens(objects[1]->GetTransform());
    Scene::Step(2);
    EXPECT_EQ(calls, 4);
    EXPECT_EQ(complaints, "");
}

// Also one without a length, however the lengths before it are rounded.
TEST_F(ActionTweenTest, ASequenceTakesItsLastStep) {
    for (int tenths = 1; tenths <= 20; tenths++) {
        Run(std::make_shared<Sequence>(std::vector<FiniteTween>{
            ChangePosition::ToX(10, 0.1f), std::make_shared<Delay>(float(tenths) / 10), ChangePosition::ToX(0, 0)}));
        for (int i = 0; i < 30; i++) Scene::Step(0.1f);
        EXPECT_EQ(place.Position().x, 0) << tenths;
    }
}

TEST_F(ActionTweenTest, AStepWithoutALengthIsNotSwungBeyondItsEnds) {
    using Group = IntervalTween (*)(std::vector<FiniteTween>);
    for (Group together :
        {Group([](std::vector<FiniteTween> list) -> IntervalTween { return std::make_shared<Sequence>(list); }),
            Group([](std::vector<FiniteTween> list) -> IntervalTween { return std::make_shared<Union>(list); })}) {
        place.SetLocalPosition(Vector3(0));
        auto tween = EaseBackInOut(
            together({PositionBy({10, 0, 0}, 0), PositionBy({0, 10, 0}, 0.2f), PositionBy({10, 0, 0}, 0)}));
        RunTween(place, tween);
        for (int i = 0; i < 20; i++) {
            Step();
            EXPECT_TRUE(std::isfinite(place.LocalPosition().x)) << i;
        }
        EXPECT_NEAR(place.LocalPosition().y, 10, 0.01f);
    }
}

}

}

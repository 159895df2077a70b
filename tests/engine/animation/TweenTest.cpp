/*
 * Checks tweens, sequences of tweens and the curves that shape them. The fixture makes linear
 * tweens on plain floats and gathers the marks of their callbacks in one string, so a comparison
 * shows both which callbacks ran and in what order. Scene::Step moves time by hand, often past
 * several ends at once, to see that nothing is skipped or run twice.
 */
#include "engine/animation/Tween.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace Engine;

namespace {

class TweenTest : public testing::Test {
protected:
    // Reads and writes the caller's own variable through references. The linear ease makes values
    // easy to predict: after a quarter of the time a tween from 0 to 1 stands at 0.25.
    Tween Change(float& value, float end, float seconds) {
        return Tween::To<float>([&value] { return value; }, [&value](float now) { value = now; }, end, seconds)
            .SetEase(Engine::Ease::Linear);
    }
    // The returned action appends to the fixture's string, so marks of several tweens end up in
    // the order of their calls.
    Action Note(const char* mark) {
        return [this, mark] { calls += mark; };
    }
    std::string calls;
};

TEST_F(TweenTest, StartsFromTheValueItFindsAndEndsExactly) {
    float value = 0;
    Tween tween = Change(value, 10, 1).SetDelay(0.5f).OnComplete(Note("done"));
    // Changed during the delay: the start value is read when the delay is over, so half the way
    // from 4 to 10 is 7, not 5.
    value = 4;
    Scene::Step(0.5f);
    EXPECT_EQ(value, 4);
    Scene::Step(0.5f);
    EXPECT_FLOAT_EQ(value, 7);
    Scene::Step(0.75f);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(calls, "done");
    EXPECT_FALSE(tween.IsAlive());
    // Killing with completion after the end must not call "done" again.
    tween.Kill(true);
    EXPECT_EQ(calls, "done");
}

TEST_F(TweenTest, ALongStepKeepsTheOrderOfASequence) {
    float a = 0, b = 0;
    Sequence sequence;
    // On the sequence's clock a runs from 0 to 1, "1" comes at 1, the interval lasts until 2, b
    // runs until 3 and "2" follows. The callback inserted at 0.5 therefore comes first, though it
    // is added last, and joining an empty tween changes nothing.
    sequence.Append(Change(a, 1, 1).OnComplete(Note("a"))).AppendCallback(Note("1")).AppendInterval(1);
    sequence.Append(Change(b, 1, 1).OnComplete(Note("b")))
        .Join(Tween())
        .AppendCallback(Note("2"))
        .InsertCallback(0.5f, Note("0"))
        .OnComplete(Note("end"));
    EXPECT_EQ(calls, "");
    Scene::Step(10);
    EXPECT_EQ(calls, "0a1b2end");
    EXPECT_EQ(a + b, 2);
}

TEST_F(TweenTest, KillingRunsEverythingThatIsLeftOrNothing) {
    float a = 0, b = 0;
    Sequence finished, dropped;
    finished.Append(Change(a, 5, 1).OnComplete(Note("a"))).AppendCallback(Note("1")).OnComplete(Note("end"));
    dropped.Append(Change(b, 5, 1).OnComplete(Note("b"))).OnComplete(Note("never"));
    Scene::Step(0.5f);
    // Kill(true) jumps to the end and runs the callbacks still due, in order. Plain Kill leaves b
    // at the 2.5 it had reached and calls nothing.
    finished.Kill(true);
    dropped.Kill();
    EXPECT_EQ(calls, "a1end");
    EXPECT_EQ(a, 5);
    Scene::Step(5);
    EXPECT_FLOAT_EQ(b, 2.5f);
    EXPECT_EQ(calls, "a1end");
}

TEST_F(TweenTest, ZeroLengthEndsOnALaterStepAndLoopsStartAgain) {
    float value = 0;
    // Even a tween of no length waits for a step, which gives the caller time to attach
    // OnComplete.
    Tween::Progress([](float) {}, 0).OnComplete(Note("z"));
    EXPECT_EQ(calls, "");
    Tween endless = Change(value, 1, 1).SetLoops(-1);
    Scene::Step(0.25f);
    EXPECT_EQ(calls, "z");
    // 2.25 seconds in all are two whole loops and a quarter of the third.
    Scene::Step(2);
    EXPECT_FLOAT_EQ(value, 0.25f);
    EXPECT_TRUE(endless.IsAlive());
    // Completing an endless tween must return, though there is no last loop to run to.
    endless.Kill(true);
    EXPECT_FALSE(endless.IsAlive());
}

TEST_F(TweenTest, EndsQuietlyWithItsTarget) {
    float value = 0;
    auto target = SceneObject::Create("target");
    Change(value, 1, 1).SetTarget(target).OnComplete(Note("never"));
    Scene::Step(0.5f);
    Destroy(target);
    Scene::Step(1);
    EXPECT_FLOAT_EQ(value, 0.5f);
    EXPECT_EQ(calls, "");
    EXPECT_EQ(Tween::CountAlive(), 0);
}

TEST_F(TweenTest, AFailingOneEndsAlone) {
    float value = 0;
    Ref<SceneObject> missing;
    // The getter goes through an empty Ref and throws. That ends this tween, while the other one
    // still gets its full step.
    Tween failing = Tween::To<float>([=] { return missing->GetTransform().Scale().x; }, [](float) {}, 1, 1);
    Change(value, 1, 1);
    Scene::Step(1);
    EXPECT_EQ(value, 1);
    EXPECT_FALSE(failing.IsAlive());
}

TEST(CurveTest, GoesThroughItsKeysAndHoldsItsEnds) {
    Curve curve = Curve::Smooth();
    EXPECT_EQ(curve.Evaluate(-1), 0);
    EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), 0.5f);
    EXPECT_LT(curve.Evaluate(0.1f), 0.05f);
    EXPECT_EQ(curve.Evaluate(2), 1);
    // A key at time 1 exists already, so the new one is refused with -1; an accepted key returns
    // its index.
    EXPECT_EQ(curve.AddKey({1, 3}), -1);
    EXPECT_EQ(curve.AddKey({0.5f, 2}), 1);
    EXPECT_EQ(curve.Evaluate(0.5f), 2);
    // A curve without keys gives back the time it is asked for.
    EXPECT_EQ(Curve().Evaluate(0.3f), 0.3f);
    // Both inner slopes are 1 and both weights 0.5, which makes the weighted piece the straight
    // line from (0, 0) to (1, 1).
    Curve weighted({{0, 0, 0, 1, 0, 0.5f, WeightedMode::Out}, {1, 1, 1, 0, 0.5f, 0, WeightedMode::In}});
    EXPECT_NEAR(weighted.Evaluate(0.25f), 0.25f, 1e-4f);
}

TEST_F(TweenTest, CompletedFromItsOwnCallsItEndsOnce) {
    float value = 0;
    int writes = 0;
    // Declared before it is assigned, because the setter refers to it.
    Tween tween;
    tween = Tween::To<float>([&] { return value; },
        [&](float now) {
            value = now;
            writes++;
            tween.Complete();
        },
        10, 1)
                .OnComplete(Note("done"));
    // The step writes 5, the setter calls Complete, and that writes 10 from within the first
    // write. The setter's second Complete finds the tween ending already, so there are two writes
    // and one "done".
    Scene::Step(0.5f);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(writes, 2);
    EXPECT_EQ(calls, "done");
    EXPECT_FALSE(tween.IsAlive());
}

TEST_F(TweenTest, TellsHowLongNothingHappens) {
    float value = 0;
    EXPECT_GT(Scene::SecondsToNext(), 1000);
    Sequence sequence;
    sequence.AppendInterval(2).Append(Change(value, 1, 1));
    Change(value, 1, 1).SetDelay(5);
    Scene::Step(0.5f);
    // The nearest change counts: the interval has 1.5 seconds left, the delayed tween 4.5. Once a
    // tween is moving, the answer is 0.
    EXPECT_NEAR(Scene::SecondsToNext(), 1.5f, 1e-4f);
    Scene::Step(1.6f);
    EXPECT_EQ(Scene::SecondsToNext(), 0);
}

struct Glow : Asset {
    float alpha = 0;
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
};

TEST_F(TweenTest, HoldsNeitherItsTargetNorWhatItNeededOnceItHasEnded) {
    auto glow = Make<Glow>();
    int glowNumber = glow->InstanceId();
    Tween::Fade(glow, 1, 1).SetLoops(-1);
    auto burden = std::make_shared<int>();
    Sequence kept;
    kept.Append(Tween::Progress([burden](float) {}, 0.1f).OnComplete([burden] {}));
    Scene::Step(0.5f);
    EXPECT_GT(glow->alpha, 0);
    // The sequence handle is still there, but the finished tween has let go of both lambdas,
    // leaving just the local pointer.
    EXPECT_EQ(burden.use_count(), 1);
    // Drops the test's own reference; the endless fade must not keep the asset alive, and has to
    // end with it.
    glow = {};
    Scene::Step(0);
    Scene::Step(0);
    for (const Object* object : LivingObjects()) EXPECT_NE(object->InstanceId(), glowNumber);
    EXPECT_EQ(Tween::CountAlive(), 0);
}

TEST_F(TweenTest, AnEmptyOneAnswersQuietly) {
    Tween empty = Tween().SetDelay(1).SetEase(Engine::Ease::Linear).SetLoops(2).SetId("none").OnComplete(Note("x"));
    empty.From().Kill(true);
    EXPECT_FALSE(empty.IsAlive());
}

TEST_F(TweenTest, ASequenceGoesByWhatIsInIt) {
    float endless = 0, late = 0, beside = 0;
    Sequence never, ends;
    never.Append(Change(endless, 1, 1).SetLoops(-1)).Join(Change(beside, 1, 1)).AppendCallback(Note("never"));
    Tween delayed = Change(late, 1, 1);
    ends.Append(delayed).OnComplete(Note("end"));
    // Set after Append, the delay still counts: at 1.25 seconds late has been moving for 0.75. The
    // callback behind the endless tween isn't reached, not even by Kill(true).
    delayed.SetDelay(0.5f);
    Scene::Step(1.25f);
    EXPECT_FLOAT_EQ(endless, 0.25f);
    EXPECT_EQ(beside, 1);
    EXPECT_FLOAT_EQ(late, 0.75f);
    EXPECT_EQ(calls, "");
    never.Kill(true);
    Scene::Step(1);
    EXPECT_EQ(late, 1);
    EXPECT_EQ(calls, "end");

    // Its last callback may add more.
    Sequence grows;
    // The callback is the last entry when it runs, so the sequence must look for new entries after
    // the call before it decides that it has ended.
    grows.AppendCallback([&] { grows.Append(Change(late, 5, 1)).AppendCallback(Note("+")); });
    Scene::Step(0.1f);
    EXPECT_TRUE(grows.IsAlive());
    Scene::Step(1);
    EXPECT_EQ(late, 5);
    EXPECT_EQ(calls, "end+");
}

}

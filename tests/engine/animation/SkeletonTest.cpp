/*
 * Drives SkeletonAnimation with small hand-made SkeletonData: one figure template, clips with a
 * curve or with timed events. Scene::Step moves time by hand, so each expected pose and event can
 * be worked out from the step lengths. Both tests empty the scene at their end.
 */
#include "engine/animation/Skeleton.h"

#include <gtest/gtest.h>

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace Engine;

namespace {

TEST(SkeletonTest, ACopyHasOneFigureOfItsOwn) {
    auto data = Make<SkeletonData>();
    data->figure = CreateTemplate("figure");
    CreateTemplate("arm", data->figure);
    data->clips["lift"].tracks = {{.bone = "arm", .x = Curve({{0, 5}, {1, 5}})}};
    auto original = SceneObject::Create("puppet")->AddComponent<SkeletonAnimation>();
    original->SetData(data);
    // Copied after SetData, when the original may have a figure already; the copy must still end
    // up with one child, not two.
    auto copy = Instantiate(*original);
    Scene::Step(0);
    // No step follows, so Play itself has to put the arm at 5, and only in the copy.
    copy->Play("lift");
    for (auto puppet : {original, copy}) {
        ASSERT_EQ(puppet->Owner().Children().size(), 1u);
        EXPECT_EQ(puppet->Owner().Find("figure/arm")->GetTransform().LocalPosition().x, puppet == copy ? 5 : 0);
    }
    Destroy(data->figure);
    Scene::Clear();
}

TEST(SkeletonTest, EachRunTellsAllItsEventsOnce) {
    auto data = Make<SkeletonData>();
    data->clips["walk"] = {.duration = 1, .events = {{"begin", 0}, {"step", 0.05f}, {"end", 1}}};
    auto puppet = SceneObject::Create("puppet")->AddComponent<SkeletonAnimation>();
    puppet->SetData(data);
    std::string heard;
    puppet->OnEvent += [&](const std::string& event) { heard += event + " "; };
    puppet->OnComplete += [&](const std::string&) { heard += "| "; };
    puppet->Loop("walk");
    Scene::Step(0.3f);
    EXPECT_NEAR(Scene::SecondsToNext(), 0.7f, 1e-5f); // a resting game wakes for the next run
    // Twelve steps of 0.3 make 3.6 seconds: three whole runs, then 0.6 of a fourth, which has
    // passed "step" at 0.05 but not "end".
    for (int i = 0; i < 11; i++) Scene::Step(0.3f);
    EXPECT_EQ(heard, "begin step end | begin step end | begin step end | begin step ");

    // Whoever plays it again when he hears of its end sees it from the beginning.
    puppet->Play("walk");
    puppet->OnEvent += [&](const std::string& event) {
        if (event == "end") puppet->Play("walk");
    };
    heard.clear();
    // The fourth step reaches 1.2 and raises "end"; the new run starts from 0 without the spare
    // 0.2, so three more steps stop at 0.9, before a second "end". The interrupted run reports no
    // completion, hence no "|".
    for (int i = 0; i < 7; i++) Scene::Step(0.3f);
    EXPECT_EQ(heard, "begin step end begin step ");
    Scene::Clear();
}

}

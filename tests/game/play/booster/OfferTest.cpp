#include "engine/graphics/ParticleSystem.h"
#include "game/play/booster/OfferController.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {
struct OfferTest : GameTest {};
}

TEST_F(OfferTest, APlayerWhoHesitatesIsOfferedHints) {
    Play("Fox");
    auto hints = Scene::Find("Main/Screens/Gameplay/Offers/Hints");
    Step(600); // nothing placed yet
    EXPECT_FALSE(hints->IsActive());
    PlaceCurrent();
    Step(280);
    EXPECT_FALSE(hints->IsActive());
    Step(80);
    EXPECT_TRUE(hints->IsActive());
    Shoot("offer");
    // It leaves by itself.
    Step(720);
    EXPECT_FALSE(hints->IsActive());
    Step(400);
    EXPECT_FALSE(hints->IsActive());
    // Five minutes later it tries again.
    for (int second = 0; second < 280; second++) Scene::Step(1);
    EXPECT_FALSE(hints->IsActive());
    int second = 0;
    while (!hints->IsActive() && second++ < 30) Scene::Step(1);
    EXPECT_TRUE(hints->IsActive());
    for (int i = 0; i < 30; i++) Scene::Step(1);
    EXPECT_FALSE(hints->IsActive());

    PlaceCurrent();
    Step(360);
    EXPECT_TRUE(hints->IsActive());
    bool hasBegun = false;
    Callback<void()> listener([&] { hasBegun = true; });
    OfferController::OnVideoShowStart += listener;
    Tap("Main/Screens/Gameplay/Offers/Hints");
    Step(60);
    EXPECT_TRUE(hasBegun);
    EXPECT_FALSE(hints->IsActive());
    EXPECT_EQ(hints->GetTransform().LocalScale().x, 1) << "the next offer would be smaller";
}

TEST_F(OfferTest, TheBoostersGlowFollowsAWindowThatGrows) {
    Play("Fox");
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    Step(60);
    Application::SetScreenSize({3413, 1920});
    Step(240);
    Shoot("glow");
    for (const auto& light : Scene::Find("Main/Screens/Gameplay/Glow")->GetComponentsBelow<ParticleSystem>())
        EXPECT_GT(light->WorldBounds().Size().x, 2500) << light->Owner().Name();
}

TEST_F(OfferTest, ABoosterThatEndsCanBeProlonged) {
    Play("Fox");
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    auto time = Scene::Find("Main/Screens/Gameplay/Offers/Time");
    Step(45 * 60);
    EXPECT_FALSE(time->IsActive());
    Step(8 * 60);
    EXPECT_TRUE(time->IsActive());
    Shoot("offer-time");
    Step(8 * 60);
    EXPECT_FALSE(time->IsActive());
}

TEST_F(OfferTest, NothingIsOfferedWithTheLastPiece) {
    auto time = [] { return Scene::Find("Main/Screens/Gameplay/Offers/Time")->IsActive(); };
    auto nearlyEnd = [] { Level::Current().SetBoosterTime(9); };
    PlaySample({0, 0, 2});
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    Level::Current().SetBoosterRun(0);
    nearlyEnd();
    Step(60);
    EXPECT_TRUE(time());
    PlaceCurrent();
    Step(60);
    EXPECT_FALSE(time());
    nearlyEnd();
    Step(60);
    EXPECT_FALSE(time());
}

TEST_F(OfferTest, AnOfferThatTheBoosterTookAwayComesAgain) {
    Play("Fox");
    auto hints = Scene::Find("Main/Screens/Gameplay/Offers/Hints");
    PlaceCurrent();
    ASSERT_TRUE(WaitFor([&] { return hints->IsActive(); }, 900));
    Step(10); // it still slides in
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    EXPECT_TRUE(WaitFor([&] { return !hints->IsActive(); }, 60));
    ASSERT_TRUE(WaitFor([] { return BoosterController::RemainBoosterTime() <= 0; }, 90 * 60));
    PlaceCurrent();
    EXPECT_TRUE(WaitFor([&] { return hints->IsActive(); }, 900));
}

TEST_F(OfferTest, SparksCountdownBouncesAroundItsOwnSize) {
    Play("Fox");
    CommonStats().TryChangeHintsCount("test", 2);
    auto& counter = Scene::Find("Main/Screens/Gameplay/HelpButton/Counter")->GetTransform();
    counter.SetLocalScale(Vector3(1.5f));
    float most = 0;
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
        for (int i = 0; i < 60; i++) {
            Step();
            most = std::max(most, counter.LocalScale().x);
        }
        EXPECT_NEAR(counter.LocalScale().x, 1.5f, 0.001f) << time;
    }
    EXPECT_GT(most, 1.52f);
}

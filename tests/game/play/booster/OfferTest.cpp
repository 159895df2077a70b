#include "game/play/booster/OfferController.h"
#include "tests/game/play/Level.h"

using namespace Game;
using namespace Engine;

TEST_F(LevelTest, APlayerWhoHesitatesIsOfferedHints) {
    Play("Fox");
    Step(100);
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
    Vector2 button = ScreenOf(hints->GetTransform().Position());
    bool hasBegun = false;
    Callback<void()> listener([&] { hasBegun = true; });
    OfferController::OnVideoShowStart += listener;
    Input::Press(0, button);
    Step(3);
    Input::Release(0, button);
    Step(60);
    EXPECT_TRUE(hasBegun);
    EXPECT_FALSE(hints->IsActive());
}

TEST_F(LevelTest, ABoosterThatEndsCanBeProlonged) {
    Play("Fox");
    Step(200);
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

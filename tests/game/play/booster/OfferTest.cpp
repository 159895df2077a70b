#include "engine/core/Json.h"
#include "engine/graphics/ParticleSystem.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/booster/OfferController.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct OfferTest : GameTest {
    // Seconds, of the screen that is shown.
    static float Setting(const std::string& name) {
        auto controller = Screen().GetComponent<OfferController>();
        return static_cast<float>(Json::ToNode(Described(controller.Get())).Find(name)->Number());
    }
    static void LetPass(float seconds) {
        for (; seconds > 0; seconds--) Scene::Step(std::min(seconds, 1.0f));
    }
};

}

TEST_F(OfferTest, APlayerWhoHesitatesIsOfferedHints) {
    Play("Fox");
    auto hints = Scene::Find("Main/Screens/Gameplay/Offers/Hints");
    float hesitation = Setting("polygonPlacementDelayForOffer"), shown = Setting("offerOnScreenTime") + 2;
    LetPass(Setting("offerShowDelayAfterMatchStart") + 1); // nothing placed yet
    EXPECT_FALSE(hints->IsActive());
    PlaceCurrent();
    LetPass(hesitation - 1);
    EXPECT_FALSE(hints->IsActive());
    LetPass(2);
    EXPECT_TRUE(hints->IsActive());
    Shoot("offer");
    // It leaves by itself.
    LetPass(shown);
    EXPECT_FALSE(hints->IsActive());
    // After some minutes it tries again.
    LetPass(60 * Setting("maxOfferShowDelayMinutes") - 5);
    EXPECT_FALSE(hints->IsActive());
    LetPass(6);
    EXPECT_TRUE(hints->IsActive());
    LetPass(shown);
    EXPECT_FALSE(hints->IsActive());

    // A hesitation right after an offer waits for the next one.
    PlaceCurrent();
    LetPass(hesitation + 1);
    EXPECT_FALSE(hints->IsActive());
    LetPass(Setting("minTimeBetweenOffers") - hesitation);
    EXPECT_TRUE(hints->IsActive());
    bool hasBegun = false;
    Listening listening;
    listening.To(CustomAdvertisingManager::OnTracked,
        [&](const std::string& event, const std::string&) { hasBegun |= event == "video_time"; });
    Tap("Main/Screens/Gameplay/Offers/Hints");
    Step(60);
    EXPECT_TRUE(hasBegun);
    EXPECT_FALSE(hints->IsActive());
    EXPECT_EQ(hints->GetTransform().LocalScale().x, 1) << "the next offer would be smaller";
}

// Seconds of play: after a piece was placed, and from one offer to the next.
TEST_F(OfferTest, NoDelayKeepsOffersAwayForGood) {
    struct {
        const char* delays;
        int first, next;
    } const cases[] = {
        {R"({"offerShowDelayAfterMatchStart": 0, "minTimeBetweenOffers": 60, "maxOfferShowDelayMinutes": 5})", 13, 312},
        {R"({"offerShowDelayAfterMatchStart": 60, "minTimeBetweenOffers": 400, "maxOfferShowDelayMinutes": 5})", 60,
            412},
        {R"({"offerShowDelayAfterMatchStart": 400, "minTimeBetweenOffers": 60, "maxOfferShowDelayMinutes": 5})", 400,
            412},
    };
    for (const auto& [delays, first, next] : cases) {
        Play("Fox");
        Json::Fill(*Screen().GetComponent<OfferController>(), JsonNode::Parse(delays));
        PlaceCurrent();
        auto hints = Scene::Find("Main/Screens/Gameplay/Offers/Hints");
        std::vector<int> times;
        bool wasShown = false;
        for (int second = 0; second < 900; second++, Scene::Step(1))
            if (!std::exchange(wasShown, hints->IsActive()) && wasShown) times.push_back(second);
        ASSERT_GE(times.size(), 2) << delays;
        EXPECT_NEAR(times[0], first, 5) << delays;
        EXPECT_NEAR(times[1] - times[0], next, 5) << delays;
        GuiScreenManager::Instance()->Hide();
        Step(60);
    }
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
    LetPass(Setting("offerShowDelayAfterMatchStart") - 1);
    ASSERT_TRUE(WaitFor([&] { return hints->IsActive(); }));
    Step(10); // it still slides in
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    EXPECT_TRUE(WaitFor([&] { return !hints->IsActive(); }, 60));
    ASSERT_TRUE(WaitFor([] { return Level::Current().BoosterTime() <= 0; }, 90 * 60));
    PlaceCurrent();
    EXPECT_TRUE(WaitFor([&] { return hints->IsActive(); }, 60 * static_cast<int>(Setting("minTimeBetweenOffers"))));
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

TEST_F(OfferTest, AHintCanBeSpentBeforeAnyPictureIsPlayed) {
    CommonStats().TryChangeHintsCount("test", 1);
    EXPECT_TRUE(BoosterController::Instance()->TrySpendBooster("test"));
}

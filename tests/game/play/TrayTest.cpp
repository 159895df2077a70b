#include "engine/audio/AudioSource.h"
#include "engine/device/Analytics.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/pieces/GameplayInputDefault.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct TrayTest : GameTest {
    static PolygonsScrollViewDrag& Tray() { return Screen().PolygonsScrollView(); }
    static Vector2 Strip() { return ScreenOf(Scene::Find("Main/Screens/Gameplay/Layers")->GetTransform().Position()); }
    // The pieces of the tray that are seen, from left to right.
    static std::vector<std::pair<float, int>> SeenPieces() {
        std::vector<std::pair<float, int>> seen;
        float edge = Application::ScreenSize().x / 2;
        for (const auto& piece : Scene::FindAll<Polygon>())
            if (float x = piece->GetTransform().Position().x;
                piece->Owner().IsBelow(Tray().Owner()) && std::abs(x) < edge)
                seen.emplace_back(x, piece->Idx());
        std::sort(seen.begin(), seen.end());
        return seen;
    }
    static void ExpectRowAtRest() {
        ASSERT_TRUE(Tray().CurrentItem());
        EXPECT_NEAR(Tray().CurrentItemPosition().x, 0, 1);
    }
    static void ChooseSecondLayer() {
        Tap(Strip());
        Step(40);
        Tap(Strip() + Vector2(120, 0));
    }
    static void SpendHint() {
        CommonStats().TryChangeHintsCount("test", 1);
        BoosterController::Instance()->TrySpendBooster("help_button");
    }
};

}

TEST_F(TrayTest, TheBoostersPiecesFollowOneAnother) {
    PlaySample({12, 0, 0});
    SpendHint();
    int frame = 0;
    std::vector<int> taken;
    Ref<Polygon> flying;
    float size = 0;
    Callback<void(Polygon&)> note([&](Polygon& piece) {
        taken.push_back(frame);
        flying = &piece;
        size = piece.ScaleAnimationRoot().Scale().x;
    });
    Polygon::OnTaken += note;
    PlaceCurrent();
    auto strip = Scene::Find("Main/Screens/Gameplay/Layers")->GetComponent<Raycaster>();
    for (; frame < 200; frame++) {
        Step();
        EXPECT_FALSE(strip->IsEnabled() && GameplayInputDefault::IsBoosterRunning()) << frame;
        EXPECT_TRUE(GameController::Instance()->GestureTarget().IsAllowChangeTransform()) << frame;
        // Its size changes on the way, not at once.
        if (frame > 0 && taken.back() == frame) {
            EXPECT_NEAR(flying->ScaleAnimationRoot().Scale().x, size, size / 8) << frame;
        }
    }
    Polygon::OnTaken -= note;
    ASSERT_EQ(taken.size(), 3u); // the player's own and two more
    EXPECT_GE(taken[2] - taken[1], 10);
    ExpectRowAtRest();
}

TEST_F(TrayTest, APieceThatIsTakenWhileTheBoostersLastOneFliesStaysHeld) {
    PlaySample({12, 0, 0});
    SpendHint();
    int missing = Board().PiecesCount() - Board().FilledPolygonsCount();
    PlaceCurrent();
    ASSERT_TRUE(WaitFor([=] { return Tray().CurrentScrollElementsCount() == missing - 3 && !Tray().IsBusy; }, 200));
    ASSERT_LT(Board().FilledPolygonsCount(), Board().PiecesCount() - missing + 3) << "it still flies";
    Input::Press(0, {540, 190});
    Step();
    for (int i = 0; i < 40; i++) {
        Input::Move(0, {540 + 10 * i, 250 + 5 * i});
        Step();
        EXPECT_TRUE(GameController::IsTouchActive()) << i;
    }
    Input::Release(0, {930, 445});
    Step(20);
    EXPECT_FALSE(GameController::IsTouchActive());
}

TEST_F(TrayTest, TheNextPieceIsOneOfTheRowHoweverTheRowGlides) {
    PlaySample({12, 0, 0});
    auto input = Scene::FindAll<GameplayInputDefault>().at(0);
    PlaceCurrent();
    Vector2 finger(1050, 190);
    for (int frame = 0; frame < 60; frame++) {
        if (frame % 5 == 0) Input::Press(0, finger = {1050, 190});
        if (frame % 5 > 0) Input::Move(0, finger -= Vector2(330, 0));
        if (frame % 5 == 4) Input::Release(0, finger);
        Step();
        ASSERT_TRUE(input->ActivePolygon()->Owner().IsBelow(Tray().Owner())) << frame;
    }
}

TEST_F(TrayTest, TheRowTicksOnlyWhenAnotherPieceHasPassedItsMiddle) {
    PlaySample({12, 0, 0});
    PlaceCurrent();
    Step(60);
    int ticks = 0;
    Callback<void(AudioSource&, AudioClip&)> count(
        [&](AudioSource&, AudioClip& clip) { ticks += clip.Name() == "wheel_polygon"; });
    AudioSource::OnPlayed += count;
    Input::Press(0, {540, 190});
    Move(0, {540, 190}, {340, 190}, 10);
    AudioSource::OnPlayed -= count;
    EXPECT_EQ(ticks, 1);
}

TEST_F(TrayTest, ATouchRightAfterAPieceWasLetGoTakesTheNextOne) {
    PlaySample({8, 0, 0});
    Vector2 place = ScreenOf(Tray().CurrentItemPosition()),
            beside = place + Vector2(PolygonsScrollView::ElementSize, 0);
    int first = Tray().SelectedPolygon()->Idx();
    Drag(place, place + Vector2(0, 400), 8);
    EXPECT_TRUE(GameController::IsTouchActive()); // it flies back
    Input::Press(0, beside);
    Step();
    Move(0, beside, beside + Vector2(0, 320), 8);
    ASSERT_TRUE(GameController::IsTouchActive());
    EXPECT_NE(Tray().SelectedPolygon()->Idx(), first);
    Step(30);
    EXPECT_TRUE(Tray().SelectedPolygon()->IsTaken());
    Input::Release(0, beside + Vector2(0, 320));
    Step(30);
    EXPECT_FALSE(GameController::IsTouchActive());
    for (auto [x, piece] : SeenPieces())
        EXPECT_NEAR(std::remainder(x, PolygonsScrollView::ElementSize), 0, 60) << piece;
}

TEST_F(TrayTest, ARowThatOneThumbHoldsAsideComesBackWhenTheOtherLetsAPieceGo) {
    PlaySample({12, 0, 0});
    Vector2 side = ScreenOf(Tray().CurrentItemPosition()) + Vector2(250, 0);
    Input::Press(1, side);
    Step(2);
    Move(1, side, side - Vector2(100, 0), 10);
    Step(30);
    Vector2 piece = ScreenOf(Tray().CurrentItemPosition());
    Input::Press(0, piece);
    Step(2);
    Move(0, piece, piece + Vector2(0, 240), 8);
    ASSERT_TRUE(GameController::IsTouchActive());
    Input::Release(1, side - Vector2(100, 0));
    Step(2);
    Input::Release(0, piece + Vector2(0, 240));
    Step(60);
    ExpectRowAtRest();
}

TEST_F(TrayTest, ARowThatIsTouchedWhileItComesInEndsInItsMiddle) {
    PlaySample({8, 8, 0});
    ChooseSecondLayer();
    ASSERT_TRUE(WaitFor([] { return Tray().SelectedPolygon()->Layer() == 1; }, 60));
    Step(8);
    Tap(Vector2(700, 190));
    Step(60);
    ExpectRowAtRest();
}

TEST_F(TrayTest, AWideWindowShowsEveryPieceOnce) {
    Application::SetScreenSize({3413, 1920});
    PlaySample({10, 0, 0});
    Step(60);
    for (int count = 10; count > 0; count--) {
        EXPECT_EQ(static_cast<int>(SeenPieces().size()), count);
        ExpectRowAtRest();
        PlaceCurrent();
        Step(60);
    }
}

TEST_F(TrayTest, ARowThatHasntComeYetIsntSeenInAWindowThatGrows) {
    MakeSample({10, 0, 0});
    Open(sample, sampleRecord);
    Step(5);
    Application::SetScreenSize({3413, 1920});
    Step();
    EXPECT_EQ(SeenPieces().size(), 0);
    Step(200);
    EXPECT_EQ(SeenPieces().size(), 10);
}

TEST_F(TrayTest, TheMiddlePieceStaysThereWhenTheWindowChangesWhileItIsHeld) {
    for (int count : {10, 4}) { // an endless row and one that lies still
        PlaySample({count, 0, 0});
        for (auto [held, after] : {std::pair(1600, 1600), {1080, 1080}, {700, 1080}, {3413, 1080}}) {
            SCOPED_TRACE(testing::Message() << count << " pieces, " << held << " and then " << after << " wide");
            int piece = Tray().SelectedPolygon()->Idx();
            Vector2 place = ScreenOf(Tray().CurrentItemPosition());
            Input::Press(0, place);
            Step();
            Move(0, place, place + Vector2(0, 240), 8);
            ASSERT_TRUE(GameController::IsTouchActive());
            Application::SetScreenSize({held, 1920});
            Step(5);
            Input::Release(0, place + Vector2(0, 240));
            Step(3);
            Application::SetScreenSize({after, 1920});
            Step(60);
            EXPECT_EQ(Tray().SelectedPolygon()->Idx(), piece);
            ExpectRowAtRest();
        }
        Screen().Close();
        Step(60);
    }
}

TEST_F(TrayTest, ARowLeavesAWideWindowOverItsEdge) {
    Application::SetScreenSize({3413, 1920});
    PlaySample({10, 10, 0});
    ChooseSecondLayer();
    auto before = SeenPieces();
    for (int frame = 0; frame < 90; frame++) {
        Step();
        auto seen = SeenPieces();
        for (auto [x, piece] : before) {
            bool isSeen = std::any_of(seen.begin(), seen.end(), [&](auto& now) { return now.second == piece; });
            EXPECT_TRUE(isSeen || std::abs(x) > 1400) << piece << " vanishes at " << x;
        }
        before = seen;
    }
    EXPECT_EQ(Tray().SelectedPolygon()->Layer(), 1);
}

TEST_F(TrayTest, ASwipeOverTheStripChoosesOneLayer) {
    PlaySample({3, 3, 3});
    std::map<std::string, int> sent;
    Callback<void(const std::string&, const Analytics::Parameters&)> count(
        [&](const std::string& name, const Analytics::Parameters&) { sent[name]++; });
    Analytics::OnSent += count;
    Drag(Strip(), Strip() - Vector2(240, 0), 20);
    Step(200);
    Analytics::OnSent -= count;
    EXPECT_EQ(sent["fragment_choose"], 1);
    EXPECT_EQ(sent["fragment_scroll"], 2);
    EXPECT_EQ(Tray().SelectedPolygon()->Layer(), 2);
}

TEST_F(TrayTest, ADoubleClickOnTheBoosterSpendsOneHint) {
    PlaySample({8, 0, 0});
    auto& hints = CommonStats();
    int before = hints.HintsCount();
    Tap("Main/Screens/Gameplay/HelpButton");
    Step(6);
    Tap("Main/Screens/Gameplay/HelpButton");
    Step(60);
    EXPECT_EQ(hints.HintsCount(), before - 1);
    Tap("Main/Screens/Gameplay/HelpButton");
    EXPECT_EQ(hints.HintsCount(), before - 2);
}

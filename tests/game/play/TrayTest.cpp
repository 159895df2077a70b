#include <random>

#include "engine/audio/AudioSource.h"
#include "engine/device/Analytics.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/pieces/GameplayInputDefault.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

// Looks at the pieces of the tray in every frame, as a player does. None of them may jump, grow at once, or come and
// go in the middle of the window. Whoever goes to the row's other end sinks here and rises there.
class RowWatch {
public:
    RowWatch() {
        listening.To(PolygonsScrollViewDrag::OnPolygonsLayerChanged, [this](int, bool) { framesOfSwitch = 35; });
        listening.To(Scene::OnDraw, [this] { Look(); });
    }

private:
    struct Seen {
        int piece;
        Vector2 place;
        float size;
    };
    void Look() {
        frame++;
        std::vector<Seen> row;
        std::set<int> away; // held, or on their way
        float edge = Application::ScreenSize().x / 2, fastest = framesOfSwitch-- > 0 ? 190 : 75; // units a frame
        for (const auto& piece : Scene::FindAll<Polygon>()) {
            Bounds bounds = piece->MeshRenderer()->WorldBounds();
            bool isInTray = piece->Owner().GetComponentAbove<PolygonsScrollViewDrag>() && !piece->IsTaken();
            if (!isInTray) away.insert(piece->PolygonId());
            if (isInTray && std::abs(bounds.Center().x) < edge + bounds.Size().x / 2)
                row.push_back({piece->PolygonId(), bounds.Center(), bounds.Size().x});
        }
        // Answers what was the same view of the piece in another frame.
        auto find = [&](const Seen& piece, const std::vector<Seen>& other) {
            const Seen* nearest = nullptr;
            for (const Seen& candidate : other)
                if (candidate.piece == piece.piece &&
                    (!nearest ||
                        glm::distance(candidate.place, piece.place) < glm::distance(nearest->place, piece.place)))
                    nearest = &candidate;
            return nearest;
        };
        auto isAtEdge = [&](const Seen& piece) {
            return std::abs(piece.place.x) + piece.size / 2 + fastest > edge ||
                piece.place.y < 30 - Application::ScreenSize().y / 2;
        };
        for (const Seen& now : row) {
            const Seen* before = find(now, last);
            if (frame == 1 || lastAway.contains(now.piece)) continue;
            float way = before ? glm::distance(now.place, before->place) : edge;
            if (way > fastest && !isAtEdge(now)) Report(now, "jumps by " + std::to_string(way));
            if (way > fastest) continue;
            if (std::abs(now.size / before->size - 1) > 0.05f + way * 0.002f)
                Report(now, "has " + std::to_string(now.size / before->size) + " times its size");
        }
        for (const Seen& before : last)
            if (!find(before, row) && !isAtEdge(before) && !away.contains(before.piece)) Report(before, "vanishes");
        last = std::move(row);
        lastAway = std::move(away);
    }
    void Report(const Seen& piece, const std::string& what) const {
        ADD_FAILURE() << "frame " << frame << ": piece " << piece.piece << " at " << piece.place.x << " " << what;
    }

    Listening listening;
    int frame = 0, framesOfSwitch = 0;
    std::vector<Seen> last;
    std::set<int> lastAway;
};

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
                seen.emplace_back(x, piece->PolygonId());
        std::sort(seen.begin(), seen.end());
        return seen;
    }
    // However little of them is seen.
    static int CountPiecesSeenOnce() {
        std::set<int> seen;
        float edge = Application::ScreenSize().x / 2;
        for (const auto& piece : Scene::FindAll<Polygon>()) {
            Bounds bounds = piece->MeshRenderer()->WorldBounds();
            if (piece->Owner().IsBelow(Tray().Owner()) && bounds.max.x > -edge && bounds.min.x < edge) {
                EXPECT_TRUE(seen.insert(piece->PolygonId()).second) << piece->PolygonId() << " is seen twice";
            }
        }
        return static_cast<int>(seen.size());
    }
    // The current piece lies in the middle, or at least the whole row in the window.
    static void ExpectRowAtRest() {
        ASSERT_TRUE(Tray().CurrentItem());
        bool isEndless = Tray().GetComponent<SpindraHorizontalRect>()->IsEnabled();
        EXPECT_TRUE(isEndless || static_cast<int>(SeenPieces().size()) == Tray().CurrentScrollElementsCount());
        EXPECT_TRUE(!isEndless || std::abs(Tray().CurrentItem()->SeenX()) < 1);
    }
    // What stands out in the tray is what the board shows the place of.
    static void ExpectCurrentIsLargest() {
        for (const auto& cell : Scene::FindAll<PolygonScrollItemDrag>()) {
            if (cell == Tray().CurrentItem() || !cell->Polygon()) continue;
            EXPECT_LT(cell->PolygonParent().LocalScale().x, Tray().CurrentItem()->PolygonParent().LocalScale().x);
        }
    }
    static void ChooseSecondLayer() {
        Tap(Strip());
        Step(40);
        Tap(Strip() + Vector2(120, 0));
    }
    static PolygonsScrollView::Item CellBeside(int cellsToTheRight) {
        auto cells = Scene::FindAll<PolygonScrollItemDrag>();
        return *std::min_element(cells.begin(), cells.end(), [=](const auto& a, const auto& b) {
            float place = PolygonsScrollView::ElementSize * static_cast<float>(cellsToTheRight);
            return std::abs(a->WorldX() - place) < std::abs(b->WorldX() - place);
        });
    }
    // What is seen of a piece that has just left the tray.
    static Ref<Polygon> TakenView(const PolygonData& piece) {
        for (const auto& view : Scene::FindAll<Polygon>())
            if (view->IsTaken() && view->PolygonId() == piece.PolygonId) return view;
        return {};
    }
    static void TurnWheel(float notches) {
        Input::PointMouse({540, 190});
        Input::TurnWheel({0, notches});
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
    Listening listening;
    listening.To(Level::OnPolygonTaken, [&](const PolygonData& piece) {
        taken.push_back(frame);
        flying = TakenView(piece);
        size = flying->ScaleAnimationRoot().Scale().x;
    });
    PlaceCurrent();
    for (; frame < 200; frame++) {
        Step();
        EXPECT_TRUE(GameController::Instance()->GestureTarget().IsAllowChangeTransform()) << frame;
        // Its size changes on the way, not at once.
        if (frame > 0 && taken.back() == frame) {
            EXPECT_NEAR(flying->ScaleAnimationRoot().Scale().x, size, size / 8) << frame;
        }
    }
    ASSERT_EQ(taken.size(), 3u); // the player's own and two more
    EXPECT_GE(taken[2] - taken[1], 10);
    ExpectRowAtRest();
}

TEST_F(TrayTest, ALayerThatIsChosenWhileSparkPlacesPiecesComesAfterThem) {
    PlaySample({12, 3, 3});
    SpendHint();
    int placed = Board().FilledPolygonsCount();
    PlaceCurrent();
    Step(4);
    Tap(Strip() + Vector2(120, 0));
    ASSERT_TRUE(Level::Current().IsBoosterPlacing());
    EXPECT_EQ(Level::Current().PlayedLayer(), 0);
    ASSERT_TRUE(WaitFor([] { return Level::Current().PlayedLayer() == 1; }, 100));
    Step(60);
    EXPECT_EQ(Board().FilledPolygonsCount(), placed + 3) << "Spark didn't place his own";
    EXPECT_EQ(Tray().SelectedPolygon()->Layer(), 1);
}

TEST_F(TrayTest, SparkLeavesThePieceThatThePlayerHasPressed) {
    PlaySample({12, 0, 0});
    SpendHint();
    for (int delay : {2, 10, 20, 30, 40}) {
        PlaceCurrent();
        Step(delay);
        ASSERT_TRUE(WaitFor([] { return Tray().CurrentItem() && !Tray().IsBusy; }, 60));
        auto cell = CellBeside(0);
        int piece = cell->PolygonData()->PolygonId;
        Vector2 from = ScreenOf({cell->SeenX(), Tray().CurrentItemPosition().y});
        Input::Press(0, from);
        Step(70); // he hesitates, and Spark goes on
        Move(0, from, from + Vector2(0, 240), 8);
        ASSERT_TRUE(Level::Current().IsPieceTaken()) << delay;
        EXPECT_TRUE(TakenView(*Board().GetPolygonsData()[piece])) << delay;
        Input::Release(0, from + Vector2(0, 240));
        Step(30);
    }
}

TEST_F(TrayTest, ThePictureCanBeZoomedOutWhileSparksPieceFlies) {
    PlaySample({12, 0, 0});
    SpendHint();
    auto& target = GameController::Instance()->GestureTarget();
    target.ZoomToPosition(2, {0, 0});
    Step(60);
    int missing = Tray().CurrentScrollElementsCount();
    PlaceCurrent();
    ASSERT_TRUE(WaitFor([=] { return Tray().CurrentScrollElementsCount() == missing - 2; }, 100));
    Tap("Main/Screens/Gameplay/Unzoom");
    Step(60);
    EXPECT_EQ(target.Scale(), 1);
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
        EXPECT_TRUE(Level::Current().IsPieceTaken()) << i;
    }
    Input::Release(0, {930, 445});
    Step(20);
    EXPECT_FALSE(Level::Current().IsPieceTaken());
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

// Also out of the window, where the piece on which it began has long gone.
TEST_F(TrayTest, ASwipeIsFollowedToItsEnd) {
    PlaySample({12, 0, 0});
    constexpr float way = -990;
    for (float start : {1000, 100}) {
        Vector2 finger(start, 190);
        Input::Press(0, finger);
        Step();
        float moved = 0;
        for (int frame = 0; frame < 33; frame++) {
            auto before = SeenPieces();
            Input::Move(0, finger += Vector2(way / 33, 0));
            Step();
            auto after = SeenPieces();
            // The piece in the middle; those at the ends make room for each other.
            std::sort(before.begin(), before.end(),
                [](const auto& a, const auto& b) { return std::abs(a.first) < std::abs(b.first); });
            for (auto [x, piece] : before)
                if (auto same =
                        std::find_if(after.begin(), after.end(), [&](auto& entry) { return entry.second == piece; });
                    same != after.end()) {
                    moved += same->first - x;
                    break;
                }
        }
        Input::Release(0, finger);
        EXPECT_NEAR(moved, way, 30) << start; // within a frame
        Step(2);
        auto before = SeenPieces();
        Step();
        EXPECT_GT((SeenPieces()[2].first - before[2].first) * way, 0) << "the throw is lost";
        Step(120);
    }
}

// A slow machine sees a quick hand at two places only.
TEST_F(TrayTest, HoweverFarTheRowWasPulledAPieceComesToTheMiddle) {
    PlaySample({14, 0, 0});
    for (float way : {600, 900, -1000}) {
        Vector2 from(540 - way / 2, 190);
        Input::Press(0, from);
        Step(2);
        Input::Release(0, from + Vector2(way, 0));
        Wait(2);
        ASSERT_TRUE(Tray().CurrentItem());
        EXPECT_LT(std::abs(Tray().CurrentItem()->WorldX() - Tray().GetTransform().Position().x), 1) << way;
    }
}

TEST_F(TrayTest, ATouchRightAfterAPieceWasLetGoTakesTheNextOne) {
    PlaySample({8, 0, 0});
    Vector2 place = ScreenOf(Tray().CurrentItemPosition()),
            beside = place + Vector2(PolygonsScrollView::ElementSize, 0);
    int first = Tray().SelectedPolygon()->PolygonId();
    Drag(place, place + Vector2(0, 400), 8);
    EXPECT_TRUE(Level::Current().IsPieceTaken()); // it flies back
    Input::Press(0, beside);
    Step();
    Move(0, beside, beside + Vector2(0, 320), 8);
    ASSERT_TRUE(Level::Current().IsPieceTaken());
    EXPECT_NE(Tray().SelectedPolygon()->PolygonId(), first);
    Step(30);
    EXPECT_TRUE(Tray().SelectedPolygon()->IsTaken());
    Input::Release(0, beside + Vector2(0, 320));
    Step(30);
    EXPECT_FALSE(Level::Current().IsPieceTaken());
    for (auto [x, piece] : SeenPieces())
        EXPECT_NEAR(std::remainder(x, PolygonsScrollView::ElementSize), 0, 80) << piece;
}

// The hand slips sideways first, and the row with it. Then it pulls the piece up.
TEST_F(TrayTest, WhoeverHasAnUnsteadyHandTakesThePieceOnWhichHeBegan) {
    std::mt19937 chance(1);
    std::normal_distribution<float> tremor(0, 6);
    for (int pieces : {12, 3}) { // an endless row, and one that lies still
        PlaySample({pieces, 0, 0});
        int taken = 0;
        for (int attempt = 0; attempt < 20; attempt++) {
            auto cell = CellBeside(attempt % 3 - 1);
            int piece = cell->Polygon()->PolygonId();
            Vector2 from = ScreenOf({cell->SeenX(), Tray().CurrentItemPosition().y});
            Vector2 slip(attempt % 2 ? 14 : -14, 0);
            Input::Press(0, from);
            Step(2);
            for (int i = 1; i <= 24; i++) {
                Vector2 way = i <= 4 ? slip * (float(i) / 4) : slip + Vector2(0, float(i - 4) * 20);
                Input::Move(0, from + way + Vector2(tremor(chance), tremor(chance)));
                Step();
            }
            taken += Level::Current().IsPieceTaken() && Screen().PolygonsScrollView().CurrentItem() &&
                Tray().CurrentItem()->PolygonData()->PolygonId == piece;
            Input::Release(0, from + Vector2(0, 400));
            Step(60);
        }
        EXPECT_EQ(taken, 20) << pieces;
        Screen().Close();
        WaitFor([] { return IsShown(GuiScreenType::Gallery); });
        Step(60);
    }
}

// The row follows a hand that begins sideways, and goes back as soon as the piece is in the hand.
TEST_F(TrayTest, TheNextPieceComesToTheTakenOnesPlaceHoweverTheHandBegan) {
    PlaySample({10, 0, 0});
    for (int side : {0, 1})
        for (float sideways : {-200, 200}) {
            SCOPED_TRACE(testing::Message() << side << ", " << sideways);
            auto cell = CellBeside(side);
            int piece = cell->Polygon()->PolygonId();
            auto next = CellBeside(side + 1)->PolygonData()->Idx;
            Vector2 from = ScreenOf(cell->PolygonParent().Position()), aside = from + Vector2(sideways, 0),
                    above = aside + Vector2(0, 300);
            Input::Press(0, from);
            Step();
            Move(0, from, aside, 10);
            Step(20);
            Move(0, aside, above, 4);
            Vector2 place =
                ScreenOf(Board().GetWorldIncenter(piece) - Vector2(0, GameplayInputDefault::HeightAbove(0)));
            Move(0, above, place, 4);
            Input::Release(0, place);
            Step(60);
            EXPECT_FALSE(Level::Current().IsOpen(*Board().GetPolygonsData()[piece]));
            EXPECT_EQ(CellBeside(side)->PolygonData()->Idx, next);
            ExpectRowAtRest();
        }
}

// The row lies still before a piece has found its place. So whoever is in a hurry presses the next one, or the one
// after it, where he has seen it while he held the last, and needn't look again.
TEST_F(TrayTest, APieceIsWhereItWasSeenWhileAnotherOneWasHeld) {
    for (auto [width, pieces] : {std::pair(1080, 11), {3413, 11}}) { // an endless row, and one that lies still
        Application::SetScreenSize({width, 1920});
        PlaySample({pieces, 0, 0});
        int side = -1;
        for (int delay : {0, 12, 30, 60})
            for (int aim : {1, 2}) {
                SCOPED_TRACE(testing::Message() << width << " wide, " << delay << " frames later, " << aim);
                auto taken = CellBeside(side)->PolygonData();
                auto aimed = CellBeside(side + aim)->PolygonData();
                Vector2 from = ScreenOf(CellBeside(side)->PolygonParent().Position()), above = from + Vector2(0, 300),
                        to = ScreenOf(Board().GetWorldIncenter(taken->PolygonId)) -
                    Vector2(0, GameplayInputDefault::HeightAbove(0));
                auto lies = [&](const std::shared_ptr<PolygonData>& piece) {
                    for (const auto& cell : Scene::FindAll<PolygonScrollItemDrag>())
                        if (cell->PolygonData() == piece) return ScreenOf(cell->PolygonParent().Position());
                    return Vector2(0);
                };
                Vector2 place = lies(aimed);
                auto take = [&] {
                    Input::Press(0, from);
                    Step();
                    Move(0, from, above, 8);
                    Step(20);
                };
                take();
                Input::Release(0, above);
                Step(40);
                EXPECT_NEAR(lies(taken).x, from.x, 1);
                EXPECT_NEAR(lies(aimed).x, place.x, 1) << "it keeps the gap closed";

                take();
                Vector2 seen = lies(aimed);
                Move(0, above, to, 10);
                Input::Release(0, to);
                Step(1 + delay);
                ASSERT_FALSE(Level::Current().IsOpen(*taken));
                Input::Press(0, seen);
                Step();
                Move(0, seen, seen + Vector2(0, 300), 8);
                EXPECT_TRUE(TakenView(*aimed));
                Input::Release(0, seen + Vector2(0, 300));
                Step(60);
                side = side == 1 ? -1 : side + 1;
            }
        Screen().Close();
        WaitFor([] { return IsShown(GuiScreenType::Gallery); });
        Step(60);
    }
}

// However fast the row still was; a finger that only stops it takes none.
TEST_F(TrayTest, TheFirstGrabAfterAFlickTakesThePieceUnderTheFinger) {
    PlaySample({30, 0, 0});
    for (int delay : {1, 20, 40, 60, 80}) {
        Drag({900, 190}, {300, 190}, 8);
        Step(delay);
        Vector2 from(540, 190);
        Input::Press(0, from);
        Step(2);
        auto cells = Scene::FindAll<PolygonScrollItemDrag>();
        int piece = (*std::min_element(cells.begin(), cells.end(),
                         [](const auto& a, const auto& b) { return std::abs(a->SeenX()) < std::abs(b->SeenX()); }))
                        ->PolygonData()
                        ->PolygonId;
        Move(0, from, from + Vector2(0, 40), 4);
        EXPECT_TRUE(!Level::Current().IsPieceTaken() || delay > 60) << delay;
        Move(0, from + Vector2(0, 40), from + Vector2(0, 300), 8);
        ASSERT_TRUE(Level::Current().IsPieceTaken()) << delay;
        EXPECT_EQ(Tray().SelectedPolygon()->PolygonId(), piece) << delay;
        Input::Release(0, from + Vector2(0, 300));
        Step(60);
        ExpectRowAtRest();
    }
}

TEST_F(TrayTest, WhoeverPressesARowThatStillRollsInTakesThePieceThatRestsThere) {
    MakeSample({9, 9, 0});
    auto expectFirst = [](int layer, int delay) {
        SCOPED_TRACE(testing::Message() << "layer " << layer << " after " << delay);
        Step(delay);
        Input::Press(0, {540, 190});
        Step(delay % 3 * 6);
        Move(0, {540, 190}, {540, 440}, 8);
        ASSERT_TRUE(Level::Current().IsPieceTaken());
        EXPECT_EQ(Tray().SelectedPolygon()->PolygonData(), Level::Current().OpenPieces(layer).front());
        Input::Release(0, {540, 440});
        Step(60);
    };
    for (int delay = 68; delay < 100; delay += 5) {
        Open(sample, sampleRecord);
        ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorGameplay); }));
        expectFirst(0, delay);
        Screen().Close();
        Step(60);
    }
    Play(sample, sampleRecord);
    for (int delay = 14, layer = 1; delay < 35; delay++, layer = 1 - layer) {
        Level::Current().ChooseLayer(layer, LayerChoice::Tap);
        expectFirst(layer, delay);
    }
}

TEST_F(TrayTest, ASwipeBeforeThePiecesHaveComeMovesNothing) {
    MakeSample({30, 0, 0});
    Open(sample, sampleRecord);
    ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorGameplay); }));
    Step(30);
    Drag({900, 190}, {250, 190}, 3);
    Step(5);
    Drag({500, 190}, {520, 390}, 5);
    Step(200);
    ExpectRowAtRest();
}

TEST_F(TrayTest, NoPieceVanishesWhenTheRowIsSwipedWhileAnotherLayerComes) {
    PlaySample({30, 30, 0});
    RowWatch watch;
    int layer = 0;
    for (float way : {-600, 600})
        for (int delay : {2, 10, 20, 28}) {
            SCOPED_TRACE(testing::Message() << way << " after " << delay);
            Level::Current().ChooseLayer(layer = 1 - layer, LayerChoice::Tap);
            Step(delay);
            Drag({540 - way / 2, 190}, {540 + way / 2, 190}, 16);
            Step(120);
            ExpectRowAtRest();
        }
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
    ASSERT_TRUE(Level::Current().IsPieceTaken());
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
    for (int width : {1920, 3413}) {
        Application::SetScreenSize({width, 1920});
        PlaySample({10, 1, 0});
        Step(60);
        for (int count = 10; count > 0; count--) {
            EXPECT_EQ(static_cast<int>(SeenPieces().size()), count) << width;
            ExpectRowAtRest();
            PlaceCurrent();
            Step(60);
        }
        Screen().Close();
        WaitFor([] { return IsShown(GuiScreenType::Gallery); });
        Step(60);
    }
}

// Wherever a hand works, the next number comes to where it has taken the last one. Nobody else goes farther than to the
// next cell, except for the first piece that comes around to the end, and none is cut off as soon as all have room.
TEST_F(TrayTest, TheNextPieceComesUnderTheHandAndNoneIsCutOff) {
    auto mesh = MakeSamplePicture(72);
    auto corners = mesh->Vertices();
    for (std::size_t i = 0; i < corners.size(); i += 3) { // wide and slender ones in turns
        Vector3 middle = (corners[i] + corners[i + 1] + corners[i + 2]) / 3.0f;
        for (std::size_t corner = i; corner < i + 3; corner++)
            corners[corner] = middle + (corners[corner] - middle) * Vector3(i % 2 ? 0.6f : 1.5f, 1, 1);
    }
    mesh->SetVertices(corners);
    sample.artwork = std::make_shared<Artwork>("Sample");
    sample.artwork->AddValue(std::make_shared<MeshData>(mesh));

    struct Seen {
        float x;
        int number;
    };
    std::mt19937 chance(1);
    for (auto [width, pieces] : {std::pair(1080, 8), {1500, 9}, {3413, 20}})
        for (std::string hand : {"left", "middle", "right", "random"}) {
            Application::SetScreenSize({width, 1920});
            PlaySample({pieces, 1, 0});
            Step(60);
            float edge = static_cast<float>(width) / 2, place = 0;
            if (hand == "left") place = 100 - edge;
            if (hand == "right") place = edge - 100;
            int expected = 0;
            std::optional<RowWatch> watch(std::in_place);
            for (int count = pieces; count > 0; count--) {
                SCOPED_TRACE(testing::Message() << width << " wide, " << hand << " hand at " << place << ", " << count);
                bool liesStill = !Tray().GetComponent<SpindraHorizontalRect>()->IsEnabled();
                std::vector<Seen> row;
                for (const auto& piece : Scene::FindAll<Polygon>()) {
                    Bounds bounds = piece->MeshRenderer()->WorldBounds();
                    if (!piece->Owner().IsBelow(Tray().Owner()) || bounds.max.x < -edge || bounds.min.x > edge)
                        continue;
                    row.push_back({bounds.Center().x, static_cast<int>(piece->PolygonData()->Idx)});
                    EXPECT_TRUE(!liesStill || (bounds.min.x > -edge && bounds.max.x < edge)) << row.back().number;
                }
                std::sort(row.begin(), row.end(), [](const Seen& a, const Seen& b) { return a.x < b.x; });
                EXPECT_TRUE(!liesStill || static_cast<int>(row.size()) == count);
                int falls = 0;
                for (std::size_t i = 0; i < row.size(); i++) falls += row[i].number >= row[(i + 1) % row.size()].number;
                EXPECT_EQ(falls, 1) << "the numbers are in disorder";

                if (hand == "random") place = std::uniform_real_distribution(-edge, edge)(chance);
                Seen next = *std::min_element(row.begin(), row.end(),
                    [=](const Seen& a, const Seen& b) { return std::abs(a.x - place) < std::abs(b.x - place); });
                if (expected > 0 && hand != "random") {
                    EXPECT_EQ(next.number, expected);
                    EXPECT_NEAR(next.x, place, 100);
                }
                place = next.x;
                const auto& all = Tray().Pieces();
                auto index = std::find_if(all.begin(), all.end(),
                    [&](const auto& piece) { return static_cast<int>(piece->Idx) == next.number; });
                expected = static_cast<int>(all[(index - all.begin() + 1) % count]->Idx);
                for (const auto& cell : Scene::FindAll<PolygonScrollItemDrag>())
                    if (cell->PolygonData() == *index) Tray().SetCurrentItem(cell);
                ASSERT_TRUE(driver->PlaceNextPiece(14));
                Step(30);
            }
            watch.reset();
            Screen().Close();
            WaitFor([] { return IsShown(GuiScreenType::Gallery); });
            Step(60);
        }
}

TEST_F(TrayTest, AQuickHandFindsPieceAfterPieceAtTheSameSpot) {
    PlaySample({8, 0, 0});
    for (int count = 8; count > 0; count--) {
        EXPECT_NEAR(Tray().CurrentItem()->SeenX(), 0, 1) << count;
        ExpectCurrentIsLargest();
        PlaceCurrent();
        Step(60);
    }
}

TEST_F(TrayTest, APressOrTheWheelChoosesAnotherPiece) {
    for (int count : {12, 4}) { // an endless row, and one that lies still
        SCOPED_TRACE(count);
        PlaySample({count, 0, 0});
        for (int side : {1, -1}) {
            auto piece = CellBeside(side)->PolygonData();
            Tap(ScreenOf(CellBeside(side)->PolygonParent().Position()));
            Step(60);
            EXPECT_EQ(Tray().CurrentItem()->PolygonData(), piece);
            ExpectCurrentIsLargest();
        }
        auto piece = Tray().CurrentItem()->PolygonData();
        for (int notches : {-1, 1}) {
            TurnWheel(static_cast<float>(notches));
            Step(90);
            EXPECT_EQ(Tray().CurrentItem()->PolygonData() == piece, notches > 0);
            ExpectCurrentIsLargest();
        }
        Screen().Close();
        WaitFor([] { return IsShown(GuiScreenType::Gallery); });
        Step(60);
    }
}

// The row goes round when the last piece finds no room any more.
TEST_F(TrayTest, ARingThatIsSeenAlmostWholeShowsNoPieceTwice) {
    for (auto [width, count] : {std::pair(1080, 5), {1344, 6}, {1920, 8}, {1920, 9}}) {
        Application::SetScreenSize({width, 1920});
        PlaySample({count, 0, 0});
        Step(60);
        SCOPED_TRACE(testing::Message() << count << " pieces, " << width << " wide");
        EXPECT_GE(CountPiecesSeenOnce(), count - 2);
        Screen().Close();
        Step(60);
    }
}

TEST_F(TrayTest, ARowThatLiesStillKeepsItsOrderInAnotherWindow) {
    PlaySample({4, 0, 0});
    Tray().SetCurrentItem(CellBeside(-1));
    PlaceCurrent();
    Step(60);
    auto order = [] {
        std::vector<int> pieces;
        for (auto [x, piece] : SeenPieces()) pieces.push_back(piece);
        return pieces;
    };
    auto before = order();
    ASSERT_EQ(before.size(), 3u);
    Application::SetScreenSize({1600, 1920});
    Step(10);
    EXPECT_EQ(order(), before);
}

TEST_F(TrayTest, AnotherWidthKeepsTheChosenPiece) {
    PlaySample({5, 0, 0});
    for (int count = 5; count > 1; count--) {
        for (int width : {1300, 3413, 900, 1080}) {
            int piece = Tray().SelectedPolygon()->PolygonId();
            Application::SetScreenSize({width, 1920});
            Step(10);
            EXPECT_EQ(Tray().SelectedPolygon()->PolygonId(), piece) << count << " pieces, " << width << " wide";
            ExpectRowAtRest();
        }
        PlaceCurrent();
        Step(60);
    }
}

TEST_F(TrayTest, TheRowFillsAWindowThatGrowsWhileAPieceIsHeld) {
    for (int count : {10, 6}) {
        Application::SetScreenSize({1344, 1920});
        PlaySample({count, 0, 0});
        Vector2 place = ScreenOf(Tray().CurrentItemPosition());
        Input::Press(0, place);
        Step();
        Move(0, place, place + Vector2(0, 240), 8);
        Application::SetScreenSize({3413, 1920});
        Step(20); // the gap closes first
        EXPECT_TRUE(Level::Current().IsPieceTaken());
        EXPECT_EQ(CountPiecesSeenOnce(), count - 1);
        Input::Release(0, place + Vector2(0, 240));
        Step(60);
        EXPECT_EQ(CountPiecesSeenOnce(), count);
        Screen().Close();
        Step(60);
    }
}

TEST_F(TrayTest, ThePiecesComeTogetherWithTheTrayOnWhichTheyLie) {
    MakeSample({10, 0, 0});
    Open(sample, sampleRecord);
    Step(5);
    auto mask = Scene::Find("Main/Screens/Gameplay/MaskStraight")->GetComponent<Graphic>();
    int pieces = 0, tray = 0;
    for (int frame = 0; frame < 200; frame++, Step()) {
        if (!tray && mask->Alpha() > 0.5f) tray = frame;
        if (!pieces && SeenPieces().size() > 2) pieces = frame;
    }
    EXPECT_GT(pieces, 0);
    EXPECT_LT(std::abs(tray - pieces), 40);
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
            int piece = Tray().SelectedPolygon()->PolygonId();
            Vector2 place = ScreenOf(Tray().CurrentItemPosition());
            Input::Press(0, place);
            Step();
            Move(0, place, place + Vector2(0, 240), 8);
            ASSERT_TRUE(Level::Current().IsPieceTaken());
            Application::SetScreenSize({held, 1920});
            Step(5);
            Input::Release(0, place + Vector2(0, 240));
            Step(3);
            Application::SetScreenSize({after, 1920});
            Step(60);
            EXPECT_EQ(Tray().SelectedPolygon()->PolygonId(), piece);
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
    Drag(Strip(), Strip() + Vector2(240, 0), 20);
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

// Over a whole picture: by hand from every place of the tray, with the wheel in between, then with the booster.
TEST_F(TrayTest, NoPieceOfTheTrayEverJumps) {
    PlaySample({16, 0, 16});
    RowWatch watch;
    for (int turn = 0; turn < 40 && !Board().IsFullyPainted(); turn++) {
        if (turn == 8) SpendHint();
        if (turn % 4 == 3) {
            TurnWheel(turn % 8 == 3 ? -1.0f : 1.0f);
            Step(turn);
        }
        ASSERT_TRUE(WaitFor([] { return !!Tray().CurrentItem(); }, 300));
        Tray().SetCurrentItem(CellBeside(turn % 3 - 1));
        int placed = Board().FilledPolygonsCount();
        PlaceCurrent();
        // Spark may take the piece that the player was about to take.
        EXPECT_TRUE(turn >= 8 || Board().FilledPolygonsCount() == placed + 1) << turn;
        Step(turn * 7 % 50);
    }
    EXPECT_TRUE(Board().IsFullyPainted());
}

TEST_F(TrayTest, TheLastPiecesComeInTheirOrderAndStandWithinTheWindow) {
    PlaySample({9, 3, 0});
    const std::vector<std::vector<int>> orders{{2, 3, 4, 5, 6, 7, 8, 9, 10}, {1, 5, 10}};
    for (int layer : {0, 1}) {
        std::vector<int> numbers;
        ASSERT_TRUE(WaitFor([=] { return Tray().CurrentItem() && Tray().SelectedPolygon()->Layer() == layer; }));
        Step(60);
        for (; Tray().CurrentItem(); Step(40)) {
            numbers.push_back(static_cast<int>(Tray().SelectedPolygon()->PolygonData()->Idx));
            if (int count = Tray().CurrentScrollElementsCount(); count <= 6) {
                EXPECT_EQ(SeenPieces().size(), count);
                for (const auto& piece : Scene::FindAll<Polygon>())
                    if (piece->Owner().IsBelow(Tray().Owner())) {
                        Bounds bounds = piece->MeshRenderer()->WorldBounds();
                        EXPECT_GE(bounds.min.x, -540) << count;
                        EXPECT_LE(bounds.max.x, 540) << count;
                    }
            }
            PlaceCurrent();
        }
        EXPECT_EQ(numbers, orders[layer]);
    }
}

TEST_F(TrayTest, ALayerThatIsChosenWhileAnotherOneComesTakesItsPlace) {
    PlaySample({9, 9, 9});
    RowWatch watch;
    auto& level = Level::Current();
    for (int delay = 1; delay < 40; delay += 3) {
        SCOPED_TRACE(delay);
        level.ChooseLayer(1, LayerChoice::Tap);
        Step(delay);
        level.ChooseLayer(2, LayerChoice::Tap);
        Step(delay);
        level.ChooseLayer(0, LayerChoice::Tap);
        Step(60);
        ExpectRowAtRest();
    }
}

TEST_F(TrayTest, APieceThatSparkTakesFromATurningRowFliesStraightToItsPlace) {
    PlaySample({30, 30, 30});
    SpendHint();
    Ref<Polygon> flying;
    Vector2 last(0);
    Listening listening;
    listening.To(Level::OnPolygonTaken, [&](const PolygonData& piece) {
        flying = TakenView(piece);
        last = flying->ScaleAnimationRoot().Position();
    });
    for (int turn = 0; turn < 20 && !Board().IsFullyPainted(); turn++) {
        if (Tray().CurrentItem()) PlaceCurrent();
        for (int frame = 0; frame < 90; frame++) {
            if (frame % 9 == turn % 9) TurnWheel(turn % 2 ? -1.0f : 1.0f);
            Step();
            if (!flying || !flying->IsTaken() || Level::Current().IsPieceTaken()) continue;
            Vector2 place = flying->ScaleAnimationRoot().Position();
            EXPECT_LT(glm::distance(place, last), 80) << turn << " " << frame;
            last = place;
        }
    }
}

#include "tests/ui/SpindraRow.h"

using namespace Game;

TEST_F(SpindraRectTest, AnEndlessRowGoesRoundAndRound) {
    std::string wraps;
    Callback<void(int, int)> listener(
        [&](int start, int end) { wraps += std::to_string(start) + ":" + std::to_string(end) + " "; });
    row->OnRecalculate += listener;
    row->infosCount = 7;
    row->totalCount = -1;
    row->RefillCells(-2);
    Step();
    EXPECT_EQ(Names(), "-2 -1 0 1 2 ");
    EXPECT_EQ(row->Content()->AnchoredPosition().x, 0);
    EXPECT_EQ(Middle(), 0);

    // A slow finger takes the row to the left, one entry for each 200; the last 10 it glides.
    int last = Middle();
    for (int i = 0; i < 12; i++) {
        Drag({800, 960}, {610, 960}, 20);
        row->StopMovement();
        Step();
        EXPECT_EQ(Middle(), (last + 1) % 7);
        last = Middle();
        EXPECT_LE(row->Content()->Owner().Children().size(), 9u);
    }
    EXPECT_NE(wraps, "");
    for (int i = 0; i < 20; i++) {
        Drag({400, 960}, {590, 960}, 20);
        row->StopMovement();
        Step();
        EXPECT_EQ(Middle(), (last + 6) % 7);
        last = Middle();
    }
    EXPECT_GT(returned, 20);
    row->OnRecalculate -= listener;
}

TEST_F(SpindraRectTest, EntriesFollowOneAnotherHoweverFewTheyAreAndHoweverTheRowTurns) {
    row->totalCount = -1;
    for (int count = 3; count <= 9; count++) {
        row->infosCount = count;
        row->RefillCells();
        Step();
        for (int move = 0; move < 60; move++) {
            row->MoveContent({move * 37 % 11 * 100 - 500, 0});
            std::istringstream names(Names());
            int next = 0;
            names >> next;
            for (int number; names >> number; next = number) {
                EXPECT_EQ((number - next + 3 * count) % count, 1) << count << ": " << Names();
                EXPECT_LT(std::abs(number), count);
            }
        }
    }
}

TEST_F(SpindraRectTest, AFiniteRowEndsAndSpringsBack) {
    std::string scrolling;
    Callback<void(bool)> listener([&](bool value) { scrolling += value ? "on " : "off "; });
    row->OnScrollingChanged += listener;
    row->infosCount = 20;
    row->totalCount = 8;
    row->RefillCells();
    Step();
    EXPECT_EQ(Names(), "0 1 2 3 4 ");
    EXPECT_EQ(row->NormalizedPosition(0), 0);
    Drag({800, 960}, {100, 960}, 4);
    Step(300);
    EXPECT_EQ(scrolling, "on off ");
    EXPECT_TRUE(Names().ends_with("6 7 "));
    EXPECT_NEAR(row->NormalizedPosition(0), 1, 0.01f);
    row->SetNormalizedPosition(0, 0);
    Step(2);
    EXPECT_TRUE(Names().starts_with("0 1 "));
    // The first cells that a finger brings come into a row that scrolls.
    scrolling.clear();
    PointerEvent finger;
    row->OnBeginDrag(finger);
    EXPECT_EQ(scrolling, "on ");
    row->OnEndDrag(finger);
    row->OnScrollingChanged -= listener;
}

TEST_F(SpindraRectTest, ARowGoesOnHoweverItMoves) {
    row->infosCount = 20;
    for (const char* movement : {"Elastic", "Clamped"})
        for (int count : {-1, 12}) {
            Json::Fill(TypeOf<SpindraHorizontalRect>(), row.Get(),
                JsonNode::Parse(std::string(R"({"movement":")") + movement + "\"}"));
            row->totalCount = count;
            row->RefillCells();
            Step();
            Input::Move(0, {540, 960});
            for (int notch = 0; notch < 8; notch++) {
                Input::TurnWheel({0, -1});
                Step(90);
            }
            // Eight notches of 250 are ten cells; a finite row ends before.
            int last = std::stoi(row->Content()->Owner().Children().back()->Name());
            EXPECT_GE((last + 20) % 20, count < 0 ? 14 : 11) << movement << Names();
            EXPECT_NEAR(row->NormalizedPosition(0), count < 0 ? 0.5f : 1, 0.01f) << movement;
        }
}

TEST_F(SpindraRectTest, AViewThatHasGrownIsFilledWithTheNextMovement) {
    row->infosCount = 20;
    row->totalCount = -1;
    row->RefillCells();
    Step();
    RectOf(*row).SetSizeDelta({1600, 200});
    row->MoveContent({-10, 0});
    EXPECT_EQ(Names(), "0 1 2 3 4 5 6 7 8 ");
}

TEST_F(SpindraRectTest, AnEntryThatFailsCostsOnlyItself) {
    row->infosCount = 20;
    row->totalCount = -1;
    for (int broken : {2, 7, -1}) {
        failing = broken;
        row->RefillCells();
        Step();
        for (int way : {-1, 1, 1, -1})
            for (int i = 0; i < 10; i++) row->MoveContent({way * 150, 0});
        failing.reset();
        row->RefillCells();
        Step();
        row->MoveContent({-400, 0});
        EXPECT_EQ(Names(), "1 2 3 4 5 6 ") << broken;
    }
}

TEST_F(SpindraRectTest, ARowLeavesTheFingerFasterByItsFactorHoweverLongTheDrag) {
    row->infosCount = 20;
    row->totalCount = -1;
    auto speedAfter = [&](float factor, int frames) {
        row->velocityCoeff = factor;
        row->RefillCells();
        Step();
        Vector2 from(800, 960), way(-8 * frames, 0);
        Drag(from, from + way, frames);
        float speed = row->Velocity().x;
        row->StopMovement();
        Step();
        return speed;
    };
    for (int frames : {10, 60})
        for (float factor : {0.5f, 2.0f})
            EXPECT_NEAR(speedAfter(factor, frames) / speedAfter(1, frames), factor, 0.01f) << frames;
}

#include "game/spare/LoopingTorvikScroller.h"

#include "tests/ui/TorvikList.h"
#include "ui/scroll/CustomScrollRect.h"

using namespace Game;

using LoopingTorvikScrollerTest = TorvikScrollerTest;

TEST_F(LoopingTorvikScrollerTest, ALoopNeverEnds) {
    Make<LoopingTorvikScroller>(5, R"({"spacing":10,"loop":true})");
    EXPECT_EQ(Shown().substr(0, 4), "0 1 ");
    std::set<std::string> first;
    for (int i = 0; i < 30; i++) {
        Drag({540, 900}, {540, 1010}, 12, false);
        Input::Release(0, {540, 1010});
        scroller->ScrollRect()->StopMovement();
        Step();
        scroller->ScrollRect()->StopMovement();
        Step();
        std::string shown = Shown();
        EXPECT_GE(std::count(shown.begin(), shown.end(), ' '), 3);
        EXPECT_LE(std::count(shown.begin(), shown.end(), ' '), 4);
        first.insert(shown.substr(0, 1));
    }
    EXPECT_EQ(first.size(), 5u);
}

TEST_F(LoopingTorvikScrollerTest, ALoopFollowsAFingerThatGoesPastAllOfIt) {
    for (int cells : {1, 5}) {
        Make<LoopingTorvikScroller>(cells, R"({"spacing":10,"loop":true})");
        Drag({540, 900}, {540, 1860}, 60, false);
        float before = scroller->ScrollPosition();
        Input::Move(0, {540, 1890});
        Step(2);
        float moved = scroller->ScrollPosition() - before, length = 110.0f * cells; // it may begin anew
        EXPECT_NEAR(moved < 0 ? moved + length : moved, 30, 1) << cells;
        Input::Release(0, {540, 1890});
        count = 0;
        scroller->ReloadData();
        EXPECT_EQ(scroller->ScrollPosition(), 0);
        scroller->Owner().SetActive(false);
    }
}

TEST_F(LoopingTorvikScrollerTest, CellsComeAndGoByHand) {
    Make<LoopingTorvikScroller>(10, R"({"spacing":10})");
    auto list = scroller.As<LoopingTorvikScroller>();
    list->AddRightCell();
    EXPECT_EQ(Shown(), "0 1 2 3 ");
    list->JumpToDataIndex(5, 0, 0, false);
    list->TEMPLeft();
    EXPECT_EQ(Shown().substr(0, 4), "4 5 ");
    list->JumpToDataIndex(0);
    count--;
    list->RemoveUnusedCell(list->GetCellViewAtDataIndex(1));
    Step();
    EXPECT_EQ(Shown(), "0 2 2 ") << "the last one is new";
    EXPECT_EQ(scroller->ScrollRect()->Content()->Size().y, 980);
    // A loop begins in its middle and jumps to either side.
    list->ToggleLoop();
    EXPECT_EQ(Shown().substr(0, 2), "0 ");
    for (auto [direction, sign] : {std::pair(LoopJumpDirectionEnum::Up, -1), {LoopJumpDirectionEnum::Down, 1}}) {
        float before = list->ScrollPosition();
        list->SetLoopJumpDirection(direction);
        list->JumpToDataIndex(4, 0, 0, false, TweenType::linear, 1);
        Step(3);
        EXPECT_GT((list->ScrollPosition() - before) * sign, 0);
        list->JumpToDataIndex(0, 0, 0, false);
    }
}

// Also in the scroll rect that the gallery's grid has.
TEST_F(LoopingTorvikScrollerTest, ALoopNeverEndsHoweverItsRectMoves) {
    count = 5;
    auto view = Add<Image>("view", {0, 0}, {300, 300});
    auto rect = view->Owner().AddComponent<CustomScrollRect>();
    scroller = view->Owner().AddComponent<LoopingTorvikScroller>();
    scroller.As<LoopingTorvikScroller>()->SetLoop(true);
    scroller->SetDelegate(this);
    Step(2);
    for (int stroke = 0; stroke < 8; stroke++) {
        Drag({540, 850}, {540, 1040}, 19, false);
        float before = scroller->ScrollPosition();
        Input::Move(0, {540, 1050});
        Step();
        float moved = scroller->ScrollPosition() - before;
        EXPECT_NEAR(moved < 0 ? moved + 500 : moved, 10, 0.5f) << stroke; // it may begin anew
        Input::Release(0, {540, 1050});
        rect->StopMovement();
        Step();
    }
}

// The others follow each other as before.
TEST_F(LoopingTorvikScrollerTest, AnEntryLeavesALoopWithAllItsCopies) {
    Make<LoopingTorvikScroller>(5, R"({"spacing":10,"loop":true})");
    EXPECT_EQ(Shown(), "0 1 2 ");
    count = 4;
    scroller.As<LoopingTorvikScroller>()->RemoveUnusedCell(scroller->GetCellViewAtDataIndex(0));
    Step();
    EXPECT_EQ(Shown(), "0 1 2 ");
    EXPECT_EQ(scroller->GetCellViewAtDataIndex(0)->Owner().Name(), "0");
}

#include "tests/ui/TorvikList.h"

using namespace Game;

TEST_F(TorvikScrollerTest, OnlyCellsInViewExist) {
    int made = 0;
    Make(10, R"({"spacing":10})");
    Callback<void(TorvikScroller&, TorvikScrollerCellView&)> listener(
        [&](TorvikScroller&, TorvikScrollerCellView&) { made++; });
    scroller->cellViewInstantiated += listener;
    EXPECT_EQ(Shown(), "0 1 2 ");
    EXPECT_EQ(scroller->ScrollRect()->Content()->Size().y, 1090);
    Drag({540, 900}, {540, 1100}, 10, false);
    EXPECT_EQ(Shown(), "1 2 3 4 ") << scroller->ScrollPosition();
    Input::Release(0, {540, 1100});
    scroller->ScrollRect()->StopMovement();
    Step(2);
    scroller->JumpToDataIndex(9);
    Step(2);
    EXPECT_TRUE(Shown().ends_with("8 9 "));
    bool isDone = false;
    scroller->JumpToDataIndex(4, 0, 0, false, TweenType::easeOutCubic, 0.5f, [&] { isDone = true; });
    Step(20);
    EXPECT_TRUE(scroller->IsTweening());
    Step(20);
    EXPECT_TRUE(isDone);
    EXPECT_EQ(scroller->ScrollPosition(), 440);
    EXPECT_TRUE(Shown().starts_with("4 5 6 "));
    EXPECT_NEAR(RectOf(*scroller->GetCellViewAtDataIndex(4)).Position().y, 100, 0.5f);
    EXPECT_LE(made, 2);
    scroller->cellViewInstantiated -= listener;
}

TEST_F(TorvikScrollerTest, TheLastJumpCounts) {
    Make(10, R"({"spacing":10})");
    scroller->JumpToDataIndex(9, 0, 0, true, TweenType::linear, 0.5f);
    scroller->JumpToDataIndex(0); // where it still stands
    Step(60);
    EXPECT_EQ(scroller->ScrollPosition(), 0);
    EXPECT_EQ(Shown(), "0 1 2 ");

    // Also one that begins as another ends.
    int changes = 0;
    Listening listening;
    listening.To(scroller->scrollerTweeningChanged, [&](TorvikScroller&, bool) { changes++; });
    scroller->JumpToDataIndex(2, 0, 0, false, TweenType::linear, 0.1f,
        [&] { scroller->JumpToDataIndex(9, 0, 0, true, TweenType::linear, 0.5f); });
    Step(20);
    EXPECT_TRUE(scroller->IsTweening());
    EXPECT_EQ(changes, 1);
    scroller->Owner().SetActive(false);
    EXPECT_FALSE(scroller->IsTweening());
}

TEST_F(TorvikScrollerTest, AListThatIsReadAnewStaysWhereItWasPut) {
    Make(100, "{}");
    Drag({540, 900}, {540, 1100}, 3);
    ASSERT_GT(scroller->LinearVelocity(), 100);
    scroller->ReloadData(0.5f);
    Step(60);
    EXPECT_NEAR(scroller->NormalizedScrollPosition(), 0.5f, 1e-3f);
}

// It stands at the new list's beginning, not where the old one's entry was.
TEST_F(TorvikScrollerTest, AListThatIsReadAnewForgetsItsJump) {
    Make(20, "{}");
    scroller->JumpToDataIndex(15, 0, 0, false, TweenType::linear, 0.5f);
    Step(10);
    count = 8;
    scroller->ReloadData();
    Step(60);
    EXPECT_EQ(scroller->ScrollPosition(), 0);
    EXPECT_FALSE(scroller->IsTweening());
    scroller->SetScrollPosition(400);
    scroller->SetDelegate(nullptr);
    Step(2);
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(scroller->ScrollPosition(), 0);
}

TEST_F(TorvikScrollerTest, AJumpInAShortListHidesNothing) {
    Make(2, "{}");
    scroller->JumpToDataIndex(1);
    Step(30);
    EXPECT_EQ(Shown(), "0 1 ");
}

// A strip that is made ready before its screen is shown.
TEST_F(TorvikScrollerTest, AHiddenListArrivesAtOnce) {
    Make(10, R"({"snapTweenType":"linear","snapTweenTime":0.2})");
    scroller->SetScrollPosition(130);
    scroller->Owner().SetActive(false);
    int arrived = 0;
    scroller->JumpToDataIndex(5, 0, 0, false, TweenType::linear, 0.2f, [&] { arrived++; });
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(scroller->ScrollPosition(), 500);
    scroller->SetScrollPosition(330);
    scroller->Snap();
    scroller->Owner().SetActive(true);
    Step(20);
    EXPECT_NEAR(scroller->ScrollPosition(), 300, 0.1f);
    EXPECT_TRUE(scroller->ScrollRect()->HasInertia());
}

TEST_F(TorvikScrollerTest, ASlowReleaseSnapsToACell) {
    Make<TorvikScrollerCustom>(10,
        R"({"scrollDirection":"Horizontal","snapping":true,"snapVelocityThreshold":200,"snapWatchOffset":0.5,"snapJumpToOffset":0.5,"snapCellCenterOffset":0.5,"snapUseCellSpacing":false,"snapTweenType":"easeOutQuad","snapTweenTime":0.2})");
    int snapped = -1;
    Callback<void(TorvikScroller&, int, int, Ref<TorvikScrollerCellView>)> listener(
        [&](TorvikScroller&, int, int data, Ref<TorvikScrollerCellView> cell) { snapped = cell ? data : -2; });
    scroller->scrollerSnapped += listener;
    Drag({600, 960}, {430, 960}, 20);
    Step(120);
    EXPECT_EQ(snapped, 4);
    EXPECT_NEAR(RectOf(*scroller->GetCellViewAtDataIndex(4)).Position().x, 0, 0.5f);

    // A jump takes the place of a running snap, and the list glides and snaps as before.
    scroller->Snap();
    scroller->JumpToDataIndex(1);
    scroller->SetScrollPosition(130);
    scroller->Snap();
    Step(3);
    EXPECT_FALSE(scroller->ScrollRect()->HasInertia());
    EXPECT_TRUE(Instantiate(*scroller)->ScrollRect()->HasInertia()); // a copy isn't on its way
    scroller->JumpToDataIndex(0);
    Step(30);
    EXPECT_TRUE(scroller->ScrollRect()->HasInertia());
    EXPECT_EQ(scroller->ScrollPosition(), 0);
    snapped = -1;
    Drag({600, 960}, {430, 960}, 20);
    Step(120);
    EXPECT_GE(snapped, 0);
    scroller->scrollerSnapped -= listener;
}

TEST_F(TorvikScrollerTest, AStripThatWasPulledPastItsEndComesBackQuickly) {
    Make<TorvikScrollerCustom>(
        10, R"({"scrollDirection":"Horizontal","snapping":true,"snapVelocityThreshold":200,"snapTweenTime":0.2})");
    auto place = [&] { return RectOf(*scroller->GetCellViewAtDataIndex(0)).Position().x; };
    float start = place();
    Drag({500, 960}, {660, 960}, 10);
    EXPECT_GT(place(), start + 20);
    Step(30);
    EXPECT_NEAR(place(), start, 1);
}

TEST_F(TorvikScrollerTest, ASnappingStripFollowsATrackpad) {
    Make<TorvikScrollerCustom>(10,
        R"({"scrollDirection":"Horizontal","snapping":true,"snapVelocityThreshold":200,"snapWatchOffset":0.5,"snapJumpToOffset":0.5,"snapCellCenterOffset":0.5,"snapUseCellSpacing":false,"snapTweenType":"easeOutQuad","snapTweenTime":0.2})");
    Input::PointMouse(Middle(0, 0));
    for (int turn = 0; turn < 20; turn++) { // two notches of 250 in all
        Input::TurnWheel({0, -0.1f});
        Step();
    }
    Step(60);
    EXPECT_NEAR(scroller->ScrollPosition(), 500, 1);
}

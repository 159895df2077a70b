#include "ui/scroll/TorvikScroller.h"

#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;
using namespace Engine;

namespace {

struct TorvikScrollerTest : InterfaceTest, ITorvikScrollerDelegate {
    TorvikScrollerTest() {
        prefab = CreateTemplate("Cell");
        prefab->AddComponent<RectTransform>();
        prefab->AddComponent<Image>();
        prefab->AddComponent<TorvikScrollerCellView>();
    }
    // A view of 300 units; cells are 100 long with 10 between them.
    template <class T = TorvikScroller> void Make(int cells, const char* settings) {
        count = cells;
        auto view = Add<Image>("view", {0, 0}, {300, 300});
        view->Owner().AddComponent<ScrollRect>();
        auto object = CreateTemplate("scroller");
        auto original = object->AddComponent<T>();
        Json::Fill(TypeOf<T>(), original.Get(), JsonNode::Parse(settings));
        view->Owner().SetActive(false);
        auto added = view->Owner().AddComponent<T>();
        Json::Fill(TypeOf<T>(), added.Get(), JsonNode::Parse(settings));
        view->Owner().SetActive(true);
        scroller = added;
        scroller->SetDelegate(this);
        Step(2);
    }
    int GetNumberOfCells(TorvikScroller&) override { return count; }
    float GetCellViewSize(TorvikScroller&, int) override { return 100; }
    Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& from, int dataIndex, int) override {
        auto cell = from.GetCellView(prefab);
        cell->Owner().SetName(std::to_string(dataIndex));
        return cell;
    }
    std::string Shown() const {
        std::string names;
        for (SceneObject* cell : scroller->Container()->Owner().Children())
            if (!cell->Name().ends_with("Padder")) names += cell->Name() + " ";
        return names;
    }

    Ref<SceneObject> prefab;
    Ref<TorvikScroller> scroller;
    int count = 0;
};

}

TEST_F(TorvikScrollerTest, OnlyCellsInViewExist) {
    int made = 0;
    Make(10, R"({"spacing":10})");
    Callback<void(TorvikScroller&, TorvikScrollerCellView&)> listener(
        [&](TorvikScroller&, TorvikScrollerCellView&) { made++; });
    scroller->cellViewInstantiated += listener;
    EXPECT_EQ(Shown(), "0 1 2 ");
    EXPECT_EQ(scroller->Container()->Size().y, 1090);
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

    scroller->JumpToDataIndex(9, 0, 0, true, TweenType::linear, 0.5f);
    scroller->Owner().SetActive(false);
    EXPECT_FALSE(scroller->IsTweening());
}

TEST_F(TorvikScrollerTest, ALoopNeverEnds) {
    Make(5, R"({"spacing":10,"loop":true})");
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

TEST_F(TorvikScrollerTest, ALoopFollowsAFingerThatGoesPastAllOfIt) {
    for (int cells : {1, 5}) {
        Make(cells, R"({"spacing":10,"loop":true})");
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

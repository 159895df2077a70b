#include "engine/core/Json.h"
#include "engine/ui/Image.h"
#include "game/spare/ScrollView.h"
#include "tests/LastWish.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;

namespace {

struct GestureScrollViewTest : InterfaceTest {
    // A view of 600 x 600 on content of 1000 x 1000.
    Engine::Ref<ScrollView> AddView(const char* name, const char* axis, Engine::Ref<Engine::SceneObject> parent = {}) {
        auto area = Add<Engine::Image>(name, {0, 0}, {600, 600}, parent);
        auto content = Add<Engine::Image>("content", {0, 0}, {1000, 1000}, &area->Owner());
        auto view = area->Owner().AddComponent<ScrollView>();
        view->Set(&content->Owner(), &area->Owner(), axis[0] == 'x' ? Engine::Vector2(1, 0) : Engine::Vector2(0, 1));
        return view;
    }
    static int At(const ScrollView& view, int axis) {
        return static_cast<int>(std::lround(view.Content().AnchoredPosition()[axis]));
    }
};

TEST_F(GestureScrollViewTest, GlidesAndComesBackToItsLimits) {
    auto view = AddView("view", "y");
    Engine::Json::Fill(*view, Engine::JsonNode::Parse(R"({"elasticityFactor":6})"));
    Drag(Middle(0, 0), Middle(0, 60), 6);
    int released = At(*view, 1);
    Step(120);
    EXPECT_GT(At(*view, 1), released + 3);
    EXPECT_EQ(At(*view, 0), 0);
    for (int i = 0; i < 3; i++) Drag(Middle(0, -250), Middle(0, 250), 6, false);
    EXPECT_GT(At(*view, 1), 200);
    Engine::Input::Release(0, Middle(0, 250));
    Step(180);
    EXPECT_EQ(At(*view, 1), 200);
    view->Snapping = [](Engine::Vector2) { return Engine::Vector2(0, 50); };
    Drag(Middle(0, 0), Middle(0, -60), 6);
    Step(130);
    EXPECT_EQ(At(*view, 1), 50);
    // Somebody opens the page at another place.
    view->Owner().SetActive(false);
    view->GoToPosition({0, 120});
    view->Owner().SetActive(true);
    EXPECT_EQ(At(*view, 1), 120);
}

TEST_F(GestureScrollViewTest, FollowsOneFingerAndRestsWithIt) {
    auto view = AddView("view", "y");
    Drag(Middle(0, 0), Middle(0, 60), 6, false);
    int held = At(*view, 1);
    // Another finger changes nothing, whatever it does.
    Engine::Input::Press(1, Middle(200, -200));
    for (int i = 0; i < 20; i++) {
        Engine::Input::Move(1, Middle(200, -200 + 10.0f * i));
        Step();
        ASSERT_EQ(At(*view, 1), held) << i;
    }
    Engine::Input::Release(1, Middle(200, 0));
    Step();
    Engine::Input::Move(0, Middle(0, 80));
    Step();
    EXPECT_EQ(At(*view, 1), held + 20);
    Step(30);
    Engine::Input::Release(0, Middle(0, 80));
    Step(60);
    EXPECT_EQ(At(*view, 1), held + 20) << "thrown by a finger that lay still";
}

TEST_F(GestureScrollViewTest, ViewsThatGoTogetherUnderAFingerAskNobodyWhereToEnd) {
    auto outer = AddView("outer", "x");
    auto inner = AddView("inner", "y", &outer->Content().Owner());
    inner->SetParent(outer);
    int asked = 0;
    outer->Snapping = [&](Engine::Vector2 place) {
        asked++;
        return place;
    };
    Drag(Middle(0, 0), Middle(0, 60), 6, false);
    Engine::DestroyNow(&outer->Owner());
    EXPECT_EQ(asked, 0);
}

// Views that are hidden, shown and corrected under fingers, and then simply dragged.
struct RestlessViews : GestureScrollViewTest {
    void TestBody() override {}
    Engine::Ref<ScrollView> outer = AddView("outer", "x"), inner = AddView("inner", "y", &outer->Content().Owner());
    RestlessViews() { inner->SetParent(outer); }
    void Live(std::mt19937& chance) {
        ScrollView& view = chance() % 2 ? *outer : *inner;
        int finger = static_cast<int>(chance() % 2);
        Engine::Vector2 place = Middle(float(chance() % 200), float(chance() % 200));
        switch (chance() % 8) {
        case 0: view.SetEnabled(!view.IsEnabled()); break;
        case 1: view.Owner().SetActive(!view.Owner().IsActive()); break;
        case 2: view.Correct(); break;
        case 3: Engine::Input::Release(finger, place); break;
        case 4: Engine::Input::Press(finger, place); break;
        default: Engine::Input::Move(finger, place); break;
        }
        Step(static_cast<int>(chance() % 3));
    }
    void Wish() {
        for (const auto& view : {outer, inner}) {
            view->Owner().SetActive(true);
            view->SetEnabled(true);
        }
        for (int finger : {0, 1}) Engine::Input::Release(finger, Middle(0, 0));
        Step(40); // a further press soon after another may count as a double click
        for (const auto& view : {outer, inner}) {
            view->Stop();
            view->Content().SetLocalPosition({0, 0, 0});
        }
    }
    std::string Outcome() {
        std::string places;
        for (Engine::Vector2 way : {Engine::Vector2(60, 0), Engine::Vector2(0, 60)}) {
            Drag(Middle(0, 0), Middle(way.x, way.y), 6, false);
            places += std::to_string(At(*outer, 0)) + " " + std::to_string(At(*inner, 1)) + " ";
            Engine::Input::Release(0, Middle(way.x, way.y));
            Step(40);
        }
        return places;
    }
};

TEST(GestureScrollViewWishTest, WhateverInterruptsADragTheNextOneMoves) { ExpectTheLastWishCounts<RestlessViews>(60); }

TEST_F(GestureScrollViewTest, ContentMayHangAnywhereAndAnotherDirectionMovesNothing) {
    auto view = AddView("view", "y");
    view->Content().SetAnchors({0.5f, 1}, {0.5f, 1}); // at the top, which is 300 above the middle
    view->Content().SetAnchoredPosition({0, -300});
    Drag(Middle(0, 0), Middle(0, 60), 6, false);
    EXPECT_EQ(At(*view, 1), -240);
    Engine::Input::Release(0, Middle(0, 60));
    Step();
    view->Stop();
    view->Content().SetAnchoredPosition({0, -300});
    Drag(Middle(0, 0), Middle(90, 30), 6, false);
    EXPECT_EQ(At(*view, 1), -300);
}

TEST_F(GestureScrollViewTest, LeavesTheOtherDirectionToTheViewAround) {
    auto outer = AddView("outer", "x");
    auto inner = AddView("inner", "y", &outer->Content().Owner());
    inner->SetParent(outer);
    Drag(Middle(0, 0), Middle(80, 20), 6, false);
    EXPECT_EQ(At(*outer, 0), 80);
    EXPECT_EQ(At(*inner, 1), 0);
    // What still glides stops under the next finger, wherever that goes.
    Engine::Input::Release(0, Middle(80, 20));
    Step(5);
    Drag(Middle(0, 0), Middle(0, 40), 6, false);
    int caught = At(*outer, 0);
    Step(20);
    EXPECT_EQ(At(*outer, 0), caught);
    EXPECT_GT(At(*inner, 1), 0);
}

}

#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"
#include "ui/scroll/NestedScrollRects.h"

using namespace Game;

namespace {

// A list of 3000 in a view of 1000, with its start at the top.
class CustomScrollRectTest : public InterfaceTest {
protected:
    Ref<CustomScrollRect> MakeList(Vector2 size = {800, 3000}) {
        auto view = Add<Engine::Image>("view", {0, 0}, {800, 1000});
        auto content = Engine::SceneObject::Create("content", &view->Owner());
        auto& rect = Engine::RectOf(*content);
        rect.SetAnchors({0.5f, 1}, {0.5f, 1});
        rect.SetPivot({0.5f, 1});
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition({0, 0});
        auto list = view->Owner().AddComponent<CustomScrollRect>();
        list->SetContent(&rect);
        return list;
    }
    static float Place(const Ref<CustomScrollRect>& list) { return list->Content()->AnchoredPosition().y; }
    // Frames until it rests.
    static int Rest(const Ref<CustomScrollRect>& list) {
        int frames = 0;
        for (float before = 1e9f; frames < 600 && std::abs(before - Place(list)) > 0.01f; frames++) {
            before = Place(list);
            Step(2);
        }
        return frames;
    }
};

// Strokes on a trackpad, which are never quite straight.
TEST_F(CustomScrollRectTest, ASidewaysStrokeMovesOnlyWhatMovesSideways) {
    auto pages = Add<Engine::Image>("pages", {0, 0}, {1000, 1000})->Owner().AddComponent<Engine::ScrollRect>();
    pages->SetAxes(true, false);
    auto strip = Add<Engine::Image>("strip", {0, 0}, {3000, 1000}, &pages->Owner());
    pages->SetContent(&Engine::RectOf(*strip));
    auto list = MakeList();
    list->Owner().SetParent(&strip->Owner(), true);
    auto stroke = [&](Vector2 turned) {
        Vector2 before(strip->GetTransform().LocalPosition().x, Place(list));
        Engine::Input::PointMouse(Middle(0, 0));
        for (int i = 0; i < 10; i++) {
            Engine::Input::TurnWheel(turned);
            Step();
        }
        Step(60);
        return Vector2(strip->GetTransform().LocalPosition().x, Place(list)) - before;
    };
    Vector2 sideways = stroke({0.1f, 0.04f}), down = stroke({0.04f, -0.1f});
    EXPECT_LT(sideways.x, -200);
    EXPECT_EQ(sideways.y, 0);
    EXPECT_EQ(down.x, 0);
    EXPECT_GT(down.y, 200);
}

TEST_F(CustomScrollRectTest, FollowsTheFingerThenGlidesAndRests) {
    auto list = MakeList();
    std::vector<Vector2> heard;
    list->OnValueChanged += [&](Vector2 value) { heard.push_back(value); };
    Drag(Middle(0, -300), Middle(0, 100), 20, false);
    EXPECT_NEAR(Place(list), 400, 21);
    EXPECT_TRUE(list->IsDragging());
    EXPECT_FALSE(heard.empty());
    // 20 a frame are 1200 a second, of which 0.3 remain as way.
    float released = Place(list);
    Engine::Input::Release(0, Middle(0, 100));
    Step(6);
    float early = Place(list) - released;
    Step(60);
    EXPECT_NEAR(Place(list) - released, 360, 1);
    EXPECT_GT(early, 360 * 0.25f);
    Step(10);
    EXPECT_NEAR(Place(list) - released, 360, 1);

    Drag(Middle(0, -300), Middle(0, 100), 20);
    Step(3);
    float stopped = Place(list);
    list->StopMovement();
    Step(60);
    EXPECT_EQ(Place(list), stopped);
}

TEST_F(CustomScrollRectTest, AFingerAcrossTheListMovesNothingAndOneThatRestsFirstLeavesNoGlide) {
    auto list = MakeList();
    Drag(Middle(-300, 0), Middle(300, 60), 10);
    Step(60);
    EXPECT_EQ(Place(list), 0);
    Drag(Middle(0, -300), Middle(0, 100), 10, false);
    Step(3);
    float held = Place(list);
    Engine::Input::Release(0, Middle(0, 100));
    Step(60);
    EXPECT_EQ(Place(list), held);
}

TEST_F(CustomScrollRectTest, ComesBackFromBothEdges) {
    auto list = MakeList();
    Drag(Middle(0, 300), Middle(0, -100), 20, false);
    float pulled = Place(list);
    EXPECT_LT(pulled, -100);
    EXPECT_GT(pulled, -300);
    Engine::Input::Release(0, Middle(0, -100));
    Rest(list);
    EXPECT_NEAR(Place(list), 0, 1);
    Drag(Middle(0, 400), Middle(0, -400), 1, false);
    EXPECT_GT(Place(list), -300) << "a quick finger";
    Engine::Input::Release(0, Middle(0, -400));
    Rest(list);

    list->SetCurrentDelta({0, 1900});
    for (int i = 0; i < 3; i++) Drag(Middle(0, -300), Middle(0, 500), 5);
    Rest(list);
    EXPECT_NEAR(Place(list), 2000, 1);
    for (float part : {0.5f, 1.0f}) {
        list->SetNormalizedPosition(part, 1);
        Step(10);
        EXPECT_NEAR(Place(list), 2000 * (1 - part), 0.1f);
    }
}

TEST_F(CustomScrollRectTest, AListShorterThanItsViewComesBackToItsTop) {
    auto list = MakeList({800, 300});
    Drag(Middle(0, -300), Middle(0, 100), 10);
    Rest(list);
    EXPECT_NEAR(Place(list), 0, 1);
}

TEST_F(CustomScrollRectTest, LetsGoWithTheFingerWhenTheCellUnderItHasGone) {
    auto list = MakeList();
    auto cell = Add<Engine::Image>("cell", {0, 0}, {800, 3000}, &list->Content()->Owner());
    cell->Owner().AddComponent<DynamicScrollRectEx>();
    Drag(Middle(0, -300), Middle(0, 0), 10, false);
    EXPECT_GT(Place(list), 200);
    cell->Owner().SetActive(false);
    Engine::Input::Release(0, Middle(0, 0));
    Step(2);
    EXPECT_FALSE(list->IsDragged());
}

TEST_F(CustomScrollRectTest, AListenerMayKeepItWithinLimits) {
    auto list = MakeList();
    int told = 0;
    list->OnValueChanged += [&](Vector2) {
        told++;
        list->SetCurrentDelta(glm::clamp(list->CurrentDelta(), Vector2(-100), Vector2(100)));
    };
    list->SetCurrentDelta({300, 300});
    EXPECT_EQ(list->CurrentDelta(), Vector2(100));
    EXPECT_EQ(told, 2) << "of the move and of the way back";
}

// Two fingers on a trackpad turn the wheel a little in every frame.
TEST_F(CustomScrollRectTest, AWheelThatTurnsInEveryFrameMovesTheListMeanwhile) {
    auto list = MakeList();
    Engine::Input::PointMouse(Middle(0, 0));
    for (int i = 0; i < 60; i++) {
        float before = Place(list);
        Engine::Input::TurnWheel({0, -0.1f});
        Step(1);
        if (i > 2) {
            EXPECT_GT(Place(list), before) << "frame " << i;
        }
    }
    float moved = Place(list);
    Rest(list);
    EXPECT_GT(moved, Place(list) / 2);
}

}

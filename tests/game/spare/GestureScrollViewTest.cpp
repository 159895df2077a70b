#include "engine/core/Json.h"
#include "engine/ui/Image.h"
#include "game/spare/ScrollView.h"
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

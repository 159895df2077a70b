#include "game/spare/ScrollVariants.h"

#include "engine/ui/Image.h"
#include "game/spare/Scalers.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;
using Engine::RectOf;

namespace {

struct ScrollVariantsTest : InterfaceTest {
    // A row of 3000 in a view of 800.
    Ref<CustomScrollRectHorizontal> MakeRow() {
        auto view = Add<Engine::Image>("view", {0, 0}, {800, 1000});
        auto content = Add<Engine::Image>("content", {0, 0}, {3000, 1000}, &view->Owner());
        auto row = view->Owner().AddComponent<CustomScrollRectHorizontal>();
        row->SetContent(&RectOf(*content));
        return row;
    }
};

TEST_F(ScrollVariantsTest, ARowMovesSideways) {
    auto row = MakeRow();
    auto place = [&] { return row->Content()->LocalPosition().x; };
    float start = place();
    Drag(Middle(300, 0), Middle(-100, 30), 20, false);
    EXPECT_NEAR(place() - start, -400, 21);
    Engine::Input::Release(0, Middle(-100, 30));
    Step(90);
    EXPECT_LT(place() - start, -600);
    float rested = place();
    Drag(Middle(0, -300), Middle(30, 300), 10);
    Step(90);
    EXPECT_EQ(place(), rested);
}

TEST_F(ScrollVariantsTest, AListenerMayKeepARowWithinLimits) {
    auto row = MakeRow();
    int told = 0;
    row->OnValueChanged += [&](Vector2) {
        told++;
        row->SetCurrentDelta(glm::clamp(row->CurrentDelta(), Vector2(-100), Vector2(100)));
    };
    row->SetCurrentDelta({300, 300});
    EXPECT_EQ(row->CurrentDelta(), Vector2(100));
    EXPECT_EQ(told, 2) << "of the move and of the way back";
}

TEST_F(ScrollVariantsTest, KnowsHowLongSomebodyDrags) {
    auto handler = canvas->Owner().AddComponent<TimedScrollRectHandler>();
    PointerEvent event;
    handler->OnBeginDrag(event);
    Step(30);
    EXPECT_NEAR(handler->LastTouchDuration(), 0.5f, 0.02f);
    handler->OnBeginDrag(event);
    EXPECT_EQ(handler->LastTouchDuration(), 0);
}

TEST_F(ScrollVariantsTest, ARectangleMayComeLater) {
    auto wrapper = Engine::SceneObject::Create("plain")->AddComponent<BehaviourWrapper>();
    EXPECT_FALSE(wrapper->HasRectTransform());
    Engine::RectTransform* rect = &RectOf(*wrapper);
    EXPECT_EQ(wrapper->rectTransform(), rect);
    EXPECT_TRUE(wrapper->HasRectTransform());
}

// A picture's button in a grid, which lies on one of several pages.
TEST_F(ScrollVariantsTest, ADragThatSeveralPassOnMovesAListOnce) {
    auto pages = MakeRow();
    auto view = Add<Engine::Image>("grid", {0, 0}, {800, 1000}, &pages->Content()->Owner());
    auto content = Add<Engine::Image>("content", {0, 0}, {800, 3000}, &view->Owner());
    view->Owner().AddComponent<ScrollCustomRectEx>()->SetContent(&RectOf(*content));
    auto button = Add<DynamicScrollRectEx>("button", {0, 0}, {700, 700}, &content->Owner());
    button->Owner().AddComponent<Engine::Image>();
    float start = pages->Content()->LocalPosition().x;
    Drag(Middle(0, 0), Middle(-100, 0), 10, false);
    EXPECT_NEAR(pages->Content()->LocalPosition().x - start, -100, 1);
}

// Its content hangs from the view's upper left corner, a little away from it.
TEST_F(ScrollVariantsTest, AListMovesOnlyAlongItsAxis) {
    auto move = [this]<class List>(Ref<List>, Vector2 way) {
        auto view = Add<Engine::Image>("view", {0, 0}, {800, 400});
        auto& content = RectOf(*Engine::SceneObject::Create("content", &view->Owner()));
        content.SetAnchors({0, 1}, {0, 1});
        content.SetPivot({0, 1});
        content.SetSizeDelta({3000, 3000});
        content.SetAnchoredPosition({40, 0});
        view->Owner().template AddComponent<List>()->SetContent(&content);
        Drag(Middle(0, 0), Middle(way.x, way.y), 10);
        view->Owner().SetActive(false);
        return content.AnchoredPosition();
    };
    EXPECT_EQ(move(Ref<CustomScrollRect>(), {0, 100}).x, 40);
    EXPECT_EQ(move(Ref<CustomScrollRectHorizontal>(), {-100, 0}).y, 0);
}

}

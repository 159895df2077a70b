#include "framework/general/start/Services.h"
#include "game/play/pieces/PolygonGlowHint.h"
#include "tests/framework/general/RemoteValues.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Modules::General::Abstraction;

namespace {

struct Values : RemoteValues<InGameAbTestData> {
    DESCRIBE(Values, (IAbTestService))
};
DESCRIBED(Values)

struct WithValues {
    WithValues() {
        Modules::General::Services::CreateServiceSingleton<IAbTestService, Values>(values);
        values->data->abTestGroup = 1;
        values->data->isHintOnDragOnly = false;
    }
    std::shared_ptr<Values> values = std::make_shared<Values>();
};
struct GroupTest : WithValues, GameTest {};

}

TEST_F(GroupTest, APictureCanBeFinishedInEveryGroup) {
    PlaySample({2, 1, 2});
    auto& puzzle = GameController::Instance()->Puzzle();
    Shoot("group-begin");
    for (int i = 0; i < 10 && !puzzle.IsFullyPainted(); i++) {
        if (Screen().PolygonsScrollView().SelectedPolygon()) PlaceCurrent();
        Step(60);
    }
    Shoot("group-end");
    EXPECT_EQ(puzzle.FilledPolygonsCount(), puzzle.PiecesCount());
    Step(300);
    EXPECT_TRUE(GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(GuiScreenType::VellorResult));
}

TEST_F(GroupTest, TheArrowPointsToPlacesOutOfSight) {
    Engine::Application::SetScreenSize({3413, 1920});
    Play("Fox");
    auto isPointedTo = [](float x) {
        auto& board = Board().GetTransform();
        board.SetPosition(board.Position() + Engine::Vector3(x - Screen().ActivePolygonPosition().x, 0, 0));
        Step(2);
        auto arrow = Engine::Scene::Find("Main/Screens/Gameplay/SideHint");
        return arrow && arrow->IsActive();
    };
    EXPECT_FALSE(isPointedTo(1500));
    EXPECT_TRUE(isPointedTo(2000));
    // Pressed again on the way, it leads there all the same.
    auto arrow = ScreenOf(Engine::Scene::Find("Main/Screens/Gameplay/SideHint")->GetTransform().Position());
    for (int press = 0; press < 2; press++) {
        Tap(arrow);
        Step(6);
    }
    Step(40);
    EXPECT_LT(glm::length(Screen().ActivePolygonPosition()), 1);
    EXPECT_FALSE(isPointedTo(-1500));
}

TEST_F(GroupTest, WhoeverZoomsOutWhileTheArrowLeadsHimSeesTheWholePicture) {
    Play("Fox");
    auto& board = GameController::Instance()->GestureTarget();
    float place = Screen().ActivePolygonPosition().x;
    board.ZoomToPosition(4, {place < 0 ? 400 : -400, 0});
    Step(60);
    Tap("Main/Screens/Gameplay/SideHint");
    Step(3);
    Engine::Input::PointMouse({540, 960});
    Engine::Input::TurnWheel({0, -9});
    Step(60);
    EXPECT_EQ(board.Scale(), 1);
    EXPECT_EQ(Engine::Vector2(board.GetTransform().LocalPosition()), board.GetClampedPosition());
}

TEST_F(GroupTest, TheHintForAPieceLeavesWithItsPicture) {
    Play("Fox");
    EXPECT_EQ(Engine::Scene::FindAll<PolygonGlowHint>().size(), 1u);
    Engine::Vector2 piece = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition());
    Engine::Input::Press(0, piece);
    Step();
    Move(0, piece, piece + Engine::Vector2(0, 400), 8);
    Screen().Close(); // with the piece under the finger
    ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery); }));
    Engine::Input::Release(0, piece);
    Step(15);
    EXPECT_TRUE(Engine::Scene::FindAll<PolygonGlowHint>().empty());
}

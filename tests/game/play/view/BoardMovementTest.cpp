#include <SDL.h>
#include <set>

#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct BoardMovementTest : GameTest {
    BoardMovementTest() { PlaySample({14, 0, 0}); }
    static TransformGestureTarget& Target() { return GameController::Instance()->GestureTarget(); }
    static Vector2 Position() { return Target().GetTransform().LocalPosition(); }
    static void ZoomIn() {
        Tap(Vector2(540, 1000));
        Step(60);
    }
};

}

// Between the buttons above and the tray below, whatever the window's shape; a layer of its own doesn't move it.
TEST_F(BoardMovementTest, ThePictureStandsInTheMiddleOfItsRoomAndFillsIt) {
    GalleryArtwork robin;
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category))
        if (picture.artwork->Name() == "Robin") robin = picture;
    Play(robin, SerializedStateData::Create(*robin.artwork));
    struct Window {
        Vector2 size;
        float side; // of the picture, in units of the screen
    };
    for (auto [size, side] :
        {Window{{1080, 1920}, 1000}, {{1080, 2592}, 1000}, {{1708, 1920}, 1255}, {{3413, 1920}, 1255}}) {
        Application::SetScreenSize(size);
        Level::Current().ChooseLayer(2, LayerChoice::Tap);
        Step(60);
        Vector2 low = ScreenOf(Board().GetTransform().ToWorld({-400, -400, 0})),
                high = ScreenOf(Board().GetTransform().ToWorld({400, 400, 0}));
        EXPECT_NEAR(high.x - low.x, side, 1) << size.x;
        EXPECT_NEAR(low.x, size.x - high.x, 1) << size.x;
        EXPECT_NEAR(low.y - 380, size.y - 205 - high.y, 1) << size.x;
    }
}

// Letters are larger there, but the picture isn't smaller for that.
TEST_F(BoardMovementTest, ALowWindowLeavesThePictureItsShare) {
    for (float height : {1920, 1650, 1400}) {
        Application::SetScreenSize({3000, height});
        Step(60);
        auto edge = [](const char* name, Vector2 side) {
            auto& rect = RectOf(*Scene::Find(name)->GetComponent<RectTransform>());
            return ScreenOf(rect.ToWorld({rect.GetRect().Center() + rect.Size() * side / 2.0f, 0})).y;
        };
        float low = ScreenOf(Board().GetTransform().ToWorld({-400, -400, 0})).y,
              high = ScreenOf(Board().GetTransform().ToWorld({400, 400, 0})).y;
        EXPECT_GT((high - low) / height, 0.6f) << height;
        EXPECT_GT(low, edge("MaskStraight", {0, 1}) + 30) << height;
        EXPECT_LT(high, edge("Layers", {0, -1})) << height;
    }
}

TEST_F(BoardMovementTest, AWindowOfAnotherShapeShowsTheSamePartOfAZoomedPicture) {
    Tap(Vector2(700, 1100));
    Step(60);
    auto middle = [] {
        return Vector2(Board().GetTransform().ToLocal(Board().GetTransform().ParentTransform()->Position()));
    };
    Vector2 seen = middle();
    float scale = Target().Scale();
    Application::SetScreenSize({3413, 1920});
    Step(60);
    EXPECT_LT(glm::distance(middle(), seen), 0.1f);
    EXPECT_EQ(Target().Scale(), scale);
}

TEST_F(BoardMovementTest, ATouchThatStopsAZoomHalfwayLeavesTheWayBack) {
    Tap(Vector2(700, 1100));
    Step(8);
    Drag({500, 1000}, {560, 1000}, 4);
    Step(60);
    EXPECT_GT(Target().Scale(), 1.05f);
    EXPECT_LT(Target().Scale(), 1.7f);
    Tap("Main/Screens/Gameplay/Unzoom");
    Step(60);
    EXPECT_EQ(Target().Scale(), 1);
}

// The desktop may tell of the click first.
TEST_F(BoardMovementTest, AClickThatBringsTheWindowToTheFrontZoomsNothing) {
    auto tell = [](Uint8 what) {
        SDL_Event event{};
        event.window = {.type = SDL_WINDOWEVENT, .event = what};
        SDL_PushEvent(&event);
        Engine::Window::Poll();
        Step(2);
    };
    for (bool isToldFirst : {true, false}) {
        tell(SDL_WINDOWEVENT_FOCUS_LOST);
        if (isToldFirst) tell(SDL_WINDOWEVENT_FOCUS_GAINED);
        ZoomIn();
        if (!isToldFirst) tell(SDL_WINDOWEVENT_FOCUS_GAINED);
        EXPECT_EQ(Target().Scale(), 1) << isToldFirst;
    }
    Step(60);
    ZoomIn();
    EXPECT_GT(Target().Scale(), 1.5f);
}

// Whoever opens a picture may still be clicking in the gallery.
TEST_F(BoardMovementTest, AClickThatComesWithTheBoardZoomsNothing) {
    auto area = Scene::Find("BoardTouch")->Find("Area");
    area->SetActive(false);
    Step(60);
    area->SetActive(true);
    Step(20);
    ZoomIn();
    EXPECT_EQ(Target().Scale(), 1);
    ZoomIn();
    EXPECT_GT(Target().Scale(), 1.5f);
}

TEST_F(BoardMovementTest, AFingerLiftedAsAPieceLandsThrowsNothing) {
    std::set<bool> wasFlying;
    for (int frames = 6; frames < 14; frames++) {
        // Until the piece that he let go lies in the tray again, the board is locked.
        Vector2 tray = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition());
        Drag(tray, tray + Vector2(0, 300), 10);
        Vector2 before = Position();
        Input::Press(0, {500, 1200});
        Step();
        Input::Move(0, {560, 1200});
        Step(frames);
        wasFlying.insert(Level::Current().IsPieceTaken());
        Input::Release(0, {560, 1200});
        Step(60);
        EXPECT_EQ(Position(), before) << frames;
    }
    EXPECT_EQ(wasFlying.size(), 2);
}

TEST_F(BoardMovementTest, APinchZoomsAroundItsOwnPlaceThoughAThumbHasStayed) {
    auto spread = [](Vector2 middle, int from) {
        for (int i = from; i < from + 50; i += 5) {
            Input::Move(0, middle - Vector2(i, 0));
            Input::Move(1, middle + Vector2(i, 0));
            Step();
        }
    };
    Input::Press(0, {300, 1300});
    Input::Press(1, {400, 1300});
    spread({350, 1300}, 50);
    Input::Release(1, {445, 1300});
    Vector2 middle(700, 800), place = GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({middle, 0});
    Input::Move(0, {650, 800});
    Step();
    Input::Press(1, {750, 800});
    Step();
    Vector3 local = Board().GetTransform().ToLocal({place, 0});
    spread(middle, 50);
    EXPECT_GT(Target().Scale(), 2);
    EXPECT_LT(glm::distance(Vector2(Board().GetTransform().ToWorld(local)), place), 0.1f);
}

TEST_F(BoardMovementTest, AThumbReportedAsTwoFingersZoomsNothing) {
    Input::Press(0, {500, 1200});
    Input::Press(1, {540, 1200});
    for (float apart : {90.0f, 30.0f, 110.0f, 40.0f}) {
        Input::Move(1, {500 + apart, 1200});
        Step(4);
        EXPECT_NEAR(Target().Scale(), 1, 0.001f) << apart;
    }
    for (int finger : {0, 1}) Input::Release(finger, {540, 1200});
    Step(2);
}

TEST_F(BoardMovementTest, TheWheelGlidesAroundThePointer) {
    Vector2 pointer(700, 1100), place = GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({pointer, 0});
    Vector3 local = Board().GetTransform().ToLocal({place, 0});
    Input::PointMouse(pointer);
    float before = 1;
    for (int frame = 0; frame < 60; frame++) {
        if (frame == 0 || frame == 6) Input::TurnWheel({0, 1});
        Step();
        EXPECT_GE(Target().Scale(), before);
        EXPECT_LT(Target().Scale(), before * 1.03f);
        EXPECT_LT(glm::distance(Vector2(Board().GetTransform().ToWorld(local)), place), 0.1f);
        before = Target().Scale();
    }
    EXPECT_NEAR(before, 1.125f * 1.125f, 0.001f);
}

TEST_F(BoardMovementTest, ASidewaysStrokeMovesAZoomedPictureAndZoomsNothing) {
    ZoomIn();
    Input::PointMouse({540, 1000});
    Vector2 before = Target().GetTransform().LocalPosition();
    float scale = Target().Scale();
    for (int frame = 0; frame < 20; frame++) {
        Input::TurnWheel({0.1f, 0.03f});
        Step();
    }
    Step(30);
    Vector2 way = Vector2(Target().GetTransform().LocalPosition()) - before;
    EXPECT_NEAR(way.x, -500, 1);
    EXPECT_NEAR(way.y, 0, 0.1f);
    EXPECT_EQ(Target().Scale(), scale);
}

TEST_F(BoardMovementTest, AThrowGoesAsFarAtEveryFrameRate) {
    ZoomIn();
    auto flyAt = [](int framesPerSecond) {
        float step = 1.0f / framesPerSecond;
        Target().GetTransform().SetLocalPosition({-300, 0, 0});
        Vector2 finger(300, 900);
        Input::Press(0, finger);
        Scene::Step(step);
        for (int frame = 0; frame < framesPerSecond / 5; frame++) {
            Input::Move(0, finger += Vector2(1200 * step, 0));
            Scene::Step(step);
        }
        Input::Release(0, finger);
        float released = Position().x;
        for (int frame = 0; frame < framesPerSecond; frame++) Scene::Step(step);
        return Position().x - released;
    };
    float usual = flyAt(60);
    EXPECT_GT(usual, 100);
    for (int rate : {30, 144, 240}) EXPECT_NEAR(flyAt(rate) / usual, 1, 0.1f) << rate;
}

TEST_F(BoardMovementTest, AHeldPiecePushesTheBoardAsFarAtEveryFrameRate) {
    ZoomIn();
    auto pushAt = [](int framesPerSecond) {
        Target().GetTransform().SetLocalPosition({-600, 0, 0});
        Board().HorizontaShift = Puzzle::Horizontal::Left;
        for (int frame = 0; frame < framesPerSecond * 2 / 3; frame++) Scene::Step(1.0f / framesPerSecond);
        Board().HorizontaShift = Puzzle::Horizontal::None;
        Scene::Step(0);
        return Position().x + 600;
    };
    float usual = pushAt(60);
    EXPECT_GT(usual, 100);
    for (int rate : {30, 144, 240}) EXPECT_NEAR(pushAt(rate) / usual, 1, 0.1f) << rate;
}

TEST_F(BoardMovementTest, AFlickBetweenTwoFramesMovesTheBoard) {
    ZoomIn();
    float scale = Target().Scale(), before = Position().x;
    Input::Press(0, {500, 1000});
    Step();
    Input::Move(0, {620, 1000});
    Input::Release(0, {620, 1000});
    Step(60);
    EXPECT_EQ(Target().Scale(), scale); // it was no tap
    EXPECT_GT(Position().x, before + 120);
}

TEST_F(BoardMovementTest, ABoardThatIsLockedWhenTheLevelIsReadyStaysLocked) {
    Listening listening;
    listening.To(
        GameController::OnInitialized, [] { GameController::Instance()->ChangeGestureTransformStatus(false); });
    Play("Fox");
    EXPECT_FALSE(Target().IsAllowChangeTransform());
    GameController::Instance()->ChangeGestureTransformStatus(true);
    EXPECT_TRUE(Target().IsAllowChangeTransform());
}

TEST_F(BoardMovementTest, ABoardWithoutAnythingAboveItIsMovedToo) {
    auto board = SceneObject::Create("board")->AddComponent<TransformGestureTarget>();
    auto sender = Scene::FindAll<TransformGestureSender>().front();
    board->Initialize(sender, {{-400, -400, 0}, {400, 400, 0}}, RectOf(*sender));
    Step();
    Drag({300, 900}, {400, 900}, 10);
    EXPECT_GT(board->GetTransform().LocalPosition().x, 80);
}

#include "engine/device/Analytics.h"
#include "engine/scene/Instantiate.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/tutorial/TutorialController.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

// A player who starts the game for the first time, with the tutorials begun as the game begins them.
struct TutorialTest : GameTest, ApplicationEvents {
    TutorialTest() : GameTest(Player::New) {
        tutorial = Instantiate(*Resources::Load<SceneObject>("Prefabs/Play/TutorialController"))
                       ->GetComponent<TutorialController>();
        CommonStats().SetSecondsInGame(3600); // long enough to meet the booster
    }
    void WaitUntil(TutorialState state) {
        ASSERT_TRUE(WaitFor([&] { return !tutorial || tutorial->CurrentTutorialState() == state; }) && tutorial);
    }
    void BeginFirstPicture() {
        tutorial->StartTutorial([] {
            GuiScreenManager::Instance()->Show(GuiScreenType::VellorGameplay, Transition::Bare,
                [](EngineUiControl&) { GuiScreenManager::Instance()->DestroyLoaderScreen(); });
        });
    }
    // As a player who can place pieces already.
    void PlayFox() {
        GameStats().IsPolygonPlaceTutorialCompleted = true;
        Play("Fox");
        Step(100);
    }
    void PlaceThree() {
        for (int i = 0; i < 3; i++) {
            Step(40);
            PlaceCurrent();
        }
    }
    static bool IsExplained() { return GuiPopupManager::Instance()->IsAnyPopupShowing(); }
    // Spark explains himself between two layers, never to a hand at work.
    void PlaceThreeAndGoOn() {
        PlaceThree();
        Wait(1);
        EXPECT_FALSE(IsExplained());
        Level::Current().ChooseLayer(Level::Current().PlayedLayer() + 1, LayerChoice::Next);
        Wait(1);
    }
    // The lessons that players are said to have left, from now on.
    void Note() {
        reports.To(Analytics::OnSent, [this](const std::string& name, const Analytics::Parameters& parameters) {
            if (name == "tutorial_skip") left += parameters.at("tutorial_id") + parameters.at("skip_type") + " ";
        });
    }
    Ref<TutorialController> tutorial;
    Listening reports;
    std::string left;
};

}

TEST_F(TutorialTest, ANewPlayerLearnsToPlaceToZoomAndToBeHelped) {
    auto& game = GameStats();
    auto screens = GuiScreenManager::Instance();
    BeginFirstPicture();
    Shoot("tutorial-whole");
    EXPECT_EQ(tutorial->CurrentTutorialState(), TutorialState::PolygonsFlyAway);
    Step(50);
    Shoot("tutorial-wind");
    WaitUntil(TutorialState::PolygonSwipe);
    Step(70);
    Shoot("tutorial-swipe");
    int missing = Screen().PolygonsScrollView().CurrentScrollElementsCount();
    EXPECT_FALSE(game.IsPolygonPlaceTutorialCompleted);
    PlaceCurrent();
    EXPECT_TRUE(game.IsPolygonPlaceTutorialCompleted);
    for (int i = 1; i < missing; i++) {
        Step(40);
        PlaceCurrent();
    }
    EXPECT_TRUE(GameController::Instance()->Puzzle().IsFullyPainted());
    Step(240);
    ASSERT_EQ(screens->ActiveScreen()->ScreenType(), GuiScreenType::VellorResult);
    screens->Hide();
    Step(30);

    // The first finger zooms nothing, and then two stop too early; the board goes the rest of the way to the piece.
    PlayFox();
    Vector2 place = Screen().ActivePolygonPosition();
    Drag({500, 1000}, {560, 1060}, 5);
    // The tray waits, and says why at once; the words hide no number.
    auto words = Scene::Find("Main/Screens/Gameplay/ZoomHint/Words");
    ASSERT_TRUE(words);
    for (const auto& piece : Level::Current().OpenPieces())
        EXPECT_GT(Board().GetWorldIncenter(piece->PolygonId).y, RectOf(*words).WorldCorners()[1].y);
    Step(120);
    Shoot("tutorial-zoom");
    EXPECT_FALSE(Scene::Find("Main/Screens/Gameplay/Layers")->GetComponent<Raycaster>()->IsEnabled());
    driver->Order("pinch 540 1100 160 240 10");
    Step(60);
    EXPECT_NEAR(GameController::Instance()->Puzzle().GetTransform().LocalScale().x, 2, 0.01f);
    EXPECT_LT(glm::distance(Screen().ActivePolygonPosition(), place), 20); // they let it go with a little speed
    EXPECT_TRUE(game.IsZoomTutorialCompleted);

    EXPECT_FALSE(Scene::Find("Main/Screens/Gameplay/HelpButton")->IsActive());
    PlaceThreeAndGoOn();
    Shoot("tutorial-booster");
    ASSERT_TRUE(IsExplained());
    EXPECT_TRUE(Scene::Find("Main/Screens/Gameplay/HelpButton/Tutorial/TapHint"));
    Tap("Main/Screens/Gameplay/HelpButton");
    Step(60);
    Shoot("tutorial-over");
    EXPECT_TRUE(game.IsBoosterTutorialCompleted);
    EXPECT_FALSE(GameStats().IsTutorialActive());
    EXPECT_FALSE(tutorial);
    EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing());
}

// A mouse holds the piece itself, a finger holds it from below.
TEST_F(TutorialTest, WhoeverCopiesTheHandPlacesAPieceOfAPictureThatHeSeesWhole) {
    BeginFirstPicture();
    WaitUntil(TutorialState::PolygonSwipe);
    auto& tray = Screen().PolygonsScrollView();
    for (Vector2 window : {Vector2(1080, 2400), Vector2(3508, 1920), Vector2(2960, 1400), Vector2(1080, 1920)}) {
        Application::SetScreenSize(window);
        Step();
        float trayTop = tray.GetTransform().Position().y + RectOf(tray).Size().y / 2;
        for (const auto& piece : Level::Current().OpenPieces())
            for (Vector3 corner : piece->Vertices) {
                corner = Board().GetTransform().ToWorld(corner + Vector3(piece->Incetner, 0));
                EXPECT_LT(std::abs(corner.x), window.x / 2 - 40) << window.x;
                EXPECT_LT(corner.y, window.y / 2 - 40) << window.y;
                EXPECT_GT(corner.y, trayTop) << window.x;
            }
    }
    float top = -1000, size = 0;
    auto& hand = Scene::Find("Main/Screens/Gameplay/SwipeHint/Hand/HandFigure")->GetTransform();
    auto& carried = hand.Owner().Find("Piece")->Children().at(0)->GetTransform();
    for (int i = 0; i < 130; i++) {
        Step();
        top = std::max(top, hand.Position().y);
        size = std::max(size, carried.Scale().x);
    }
    EXPECT_NEAR(size / Board().GetTransform().Scale().x, 1, 0.01f);
    EXPECT_NEAR(top, Screen().ActivePolygonPosition().y, 1) << "the hand doesn't carry the piece to its place";
    Drag(ScreenOf(tray.CurrentItemPosition()), ScreenOf({0, top}), 20);
    EXPECT_EQ(tutorial->CurrentTutorialState(), TutorialState::Gameplay);

    // Whoever looks closer and goes back finds the picture where it was.
    Vector2 place = Board().GetTransform().Position();
    for (int tap = 0; tap < 2; tap++) {
        Step(60);
        Tap(Vector2(540, 1000));
    }
    Step(60);
    EXPECT_LT(glm::distance(Vector2(Board().GetTransform().Position()), place), 12);
}

TEST_F(TutorialTest, BeginsAnewWhenItsPictureIsCompleteAlready) {
    const auto& picture = GalleryManager::Instance()->GetArtworksByType(CollectionType::Tutorial)->front();
    auto record = SerializedStateData::Create(*picture.artwork);
    std::fill(record->Progress.begin(), record->Progress.end(), 1.0f);
    BeginFirstPicture();
    WaitUntil(TutorialState::PolygonSwipe);
    EXPECT_GT(Screen().PolygonsScrollView().CurrentScrollElementsCount(), 0);
}

TEST_F(TutorialTest, ALessonEndsWithItsLevelAndBeginsAnewWithTheNext) {
    PlayFox();
    // One thumb still rests on the zoomed picture when he leaves it.
    Input::Press(0, {500, 1100});
    Input::Press(1, {580, 1100});
    Step(2);
    for (int i = 1; i <= 10; i++) {
        Input::Move(0, {500 - 20 * i, 1100});
        Input::Move(1, {580 + 20 * i, 1100});
        Step();
    }
    EXPECT_GT(GameController::Instance()->GestureTarget().Scale(), 2);
    Input::Release(1, {780, 1100});
    Screen().Close();
    EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery); }));
    Input::Release(0, {300, 1100});
    Step(60);
    GuiScreenManager::Instance()->Hide();
    Step(60);
    EXPECT_FALSE(GameStats().IsZoomTutorialCompleted);

    PlayFox();
    EXPECT_EQ(tutorial->CurrentTutorialState(), TutorialState::ZoomAnimation);
    Shoot("tutorial-wheel");
    // A mouse zooms with its wheel.
    Input::PointMouse({540, 1100});
    Input::TurnWheel({0, 1});
    Step(10);
    // The tray answers again while the board goes the rest of the way.
    Vector2 tray = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition());
    Input::Press(0, tray);
    Step();
    Move(0, tray, tray + Vector2(0, 500), 10);
    EXPECT_TRUE(Level::Current().IsPieceTaken());
    Input::Release(0, tray);
    Step(90);
    EXPECT_TRUE(GameStats().IsZoomTutorialCompleted);
    EXPECT_NEAR(GameController::Instance()->GestureTarget().Scale(), 2, 0.01f);
    EXPECT_EQ(tutorial->CurrentTutorialState(), TutorialState::BeforeBoosterShow);
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
}

TEST_F(TutorialTest, AfterTheZoomEveryNumberOfTheLayerIsInTheWindow) {
    GameStats().IsPolygonPlaceTutorialCompleted = true;
    Play("Plane");
    Step(60);
    Input::PointMouse({540, 1100});
    Input::TurnWheel({0, 1});
    Step(90);
    for (const auto& piece : Level::Current().OpenPieces(Level::Current().PlayedLayer())) {
        Vector2 place = ScreenOf(Board().GetWorldIncenter(piece->PolygonId));
        EXPECT_LT(place.x, 1080) << piece->PolygonId;
        EXPECT_GT(place.x, 0) << piece->PolygonId;
    }
}

TEST_F(TutorialTest, WhoeverHasOnlyAMouseWithoutAWheelPlaysToo) {
    PlayFox();
    Tap(Vector2(540, 1100));
    Step(90);
    EXPECT_TRUE(GameStats().IsZoomTutorialCompleted);
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
}

TEST_F(TutorialTest, LargeNumbersAskForNoCloserLook) {
    GameStats().IsPolygonPlaceTutorialCompleted = true;
    PlaySample({32, 32, 32});
    Wait(1);
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
    EXPECT_FALSE(GameStats().IsZoomTutorialCompleted);
    // Whoever takes one by himself finds the way back, and needs no lesson any more.
    Wait(1);
    Tap(Vector2(540, 1100));
    Wait(1);
    EXPECT_GT(GameController::Instance()->GestureTarget().Scale(), 1);
    Tap("Main/Screens/Gameplay/Unzoom");
    Wait(1);
    EXPECT_EQ(GameController::Instance()->GestureTarget().Scale(), 1);
    EXPECT_TRUE(GameStats().IsZoomTutorialCompleted);
}

TEST_F(TutorialTest, WhoeverQuitsTellsWhichLessonHeLeft) {
    Note();
    PlayFox();
    WaitUntil(TutorialState::ZoomAnimation);
    Raise(OnApplicationUnload);
    EXPECT_EQ(left, "2left ");
}

TEST_F(TutorialTest, NobodyLeavesALessonThatHasNotBegun) {
    Note();
    BeginFirstPicture();
    WaitUntil(TutorialState::PolygonSwipe);
    while (driver->PlaceNextPiece(8)) Step(30);
    ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }));
    Raise(OnApplicationUnload);
    EXPECT_EQ(left, "");
}

// His preferences were lost, and he looks at what he has finished.
TEST_F(TutorialTest, ACompletePictureTeachesNothing) {
    GameStats().IsPolygonPlaceTutorialCompleted = true;
    MakeSample({0, 0, 0});
    Play(sample, sampleRecord);
    Wait(2);
    EXPECT_TRUE(IsShown(GuiScreenType::VellorResult));
    EXPECT_EQ(tutorial->CurrentTutorialState(), TutorialState::None);
}

TEST_F(TutorialTest, SparkIsExplainedOnceAndNeverInTheGallery) {
    GameStats().IsZoomTutorialCompleted = true;
    auto leave = [] {
        if (IsShown(GuiScreenType::VellorGameplay)) Screen().Close();
        EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery); }));
        Wait(1);
    };
    PlayFox();
    Listening pieces;
    int placed = 0;
    pieces.To(Level::OnPolygonPlaced, [&](const PolygonData&) {
        if (++placed == 3) Screen().Close(); // as it snaps in
    });
    PlaceThree();
    leave();
    EXPECT_FALSE(IsExplained());
    pieces.End();
    for (bool isFirst : {true, false}) {
        GuiScreenManager::Instance()->Hide();
        Step(30);
        PlayFox();
        auto button = Scene::Find("Main/Screens/Gameplay/HelpButton");
        EXPECT_EQ(button->IsActive(), !isFirst) << "whoever has met him finds him at once";
        PlaceThreeAndGoOn();
        EXPECT_EQ(IsExplained(), isFirst);
        EXPECT_TRUE(button->Find("Tutorial/TapHint"));
        GuiPopupManager::Instance()->Hide(); // "Later"
        Wait(4);
        // He hops as long as the hand points at him.
        EXPECT_TRUE(button->Find("Tutorial")->Children().empty());
        Listening figure;
        int hops = 0;
        figure.To(
            button->Find("Figure")->GetComponent<SkeletonAnimation>()->OnEvent, [&](const std::string&) { hops++; });
        Wait(3);
        EXPECT_EQ(hops, 0);
        leave();
    }
}

TEST_F(TutorialTest, SparkComesNeitherAtOnceNorForTheLastPieces) {
    struct Case {
        float minutes;
        std::vector<int> missing;
        bool isWelcome;
    };
    GameStats().IsPolygonPlaceTutorialCompleted = GameStats().IsZoomTutorialCompleted = true;
    for (const auto& [minutes, missing, isWelcome] :
        {Case{1, {3, 32, 32}, false}, Case{60, {3, 0, 9}, false}, Case{60, {3, 32, 32}, true}}) {
        CommonStats().SetSecondsInGame(60 * minutes);
        PlaySample(missing);
        PlaceThree(); // the whole layer
        Wait(2);
        EXPECT_EQ(IsExplained(), isWelcome) << minutes << " " << missing.back();
        if (isWelcome) continue;
        Screen().Close();
        EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery); }));
        GuiScreenManager::Instance()->Hide();
        Wait(1);
    }
}

TEST_F(TutorialTest, WhoeverCalledSparkByACardKnowsHim) {
    GameStats().IsZoomTutorialCompleted = true;
    PlayFox();
    EXPECT_TRUE(BoosterController::Instance()->TrySpendBooster("suggestion"));
    Wait(1);
    EXPECT_TRUE(GameStats().IsBoosterTutorialCompleted);
    EXPECT_TRUE(Scene::Find("Main/Screens/Gameplay/HelpButton")->IsActiveInHierarchy());
}

TEST(TutorialTapAnimationTest, TapsAsFarWheneverItIsShown) {
    auto hint = Instantiate(*Template::Read(JsonNode::Parse(R"({
        "components": [ { "type": "RectTransform" }, { "type": "TutorialTapAnimation", "root": "Hand", "image": "Hand", "maxScale": 0.5,
            "showInfo": { "duration": 0.1, "animationCurve": { "keys": [ { "time": 0, "value": 0 }, { "time": 1, "value": 1 } ] } },
            "tapAnimationInfo": { "duration": 0.5, "animationCurve": { "keys": [ { "time": 0, "value": 0 }, { "time": 1, "value": 1 } ] } } } ],
        "children": [ { "name": "Hand", "components": [ { "type": "RectTransform" }, { "type": "Image" } ] } ] })"),
                                "hint"))
                    ->GetComponent<TutorialAnimation>();
    auto& hand = Scene::Find("Hand")->GetTransform();
    for (int time = 0; time < 3; time++) {
        hint->Play();
        float least = 1, most = 0;
        for (int i = 0; i < 65; i++) { // into the second tap
            Scene::Step(1 / 60.0f);
            least = std::min(least, hand.LocalScale().x);
            most = std::max(most, hand.LocalScale().x);
        }
        EXPECT_NEAR(least, 0.5f, 0.05f) << time;
        EXPECT_NEAR(most, 1, 0.05f) << time;
        hint->Stop();
        Scene::Step(1);
    }
    hint->Play([&] { hint->Play(); });
    Scene::Step(1);
    hint->Stop();
    EXPECT_TRUE(hint->IsPlaying()) << "whoever hears of its end may begin anew";
}

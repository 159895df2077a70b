// A player who can't keep his fingers still. RESTLESS_SESSIONS=5000 plays more of them, RESTLESS_SEED=17 begins with
// another one, and SHOTS=FOLDER photographs how a session failed.
#include <random>

#include "engine/scene/Instantiate.h"
#include "engine/scene/Lifecycle.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/pieces/GameplayInputDefault.h"
#include "game/play/tutorial/TutorialController.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct RestlessPlayerTest : GameTest, ApplicationEvents {
    struct Finger {
        bool isDown = false;
        int framesLeft = 0; // until it does something else
        Vector2 place{0}, speed{0};
    };
    // Places for fingers. Some players have a wide window.
    static inline float width = 1080;
    static Vector2 Middle() { return {width / 2, 960}; }
    static Vector2 Strip() { return {width / 2, 1790}; }
    static Vector2 Back() { return {110, 1790}; }
    static Vector2 Unzoom() { return {width - 100, 420}; }
    static Vector2 Help() { return {width - 120, 1780}; }
    static inline int hand = 0; // the mouse, or the first of his fingers
    static void SetWidth(float value) { Application::SetScreenSize({width = value, 1920}); }

    RestlessPlayerTest() {
        BoosterController::Instance(); // from the start, as in the game
    }

    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    float Between(float low, float high) { return std::uniform_real_distribution(low, high)(random); }

    Vector2 SomePlace() {
        switch (Pick(12)) {
        case 0: return Strip() + Vector2(120.0f * (Pick(3) - 1), 0);
        case 1: return Pick(6) == 0 ? Back() : Unzoom();
        case 2: return Pick(4) == 0 ? Help() : Strip();
        case 3:
        case 4:
        case 5:
        case 6:
        case 7: return {width / 2 + 250.0f * (Pick(5) - 2), 190}; // the tray
        case 8: return {Between(0, width), Between(0, 1920)};
        default: return Middle() + Vector2(Between(-400, 400), Between(-400, 400)); // the board
        }
    }
    void Act(int number, Finger& finger) {
        if (finger.framesLeft-- > 0) {
            if (finger.isDown) Input::Move(number, finger.place += finger.speed);
            return;
        }
        finger.framesLeft = Pick(14);
        if (!finger.isDown && Pick(6) == 0) {
            // A flick that is over before the next frame begins. The game sees it in three.
            Vector2 start = SomePlace(), end = start + Vector2(Between(-400, 400), Between(-200, 400));
            Input::Press(number, start);
            Input::Move(number, end);
            Input::Release(number, end);
            finger.framesLeft += 3;
        } else if (!finger.isDown) {
            Input::Press(number, finger.place = SomePlace());
            finger.speed = finger.place.y < 380 && Pick(2) == 0 ? Vector2(0, 40) : Vector2(0);
            finger.isDown = true;
        } else if (Level::Current().IsPieceTaken() && Pick(3) > 0) {
            // To where the held piece belongs.
            finger.framesLeft = 2 + Pick(10);
            Vector2 below(0, GameplayInputDefault::HeightAbove(number));
            finger.speed = (ScreenOf(Screen().ActivePolygonPosition() - below) - finger.place) /
                static_cast<float>(finger.framesLeft);
        } else if (int choice = Pick(5); choice == 0) {
            finger.speed = {Between(-60, 60), 0};
        } else if (choice == 1) {
            finger.speed = {Between(-20, 20), Between(10, 90)};
        } else {
            Pick(12) == 0 ? Input::Cancel(number) : Input::Release(number, finger.place);
            finger.isDown = false;
        }
    }
    // As the application does: a popup first, then the screen.
    static void PressBack() {
        if (!GuiPopupManager::Instance()->PressBack()) Raise(OnEscapeButtonClicked);
    }
    void Fidget(int fingerCount, int frames) {
        std::vector<Finger> fingers(fingerCount);
        for (; frames > 0 && IsShown(GuiScreenType::VellorGameplay); frames--) {
            for (int i = 0; i < fingerCount; i++) Act(hand + i, fingers[i]);
            int event = Pick(4000);
            if (event < 3) PressBack();
            if (event == 3) {
                Lifecycle::GoToBackground();
                Lifecycle::Return();
            }
            if (event == 4) GuiPopupManager::Instance()->Show(GuiPopupType::NoVideo);
            if (event == 5) Application::SetScreenSize({Between(900, 1600), 1920});
            if (event >= 6 && event < 20) {
                Input::PointMouse(SomePlace());
                Input::TurnWheel({Between(-3, 3), Between(-3, 3)});
            }
            if (event >= 20 && event < 26) Input::CancelAll(); // he turns to another window
            if (event >= 26 && event < 40 && fingers[0].isDown) {
                // With Ctrl held.
                Vector2 opposite = Application::ScreenSize() - fingers[0].place;
                Input::Press(Input::MirroredFinger, opposite);
                Input::Release(Input::MirroredFinger, opposite);
            }
            Step();
        }
        for (int i = 0; i < fingerCount; i++)
            if (fingers[i].isDown) Input::Release(hand + i, fingers[i].place);
        SetWidth(width);
        Step(2);
    }

    static void CloseAllPopups() {
        auto popups = GuiPopupManager::Instance();
        auto isFree = [=] {
            popups->Hide();
            return !popups->IsAnyPopupShowing();
        };
        ASSERT_TRUE(WaitFor(isFree, 200));
        Step(200);
        popups->Hide();
        Step(40);
    }
    // Goes on with the picture, unless it is over. He may have left it.
    void ComeBack() {
        CloseAllPopups();
        if (IsShown(GuiScreenType::VellorResult) || IsShown(GuiScreenType::VellorGameplay)) return;
        GuiScreenManager::Instance()->Hide();
        Step(30);
        Play(sample, sampleRecord);
    }
    static void Pinch() {
        auto& board = Board().GetTransform();
        float before = board.LocalScale().x, way = before < 2 ? 20 : -12;
        Vector2 apart(way > 0 ? 60 : 240, 0);
        Input::Press(hand, Middle() - apart);
        Input::Press(hand + 1, Middle() + apart);
        Step(2);
        for (int i = 0; i < 10; i++) {
            apart.x += way;
            Input::Move(hand, Middle() - apart);
            Input::Move(hand + 1, Middle() + apart);
            Step();
        }
        Input::Release(hand, Middle() - apart);
        Input::Release(hand + 1, Middle() + apart);
        Step(60);
        EXPECT_GT(std::abs(board.LocalScale().x - before), 0.2f) << "the board can't be zoomed";
    }

    // What every player may expect, whatever he has done before.
    void PlayOn() {
        ComeBack();
        if (IsShown(GuiScreenType::VellorResult)) return;
        if (!Board().IsFullyPainted()) {
            Pinch();
            Press(Unzoom());
        }
        while (PlaceNext()) {}
        EXPECT_TRUE(WaitFor([&] { return IsShown(GuiScreenType::VellorResult); }, 300)) << "there is no result";
    }
    static void Press(Vector2 place) {
        Input::Press(hand, place);
        Step(3);
        Input::Release(hand, place);
        Step(40);
    }
    // False when he can't, or the picture is complete.
    static bool PlaceNext() {
        auto& board = Board();
        // The row lies still.
        Vector2 last(0);
        int still = 0;
        auto isReady = [&] {
            auto popups = GuiPopupManager::Instance();
            auto& tray = Screen().PolygonsScrollView();
            popups->Hide(); // an achievement, or the booster's suggestion
            Vector2 place = tray.SelectedPolygon() ? tray.CurrentItemPosition() : Vector2(0);
            still =
                place != Vector2(0) && place == last && !tray.IsBusy && !popups->IsAnyPopupShowing() ? still + 1 : 0;
            last = place;
            return board.IsFullyPainted() || still > 15;
        };
        bool hasPiece = WaitFor(isReady, 300);
        EXPECT_TRUE(hasPiece) << "the tray has no piece";
        if (!hasPiece || board.IsFullyPainted()) return false;
        EXPECT_EQ(Screen().PolygonsScrollView().SelectedPolygon()->Layer(), board.CurrentLayerIndex());
        // The booster may take the piece that the player was about to take.
        int placed = board.FilledPolygonsCount(), attempts = Level::Current().BoosterTime() > 0 ? 5 : 1;
        for (; attempts > 0 && board.FilledPolygonsCount() == placed; attempts--) {
            if (Screen().PolygonsScrollView().SelectedPolygon()) PlaceCurrent();
            WaitFor([&] { return board.FilledPolygonsCount() > placed; }, 20);
        }
        EXPECT_GT(board.FilledPolygonsCount(), placed) << "the piece doesn't snap";
        return board.FilledPolygonsCount() > placed;
    }

    // Only once, since the picture lies where the loader has shown it.
    void LearnToPlace() {
        GameStats().IsPolygonPlaceTutorialCompleted = false;
        auto screens = GuiScreenManager::Instance();
        tutorial->StartTutorial([=] {
            screens->Show(GuiScreenType::VellorGameplay, Transition::Bare,
                [=](EngineUiControl&) { screens->DestroyLoaderScreen(); });
        });
        Fidget(1 + Pick(3), 100 + Pick(700));
        CloseAllPopups();
        Step(200);
        if (IsShown(GuiScreenType::VellorGameplay)) {
            while (PlaceNext()) {}
            EXPECT_TRUE(WaitFor([&] { return IsShown(GuiScreenType::VellorResult); }, 300)) << "there is no result";
        }
        EXPECT_TRUE(GameStats().IsPolygonPlaceTutorialCompleted);
        screens->Hide();
        Step(60);
    }

    // Plays a session for each seed and tells which ones fail.
    template <class Session> void PlaySessions(int usualCount, Session play) {
        auto setting = [](const char* name, int usual) {
            const char* text = std::getenv(name);
            return text ? std::atoi(text) : usual;
        };
        auto countFailures = [] {
            return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
        };
        int first = setting("RESTLESS_SEED", 1), count = setting("RESTLESS_SESSIONS", usualCount), failedSessions = 0;
        int end = first + count * (part + 1) / parts;
        for (int seed = first + count * part / parts; seed < end && failedSessions < 10; seed++) {
            random.seed(seed);
            SetWidth(seed % 4 == 0 ? 3413 : 1080);
            driver->SetHand(hand = seed % 2 == 0 ? 0 : Input::FirstFinger);
            int failures = countFailures();
            play(seed);
            if (countFailures() > failures) {
                failedSessions++;
                std::printf("session %d failed\n", seed);
                Shoot("restless-" + std::to_string(seed));
            }
            GuiScreenManager::Instance()->Hide();
            Step(60);
        }
    }

    std::mt19937 random;
    Ref<TutorialController> tutorial;
    int part = 0, parts = 1; // of the sessions, for several who play side by side
};

struct RestlessPlayersTest : RestlessPlayerTest, testing::WithParamInterface<int> {
    RestlessPlayersTest() {
        part = GetParam();
        parts = 5;
    }
};
INSTANTIATE_TEST_SUITE_P(Part, RestlessPlayersTest, testing::Range(0, 5));

}

TEST_P(RestlessPlayersTest, FinishesHisPictureWhateverHisFingersDid) {
    PlaySessions(200, [&](int seed) {
        int completed = GameStats().CompletedArtworks();
        bool isHelped = Pick(4) == 0;
        MakeSample({Pick(3), Pick(3), isHelped ? 10 : Pick(4) == 0 ? 7 : 1 + Pick(2)});
        Open(sample, sampleRecord);
        Step(60 + Pick(100));
        if (isHelped) {
            CommonStats().TryChangeHintsCount("test", 1);
            BoosterController::Instance()->TrySpendBooster("help_button");
        }
        Fidget(1 + seed % 3, 100 + Pick(500));
        PlayOn();
        EXPECT_EQ(GameStats().CompletedArtworks(), completed + 1);
    });
}

TEST_F(RestlessPlayerTest, LearnsEverythingWhateverHisFingersDid) {
    auto& game = GameStats();
    bool isFirst = true;
    CommonStats().SetSecondsInGame(3600); // long enough to meet the booster
    sample.artwork = std::make_shared<Artwork>("Sample");
    sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(800))); // with numbers that ask for zooming
    PlaySessions(20, [&](int seed) {
        CommonStats().TryChangeHintsCount("test", 1);
        game.IsZoomTutorialCompleted = game.IsBoosterTutorialCompleted = game.IsBoosterExplained = false;
        if (!tutorial)
            tutorial = Instantiate(*Resources::Load<SceneObject>("Prefabs/Play/TutorialController"))
                           ->GetComponent<TutorialController>();
        if (std::exchange(isFirst, false)) LearnToPlace();

        MakeSample({20, 20, 20}); // so that Spark is still of use when he has fidgeted
        Open(sample, sampleRecord);
        Step(Pick(300));
        Fidget(1 + seed % 3, 100 + Pick(300));
        ComeBack();
        if (!game.IsZoomTutorialCompleted) Pinch();
        EXPECT_TRUE(game.IsZoomTutorialCompleted);

        Fidget(1 + seed % 3, 100 + Pick(300));
        ComeBack();
        for (int i = 0; i < 4 && !game.IsBoosterTutorialCompleted; i++) {
            if (Board().IsFullyPainted() || !PlaceNext()) break;
            Level::Current().ChooseLayer((Level::Current().PlayedLayer() + 1) % 3, LayerChoice::Next);
            Step(90);
            Press(Help());
        }
        EXPECT_TRUE(game.IsBoosterTutorialCompleted || Board().IsFullyPainted());
        PlayOn();
    });
}

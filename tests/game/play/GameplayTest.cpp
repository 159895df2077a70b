#include <fmt/format.h>
#include <numeric>
#include <typeinfo>

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/pieces/BoosterHelperSettings.h"
#include "game/play/pieces/PolygonGlowHint.h"
#include "game/player/statistics/CommonStatistics.h"
#include "platform/device/sound/IAudioSourceWrapper.h"
#include "platform/device/sound/SoundManager.h"
#include "tests/game/GameTest.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct GameplayTest : GameTest {
    // Eight pieces, as large as in a child's puzzle.
    void PlayLarge() {
        sample.artwork = std::make_shared<Artwork>("Large");
        sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(8)));
        PlaySample({8, 8, 8});
    }
    // In the strip, by their layers.
    static auto LayerCells() { return Scene::Find("Layers")->GetComponentsBelow<FragmentItem>(); }
    static Vector2 PlaceOf(const Component& part) { return ScreenOf(part.GetTransform().Position()); }
};

}

TEST_F(GameplayTest, APieceSnapsIntoItsPlaceOrFliesBack) {
    Play("Fox");
    Shoot("play");
    auto& tray = Screen().PolygonsScrollView();
    auto piece = tray.SelectedPolygon();
    int count = tray.CurrentScrollElementsCount();
    Vector2 from = ScreenOf(tray.CurrentItemPosition());
    Input::Press(0, from);
    Step(2);
    Move(0, from, from + Vector2(96, 360), 12);
    EXPECT_TRUE(Level::Current().IsPieceTaken());
    Shoot("play-held");
    Input::Release(0, from + Vector2(96, 360));
    Step(30);
    EXPECT_FALSE(Level::Current().IsPieceTaken());
    EXPECT_EQ(Board().FilledPolygonsCount(), 0);
    EXPECT_EQ(tray.SelectedPolygon(), piece);
    EXPECT_LT(glm::length(Vector2(piece->GetTransform().LocalPosition()) - piece->StartScrollPosition), 0.01f);

    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
    EXPECT_EQ(GameController::Instance()->GetData()->ArtworkStateData->History, std::vector{piece->PolygonId()});
    Step(4);
    Shoot("play-placed");
    Step(60);
    EXPECT_NE(tray.SelectedPolygon(), piece);
    EXPECT_EQ(tray.CurrentScrollElementsCount(), count - 1);

    // A quick hand lets go in the frame in which it arrives.
    Vector2 place = ScreenOf(Board().GetWorldIncenter(tray.SelectedPolygon()->PolygonId()));
    from = ScreenOf(tray.CurrentItemPosition());
    Input::Press(0, from);
    Step(2);
    Move(0, from, from + Vector2(0, 100), 2);
    Input::Release(0, place);
    Step(2);
    EXPECT_EQ(Board().FilledPolygonsCount(), 2);
}

// Either the picture shows it or the view that slides home, whatever happens meanwhile.
TEST_F(GameplayTest, APlacedPieceSlidesIntoItsPlaceAndIsSeenOnce) {
    PlaySample({3, 2, 3});
    std::function<void()> meanwhile[] = {
        [] {},
        [] {
            GameController::Instance()->GestureTarget().ZoomToPosition(3, {0, 0});
        },
        [] {
            Application::SetScreenSize({3508, 1920});
        }, // and its layer is finished, with a wave
        [] { Board().FillPolygon(Level::Current().OpenPieces().back()->PolygonId); },
        [] { Screen().Close(); },
    };
    for (int time = 0; auto& happen : meanwhile) {
        SCOPED_TRACE(time++);
        auto piece = Screen().PolygonsScrollView().SelectedPolygon();
        int id = piece->PolygonId(), placed = Board().FilledPolygonsCount();
        Vector2 from = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition()),
                way = ScreenOf(Board().GetWorldIncenter(id)) - from;
        Input::Press(0, from);
        Step(2);
        for (int i = 1; i <= 40 && Board().FilledPolygonsCount() == placed; i++) {
            Input::Move(0, from + way * (float(i) / 40));
            Step();
        }
        ASSERT_EQ(Board().FilledPolygonsCount(), placed + 1);
        auto isSliding = [&] { return piece->MeshRenderer()->IsEnabled(); };
        auto left = [&] {
            return glm::distance(Vector2(piece->GetTransform().Position()), Board().GetWorldIncenter(id));
        };
        EXPECT_TRUE(isSliding());
        EXPECT_GT(left(), 5);
        happen();
        for (int frame = 0; frame < 12 && Board().Mesh(); frame++) {
            EXPECT_NE(isSliding(), Board().Mesh()->Normals()[id * 3].z == 1) << frame;
            Step();
        }
        EXPECT_FALSE(isSliding());
        EXPECT_TRUE(!Board().Mesh() || left() < 0.1f);
        Input::Release(0, from + way);
        Wait(3);
    }
}

TEST_F(GameplayTest, ALargePieceGrowsAboveTheTrayAndSnapsFromFartherAway) {
    PlayLarge();
    auto& tray = Screen().PolygonsScrollView();
    auto piece = tray.SelectedPolygon();
    Vector2 from = ScreenOf(tray.CurrentItemPosition()), place = ScreenOf(Board().GetWorldIncenter(piece->PolygonId())),
            near = place + Vector2(0, 100);
    Input::Press(0, from);
    Step(2);
    auto bounds = [&] { return piece->MeshRenderer()->WorldBounds(); };
    for (int frame = 0; frame < 60; frame++) {
        float size = bounds().Size().x;
        Input::Move(0, from + Vector2(0, frame * 6));
        Step();
        EXPECT_LT(bounds().Size().x, size * 1.25f) << frame;
        EXPECT_GT(bounds().min.y, -960) << frame;
        for (const auto& other : Scene::FindAll<Polygon>())
            EXPECT_TRUE(other == piece || !piece->IsTaken() ||
                other->SortingGroup().SortingOrder() < piece->SortingGroup().SortingOrder());
    }
    EXPECT_NEAR(piece->ScaleAnimationRoot().Scale().x, Board().GetTransform().Scale().x, 0.001f);
    Input::Move(0, near + Vector2(0, 200));
    Step(2);
    EXPECT_EQ(Board().FilledPolygonsCount(), 0);
    Input::Move(0, near);
    Step(2);
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
}

// What its corner tells isn't enough: the rest would lie below the tray.
TEST_F(GameplayTest, TheBoardFollowsAHeldPieceUntilItsPlaceIsInSight) {
    PlayLarge();
    auto& tray = Screen().PolygonsScrollView();
    int piece = tray.SelectedPolygon()->PolygonId();
    auto place = [=] { return ScreenOf(Board().GetWorldIncenter(piece)); };
    GameController::Instance()->GestureTarget().ZoomToPosition(3, {0, 0});
    Step(60);
    auto& board = Board().GetTransform();
    board.SetPosition(board.Position() + Vector3(100 - place().x, 300 - place().y, 0));
    Vector2 from = ScreenOf(tray.CurrentItemPosition());
    Input::Press(0, from);
    Step();
    Move(0, from, {980, 400}, 12);
    Step(120);
    EXPECT_TRUE(Level::Current().IsPieceTaken());
    EXPECT_GT(place().y, 400);
}

TEST_F(GameplayTest, AHeldPieceHangsAtTheMouseButAboveAFinger) {
    Play("Fox");
    auto heldAbove = [](int finger) {
        auto& tray = Screen().PolygonsScrollView();
        auto piece = tray.SelectedPolygon();
        Vector2 from = ScreenOf(tray.CurrentItemPosition()), to = from + Vector2(96, 360);
        Input::Press(finger, from);
        Step(2);
        Move(finger, from, to, 12);
        Vector2 held = ScreenOf(piece->GetTransform().Position());
        Input::Release(finger, to);
        Step(60);
        return held - to;
    };
    EXPECT_LT(glm::length(heldAbove(0)), 1);
    EXPECT_LT(glm::length(heldAbove(Input::FirstFinger) - Vector2(0, 150)), 1);
}

// The place of the first piece is a sliver, which has no room for a number.
TEST_F(GameplayTest, TheNumberOfTheHeldPieceCanBeFoundAndIsPointedOutToWhoeverSearchesLong) {
    Play("Pineapple");
    auto& tray = Screen().PolygonsScrollView();
    int piece = tray.SelectedPolygon()->PolygonId();
    auto inkHeight = [piece] { // in the window's pixels
        Vector2 place = ScreenOf(Board().GetWorldIncenter(piece)) / 2.0f;
        auto picture = Look();
        int low = 1000, high = -1;
        for (int y = -12; y <= 12; y++)
            for (int x = -2; x <= 2; x++)
                if (picture->Pixel(int(place.x) + x, int(place.y) + y).g < 90) {
                    low = std::min(low, y);
                    high = std::max(high, y);
                }
        return high - low + 1;
    };
    auto hints = [] { return Scene::FindAll<PolygonGlowHint>().size(); };
    Vector2 from = ScreenOf(tray.CurrentItemPosition()), aside = from + Vector2(300, 300);
    for (bool isSurrounded : {false, true}) {
        if (isSurrounded)
            for (int i = 0; i < Board().PiecesCount(); i++)
                if (i != piece) Board().FillPolygon(i);
        Input::Press(0, from);
        Step(2);
        Move(0, from, aside, 12);
        int held = inkHeight();
        EXPECT_GE(held, 13) << isSurrounded;
        EXPECT_LE(held, 15) << isSurrounded;
        Shoot(isSurrounded ? "number-surrounded" : "number");
        EXPECT_EQ(hints(), 0u);
        Wait(5);
        EXPECT_EQ(hints(), 1u);
        Shoot(isSurrounded ? "number-hint-surrounded" : "number-hint");
        Input::Release(0, aside);
        Wait(3);
        EXPECT_EQ(hints(), 1u);
        Wait(2);
        EXPECT_EQ(hints(), 0u);
        EXPECT_GE(inkHeight(), 10) << "it can be read without that, too";
        EXPECT_LT(inkHeight(), held);
    }
}

TEST_F(GameplayTest, WhoeverSearchesLongIsLedToAPlaceOutOfSight) {
    Play("Fox");
    auto& board = GameController::Instance()->GestureTarget();
    Vector2 place = Screen().ActivePolygonPosition();
    board.ZoomToPosition(4, {place.x < 0 ? 400 : -400, place.y});
    Step(60);
    auto arrow = [] {
        auto found = Scene::Find("Main/Screens/Gameplay/SideHint");
        return found && found->IsActive() ? found : Ref<SceneObject>();
    };
    auto isInSight = [] { return Screen().PolygonVisibleArea().Contains(Screen().ActivePolygonPosition()); };
    Vector2 from = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition()), aside(300, 1300);
    auto hold = [&](float seconds) {
        Input::Press(0, from);
        Step(2);
        Move(0, from, aside, 12);
        Wait(seconds);
    };
    hold(3.5f);
    EXPECT_FALSE(isInSight());
    EXPECT_FALSE(arrow());
    Wait(1);
    ASSERT_TRUE(arrow());
    Shoot("arrow");
    Input::Release(0, aside);
    Wait(2);
    ASSERT_TRUE(arrow());
    Tap(ScreenOf(arrow()->GetTransform().Position()));
    Wait(3);
    EXPECT_TRUE(isInSight());
    EXPECT_FALSE(arrow());
    // Whoever takes the piece now still sees where it belongs, and another piece begins without help.
    hold(2);
    EXPECT_EQ(Scene::FindAll<PolygonGlowHint>().size(), 1u);
    Input::Release(0, aside);
    Step(30);
    Drag(from, from - Vector2(250, 0), 10);
    Wait(1);
    EXPECT_TRUE(Scene::FindAll<PolygonGlowHint>().empty());
}

TEST_F(GameplayTest, APieceThatIsTakenWhileTheBoardZoomsHasTheSizeOfItsPlace) {
    Play("Fox");
    auto& board = GameController::Instance()->GestureTarget();
    board.ZoomToPosition(4, {0, 0});
    Step(60);
    board.UnZoomToPosition();
    auto& tray = Screen().PolygonsScrollView();
    auto piece = tray.SelectedPolygon();
    Vector2 from = ScreenOf(tray.CurrentItemPosition());
    Input::Press(0, from);
    Step();
    Move(0, from, from + Vector2(300, 200), 5);
    Step(60);
    EXPECT_NEAR(piece->ScaleAnimationRoot().Scale().x / Board().GetTransform().Scale().x, 1, 0.001f);
}

TEST_F(GameplayTest, APieceSnapsAtTheFirstTryAtEveryZoom) {
    Play("Fox");
    auto& board = GameController::Instance()->GestureTarget();
    int placed = 0;
    for (int hand : {0, Input::FirstFinger})
        for (float zoom : {1.0f, 1.2f, 2.0f, 4.0f, board.MaxScale}) {
            driver->SetHand(hand);
            board.ZoomToPosition(zoom, Screen().ActivePolygonPosition());
            Step(60);
            PlaceCurrent();
            Step(60);
            EXPECT_EQ(Board().FilledPolygonsCount(), ++placed) << hand << " at " << zoom;
        }
}

// Every piece by hand: the row gets short, ends, and the next layer comes by itself.
TEST_F(GameplayTest, APictureIsPlayedToItsEnd) {
    PlaySample({6, 8, 0});
    auto& tray = Screen().PolygonsScrollView();
    for (int layer : {0, 1}) {
        for (int left = tray.CurrentScrollElementsCount(); left > 0; left--) {
            ASSERT_EQ(tray.CurrentScrollElementsCount(), left);
            ASSERT_EQ(tray.SelectedPolygon()->Layer(), layer);
            if (layer == 0) Shoot("row-" + std::to_string(left));
            PlaceCurrent();
            Step(30);
        }
        Shoot("layer-done-" + std::to_string(layer));
        if (layer == 0) Step(240);
    }
    EXPECT_TRUE(Board().IsFullyPainted());
}

TEST_F(GameplayTest, TheLayerAboveFilledOnesIsTheCurrentOne) {
    PlaySample({3, 3, 3});
    GameController::Instance()->FillLayers(2);
    EXPECT_EQ(Board().CurrentLayerIndex(), 2);
    EXPECT_TRUE(Board().IsLayerFilled(1));
    EXPECT_FALSE(Board().IsLayerFilled(2));
    Wait(2);
    EXPECT_EQ(Level::Current().PlayedLayer(), 2);
    EXPECT_EQ(Screen().PolygonsScrollView().SelectedPolygon()->Layer(), 2);
}

TEST_F(GameplayTest, AButtonThatIsHiddenWhileItComesInStaysHidden) {
    Play("Fox");
    Wait(3);
    Screen().HideHelpButton(0, 0.5f);
    int shown = 0;
    Screen().ShowHelpButton(0, 0.5f, [&] { shown++; });
    Wait(0.2f);
    Screen().HideHelpButton(0, 0.5f);
    Wait(1);
    EXPECT_EQ(Screen().HelpButton()->GetComponent<CanvasGroup>()->Alpha(), 0);
    EXPECT_EQ(Screen().HelpButton()->GetTransform().LocalScale().x, 0.5f);
    EXPECT_EQ(shown, 0);
}

TEST_F(GameplayTest, AnotherLayerIsChosenInTheStrip) {
    Play("Fox");
    for (int layer : {1, 2}) {
        Tap(PlaceOf(*LayerCells()[layer]));
        Step(100);
        Shoot("strip-chosen");
        EXPECT_EQ(Screen().PolygonsScrollView().SelectedPolygon()->Layer(), layer);
    }
    EXPECT_EQ(Board().CurrentLayerIndex(), 2);
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
    Screen().FragmentsView().Initialize({0, 1, 2}, 0);
    Step(2);
    EXPECT_EQ(LayerCells().size(), 3) << "others are still there";
}

TEST_F(GameplayTest, AllTwelveLayersStandStillInEveryWindowAndCanBePressed) {
    sample.artwork = std::make_shared<Artwork>("Long");
    sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(128, 12)));
    PlaySample(std::vector(12, 2));
    for (Vector2 window : {Vector2(430, 764), {728, 1040}, {800, 800}, {1920, 1080}, {1080, 1920}}) {
        Vector2 screen = Window::ScreenIn(window);
        Application::SetScreenSize(screen);
        Step(2);
        std::string name = std::to_string(int(window.x)) + "x" + std::to_string(int(window.y));
        auto cells = LayerCells();
        ASSERT_EQ(cells.size(), 12) << name;
        float first = PlaceOf(*cells[0]).x, apart = (PlaceOf(*cells[11]).x - first) / 11;
        EXPECT_GT(apart * window.x / screen.x, 23.8f) << name; // pixels, for a mouse
        EXPECT_GT(first - apart / 2, 156) << name << ", where a button ends";
        EXPECT_LT(first + apart * 11.5f, screen.x - 190) << name;
        EXPECT_NEAR(first + apart * 5.5f, screen.x / 2, 16) << name;
        for (int layer : {11, 0, 6}) {
            Tap(PlaceOf(*cells[layer]) + Vector2(apart * 0.45f, 0));
            for (int frame = 0; frame < 100; frame++) {
                Step();
                for (int i = 0; i < 12; i++) {
                    ASSERT_NEAR(PlaceOf(*cells[i]).x, first + apart * float(i), 0.5f) << name << " " << layer;
                    ASSERT_GT(cells[i]->GetComponent<CanvasGroup>()->Alpha(), 0.99f) << name << " " << i;
                }
            }
            Shoot("layers-" + name + "-" + std::to_string(layer));
            EXPECT_EQ(Board().CurrentLayerIndex(), layer) << name;
        }
    }
}

TEST_F(GameplayTest, TheMarkFollowsAFingerAndTheWheelOverTheStrip) {
    sample.artwork = std::make_shared<Artwork>("Long");
    sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(128, 12)));
    PlaySample({2, 2, 2, 2, 2, 2, 2, 2, 0, 2, 2, 2});
    auto cells = LayerCells();
    auto place = [&](int layer) { return PlaceOf(*cells[layer]); };
    auto turnWheel = [&](int notches) {
        driver->Order(fmt::format("wheel {} {} {}", place(5).x, place(5).y, notches));
        Step(60);
        return Board().CurrentLayerIndex();
    };
    Vector2 first = place(0);
    Drag(first, place(7) + Vector2(5, 30), 20);
    Step(60);
    EXPECT_EQ(Board().CurrentLayerIndex(), 7);
    EXPECT_EQ(turnWheel(-1), 9) << "one is finished";
    EXPECT_EQ(turnWheel(-5), 11);
    EXPECT_EQ(turnWheel(3), 7);
    EXPECT_NEAR(place(0).x, first.x, 0.5f) << "the row stands still";
    // A hand that slips over an edge has pressed what it aimed at.
    float half = (place(1).x - first.x) / 2;
    Drag(place(3) + Vector2(half - 2, 0), place(3) + Vector2(half + 2, 0), 4);
    Step(60);
    EXPECT_EQ(Board().CurrentLayerIndex(), 3);
}

TEST_F(GameplayTest, EveryLayerIsPlayedHoweverWideTheStripIs) {
    auto& strip = RectOf(*Resources::Load<SceneObject>("Prefabs/Screens/Gameplay")->Find("Layers"));
    Vector2 usual = strip.SizeDelta();
    for (float width : {600.0f, 1000.0f, 3000.0f}) {
        strip.SetSizeDelta({width, usual.y});
        PlaySample({2, 2, 2});
        for (int layer : {2, 1, 0}) {
            auto cells = Scene::Find("Layers")->GetComponentsBelow<FragmentItem>();
            auto cell =
                std::find_if(cells.begin(), cells.end(), [&](const auto& each) { return each->LayerIdx() == layer; });
            ASSERT_NE(cell, cells.end()) << width;
            Tap(ScreenOf(Vector2((*cell)->GetTransform().Position())));
            Step(100);
            EXPECT_EQ(Screen().PolygonsScrollView().SelectedPolygon()->Layer(), layer) << width;
        }
        GuiScreenManager::Instance()->Hide();
        Step(60);
    }
    strip.SetSizeDelta(usual);
}

TEST_F(GameplayTest, AStripThatClosesStaysOpenUnderAFinger) {
    auto settings = Resources::Load<FragmentsScrollSettings>("Settings/FragmentsScroll");
    float usual = std::exchange(settings->minViewRange, 30.0f);
    Play("Fox");
    Vector2 strip = ScreenOf(Scene::Find("Layers")->GetTransform().Position());
    auto isSecondLayerSeen = [] {
        auto cells = Scene::Find("Layers")->GetComponentsBelow<FragmentItem>();
        return cells.size() > 1 && cells[1]->GetComponent<CanvasGroup>()->Alpha() > 0.5f;
    };
    Input::Press(0, strip);
    for (int i = 0; i < 270; i++) {
        Input::Move(0, strip + Vector2(i / 15 % 2 ? 10 : 40, 0));
        Step();
    }
    EXPECT_TRUE(isSecondLayerSeen());
    Input::Release(0, strip);
    EXPECT_TRUE(WaitFor([&] { return !isSecondLayerSeen(); }, 300));
    settings->minViewRange = usual;
}

TEST_F(GameplayTest, APictureEndsThoughThePlayerSwipesTheStripAfterItsLastPiece) {
    PlaySample({0, 1, 0});
    PlaceCurrent();
    ASSERT_TRUE(Board().IsFullyPainted());
    for (int moment = 0; moment < 3; moment++) {
        Vector2 strip = ScreenOf(Scene::Find("Layers")->GetTransform().Position());
        Drag(strip, strip - Vector2(150, 0), 5);
        Step(10);
    }
    EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }, 120));
}

TEST_F(GameplayTest, WhoeverWantsToLeaveAtTheLastPieceSeesTheResultFirst) {
    int completed = GameStats().CompletedArtworks();
    PlaySample({0, 0, 2});
    CommonStats().TryChangeHintsCount("test", 1);
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    PlaceCurrent();
    ASSERT_TRUE(WaitFor([] { return Level::Current().OpenPieces().empty(); }));
    Screen().Close(); // the last one still flies
    ASSERT_TRUE(WaitFor([] { return Level::Current().IsComplete(); }));
    Screen().Close();
    EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }, 200));
    EXPECT_TRUE(sampleRecord->isCompleted);
    EXPECT_EQ(GameStats().CompletedArtworks(), completed + 1);
    // Nothing of the play screen goes on behind the result, though the booster runs.
    EXPECT_FALSE(Input::IsMultiTouch());
    Step(400);
    EXPECT_TRUE(Modules::General::SoundManager::Instance()->ActiveSoundsGuidsByKey("booster").empty());
}

TEST_F(GameplayTest, WhatTheBoosterHasSentArrivesThoughThePlayerLeaves) {
    PlaySample({9, 0, 0});
    CommonStats().TryChangeHintsCount("test", 1);
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    PlaceCurrent();
    auto isPlaced = [&](std::size_t sent, const std::function<void()>& leave) {
        EXPECT_TRUE(WaitFor([=] { return Level::Current().OpenPieces().size() == 9 - sent; }));
        EXPECT_EQ(sampleRecord->History.size(), sent - 1) << "the last one flies";
        leave();
        return sampleRecord->History.size() == sent;
    };
    EXPECT_TRUE(isPlaced(2, [] { driver->Order("background 5"); }));
    EXPECT_TRUE(isPlaced(3, [] { Screen().Close(); }));
    Wait(2);
    EXPECT_EQ(sampleRecord->History.size(), 3u);
}

// The game may have been killed right after the last piece.
TEST_F(GameplayTest, ACompletePictureIsCelebratedLater) {
    PlaySample({0, 0, 0});
    EXPECT_TRUE(IsShown(GuiScreenType::VellorResult));
    EXPECT_TRUE(sampleRecord->isCompleted);
}

TEST_F(GameplayTest, AHeldPieceComesBackWhateverAnotherFingerDoesToTheTray) {
    PlaySample({8, 0, 0});
    Vector2 tray = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition()), side = tray + Vector2(250, 0);
    Input::Press(1, side);
    Step(2);
    Move(1, side, side - Vector2(45, 0), 3); // it scrolls
    Input::Move(1, side);
    Step(30);
    Input::Press(0, tray);
    Step(2);
    Move(0, tray, tray + Vector2(0, 240), 8);
    ASSERT_TRUE(Level::Current().IsPieceTaken());
    Move(1, side, side - Vector2(1200, 0), 20);
    Input::Release(0, tray + Vector2(0, 240));
    Input::Release(1, side - Vector2(1200, 0));
    Step(90);
    EXPECT_FALSE(Level::Current().IsPieceTaken());
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 25);
}

TEST_F(GameplayTest, APictureThatOneThumbMovesAwayWhileTheOtherTakesAPieceComesBack) {
    PlaySample({8, 0, 0});
    auto& board = GameController::Instance()->GestureTarget();
    for (int first : {0, 1}) {
        Vector2 tray = ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition());
        Input::Press(1, {800, 1000});
        Step(2);
        Move(1, {800, 1000}, {100, 1000}, 10);
        EXPECT_LT(board.GetTransform().Position().x, -600);
        Input::Press(0, tray);
        Step(2);
        Move(0, tray, tray + Vector2(0, 240), 8);
        ASSERT_TRUE(Level::Current().IsPieceTaken());
        for (int finger : {first, 1 - first}) {
            Input::Release(finger, finger == 0 ? tray + Vector2(0, 240) : Vector2(100, 1000));
            Step(20);
        }
        Step(60);
        Vector2 place = board.GetTransform().LocalPosition();
        EXPECT_LT(glm::distance(place, board.GetClampedPosition()), 1) << first;
    }
}

TEST_F(GameplayTest, ABoardThatIsTouchedWhileALayerIsCelebratedCanBeMovedAgain) {
    PlaySample({1, 2, 0});
    PlaceCurrent();
    Input::Press(0, {540, 900});
    Step(2);
    Move(0, {540, 900}, {740, 900}, 10);
    EXPECT_FALSE(GameController::Instance()->GestureTarget().IsAllowChangeTransform());
    Input::Release(0, {740, 900});
    Step(240);
    EXPECT_TRUE(GameController::Instance()->GestureTarget().IsAllowChangeTransform());
    EXPECT_EQ(Board().GetTransform().LocalPosition().x, 0);
    EXPECT_EQ(Board().CurrentLayerIndex(), 1);
}

TEST_F(GameplayTest, NothingOfALevelStaysBehind) {
    auto countByType = [] {
        std::map<std::string, int> counts;
        for (const Object* object : LivingObjects()) {
            // Sounds are made when they are first heard, and stay.
            auto* component = dynamic_cast<const Component*>(object);
            auto* place = component ? &component->Owner() : dynamic_cast<const SceneObject*>(object);
            bool isSound = dynamic_cast<const AudioClip*>(object) ||
                (place && (place->GetComponent<AudioSource>() || place->GetComponent<Modules::General::SoundConfig>()));
            if (!isSound) counts[typeid(*object).name()]++;
        }
        return counts;
    };
    std::map<std::string, int> before;
    for (int level = 0; level < 10; level++) {
        PlaySample({2, 0, 1});
        while (!Board().IsFullyPainted()) {
            PlaceCurrent();
            Step(150);
        }
        ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }, 200));
        Step(300);
        GuiScreenManager::Instance()->Hide();
        Step(120);
        if (level == 0) before = countByType();
    }
    for (const auto& [type, count] : countByType()) EXPECT_EQ(count, before[type]) << type;
}

TEST_F(GameplayTest, TwoFingersZoomAndATapGoesBack) {
    Play("Fox");
    auto& board = Board().GetTransform();
    Input::Press(0, {440, 960});
    Input::Press(1, {640, 960});
    Step(2);
    for (int i = 1; i <= 20; i++) {
        Input::Move(0, {440 - 10 * i, 960});
        Input::Move(1, {640 + 10 * i, 960});
        Step();
    }
    EXPECT_NEAR(board.LocalScale().x, 3, 0.01f);
    Input::Release(0, {240, 960});
    Input::Release(1, {840, 960});
    Step(30);
    Shoot("play-zoomed");
    EXPECT_TRUE(Scene::Find("Main/Screens/Gameplay/Unzoom")->IsActive());
    Vector3 before = board.Position();
    Input::Press(0, {540, 960});
    Step(2);
    Move(0, {540, 960}, {740, 960}, 10);
    EXPECT_NEAR(board.Position().x, before.x + 200, 25);
    Input::Release(0, {740, 960});
    Step(60);
    PlaceCurrent();
    EXPECT_EQ(Board().FilledPolygonsCount(), 1);
    Shoot("play-zoomed-placed");
}

TEST_F(GameplayTest, ANotchOfTheWheelBringsTheTraysNextPiece) {
    PlaySample({9, 0, 0});
    auto current = [] { return Screen().PolygonsScrollView().SelectedPolygon()->PolygonId(); };
    Input::PointMouse({540, 190});
    std::vector<int> seen{current()};
    for (float notch : {-1, -1, -1, 1, 1, 1}) {
        Input::TurnWheel({0, notch});
        Wait(1);
        EXPECT_NE(current(), seen.back());
        seen.push_back(current());
    }
    EXPECT_TRUE(std::equal(seen.begin(), seen.end(), seen.rbegin()));
}

TEST_F(GameplayTest, TheTrayFillsAWindowThatHasGrown) {
    Play("Fox");
    auto piece = Screen().PolygonsScrollView().SelectedPolygon()->PolygonId();
    Application::SetScreenSize({1600, 1920});
    Step(3);
    std::vector<float> places;
    for (const auto& cell : Scene::FindAll<PolygonScrollItemDrag>()) places.push_back(cell->WorldX());
    std::sort(places.begin(), places.end());
    EXPECT_LT(places.front(), -600);
    EXPECT_GT(places.back(), 600);
    EXPECT_NEAR(Screen().PolygonsScrollView().CurrentItemPosition().x, 0, 1);
    EXPECT_EQ(Screen().PolygonsScrollView().SelectedPolygon()->PolygonId(), piece);
}

TEST_F(GameplayTest, ATouchThatTheSystemTakesAwayZoomsNothing) {
    Play("Fox");
    Input::Press(0, {540, 960});
    Step(2);
    Input::Cancel(0);
    Step(60);
    EXPECT_EQ(Board().GetTransform().LocalScale().x, 1);
}

TEST_F(GameplayTest, ATapRightAfterAFlingKeepsThePictureInView) {
    Play("Fox");
    Drag({500, 1500}, {500, 1000}, 6);
    Tap(Vector2(500, 700));
    Step(60);
    auto& board = Board().GetTransform();
    EXPECT_GT(board.LocalScale().x, 1.5f);
    EXPECT_GE(board.LocalPosition().y, -400 * board.LocalScale().x - 1);
}

TEST_F(GameplayTest, HelpIsSuggestedOnceNothingElseIsUp) {
    BoosterController::Instance(); // from the start, as in the game
    Engine::Resources::Load<BoosterHelperSettings>("Settings/BoosterHelper")->userActionsBeforeSuggestion = 29;
    Play("Train");
    auto popups = GuiPopupManager::Instance();
    auto place = [](int count) {
        for (int i = 0; i < count; i++) {
            PlaceCurrent();
            Step(35);
        }
    };
    place(29);
    EXPECT_FALSE(popups->IsAnyPopupShowing());
    popups->Show(GuiPopupType::NoVideo);
    place(1);
    popups->Hide();
    Step(60);
    EXPECT_FALSE(popups->IsAnyPopupShowing());
    place(1);
    Step(60);
    Shoot("suggestion");
    Tap("Main/Popups/BoosterSuggestion/Card/Button");
    Step(60);
    EXPECT_GT(Level::Current().BoosterTime(), 0);
}

TEST_F(GameplayTest, APictureCanBeLeftWhileTheBoosterPlacesPieces) {
    CommonStats().TryChangeHintsCount("test", 5);
    for (int moment = 0; moment < 30; moment += 3) {
        PlaySample({9, 0, 0});
        if (moment == 0) {
            ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
        }
        int placed = Board().FilledPolygonsCount();
        // The first piece says that the booster is wanted, the second one starts it. An achievement may come between.
        for (int i = 0; i < 2; i++) {
            driver->PlaceNextPiece(14);
            Step(40);
        }
        EXPECT_GT(Board().FilledPolygonsCount(), placed + 2);
        Step(moment);
        Screen().Close();
        Step(120);
        GuiScreenManager::Instance()->Hide();
        Step(60);
    }
}

TEST_F(GameplayTest, TheGalleryShowsWhatTheBoosterPlacedWhileThePlayerLeft) {
    CommonStats().TryChangeHintsCount("test", 1);
    Play("Fox");
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    for (int moment = 0; moment < 40; moment += 8) {
        PlaceCurrent();
        Step(moment);
        Screen().Close();
        ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery); }, 200));
        const auto& progress = GameController::Instance()->GetData()->ArtworkStateData->Progress;
        auto preview = GalleryManager::Instance()->MeshByName("Fox");
        ASSERT_TRUE(preview);
        for (std::size_t piece = 0; piece < progress.size(); piece++)
            EXPECT_EQ(preview->Normals()[piece * 3].z, progress[piece]) << moment;
        GuiScreenManager::Instance()->Hide();
        Step(60);
        Play("Fox");
    }
}

TEST_F(GameplayTest, ALayerIsCelebratedWhenItsLastPieceHasLanded) {
    PlaySample({3, 3, 0});
    CommonStats().TryChangeHintsCount("test", 1);
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    int placed = Board().FilledPolygonsCount();
    PlaceCurrent();
    auto sounds = Modules::General::SoundManager::Instance();
    auto isCelebrated = [=] { return !sounds->ActiveSoundsGuidsByKey("fragment").empty(); };
    ASSERT_TRUE(WaitFor(isCelebrated, 200));
    EXPECT_EQ(Board().FilledPolygonsCount(), placed + 3);
}

TEST_F(GameplayTest, TheMusicComesBackAfterTheBooster) {
    auto sounds = Modules::General::SoundManager::Instance();
    auto music = sounds->PlayMusic("background_sound", true);
    auto volume = [&] { return sounds->GetSourceByPlaybackGuid(music)->Volume(); };
    Play("Gem");
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    for (int frame = 0; frame < 240; frame++) {
        Step(1);
        float sparks = sounds->GetSourceByPlaybackGuid(sounds->ActiveSoundsGuidsByKey("booster").at(0))->Volume();
        ASSERT_NEAR(std::hypot(volume(), sparks), 1, 0.03) << "a dip or a swell while one follows the other";
    }
    EXPECT_LT(volume(), 0.6f);
    Screen().Close(); // in the middle of the change
    Step(400);
    EXPECT_FLOAT_EQ(volume(), 1);
    EXPECT_TRUE(sounds->ActiveSoundsGuidsByKey("booster").empty());
}

TEST_F(GameplayTest, TheMusicPlaysOnWhenTheBoosterMayNotBeHeard) {
    auto sounds = Modules::General::SoundManager::Instance();
    auto music = sounds->PlayMusic("background_sound", true);
    sounds->SetIsSoundsEnabled(false);
    Play("Gem");
    ASSERT_TRUE(BoosterController::Instance()->TrySpendBooster("help_button"));
    Step(400);
    EXPECT_FLOAT_EQ(sounds->GetSourceByPlaybackGuid(music)->Volume(), 1);
}

TEST_F(GameplayTest, ADiskThatRefusesKeepsNobodyOnThePlayScreen) {
    auto inTheWay = folder.Path() / "Storage.sav.new";      // where the store is written first
    GameFramework::Core::StorageManager::Instance().Save(); // nothing older is written after this
    std::filesystem::create_directories(inTheWay);
    Play("Gem");
    PlaceCurrent();
    Screen().Close();
    Step(200);
    EXPECT_TRUE(GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(GuiScreenType::Gallery));
    std::filesystem::remove(inTheWay);
}

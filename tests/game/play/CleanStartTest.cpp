#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct CleanStartTest : GameTest {
    // A picture that was begun, when everything has come in and nothing moves.
    std::vector<Color32> LookAtStart(const std::string& name) {
        const GalleryArtwork& picture =
            GalleryManager::Instance()->GetArtworksByType(CollectionType::Category)->front();
        auto record = SerializedStateData::Create(*picture.artwork);
        for (std::size_t i = 0; i < record->Progress.size(); i += 2) record->Progress[i] = 1;
        Play(picture, record);
        Step(100);
        Shoot("start-" + name);
        auto pixels = Look()->Pixels();
        Leave();
        return pixels;
    }
    static void Leave() {
        if (IsShown(GuiScreenType::VellorGameplay)) Screen().Close();
        EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::Gallery) || IsShown(GuiScreenType::VellorResult); }));
        for (int finger : {0, 1}) Input::Release(finger, {540, 960});
        Application::SetScreenSize({1080, 1920});
        Step(60);
        GuiScreenManager::Instance()->Hide();
        Step(60);
    }
    static void Pinch(float to) {
        Input::Press(0, {500, 1000});
        Input::Press(1, {580, 1000});
        Step(2);
        for (int i = 1; i <= 10; i++) {
            Input::Move(0, {500 - i * to, 1000});
            Input::Move(1, {580 + i * to, 1000});
            Step();
        }
    }
};

}

TEST_F(CleanStartTest, HoweverALevelWasLeftTheNextOneLooksAsInANewGame) {
    auto fresh = LookAtStart("fresh");
    auto zoomIn = [](int frames) {
        Tap(Vector2(700, 1100));
        Step(frames);
    };
    auto finishLayer = [](int frames) {
        PlaceCurrent();
        Step(60);
        PlaceCurrent();
        Step(frames);
    };
    const std::vector<std::pair<std::string, std::function<void()>>> ways{
        {"at-once", [] {}},
        {"zoomed", [=] { zoomIn(60); }},
        {"while-it-zooms", [=] { zoomIn(10); }},
        {"with-two-fingers-on-it", [] { Pinch(15); }},
        {"flung",
            [] {
                Pinch(15);
                Input::Release(0, {});
                Input::Release(1, {});
                Drag({500, 700}, {600, 1300}, 4);
            }},
        {"zoomed-in-another-window",
            [=] {
                zoomIn(60);
                Application::SetScreenSize({1600, 1920});
                Step(5);
            }},
        {"with-a-held-piece-at-its-edge",
            [] {
                Input::Press(0, {540, 190});
                Step(3);
                Input::Move(0, {540, 700});
                Step(3);
                Input::Move(0, {1070, 900});
                Step(40);
            }},
        {"as-a-piece-flies-back",
            [] {
                Drag({540, 190}, {300, 900}, 10);
                Step(3);
            }},
        {"as-the-ring-runs", [=] { finishLayer(25); }},
        {"as-its-next-layer-comes", [=] { finishLayer(65); }},
        {"as-a-layer-is-celebrated", [=] { finishLayer(150); }},
        {"as-its-last-piece-lies",
            [] {
                while (driver->PlaceNextPiece(14)) {}
            }},
    };
    for (const auto& [name, leave] : ways) {
        PlaySample({2, 1, 6});
        Step(60);
        leave();
        Shoot("left-" + name);
        Leave();
        auto now = LookAtStart(name);
        int different = 0;
        for (std::size_t i = 0; i < fresh.size(); i++)
            different +=
                std::abs(now[i].r - fresh[i].r) + std::abs(now[i].g - fresh[i].g) + std::abs(now[i].b - fresh[i].b) > 6;
        EXPECT_EQ(different, 0) << "pixels after a level that was left " << name;
    }
}

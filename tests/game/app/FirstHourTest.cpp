// A model of a person plays the first hour from the first start. HOUR=1 tells minute by minute what happened to him.
#include <gtest/gtest.h>
#include <iostream>

#include "engine/core/Time.h"
#include "engine/device/Analytics.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Scene.h"
#include "game/app/Driver.h"
#include "game/app/Program.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/tutorial/TutorialController.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

using namespace Game;
using namespace Engine;

namespace {

// He looks for a number from where the last piece lies, and sees those that are nearer first. Once in a while he looks
// past it, or out of the window. He plays what the gallery shows first, and meets Spark when he introduces himself.
class Person {
public:
    Person() {
        listening.To(Level::OnPolygonPlaced, [this](const PolygonData&) { pieces++; });
        listening.To(Level::OnLayerCompleted, [this](int) { Enjoy("layer"); });
        listening.To(GameController::OnResultShown, [this] {
            pictures++;
            Enjoy("picture " + GameController::Instance()->GetData()->Name());
        });
        listening.To(BoosterController::OnHintSpent, [this] { Enjoy("Spark"); });
        listening.To(Analytics::OnSent, [this](const std::string& name, const Analytics::Parameters& parameters) {
            if (name == "booster_offer" && parameters.at("source").starts_with("offer")) {
                offers++;
                Tell(parameters.at("source"));
            }
        });
    }
    void PlayUntil(float minute) {
        while (Minute() < minute) {
            if (GuiPopupManager::Instance()->IsAnyPopupShowing())
                MindPopup();
            else if (auto screen = GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>())
                Play(*screen);
            else if (Shown() == GuiScreenType::VellorResult)
                LookAtResult();
            else if (Shown() == GuiScreenType::Gallery)
                ChoosePicture();
            else
                Wait(0.1f);
        }
    }
    static float Minute() { return Time::Realtime() / 60; }

    int pieces = 0, pictures = 0, offers = 0, pleasures = 0;

private:
    static constexpr float Glance = 0.45f, GlanceAtNearer = 0.15f, Hand = 0.8f, Reading = 2, Choosing = 3;
    static constexpr int Drag = 18;        // frames of the hand's time; it rests before
    static constexpr int Distraction = 20; // one piece in so many takes him 5, 10 or 15 seconds more

    // In large steps, since nobody moves.
    void Wait(float seconds) {
        for (; seconds > 0.1f; seconds -= 0.1f) Scene::Step(0.1f);
        driver.Wait(static_cast<int>(seconds * 60 + 0.5f));
    }
    static GuiScreenType Shown() {
        auto screen = GuiScreenManager::Instance()->ActiveScreen();
        return screen ? screen->ScreenType() : GuiScreenType::None;
    }
    void Tell(const std::string& event) const {
        if (std::getenv("HOUR")) std::printf("%5.1f min  %4d pieces  %s\n", Minute(), pieces, event.c_str());
    }
    void Enjoy(const std::string& event) {
        pleasures++;
        Tell(event);
    }

    void MindPopup() {
        auto type = GuiPopupManager::Instance()->ActivePopup()->PopupType();
        if (type == GuiPopupType::Achievements) Enjoy("reward");
        Wait(Reading);
        if (type == GuiPopupType::BoosterTutorial)
            driver.Tap("Main/Screens/Gameplay/HelpButton");
        else
            driver.Order("back");
        Wait(0.7f);
    }
    void LookAtResult() {
        Wait(Reading);
        driver.Order("back");
    }
    // The first one that he sees and hasn't finished. He scrolls when there is none.
    void ChoosePicture() {
        Wait(Choosing);
        if (GuiPopupManager::Instance()->IsAnyPopupShowing()) return;
        Vector2 chosen(0);
        for (const auto& card : Scene::FindAll<PreviewButtonNew>()) {
            Vector2 place = (RectOf(*card).WorldCorners()[0] + RectOf(*card).WorldCorners()[2]) / 2.0f;
            if (std::abs(place.y) > 500 || IsFinished(card->Owner().Name())) continue;
            if (chosen == Vector2(0) || place.y > chosen.y + 1 || (place.y > chosen.y - 1 && place.x < chosen.x))
                chosen = place;
        }
        if (chosen == Vector2(0)) return driver.Order("wheel 540 700 -2");
        driver.Tap(OnScreen(chosen));
        Wait(2);
        if (auto data = GameController::Instance()->GetData()) Tell("begins " + data->Name());
    }
    static bool IsFinished(const std::string& name) {
        for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category))
            if (picture.artwork->Name() == name)
                if (auto record = picture.GetValue<SerializedStateData>()) return record->isCompleted;
        return false;
    }
    static Vector2 OnScreen(Vector2 world) {
        return GuiScreenManager::Instance()->WorldCamera()->WorldToScreen({world, 0});
    }
    void Play(Gameplay& screen) {
        auto& tray = screen.PolygonsScrollView();
        auto tutorial = TutorialController::InstanceIfExist();
        if (tutorial && tutorial->CurrentTutorialState() == TutorialState::ZoomAnimation) {
            Tell("learns to zoom");
            Wait(Reading);
            driver.Order("pinch 540 1100 160 400 20");
            return Wait(1);
        }
        if (!tray.SelectedPolygon() || tray.IsBusy || !tray.IsScrollShown()) return Wait(0.1f);

        const PolygonData& piece = *tray.SelectedPolygon()->PolygonData();
        auto distance = [this](const PolygonData& other) {
            return glm::distance(GameController::Instance()->Puzzle().GetWorldIncenter(other.PolygonId), lastPlace);
        };
        auto open = Level::Current().OpenPieces(piece.LayerIndex);
        auto nearer = std::count_if(
            open.begin(), open.end(), [&](const auto& other) { return distance(*other) < distance(piece); });
        Wait(Glance + GlanceAtNearer * static_cast<float>(nearer) + Hand - Drag / 60.0f);
        if (++searches % Distraction == 0) Wait(5.0f * static_cast<float>(1 + searches / Distraction % 3));
        if (!tray.SelectedPolygon()) return; // Spark was quicker
        if (!screen.PolygonVisibleArea().Contains(screen.ActivePolygonPosition())) {
            driver.Tap("Main/Screens/Gameplay/Unzoom");
            Wait(1);
            if (!tray.SelectedPolygon()) return;
        }
        lastPlace = screen.ActivePolygonPosition();
        driver.DragPiece(Drag - 8);
    }

    Driver driver{std::cout};
    Listening listening;
    int searches = 0;
    Vector2 lastPlace{0};
};

}

TEST(FirstHourTest, IsFullOfFinishedPictures) {
    TemporaryFolder folder;
    Person person;
    ASSERT_TRUE(Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f}));
    Analytics::SetEnabled(true);
    person.PlayUntil(15);
    float secondsBetweenPleasures = 15 * 60 / static_cast<float>(person.pleasures);
    EXPECT_LE(secondsBetweenPleasures, 25);
    person.PlayUntil(60);
    std::cout << person.pieces << " pieces, " << person.pictures << " pictures, " << person.offers << " offers, "
              << secondsBetweenPleasures << " s between pleasures\n";
    EXPECT_GE(person.pictures, 14);
    EXPECT_LE(person.offers, 10);
}

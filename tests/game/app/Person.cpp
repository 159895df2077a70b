#include "tests/game/app/Person.h"

#include "engine/core/Time.h"
#include "engine/device/Analytics.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Scene.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/tutorial/TutorialController.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using namespace Engine;

// Seconds.
static constexpr float Glance = 0.45f, GlanceAtNearer = 0.15f, HandTime = 0.8f, Reading = 2, Choosing = 3,
                       Scrolling = 0.5f;
static constexpr int Drag = 18;        // frames of the hand's time; it rests before
static constexpr int Distraction = 20; // one piece in so many takes him 5, 10 or 15 seconds more

Person::Person(Hand hand) : hand(hand) {
    listening.To(Level::OnPolygonPlaced, [this](const PolygonData&) {
        pieces++;
        lastPieceMinute = Minute();
    });
    listening.To(Level::OnLayerCompleted, [this](int) { Enjoy("layer"); });
    listening.To(GameController::OnResultShown, [this] {
        pictures++;
        Enjoy("picture " + GameController::Instance()->GetData()->Name());
    });
    listening.To(BoosterController::OnHintSpent, [this] { Enjoy("Spark"); });
    listening.To(Analytics::OnSent, [this](const std::string& name, const Analytics::Parameters& parameters) {
        if (name == "booster_offer" && parameters.at("source").starts_with("offer")) {
            offers[parameters.at("source")]++;
            Tell(parameters.at("source"));
        }
        if (name == "achievements_get")
            Tell("reaches " + parameters.at("achievement_id") + " " + parameters.at("state_id"));
    });
}

float Person::Minute() { return Time::Realtime() / 60; }

static GuiScreenType Shown() {
    auto screen = GuiScreenManager::Instance()->ActiveScreen();
    return screen ? screen->ScreenType() : GuiScreenType::None;
}

void Person::PlayUntil(float minute, int mostPictures) {
    while (Minute() < minute && !hasFinishedAll) {
        if (GuiPopupManager::Instance()->IsAnyPopupShowing()) {
            MindPopup();
        } else if (auto screen = GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>()) {
            Play(*screen);
        } else if (Shown() == GuiScreenType::VellorResult) {
            LookAtResult();
        } else if (Shown() == GuiScreenType::Gallery) {
            Wait(Choosing);
            if (GuiPopupManager::Instance()->IsAnyPopupShowing()) continue;
            if (pictures >= mostPictures) return;
            ChoosePicture();
        } else {
            driver.Wait(6); // who gives the phone its time, while the program starts
        }
    }
}

// In large steps, since nobody moves.
void Person::Wait(float seconds) {
    float step = hand == Hand::Drags ? 0.1f : 0.5f;
    for (; seconds > step; seconds -= step) Scene::Step(step);
    if (hand == Hand::Drags)
        driver.Wait(static_cast<int>(seconds * 60 + 0.5f));
    else
        Scene::Step(seconds);
}

void Person::Tell(const std::string& event) const {
    if (std::getenv("HOUR")) std::printf("%5.1f min  %4d pieces  %s\n", Minute(), pieces, event.c_str());
}

void Person::Enjoy(const std::string& event) {
    pleasures++;
    Tell(event);
}

void Person::MindPopup() {
    auto type = GuiPopupManager::Instance()->ActivePopup()->PopupType();
    popups |= 1u << static_cast<int>(type);
    if (type == GuiPopupType::Achievements) {
        rewards++;
        Enjoy("reward");
    } else {
        Tell(std::string("reads ") + NameOf(type));
    }
    Wait(Reading);
    if (type == GuiPopupType::BoosterTutorial)
        driver.Tap("Main/Screens/Gameplay/HelpButton");
    else
        driver.Order("back");
    Wait(0.7f);
}

void Person::LookAtResult() {
    Wait(Reading);
    driver.Order("back");
}

static bool IsFinished(const std::string& name) {
    auto record = Artwork(name).GetValue<SerializedStateData>();
    return record && record->isCompleted;
}

// The place of the first one that he sees and hasn't finished, row by row.
static std::optional<Vector2> FindUnfinished() {
    std::optional<Vector2> found;
    for (const auto& card : Scene::FindAll<PreviewButtonNew>()) {
        Vector2 place = (RectOf(*card).WorldCorners()[0] + RectOf(*card).WorldCorners()[2]) / 2.0f;
        if (std::abs(place.y) > 500 || IsFinished(card->Owner().Name())) continue;
        if (!found || place.y > found->y + 1 || (place.y > found->y - 1 && place.x < found->x)) found = place;
    }
    return found;
}

void Person::ChoosePicture() {
    auto grid = Scene::Find("Main/Screens/Gallery/Categories/Frame/First")->GetComponent<DynamicScroll>();
    while (!GuiPopupManager::Instance()->IsAnyPopupShowing()) {
        if (auto place = FindUnfinished()) {
            driver.Tap(GuiScreenManager::Instance()->WorldCamera()->WorldToScreen({*place, 0}));
            Wait(2);
            if (auto data = GameController::Instance()->GetData()) Tell("begins " + data->Name());
            return;
        }
        float offset = grid->Offset();
        driver.Order("wheel 540 700 -2");
        Wait(Scrolling);
        hasFinishedAll = grid->Offset() < offset + 1;
        if (hasFinishedAll) return Tell("has finished all");
    }
}

void Person::Play(Gameplay& screen) {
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
    auto nearer =
        std::count_if(open.begin(), open.end(), [&](const auto& other) { return distance(*other) < distance(piece); });
    Wait(Glance + GlanceAtNearer * static_cast<float>(nearer) + HandTime - Drag / 60.0f);
    if (++searches % Distraction == 0) Wait(5.0f * static_cast<float>(1 + searches / Distraction % 3));
    if (!tray.SelectedPolygon()) return; // Spark was quicker
    if (!screen.PolygonVisibleArea().Contains(screen.ActivePolygonPosition())) {
        driver.Tap("Main/Screens/Gameplay/Unzoom");
        Wait(1);
        if (!tray.SelectedPolygon()) return;
    }
    lastPlace = screen.ActivePolygonPosition();
    PlacePiece(screen);
}

void Person::PlacePiece(Gameplay& screen) {
    if (hand == Hand::Drags) return driver.DragPiece(Drag - 8);
    Wait(Drag / 60.0f);
    auto polygon = screen.PolygonsScrollView().SelectedPolygon();
    if (!polygon) return;
    auto piece = polygon->PolygonData();
    Level::Current().Take(*piece);
    Level::Current().Place(*piece);
}

}

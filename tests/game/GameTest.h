#pragma once

#include <gtest/gtest.h>
#include <iostream>

#include "engine/assets/Template.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/app/Driver.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/player/StorageManager.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/GameStatistics.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/engine/graphics/Look.h"
#include "tests/game/board/SamplePicture.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

// The game's own scene behind the loader's picture, played by a driver. Nothing is drawn until a test asks for a
// picture; run with SHOTS=FOLDER to look at them.
struct GameTest : testing::Test {
    enum class Player { Experienced, New };

    explicit GameTest(Player player = Player::Experienced) {
        using namespace Engine;
        driver.emplace(std::cout);
        Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.5f});
        Template::LoadScene("Scenes/Stage");
        auto& game = GameStats();
        game.IsPolygonPlaceTutorialCompleted = game.IsZoomTutorialCompleted = game.IsBoosterTutorialCompleted =
            player == Player::Experienced;
        GalleryManager::Instance()->Initialize();
        AchievementsManager::Instance()->Initialize();
        Step(2);
    }
    ~GameTest() override {
        Engine::Scene::Clear();
        driver.reset();
        // What still waits to be written in the background is older than this, so the folder stays as it is.
        GameFramework::Core::StorageManager::Instance().Save();
    }

    static void Step(int frames = 1) { driver->Wait(frames); }
    static void Wait(float seconds) { Step(static_cast<int>(seconds * 60)); }
    // So many frames at most.
    template <class Condition> static bool WaitFor(Condition condition, int frames = 600) {
        for (; frames > 0 && !condition(); frames--) Step();
        return condition();
    }
    // A place on the screen, or an object by its name or path.
    template <class Target> static void Tap(const Target& target) { driver->Tap(target); }
    static void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames) { driver->Drag(from, to, frames); }
    // One of several fingers, which is down already and stays down.
    static void Move(int finger, Engine::Vector2 from, Engine::Vector2 to, int frames) {
        for (int i = 1; i <= frames; i++) {
            Engine::Input::Move(finger, from + (to - from) * (float(i) / float(frames)));
            Step();
        }
    }
    static void Shoot(const std::string& name) {
        if (const char* shots = std::getenv("SHOTS"))
            driver->Order("screenshot " + std::string(shots) + "/" + name + ".png");
    }
    static Engine::Vector2 ScreenOf(Engine::Vector2 world) {
        return GuiScreenManager::Instance()->WorldCamera()->WorldToScreen({world, 0});
    }
    static bool IsShown(GuiScreenType type) {
        return GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(type);
    }

    // Opens a picture and waits until its pieces lie in the tray, or until its result when none is missing.
    static void Play(const std::string& name) {
        for (auto type : {CollectionType::Category, CollectionType::Tutorial})
            for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(type))
                if (picture.artwork->Name() == name) return Play(picture, picture.GetValue<SerializedStateData>());
        FAIL() << "no picture " << name;
    }
    static void Play(const GalleryArtwork& picture, std::shared_ptr<SerializedStateData> record) {
        Open(picture, record);
        WaitFor([] {
            auto screen = GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>();
            return IsShown(GuiScreenType::VellorResult) || (screen && screen->PolygonsScrollView().IsScrollShown());
        });
    }
    static void Open(const GalleryArtwork& picture, std::shared_ptr<SerializedStateData> record) {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        GameController::Instance()->Initialize(std::make_shared<GameplayData>(GameplayData{picture, record}),
            [] { GuiScreenManager::Instance()->ChangeTo(GuiScreenType::VellorGameplay); });
    }
    // A small picture of three layers, of which so many pieces are missing.
    void PlaySample(std::vector<int> missing) {
        MakeSample(std::move(missing));
        Play(sample, sampleRecord);
    }
    void MakeSample(std::vector<int> missing) {
        if (!sample.artwork) {
            sample.artwork = std::make_shared<Artwork>("Sample");
            sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(32)));
        }
        sampleRecord = SerializedStateData::Create(*sample.artwork);
        const auto& normals = sample.GetValue<MeshData>()->Mesh()->Normals();
        for (std::size_t piece = 0; piece < sampleRecord->Progress.size(); piece++)
            sampleRecord->Progress[piece] = missing[static_cast<int>(normals[piece * 3].y)]-- > 0 ? 0.0f : 1.0f;
    }
    static Gameplay& Screen() { return *GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>(); }
    static Puzzle& Board() { return GameController::Instance()->Puzzle(); }
    // Drags the current piece to its place, as a player does.
    static void PlaceCurrent(int frames = 14) { driver->DragPiece(frames); }

    static inline std::optional<Driver> driver;
    GalleryArtwork sample;
    std::shared_ptr<SerializedStateData> sampleRecord;
    TemporaryFolder folder;
};

}

#pragma once

#include "engine/assets/Template.h"
#include "engine/device/Application.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/player/StorageManager.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "tests/engine/ui/Interface.h"
#include "tests/game/board/SamplePicture.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

// The game's own scene with a player who has done the tutorials. Run with SHOTS=FOLDER to look at it.
struct LevelTest : testing::Test {
    explicit LevelTest(bool knowsTutorials = true, Engine::Vector2 screenSize = {1080, 1920}) {
        using namespace Engine;
        Application::SetDataFolder(folder);
        Window::Open({.isOffscreen = true, .screenSize = screenSize, .scale = 0.5f});
        Graphics::SetDrawsFrames(false);
        Template::LoadScene("Scenes/Stage");
        auto& game = StatsManager::Instance()->GameStats();
        game.IsPolygonPlaceTutorialCompleted = game.IsZoomTutorialCompleted = game.IsBoosterTutorialCompleted =
            knowsTutorials;
        GalleryManager::Instance()->Initialize();
        AchievementsManager::Instance()->Initialize();
        Step(2);
    }
    ~LevelTest() override {
        Engine::Scene::Clear();
        // What still waits to be written in the background is older than this, so the folder stays as it is.
        GameFramework::Core::StorageManager::Instance().Save();
        std::filesystem::remove_all(folder);
    }

    static void Step(int frames = 1) {
        for (int i = 0; i < frames; i++) Engine::Scene::Step(1 / 60.0f);
    }
    static void Shoot(const std::string& name) {
        const char* shots = std::getenv("SHOTS");
        if (!shots) return;
        Engine::Graphics::DrawFrame();
        Engine::Files::WriteSafely(
            std::string(shots) + "/" + name + ".png", Engine::Graphics::Screenshot()->EncodePng());
    }
    static Engine::Vector2 ScreenOf(Engine::Vector2 world) {
        return GuiScreenManager::Instance()->WorldCamera()->WorldToScreen({world, 0});
    }

    void Play(const std::string& name) {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        for (auto type : {CollectionType::Category, CollectionType::Tutorial})
            for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(type))
                if (picture.artwork->Name() == name) {
                    auto data =
                        std::make_shared<GameplayData>(GameplayData{picture, picture.GetValue<SerializedStateData>()});
                    return GameController::Instance()->Initialize(
                        data, [] { GuiScreenManager::Instance()->Show(GuiScreenType::VellorGameplay); });
                }
        FAIL() << "no picture " << name;
    }
    // A small picture of three layers, of which so many pieces are missing.
    void PlaySample(std::vector<int> missing) {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        if (!sample.artwork) {
            sample.artwork = std::make_shared<Artwork>("Sample");
            sample.artwork->AddValue(std::make_shared<MeshData>(MakeSamplePicture(32)));
        }
        sampleRecord = SerializedStateData::Create(*sample.artwork);
        const auto& normals = sample.GetValue<MeshData>()->Mesh()->Normals();
        for (std::size_t piece = 0; piece < sampleRecord->Progress.size(); piece++)
            sampleRecord->Progress[piece] = missing[static_cast<int>(normals[piece * 3].y)]-- > 0 ? 0.0f : 1.0f;
        ReopenSample();
    }
    void ReopenSample() {
        GameController::Instance()->Initialize(std::make_shared<GameplayData>(GameplayData{sample, sampleRecord}),
            [] { GuiScreenManager::Instance()->Show(GuiScreenType::VellorGameplay); });
    }
    static bool IsShown(GuiScreenType type) {
        return GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(type);
    }
    template <class Condition> static bool WaitFor(Condition condition, int frames) {
        for (; frames > 0 && !condition(); frames--) Step();
        return condition();
    }
    static Gameplay& Screen() { return *GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>(); }

    // Drags the current piece to its place, as a player does.
    static void PlaceCurrent(int frames = 14) {
        using namespace Engine;
        auto& tray = Screen().PolygonsScrollView();
        auto piece = tray.SelectedPolygon();
        ASSERT_TRUE(piece);
        Vector2 from = ScreenOf(tray.CurrentItemPosition()),
                to = ScreenOf(GameController::Instance()->Puzzle().GetWorldIncenter(piece->Idx()) - Vector2(0, 150));
        Input::Press(0, from);
        Step(2);
        // Up and out of the tray first.
        for (int i = 1; i <= 4; i++) Input::Move(0, from + Vector2(0, 25 * i)), Step();
        for (int i = 1; i <= frames; i++)
            Input::Move(0,
                from + Vector2(0, 100) +
                    (to - from - Vector2(0, 100)) * (static_cast<float>(i) / static_cast<float>(frames))),
                Step();
        Step(2);
        Input::Release(0, to);
        Step();
    }

    GalleryArtwork sample;
    std::shared_ptr<SerializedStateData> sampleRecord;
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("level" + std::to_string(getpid()));
};

}

// Kills the game at random moments, again and again on one data folder, and counts what is lost of the player's doings:
// kills [TIMES [SEED]]. Each run plays on where the one before was ended.
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <random>
#include <sstream>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "game/app/Driver.h"
#include "game/app/Program.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/GameStatistics.h"
#include "ui/screens/GuiScreenManager.h"

using namespace Game;

// What a player has done, and would miss. Nothing of it ever becomes less.
struct Doings {
    int pieces = 0, countedPieces = 0, pictures = 0, countedPictures = 0;
};
static constexpr struct {
    const char* name;
    int Doings::*count;
} Names[] = {{"pieces", &Doings::pieces}, {"counted pieces", &Doings::countedPieces}, {"pictures", &Doings::pictures},
    {"counted pictures", &Doings::countedPictures}};

// Seen by the game that is killed and by the one that kills.
struct Shared {
    Doings done;
    std::atomic<bool> isPlaying = false; // a piece has been placed
    std::atomic<int> losses = 0;
};

static Doings Look() {
    Doings doings;
    for (auto type : {CollectionType::Category, CollectionType::Tutorial})
        for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(type))
            if (auto record = picture.GetValue<SerializedStateData>()) {
                for (float piece : record->Progress) doings.pieces += piece > 0;
                doings.pictures += record->isCompleted;
            }
    for (const auto& achievement : AchievementsManager::Instance()->AchievementDatas())
        if (achievement->CachedAchievement().category == AchievementCategory::Polygon)
            doings.countedPieces = achievement->CurrentProgress();
    doings.countedPictures = GameStats().CompletedArtworks();
    return doings;
}

static void OpenNextPicture() {
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category)) {
        auto record = picture.GetValue<SerializedStateData>();
        if (record && record->isCompleted) continue;
        return VelloraGalleryScreen::Play(std::make_shared<GameplayData>(GameplayData{picture, record}));
    }
}

// Plays until somebody ends it.
[[noreturn]] static void Play(Shared& shared) {
    std::ostringstream unheard;
    Driver driver(unheard);
    driver.SetSpeed(10); // only pieces are placed at a player's pace
    driver.SetSteady(false);
    Engine::Log::KeepIn(Engine::Application::DataFolder() / "log.txt");
    if (!Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.1f})) _exit(1);
    auto screen = [] { return GuiScreenManager::Instance()->ActiveScreen(); };
    while (!GuiScreenManager::InstanceIfExist() || !screen()) driver.Wait(1);
    // Only fingers can follow these.
    GameStats().IsZoomTutorialCompleted = GameStats().IsBoosterTutorialCompleted = true;
    Doings found = Look();
    for (const auto& [name, count] : Names) {
        if (found.*count >= shared.done.*count) continue;
        std::printf("%d %s lost of %d\n", shared.done.*count - found.*count, name, shared.done.*count);
        std::fflush(stdout);
        shared.losses++;
    }
    while (true) {
        shared.done = Look();
        if (shared.done.pieces > found.pieces) shared.isPlaying = true;
        bool isPlayed = screen() && screen()->ScreenType() == GuiScreenType::VellorGameplay;
        driver.SetSpeed(isPlayed ? 1 : 10);
        try {
            if (isPlayed && driver.PlaceNextPiece(3)) continue;
        } catch (const Engine::Error&) {
            // Something else is up, such as a tutorial.
        }
        std::istringstream back("back");
        if (screen() && screen()->ScreenType() == GuiScreenType::Gallery)
            OpenNextPicture();
        else
            driver.Run(back);
        driver.Wait(60);
    }
}

int main(int count, char** arguments) {
    int times = count > 1 ? std::atoi(arguments[1]) : 100;
    if (times <= 0) {
        std::puts("kills [TIMES [SEED]]");
        return 2;
    }
    std::mt19937 random(count > 2 ? std::atoi(arguments[2]) : 1);
    auto folder = std::filesystem::temp_directory_path() / ("kills" + std::to_string(getpid()));
    Engine::Application::SetDataFolder(folder);
    void* memory = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& shared = *new (memory) Shared;
    for (int i = 0; i < times; i++) {
        shared.isPlaying = false;
        pid_t game = fork();
        if (game == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL); // else it would play on when this is stopped
            Play(shared);
        }
        // Every tenth game doesn't even get as far as playing.
        while (i % 10 && !shared.isPlaying && waitpid(game, nullptr, WNOHANG) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 1500000));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
    }
    std::printf("%d kills, %d losses; %d pieces and %d pictures were done.\n", times, shared.losses.load(),
        shared.done.pieces, shared.done.pictures);
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return shared.losses ? 1 : 0;
}

#include <csignal>
#include <gtest/gtest.h>
#include <iostream>
#include <sstream>
#include <sys/wait.h>
#include <thread>

#include "engine/device/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "framework/general/storage/CustomPreferences.h"
#include "game/app/Driver.h"
#include "game/app/NotificationsManager.h"
#include "game/app/Program.h"
#include "game/pictures/Artwork.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/player/StorageManager.h"
#include "game/player/achievements/AchievementsManager.h"
#include "phone/Notifications.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "ui/screens/GuiScreenManager.h"

using namespace Game;
using Engine::DateTime;

namespace {

enum Outcome { Wrong, StillRunning, HasQuit };

// Starts the whole game in a process of its own, like a player.
Outcome Play(const std::string& orders) {
    pid_t player = fork();
    if (player == 0) {
        std::istringstream text(orders);
        Driver driver(std::cout);
        bool isGood =
            Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f}) && driver.Run(text);
        std::cout.flush();
        _exit(!isGood ? Wrong : driver.HasQuit() ? HasQuit : StillRunning);
    }
    int status = 0;
    waitpid(player, &status, 0);
    return WIFEXITED(status) ? static_cast<Outcome>(WEXITSTATUS(status)) : Wrong;
}

const std::string ExpectGallery = "expect Main/Screens/Gallery.VelloraGalleryScreen.screenType 1\n";

}

TEST(ApplicationTest, TheFirstPictureLeadsToTheGalleryWhereLaterStartsBegin) {
    TemporaryFolder folder;
    EXPECT_EQ(Play("wait 200\nplace 100 10\nwait 800\nback\nwait 200\n" + ExpectGallery + "quit"), HasQuit);
    Engine::Preferences::Reload();
    EXPECT_EQ(Engine::Preferences::GetInt("group_numer", -1), 0);
    EXPECT_EQ(Engine::Preferences::GetInt("completed_artworks"), 1);

    // Back has to be pressed twice, soon after each other.
    EXPECT_EQ(Play("wait 200\n" + ExpectGallery + "back\nwait 150\nback"), StillRunning);
    EXPECT_EQ(Play("wait 200\nback\nwait 90\nback"), HasQuit);
    // Whoever goes elsewhere in between is asked again.
    const std::string openSettings = "tap Main/Screens/Gallery/Categories/Frame/BelowHeader/Tags/Settings\nwait 40\n";
    EXPECT_EQ(Play("wait 200\nback\n" + openSettings + "back\nwait 40\nback"), StillRunning);
    // Impatient presses all mean the screen that is going, and nobody reads a question between two of them.
    for (int pause : {6, 12, 24}) {
        std::string presses = "wait 200\n" + openSettings;
        for (int press = 0; press < 8; press++) presses += "back\nwait " + std::to_string(pause) + "\n";
        EXPECT_EQ(Play(presses), StillRunning) << pause;
    }

    // Whoever has left hears of the pictures to come, and of none when he is back.
    auto scheduled = Phone::Notifications::All();
    ASSERT_EQ(scheduled.size(), 7u);
    EXPECT_EQ(scheduled.front().fireDate, "12/25/2026 10:00:00");
    EXPECT_EQ(scheduled.back().fireDate, "12/31/2026 10:00:00");
    EXPECT_EQ(Play("wait 200\nfocus off\nfocus on\nwait 2"), StillRunning); // within one frame
    EXPECT_TRUE(Phone::Notifications::All().empty());
}

TEST(ApplicationTest, PlacedPiecesOutliveEveryStart) {
    TemporaryFolder folder;
    EXPECT_EQ(Play("wait 200\nplace 5 10\nkill"), Wrong);
    for (int start = 0; start < 2; start++) {
        auto& store = GameFramework::Core::StorageManager::Instance();
        store.Load();
        auto gem = store.LoadValue<SerializedStateData>(store.HashOf("Gem"));
        ASSERT_TRUE(gem);
        EXPECT_EQ(gem->History.size(), 5u) << start;
        EXPECT_EQ(Play("wait 200\nquit"), HasQuit);
    }
}

// He may never come back.
TEST(ApplicationTest, WhoeverGoesToAnotherWindowFindsEverythingSaved) {
    TemporaryFolder folder;
    pid_t player = fork();
    if (player == 0) {
        Driver driver(std::cout);
        if (!Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f})) _exit(Wrong);
        driver.Wait(200);
        auto& store = GameFramework::Core::StorageManager::Instance();
        store.AddValue(std::make_shared<AchievementSerializableData>(), 7);
        driver.Order("focus off");
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        std::raise(SIGKILL);
    }
    waitpid(player, nullptr, 0);
    auto& store = GameFramework::Core::StorageManager::Instance();
    store.Load();
    EXPECT_TRUE(store.LoadValue<AchievementSerializableData>(7));
}

TEST(ApplicationTest, APieceThatIsDroppedInTheFrameOfBackIsPlaced) {
    TemporaryFolder folder;
    Engine::Preferences::SetInt("is_polygon_place_tutorial_completed", 1);
    Engine::Preferences::SetInt("is_zoom_tutorial_completed", 1);
    Engine::Preferences::Save();
    pid_t player = fork();
    if (player == 0) {
        Driver driver(std::cout);
        if (!Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f})) _exit(Wrong);
        std::istringstream orders("wait 200\ntap 800 1000\nwait 300\ndown 540 190\nmove 540 600 10");
        if (!driver.Run(orders)) _exit(Wrong);
        auto screens = GuiScreenManager::Instance();
        auto place =
            screens->WorldCamera()->WorldToScreen({screens->ActiveScreen().As<Gameplay>()->ActivePolygonPosition(), 0});
        auto record = GameController::Instance()->GetData()->ArtworkStateData;
        Engine::Input::Move(Engine::Input::MouseFinger, place);
        Engine::Input::Release(Engine::Input::MouseFinger, place);
        driver.Order("back");
        driver.Wait(60);
        bool hasLeft = screens->IsActiveScreensContainsScreenWithType(GuiScreenType::Gallery);
        _exit(hasLeft && record->History.size() == 1 ? StillRunning : Wrong);
    }
    int status = 0;
    waitpid(player, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), StillRunning);
}

TEST(ApplicationTest, EveryDayOnWhichTheGameIsThereCounts) {
    TemporaryFolder folder;
    auto days = [] {
        auto& store = GameFramework::Core::StorageManager::Instance();
        store.Load();
        auto record = store.LoadValue<AchievementSerializableData>(store.HashOf("Days"));
        return record ? record->progress : 0;
    };
    EXPECT_EQ(Play("wait 200\nquit"), HasQuit);
    EXPECT_EQ(days(), 0);
    // The window stays open over three nights, and on one of the days nobody touches it.
    EXPECT_EQ(Play("wait 200\nbackground 80000\nwait 30\ntap 5 5\nbackground 80000\nwait 30\n"
                   "background 80000\nwait 30\ntap 5 5\nkill"),
        Wrong);
    EXPECT_EQ(days(), 2);
    // A start with a wrong clock stops no day for long.
    Engine::Preferences::Reload();
    for (const char* key : {"last_open_date", "last_active_day"})
        Modules::General::CustomPreferences::SetDateTime(key, DateTime(2040, 1, 1), true);
    EXPECT_EQ(Play("wait 200\nbackground 86400\nwait 30\ntap 5 5\nkill"), Wrong);
    EXPECT_EQ(days(), 3);
}

TEST(ApplicationTest, ADamagedCollectionIsMissedAlone) {
    TemporaryFolder folder;
    auto whole = Engine::Application::AssetsFolder(), damaged = folder.Path() / "assets";
    for (const char* file : {"All", "Animals", "Gallery"}) {
        std::filesystem::remove_all(damaged);
        std::filesystem::copy(whole, damaged, std::filesystem::copy_options::recursive);
        std::filesystem::resize_file(damaged / "Resources/Collections" / (file + std::string(".json")), 60);
        Engine::Application::SetAssetsFolder(damaged);
        Engine::Preferences::SetInt("is_polygon_place_tutorial_completed", 1);
        Engine::Preferences::Save();
        bool isGone = std::string(file) == "Gallery";
        EXPECT_EQ(Play(isGone ? "wait 200\npress Close" : "wait 200\ntap Garden\nwait 60\n" + ExpectGallery),
            isGone ? HasQuit : StillRunning)
            << file;
    }
    Engine::Application::SetAssetsFolder(whole);
}

TEST(ApplicationTest, ThePlayerHearsOnceThatTheDiskRefuses) {
    const struct {
        const char *obstacle, *answer; // a folder of this name is in the way of reading the record, or of writing it
    } cases[] = {{"Storage.sav", "press Play on"}, {"Storage.sav.new", "press OK"}};
    for (const auto& [obstacle, answer] : cases) {
        TemporaryFolder folder;
        Engine::Files::CreateFolder(folder.Path() / obstacle);
        std::string evening = std::string("wait 200\n") + answer + "\nplace 2 10\nwait 60\n";
        EXPECT_EQ(Play(evening), StillRunning) << obstacle;
        EXPECT_EQ(Play(evening + answer), Wrong) << obstacle;
    }
}

TEST(ApplicationTest, WhoseProgressCantBeReadMayCloseTheGameAtOnce) {
    TemporaryFolder folder;
    Engine::Files::CreateFolder(folder.Path() / "Storage.sav");
    EXPECT_EQ(Play("wait 200\npress Close the game"), HasQuit);
}

TEST(ApplicationTest, NobodyLosesHisEveningToAFullDiskUnwarned) {
    const struct {
        const char* answer;
        Outcome outcome;
    } cases[] = {{"", StillRunning}, {"press Stay\nwait 5\nquit", StillRunning}, {"quit", StillRunning},
        {"press Leave", HasQuit}};
    for (const auto& each : cases) {
        TemporaryFolder folder;
        Engine::Files::CreateFolder(folder.Path() / "Storage.sav.new"); // in the way of writing the record
        std::string evening = "wait 200\npress OK\nplace 2 10\nwait 60\nquit\nwait 5\n";
        EXPECT_EQ(Play(evening + each.answer), each.outcome) << each.answer;
    }
}

TEST(ApplicationTest, WithoutTheFirstPictureThereIsTheGallery) {
    TemporaryFolder folder;
    auto whole = Engine::Application::AssetsFolder(), damaged = folder.Path() / "assets";
    std::filesystem::copy(whole, damaged, std::filesystem::copy_options::recursive);
    std::filesystem::resize_file(damaged / "Resources/Pictures/Tutorial/Gem.mesh", 60);
    Engine::Application::SetAssetsFolder(damaged);
    EXPECT_EQ(Play("wait 200\n" + ExpectGallery), StillRunning);
    Engine::Application::SetAssetsFolder(whole);
}

TEST(ApplicationTest, WhoeverHasHadHisLessonsKeepsWhatHeMadeThere) {
    TemporaryFolder folder;
    EXPECT_EQ(Play("wait 200\nplace 100 10\nwait 100\nquit"), HasQuit);
    auto preferences = folder.Path() / "preferences.json", aside = folder.Path() / "aside";
    std::filesystem::rename(preferences, aside);
    Engine::Files::CreateFolder(preferences); // nobody can read that
    std::filesystem::remove(folder.Path() / "preferences.json.previous");
    EXPECT_EQ(Play("wait 200\npress Play on\nwait 60\n" + ExpectGallery + "quit"), HasQuit);
    auto& store = GameFramework::Core::StorageManager::Instance();
    store.Load();
    EXPECT_TRUE(store.LoadValue<SerializedStateData>(store.HashOf("Gem"))->isCompleted);

    // The number for advertisers is nothing that a player has to hear of.
    std::filesystem::remove_all(preferences);
    std::filesystem::rename(aside, preferences);
    std::filesystem::remove(folder.Path() / "advertising");
    Engine::Files::CreateFolder(folder.Path() / "advertising");
    EXPECT_EQ(Play("wait 200\npress Play on"), Wrong);
}

// Wherever it was shared from.
TEST(ApplicationTest, ASharedPictureIsSquareAndBearsItsName) {
    TemporaryFolder folder;
    const std::string finish = "wait 200\nplace 100 10\nwait 800\n", goToGallery = "back\nwait 200\n",
                      closeAchievement = "back\nwait 60\n";
    ASSERT_EQ(Play(finish +
                  "tap Main/Screens/Result/Buttons/Share\nwait 90\n"
                  "tap Main/Screens/Result/Buttons/Instagram\nwait 60\n" +
                  goToGallery + closeAchievement +
                  "tap Main/Screens/Gallery/Footer/MyWorks\nwait 60\ntap Gem\nwait 60\n"
                  "tap Main/Popups/PreviewArtwork/Card/Share\nwait 60"),
        StillRunning);
    EXPECT_EQ(Engine::Files::List(folder.Path() / "shared").size(), 2u) << "Instagram takes what has been saved";
    Engine::Texture shared[2] = {{1, 1}, {1, 1}};
    const char* names[] = {"Gem.png", "Gem 2.png"};
    for (int i : {0, 1}) ASSERT_TRUE(shared[i].Decode(Engine::Files::Read(folder.Path() / "shared/Facets" / names[i])));
    const Engine::Color32 paper = shared[0].Pixel(50, 540);
    for (int x : {112, 540, 967}) { // up to its corners
        EXPECT_NE(shared[0].Pixel(x, x), paper) << x;
        EXPECT_EQ(shared[1].Pixel(x, x), shared[0].Pixel(x, x)) << x;
    }
}

TEST(ApplicationTest, AKillAfterAPictureLeavesItsCounters) {
    TemporaryFolder folder;
    EXPECT_EQ(Play("wait 200\nplace 100 10\nwait 100\nkill"), Wrong);
    Engine::Preferences::Reload();
    EXPECT_EQ(Engine::Preferences::GetInt("completed_artworks"), 1);
    EXPECT_EQ(Engine::Preferences::GetInt("is_polygon_place_tutorial_completed"), 1);
}

TEST(NotificationsManagerTest, ReachPlayersByDay) {
    auto verified = [](int day, int hour, int minute) {
        return NotificationsManager::VerifyDate(DateTime(2026, 12, day, hour, minute, 0));
    };
    EXPECT_EQ(verified(30, 9, 59), DateTime(2026, 12, 30, 10, 0, 0));
    EXPECT_EQ(verified(30, 22, 59), DateTime(2026, 12, 30, 22, 59, 0));
    EXPECT_EQ(verified(31, 23, 0), DateTime(2027, 1, 1, 10, 0, 0));
}

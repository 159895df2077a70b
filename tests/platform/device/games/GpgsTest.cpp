#include <future>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/device/Reachability.h"
#include "phone/Plugin.h"
#include "platform/device/games/GpgsManager.h"
#include "platform/device/games/SavedGamesGpgs.h"
#include "platform/device/games/SocialGpgs.h"
#include "tests/LastWish.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General;
using Engine::Social::TimeScope;

namespace {

// A phone whose player is known to the network.
struct GpgsTest : testing::Test {
    TemporaryFolder folder;
    std::string sent;
    GpgsTest() {
        using std::string;
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        const string games = "ZkSocialGPGS", player = "com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS";
        Phone::Java::Offer(player, "ZkLocalUserGPGSIsAuthenticated", [] { return true; });
        Phone::Java::Offer(player, "ZkLocalUserGPGSAuthenticate",
            [](Phone::Plugin::Callback answer) { Phone::Plugin::Answer(answer, {true}); });
        Phone::Java::Offer(
            player, "ZkLocalUserGPGSGetCurrentPlayerJSON", [] { return string(R"({"id":"7","displayName":"Ada"})"); });
        Phone::Plugin::Offer(games, "ZkSocialGPGSHasPermission", [](int) { return true; });
        Phone::Plugin::Offer(games, "ZkSocialGPGSUnlockAchievement", [this](string id, Phone::Plugin::Callback answer) {
            sent += "unlock " + id + " ";
            Phone::Plugin::Answer(answer, {true});
        });
        Phone::Plugin::Offer(games, "ZkSocialGPGSLoadAchievements", [](Phone::Plugin::Callback answer) {
            Phone::Plugin::Answer(answer,
                {string(
                    R"([{"id":"a","name":"Fox","state":0},{"id":"b","type":1,"state":1,"currentSteps":3,"totalSteps":4}])")});
        });
        Phone::Plugin::Offer(games, "ZkSocialGPGSLoadScores",
            [this](string id, int type, int span, int rows, Phone::Plugin::Callback answer) {
                sent += "scores " + id + std::to_string(type) + std::to_string(span) + " " + std::to_string(rows) + " ";
                Phone::Plugin::Answer(
                    answer, {type == 0 ? string(R"({"score":5,"rank":9})") : string(R"([{"score":9},{"score":8}])")});
            });
    }
    std::string Take() { return std::exchange(sent, {}); }
};

TEST_F(GpgsTest, KnowsThePlayerAndUnlocksWholeAchievementsOnly) {
    EXPECT_FALSE(GpgsManager::IsGpgsAvailable());
    auto social = GpgsManager::SocialGpgs();
    std::atomic<int> answers = 0; // on two threads
    Engine::Social::Answer count = [&](bool isDone) { answers += isDone ? 10 : 1; };
    GpgsManager::LocalUserGpgs()->Authenticate(count);
    social->ReportProgress("a", 99.9, count);
    social->ReportProgress("a", 100, count);
    std::vector<std::shared_ptr<Engine::Social::IAchievement>> achievements;
    social->LoadAchievements([&](auto loaded) { achievements = loaded; });
    Phone::Plugin::Flush();
    EXPECT_EQ(GpgsManager::LocalUserGpgs()->UserName(), "Ada");
    EXPECT_EQ(answers, 21);
    EXPECT_EQ(Take(), "unlock a ");
    ASSERT_EQ(achievements.size(), 2u);
    EXPECT_TRUE(achievements[0]->Completed());
    EXPECT_EQ(achievements[1]->PercentCompleted(), 75);
    EXPECT_THROW(achievements[1]->ReportProgress(count), Engine::NotImplementedError);
    EXPECT_EQ(social->GetServerAuthCode(), "");
}

TEST_F(GpgsTest, ALeaderboardBringsItsListAndThePlayersOwnScore) {
    auto social = GpgsManager::SocialGpgs();
    social->SetLeaderboardConfiguration({LeaderboardType::Top, TimeScope::Week, 10});
    auto board = social->CreateLeaderboard();
    board->SetId("weekly");
    bool isDone = false;
    std::promise<void> answer; // the network takes its time
    Phone::Plugin::Post([&] { answer.get_future().wait(); });
    board->LoadScores([&](bool value) { isDone = value; });
    EXPECT_TRUE(social->GetLoading(*board));
    answer.set_value();
    Phone::Plugin::Flush();
    Phone::Plugin::Flush();
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(board->Loading());
    EXPECT_EQ(board->GetScores().size(), 2u);
    EXPECT_EQ(board->LocalUserScore()->Rank(), 9);
    EXPECT_EQ(Take(), "scores weekly21 25 scores weekly01 -1 ");
    // Somebody else has asked as well.
    std::string heard;
    answer = {};
    Phone::Plugin::Post([&] { answer.get_future().wait(); });
    for (int i = 0; i < 2; i++)
        board->LoadScores([&](bool) { heard += board->Loading() ? "still loading " : "loaded "; });
    answer.set_value();
    for (int i = 0; i < 2; i++) Phone::Plugin::Flush();
    EXPECT_EQ(heard, "still loading loaded ");
}

TEST_F(GpgsTest, ValuesTravelThroughTheCloud) {
    auto saved = GpgsManager::SavedGamesGpgs();
    std::string heard;
    saved->OnProgressSaved += [&](bool isSaved) { heard += isSaved ? "saved " : "lost "; };
    saved->OnProgressLoad += [&](bool hasValues) { heard += hasValues ? "loaded " : "empty "; };
    saved->SetInt("level", 3, true); // only in memory yet
    saved->Initialize();
    saved->LoadGameProgress();
    Phone::Plugin::Flush();
    EXPECT_FALSE(saved->HasKey("level"));
    EXPECT_FALSE(saved->IsLoaded());
    saved->SetInt("level", 3, false);
    saved->SetString("name", "Ada", false);
    saved->SetDateTime("day", DateTime(2026, 12, 24), true);
    Phone::Plugin::Flush();
    saved->SetInt("level", 4, false);
    saved->LoadGameProgress();
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, "empty saved loaded ");
    EXPECT_EQ(saved->GetInt("level", 0), 3);
    EXPECT_EQ(saved->GetDouble("level", 0), 3.0);
    EXPECT_EQ(saved->GetString("level", ""), "3");
    EXPECT_TRUE(saved->GetBool("name", true));
    EXPECT_EQ(saved->GetInt("name", 5), 5);
    EXPECT_EQ(saved->GetDateTime("day", {}), DateTime(2026, 12, 24));
    EXPECT_EQ(saved->GetDateTime("name", DateTime(2027, 1, 1)), DateTime(2027, 1, 1));
    EXPECT_THROW(saved->GetDateTime("level", {}), Engine::InvalidCastError);
    EXPECT_THROW(saved->GetInt("day", 5), Engine::InvalidCastError);
}

// A cloud that can fail: then it takes nothing and brings nothing.
struct SavedGamesTest : GpgsTest {
    std::atomic<bool> isBroken = false; // the plug-in's thread asks it too
    std::string cloud;
    Phone::Plugin::Callback onSaved, onLoaded;
    std::shared_ptr<Gpgs::SavedGamesGpgs> saved = std::make_shared<Gpgs::SavedGamesGpgs>(GpgsManager::SocialGpgs());
    SavedGamesTest() {
        const std::string games = "com.zklibset.ZkSocialGPGS.ZkSavedGamesGPGS";
        Phone::Java::Offer(games, "ZkSavedGamesGPGSSetCallbacks",
            [this](Phone::Plugin::Callback first, Phone::Plugin::Callback second) {
                onSaved = first;
                onLoaded = second;
            });
        Phone::Java::Offer(games, "ZkSavedGamesGPGSSaveGameProgress", [this](std::string progress) {
            if (!isBroken) cloud = progress;
            Phone::Plugin::Answer(onSaved, {!isBroken});
        });
        Phone::Java::Offer(games, "ZkSavedGamesGPGSDeleteGameProgress", [this] { cloud.clear(); });
        Phone::Java::Offer(games, "ZkSavedGamesGPGSLoadGameProgress",
            [this] { Phone::Plugin::Answer(onLoaded, {isBroken ? std::string() : cloud}); });
        saved->Initialize();
    }
    void GoOffline(bool value) {
        isBroken = value;
        Engine::Reachability::Pretend(value ? Engine::NetworkKind::None : Engine::NetworkKind::LocalNetwork);
    }
};

TEST_F(SavedGamesTest, ValuesThatCouldntBeSavedStay) {
    isBroken = true;
    saved->SetInt("level", 4, true);
    Phone::Plugin::Flush();
    Phone::Plugin::Flush();
    EXPECT_EQ(saved->GetInt("level", 0), 4);
    isBroken = false;
    saved->Save();
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":4})");
}

// A player goes on while his progress is still on its way from the cloud, or to it.
TEST_F(SavedGamesTest, WhatIsSavedMeanwhileCostsNothingThatWasThere) {
    auto answer = [] {
        for (int i = 0; i < 3; i++) Phone::Plugin::Flush();
    };
    cloud = R"({"level":50,"coins":7})";
    saved->LoadGameProgress();
    saved->SetInt("level", 51, true);
    answer();
    EXPECT_EQ(cloud, R"({"level":51,"coins":7})");
    saved->SetInt("level", 52, true);
    saved->LoadGameProgress();
    saved->SetInt("coins", 8, true);
    answer();
    EXPECT_EQ(saved->GetInt("coins", 0), 8);
    saved->Save();
    answer();
    EXPECT_EQ(cloud, R"({"level":52,"coins":8})");
    // The first of two saves fails, and the second has brought its value too.
    isBroken = true;
    saved->SetInt("level", 53, true);
    isBroken = false;
    saved->SetInt("coins", 9, true);
    answer();
    EXPECT_EQ(cloud, R"({"level":53,"coins":9})");
    EXPECT_EQ(saved->GetInt("level", 0), 53);
}

TEST_F(SavedGamesTest, ALoadThatReachesNobodyCostsThePlayerNothing) {
    auto load = [&] {
        saved->LoadGameProgress();
        Phone::Plugin::Flush();
    };
    cloud = R"({"level":50})";
    // A new device knows nothing yet of what lies there.
    GoOffline(true);
    load();
    GoOffline(false);
    saved->SetInt("stars", 1, true);
    Phone::Plugin::Flush();
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":50,"stars":1})");
    EXPECT_EQ(saved->GetInt("level", 0), 50);

    // What is known stays, even if only the cloud's own server is away.
    isBroken = true;
    load();
    isBroken = false;
    saved->SetInt("coins", 7, true);
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":50,"stars":1,"coins":7})");
}

TEST_F(SavedGamesTest, WhatIsSavedOfflineIsAnsweredAndCountsLater) {
    std::string heard;
    saved->OnProgressSaved += [&](bool isSaved) { heard += isSaved ? "saved " : "lost "; };
    auto goOn = [](auto act) {
        act();
        for (int i = 0; i < 3; i++) Phone::Plugin::Flush();
    };
    cloud = R"({"level":50,"coins":7})";
    GoOffline(true);
    goOn([&] { saved->LoadGameProgress(); });
    goOn([&] { saved->SetInt("level", std::numeric_limits<int>::min(), true); });
    EXPECT_EQ(std::exchange(heard, {}), "lost ");
    GoOffline(false);
    goOn([&] { saved->Save(); });
    EXPECT_EQ(std::exchange(heard, {}), "saved ");
    EXPECT_EQ(cloud, R"({"level":-2147483648,"coins":7})");
    EXPECT_EQ(saved->GetInt("level", 0), std::numeric_limits<int>::min());

    // The same with a deletion, on another device.
    saved = std::make_shared<Gpgs::SavedGamesGpgs>(GpgsManager::SocialGpgs());
    saved->Initialize();
    GoOffline(true);
    goOn([&] { saved->LoadGameProgress(); });
    saved->SetInt("stars", 1, false);
    goOn([&] { saved->DeleteAll(); });
    GoOffline(false);
    goOn([&] { saved->SetInt("stars", 2, true); });
    EXPECT_EQ(cloud, R"({"stars":2})");
}

TEST_F(SavedGamesTest, TheNextPlayerBeginsWithNothing) {
    const std::string user = "com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS";
    auto signIn = [&](const char* player) {
        Phone::Java::Offer(user, "ZkLocalUserGPGSIsAuthenticated", [] { return true; });
        Phone::Java::Offer(
            user, "ZkLocalUserGPGSGetCurrentPlayerJSON", [=] { return R"({"id":")" + std::string(player) + "\"}"; });
        GpgsManager::LocalUserGpgs()->Authenticate(Engine::Social::Answer());
        Phone::Plugin::Flush();
    };
    Phone::Java::Offer(user, "ZkLocalUserGPGSIsAuthenticated", [] { return false; });
    saved->SetInt("level", 3, false); // before he has signed in
    signIn("Ada");
    saved->SetInt("coins", 7, true);
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":3,"coins":7})");
    cloud.clear();
    signIn("Bob");
    EXPECT_FALSE(saved->HasKey("coins"));
    saved->LoadGameProgress();
    Phone::Plugin::Flush();
    saved->SetInt("level", 1, true);
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":1})");
}

TEST_F(SavedGamesTest, AnAnswerForThePlayerBeforeTellsNothingOfTheNextOne) {
    Phone::Java::Offer("com.zklibset.ZkSocialGPGS.ZkSavedGamesGPGS", "ZkSavedGamesGPGSLoadGameProgress", [] {});
    EXPECT_EQ(GpgsManager::LocalUserGpgs()->UserName(), "Ada");
    saved->LoadGameProgress();
    Phone::Java::Offer("com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS", "ZkLocalUserGPGSGetCurrentPlayerJSON",
        [] { return std::string(R"({"id":"8"})"); });
    GpgsManager::LocalUserGpgs()->Authenticate(Engine::Social::Answer());
    Phone::Plugin::Flush();
    saved->SetInt("stars", 2, false);
    Phone::Plugin::Answer(onLoaded, {std::string(R"({"coins":7})")});
    Phone::Plugin::Flush();
    EXPECT_FALSE(saved->HasKey("coins"));
    EXPECT_EQ(saved->GetInt("stars", 0), 2);
    // His own load reaches nobody.
    GoOffline(true);
    cloud = R"({"level":50})";
    saved->LoadGameProgress();
    Phone::Plugin::Answer(onLoaded, {std::string()});
    Phone::Plugin::Flush();
    GoOffline(false);
    Phone::Java::Offer("com.zklibset.ZkSocialGPGS.ZkSavedGamesGPGS", "ZkSavedGamesGPGSLoadGameProgress",
        [this] { Phone::Plugin::Answer(onLoaded, {cloud}); });
    saved->SetInt("stars", 3, true);
    for (int i = 0; i < 3; i++) Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":50,"stars":3})");
}

// The main thread asks who plays while somebody else signs in.
TEST_F(GpgsTest, WhoSignsInLastIsThePlayer) {
    std::promise<void> signedIn;
    auto isSignedIn = signedIn.get_future();
    static std::atomic<int> asked = 0;
    Phone::Java::Offer(
        "com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS", "ZkLocalUserGPGSGetCurrentPlayerJSON", [&]() -> std::string {
            if (asked++ > 0) return R"({"id":"8","displayName":"Bob"})";
            GpgsManager::LocalUserGpgs()->Authenticate([&](bool) { signedIn.set_value(); });
            isSignedIn.wait_for(std::chrono::milliseconds(100));
            return R"({"id":"7","displayName":"Ada"})";
        });
    GpgsManager::LocalUserGpgs()->UserName();
    Phone::Plugin::Flush();
    EXPECT_EQ(GpgsManager::LocalUserGpgs()->UserName(), "Bob");
}

TEST_F(SavedGamesTest, WhoWasSignedInBeforeTheStartIsKnown) {
    saved->SetInt("coins", 7, false);
    EXPECT_EQ(GpgsManager::LocalUserGpgs()->UserName(), "Ada");
    Phone::Java::Offer("com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS", "ZkLocalUserGPGSGetCurrentPlayerJSON",
        [] { return std::string(R"({"id":"8"})"); });
    GpgsManager::LocalUserGpgs()->Authenticate(Engine::Social::Answer());
    Phone::Plugin::Flush();
    EXPECT_FALSE(saved->HasKey("coins"));
}

TEST_F(SavedGamesTest, WhatWasDeletedStaysAway) {
    isBroken = true;
    saved->SetInt("level", 50, true);
    Phone::Plugin::Flush();
    Phone::Plugin::Flush();
    isBroken = false;
    saved->DeleteGameProgress();
    saved->LoadGameProgress();
    Phone::Plugin::Flush();
    EXPECT_FALSE(saved->HasKey("level"));
}

struct PlayerWhoStartsOver : SavedGamesTest {
    void TestBody() override {}
    void Live(std::mt19937& chance) {
        switch (chance() % 8) {
        case 0: GoOffline(chance() % 2); break;
        case 1: saved->Save(); break;
        case 2: saved->LoadGameProgress(); break;
        case 3: saved->DeleteGameProgress(); break;
        case 4: Phone::Plugin::Flush(); break;
        default: saved->SetInt(std::string(1, char('a' + chance() % 3)), 1, chance() % 2); break;
        }
    }
    void Wish() {
        GoOffline(false);
        saved->DeleteGameProgress();
        saved->LoadGameProgress();
    }
    std::string Outcome() {
        for (int i = 0; i < 4; i++) Phone::Plugin::Flush();
        saved->SetInt("new", 1, true);
        Phone::Plugin::Flush();
        return cloud;
    }
};

TEST(SavedGamesWishTest, WhoStartsOverGetsNothingBack) { ExpectTheLastWishCounts<PlayerWhoStartsOver>(); }

TEST_F(SavedGamesTest, WhoSavesWhenNothingIsThereAsksOnce) {
    GoOffline(true);
    int asked = 0, lost = 0;
    saved->OnProgressLoad += [&](bool) {
        if (++asked < 9) saved->SetInt("level", 1, true);
    };
    saved->OnProgressSaved += [&](bool isSaved) { lost += !isSaved; };
    saved->LoadGameProgress();
    for (int i = 0; i < 9; i++) Phone::Plugin::Flush();
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(lost, 1);
    GoOffline(false);
    saved->Save();
    for (int i = 0; i < 9; i++) Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":1})");
}

TEST_F(SavedGamesTest, WhoBeginsOfflineIsSavedLater) {
    GoOffline(true);
    saved->LoadGameProgress();
    Phone::Plugin::Flush();
    GoOffline(false);
    saved->SetInt("level", 1, true);
    Phone::Plugin::Flush();
    Phone::Plugin::Flush();
    EXPECT_EQ(cloud, R"({"level":1})");
}

TEST_F(GpgsTest, AnswersOfNothingAreNoScores) {
    for (const char* nothing : {"null", "{}", ""}) {
        Phone::Plugin::Offer(
            "ZkSocialGPGS", "ZkSocialGPGSLoadScores", [=](std::string, int, int, int, Phone::Plugin::Callback answer) {
                Phone::Plugin::Answer(answer, {std::string(nothing)});
            });
        auto board = GpgsManager::SocialGpgs()->CreateLeaderboard();
        bool isDone = true;
        board->LoadScores([&](bool value) { isDone = value; });
        Phone::Plugin::Flush();
        EXPECT_FALSE(isDone) << nothing;
        EXPECT_FALSE(board->LocalUserScore()) << nothing;
    }
}

}

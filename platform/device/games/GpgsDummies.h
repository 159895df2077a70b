/*
 * Implements the interfaces for the user, the social features and the saved games without any
 * network. Requests with a callback are answered with a refusal or an empty result before the call
 * returns, so callers that wait for an answer still get one. Queries give false, zero, empty or
 * null values. The one thing that can be set and read back is the leaderboard configuration.
 */
#pragma once

#include "framework/general/abstraction/GooglePlayGameServices.h"

// Stand for the games network in builds for other stores: nobody is signed in, nothing is there and nothing is kept.
namespace Modules::General::Gpgs {

using namespace Abstraction::GooglePlayGameServices;
namespace Social = Engine::Social;

// A user who is offline, with empty name and id, no picture and no friends.
class LocalUserGpgsDummy : public ILocalUserGpgs {
public:
    std::string UserName() const override { return {}; }
    std::string Id() const override { return {}; }
    bool IsFriend() const override { return false; }
    Social::UserState State() const override { return Social::UserState::Offline; }
    Engine::Ref<Engine::Texture> Image() const override { return {}; }
    // Goes through LoadFriends because the answer is the same: one call with false, or none for an
    // empty callback.
    void Authenticate(Answer callback) override { LoadFriends(std::move(callback)); }
    void Authenticate(std::function<void(bool, const std::string&)> callback) override {
        // The second argument is the error text. It is empty, so callers can't learn a reason from
        // it.
        if (callback) callback(false, "");
    }
    void LoadFriends(Answer callback) override {
        if (callback) callback(false);
    }
    std::vector<std::shared_ptr<IUserProfile>> Friends() const override { return {}; }
    bool Authenticated() const override { return false; }
    bool Underage() const override { return false; }
};

// Splits its answers in two: requests that can fail go to Refuse, requests for lists or scores go
// to AnswerNothing.
class SocialGpgsDummy : public ISocialGpgs {
public:
    bool IsRequestedAuthCode() const override { return false; }
    LeaderboardConfiguration GetLeaderboardConfiguration() const override { return leaderboardConfiguration; }
    // Stored and handed back by GetLeaderboardConfiguration, but no other method here looks at it.
    void SetLeaderboardConfiguration(LeaderboardConfiguration value) override { leaderboardConfiguration = value; }
    void Activate() override {}
    void SignOut() override {}
    std::string GetServerAuthCode() override { return {}; }
    bool HasPermission(GooglePermission) override { return false; }
    void RequestPermission(GooglePermission, Answer callback) override { Refuse(callback); }

    // Null rather than a LocalUserGpgsDummy, so callers must test the pointer before they use it.
    std::shared_ptr<Social::ILocalUser> LocalUser() const override { return {}; }
    void LoadUsers(std::vector<std::string>,
        std::function<void(std::vector<std::shared_ptr<Social::IUserProfile>>)> callback) override {
        AnswerNothing(callback);
    }
    // The progress is dropped, and the false tells the caller that it wasn't recorded.
    void ReportProgress(const std::string&, double, Answer callback) override { Refuse(callback); }
    void LoadAchievementDescriptions(
        std::function<void(std::vector<std::shared_ptr<Social::IAchievementDescription>>)> callback) override {
        AnswerNothing(callback);
    }
    void LoadAchievements(std::function<void(std::vector<std::shared_ptr<Social::IAchievement>>)> callback) override {
        AnswerNothing(callback);
    }
    // Null as well: there is no achievement object to fill in and report.
    std::shared_ptr<Social::IAchievement> CreateAchievement() override { return {}; }
    void ReportScore(std::int64_t, const std::string&, Answer callback) override { Refuse(callback); }
    void LoadScores(const std::string&, std::function<void(Social::Scores)> callback) override {
        AnswerNothing(callback);
    }
    void LoadScores(const std::string&, LeaderboardType, Social::TimeScope, int,
        std::function<void(Social::Scores)> callback) override {
        AnswerNothing(callback);
    }
    // The leaderboard passed in stays untouched; only the false tells that no scores were loaded.
    void LoadScores(Social::ILeaderboard&, Answer callback) override { Refuse(callback); }
    // Null, like CreateAchievement, so the result has to be tested before it is passed on by
    // reference.
    std::shared_ptr<Social::ILeaderboard> CreateLeaderboard() override { return {}; }
    void ShowAchievementsUI() override {}
    void ShowLeaderboardUI() override {}
    // Neither this overload nor the next reads or changes the user passed in.
    void Authenticate(Social::ILocalUser&, Answer callback) override { Refuse(callback); }
    void Authenticate(Social::ILocalUser&, std::function<void(bool, const std::string&)> callback) override {
        if (callback) callback(false, "");
    }
    void LoadFriends(Social::ILocalUser&, Answer callback) override { Refuse(callback); }
    // Loads are answered within the call itself, so none is ever still running.
    bool GetLoading(Social::ILeaderboard&) const override { return false; }

private:
    // Runs the callback inside the caller's own call. A caller must have its state ready before it
    // asks, and must not hold a lock that the callback needs too.
    static void Refuse(const Answer& callback) {
        if (callback) callback(false);
    }
    // List is deduced from the type of the std::function, so one helper serves users, achievements
    // and scores alike. The braces make an empty value of that type.
    template <class List> static void AnswerNothing(const std::function<void(List)>& callback) {
        if (callback) callback({});
    }
    LeaderboardConfiguration leaderboardConfiguration;
};

// Takes every write and forgets it, so a read after a write gives the same as a read without one:
// after SetInt with 7, GetInt still returns 0.
class SavedGamesGpgsDummy : public ISavedGamesGpgs {
public:
    bool IsAuthenticated() override { return false; }
    // Stays false even after Initialize and LoadGameProgress, so code must not wait for it to turn
    // true.
    bool IsLoaded() const override { return false; }
    void Initialize() override {}
    void SetBool(const std::string&, bool, bool) override {}
    void SetFloat(const std::string&, float, bool) override {}
    void SetDouble(const std::string&, double, bool) override {}
    void SetInt(const std::string&, int, bool) override {}
    void SetDateTime(const std::string&, DateTime, bool) override {}
    void SetString(const std::string&, const std::string&, bool) override {}
    // The defaults don't count.
    bool GetBool(const std::string&, bool) const override { return false; }
    float GetFloat(const std::string&, float) const override { return 0; }
    double GetDouble(const std::string&, double) const override { return 0; }
    // With a default of 5 the answer is still 0. A caller that needs its own default has to ask
    // HasKey first, which is false for each key.
    int GetInt(const std::string&, int) const override { return 0; }
    // A value-initialized DateTime, whatever default is passed.
    DateTime GetDateTime(const std::string&, DateTime) const override { return {}; }
    std::string GetString(const std::string&, const std::string&) const override { return {}; }
    bool HasKey(const std::string&) const override { return false; }
    void DeleteKey(const std::string&) override {}
    void DeleteAll() override {}
    void Save() override {}
    void LoadGameProgress() override {}
    void DeleteGameProgress() override {}
};

}

#pragma once

#include <mutex>

#include "platform/device/games/GpgsManager.h"

// Every answer of the network comes on the plug-in's thread.
namespace Modules::General::Gpgs {

namespace Social = Engine::Social;
using Social::TimeScope;

[[noreturn]] void ThrowNotImplemented();

// The player. The name and the number stay those of the last sign-in.
class LocalUserGpgs : public ILocalUserGpgs {
public:
    std::string UserName() const override { return Player().displayName; }
    std::string Id() const override { return Player().id; }
    bool IsFriend() const override { return false; }
    Social::UserState State() const override { return Social::UserState::Online; }
    Engine::Ref<Engine::Texture> Image() const override { return {}; }

    void Authenticate(Answer callback) override;
    void Authenticate(std::function<void(bool, const std::string&)>) override { ThrowNotImplemented(); }
    void LoadFriends(Answer) override { ThrowNotImplemented(); }
    std::vector<std::shared_ptr<IUserProfile>> Friends() const override { ThrowNotImplemented(); }
    bool Authenticated() const override;
    bool Underage() const override;

private:
    // Written by the plug-in's thread, read by any.
    class Profile {
    public:
        NativeUserProfile Get() const {
            std::lock_guard guard(lock);
            return player;
        }
        void Read(); // as the network knows him now

    private:
        mutable std::mutex lock;
        NativeUserProfile player;
    };
    NativeUserProfile Player() const;
    std::shared_ptr<Profile> profile = std::make_shared<Profile>();
};

class SocialGpgs : public ISocialGpgs, public std::enable_shared_from_this<SocialGpgs> {
public:
    SocialGpgs(std::shared_ptr<ILocalUserGpgs> localUser, std::string webClientId)
        : localUser(std::move(localUser)), webClientId(std::move(webClientId)) {}

    bool IsRequestedAuthCode() const override { return !webClientId.empty(); }
    LeaderboardConfiguration GetLeaderboardConfiguration() const override { return leaderboardConfiguration; }
    void SetLeaderboardConfiguration(LeaderboardConfiguration value) override { leaderboardConfiguration = value; }
    // Makes this the platform that Social::Active names.
    void Activate() override;
    void SignOut() override;
    std::string GetServerAuthCode() override;
    bool HasPermission(GooglePermission permission) override;
    void RequestPermission(GooglePermission permission, Answer callback) override;

    std::shared_ptr<Social::ILocalUser> LocalUser() const override { return localUser; }
    // Achievements are unlocked as a whole: anything but 100 answers false and isn't sent.
    void ReportProgress(const std::string& achievementId, double progress, Answer callback) override;
    void LoadAchievementDescriptions(
        std::function<void(std::vector<std::shared_ptr<Social::IAchievementDescription>>)> callback) override;
    void LoadAchievements(std::function<void(std::vector<std::shared_ptr<Social::IAchievement>>)> callback) override;
    std::shared_ptr<Social::IAchievement> CreateAchievement() override;
    void ReportScore(std::int64_t score, const std::string& board, Answer callback) override;
    void LoadScores(const std::string& leaderboardId, std::function<void(Social::Scores)> callback) override;
    void LoadScores(const std::string& leaderboardId, LeaderboardType leaderboardType, TimeScope timeScope,
        int rowCount, std::function<void(Social::Scores)> callback) override;
    void LoadScores(Social::ILeaderboard& board, Answer callback) override { board.LoadScores(std::move(callback)); }
    std::shared_ptr<Social::ILeaderboard> CreateLeaderboard() override;
    void ShowAchievementsUI() override;
    void ShowLeaderboardUI() override;
    bool GetLoading(Social::ILeaderboard& board) const override { return board.Loading(); }

    // Signing in is the local user's work, and the network tells nothing about others.
    void LoadUsers(
        std::vector<std::string>, std::function<void(std::vector<std::shared_ptr<Social::IUserProfile>>)>) override {}
    void Authenticate(Social::ILocalUser&, Answer) override {}
    void Authenticate(Social::ILocalUser&, std::function<void(bool, const std::string&)>) override {}
    void LoadFriends(Social::ILocalUser&, Answer) override {}

private:
    template <class Item> void LoadAchievementsAs(std::function<void(std::vector<std::shared_ptr<Item>>)> callback);
    std::shared_ptr<ILocalUserGpgs> localUser;
    std::string webClientId;
    LeaderboardConfiguration leaderboardConfiguration;
};

}

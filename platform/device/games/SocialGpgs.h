#pragma once

#include <atomic>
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

// What the network tells about achievements, scores and leaderboards. Each reports through the platform it came from.
using Platform = std::shared_ptr<ISocialGpgs>;

class AchievementGpgs : public IAchievementGpgs {
public:
    explicit AchievementGpgs(Platform socialGpgs) : socialGpgs(std::move(socialGpgs)) {}
    AchievementGpgs(NativeAchievement record, Platform socialGpgs);

    bool IsIncremental() const override { return record.type == AchievementType::Incremental; }
    std::string Id() const override { return record.id; }
    void SetId(std::string value) override { record.id = std::move(value); }
    std::string Title() const override { return record.name; }
    Engine::Ref<Engine::Texture> Image() const override { return {}; }
    std::string AchievedDescription() const override { return record.description; }
    std::string UnachievedDescription() const override { return record.description; }
    bool Hidden() const override { return isKnown && record.state == AchievementState::Hidden; }
    int Points() const override { return static_cast<int>(record.xpValue); }
    // Throws for an achievement that grows by steps: those can't be reported.
    void ReportProgress(Answer callback) override;
    double PercentCompleted() const override { return percentCompleted; }
    void SetPercentCompleted(double value) override { percentCompleted = value; }
    bool Completed() const override { return isKnown && record.state == AchievementState::Unlocked; }
    DateTime LastReportedDate() const override { return isKnown ? record.LastReportedDate() : DateTime(); }

private:
    NativeAchievement record;
    bool isKnown = false; // to the network; one made by the game isn't yet
    double percentCompleted = 0;
    Platform socialGpgs;
};

class ScoreGpgs : public IScoreGpgs {
public:
    ScoreGpgs(const NativeScore& record, std::string leaderboardId, Platform socialGpgs)
        : record(record), leaderboardId(std::move(leaderboardId)), socialGpgs(std::move(socialGpgs)) {}
    void ReportScore(Answer callback) override;
    std::string LeaderboardId() const override { return leaderboardId; }
    void SetLeaderboardId(std::string value) override { leaderboardId = std::move(value); }
    std::int64_t Value() const override { return record.score; }
    void SetValue(std::int64_t value) override { record.score = value; }
    DateTime Date() const override { return record.Date(); }
    std::string FormattedValue() const override { return record.displayScore; }
    std::string UserId() const override { return record.playerId; }
    int Rank() const override { return static_cast<int>(record.rank); }

private:
    NativeScore record;
    std::string leaderboardId;
    Platform socialGpgs;
};

class LeaderboardGpgs : public ILeaderboardGpgs, public std::enable_shared_from_this<LeaderboardGpgs> {
public:
    explicit LeaderboardGpgs(Platform socialGpgs, LeaderboardType leaderboardType = LeaderboardType::CurrentPlayer,
        TimeScope timeScope = TimeScope::AllTime)
        : socialGpgs(std::move(socialGpgs)), leaderboardType(leaderboardType), timeScope(timeScope) {}

    LeaderboardType GetLeaderboardType() const override { return leaderboardType; }
    void SetLeaderboardType(LeaderboardType value) override { leaderboardType = value; }
    // Loads the list of the leaderboard's type, and the player's own score.
    void LoadScores(Answer callback) override;
    void LoadLocalUserScore(Answer callback) override;
    bool Loading() const override { return loads > 0; }
    std::string Id() const override { return id; }
    void SetId(std::string value) override { id = std::move(value); }
    TimeScope GetTimeScope() const override { return timeScope; }
    void SetTimeScope(TimeScope value) override { timeScope = value; }
    std::shared_ptr<Social::IScore> LocalUserScore() const override { return localUserScore; }
    std::uint32_t MaxRange() const override { return 25; }
    Social::Scores GetScores() const override { return scores; }
    std::string Title() const override { return "Default"; }

    void SetUserFilter(std::vector<std::string>) override { ThrowNotImplemented(); }
    Social::UserScope GetUserScope() const override { ThrowNotImplemented(); }
    void SetUserScope(Social::UserScope) override { ThrowNotImplemented(); }
    Social::Range GetRange() const override { ThrowNotImplemented(); }
    void SetRange(Social::Range) override { ThrowNotImplemented(); }

private:
    void Load(LeaderboardType type, int rowCount, std::function<void(Social::Scores)> callback);
    void Finish(bool isDone, const Answer& callback);
    Platform socialGpgs;
    std::string id;
    LeaderboardType leaderboardType;
    TimeScope timeScope;
    std::atomic<int> loads = 0; // that are on their way
    Social::Scores scores;
    std::shared_ptr<Social::IScore> localUserScore;
};

}

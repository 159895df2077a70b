#pragma once

#include <atomic>

#include "platform/device/games/SocialGpgs.h"

// What the network tells about achievements, scores and leaderboards. Each reports through the platform it came from.
namespace Modules::General::Gpgs {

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
    bool Loading() const override { return loading; }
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
    std::atomic<bool> loading = false; // true until everything that was asked for can be read
    Social::Scores scores;
    std::shared_ptr<Social::IScore> localUserScore;
};

}

#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Object.h"

// What every games network offers: a player, achievements and leaderboards. A network's wrapper implements it.
namespace Engine {

class Texture;

namespace Social {

using Answer = std::function<void(bool isDone)>;

enum class UserState { Online, OnlineAndAway, OnlineAndBusy, Offline, Playing };
enum class UserScope { Global, FriendsOnly };
enum class TimeScope { Today, Week, AllTime };

struct Range {
    int from = 1, count = 0;
};

class IUserProfile : public Engine::Interface {
public:
    virtual std::string UserName() const = 0;
    virtual std::string Id() const = 0;
    virtual bool IsFriend() const = 0;
    virtual UserState State() const = 0;
    virtual Ref<Texture> Image() const = 0;
};

class ILocalUser : public virtual IUserProfile {
public:
    virtual void Authenticate(Answer callback) = 0;
    virtual void Authenticate(std::function<void(bool isDone, const std::string& error)> callback) = 0;
    virtual void LoadFriends(Answer callback) = 0;
    virtual std::vector<std::shared_ptr<IUserProfile>> Friends() const = 0;
    virtual bool Authenticated() const = 0;
    virtual bool Underage() const = 0;
};

class IAchievement : public Engine::Interface {
public:
    virtual void ReportProgress(Answer callback) = 0;
    virtual std::string Id() const = 0;
    virtual void SetId(std::string value) = 0;
    virtual double PercentCompleted() const = 0;
    virtual void SetPercentCompleted(double value) = 0;
    virtual bool Completed() const = 0;
    virtual bool Hidden() const = 0;
    virtual DateTime LastReportedDate() const = 0;
};

class IAchievementDescription : public Engine::Interface {
public:
    virtual std::string Id() const = 0;
    virtual void SetId(std::string value) = 0;
    virtual std::string Title() const = 0;
    virtual Ref<Texture> Image() const = 0;
    virtual std::string AchievedDescription() const = 0;
    virtual std::string UnachievedDescription() const = 0;
    virtual bool Hidden() const = 0;
    virtual int Points() const = 0;
};

class IScore : public Engine::Interface {
public:
    virtual void ReportScore(Answer callback) = 0;
    virtual std::string LeaderboardId() const = 0;
    virtual void SetLeaderboardId(std::string value) = 0;
    virtual std::int64_t Value() const = 0;
    virtual void SetValue(std::int64_t value) = 0;
    virtual DateTime Date() const = 0;
    virtual std::string FormattedValue() const = 0;
    virtual std::string UserId() const = 0;
    virtual int Rank() const = 0;
};
using Scores = std::vector<std::shared_ptr<IScore>>;

class ILeaderboard : public Engine::Interface {
public:
    virtual void SetUserFilter(std::vector<std::string> userIds) = 0;
    virtual void LoadScores(Answer callback) = 0;
    virtual bool Loading() const = 0;
    virtual std::string Id() const = 0;
    virtual void SetId(std::string value) = 0;
    virtual UserScope GetUserScope() const = 0;
    virtual void SetUserScope(UserScope value) = 0;
    virtual Range GetRange() const = 0;
    virtual void SetRange(Range value) = 0;
    virtual TimeScope GetTimeScope() const = 0;
    virtual void SetTimeScope(TimeScope value) = 0;
    virtual std::shared_ptr<IScore> LocalUserScore() const = 0;
    virtual std::uint32_t MaxRange() const = 0;
    virtual Scores GetScores() const = 0;
    virtual std::string Title() const = 0;
};

class ISocialPlatform : public Engine::Interface {
public:
    virtual std::shared_ptr<ILocalUser> LocalUser() const = 0;
    virtual void LoadUsers(
        std::vector<std::string> userIds, std::function<void(std::vector<std::shared_ptr<IUserProfile>>)> callback) = 0;
    virtual void ReportProgress(const std::string& achievementId, double progress, Answer callback) = 0;
    virtual void LoadAchievementDescriptions(
        std::function<void(std::vector<std::shared_ptr<IAchievementDescription>>)> callback) = 0;
    virtual void LoadAchievements(std::function<void(std::vector<std::shared_ptr<IAchievement>>)> callback) = 0;
    virtual std::shared_ptr<IAchievement> CreateAchievement() = 0;
    virtual void ReportScore(std::int64_t score, const std::string& board, Answer callback) = 0;
    virtual void LoadScores(const std::string& leaderboardId, std::function<void(Scores)> callback) = 0;
    virtual std::shared_ptr<ILeaderboard> CreateLeaderboard() = 0;
    virtual void ShowAchievementsUI() = 0;
    virtual void ShowLeaderboardUI() = 0;
    virtual void Authenticate(ILocalUser& user, Answer callback) = 0;
    virtual void Authenticate(
        ILocalUser& user, std::function<void(bool isDone, const std::string& error)> callback) = 0;
    virtual void LoadFriends(ILocalUser& user, Answer callback) = 0;
    virtual void LoadScores(ILeaderboard& board, Answer callback) = 0;
    virtual bool GetLoading(ILeaderboard& board) const = 0;
};

// The network in use, once one has been switched on.
inline std::shared_ptr<ISocialPlatform> Active;

}

}

#pragma once

#include "engine/core/Event.h"
#include "engine/core/Type.h"
#include "engine/device/Social.h"

// The games network of the phone's store: what it adds to the common ones, and the records in which it answers.
namespace Modules::General::Abstraction::GooglePlayGameServices {

using Engine::DateTime;
using Engine::Social::Answer;

ENUMERATION(AchievementState, Unlocked, Revealed, Hidden)
ENUMERATION(AchievementType, Standart, Incremental)
enum class GooglePermission { Profile, DriveAppFolder, GamesLite };
enum class LeaderboardTimeSpan { Daily, Weekly, AllTime };
enum class LeaderboardType { CurrentPlayer, Centered, Top };

struct LeaderboardConfiguration {
    LeaderboardType leaderboardType{};
    Engine::Social::TimeScope timeScope{};
    int rowCount = 0;
};

struct NativeAchievement {
    std::string id, name, description;
    std::int64_t xpValue = 0;
    AchievementState state{};
    AchievementType type{};
    std::int64_t lastUpdatedTimestamp = 0; // milliseconds since 1970
    int currentSteps = 0, totalSteps = 0;
    std::string revealedImageUri, unlockedImageUri;
    DateTime LastReportedDate() const { return DateTime::FromUnixMilliseconds(lastUpdatedTimestamp); }
    DESCRIBE(NativeAchievement, (), id, name, description, xpValue, state, type, lastUpdatedTimestamp, currentSteps,
        totalSteps, revealedImageUri, unlockedImageUri)
};

struct NativeScore {
    std::int64_t score = 0, timestampMillis = 0; // since 1970
    std::string displayScore, playerId;
    std::int64_t rank = 0;
    DateTime Date() const { return DateTime::FromUnixMilliseconds(timestampMillis); }
    DESCRIBE(NativeScore, (), score, timestampMillis, displayScore, playerId, rank)
};

struct NativeUserProfile {
    std::string id, name, displayName, title, iconImageUri, hiResImageUri;
    DESCRIBE(NativeUserProfile, (), id, name, displayName, title, iconImageUri, hiResImageUri)
};

class IGpgsSettings : public Engine::Interface {
public:
    virtual bool IsGpgsEnabled() const = 0;
    virtual std::string AppId() const = 0;
    virtual std::string WebClientId() const = 0;
};

class ISocialGpgs : public Engine::Social::ISocialPlatform {
public:
    using ISocialPlatform::LoadScores;
    virtual bool IsRequestedAuthCode() const = 0;
    virtual LeaderboardConfiguration GetLeaderboardConfiguration() const = 0;
    virtual void SetLeaderboardConfiguration(LeaderboardConfiguration value) = 0;
    virtual void Activate() = 0;
    virtual void SignOut() = 0;
    virtual std::string GetServerAuthCode() = 0;
    virtual bool HasPermission(GooglePermission permission) = 0;
    virtual void RequestPermission(GooglePermission permission, Answer callback) = 0;
    virtual void LoadScores(const std::string& leaderboardId, LeaderboardType leaderboardType,
        Engine::Social::TimeScope timeScope, int rowCount, std::function<void(Engine::Social::Scores)> callback) = 0;
};

// Named values in the player's cloud save.
class ISavedGamesGpgs : public Engine::EventOwner<ISavedGamesGpgs> {
public:
    Engine::EventOf<ISavedGamesGpgs, bool> OnProgressLoad, OnProgressSaved;
    virtual bool IsAuthenticated() = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Initialize() = 0;
    virtual void SetBool(const std::string& key, bool value, bool shouldSaveImmediately) = 0;
    virtual void SetFloat(const std::string& key, float value, bool shouldSaveImmediately) = 0;
    virtual void SetDouble(const std::string& key, double value, bool shouldSaveImmediately) = 0;
    virtual void SetInt(const std::string& key, int value, bool shouldSaveImmediately) = 0;
    virtual void SetDateTime(const std::string& key, DateTime value, bool shouldSaveImmediately) = 0;
    virtual void SetString(const std::string& key, const std::string& value, bool shouldSaveImmediately) = 0;
    virtual bool GetBool(const std::string& key, bool defaultValue) const = 0;
    virtual float GetFloat(const std::string& key, float defaultValue) const = 0;
    virtual double GetDouble(const std::string& key, double defaultValue) const = 0;
    virtual int GetInt(const std::string& key, int defaultValue) const = 0;
    virtual DateTime GetDateTime(const std::string& key, DateTime defaultValue) const = 0;
    virtual std::string GetString(const std::string& key, const std::string& defaultValue) const = 0;
    virtual bool HasKey(const std::string& key) const = 0;
    virtual void DeleteKey(const std::string& key) = 0;
    virtual void DeleteAll() = 0;
    virtual void Save() = 0;
    virtual void LoadGameProgress() = 0;
    virtual void DeleteGameProgress() = 0;
};

class IUserProfileGpgs : public virtual Engine::Social::IUserProfile {};
class ILocalUserGpgs : public virtual IUserProfileGpgs, public virtual Engine::Social::ILocalUser {};
class IScoreGpgs : public Engine::Social::IScore {};

class IAchievementGpgs : public Engine::Social::IAchievement, public Engine::Social::IAchievementDescription {
public:
    virtual bool IsIncremental() const = 0;
};

class ILeaderboardGpgs : public Engine::Social::ILeaderboard {
public:
    virtual LeaderboardType GetLeaderboardType() const = 0;
    virtual void SetLeaderboardType(LeaderboardType value) = 0;
    virtual void LoadLocalUserScore(Answer callback) = 0;
};

}

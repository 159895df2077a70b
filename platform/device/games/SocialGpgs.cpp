#include "platform/device/games/SocialGpgs.h"

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "framework/general/debug/CustomDebug.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General::Gpgs {

// Names the plug-in's class.
class ZkSocialGPGS {};
using Plugin = ZkAndroidJavaSingletone<ZkSocialGPGS>;
static const Phone::JavaClass localUserClass("com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS");

void ThrowNotImplemented() { throw Engine::NotImplementedError("The method or operation is not implemented."); }

// A callback that runs on the plug-in's thread, before the plug-in goes on.
template <class Function> static Phone::Plugin::Callback AtOnce(Function callback) {
    return ZkAndroidJavaCallback::ProxyCallback(std::move(callback), -1);
}

// Nothing for an answer that is empty or can't be read.
template <class T> static std::optional<T> ReadAnswer(const std::string& json) {
    if (json.empty()) return {};
    try {
        auto node = Engine::JsonNode::Parse(json);
        if (node.IsNull() || (node.IsObject() && node.GetMembers().empty())) return {};
        return Engine::Json::FromNode<T>(node);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(std::string("The games network sent: ") + error.what());
        return {};
    }
}

void LocalUserGpgs::Profile::Read() {
    std::lock_guard guard(lock); // also while the network is asked: the newest answer stays
    auto read =
        ReadAnswer<NativeUserProfile>(localUserClass.CallStatic<std::string>("ZkLocalUserGPGSGetCurrentPlayerJSON"));
    if (read) player = *read;
}

NativeUserProfile LocalUserGpgs::Player() const {
    if (profile->Get().id.empty() && Authenticated()) profile->Read(); // he was signed in before the start
    return profile->Get();
}

void LocalUserGpgs::Authenticate(Answer callback) {
    localUserClass.CallStatic("ZkLocalUserGPGSAuthenticate", {AtOnce([profile = profile, callback](bool isDone) {
        if (isDone) profile->Read();
        if (callback) callback(isDone);
    })});
}
bool LocalUserGpgs::Authenticated() const { return localUserClass.CallStatic<bool>("ZkLocalUserGPGSIsAuthenticated"); }
bool LocalUserGpgs::Underage() const { return localUserClass.CallStatic<bool>("ZkLocalUserGPGSIsUnderage"); }

void SocialGpgs::Activate() {
    CustomDebug::Log("Activate social for Android");
    Social::Active = shared_from_this();
    Plugin::CallStatic("ZkSocialGPGSInit", webClientId);
}
void SocialGpgs::SignOut() { Plugin::CallStatic("ZkSocialGPGSSignOut"); }
void SocialGpgs::ShowAchievementsUI() { Plugin::CallStatic("ZkSocialGPGSShowAchievementsUI"); }
void SocialGpgs::ShowLeaderboardUI() { Plugin::CallStatic("ZkSocialGPGSShowLeaderboardUI"); }
std::string SocialGpgs::GetServerAuthCode() {
    return webClientId.empty() ? "" : Plugin::CallStatic<std::string>("ZkSocialGPGSGetServerAuthCode");
}
bool SocialGpgs::HasPermission(GooglePermission permission) {
    return Plugin::CallStatic<bool>("ZkSocialGPGSHasPermission", static_cast<int>(permission));
}
void SocialGpgs::RequestPermission(GooglePermission permission, Answer callback) {
    Plugin::CallStatic("ZkSocialGPGSRequestPermission", static_cast<int>(permission), AtOnce(std::move(callback)));
}

void SocialGpgs::ReportProgress(const std::string& achievementId, double progress, Answer callback) {
    if (progress == 100)
        Plugin::CallStatic("ZkSocialGPGSUnlockAchievement", achievementId, AtOnce(std::move(callback)));
    else if (callback)
        callback(false);
}
void SocialGpgs::ReportScore(std::int64_t score, const std::string& board, Answer callback) {
    Plugin::CallStatic("ZkSocialGPGSSubmitScore", score, board, AtOnce(std::move(callback)));
}

template <class Item>
void SocialGpgs::LoadAchievementsAs(std::function<void(std::vector<std::shared_ptr<Item>>)> callback) {
    if (!callback) return;
    Plugin::CallStatic(
        "ZkSocialGPGSLoadAchievements", AtOnce([self = shared_from_this(), callback](const std::string& json) {
            std::vector<std::shared_ptr<Item>> achievements;
            for (NativeAchievement& record :
                ReadAnswer<std::vector<NativeAchievement>>(json).value_or(std::vector<NativeAchievement>()))
                achievements.push_back(std::make_shared<AchievementGpgs>(std::move(record), self));
            callback(std::move(achievements));
        }));
}
void SocialGpgs::LoadAchievements(std::function<void(std::vector<std::shared_ptr<Social::IAchievement>>)> callback) {
    LoadAchievementsAs(std::move(callback));
}
void SocialGpgs::LoadAchievementDescriptions(
    std::function<void(std::vector<std::shared_ptr<Social::IAchievementDescription>>)> callback) {
    LoadAchievementsAs(std::move(callback));
}

void SocialGpgs::LoadScores(const std::string& leaderboardId, std::function<void(Social::Scores)> callback) {
    LoadScores(leaderboardId, leaderboardConfiguration.leaderboardType, leaderboardConfiguration.timeScope,
        leaderboardConfiguration.rowCount, std::move(callback));
}

void SocialGpgs::LoadScores(const std::string& leaderboardId, LeaderboardType leaderboardType, TimeScope timeScope,
    int rowCount, std::function<void(Social::Scores)> callback) {
    if (!callback) return;
    auto timeSpan = timeScope == TimeScope::Today ? LeaderboardTimeSpan::Daily
        : timeScope == TimeScope::Week            ? LeaderboardTimeSpan::Weekly
                                                  : LeaderboardTimeSpan::AllTime;
    auto answer =
        AtOnce([self = shared_from_this(), leaderboardId, leaderboardType, callback](const std::string& json) {
            std::vector<NativeScore> records;
            if (leaderboardType != LeaderboardType::CurrentPlayer)
                records = ReadAnswer<std::vector<NativeScore>>(json).value_or(records);
            else if (auto own = ReadAnswer<NativeScore>(json))
                records.push_back(*own);
            Social::Scores scores;
            for (const NativeScore& record : records)
                scores.push_back(std::make_shared<ScoreGpgs>(record, leaderboardId, self));
            callback(std::move(scores));
        });
    Plugin::CallStatic("ZkSocialGPGSLoadScores", leaderboardId, static_cast<int>(leaderboardType),
        static_cast<int>(timeSpan), rowCount, answer);
}

std::shared_ptr<Social::IAchievement> SocialGpgs::CreateAchievement() {
    return std::make_shared<AchievementGpgs>(shared_from_this());
}
std::shared_ptr<Social::ILeaderboard> SocialGpgs::CreateLeaderboard() {
    return std::make_shared<LeaderboardGpgs>(
        shared_from_this(), leaderboardConfiguration.leaderboardType, leaderboardConfiguration.timeScope);
}

static void Refuse(const char* message, const Answer& callback) {
    Engine::Log::Error(message);
    if (callback) callback(false);
}

AchievementGpgs::AchievementGpgs(NativeAchievement value, Platform socialGpgs)
    : record(std::move(value)), isKnown(true), socialGpgs(std::move(socialGpgs)) {
    if (!IsIncremental())
        percentCompleted = Completed() ? 100 : 0;
    else if (record.totalSteps > 0)
        percentCompleted = 100.0 * record.currentSteps / record.totalSteps;
}

void AchievementGpgs::ReportProgress(Answer callback) {
    if (IsIncremental()) ThrowNotImplemented();
    if (!socialGpgs) return Refuse("Can't report progress for achievement!", callback);
    socialGpgs->ReportProgress(record.id, percentCompleted, std::move(callback));
}

void ScoreGpgs::ReportScore(Answer callback) {
    if (!socialGpgs) return Refuse("Can't report score!!!", callback);
    socialGpgs->ReportScore(record.score, leaderboardId, std::move(callback));
}

void LeaderboardGpgs::Load(LeaderboardType type, int rowCount, std::function<void(Social::Scores)> callback) {
    loads++;
    socialGpgs->LoadScores(id, type, timeScope, rowCount,
        [self = shared_from_this(), callback = std::move(callback)](
            Social::Scores loaded) { callback(std::move(loaded)); });
}

void LeaderboardGpgs::Finish(bool isDone, const Answer& callback) {
    loads--;
    if (callback) callback(isDone);
}

void LeaderboardGpgs::LoadScores(Answer callback) {
    if (!socialGpgs) return Refuse("Error: can't load scores!", callback);
    bool isOwn = leaderboardType == LeaderboardType::CurrentPlayer;
    Load(leaderboardType, isOwn ? -1 : static_cast<int>(MaxRange()), [this, isOwn, callback](Social::Scores loaded) {
        if (loaded.empty()) return Finish(false, callback);
        scores = std::move(loaded);
        if (isOwn) {
            localUserScore = scores[0];
            return Finish(true, callback);
        }
        LoadLocalUserScore(callback);
        loads--;
    });
}

void LeaderboardGpgs::LoadLocalUserScore(Answer callback) {
    if (!socialGpgs) return Refuse("Error: can't load local user scores!", callback);
    Load(LeaderboardType::CurrentPlayer, -1, [this, callback](Social::Scores loaded) {
        if (!loaded.empty()) localUserScore = loaded[0];
        Finish(!loaded.empty(), callback);
    });
}

}

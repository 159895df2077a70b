#include "platform/device/games/GpgsRecords.h"

#include "engine/core/Log.h"

namespace Modules::General::Gpgs {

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
    loading = true;
    socialGpgs->LoadScores(id, type, timeScope, rowCount,
        [self = shared_from_this(), callback = std::move(callback)](
            Social::Scores loaded) { callback(std::move(loaded)); });
}

void LeaderboardGpgs::Finish(bool isDone, const Answer& callback) {
    loading = false;
    if (callback) callback(isDone);
}

void LeaderboardGpgs::LoadScores(Answer callback) {
    if (!socialGpgs) return Refuse("Error: can't load scores!", callback);
    bool isOwn = leaderboardType == LeaderboardType::CurrentPlayer;
    Load(leaderboardType, isOwn ? -1 : static_cast<int>(MaxRange()), [this, isOwn, callback](Social::Scores loaded) {
        if (loaded.empty()) return Finish(false, callback);
        scores = std::move(loaded);
        if (!isOwn) return LoadLocalUserScore(callback);
        localUserScore = scores[0];
        Finish(true, callback);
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

#include "game/play/result/PictureSharing.h"

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

void PictureSharing::Share(SharingType type, const std::string& pictureName, const std::string& collectionId) {
    bool isToInstagram = type == SharingType::Instagram;
    float now = Engine::Time::Realtime();
    if (now - lastPress < 1) return;
    lastPress = now;
    if (!image)
        if (auto texture = screenshoter->Take())
            image = Halvex::Sharing::CreateSharingImage(texture, Engine::Application::ProductName);
    if (!image) return;
    auto report = [=](Halvex::SharingResult result) {
        if (result != Halvex::SharingResult::Ok) return;
        AnalyticsStats().Track("picture_shared",
            {{"picture_type", pictureName}, {"collection_id", collectionId},
                {"sharing_type", isToInstagram ? "instagram" : "download"}},
            AnalyticsStatistics::Minutes::Whole);
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Share);
    };
    if (isToInstagram)
        image->ShareToInstagram(true, report);
    else
        image->Share(Halvex::ShareDialogOptions::ExcludeLocalServices, report);
}

}

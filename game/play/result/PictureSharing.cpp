#include "game/play/result/PictureSharing.h"

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/AnalyticsStatistics.h"

namespace Game {

void PictureSharing::Share(SharingType type, const GalleryArtwork& picture) {
    bool isToInstagram = type == SharingType::Instagram;
    float now = Engine::Time::Realtime();
    if (now - lastPress < 1) return;
    lastPress = now;
    if (!image) {
        auto texture = screenshoter->Take();
        if (!texture) return;
        image = Halvex::Sharing::CreateSharingImage(texture, Engine::Application::ProductName);
        image->Caption = picture.artwork->Title();
    }
    auto report = [=, name = picture.artwork->Name(), collection = picture.tags.CollectionId()](
                      Halvex::SharingResult result) {
        if (result != Halvex::SharingResult::Ok) return;
        AnalyticsStats().Track("picture_shared",
            {{"picture_type", name}, {"collection_id", collection},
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

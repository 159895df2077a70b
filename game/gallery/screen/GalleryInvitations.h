#pragma once

#include "game/gallery/screen/VelloraGalleryScreen.h"

namespace Game {

class AchievementData;

// Leads the player on from announcers, news and achievements to what they speak of. Stands beside the gallery's screen.
class GalleryInvitations : public Engine::Component {
protected:
    void OnEnable() override;
    void OnStart() override { ShowAchievementPopup(); }

private:
    // Shows the popup of achievements when a stage was reached that hasn't been announced yet.
    void ShowAchievementPopup();
    void PuzzleAnnouncerItem_OnShouldShowArtworkPreview(std::shared_ptr<GameplayData> data);
    void ButtonsActionGallery_OnNewsButtonOpenGallery(GalleryType type);
    void ButtonActionEditorArtwork_OnNewsButtonEditorArtwork();
    void AchievementPopup_OnAchievementClick();
    void ShowDebugControls();

    DESCRIBE(GalleryInvitations, Engine::Component)
};

}

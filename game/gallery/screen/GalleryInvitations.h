#pragma once

#include "game/gallery/screen/VelloraGalleryScreen.h"

namespace Game {

// Leads the player on from announcers, news and achievements to what they speak of. Stands beside the gallery's screen.
class GalleryInvitations : public Engine::Component {
protected:
    void OnEnable() override;
    void Update() override { AnnounceAchievements(); }

private:
    // Shows the popup of achievements, or their open list anew, when a stage was reached that hasn't been announced
    // yet, be it in a picture or here, and no other popup is up.
    void AnnounceAchievements();
    void PuzzleAnnouncerItem_OnShouldShowArtworkPreview(std::shared_ptr<GameplayData> data);
    void ButtonsActionGallery_OnNewsButtonOpenGallery(GalleryType type);
    void ButtonActionEditorArtwork_OnNewsButtonEditorArtwork();
    void AchievementPopup_OnAchievementClick();
    void ShowDebugControls();

    DESCRIBE(GalleryInvitations, Engine::Component)
};

}

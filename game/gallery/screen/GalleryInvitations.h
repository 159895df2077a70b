#pragma once

#include "game/gallery/screen/VelloraGalleryScreen.h"

namespace Game {

// Leads the player on from announcers, news and achievements to what they speak of, and asks for a rating. Stands
// beside the gallery's screen.
class GalleryInvitations : public Engine::Component {
protected:
    void OnEnable() override;
    void OnStart() override { StartRoutine(ShowPopups()); }

private:
    // First the player sees how the picture that he has finished gets its mark.
    Engine::Routine ShowPopups();
    void AskForRating();
    void PuzzleAnnouncerItem_OnShouldShowArtworkPreview(std::shared_ptr<GameplayData> data);
    void ButtonsActionGallery_OnNewsButtonOpenGallery(GalleryType type);
    void ButtonActionEditorArtwork_OnNewsButtonEditorArtwork();
    void AchievementPopup_OnAchievementClick();
    void ShowDebugControls();

    bool canShowPopups = false;
    DESCRIBE(GalleryInvitations, Engine::Component)
};

}

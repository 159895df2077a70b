#include "game/gallery/screen/GalleryInvitations.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/debug/CustomGUI.h"
#include "game/gallery/achievements/AchievementPopup.h"
#include "game/gallery/announcer/AnnouncerItem.h"
#include "game/gallery/news/News.h"
#include "game/gallery/pages/VelloraGalleryMyWorks.h"
#include "game/gallery/screen/PreviewArtwork.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(GalleryInvitations)

void GalleryInvitations::OnEnable() {
    Listen(PuzzleAnnouncerItem::OnShouldShowArtworkPreview,
        &GalleryInvitations::PuzzleAnnouncerItem_OnShouldShowArtworkPreview);
    Listen(ButtonsActionGallery::OnNewsButtonOpenGallery,
        &GalleryInvitations::ButtonsActionGallery_OnNewsButtonOpenGallery);
    Listen(ButtonActionEditorArtwork::OnNewsButtonEditorArtwork,
        &GalleryInvitations::ButtonActionEditorArtwork_OnNewsButtonEditorArtwork);
    Listen(AchievementPopup::OnAchievementClick, &GalleryInvitations::AchievementPopup_OnAchievementClick);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &GalleryInvitations::ShowDebugControls);
}

void GalleryInvitations::AnnounceAchievements() {
    auto achievements = AchievementsManager::InstanceIfExist();
    // Whoever has a finger down is about to do something else.
    if (!achievements || !GuiPopupManager::Instance()->HasRoom() || !Engine::Input::Touches().empty()) return;
    const auto& datas = achievements->AchievementDatas();
    if (std::none_of(datas.begin(), datas.end(),
            [](const auto& data) { return data->IsFirstStateComplete() && !data->WasPopupShown(); }))
        return;
    // The open list celebrates them itself.
    for (const auto& page : Owner().GetComponentsBelow<VelloraGalleryMyWorks>())
        if (page->AreAchievementsOpen() && achievements->HasUnshowedAchievemnts()) return page->Show();
    GuiPopupManager::Instance()->Show(GuiPopupType::Achievements);
}

void GalleryInvitations::PuzzleAnnouncerItem_OnShouldShowArtworkPreview(std::shared_ptr<GameplayData> data) {
    PreviewArtwork::Show(std::move(data));
}
void GalleryInvitations::ButtonsActionGallery_OnNewsButtonOpenGallery(GalleryType type) {
    Owner().GetComponent<VelloraGalleryScreen>()->OpenPage(type);
}

void GalleryInvitations::ButtonActionEditorArtwork_OnNewsButtonEditorArtwork() {
    if (auto picture = ButtonActionEditorArtwork().Picture())
        VelloraGalleryScreen::Play(
            std::make_shared<GameplayData>(GameplayData{*picture, picture->GetValue<SerializedStateData>()}));
}

void GalleryInvitations::AchievementPopup_OnAchievementClick() {
    for (const auto& page : Owner().GetComponentsBelow<VelloraGalleryMyWorks>(true)) page->OpenAchievements();
    Owner().GetComponent<VelloraGalleryScreen>()->OpenPage(GalleryType::MyWorks);
}

void GalleryInvitations::ShowDebugControls() {
    if (Engine::DebugGui::Button({0, 600, 400, 300}, "Show popup"))
        GuiPopupManager::Instance()->ShowNow(GuiPopupType::Achievements);
}

}

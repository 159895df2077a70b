#include "game/gallery/announcer/AnnouncerItem.h"

#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "game/pictures/GalleryManager.h"
#include "game/player/statistics/AnalyticsStatistics.h"

namespace Game {

DESCRIBED(AnnouncerInfo)
DESCRIBED(AnnouncersScriptable)
DESCRIBED(AnnouncerItem)
DESCRIBED(PuzzleAnnouncerItem)
DESCRIBED(CrossPromoAnnouncerItem)
DESCRIBED(MyWorksAnnouncer)

static std::string BreakLines(const std::string& text) { return Engine::Text::Replace(text, "LINE", "\n"); }

void AnnouncerItem::OnEnable() {
    if (button) Listen(button->OnClick, &AnnouncerItem::Button_OnCLick);
}

void AnnouncerItem::Initialize(const AnnouncerInfo& info, const std::optional<GalleryArtwork>& artwork) {
    type = info.type;
    SetHeader(info);
    auto state = artwork ? artwork->GetValue<SerializedStateData>() : nullptr;
    bool isFinished = state && state->isCompleted && !info.finishedText.empty();
    if (descriptionText) descriptionText->SetText(BreakLines(isFinished ? info.finishedText : info.descriptionText));
}

void AnnouncerItem::SetHeader(const AnnouncerInfo& info) {
    if (!fullHeader) return;
    fullHeader->Owner().SetActive(!info.hasTwoHeaders);
    firstPartHeader->Owner().SetActive(info.hasTwoHeaders);
    secondPartHeader->Owner().SetActive(info.hasTwoHeaders);
    if (!info.hasTwoHeaders) return fullHeader->SetText(BreakLines(info.firstHeaderText));
    CalendarData today(Engine::DateTime::Now());
    bool isDaily = type == AnnouncerItemType::Daily;
    firstPartHeader->SetText(isDaily ? std::to_string(today.day) : BreakLines(info.firstHeaderText));
    secondPartHeader->SetText(isDaily ? Engine::Text::ToUpper(today.month) : BreakLines(info.secondHeaderText));
}

void AnnouncerItem::Button_OnCLick() { AnalyticsStats().Track("game_banner_click", {{"banner_name", type}}); }

void PuzzleAnnouncerItem::Initialize(const AnnouncerInfo& info, const std::optional<GalleryArtwork>& artwork) {
    AnnouncerItem::Initialize(info, artwork);
    if (!artwork) return;
    Engine::Vector2 room = Engine::RectOf(*puzzleRect).Size();
    data = ShowPicture(*previewPuzzle, *artwork, std::min(room.x, room.y));
}

std::shared_ptr<GameplayData> PuzzleAnnouncerItem::ShowPicture(
    PreviewPuzzle& preview, const GalleryArtwork& artwork, float fitSize) {
    PreviewButtonNew::Fit(preview, GalleryManager::Instance()->MeshByName(artwork.artwork->Name()), fitSize);
    return std::make_shared<GameplayData>(GameplayData{artwork, artwork.GetValue<SerializedStateData>()});
}

void PuzzleAnnouncerItem::Button_OnCLick() {
    AnnouncerItem::Button_OnCLick();
    if (!data) return;
    if (data->ArtworkStateData && data->ArtworkStateData->isCompleted)
        OnShouldShowArtworkPreview(data);
    else
        VelloraGalleryScreen::Play(data);
}

// Most of what can be pressed belongs to the window.
void CrossPromoAnnouncerItem::OnEnable() {
    AnnouncerItem::OnEnable();
    Listen(inGameVideoViewController->AdClicked, &CrossPromoAnnouncerItem::CountClick);
}

void MyWorksAnnouncer::Initialize(const GalleryArtwork& artwork) {
    data = PuzzleAnnouncerItem::ShowPicture(*previewPuzzle, artwork, pictureSize);
}

void MyWorksAnnouncer::OnEnable() {
    for (const auto& button : {openButton, pictureButton}) Listen(button->OnClick, &MyWorksAnnouncer::Open);
}

void MyWorksAnnouncer::Open() {
    if (data && !(data->ArtworkStateData && data->ArtworkStateData->isCompleted)) VelloraGalleryScreen::Play(data);
}

}

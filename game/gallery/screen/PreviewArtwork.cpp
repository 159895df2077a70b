#include "game/gallery/screen/PreviewArtwork.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(PreviewArtwork)

static constexpr float WindowMargin = 40;

void PreviewArtwork::Show(std::shared_ptr<GameplayData> data) {
    nextData = std::move(data);
    GuiPopupManager::Instance()->ShowNow(GuiPopupType::PreviewArtwork);
}

void PreviewArtwork::OnEnable() {
    GuiPopup::OnEnable();
    Listen(continueButton->OnClick, &PreviewArtwork::OnContinueButtonClick);
    Listen(restartButton->OnClick, &PreviewArtwork::Ask);
    Listen(keepButton->OnClick, &PreviewArtwork::Keep);
    Listen(beginAgainButton->OnClick, &PreviewArtwork::OnRestartButtonClick);
    Listen(shareButton->OnClick, &PreviewArtwork::OnShareButtonClick);
}

void PreviewArtwork::Show(Callback callback) {
    GuiPopup::Show(std::move(callback));
    shareButton->Owner().SetActive(false);
    restartButton->Owner().SetActive(false);
    data = nextData;
    if (data) Initialize();
}

void PreviewArtwork::Initialize() {
    sharing = std::make_unique<PictureSharing>(screenShooter);
    data->ArtworkStateData = data->GalleryArtwork->GetValue<SerializedStateData>();
    auto picture = data->GalleryArtwork->GetValue<MeshData>();
    if (!picture || !picture->Mesh() || !data->ArtworkStateData) return;
    puzzle->SetMesh(picture->Mesh());
    OnRectChanged();
    puzzle->ApplyProgressPreview(std::make_shared<std::vector<float>>(data->ArtworkStateData->Progress));
    shareButton->Owner().SetActive(puzzle->IsFullyPainted());
    restartButton->Owner().SetActive(puzzle->IsFullyPainted());
}

// The picture is as large as the window allows, and the card grows with it.
void PreviewArtwork::OnRectChanged() {
    if (!puzzle->MeshFilter()->SharedMesh()) return;
    Engine::Vector2 frame = -puzzleRect->SizeDelta(), room = Engine::RectOf(*this).Size() - frame - 2 * WindowMargin;
    Engine::Vector2 size(std::min(room.x, room.y));
    Engine::RectOf(*puzzleRect->Owner().Parent()).SetSizeDelta(size + frame);
    puzzle->Rescale(size);
}

void PreviewArtwork::OnContinueButtonClick() {
    VelloraGalleryScreen::Play(data);
    Close(PopupAnswer::Accepted);
}

void PreviewArtwork::Ask() {
    loss->SetText("Take out all " + std::to_string(data->ArtworkStateData->Progress.size()) + " pieces?");
    ShowQuestion(true);
}

void PreviewArtwork::ShowQuestion(bool isShown) {
    question->Owner().SetActive(true);
    question->SetInteractable(isShown);
    Engine::Tween::KillTarget(question.Get());
    Engine::Tween::Fade(question, isShown, 0.15f).OnComplete([=, this] { question->Owner().SetActive(isShown); });
}

void PreviewArtwork::OnRestartButtonClick() {
    data->ArtworkStateData->BeginAgain();
    data->Save();
    OnRestartButtonClicked(data);
    OnContinueButtonClick();
}

void PreviewArtwork::OnShareButtonClick() {
    sharing->Share(SharingType::Other, data->Name(), data->GalleryArtwork->tags.CollectionId());
}

}

#include "game/gallery/screen/PreviewArtwork.h"

#include "engine/animation/Tween.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "game/play/GameController.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(PreviewArtwork)

void PreviewArtwork::Show(std::shared_ptr<GameplayData> data) {
    asked.push_back(std::move(data));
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
    if (!asked.empty()) {
        data = std::move(asked.back());
        asked.pop_back();
    }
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

// The picture lies where its board will be, so that it stays there while all the rest turns into the next screen.
void PreviewArtwork::OnRectChanged() {
    if (!puzzle->MeshFilter()->SharedMesh()) return;
    const auto& easel = *GameController::Instance()->Puzzle().GetTransform().ParentTransform();
    Engine::Vector2 size(easel.Scale().x * Puzzle::RefSize);
    auto& card = Engine::RectOf(*puzzleRect->Owner().Parent());
    card.SetSizeDelta(size - puzzleRect->SizeDelta());
    card.SetAnchoredPosition(Engine::Vector2(easel.Position()) - puzzleRect->AnchoredPosition());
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
    // The card's round corners aren't the picture's.
    auto& values = puzzle->MeshRenderer()->ChangeValues();
    auto before = values;
    values.Set("_Corner", 0.0f);
    sharing->Share(SharingType::Other, *data->GalleryArtwork);
    values = before;
}

}

#include "game/gallery/cells/PreviewButtonNew.h"

#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"

namespace Game {

DESCRIBED(PreviewButtonNew)

void PreviewButtonNew::OnEnable() { Listen(scrollRectEx->OnClick, &PreviewButtonNew::PressButton); }
void PreviewButtonNew::OnDisable() { StopAllRoutines(); }
void PreviewButtonNew::PressButton() {
    if (data) OnArtworkPressed(data);
}

void PreviewButtonNew::Clear() {
    StopAllRoutines();
    previewPuzzle->Clear();
    data = {};
}

void PreviewButtonNew::UpdateElement(const GalleryArtwork& artwork) {
    auto state = artwork.GetValue<SerializedStateData>();
    const std::string& name = artwork.artwork->Name();
    data = std::make_shared<GameplayData>(GameplayData{artwork, state});
    Owner().SetName(name);
    SetMesh(GalleryManager::Instance()->MeshByName(name));

    newLabel->SetActive(GalleryManager::IsNew(*artwork.artwork));
    auto date = artwork.GetValue<CalendarData>();
    dayLabel->SetActive(date && canShowNumberLabel);
    if (date) dayText->SetText(std::to_string(date->day));
    completeLabel->Owner().SetActive(state && state->isCompleted);
    auto game = GameController::InstanceIfExist();
    if (!game || game->LastCompleteArtwork != name || !completeLabel->Owner().IsActive()) return completeLabel->Clear();
    completeLabel->Play("appear");
    game->LastCompleteArtwork.clear();
}

// All cells share the catalogue's mesh of a picture, so the cell scales its own object to fit it.
void PreviewButtonNew::SetMesh(Engine::Ref<Engine::Mesh> value) {
    previewPuzzle->SetMesh(value);
    if (!previewPuzzle->IsMeshValid()) return;
    Engine::Bounds bounds = Mesh()->GetBounds();
    Engine::Vector2 size = bounds.Size();
    float scale = PUZZLE_PREVIEW_SIZE / std::max({size.x, size.y, 1.0f});
    previewPuzzle->GetTransform().SetLocalScale(scale);
    previewPuzzle->GetTransform().SetLocalPosition((bounds.min + bounds.max) * (-0.5f * scale));
}

void PreviewButtonNew::ShowInCamera() {
    if (IsActiveAndEnabled()) StartRoutine(RemoveNew());
}

Engine::Routine PreviewButtonNew::RemoveNew() {
    co_await Engine::Seconds(timeForRemoveNew);
    if (!newLabel->IsActive()) co_return;
    auto artwork = data->GalleryArtwork->artwork;
    if (GalleryManager::Instance()->MarkShown(*artwork)) OnNewArtworkShown(*artwork);
}

}

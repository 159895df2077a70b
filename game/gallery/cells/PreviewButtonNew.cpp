#include "game/gallery/cells/PreviewButtonNew.h"

#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"

namespace Game {

DESCRIBED(PreviewButtonNew)

void PreviewButtonNew::SetArtwork(const GalleryArtwork& artwork) {
    auto state = artwork.GetValue<SerializedStateData>();
    const std::string& name = artwork.artwork->Name();
    data = std::make_shared<GameplayData>(GameplayData{artwork, state});
    Owner().SetName(name);
    SetMesh(GalleryManager::Instance()->MeshByName(name));

    newLabel->SetActive(GalleryManager::IsNew(*artwork.artwork));
    auto date = artwork.GetValue<CalendarData>();
    dayLabel->SetActive(date && canShowNumberLabel);
    if (date) dayText->SetText(std::to_string(date->day));
    float placed = state && !state->isCompleted ? state->PlacedShare() : 0;
    begunLabel->SetActive(placed > 0);
    begunShare->SetFillAmount(placed);
    completeLabel->Owner().SetActive(state && state->isCompleted);
    auto game = GameController::InstanceIfExist();
    if (!game || game->LastCompleteArtwork != name || !completeLabel->Owner().IsActive()) return completeLabel->Clear();
    completeLabel->Play("appear");
    game->LastCompleteArtwork.clear();
}

// All previews share the catalogue's mesh of a picture, so each scales its own object.
void PreviewButtonNew::Fit(PreviewPuzzle& preview, Engine::Ref<Engine::Mesh> mesh, float size) {
    preview.SetMesh(mesh);
    if (!preview.IsMeshValid()) return;
    Engine::Bounds bounds = mesh->GetBounds();
    float scale = size / std::max({bounds.Size().x, bounds.Size().y, 1.0f});
    preview.GetTransform().SetLocalScale(scale);
    preview.GetTransform().SetLocalPosition((bounds.min + bounds.max) * (-0.5f * scale));
}

}

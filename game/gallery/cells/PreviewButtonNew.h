#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/board/PreviewPuzzle.h"
#include "game/play/GameplayData.h"
#include "ui/scroll/NestedScrollRects.h"

namespace Game {

// One picture in the gallery, with what the player has done of it. Its object bears the picture's name.
class PreviewButtonNew : public Engine::Component {
public:
    static constexpr float CELL_SIZE = 500;
    // Raised when the cell is pressed. The picture's saved state is null when it was never opened.
    static inline Engine::EventOf<PreviewButtonNew, std::shared_ptr<GameplayData>> OnArtworkPressed;

    void SetArtwork(const GalleryArtwork& artwork);
    void PressButton() { OnArtworkPressed(data); }
    // The picture that is seen, in the size of the cell.
    Engine::Ref<Engine::Mesh> Mesh() const { return previewPuzzle->Mesh(); }
    void SetMesh(Engine::Ref<Engine::Mesh> value) { Fit(*previewPuzzle, value, pictureSize); }
    // Shows a mesh in the middle of a square of that size.
    static void Fit(PreviewPuzzle& preview, Engine::Ref<Engine::Mesh> mesh, float size);
    bool IsShineEffectAvailable() const { return !previewPuzzle->IsPlayingShineEffect(); }
    void PlayShineEffect() { previewPuzzle->PlayShineEffect(); }

protected:
    void OnEnable() override { Listen(scrollRectEx->OnClick, &PreviewButtonNew::PressButton); }

private:
    Engine::Ref<DynamicScrollRectEx> scrollRectEx;
    Engine::Ref<PreviewPuzzle> previewPuzzle;
    Engine::Ref<Engine::SceneObject> newLabel, dayLabel, begunLabel;
    Engine::Ref<Engine::TextGraphic> dayText;
    Engine::Ref<Engine::Image> begunShare; // of the picture that lies already
    Engine::Ref<Engine::SkeletonAnimation> completeLabel;
    bool canShowNumberLabel = true;
    float pictureSize = 400;

    std::shared_ptr<GameplayData> data;
    DESCRIBE(PreviewButtonNew, Engine::Component, scrollRectEx, previewPuzzle, newLabel, dayLabel, dayText, begunLabel,
        begunShare, completeLabel, canShowNumberLabel, pictureSize)
};

}

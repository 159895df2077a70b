#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Text.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/PreviewPuzzle.h"
#include "game/gallery/cells/GalleryElement.h"
#include "game/play/GameplayData.h"
#include "ui/scroll/NestedScrollRects.h"

namespace Game {

// One picture in the gallery, with what the player has done of it. Its object bears the picture's name.
class PreviewButtonNew : public GalleryElement, public Modules::General::IPoolCallback {
public:
    static constexpr float CELL_SIZE = 500, PUZZLE_PREVIEW_SIZE = 400;
    // Raised when the cell is pressed. The picture's saved state is null when it was never opened.
    static inline Engine::EventOf<PreviewButtonNew, std::shared_ptr<GameplayData>> OnArtworkPressed;
    // Raised when the player has seen that a picture is new.
    static inline Engine::EventOf<PreviewButtonNew, Artwork&> OnNewArtworkShown;

    // A moment after the player has seen the cell, its picture isn't new any more.
    void ShowInCamera() override;
    void PressButton();
    // The picture that is seen, in the size of the cell.
    Engine::Ref<Engine::Mesh> Mesh() const { return previewPuzzle->Mesh(); }
    void SetMesh(Engine::Ref<Engine::Mesh> value);
    bool IsShineEffectAvailable() const { return !previewPuzzle->IsPlayingShineEffect(); }
    void PlayShineEffect() { previewPuzzle->PlayShineEffect(); }
    // Shows no picture any more, until it gets the next one.
    void Clear();
    void OnReturnToPool() override { Clear(); }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateElement(const GalleryArtwork& artwork) override;

private:
    Engine::Routine RemoveNew();

    Engine::Ref<DynamicScrollRectEx> scrollRectEx;
    Engine::Ref<PreviewPuzzle> previewPuzzle;
    Engine::Ref<Engine::SceneObject> newLabel, dayLabel;
    Engine::Ref<Engine::TextGraphic> dayText;
    Engine::Ref<Engine::SkeletonAnimation> completeLabel;
    float timeForRemoveNew = 1; // seconds
    bool canShowNumberLabel = true;

    std::shared_ptr<GameplayData> data;
    DESCRIBE(PreviewButtonNew, (GalleryElement, Modules::General::IPoolCallback), scrollRectEx, previewPuzzle, newLabel,
        dayLabel, dayText, completeLabel, timeForRemoveNew, canShowNumberLabel)
};

}

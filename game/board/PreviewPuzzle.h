#pragma once

#include "engine/graphics/Renderer.h"
#include "game/board/Puzzle.h"

namespace Game {

// A small picture with the player's progress, over some pieces of which a light may run. Many previews show the same
// mesh, so one that needs another size works on its own copy.
class PreviewPuzzle : public Engine::Component {
public:
    bool IsMeshValid() const;
    Engine::Ref<Engine::Mesh> Mesh() const;
    void SetMesh(Engine::Ref<Engine::Mesh> value);
    Engine::Ref<Engine::MeshFilter> MeshFilter() const { return meshFilter; }
    Engine::Ref<Engine::MeshRenderer> MeshRenderer() const { return meshRenderer; }
    void Rescale(Engine::Vector2 newSize);
    void ApplyProgressPreview(Puzzle::ProgressArray value);
    bool IsFullyPainted() const { return !progress || CountPlaced(*progress) == std::ssize(*progress); }
    void Clear();

    // Does nothing while the preview is hidden. A second one ends the first.
    void PlayShineEffect();
    bool IsPlayingShineEffect() const { return isPlayingShineEffect; }

protected:
    void OnEnable() override;
    void OnDestroy() override { Clear(); }

private:
    Engine::Routine ShineEffect();
    std::vector<int> GenerateShineIndices() const;
    void SetDefaultPropertyBlockValues();
    void CalculateTexCoords();
    void ResetMeshFromShineEffect();
    // Call it before changing the mesh, which other previews may show too.
    void TakeOwnMesh();
    void EndShine();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    float minShinePolygonsNumPercentage = 0.1f, maxShinePolygonsNumPercentage = 0.15f;
    Engine::Vector2 shineDirection{1, 0};
    float shineDistance = 0.1f, shineTime = 1;

    Engine::Ref<Engine::Mesh> ownMesh, meshBeforeShine;
    Puzzle::ProgressArray progress;
    bool isPlayingShineEffect = false;
    Engine::RoutineHandle shine;

    DESCRIBE(PreviewPuzzle, Engine::Component, meshFilter, meshRenderer, minShinePolygonsNumPercentage,
        maxShinePolygonsNumPercentage, shineDirection, shineDistance, shineTime)
};

}

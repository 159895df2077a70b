#pragma once

#include <functional>
#include <optional>
#include <set>

#include "engine/assets/Asset.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "game/board/PictureValues.h"
#include "game/board/PolygonData.h"
#include "game/board/PuzzleShuffler.h"
#include "game/board/WireframeView.h"

namespace Game {

// How the board moves while a piece is held at the screen's edge.
class PuzzleShiftSettings : public Engine::Asset {
public:
    float maxShiftingSpeed = 20; // units in a 60th of a second
    float shiftAccelerationTime = 0.8f;
    DESCRIBE(PuzzleShiftSettings, Engine::Asset, maxShiftingSpeed, shiftAccelerationTime)
};

// The board's zoom and pan, which also says how far it may move.
class BoardLimits : public Engine::Component {
public:
    // The speeds of the board's movements are meant for so many frames a second, but hold for any number of them.
    static constexpr float UsualFrameRate = 60;
    // The nearest place where the board may lie with its present scale.
    virtual Engine::Vector2 GetClampedPosition() const = 0;
    DESCRIBE(BoardLimits, Engine::Component)
};

// A picture as a board of numbered pieces in layers. Give it a mesh, Postprocess it, then apply the player's progress.
//
// The board plays on a copy of the mesh, whose corners carry what the shaders need: the piece's number, layer and
// whether it is placed in the normals, its incentre in the texture places.
class Puzzle : public Engine::Component {
public:
    enum class Horizontal { None = 0, Left = 1, Right = 2 };
    enum class Vertical { None = 0, Up = 1, Down = 2 };
    static constexpr float RefSize = 800;        // the board's sides
    static constexpr float WaveMax = 1131.3708f; // between opposite corners

    // The board plays on a copy of the mesh. Once the player knows how to place pieces, it is numbered from the middle.
    void SetMesh(Engine::Ref<Engine::Mesh> value);
    Engine::Ref<Engine::Mesh> Mesh();
    // Numbers the pieces of every layer from 1 on, unless the numbers of each layer follow each other already.
    static void CorrectTriangleIndices(Engine::Mesh& mesh);

    // Scales the picture to a size and computes everything that play needs: incentres, numbers, outlines. Answers the
    // factor by which the picture was scaled, or nothing when one of its sides had the right length already.
    std::optional<float> Postprocess(Engine::Vector2 newSize, bool createFrame = true);
    const PolygonsData& GetPolygonsData();
    // Calls back for each piece with its corners, in a list that the next call reuses, and the index after the last
    // one.
    using PieceVisitor = std::function<void(std::vector<Engine::Vector3>& vertices, int endIndex)>;
    static void ForEachPolygon(const std::vector<Engine::Vector3>& vertices,
        const std::vector<Engine::Vector3>& normals, const PieceVisitor& action);
    // Call it when the board's scale has changed: numbers show only when they are large enough on the screen.
    void Scale();
    void Clear();

    // The board shows the given array itself, 1 for each placed piece. Whoever has changed it lets the board update, or
    // show the one piece.
    using ProgressArray = std::shared_ptr<std::vector<float>>;
    void ApplyProgress(ProgressArray value);
    void UpdateProgress();
    void ShowPolygon(int idx);
    // A placed piece isn't drawn until it is shown again, while something else shows it.
    void HidePolygon(int idx);
    // These write into the array, too. While the board is played on, only the level does.
    void FillPolygon(int idx);
    void Fill();
    const ProgressArray& Progress() const { return progress; }
    int PiecesCount() const { return progress ? static_cast<int>(progress->size()) : 0; }
    bool IsFullyPainted() const { return FilledPolygonsCount() == PiecesCount(); }
    int FilledPolygonsCount() const { return progress ? CountPlaced(*progress) : 0; }
    float GetCurrentFragmentFillRate() const; // per cent
    bool IsLayerFilled(int layer) const;
    int GetFilledLayersCount() const;

    // The layer whose numbers are shown: -1 for all layers, -2 for none.
    int CurrentLayerIndex() const { return currentLayerIndex; }
    void SetCurrentLayerIndex(int value);
    void SetFontAlphaMultiplier(float value);
    const std::set<int>& LayersIdx() const { return layersIdx; }
    // The scale of the smallest number, which decides how far the player may zoom in. Throws before Postprocess.
    float MinFontScale() const;

    Engine::Ref<Engine::Material> Material();
    void SetMaterial(Engine::Ref<Engine::Material> value);
    void SetDefaultMaterial() { SetMaterial(DefaultMaterial()); }
    // The material with which all boards draw their pieces.
    static Engine::Ref<Engine::Material> DefaultMaterial();
    Engine::Ref<Engine::MeshRenderer> MeshRenderer();

    // The middle of a piece. A wrong index counts as the nearest right one; without pieces it is (0, 0).
    Engine::Vector2 GetIncenter(int idx) const;
    Engine::Vector2 GetWorldIncenter(int idx) const;

    // A ring of light that runs from a piece over the picture. A second one ends the first.
    void InvokeWave(int idx, float speed, float delay, std::function<void()> onEachFrame = {});
    void SetWaveCenter(int idx) { Material()->SetVector("_Source", {GetIncenter(idx), 0, 0}); }
    Engine::Routine WaveAnimation(std::function<void()> onEachFrame, float speed, float delay);

    // Where the board moves while a held piece pushes it.
    Horizontal HorizontaShift = Horizontal::None;
    Vertical VerticalShift = Vertical::None;
    void StopShifting() {
        HorizontaShift = Horizontal::None;
        VerticalShift = Vertical::None;
    }
    Engine::Ref<BoardLimits> GestureTarget;
    Engine::Ref<WireframeView> Wireframe;

protected:
    void OnAwake() override;
    void Update() override;
    void OnDestroy() override { Clear(); }

private:
    void ComputeIncenters(const std::vector<Engine::Vector3>& vertices, std::vector<Engine::Vector2>* uvs,
        std::vector<float>& fontScales);
    void CreatePolygonsData(const std::vector<Engine::Vector3>& vertices, const std::vector<Engine::Color>& colors,
        const std::vector<float>& fontScales, class WireframeMeshBuilder* builder, bool createFrame);
    void MarkPolygon(int idx, float filled);
    void WriteMetadata();
    void ShowProgress();

    Engine::Ref<PuzzleShiftSettings> puzzleShiftSettings;
    Engine::Ref<PolygonsShuffleSettings> polygonsShuffleSettings;
    int currentLayerIndex = -2;
    float fontAlphaMultiplier = -1;
    std::set<int> layersIdx;
    Engine::Ref<Engine::Mesh> mesh;
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    std::vector<Engine::Vector2> incenters;
    std::vector<Engine::Vector3> metadata;
    ProgressArray progress;
    Engine::Vector2 shifting{0}, shiftingTime{0};
    float minFontScale = -1;
    Engine::RoutineHandle wave;
    PolygonsData polygonsData;

    DESCRIBE(Puzzle, Engine::Component, puzzleShiftSettings, polygonsShuffleSettings, GestureTarget, Wireframe)
};

}

#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "game/board/PolygonData.h"

namespace Game {

class WireframeMeshBuilder;

// Shows the outlines of a picture's pieces and their numbers.
class WireframeView : public Engine::Component {
public:
    // Shows what the builder holds. Its pieces were added in the order of `data`.
    void Init(const WireframeMeshBuilder& meshBuilder, PolygonsData data, bool withoutFrame);

    // The width of the outlines, in units of the world.
    void SetLineWidth(float value) {
        lineWidth = value;
        ApplyShaderParams();
    }
    void ApplyShaderParams() { Material()->SetFloat("_LineWidth", lineWidth); }

    // Shows the numbers of all pieces but those that are placed, which are 1 here: some reach beyond their piece.
    void HidePlaced(const std::vector<float>& progress);

    // Lets a piece's number be read whatever its size and whatever lies around it, until another one or none is marked.
    void MarkNumber(std::shared_ptr<PolygonData> piece, Engine::Vector2 incenter);
    void UnmarkNumber() { MarkNumber({}, {}); }

    // All views share one material, unless a view has been given its own.
    Engine::Ref<Engine::Material> Material();
    Engine::Ref<Engine::MeshFilter> MeshFilter();
    Engine::Ref<Engine::MeshRenderer> MeshRenderer();
    void Clear();

protected:
    void OnStart() override;

private:
    void HearFontTexture();
    // With each piece, the first of its number's corners in the mesh and their places in the font's texture.
    void ForEachNumber(
        const std::function<void(const PolygonData&, std::size_t, const std::vector<Engine::Vector2>&)>& call) const;

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::MeshFilter> markedNumber; // above the placed pieces
    std::shared_ptr<PolygonData> marked;
    Engine::Vector2 markedPlace{0};
    Engine::Ref<Engine::Material> material;
    float lineWidth = 1.5f;
    PolygonsData polygonsData;
    bool withoutFrame = false;
    Engine::Listening fontTexture;

    DESCRIBE(WireframeView, Engine::Component, material, lineWidth, markedNumber)
};

// How wide the outlines are at a zoom of the board.
class WireframeLineWidthSettings : public Engine::Asset {
public:
    float GetCurrentWidthByScale(float currentScale) const;

private:
    float minWidth = 1, maxWidth = 3, maxPuzzleScale = 10;
    Engine::Curve widthByScaleCurve;
    DESCRIBE(WireframeLineWidthSettings, Engine::Asset, minWidth, maxWidth, maxPuzzleScale, widthByScaleCurve)
};

}

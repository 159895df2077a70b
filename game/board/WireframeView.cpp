#include "game/board/WireframeView.h"

#include <algorithm>

#include "engine/graphics/Mesh.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/Palette.h"
#include "game/board/WireframeMeshBuilder.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Ref;
using Engine::Vector2;

DESCRIBED(WireframeView)
DESCRIBED(WireframeLineWidthSettings)

Ref<Engine::Material> WireframeView::Material() {
    static Ref<Engine::Material> cachedDefaultMaterial;
    if (!material && !cachedDefaultMaterial) {
        auto storage = ContentStorage::Instance();
        auto original = storage ? storage->OriginalObjectByType(MaterialType::Wireframe).As<Engine::Material>()
                                : Ref<Engine::Material>();
        cachedDefaultMaterial =
            original ? ObjectCreator::Create(*original) : Engine::Make<Engine::Material>("Wireframe");
    }
    return material ? material : cachedDefaultMaterial;
}

Ref<Engine::MeshFilter> WireframeView::MeshFilter() {
    return meshFilter ? meshFilter : meshFilter = GetComponent<Engine::MeshFilter>();
}
Ref<Engine::MeshRenderer> WireframeView::MeshRenderer() {
    return meshRenderer ? meshRenderer : meshRenderer = GetComponent<Engine::MeshRenderer>();
}

void WireframeView::OnStart() {
    if (MeshRenderer()) MeshRenderer()->SetSharedMaterial(Material());
    ApplyShaderParams();
}

void WireframeView::Init(const WireframeMeshBuilder& meshBuilder, PolygonsData data, bool isWithoutFrame) {
    withoutFrame = isWithoutFrame;
    polygonsData = std::move(data);
    MeshFilter()->SetSharedMesh(meshBuilder.BuildMesh());
    MeshRenderer()->SetSharedMaterial(Material());
    Material()->SetFloat("_MinFontScale", meshBuilder.MinFontScale);
    Material()->SetFloat("_MaxFontScale", meshBuilder.MaxFontScale);
    HearFontTexture();
    // Also while it isn't shown.
    fontTexture.End();
    fontTexture.To(NumbersFontManager::FontTextureRebuilt, Engine::Bind(this, &WireframeView::HearFontTexture));
}

void WireframeView::Clear() {
    if (MeshFilter()) MeshFilter()->SetSharedMesh({});
    UnmarkNumber();
}

void WireframeView::MarkNumber(std::shared_ptr<PolygonData> piece, Vector2 incenter) {
    marked = std::move(piece);
    markedPlace = incenter;
    Engine::Vector4 box(0);
    Ref<Engine::Mesh> mesh;
    if (marked) {
        WireframeMeshBuilder builder(1);
        builder.AddPlatedNumber(
            {incenter, 0}, marked->Idx, Palette::DarkColor(), marked->FontScale, marked->LayerIndex);
        mesh = builder.BuildMesh();
        box = mesh->Tangents().front();
        box.z = marked->FontScale;
    }
    Material()->SetVector("_MarkedNumber", box);
    if (!markedNumber) return;
    markedNumber->SetSharedMesh(mesh);
    auto renderer = markedNumber->GetComponent<Engine::MeshRenderer>();
    renderer->SetSharedMaterial(Material());
    renderer->ChangeValues().Set("_IsMark", 1.0f);
}

void WireframeView::HearFontTexture() {
    auto numbers = NumbersFontManager::Instance();
    if (!numbers) return;
    Material()->SetMainTexture(numbers->NumbersTexture());
    Engine::Glyph digit = numbers->GetInfo('0');
    Material()->SetFloat("_DigitHeight", digit.maxY - digit.minY);
    auto mesh = MeshFilter()->SharedMesh();
    if (!mesh) return;
    std::vector<Vector2> uvs = mesh->TexCoords(0);
    ForEachNumber([&](const PolygonData&, std::size_t first, const std::vector<Vector2>& places) {
        if (first + places.size() <= uvs.size()) std::copy(places.begin(), places.end(), uvs.begin() + first);
    });
    mesh->SetTexCoords(0, std::move(uvs));
    if (marked) MarkNumber(marked, markedPlace);
}

void WireframeView::ForEachNumber(
    const std::function<void(const PolygonData&, std::size_t, const std::vector<Vector2>&)>& call) const {
    std::size_t cursor = 0;
    for (const auto& data : polygonsData) {
        if (!withoutFrame) cursor += WireframeMeshBuilder::VerticesPerTriangle;
        std::vector<Vector2> places = NumbersFontManager::Instance()->TexCoords(data->Idx);
        call(*data, cursor, places);
        cursor += places.size();
    }
}

void WireframeView::HidePlaced(const std::vector<float>& progress) {
    auto mesh = MeshFilter() ? MeshFilter()->SharedMesh() : nullptr;
    if (!mesh || !NumbersFontManager::Instance()) return;
    constexpr int noLayer = -10;
    std::vector<Vector2> layers = mesh->TexCoords(2);
    ForEachNumber([&](const PolygonData& piece, std::size_t first, const std::vector<Vector2>& places) {
        bool isPlaced = piece.PolygonId < static_cast<int>(progress.size()) && progress[piece.PolygonId] == 1;
        if (first + places.size() <= layers.size())
            std::fill_n(layers.begin() + first, places.size(), Vector2(isPlaced ? noLayer : piece.LayerIndex));
    });
    mesh->SetTexCoords(2, std::move(layers));
}

float WireframeLineWidthSettings::GetCurrentWidthByScale(float currentScale) const {
    return std::clamp(widthByScaleCurve.Evaluate(currentScale / maxPuzzleScale) * maxWidth, minWidth, maxWidth);
}

}

#include "game/board/WireframeView.h"

#include <algorithm>

#include "engine/graphics/Mesh.h"
#include "game/board/NumbersFontManager.h"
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
    if (!material) material = cachedDefaultMaterial;
    return material;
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

void WireframeView::ApplyShaderParams() { Material()->SetFloat("_LineWidth", lineWidth); }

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
}

void WireframeView::HearFontTexture() {
    auto numbers = NumbersFontManager::Instance();
    if (!numbers) return;
    Material()->SetMainTexture(numbers->NumbersTexture());
    auto mesh = MeshFilter()->SharedMesh();
    if (!mesh) return;
    std::vector<Vector2> uvs = mesh->TexCoords(0);
    std::size_t cursor = 0;
    for (const auto& data : polygonsData) {
        if (!withoutFrame) cursor += WireframeMeshBuilder::VerticesPerTriangle;
        std::vector<Vector2> places = numbers->TexCoords(data->Idx);
        if (cursor + places.size() > uvs.size()) return;
        std::copy(places.begin(), places.end(), uvs.begin() + cursor);
        cursor += places.size();
    }
    mesh->SetTexCoords(0, std::move(uvs));
}

float WireframeLineWidthSettings::GetCurrentWidthByScale(float currentScale) const {
    return std::clamp(widthByScaleCurve.Evaluate(currentScale / maxPuzzleScale) * maxWidth, minWidth, maxWidth);
}

}

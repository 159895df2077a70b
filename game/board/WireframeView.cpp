#include "game/board/WireframeView.h"

#include <algorithm>
#include <limits>

#include "engine/core/Log.h"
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

void WireframeView::OnEnable() {
    Listen(NumbersFontManager::FontTextureRebuilt, &WireframeView::OnFontTextureRebuilt);
    if (mesh) OnFontTextureRebuilt(); // which it may have missed
}

void WireframeView::OnStart() {
    if (MeshRenderer()) MeshRenderer()->SetSharedMaterial(Material());
    ApplyShaderParams();
}

void WireframeView::ApplyShaderParams() { Material()->SetFloat("_LineWidth", lineWidth); }

void WireframeView::Init(const WireframeMeshBuilder& meshBuilder, PolygonsData data, bool isWithoutFrame) {
    withoutFrame = isWithoutFrame;
    polygonsData = std::move(data);
    Clear();
    mesh = meshBuilder.BuildMesh();
    MeshFilter()->SetSharedMesh(mesh);
    MeshRenderer()->SetSharedMaterial(Material());
    Material()->SetFloat("_MinFontScale", meshBuilder.MinFontScale);
    Material()->SetFloat("_MaxFontScale", meshBuilder.MaxFontScale);
    OnFontTextureRebuilt();
}

Ref<Engine::Mesh> WireframeView::Mesh() {
    if (mesh && mesh->VertexCount() > 0) return mesh;
    auto shown = MeshFilter() ? MeshFilter()->SharedMesh() : Ref<Engine::Mesh>();
    if (shown && shown->VertexCount() > 0)
        SetMesh(shown); // others may show it too
    else
        Engine::Log::Error("Puzzle: Trying to use component without Mesh assigned!");
    return mesh;
}

void WireframeView::SetMesh(Ref<Engine::Mesh> value) {
    Clear();
    mesh = value ? Engine::Duplicate(*value) : value;
    MeshFilter()->SetSharedMesh(mesh);
}

void WireframeView::Clear() {
    if (!mesh) return;
    mesh = {};
    if (MeshFilter()) MeshFilter()->SetSharedMesh({});
}

void WireframeView::SetNumbersVisible(bool areVisible) {
    if (!mesh) return;
    std::vector<Vector2> uvs = mesh->TexCoords(0);
    std::size_t cursor = 0;
    for (const auto& data : polygonsData) {
        if (!withoutFrame) cursor += WireframeMeshBuilder::VerticesPerTriangle;
        std::vector<Vector2> places = NumbersFontManager::Instance()->TexCoords(data->Idx);
        if (cursor + places.size() > uvs.size()) return;
        if (!areVisible) std::fill(places.begin(), places.end(), Vector2(std::numeric_limits<float>::lowest()));
        std::copy(places.begin(), places.end(), uvs.begin() + cursor);
        cursor += places.size();
    }
    mesh->SetTexCoords(0, std::move(uvs));
}

void WireframeView::OnFontTextureRebuilt() {
    auto numbers = NumbersFontManager::Instance();
    if (!numbers) return;
    Material()->SetMainTexture(numbers->NumbersTexture());
    SetNumbersVisible(true);
}

void WireframeView::SetColor(Engine::Color color) {
    if (mesh) mesh->SetColors(std::vector<Engine::Color>(mesh->VertexCount(), color));
}

float WireframeLineWidthSettings::GetCurrentWidthByScale(float currentScale) const {
    return std::clamp(widthByScaleCurve.Evaluate(currentScale / maxPuzzleScale) * maxWidth, minWidth, maxWidth);
}

}

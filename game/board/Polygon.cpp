#include "game/board/Polygon.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/ParticleSystem.h"
#include "framework/general/helpers/ColorExtension.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/Palette.h"
#include "game/board/PieceMesh.h"
#include "game/board/PolygonGlare.h"
#include "game/board/Trail.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Ref;
using Engine::Vector2;
using Modules::General::ObjectPoolHelper::ReturnToPool;

DESCRIBED(PolygonFadeSettings)
DESCRIBED(PolygonShadowSettings)
DESCRIBED(Polygon)

static constexpr float GlareOffset = 5, TrailLifeTime = 0.25f;
static constexpr int TraySortingOrder = 6, TakenSortingOrder = 8; // above all that lies on the tray
static constexpr float UsualSide = 45, MostSparkles = 4;          // units of the board; times those of a usual piece
static constexpr const char* ShadowKeyword = "DRAW_SHADOW";

void Polygon::SetGlobalShadow(bool isOn) { Engine::Material::SetGlobalKeyword(ShadowKeyword, isOn); }

void Polygon::OnAwake() {
    if (meshRenderer) meshRenderer->SetSharedMaterial(PolygonMaterial());
}

void Polygon::OnEnable() {
    Listen(NumbersFontManager::FontTextureRebuilt, &Polygon::HearFontTexture);
    HearFontTexture(); // which it may have missed
}

Ref<Engine::Material> Polygon::PolygonMaterial() {
    if (polygonMaterial) return polygonMaterial;
    polygonMaterial = Engine::Make<Engine::Material>("Geometry/Polygon");
    polygonMaterial->SetMainTexture(NumbersFontManager::Instance()->NumbersTexture());
    polygonMaterial->SetColor("_ShadowColor", Palette::DarkColor());
    if (polygonShadowSettings) {
        if (!polygonShadowSettings->shadowTexture.empty())
            polygonMaterial->SetTexture("_TriangleTex",
                Engine::Resources::Load<Engine::Texture>("Textures/" + polygonShadowSettings->shadowTexture));
        polygonMaterial->SetVector("_ShadowOffset", {polygonShadowSettings->shadowOffset, 0});
        polygonMaterial->SetFloat("_ShadowSize", polygonShadowSettings->shadowScale);
        polygonMaterial->SetFloat("_ShadowOpacity", polygonShadowSettings->shadowOpacity);
    }
    return polygonMaterial;
}

void Polygon::Init(std::shared_ptr<Game::PolygonData> data) {
    polygonData = std::move(data);
    SetMesh(CreateMeshPolygon());
    Engine::Glyph digit = NumbersFontManager::Instance()->GetInfo('0');
    float fitting = NumbersFontManager::CalculateFontScale(polygonData->Vertices, {0, 0}, polygonData->Idx);
    PolygonMaterial()->SetFloat("_NumberHeight", (digit.maxY - digit.minY) * polygonData->FontScale);
    PolygonMaterial()->SetFloat("_NumberRoom", (digit.maxY - digit.minY) * fitting);
    const auto& corners = Mesh()->Vertices(); // the number's come last
    bool isWhite = Palette::InkOn(polygonData->Color) == Engine::Color::White;
    PolygonMaterial()->SetFloat("_NumberWidth",
        isWhite ? corners[corners.size() - 3].x - corners[corners.size() - 4 * Digits(polygonData->Idx).size()].x : 0);
    const auto& distances = Mesh()->Tangents();
    PolygonMaterial()->SetVector("_Heights", {distances[0].x, distances[1].y, distances[2].z, 0});
    auto fit = polygonData->GetCustomCenter(fitInCircleDiameter);
    center = fit.center;
    scale = fit.scale;
    flightAnimationRoot->SetLocalPosition({0, 0, 0});
    sortingGroup->SetSortingOrder(TraySortingOrder);
    meshRenderer->SetEnabled(true);
    if (polygonShadowSettings) PolygonMaterial()->SetFloat("_ShadowOpacity", polygonShadowSettings->shadowOpacity);
    TurnSideFade(true);
}

// Very light pieces get a border, so that they are seen on a light ground.
Ref<Engine::Mesh> Polygon::CreateMeshPolygon() const {
    PieceMesh::Style style{{{0, 0}, {0.5f, 1}, {1, 0}}, {}, Palette::InkOn(polygonData->Color)};
    if (Modules::General::ColorExtension::GetBrightness(polygonData->Color) > 0.95f)
        style.border = Palette::PolygonDarkBorderColor;
    return PieceMesh::Create(*polygonData, style);
}

Ref<Engine::Mesh> Polygon::CreateMeshPolygonStatic(const Game::PolygonData& data) {
    return PieceMesh::Create(data, {{{0, 1}, {0, 0}, {1, 0}}, {}, {}});
}

void Polygon::HearFontTexture() {
    auto numbers = NumbersFontManager::Instance();
    PolygonMaterial()->SetMainTexture(numbers->NumbersTexture());
    if (!polygonData || !Mesh()) return;
    std::vector<Vector2> uvs = Mesh()->TexCoords(), places = numbers->TexCoords(polygonData->Idx);
    if (uvs.size() < 3 + places.size()) return;              // it lies on the board as a plain triangle
    std::copy(places.rbegin(), places.rend(), uvs.rbegin()); // the number comes last
    Mesh()->SetTexCoords(0, std::move(uvs));
}

void Polygon::TurnSideFade(bool isOn) {
    if (!polygonFadeSettings) return;
    auto material = PolygonMaterial();
    material->SetFloat("_FadeSize", isOn ? polygonFadeSettings->FadeSize() : 0);
    if (!isOn) return;
    material->SetColor("_FadeColor", polygonFadeSettings->FadeColor());
    material->SetFloat("_FadeWeight", polygonFadeSettings->FadeWeight());
}

void Polygon::Take() {
    TurnSideFade(false);
    isTaken = true;
    sortingGroup->SetSortingOrder(TakenSortingOrder);
    if (!trail) CreateTrail();
    if (trail) trail->SetShouldEmit(true);
    TryKillGlareEffect();
}

void Polygon::LetGo() {
    isTaken = false;
    sortingGroup->SetSortingOrder(TraySortingOrder);
    if (trail) trail->SetShouldEmit(false); // it fades by itself
    trail = {};
    TryKillGlareEffect();
}

Ref<Trail> Polygon::CreateTrail() {
    auto prefab = ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonTrail);
    if (!prefab) return {};
    trail = ObjectCreator::CreateObject<Trail>(prefab, {});
    trail->Initialize(this, TrailLifeTime);
    return trail;
}

void Polygon::InitializeGlare() {
    if (isTaken || !IsActiveAndEnabled()) return;
    TryKillGlareEffect();
    auto prefab = ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonGlare);
    if (!prefab) return;
    glare = ObjectCreator::TakeFromPool<PolygonGlare>(prefab, &Owner());
    glare->GetTransform().SetLocalPosition({0, 0, -GlareOffset});
    glare->GetTransform().SetLocalScale(scaleAnimationRoot->LocalScale());
    glare->Initialize(*this, [this] { glare = {}; });
}

void Polygon::TryKillGlareEffect() {
    if (!glare) return;
    glare->StopAllRoutines();
    ReturnToPool(&glare->Owner());
    glare = {};
}

Ref<Engine::SceneObject> Polygon::PlayInsertEffect() {
    auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::PolygonInsertSparkles);
    if (!prefab) return {};
    auto effect = ObjectCreator::CreateObject(prefab, &Owner());
    auto first = [](const auto& list) {
        return std::vector(list.begin(), list.begin() + std::min<std::size_t>(list.size(), 3));
    };
    auto shape = Engine::Make<Engine::Mesh>();
    shape->SetVertices(first(Mesh()->Vertices()));
    shape->SetNormals(first(Mesh()->Normals()));
    shape->SetColors(first(Mesh()->Colors()));
    shape->SetTriangles(first(Mesh()->Triangles()));
    shape->RecalculateBounds();
    float more = std::clamp(std::sqrt(polygonData->Square()) / UsualSide, 1.0f, MostSparkles);
    for (auto& system : effect->GetComponentsBelow<Engine::ParticleSystem>(true)) {
        system->SetRateMultiplier(more);
        system->SetSizeMultiplier(std::sqrt(more));
        if (system->Shape() == Engine::ParticleShape::Mesh) system->SetShapeMesh(shape);
    }
    return effect;
}

void Polygon::OnReturnToPool() {
    Engine::Tween::KillTarget(this);
    SetMesh({});
    LetGo();
    scale = 1;
}

}

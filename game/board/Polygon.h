#pragma once

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/PolygonData.h"

namespace Game {

// A tint along the edges of pieces that lie in the tray.
class PolygonFadeSettings : public Engine::Asset {
public:
    Engine::Color FadeColor() const { return fadeColor; }
    float FadeSize() const { return fadeSize; }
    float FadeWeight() const { return fadeWeight; }

private:
    Engine::Color fadeColor{0, 0, 0, 0};
    float fadeSize = 0, fadeWeight = 0;
    DESCRIBE(PolygonFadeSettings, Engine::Asset, fadeColor, fadeSize, fadeWeight)
};

// The soft shadow under a piece.
class PolygonShadowSettings : public Engine::Asset {
public:
    Engine::Vector3 shadowOffset{0};
    float shadowOpacity = 0, shadowScale = 0;
    std::string shadowTexture; // below Textures/
    DESCRIBE(PolygonShadowSettings, Engine::Asset, shadowOffset, shadowOpacity, shadowScale, shadowTexture)
};

class PolygonGlare;
class Trail;

// A piece that the player sees and moves: in the tray, under the finger, on its place. It comes from a pool.
class Polygon : public Engine::Component, public Modules::General::IPoolCallback {
public:
    // Until it is let go, it draws a trail and doesn't shine.
    void Take();
    void LetGo();
    // Switches the shadows under all pieces on or off.
    static void SetGlobalShadow(bool isOn);

    void Init(std::shared_ptr<Game::PolygonData> data);
    const std::shared_ptr<Game::PolygonData>& PolygonData() const { return polygonData; }
    int PolygonId() const { return polygonData->PolygonId; }
    int Layer() const { return polygonData->LayerIndex; }

    Engine::Ref<Engine::Mesh> Mesh() const { return meshFilter->SharedMesh(); }
    void SetMesh(Engine::Ref<Engine::Mesh> value) { meshFilter->SetSharedMesh(value); }
    Engine::Ref<Engine::MeshRenderer> MeshRenderer() const { return meshRenderer; }
    Engine::Ref<Engine::Material> PolygonMaterial();
    // The scale at which the piece fits its tray cell, and where its middle lies at that scale.
    Engine::Vector3 Scale() const { return {scale, scale, 1}; }
    Engine::Vector2 CenterPosition() const { return center * scale; }

    // Two nested transforms inside the piece: flights swing the outer one sideways, the inner one is scaled.
    Engine::Transform& FlightAnimationRoot() const { return *flightAnimationRoot; }
    Engine::Transform& ScaleAnimationRoot() const { return *scaleAnimationRoot; }
    Engine::SortingGroup& SortingGroup() const { return *sortingGroup; }
    Engine::Vector2 StartScrollPosition{0}; // where it rests in its tray cell
    Engine::Ref<Trail> GetTrail() const { return trail; }
    bool IsTaken() const { return isTaken; }

    // Switches the tint along the edges on or off.
    void TurnSideFade(bool isOn);
    Engine::Ref<Trail> CreateTrail();
    // A light that sweeps over the piece once, while it waits.
    void InitializeGlare();
    void TryKillGlareEffect();
    // Sparkles fly from the whole piece. The caller returns the effect's object to its pool.
    Engine::Ref<Engine::SceneObject> PlayInsertEffect();

    // The piece's plain triangle, for effects.
    static Engine::Ref<Engine::Mesh> CreateMeshPolygonStatic(const Game::PolygonData& data);

    void OnReturnToPool() override;

protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    Engine::Ref<Engine::Mesh> CreateMeshPolygon() const;
    void HearFontTexture();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<PolygonShadowSettings> polygonShadowSettings;
    Engine::Ref<PolygonFadeSettings> polygonFadeSettings;
    float fitInCircleDiameter = 100;
    Engine::Ref<Engine::Transform> flightAnimationRoot, scaleAnimationRoot;
    Engine::Ref<Engine::SortingGroup> sortingGroup;

    std::shared_ptr<Game::PolygonData> polygonData;
    float scale = 1;
    Engine::Vector2 center{0};
    Engine::Ref<Engine::Material> polygonMaterial;
    Engine::Ref<Trail> trail;
    Engine::Ref<PolygonGlare> glare;
    bool isTaken = false;

    DESCRIBE(Polygon, (Engine::Component, Modules::General::IPoolCallback), meshFilter, meshRenderer,
        polygonShadowSettings, polygonFadeSettings, fitInCircleDiameter, flightAnimationRoot, scaleAnimationRoot,
        sortingGroup)
};

}

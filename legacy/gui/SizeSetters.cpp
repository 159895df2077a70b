#include "legacy/gui/SizeSetters.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "legacy/gui/Grid.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/gui/brimUIMask.h"
#include "legacy/toolkit/Colliders.h"
#include "legacy/toolkit/brimMySpriteFromTexture.h"
#include "legacy/toolkit/brimTextMesh.h"

namespace Modules::Legacy {

DESCRIBED(SizeSetter)
DESCRIBED(PositionSetter)
DESCRIBED(ScaleSetter)
DESCRIBED(SpriteSetter)
DESCRIBED(MaskSetter)
DESCRIBED(ColliderSetter)

namespace SizeHelper {

static Vector2 Recalculate(Vector2 value, SizeFactor factor, RoundFloatEnum precision) {
    return Vector2(Recalculate(Vector3(value, 0), factor, precision));
}

void RecalculatePosition(Transform& transform, SizeFactor factor, RoundFloatEnum precision) {
    transform.SetLocalPosition(Recalculate(transform.LocalPosition(), factor, precision));
}
void RecalculateScale(Transform& transform, SizeFactor factor, RoundFloatEnum precision) {
    transform.SetLocalScale(Recalculate(transform.LocalScale(), factor, precision));
}

void RecalculateCollider(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision) {
    auto box = object.GetComponent<BoxCollider>();
    if (!box) return;
    box->size = Recalculate(box->size, factor, precision, fit);
    box->center = Recalculate(box->center, factor, precision);
}

void RecalculateMask(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    if (auto mask = object.GetComponent<brimUIMask>()) {
        mask->size = Recalculate(mask->size, factor, precision);
        mask->Build();
    }
}

void RecalculateSizeSprite(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision) {
    if (auto sprite = object.GetComponent<brimBaseSprite>())
        sprite->SetScale(Recalculate(sprite->Scale(), factor, precision, fit, true));
}

void RecalculateSizeSlicedSprite(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    if (auto sprite = object.GetComponent<brimSlicedSprite>())
        sprite->SetDimensions(Recalculate(sprite->Dimensions(), factor, precision));
}

void RecalculateSizeSpriteFromTexture(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision) {
    if (auto source = object.GetComponent<brimMySpriteFromTexture>()) {
        source->ForceBuild();
        RecalculateSizeSprite(object, factor, fit, precision);
    }
}

void RecalculateSizeText(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    if (auto text = object.GetComponent<brimTextMesh>()) text->SetScale(Recalculate(text->Scale(), factor, precision));
}

void RecalculateSizeQuad(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    if (auto quad = object.GetComponent<QuadMesh>()) quad->SetSize(Recalculate(quad->Size(), factor, precision));
}

void RecalculateGrid(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    auto grid = object.GetComponent<Grid>();
    if (!grid) return;
    Vector2 cell = Recalculate(Vector2(grid->cellWidth, grid->cellHeight), factor, precision);
    grid->cellWidth = cell.x;
    grid->cellHeight = cell.y;
}

void RecalculateFOV(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    if (auto camera = object.GetComponent<Camera>())
        camera->SetFieldOfView(RoundFloat(RecalculateValue(camera->FieldOfView(), factor), precision));
}

void RecalculateSizeParticleSystem(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision) {
    auto particles = object.GetComponent<ParticleSystem>();
    if (!particles) return;
    RecalculateScale(object.GetTransform(), factor, precision);
    particles->SetSizeMultiplier(RoundFloat(RecalculateValue(particles->SizeMultiplier(), factor), precision));
}

}

void SizeSetter::Init() {
    if (std::exchange(start, true)) return;
    UpdateSize();
    if (destroyAfterInit) Destroy(this);
}

void SizeSetter::ForceInit() {
    UpdateSize();
    start = true;
}

void SpriteSetter::UpdateSize() {
    SizeHelper::RecalculateSizeSprite(Owner(), spriteFactorType, Fit::DontFit, roundFloatPreference);
    PositionSetter::UpdateSize();
}
void MaskSetter::UpdateSize() {
    SizeHelper::RecalculateMask(Owner(), maskFactorType, roundFloatPreference);
    PositionSetter::UpdateSize();
}
void ColliderSetter::UpdateSize() {
    SizeHelper::RecalculateCollider(Owner(), colliderFactorType, colliderFitType, roundFloatPreference);
    PositionSetter::UpdateSize();
}

}

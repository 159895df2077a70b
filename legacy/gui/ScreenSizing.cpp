#include "legacy/gui/ScreenSizing.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Application.h"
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

DESCRIBED(SizeHelperSettings)
DESCRIBED(SizeSetter)
DESCRIBED(PositionSetter)
DESCRIBED(ScaleSetter)
DESCRIBED(SpriteSetter)
DESCRIBED(MaskSetter)
DESCRIBED(ColliderSetter)

namespace ScreenDimensions {

static std::pair<float, float> Sides() {
    Vector2 screen = Application::ScreenSize();
    return std::minmax({screen.x, screen.y});
}

static int Scaled(float pixels) {
    int size = int(pixels * AndroidScreenMultiplier() * (brimSystem::IsRetina() ? 1 : 0.5f));
    return size + size % 2;
}

bool IsAndroidDeviceTall() { return Sides().first * 1.9f <= Sides().second; }
// The reference screen is 2272 pixels long.
float AndroidScreenMultiplier() { return 2272 / Sides().second * (IsAndroidDeviceTall() ? 1.1f : 1); }
int Width() { return Scaled(Application::ScreenSize().x); }
int Height() { return Scaled(Application::ScreenSize().y); }

}

namespace SizeHelper {

float HeightFactor() {
    static const float factor = float(ScreenDimensions::Height()) / float(SizeHelperSettings::Instance()->baseHeight);
    return factor;
}
float WidthFactor() {
    static const float factor = float(ScreenDimensions::Width()) / float(SizeHelperSettings::Instance()->baseWidth);
    return factor;
}

float RoundFloat(float value, RoundFloatEnum precision) {
    if (precision == RoundFloatEnum::DontRoundFloat) return value;
    float grid = std::pow(10.0f, float(precision));
    return std::round(value * grid) / grid;
}

Vector3 RecalculateByFactor(Vector3 value, SizeFactor factor) {
    float width = WidthFactor(), height = HeightFactor();
    switch (factor) {
    case SizeFactor::One: break;
    case SizeFactor::MaxFactor: return value * Vector3(MaxFactor(), MaxFactor(), 1);
    case SizeFactor::MinFactor: return value * Vector3(MinFactor(), MinFactor(), 1);
    case SizeFactor::TwoFactor: return value * Vector3(width, height, 1);
    case SizeFactor::HeightFactor: return value * Vector3(height, height, 1);
    case SizeFactor::WidthFactor: return value * Vector3(width, width, 1);
    case SizeFactor::MirrorTwoFactor: return value * Vector3(height, width, 1);
    case SizeFactor::OnlyWidhtFactor: return value * Vector3(width, 1, 1);
    case SizeFactor::OnlyHeightFactor: return value * Vector3(1, height, 1);
    }
    return value;
}

Vector3 RecalculateByFit(Vector3 value, Fit fit, bool half) {
    float part = half ? 0.5f : 1;
    if (fit == Fit::Width || fit == Fit::Full) value.x = float(ScreenDimensions::Width()) * part;
    if (fit == Fit::Height || fit == Fit::Full) value.y = float(ScreenDimensions::Height()) * part;
    return value;
}

float RecalculateValue(float value, SizeFactor factor) {
    bool isUniform = factor == SizeFactor::MaxFactor || factor == SizeFactor::MinFactor ||
        factor == SizeFactor::HeightFactor || factor == SizeFactor::WidthFactor;
    return isUniform ? RecalculateByFactor(Vector3(value), factor).x : value;
}

Vector3 Recalculate(Vector3 value, SizeFactor factor, RoundFloatEnum precision, Fit fit, bool half) {
    value = RecalculateByFit(RecalculateByFactor(value, factor), fit, half);
    return {RoundFloat(value.x, precision), RoundFloat(value.y, precision), RoundFloat(value.z, precision)};
}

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
    if (auto mask = object.GetComponent<brimUIMask>())
        mask->size = Recalculate(mask->size, factor, precision), mask->Build();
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
    if (auto source = object.GetComponent<brimMySpriteFromTexture>())
        source->ForceBuild(), RecalculateSizeSprite(object, factor, fit, precision);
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
    grid->cellWidth = cell.x, grid->cellHeight = cell.y;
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

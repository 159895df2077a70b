#include "legacy/tweens/TweenComponents.h"

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "legacy/textures/tmBatchObject.h"
#include "legacy/toolkit/ScreenSizing.h"
#include "legacy/toolkit/brimBaseMesh.h"

namespace Modules::Legacy {

DESCRIBED(TweenScale)
DESCRIBED(TweenRotation)
DESCRIBED(TweenPosition)
DESCRIBED(TweenTransform)
DESCRIBED(TweenCameraHeight)
DESCRIBED(TweenCameraSize)
DESCRIBED(TweenFOV)
DESCRIBED(TweenMaterialTransparency)
DESCRIBED(TweenParticleSystemStartSize)
DESCRIBED(TweenBrimSpriteScale)
DESCRIBED(TweenColor)
DESCRIBED(TweenAmbientLight)

void TweenPosition::FitToScreen() {
    if (!useAbsolutePosValues)
        for (Vector3* position : {&begin, &end}) {
            if (needRecalculatePositions)
                *position = SizeHelper::Recalculate(*position, SizeFactor::TwoFactor);
            else if (brimSystem::IsRetina())
                *position *= Vector3(2, 2, 1);
        }
    useAbsolutePosValues = true; // from now on, and in a copy
}

Ref<TweenTransform> TweenTransform::SetTransform(SceneObject& object, Ref<Transform> target, float duration) {
    auto tween = InitGO<TweenTransform>(object, duration);
    tween->beginTransform = &object.GetTransform();
    tween->endTransform = target;
    tween->Play(true);
    return tween;
}

void TweenTransform::TweenUpdateRuntime(float progress, bool) {
    if (!beginTransform || !endTransform) return;
    Vector3 position = glm::mix(beginTransform->Position(), endTransform->Position(), progress);
    if (ignoreZ) position.z = GetTransform().Position().z;
    GetTransform().SetPosition(position);
    if (ignoreRotation)
        GetTransform().SetRotation(beginTransform->Rotation());
    else
        GetTransform().SetEuler(glm::mix(beginTransform->Euler(), endTransform->Euler(), progress));
}

Vector3 TweenBrimSpriteScale::Current() {
    auto sprite = GetComponent<brimSprite>();
    return sprite ? sprite->Scale() : Vector3(1);
}
void TweenBrimSpriteScale::SetCurrent(Vector3 value) {
    if (auto sprite = GetComponent<brimSprite>()) sprite->SetScale(value);
}

void PlaySpriteToFaceAnimation(const brimSprite& sprite, Color color) {
    Ref<brimSprite> copy = Instantiate(sprite, sprite.Owner().Parent());
    // What moves the sprite itself may never end.
    for (const auto& tween : copy->Owner().GetComponents<Tweener>()) DestroyNow(tween);
    copy->GetTransform().SetLocalPosition({0, 0, -5});
    copy->GetTransform().SetLocalScale(1);
    copy->SetColor(color);
    TweenScale::SetScale(copy->Owner(), Vector3(5), 0.3f)->begin = Vector3(1);
    auto fade = TweenColor::SetColor(copy->Owner(), Color::Clear, 0.3f);
    fade->beginColor = Color::White;
    fade->useChanelMask = {false, false, false, true};
    fade->AddOnFinishedDelegate([object = Ref<SceneObject>(&copy->Owner())](Tweener&) { Destroy(object); });
}

Ref<TweenColor> TweenColor::SetColor(SceneObject& object, Color color, float duration) {
    auto tween = InitGO<TweenColor>(object, duration);
    tween->SetTarget(tween->target);
    tween->beginColor = tween->CurrentColor();
    tween->endColor = color;
    tween->Play(true);
    return tween;
}

void TweenColor::FindSource() {
    Ref<SceneObject> object = Target();
    if (source || meshRenderer || !object) return;
    if ((source = object->GetComponent<IColored>())) return;
    meshRenderer = object->GetComponent<MeshRenderer>();
    if (!meshRenderer || (meshRenderer->SharedMaterial() && meshRenderer->SharedMaterial()->HasProperty("_Color")))
        return;
    CustomDebug::LogWarning("Wrong material!");
    meshRenderer = {};
}

Color TweenColor::CurrentColor() {
    FindSource();
    return source ? source->GetColor() : meshRenderer ? meshRenderer->SharedMaterial()->MainColor() : Color::Black;
}

void TweenColor::SetCurrentColor(Color value) {
    Color now = CurrentColor();
    Color masked{useChanelMask[0] ? value.r : now.r, useChanelMask[1] ? value.g : now.g,
        useChanelMask[2] ? value.b : now.b, useChanelMask[3] ? value.a : now.a};
    if (source) {
        if (masked != now) source->SetColor(masked);
        if (auto drawn = source.As<brimBaseMesh>()) drawn->ShowFading(masked);
    } else if (meshRenderer) {
        meshRenderer->SharedMaterial()->SetMainColor(masked);
    }
    if (OnColorChanged) OnColorChanged();
}

void TweenColor::TweenUpdateRuntime(float progress, bool) { SetCurrentColor(Lerp(beginColor, endColor, progress)); }

Color TweenAmbientLight::AmbientColor() {
    const ShaderValue* light = Material::GlobalValues().Find("_AmbientLight");
    Vector4 color = light ? std::get<Vector4>(*light) : Vector4(1);
    return {color.x, color.y, color.z, color.w};
}

Ref<TweenAmbientLight> TweenAmbientLight::SetGlobalAmbientColor(SceneObject& object, Color color, float duration) {
    auto tween = InitGO<TweenAmbientLight>(object, duration);
    tween->beginColor = AmbientColor();
    tween->endColor = color;
    tween->Play(true);
    return tween;
}

void TweenAmbientLight::TweenUpdateRuntime(float progress, bool) {
    Color color = Lerp(beginColor, endColor, progress);
    Material::GlobalValues().Set("_AmbientLight", Vector4(color.r, color.g, color.b, color.a));
}

}

#include "legacy/tweens/TweenComponents.h"

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "legacy/toolkit/ScreenSizing.h"
#include "legacy/tweens/TweenColor.h"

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

}

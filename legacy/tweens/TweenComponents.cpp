#include "legacy/tweens/TweenComponents.h"

#include "legacy/gui/ScreenSizing.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/toolkit/brimSprite.h"

namespace Modules::Legacy {

DESCRIBED(TweenScale)
DESCRIBED(TweenRotation)
DESCRIBED(TweenPosition)
DESCRIBED(TweenTransform)
DESCRIBED(TweenCameraHeight)
DESCRIBED(TweenCameraSize)
DESCRIBED(TweenFOV)
DESCRIBED(TweenGUICellSize)
DESCRIBED(TweenMaterialTransparency)
DESCRIBED(TweenParticleSystemStartSize)
DESCRIBED(TweenTextureOffset)
DESCRIBED(TweenBrimSpriteScale)

void TweenPosition::OnAwake() {
    if (!useAbsolutePosValues)
        for (Vector3* position : {&begin, &end}) {
            if (needRecalculatePositions)
                *position = SizeHelper::Recalculate(*position, SizeFactor::TwoFactor);
            else if (brimSystem::IsRetina())
                *position *= Vector3(2, 2, 1);
        }
    ValueTween::OnAwake();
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

void TweenGUICellSize::SetCurrent(float value) {
    if (!target) return;
    target->SetSizeValue(value);
    SceneObject* above = target->Owner().Parent();
    if (auto layouter = above ? above->GetComponent<GUILayouter>() : Ref<GUILayouter>()) layouter->UpdateLayout();
}

Vector2 TweenTextureOffset::Current() {
    auto quad = GetComponent<QuadMesh>();
    return quad ? quad->Offset() : Vector2(-1);
}
void TweenTextureOffset::SetCurrent(Vector2 value) {
    if (auto quad = GetComponent<QuadMesh>()) quad->SetOffset(value);
}

Vector3 TweenBrimSpriteScale::Current() {
    auto sprite = GetComponent<brimSprite>();
    return sprite ? sprite->Scale() : Vector3(1);
}
void TweenBrimSpriteScale::SetCurrent(Vector3 value) {
    if (auto sprite = GetComponent<brimSprite>()) sprite->SetScale(value);
}

}

#include "legacy/tweens/TweenColor.h"

#include "legacy/textures/tmBatchObject.h"
#include "legacy/toolkit/brimBaseMesh.h"

namespace Modules::Legacy {

DESCRIBED(TweenColor)
DESCRIBED(TweenAmbientLight)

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

#pragma once

#include <array>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Colored.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Renderer.h"
#include "legacy/toolkit/brimSprite.h"
#include "legacy/tweens/Tweener.h"

namespace Modules::Legacy {

// Changes one value of its object between two others.
template <class Value> class ValueTween : public Tweener {
public:
    Value begin{}, end{};
    virtual Value Current() = 0;
    virtual void SetCurrent(Value value) = 0;

protected:
    void TweenUpdateRuntime(float progress, bool) override { SetCurrent(begin + (end - begin) * progress); }
    // Goes from the present value to another one.
    template <class T> static Ref<T> Start(SceneObject& object, Value end, float duration, bool plays = true) {
        Ref<T> tween = InitGO<T>(object, duration);
        tween->begin = tween->Current();
        tween->end = end;
        tween->SetReversed(false);
        if (plays) tween->Play(true);
        return tween;
    }
    DESCRIBE_GENERIC(ValueTween, Tweener, begin, end)
};

class TweenScale : public ValueTween<Vector3> {
public:
    TweenScale() { end = Vector3(1); }
    static Ref<TweenScale> SetScale(SceneObject& object, Vector3 scale, float duration) {
        return Start<TweenScale>(object, scale, duration);
    }
    Vector3 Current() override { return Target().LocalScale(); }
    void SetCurrent(Vector3 value) override { Target().SetLocalScale(value); }
    Transform& Target() { return targetTransform ? *targetTransform : GetTransform(); }

private:
    Ref<Transform> targetTransform; // the object's own one unless set
    DESCRIBE(TweenScale, ValueTween<Vector3>, targetTransform)
};

class TweenRotation : public ValueTween<Vector3> {
public:
    TweenRotation() { end = Vector3(1); }
    static Ref<TweenRotation> SetRotation(SceneObject& object, Vector3 angles, float duration) {
        return Start<TweenRotation>(object, angles, duration);
    }
    Vector3 Current() override { return Target().LocalEuler(); }
    void SetCurrent(Vector3 value) override { Target().SetLocalEuler(value); }
    Transform& Target() { return targetTransform ? *targetTransform : GetTransform(); }

private:
    Ref<Transform> targetTransform; // the object's own one unless set
    DESCRIBE(TweenRotation, ValueTween<Vector3>, targetTransform)
};

// Its positions are given for the base screen, unless they are absolute.
class TweenPosition : public ValueTween<Vector3> {
public:
    TweenPosition() { end = Vector3(1); }
    static Ref<TweenPosition> SetPosition(SceneObject& object, Vector3 position, float duration) {
        auto tween = Start<TweenPosition>(object, position, duration);
        tween->useAbsolutePosValues = true; // given for this screen, even before it wakes
        return tween;
    }
    Vector3 Current() override { return GetTransform().LocalPosition(); }
    void SetCurrent(Vector3 value) override { GetTransform().SetLocalPosition(value); }

protected:
    void OnAwake() override {
        FitToScreen();
        ValueTween::OnAwake();
    }
    // Maybe before it wakes.
    void TweenUpdateRuntime(float progress, bool isFinished) override {
        FitToScreen();
        ValueTween::TweenUpdateRuntime(progress, isFinished);
    }

private:
    void FitToScreen();
    bool useAbsolutePosValues = false, needRecalculatePositions = false;
    DESCRIBE(TweenPosition, ValueTween<Vector3>, useAbsolutePosValues, needRecalculatePositions)
};

// Follows two other objects.
class TweenTransform : public Tweener {
public:
    // Goes from where the object is in each frame, so it glides ever closer.
    static Ref<TweenTransform> SetTransform(SceneObject& object, Ref<Transform> target, float duration);
    bool ignoreZ = false, ignoreRotation = false;
    Ref<Transform> beginTransform, endTransform;

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
    DESCRIBE(TweenTransform, Tweener, ignoreZ, ignoreRotation, beginTransform, endTransform)
};

// Changes how much of the target's height the camera draws to, around its middle.
class TweenCameraHeight : public ValueTween<float> {
public:
    float Current() override { return Changed<Camera>().Viewport().height; }
    void SetCurrent(float value) override { Changed<Camera>().SetViewport({0, (1 - value) / 2, 1, value}); }
    DESCRIBE(TweenCameraHeight, ValueTween<float>)
};

class TweenCameraSize : public ValueTween<float> {
public:
    float Current() override { return Changed<Camera>().OrthographicSize(); }
    void SetCurrent(float value) override { Changed<Camera>().SetOrthographicSize(value); }
    DESCRIBE(TweenCameraSize, ValueTween<float>)
};

class TweenFOV : public ValueTween<float> {
public:
    // Raised in every frame before the change.
    EventOf<TweenFOV> OnFovUpdate;
    float Current() override { return Changed<Camera>().FieldOfView(); }
    void SetCurrent(float value) override { Changed<Camera>().SetFieldOfView(value); }

protected:
    void Update() override {
        OnFovUpdate();
        ValueTween::Update();
    }
    DESCRIBE(TweenFOV, ValueTween<float>)
};

// Changes a number of the renderer's own material.
class TweenMaterialTransparency : public ValueTween<float> {
public:
    TweenMaterialTransparency() { end = 1; }
    static Ref<TweenMaterialTransparency> SetTransparency(SceneObject& object, float transparency, float duration) {
        return Start<TweenMaterialTransparency>(object, transparency, duration);
    }
    float Current() override { return Changed<Renderer>().OwnMaterial()->GetFloat(shaderTransparencyId); }
    void SetCurrent(float value) override { Changed<Renderer>().OwnMaterial()->SetFloat(shaderTransparencyId, value); }

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override {
        ValueTween::TweenUpdateRuntime(Clamp01(progress), isFinished);
    }

private:
    std::string shaderTransparencyId = "_Transparency";
    DESCRIBE(TweenMaterialTransparency, ValueTween<float>, shaderTransparencyId)
};

class TweenParticleSystemStartSize : public ValueTween<float> {
public:
    TweenParticleSystemStartSize() { end = 1; }
    static Ref<TweenParticleSystemStartSize> SetSize(SceneObject& object, float size, float duration) {
        return Start<TweenParticleSystemStartSize>(object, size, duration);
    }
    float Current() override { return Changed<ParticleSystem>().SizeMultiplier(); }
    void SetCurrent(float value) override { Changed<ParticleSystem>().SetSizeMultiplier(value); }
    DESCRIBE(TweenParticleSystemStartSize, ValueTween<float>)
};

class TweenBrimSpriteScale : public ValueTween<Vector3> {
public:
    Vector3 Current() override;
    void SetCurrent(Vector3 value) override;
    DESCRIBE(TweenBrimSpriteScale, ValueTween<Vector3>)
};

// Shows a copy of the sprite that grows towards the player and fades.
void PlaySpriteToFaceAnimation(const brimSprite& sprite, Color color = Color::White);

// Changes the colour of a sprite, a text, a shape or anything else that has one, or else the renderer's material, which
// all its users share.
class TweenColor : public Tweener {
public:
    Action OnColorChanged;
    Color beginColor{1, 1, 1, 0}, endColor = Color::White;
    std::array<bool, 4> useChanelMask{true, true, true, true}; // red, green, blue, alpha

    static Ref<TweenColor> SetColor(SceneObject& object, Color color, float duration);
    // An empty target stands for the component's own object; one that has gone takes its colour with it.
    Ref<SceneObject> Target() const { return target.IsEmpty() ? Ref<SceneObject>(&Owner()) : target; }
    void SetTarget(Ref<SceneObject> value) {
        target = value;
        source = {};
        meshRenderer = {};
    }
    std::string TargetName() const override { return Target() ? Target()->Name() : ""; }
    bool IsReferenceSetUp() {
        FindSource();
        return source || meshRenderer;
    }
    bool IsOnlyAlphaTween() const { return useChanelMask == std::array<bool, 4>{false, false, false, true}; }
    // Black when nothing has a colour.
    Color CurrentColor();
    // Only the channels of the mask change.
    void SetCurrentColor(Color value);

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;

private:
    void FindSource();
    Ref<SceneObject> target;
    Ref<IColored> source;
    Ref<Renderer> meshRenderer;
    DESCRIBE(TweenColor, Tweener, beginColor, endColor, useChanelMask, target)
};

// Changes the light of the whole scene.
class TweenAmbientLight : public Tweener {
public:
    Color beginColor, endColor;
    static Ref<TweenAmbientLight> SetGlobalAmbientColor(SceneObject& object, Color color, float duration);
    static Color AmbientColor();

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override;
    DESCRIBE(TweenAmbientLight, Tweener, beginColor, endColor)
};

}

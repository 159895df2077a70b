#pragma once

#include <array>

#include "engine/graphics/Colored.h"
#include "engine/graphics/Renderer.h"
#include "legacy/tweens/Tweener.h"

namespace Modules::Legacy {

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

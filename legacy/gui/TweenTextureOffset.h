#pragma once

#include "legacy/tweens/TweenComponents.h"

namespace Modules::Legacy {

// Moves the texture on a quad.
class TweenTextureOffset : public ValueTween<Vector2> {
public:
    TweenTextureOffset() { end = Vector2(1); }
    // Prepares the tween; Play starts it.
    static Ref<TweenTextureOffset> SetOffset(SceneObject& object, float duration, Vector2 offset) {
        return Start<TweenTextureOffset>(object, offset, duration, false);
    }
    Vector2 Current() override;
    void SetCurrent(Vector2 value) override;

protected:
    void TweenUpdateRuntime(float progress, bool isFinished) override {
        ValueTween::TweenUpdateRuntime(Clamp01(progress), isFinished);
    }
    DESCRIBE(TweenTextureOffset, ValueTween<Vector2>)
};

}

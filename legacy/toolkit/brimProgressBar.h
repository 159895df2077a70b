#pragma once

#include "legacy/toolkit/brimSprite.h"

namespace Modules::Legacy {

ENUMERATION(FillDirection, Horizontal, Vertical, Radial90, Radial180, Radial360)

// Shows a part of a sprite: a strip, or a sector that sweeps over it. Changes are drawn in the same frame.
class brimProgressBar : public brimSprite {
public:
    FillDirection GetFillDirection() const { return fillDirection; }
    void SetFillDirection(FillDirection value) { Change(fillDirection, value); }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value) { Change(fillAmount, Clamp01(value)); }
    // Fills from the other side, or round the other way.
    bool Invert() const { return invert; }
    void SetInvert(bool value) { Change(invert, value); }
    // The picture is stored turned by a quarter.
    bool Rotated() const { return rotated; }
    void SetRotated(bool value) { Change(rotated, value); }

protected:
    void LateUpdate() override;
    void Build() override;
    void UpdateVertices() override { changed = true; }

private:
    FillDirection fillDirection = FillDirection::Radial360;
    float fillAmount = 1;
    bool invert = false, rotated = false, changed = false;
    DESCRIBE(brimProgressBar, brimSprite, fillDirection, fillAmount, invert, rotated)
};

ENUMERATION(ProgressDirection, Vertical, Horizontal)

// Fills by clipping a sprite.
class brimClippedSpriteProgressBar : public Component {
public:
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value);

protected:
    void OnAwake() override { SetFillAmount(fillAmount); }

private:
    Ref<brimClippedSprite> clippedSprite;
    bool isInversed = false;
    ProgressDirection direction = ProgressDirection::Horizontal;
    float fillAmount = 0;
    DESCRIBE(brimClippedSpriteProgressBar, Component, clippedSprite, isInversed, direction, fillAmount)
};

}

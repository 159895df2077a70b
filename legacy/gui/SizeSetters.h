#pragma once

#include "legacy/toolkit/ScreenSizing.h"

namespace Modules::Legacy {

namespace SizeHelper {

// Each fits one part of an object to the screen, if the object has it.
void RecalculatePosition(Transform& transform, SizeFactor factor, RoundFloatEnum precision);
void RecalculateScale(Transform& transform, SizeFactor factor, RoundFloatEnum precision);
void RecalculateCollider(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision);
void RecalculateMask(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateSizeSprite(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision);
void RecalculateSizeSlicedSprite(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateSizeSpriteFromTexture(const SceneObject& object, SizeFactor factor, Fit fit, RoundFloatEnum precision);
void RecalculateSizeText(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateSizeQuad(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateGrid(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateFOV(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);
void RecalculateSizeParticleSystem(const SceneObject& object, SizeFactor factor, RoundFloatEnum precision);

}

// Fits its object to the screen once, when it wakes.
class SizeSetter : public Component {
public:
    void Init();
    void ForceInit();
    virtual void UpdateSize() = 0;

protected:
    void OnAwake() override { Init(); }
    bool destroyAfterInit = false;
    RoundFloatEnum roundFloatPreference = RoundFloatEnum::DontRoundFloat;

private:
    bool start = false; // has been done, also for a copy
    DESCRIBE(SizeSetter, Component, destroyAfterInit, roundFloatPreference, start)
};

class PositionSetter : public SizeSetter {
public:
    void UpdateSize() override {
        SizeHelper::RecalculatePosition(GetTransform(), positionFactorType, roundFloatPreference);
    }

protected:
    SizeFactor positionFactorType = SizeFactor::MinFactor;
    DESCRIBE(PositionSetter, SizeSetter, positionFactorType)
};

class ScaleSetter : public SizeSetter {
public:
    void UpdateSize() override { SizeHelper::RecalculateScale(GetTransform(), scaleFactorType, roundFloatPreference); }

private:
    SizeFactor scaleFactorType = SizeFactor::MinFactor;
    DESCRIBE(ScaleSetter, SizeSetter, scaleFactorType)
};

class SpriteSetter : public PositionSetter {
public:
    void UpdateSize() override;

private:
    SizeFactor spriteFactorType = SizeFactor::MinFactor;
    DESCRIBE(SpriteSetter, PositionSetter, spriteFactorType)
};

class MaskSetter : public PositionSetter {
public:
    void UpdateSize() override;

private:
    SizeFactor maskFactorType = SizeFactor::MinFactor;
    DESCRIBE(MaskSetter, PositionSetter, maskFactorType)
};

class ColliderSetter : public PositionSetter {
public:
    void UpdateSize() override;

private:
    SizeFactor colliderFactorType = SizeFactor::MinFactor;
    Fit colliderFitType = Fit::DontFit;
    DESCRIBE(ColliderSetter, PositionSetter, colliderFactorType, colliderFitType)
};

}

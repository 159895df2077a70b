#pragma once

#include <vector>

#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace Engine {

enum class ClearMode { Color, Nothing };
DESCRIBE_ENUM(ClearMode, Color, Nothing)

// Looks along z at everything in front of it and draws it into the screen or a texture. Cameras draw in the order of
// their depth.
class Camera : public Component {
public:
    static const std::vector<Camera*>& All();
    // The first enabled camera that draws to the screen.
    static Ref<Camera> Main();

    bool IsOrthographic() const { return isOrthographic; }
    // Half the height of what is seen, in world units; half the screen's when it fits the screen.
    float OrthographicSize() const;
    // One world unit is one reported pixel then, as the interface has it.
    void SetFitsScreen(bool value) { fitsScreen = value; }
    void SetOrthographicSize(float value) { orthographicSize = value; }
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float degrees) { fieldOfView = degrees; }
    // The part of the target that is drawn into, from 0 to 1.
    Rect Viewport() const { return viewport; }
    void SetViewport(Rect value) { viewport = value; }
    float NearPlane() const { return nearPlane; }
    float FarPlane() const { return farPlane; }
    float Depth() const { return depth; }
    void SetDepth(float value) { depth = value; }
    // One bit for each layer of objects that is seen.
    int CullingMask() const { return cullingMask; }
    void SetCullingMask(int value) { cullingMask = value; }
    Color ClearColor() const { return clearColor; }
    void SetClearColor(Color value) { clearColor = value; }
    ClearMode Clears() const { return clears; }
    // One whose target was destroyed draws nothing.
    Ref<RenderTexture> Target() const { return target; }
    bool HasLostTarget() const { return !target.IsEmpty() && !target; }
    void SetTarget(Ref<RenderTexture> value) { target = value; }
    // Redraws the finished picture, which it gets as its main texture.
    Ref<Material> Filter() const { return filter; }

    // Draws once, now, whether enabled or not. Whoever has changed the interface calls Canvas::UpdateAll before.
    void Render();

    // Screen positions are reported pixels from the lower left corner.
    Vector3 ScreenToWorld(Vector3 position) const;
    Vector3 WorldToScreen(Vector3 position) const;
    Vector3 ViewportToWorld(Vector3 position) const;
    Vector3 WorldToViewport(Vector3 position) const;

    // From the world to the device's clip space.
    Matrix ViewProjection() const;
    float Aspect() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vector2 TargetSize() const;
    bool isOrthographic = true, fitsScreen = false;
    float orthographicSize = 960, fieldOfView = 60;
    Rect viewport{0, 0, 1, 1};
    float nearPlane = 0.3f, farPlane = 5000, depth = 0;
    int cullingMask = -1;
    ClearMode clears = ClearMode::Color;
    Color clearColor{0, 0, 0, 1};
    Ref<RenderTexture> target;
    Ref<Material> filter;
    DESCRIBE(Camera, Component, isOrthographic, fitsScreen, orthographicSize, fieldOfView, viewport, nearPlane,
        farPlane, depth, cullingMask, clears, clearColor, target, filter)
};

}

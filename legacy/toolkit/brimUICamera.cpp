#include "legacy/toolkit/brimUICamera.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "legacy/toolkit/Colliders.h"

namespace Modules::Legacy {

DESCRIBED(brimUICamera)

void brimUICamera::OnEnable() {
    const char* fault = !HostCamera() ? "brimUICamera should only be attached to a camera."
        : raycastType == RaycastType::Physics2D && !HostCamera()->IsOrthographic()
        ? "brimUICamera - Physics2D raycast only works with orthographic cameras."
        : nullptr;
    if (!fault) return all.push_back(this);
    Log::Error(fault);
    SetEnabled(false);
}

Ref<Camera> brimUICamera::Showing(const SceneObject& object) {
    for (const auto& each : all)
        if (each && each->FilteredMask() >> object.Layer() & 1) return each->HostCamera();
    return {};
}

Ref<SceneObject> brimUICamera::FindObject(Vector2 screenPosition) const {
    // Nobody sees what lies outside the camera's part of the screen.
    Ref<Camera> camera = HostCamera();
    if (!camera || !camera->IsActiveAndEnabled() ||
        !camera->Viewport().Contains(screenPosition / Application::ScreenSize()))
        return {};
    if (raycastType == RaycastType::Physics2D)
        return OverlapPoint(Vector2(camera->ScreenToWorld({screenPosition, 1})), FilteredMask());
    Vector3 near = camera->ScreenToWorld({screenPosition, camera->NearPlane()}),
            far = camera->ScreenToWorld({screenPosition, camera->FarPlane()});
    Ref<Collider> hit = Raycast(near, far - near, 1, FilteredMask());
    return hit ? &hit->Owner() : nullptr;
}

}

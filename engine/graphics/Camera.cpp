/*
 * Keeps the list of enabled cameras and converts positions between world, viewport and screen.
 * ViewProjection is the base of it all: the viewport conversions apply it or its inverse, and the
 * screen conversions add the camera's part of the target on top. In each of them z is the distance
 * along the camera's view, so a position can be converted there and back.
 */
#include "engine/graphics/Camera.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(Camera)

static std::vector<Camera*>& EnabledCameras() {
    // Never destroyed, so cameras that are disabled while the program ends still find it.
    static auto& enabled = *new std::vector<Camera*>;
    return enabled;
}

const std::vector<Camera*>& Camera::All() { return EnabledCameras(); }
// The order is that of enabling, and Main takes the first match. A camera that is disabled and
// enabled again moves to the end.
void Camera::OnEnable() { EnabledCameras().push_back(this); }
void Camera::OnDisable() { std::erase(EnabledCameras(), this); }

Ref<Camera> Camera::Main() {
    for (Camera* camera : EnabledCameras())
        if (camera->target.IsEmpty() && camera->IsAlive()) return camera;
    return {};
}

// On a screen 1920 high this is 960, so the view spans 1920 units, one for each pixel.
float Camera::OrthographicSize() const { return fitsScreen ? Application::ScreenSize().y / 2 : orthographicSize; }

Vector2 Camera::TargetSize() const {
    return target ? Vector2(target->Width(), target->Height()) : Application::ScreenSize();
}

float Camera::Aspect() const {
    // The viewport counts too: the left half of 1080 x 1920 gives 540 / 1920. Without any height
    // the answer is 1, which avoids a division by zero.
    Vector2 size = TargetSize() * viewport.Size();
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix Camera::ViewProjection() const {
    const Transform& place = GetTransform();
    // Scale plays no part in looking.
    Matrix view = glm::mat4_cast(glm::inverse(place.Rotation()));
    // Matrices are written column by column, so the last four numbers are the shift. It acts on a
    // point before the rotation does.
    view = view *
        Matrix(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -place.Position().x, -place.Position().y, -place.Position().z, 1);
    float depthRange = farPlane - nearPlane;
    Matrix projection(0);
    if (isOrthographic) {
        projection[0][0] = 1 / (OrthographicSize() * Aspect());
        projection[1][1] = 1 / OrthographicSize();
        // Maps the near plane to -1 and the far plane to 1, as the perspective branch does after
        // division by w.
        projection[2][2] = 2 / depthRange;
        projection[3][2] = -(farPlane + nearPlane) / depthRange;
        projection[3][3] = 1;
    } else {
        // Dividing by 360 halves the angle and turns it into radians: 60 degrees give 1 /
        // tan(30°), about 1.73.
        float scale = 1 / std::tan(fieldOfView * Pi / 360);
        projection[0][0] = scale / Aspect();
        projection[1][1] = scale;
        projection[2][2] = (farPlane + nearPlane) / depthRange;
        projection[3][2] = -2 * farPlane * nearPlane / depthRange;
        // Makes w the distance along z, so things shrink as they get farther away.
        projection[2][3] = 1;
    }
    return projection * view;
}

Vector3 Camera::ViewportToWorld(Vector3 position) const {
    // z is the distance from the camera.
    float z = isOrthographic
        ? (2 * position.z - farPlane - nearPlane) / (farPlane - nearPlane)
        : (farPlane + nearPlane - 2 * farPlane * nearPlane / std::max(position.z, 1e-5f)) / (farPlane - nearPlane);
    Vector4 world = glm::inverse(ViewProjection()) * Vector4(position.x * 2 - 1, position.y * 2 - 1, z, 1);
    return Vector3(world) / world.w;
}

Vector3 Camera::WorldToViewport(Vector3 position) const {
    Vector4 clip = ViewProjection() * Vector4(position, 1);
    // Clip depth isn't linear in perspective, so the distance is measured anew. It is negative
    // behind the camera.
    Vector3 away = glm::inverse(GetTransform().Rotation()) * (position - GetTransform().Position());
    return {(clip.x / clip.w + 1) / 2, (clip.y / clip.w + 1) / 2, away.z};
}

Vector3 Camera::ScreenToWorld(Vector3 position) const {
    Vector2 size = TargetSize();
    // With a target 1000 wide and a viewport from 0.5 to 1, pixel 750 gives (0.75 - 0.5) / 0.5 =
    // 0.5, the middle.
    Vector2 inside = (Vector2(position) / size - Vector2(viewport.x, viewport.y)) / viewport.Size();
    return ViewportToWorld({inside, position.z});
}

Vector3 Camera::WorldToScreen(Vector3 position) const {
    Vector3 inside = WorldToViewport(position);
    return {(Vector2(inside) * viewport.Size() + Vector2(viewport.x, viewport.y)) * TargetSize(), inside.z};
}

}

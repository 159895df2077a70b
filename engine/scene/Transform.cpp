/*
 * Holds an object's place relative to its parent and works out the world matrix only when asked.
 * The setters go through MarkMoved, which raises the version and makes the matrix unknown here and
 * below. LocalToWorld asks the parent first, so a known matrix has known ones above it, and
 * MarkMoved can stop where one is unknown.
 */
#include "engine/scene/Transform.h"

#include <cmath>
#include <glm/gtc/epsilon.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/SceneObject.h"

namespace Engine {

DESCRIBED(Transform)

Transform* Transform::ParentTransform() const { return Owner().Parent() ? &Owner().Parent()->GetTransform() : nullptr; }

void Transform::SetLocalPosition(Vector3 value) {
    if (localPosition == value) return;
    localPosition = value;
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion value) {
    if (localRotation == value) return;
    localRotation = value;
    MarkMoved();
}

Vector3 Transform::AnglesOf(Quaternion rotation) const {
    // While the rotation still matches the stored angles, these are given back, wrapped to 0 up to
    // 360: -90 becomes 270 and 450 becomes 90.
    if (glm::any(glm::epsilonNotEqual(rotation, FromEuler(angles), 1e-6f))) return ToEuler(rotation);
    return angles - glm::floor(angles / 360.0f) * 360.0f;
}

void Transform::SetLocalScale(Vector3 value) {
    if (localScale == value) return;
    localScale = value;
    MarkMoved();
}

void Transform::MarkMoved() {
    version++;
    // Whoever is unknown already has told everything below.
    if (!isWorldKnown) return;
    isWorldKnown = false;
    for (SceneObject* child : Owner().Children()) child->GetTransform().MarkMoved();
}

Matrix Transform::LocalToParent() const {
    // A point is scaled, then turned, then moved: (1, 0, 0) with scale 2, a quarter turn about z
    // and position (5, 0, 0) lands on (5, 2, 0).
    return glm::scale(glm::translate(Matrix(1), LocalPosition()) * glm::mat4_cast(localRotation), localScale);
}

const Matrix& Transform::LocalToWorld() const {
    Settle();
    if (isWorldKnown) return world;
    const Transform* parent = ParentTransform();
    world = parent ? parent->LocalToWorld() * LocalToParent() : LocalToParent();
    isWorldKnown = true;
    return world;
}

int Transform::Version() const {
    // Makes the matrix known again, so that the next move of a parent reaches this transform and
    // raises its version.
    LocalToWorld();
    return version;
}

Vector3 Transform::ToWorld(Vector3 point) const { return Vector3(LocalToWorld() * Vector4(point, 1)); }

Vector3 Transform::ToLocal(Vector3 point) const {
    Vector3 local(WorldToLocal() * Vector4(point, 1));
    if (std::isfinite(local.x) && std::isfinite(local.y) && std::isfinite(local.z)) return local;
    // Something is squeezed to nothing; what counts is where the point lies when that has its full size.
    const Transform* parent = ParentTransform();
    // Undoes position, rotation and scale in that order. At position 5 with scale 0 and no turn,
    // world 7 gives 2.
    local = glm::inverse(localRotation) * ((parent ? parent->ToLocal(point) : point) - LocalPosition());
    for (int i = 0; i < 3; i++) local[i] /= localScale[i] != 0 ? localScale[i] : 1;
    return local;
}

Quaternion Transform::Rotation() const {
    const Transform* parent = ParentTransform();
    return parent ? parent->Rotation() * localRotation : localRotation;
}

Vector3 Transform::Scale() const {
    // Unlike FullScale, zeros stay zeros here.
    const Transform* parent = ParentTransform();
    return parent ? parent->Scale() * localScale : localScale;
}

void Transform::SetPosition(Vector3 value) {
    const Transform* parent = ParentTransform();
    SetLocalPosition(parent ? parent->ToLocal(value) : value);
}

void Transform::SetRotation(Quaternion value) {
    const Transform* parent = ParentTransform();
    // Under a parent turned by 90 degrees about z, a wanted 120 leaves a local 30.
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * value : value);
}

}

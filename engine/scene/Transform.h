#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// Where an object is, in its parent and in the world: x right, y up, smaller z nearer to the camera.
class Transform : public Component {
public:
    Vector3 LocalPosition() const { return Settled().localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEuler() const { return AnglesOf(localRotation); }
    Vector3 LocalScale() const { return localScale; }
    virtual void SetLocalPosition(Vector3 value);
    void SetLocalRotation(Quaternion value);
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(FromEuler(angles = degrees)); }
    void SetLocalScale(Vector3 value);
    void SetLocalScale(float value) { SetLocalScale(Vector3(value)); }

    Vector3 Position() const { return Vector3(LocalToWorld()[3]); }
    Quaternion Rotation() const;
    Vector3 Euler() const { return AnglesOf(Rotation()); }
    // What the scales of all parents come to, exact as long as none is turned between them.
    Vector3 Scale() const;
    void SetPosition(Vector3 value);
    void SetRotation(Quaternion value);
    void SetEuler(Vector3 degrees) { SetRotation(FromEuler(angles = degrees)); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }

    Vector3 ToWorld(Vector3 localPoint) const;
    Vector3 ToLocal(Vector3 worldPoint) const;
    Matrix LocalToParent() const;
    const Matrix& LocalToWorld() const;
    Matrix WorldToLocal() const { return glm::inverse(LocalToWorld()); }
    // Changes whenever the place in the world does; for whoever keeps something that depends on it.
    int Version() const;

    Transform* ParentTransform() const;

protected:
    // Everything below has to find its place in the world again.
    void MarkMoved();
    // The same when it lies below another parent.
    virtual void MarkParentChanged() { MarkMoved(); }
    // A rectangle works its position out of its anchors before it is read.
    virtual void Settle() const {}
    const Transform& Settled() const {
        Settle();
        return *this;
    }

    mutable Vector3 localPosition{0};

private:
    friend class SceneObject;
    // Several angles mean the same rotation. Those that were written hold for as long as they mean it.
    Vector3 AnglesOf(Quaternion rotation) const;
    Quaternion localRotation{1, 0, 0, 0};
    Vector3 angles{0}; // as written last
    Vector3 localScale{1};
    mutable Matrix world{1};
    mutable bool isWorldKnown = false;
    mutable int version = 0;

    DESCRIBE(Transform, Component, Engine::Named(localPosition, "position"), Engine::Named(localRotation, "rotation"),
        Engine::Named(localScale, "scale"))
};

}

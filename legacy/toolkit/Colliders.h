#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/Mesh.h"
#include "engine/scene/Transform.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Something solid. While it is enabled, a touch finds it by a ray from the camera.
class Collider : public Component {
public:
    static const std::vector<Collider*>& All();
    ~Collider() override;
    // How far along the ray it is hit, in lengths of `direction`; nothing when the ray misses.
    virtual std::optional<float> Raycast(Vector3 origin, Vector3 direction) const = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
    DESCRIBE(Collider, Component)
};

// Without a width or height it is never hit.
class BoxCollider : public Collider {
public:
    Vector3 center{0}, size{1};
    std::optional<float> Raycast(Vector3 origin, Vector3 direction) const override;
    DESCRIBE(BoxCollider, Collider, center, size)
};

class MeshCollider : public Collider {
public:
    Ref<Mesh> mesh;
    bool isConvex = false;
    std::optional<float> Raycast(Vector3 origin, Vector3 direction) const override;
    DESCRIBE(MeshCollider, Collider, mesh, isConvex)
};

// An area of the plane with any outline. An open one is a mere line and holds no point.
class PolygonCollider2d : public Component {
public:
    std::vector<Vector2> points;
    bool isClosed = true;
    bool Contains(Vector2 worldPoint) const;
    DESCRIBE(PolygonCollider2d, Component, points, isClosed)
};

// The nearest collider that the ray hits; empty when it hits none. Only objects on layers with a bit in the mask count.
Ref<Collider> Raycast(Vector3 origin, Vector3 direction, float distance, int layerMask);
// An object with a flat collider around the point.
Ref<SceneObject> OverlapPoint(Vector2 worldPoint, int layerMask);

}

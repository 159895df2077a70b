#include "legacy/toolkit/Colliders.h"

#include "engine/scene/Scene.h"
#include "engine/ui/BoxCollider2d.h"

namespace Modules::Legacy {

DESCRIBED(Collider)
DESCRIBED(BoxCollider)
DESCRIBED(MeshCollider)
DESCRIBED(PolygonCollider2d)

static std::vector<Collider*>& Enabled() {
    static auto& enabled = *new std::vector<Collider*>;
    return enabled;
}

const std::vector<Collider*>& Collider::All() { return Enabled(); }
Collider::~Collider() { std::erase(Enabled(), this); }
void Collider::OnEnable() { Enabled().push_back(this); }
void Collider::OnDisable() { std::erase(Enabled(), this); }

std::optional<float> BoxCollider::Raycast(Vector3 origin, Vector3 direction) const {
    Vector3 scale = GetTransform().Scale();
    if (size.x == 0 || size.y == 0 || scale.x == 0 || scale.y == 0 || scale.z == 0) return {};
    Matrix toLocal = GetTransform().WorldToLocal();
    Vector3 from = Vector3(toLocal * Vector4(origin, 1)) - center, along = Vector3(toLocal * Vector4(direction, 0)),
            half = glm::abs(size) * 0.5f;
    float enter = 0, leave = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; axis++) {
        if (along[axis] == 0) {
            if (std::abs(from[axis]) > half[axis]) return {};
            continue;
        }
        float a = (-half[axis] - from[axis]) / along[axis], b = (half[axis] - from[axis]) / along[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<float> MeshCollider::Raycast(Vector3 origin, Vector3 direction) const {
    std::optional<float> nearest;
    if (!mesh) return nearest;
    const Matrix& toWorld = GetTransform().LocalToWorld();
    auto corner = [&](std::size_t index) {
        return Vector3(toWorld * Vector4(mesh->Vertices()[mesh->Triangles()[index]], 1));
    };
    for (std::size_t i = 0; i + 2 < mesh->Triangles().size(); i += 3) {
        Vector3 start = corner(i), side1 = corner(i + 1) - start, side2 = corner(i + 2) - start;
        Vector3 across = glm::cross(direction, side2);
        float volume = glm::dot(side1, across);
        if (volume == 0) continue;
        Vector3 away = origin - start, turned = glm::cross(away, side1);
        float u = glm::dot(away, across) / volume, v = glm::dot(direction, turned) / volume,
              distance = glm::dot(side2, turned) / volume;
        if (u >= 0 && v >= 0 && u + v <= 1 && distance >= 0 && (!nearest || distance < *nearest)) nearest = distance;
    }
    return nearest;
}

bool PolygonCollider2d::Contains(Vector2 worldPoint) const {
    if (!isClosed) return false;
    Vector2 point(GetTransform().ToLocal({worldPoint, GetTransform().Position().z}));
    bool isInside = false;
    for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
        Vector2 a = points[i], b = points[j];
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            isInside = !isInside;
    }
    return isInside;
}

Ref<Collider> Raycast(Vector3 origin, Vector3 direction, float distance, int layerMask) {
    Ref<Collider> nearest;
    for (Collider* collider : Collider::All()) {
        if (!(layerMask >> collider->Owner().Layer() & 1)) continue;
        auto hit = collider->Raycast(origin, direction);
        if (hit && *hit <= distance && (!nearest || *hit < distance)) {
            nearest = collider;
            distance = *hit;
        }
    }
    return nearest;
}

Ref<SceneObject> OverlapPoint(Vector2 worldPoint, int layerMask) {
    Ref<SceneObject> found;
    auto look = [&]<class T>(const std::vector<Ref<T>>& colliders) {
        for (const Ref<T>& collider : colliders)
            if (collider->IsActiveAndEnabled() && (layerMask >> collider->Owner().Layer() & 1) &&
                collider->Contains(worldPoint) &&
                (!found || collider->GetTransform().Position().z < found->GetTransform().Position().z))
                found = &collider->Owner();
    };
    look(Scene::FindAll<BoxCollider2d>());
    look(Scene::FindAll<PolygonCollider2d>());
    return found;
}

}

#pragma once

#include <vector>

#include "engine/graphics/Camera.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(RaycastType, Physics3D, Physics2D)

// Lets touches reach what the camera beside it shows.
class brimUICamera : public Component {
public:
    // Those that are enabled, the oldest first.
    static const std::vector<Ref<brimUICamera>>& All() { return all; }
    // The first camera that shows the object's layer; empty when none does.
    static Ref<Camera> Showing(const SceneObject& object);

    Ref<Camera> HostCamera() const { return GetComponent<Camera>(); }
    int FilteredMask() const { return HostCamera() ? raycastLayerMask & HostCamera()->CullingMask() : 0; }
    void AssignRaycastLayerMask(int mask) { raycastLayerMask = mask; }
    // What the player touches at the point of the screen.
    Ref<SceneObject> FindObject(Vector2 screenPosition) const;

protected:
    void OnEnable() override;
    void OnDisable() override { std::erase(all, Ref(this)); }

private:
    static inline std::vector<Ref<brimUICamera>> all;
    int raycastLayerMask = -1;
    RaycastType raycastType = RaycastType::Physics3D;
    DESCRIBE(brimUICamera, Component, raycastLayerMask, raycastType)
};

}

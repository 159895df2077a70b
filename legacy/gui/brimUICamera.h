#pragma once

#include "engine/graphics/Camera.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

class brimUIItem;

enum class RaycastType { Physics3D, Physics2D };
DESCRIBE_ENUM(RaycastType, Physics3D, Physics2D)

// Lets touches reach what the camera beside it shows.
class brimUICamera : public Component {
public:
    Ref<Camera> HostCamera() const { return GetComponent<Camera>(); }
    int FilteredMask() const { return HostCamera() ? raycastLayerMask & HostCamera()->CullingMask() : 0; }
    void AssignRaycastLayerMask(int mask) { raycastLayerMask = mask; }
    // True when something lies under the point of the screen; the item is empty when that is none.
    bool FindItem(Vector2 screenPosition, Ref<brimUIItem>& item) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    int raycastLayerMask = -1;
    RaycastType raycastType = RaycastType::Physics3D;
    DESCRIBE(brimUICamera, Component, raycastLayerMask, raycastType)
};
}

#pragma once

#include "engine/ui/BoxCollider2d.h"

namespace Modules::General {

// Keeps a touchable area as large as a rectangle of the interface.
class Box2dColliderScaler : public Engine::Component {
protected:
    void OnRectChanged() override;

private:
    Engine::Ref<Engine::RectTransform> rootTransform;
    Engine::Ref<Engine::BoxCollider2d> rootCollider;
    DESCRIBE(Box2dColliderScaler, Engine::Component, rootTransform, rootCollider)
};

}

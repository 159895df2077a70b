#include "framework/general/helpers/Box2dColliderScaler.h"

namespace Modules::General {

DESCRIBED(Box2dColliderScaler)

void Box2dColliderScaler::OnRectChanged() {
    if (rootTransform && rootCollider) rootCollider->Cover(rootTransform->GetRect());
}

}

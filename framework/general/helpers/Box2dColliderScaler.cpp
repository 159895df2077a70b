#include "framework/general/helpers/Box2dColliderScaler.h"

namespace Modules::General {

void Box2dColliderScaler::OnRectChanged() {
    if (rootTransform && rootCollider) rootCollider->Cover(rootTransform->GetRect());
}

}

#include "game/play/pieces/SideHintArray.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "game/common/TapticManager.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(SideHintArray)

void SideHintArray::OnEnable() {
    Listen(moveToButton->OnClick, &SideHintArray::PressArrow);
    GetTransform().SetLocalScale(0);
    Engine::Tween::Scale(&GetTransform(), Vector3(1), 0.25f).SetEase(Engine::Ease::OutBack);
}

void SideHintArray::PressArrow() {
    TapticManager::Instance()->PlayTaptic(TapticEventType::HintArrowClick);
    OnMoveToActiveZone();
}

void SideHintArray::PointTo(Vector2 target, Vector2 middle, Engine::Rect area) {
    Vector2 direction = Engine::Normalized(target - middle), center = area.Center(), half = area.Size() / 2.0f;
    // From the middle along the direction to the first side that is met.
    float distance = 1e9f;
    for (int axis = 0; axis < 2; axis++)
        if (direction[axis] != 0)
            distance = std::min(
                distance, (center[axis] + std::copysign(half[axis], direction[axis]) - middle[axis]) / direction[axis]);
    GetTransform().SetPosition({middle + direction * distance, GetTransform().Position().z});
    GetTransform().SetLocalEuler({0, 0, glm::degrees(std::atan2(-direction.x, direction.y))});
}

}

#include "ui/scroll/DragWidgets.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Errors.h"
#include "engine/scene/Scene.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(ScrollRectHandler)
DESCRIBED(ScrollDots)
DESCRIBED(EventSystemHelper)

void ScrollRectHandler::SetDragging(bool value) {
    if (std::exchange(isDragging, value) != value) OnDragStateChanged(value);
}

void ScrollDots::Initialize(int dotQuantity) {
    activeDot->Owner().SetParent(&Owner());
    activeDot->Owner().SetActive(false);
    for (const auto& dot : allDots)
        if (dot) Engine::Destroy(&dot->Owner());
    allDots.clear();
    if (dotQuantity <= 0) return;
    auto storage = ContentStorage::Instance();
    auto prefab = storage ? storage->PrefabByType(CommonPrefabType::Dot) : Ref<Engine::SceneObject>();
    if (!prefab) throw Engine::InvalidOperationError("The registry has no template for dots.");
    for (int i = 0; i < dotQuantity; i++)
        allDots.push_back(&ObjectCreator::CreateObject(prefab, &Owner())->GetTransform());
    SetIndex(0);
}

void ScrollDots::SetIndex(int index) {
    if (index < 0 || index >= static_cast<int>(allDots.size()))
        throw Engine::IndexOutOfRangeError("There is no dot " + std::to_string(index) + ".");
    activeDot->Owner().SetActive(true);
    activeDot->Owner().SetParent(&allDots[index]->Owner());
    activeDot->SetLocalPosition({0, 0, 0});
    activeDot->SetLocalScale({1, 1, 1});
}

void ScrollDots::OnPointerClick(PointerEvent& event) {
    auto away = [x = event.WorldPosition().x](const auto& dot) { return std::abs(dot->Position().x - x); };
    auto nearest = std::ranges::min_element(allDots, {}, away);
    if (nearest != allDots.end()) OnPressed(static_cast<int>(nearest - allDots.begin()));
}

}

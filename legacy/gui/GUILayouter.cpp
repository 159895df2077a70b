#include "legacy/gui/GUILayouter.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Transform.h"
#include "legacy/textures/brimSystem.h"
#include "legacy/toolkit/ScreenSizing.h"

namespace Modules::Legacy {

DESCRIBED(GUILayoutCell)
DESCRIBED(GUILayouter)
DESCRIBED(GUILayoutUpdater)
DESCRIBED(TweenGUICellSize)

void GUILayoutCell::OnAwake() {
    InitHandlerObjects();
    if (!std::exchange(isSizeFinal, true)) MultiplyRetinaSize();
}

void GUILayoutCell::MultiplyRetinaSize() {
    if (type == GUILayoutCellType::FixedSize && brimSystem::IsRetina()) sizeValue *= 2;
}

void GUILayoutCell::InitHandlerObjects() {
    if (cachedName.empty()) cachedName = Owner().Name();
    for (const auto& object : layoutHandlerObjects) {
        auto handler = object ? object->GetComponent<ILayoutCellHandler>() : Ref<ILayoutCellHandler>();
        // The layouter around the cell would divide itself for ever.
        if (!handler || (handler.As<GUILayouter>() && Owner().IsBelow(*object))) {
            Owner().SetName(cachedName + "(NOT_FOUND_HANDLERS)");
            Log::Warning("no handlers found in GUILayoutCell references, sceneObject name = " + cachedName);
        } else if (std::find(layoutHandlers.begin(), layoutHandlers.end(), handler) == layoutHandlers.end()) {
            layoutHandlers.push_back(handler);
        }
    }
}

void GUILayoutCell::Reposition(GUILayouterType layouterType, Rect rect) {
    receivedType = layouterType;
    receivedRect = rect;
    Vector3 place = GetTransform().LocalPosition();
    if (layouterType == GUILayouterType::Horizontal)
        place.x = rect.Center().x;
    else
        place.y = rect.Center().y;
    GetTransform().SetLocalPosition(place);
    if (layoutHandlers.empty()) InitHandlerObjects();
    for (const auto& handler : std::vector(layoutHandlers))
        if (handler) handler->RepositionForCell({layouterType, cellContentAnchor, rect});
}

void GUILayouter::OnAwake() {
    GUIOrientationManager::OnDeviceOrientationChanged += Bind(this, &GUILayouter::OnRotated);
    if (isRootLayouter) ResetLayouter(); // a copy takes the screen itself
}

void GUILayouter::OnStart() {
    if (!isRootLayouter) return;
    if (rotationType != GUILayouterRotationType::Both)
        Owner().SetActive(rotationType == GUIOrientationManager::CurrentRotationType());
    Initialize();
}

void GUILayouter::OnEnable() {
    if (isDirty) StartRoutine(InitializeAtEndOfFrame());
}

Routine GUILayouter::InitializeAtEndOfFrame() {
    co_await EndOfFrame();
    isDirty = false;
    Initialize();
}

void GUILayouter::OnRotated(GUILayouterRotationType newRotation) {
    if (!isRootLayouter) return;
    if (rotationType != GUILayouterRotationType::Both) Owner().SetActive(newRotation == rotationType);
    ResetLayouter();
    isDirty = true;
    if (IsActiveAndEnabled()) StartRoutine(InitializeAtEndOfFrame());
}

void GUILayouter::Initialize() {
    if (occupiedPixels) return;
    auto [smaller, larger] = std::minmax({float(ScreenDimensions::Width()), float(ScreenDimensions::Height())});
    auto rotation =
        rotationType == GUILayouterRotationType::Both ? GUIOrientationManager::CurrentRotationType() : rotationType;
    bool isLandscape = rotation == GUILayouterRotationType::Landscape;
    SetOccupiedPixels(Rect{0, 0, isLandscape ? larger : smaller, isLandscape ? smaller : larger});
}

void GUILayouter::SetOccupiedPixels(std::optional<Rect> value) {
    occupiedPixels = value;
    UpdateLayout();
}

std::vector<Ref<GUILayoutCell>> GUILayouter::CollectCells() const {
    std::vector<Ref<GUILayoutCell>> cells;
    for (SceneObject* child : Owner().Children())
        if (child->IsAlive())
            for (const auto& cell : child->GetComponents<GUILayoutCell>()) cells.push_back(cell);
    return cells;
}

void GUILayouter::UpdateLayout() {
    auto cells = CollectCells();
    if (cells.empty() || !occupiedPixels) return;
    bool isHorizontal = type == GUILayouterType::Horizontal;
    int extent = int(isHorizontal ? occupiedPixels->width : occupiedPixels->height), fixed = 0;
    float breadth = isHorizontal ? occupiedPixels->height : occupiedPixels->width, weights = 0;
    bool hasFlexible = false;
    for (const auto& cell : cells) {
        switch (cell->GetType()) {
        case GUILayoutCellType::FixedSize: fixed += int(cell->SizeValue()); break;
        case GUILayoutCellType::RelativeFixedSize: fixed += int(cell->SizeValue() * extent); break;
        case GUILayoutCellType::Flexible:
            weights += cell->SizeValue();
            hasFlexible = true;
            break;
        }
    }
    if (hasFlexible && weights <= 0 && extent > fixed)
        Log::Error(Owner().Name() + ": Weights for flexible cells is 0!");

    int position = isInversed ? extent : 0;
    for (const auto& cell : cells) {
        if (!cell) continue;
        float length = cell->SizeValue();
        if (cell->GetType() == GUILayoutCellType::RelativeFixedSize) length *= extent;
        if (cell->GetType() == GUILayoutCellType::Flexible)
            length = weights > 0 ? length * (extent - fixed) / weights : 0;
        float center = position + (isInversed ? -length : length) / 2;
        Vector2 size = isHorizontal ? Vector2(length, breadth) : Vector2(breadth, length);
        Vector2 corner = (isHorizontal ? Vector2(center, 0) : Vector2(0, center)) - size * 0.5f;
        position += isInversed ? -int(length) : int(length);
        cell->Reposition(type, {corner.x, corner.y, size.x, size.y});
    }
}

void GUILayouter::RepositionForCell(const LayoutCellInfo& info) {
    SetOccupiedPixels(info.cellRect);
    GetTransform().SetLocalPosition(AtCellEdge({0, 0, GetTransform().LocalPosition().z}, info));
}

void TweenGUICellSize::SetCurrent(float value) {
    if (!target) return;
    target->SetSizeValue(value);
    SceneObject* above = target->Owner().Parent();
    if (auto layouter = above ? above->GetComponent<GUILayouter>() : Ref<GUILayouter>()) layouter->UpdateLayout();
}

}

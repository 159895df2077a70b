#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "legacy/gui/GUIOrientationManager.h"
#include "legacy/toolkit/LayoutCell.h"
#include "legacy/tweens/TweenComponents.h"

namespace Modules::Legacy {

ENUMERATION(GUILayoutCellType, FixedSize, Flexible, RelativeFixedSize)

// A slice of a layouter's rectangle. It moves to its middle and tells the listed objects how much room they have.
class GUILayoutCell : public Component {
public:
    GUILayoutCellType GetType() const { return type; }
    void SetType(GUILayoutCellType value) { type = value; }
    // The type says what it is: pixels, a part of the layouter's length, or a weight among the flexible cells.
    float SizeValue() const { return sizeValue; }
    void SetSizeValue(float value) {
        SetFixedSizeValue(value);
        MultiplyRetinaSize();
    }
    void SetFixedSizeValue(float value) {
        sizeValue = value;
        isSizeFinal = true;
    }
    AnchorType CellContentAnchor() const { return cellContentAnchor; }
    Rect ReceivedRect() const { return receivedRect; }
    GUILayouterType ReceivedType() const { return receivedType; }
    const std::vector<Ref<SceneObject>>& LayoutHandlerObjects() const { return layoutHandlerObjects; }

    // From now on the object is told how much room it has.
    void AddHandlerObject(Ref<SceneObject> object) {
        layoutHandlerObjects.push_back(object);
        InitHandlerObjects();
    }
    void InitHandlerObjects();
    void ResetLayoutHandlers() { layoutHandlers.clear(); }
    void Reposition(GUILayouterType layouterType, Rect rect);

protected:
    void OnAwake() override;
    virtual void MultiplyRetinaSize();

private:
    GUILayoutCellType type = GUILayoutCellType::FixedSize;
    std::vector<Ref<SceneObject>> layoutHandlerObjects;
    float sizeValue = 0;
    bool isSizeFinal = false; // fits the pictures' density already, as in a copy
    AnchorType cellContentAnchor = AnchorType::Center;
    Rect receivedRect;
    GUILayouterType receivedType = GUILayouterType::Horizontal;
    std::vector<Ref<ILayoutCellHandler>> layoutHandlers;
    std::string cachedName;
    DESCRIBE(GUILayoutCell, Component, Engine::Named(type, "cellType"), layoutHandlerObjects, sizeValue, isSizeFinal,
        cellContentAnchor)
};

// Divides a rectangle of pixels among the cells directly below it, along one axis. A root layouter takes the whole
// screen.
class GUILayouter : public Component, public ILayoutCellHandler {
public:
    bool IsRootLayouter() const { return isRootLayouter; }
    void SetRootLayouter(bool value) { isRootLayouter = value; }
    GUILayouterType GetType() const { return type; }
    void SetType(GUILayouterType value) { type = value; }
    void SetRotationType(GUILayouterRotationType value) { rotationType = value; }
    const std::optional<Rect>& OccupiedPixels() const { return occupiedPixels; }
    void SetOccupiedPixels(std::optional<Rect> value);

    void UpdateLayout();
    // Takes the screen, unless it has been laid out already.
    void Initialize();
    void ResetLayouter() { occupiedPixels.reset(); }
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnStart() override;

private:
    std::vector<Ref<GUILayoutCell>> CollectCells() const;
    void OnRotated(GUILayouterRotationType newRotation);
    Routine InitializeAtEndOfFrame();

    GUILayouterType type = GUILayouterType::Horizontal;
    GUILayouterRotationType rotationType = GUILayouterRotationType::Both;
    bool isRootLayouter = true;
    bool isInversed = false; // the first cell lies at the right or upper end
    bool isDirty = false;    // the screen has been turned since the last layout
    std::optional<Rect> occupiedPixels;
    DESCRIBE(GUILayouter, Component, Engine::Named(type, "layoutType"), rotationType, isRootLayouter, isInversed,
        occupiedPixels)
};

// A mark that scenes may carry.
class GUILayoutUpdater : public Component {
    DESCRIBE(GUILayoutUpdater, Component)
};

// Changes a layout cell and lays its neighbours out anew.
class TweenGUICellSize : public ValueTween<float> {
public:
    Ref<GUILayoutCell> target;
    float Current() override { return target ? target->SizeValue() : 0; }
    void SetCurrent(float value) override;
    DESCRIBE(TweenGUICellSize, ValueTween<float>, target)
};

}

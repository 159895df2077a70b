#pragma once

#include <vector>

#include "legacy/gui/brimUIItem.h"
#include "legacy/toolkit/brimUICamera.h"

namespace Modules::Legacy {

// The time that the toolkit's controls move by: it goes on while the game stands still.
namespace brimUITime {

float DeltaTime();

}

// Brings every frame's touches to the items under them. There is one, on an object of its own; it is made when
// somebody asks for it.
class brimUIManager : public Component {
public:
    static constexpr int MAX_MULTI_TOUCH_COUNT = 5;
    static constexpr float SWIPE_THRESHOLD_PERCENT = 0.05f;

    static Ref<brimUIManager> Instance();
    static Ref<brimUIManager> InstanceIfExist() { return instance; }

    // Raised when a touch has begun, on an item or beside all of them.
    EventOf<brimUIManager> OnAnyPress;
    // Raised in every frame, also while the input is off.
    EventOf<brimUIManager> OnInputUpdate;
    EventOf<brimUIManager, float> OnScrollWheelChange;

    // Switching it off takes the touches in progress away: what is pressed is released without a click, except an item
    // that stays pressed when the finger slides off.
    bool InputEnabled() const { return inputEnabled; }
    void SetInputEnabled(bool value);
    // While one of these is set no item hears anything.
    bool LockedForTransition = false, LockedForPopupAnimations = false, LockedForPlayAnimation = false;
    void DisableTouchesForScreenTransition() { LockedForTransition = true; }
    bool IsEnabledInputTouches() const {
        return inputEnabled && !LockedForTransition && !LockedForPopupAnimations && !LockedForPlayAnimation;
    }

    // While an item is forced, all others are dead.
    void ForceUIItem(Ref<brimUIItem> item) { forcedUIItem = item; }
    Ref<brimUIItem> GetForcedItem() const { return forcedUIItem; }
    void ResetForcedUIItem() { forcedUIItem = {}; }

    Ref<brimUIItem> PressedUIItem() const {
        return useMultiTouch ? pressedUIItems.empty() ? Ref<brimUIItem>() : pressedUIItems.back() : pressedUIItem;
    }
    const std::vector<Ref<brimUIItem>>& PressedUIItems() const { return pressedUIItems; }
    bool UseMultiTouch() const { return useMultiTouch; }
    void SetUseMultiTouch(bool value);
    // A touch that began in this frame has reached an item.
    bool ClaimTouches() const { return claimTouches; }
    // How far a finger goes, in pixels, before it drags.
    float SwipeThreshold() const;

    // Takes the press away from whatever lies in the item, which a drag does when it begins.
    void OverrideClearAllChildrenPresses(Ref<brimUIItem> item);
    bool ReplacePressedUIItem(Ref<brimUIItem> oldItem, Ref<brimUIItem> newItem);
    // An item that is destroyed under a finger leaves it to the one around it: a list follows on without its row.
    void PassOnTouches();
    Ref<brimUIItem> RaycastForUIItem(Vector2 screenPosition) const;

    // An older way to name the camera. It counts until the manager starts.
    Ref<Camera> UICamera() const { return uiCamera; }
    void SetUICamera(Ref<Camera> value) { uiCamera = value; }
    // The first camera that shows the object's layer.
    static Ref<Camera> GetUICameraForControl(const SceneObject& object);

protected:
    void OnAwake() override;
    void OnStart() override;
    void Update() override;

private:
    bool IsBlocked(Ref<brimUIItem> item) const { return forcedUIItem && forcedUIItem != item; }
    bool CheckInputs();
    bool CheckMultiTouchInputs();
    void ReleasePressed();
    void UpdateHover();
    void ClearTouches();
    void ConvertCamera();

    static inline Ref<brimUIManager> instance;

    Ref<Camera> uiCamera;
    int raycastLayerMask = -1;
    bool areHoverEventsTracked = true, useMultiTouch = false;

    bool inputEnabled = true, claimTouches = false, checkForHovers = true;
    Ref<brimUIItem> forcedUIItem, pressedUIItem, overUIItem;
    int pressedFinger = 0;
    std::vector<Ref<brimUIItem>> pressedUIItems; // the item under each touch of this frame
    std::vector<Ref<brimUIItem>> heldUIItems;    // those that some finger holds down
    DESCRIBE(brimUIManager, Component, uiCamera, raycastLayerMask, areHoverEventsTracked, useMultiTouch)
};

}

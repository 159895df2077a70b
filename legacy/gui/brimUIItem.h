#pragma once

#include <string>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(UISoundType, None = 1, Button, OkButton, CancelButton, ForwardButton, BackButton, MenuButton, PlayButton,
    PauseButton, SkipButton)

// Something that can be touched: its colliders are what the brimUIManager finds under a finger. Items may lie in one
// another; what happens to an inner one is told to those around it.
class brimUIItem : public Component {
public:
    using ItemEvent = EventOf<brimUIItem, brimUIItem&>;
    // Raised by every click on any item, with the sound that it should make.
    static inline EventOf<brimUIItem, UISoundType> OnStaticClick;
    // Up comes when the finger leaves the item too, click only when it was lifted on it, release whenever the item
    // hears that the finger has gone.
    ItemEvent OnDown, OnUp, OnClick, OnRelease, OnHoverOver, OnHoverOut;

    bool IsPressed() const { return isPressed; }
    bool IsHoverEnabled() const { return isHoverEnabled; }
    const Touch& LastTouch() const { return touch; }
    Ref<brimUIItem> ParentUIItem() const { return parentUIItem; }
    // Whether the item looks for one around it when it wakes.
    bool IsChildOfAnotherUIItem() const { return isChildOfAnotherUIItem; }
    void SetChildOfAnotherUIItem(bool value) { isChildOfAnotherUIItem = value; }
    // Makes the nearest item on an object above the one around this.
    void UpdateParent();
    void ManuallySetParent(Ref<brimUIItem> value) { parentUIItem = value; }
    void RemoveParent() { parentUIItem = {}; }

    bool Press(const Touch& newTouch) { return Press(newTouch, {}); }
    virtual bool Press(const Touch& newTouch, Ref<brimUIItem> sentFromChild);
    virtual void UpdateTouch(const Touch& newTouch);
    void Release();
    // The finger is over this item now; those that it has left are no longer pressed.
    void CurrentOverUIItem(Ref<brimUIItem> overItem);
    void Exit();
    bool CheckIsUIItemChildOfMe(Ref<brimUIItem> item) const;
    bool HoverOver(Ref<brimUIItem> previous);
    void HoverOut(Ref<brimUIItem> newOver);
    // The item that calls a method by its name right now, for that method.
    static Ref<brimUIItem> Sender() { return sender; }
    // Raises all that a touch would raise.
    void SimulateClick();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void RaiseDown();
    void RaiseUp();
    void RaiseClick();
    void RaiseRelease();
    void Send(const std::string& method);

    UISoundType soundType = UISoundType::Button;
    // The object whose components have the methods that are called by these names.
    Ref<SceneObject> sendMessageTarget;
    std::string SendMessageOnDownMethodName, SendMessageOnUpMethodName, SendMessageOnClickMethodName,
        SendMessageOnReleaseMethodName;
    bool isChildOfAnotherUIItem = false, registerPressFromChildren = false, isHoverEnabled = false;
    bool isOverTouchDisabled = false; // stays pressed when the finger slides off

    static inline Ref<brimUIItem> sender;
    bool isPressed = false, isHoverOver = false;
    Touch touch;
    Ref<brimUIItem> parentUIItem;
    DESCRIBE(brimUIItem, Component, soundType, sendMessageTarget, SendMessageOnDownMethodName,
        SendMessageOnUpMethodName, SendMessageOnClickMethodName, SendMessageOnReleaseMethodName, isChildOfAnotherUIItem,
        registerPressFromChildren, isHoverEnabled, isOverTouchDisabled)
    static void DescribeAttributes(Type& type) { type.AddMethod("SimulateClick", &brimUIItem::SimulateClick); }
};

}

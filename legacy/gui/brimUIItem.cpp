#include "legacy/gui/brimUIItem.h"

#include "engine/scene/SceneObject.h"
#include "legacy/CallByName.h"
#include "legacy/gui/brimUIManager.h"

namespace Modules::Legacy {

DESCRIBED(brimUIItem)

void brimUIItem::OnAwake() {
    if (isChildOfAnotherUIItem) UpdateParent();
}

void brimUIItem::OnStart() {
    brimUIManager::Instance();
    if (isChildOfAnotherUIItem && !parentUIItem) UpdateParent();
}

void brimUIItem::OnDestroy() {
    if (auto manager = brimUIManager::InstanceIfExist()) manager->PassOnTouches();
}

void brimUIItem::UpdateParent() {
    SceneObject* above = Owner().Parent();
    parentUIItem = above ? above->GetComponentAbove<brimUIItem>() : Ref<brimUIItem>();
}

void brimUIItem::Send(const std::string& method) {
    if (method.empty() || !sendMessageTarget) return;
    Ref<brimUIItem> before = std::exchange(sender, this);
    for (const Action& call : MethodsByName(*sendMessageTarget, method)) call();
    sender = before;
}

void brimUIItem::RaiseDown() {
    OnDown(*this);
    Send(SendMessageOnDownMethodName);
}
void brimUIItem::RaiseUp() {
    OnUp(*this);
    Send(SendMessageOnUpMethodName);
}
void brimUIItem::RaiseClick() {
    OnClick(*this);
    OnStaticClick(soundType);
    Send(SendMessageOnClickMethodName);
}
void brimUIItem::RaiseRelease() {
    OnRelease(*this);
    Send(SendMessageOnReleaseMethodName);
}

bool brimUIItem::Press(const Touch& newTouch, Ref<brimUIItem> sentFromChild) {
    if (isPressed) return false;
    touch = newTouch;
    // A child that went when it was pressed is one all the same.
    if ((registerPressFromChildren || sentFromChild.IsEmpty()) && IsEnabled()) {
        isPressed = true;
        RaiseDown();
        if (!isPressed) return true; // who heard of it has taken the press away
    }
    if (parentUIItem) parentUIItem->Press(newTouch, this);
    return true;
}

void brimUIItem::UpdateTouch(const Touch& newTouch) {
    touch = newTouch;
    if (parentUIItem) parentUIItem->UpdateTouch(newTouch);
}

void brimUIItem::Release() {
    for (Ref<brimUIItem> item = this; item; item = item->parentUIItem) {
        if (std::exchange(item->isPressed, false)) {
            item->RaiseUp();
            item->RaiseClick();
        }
        item->RaiseRelease();
    }
}

void brimUIItem::CurrentOverUIItem(Ref<brimUIItem> overItem) {
    for (Ref<brimUIItem> item = this; item && item != overItem; item = item->parentUIItem) {
        if (!item->isPressed) continue;
        if (item->isOverTouchDisabled || item->CheckIsUIItemChildOfMe(overItem)) return;
        item->Exit();
    }
}

void brimUIItem::Exit() {
    if (std::exchange(isPressed, false)) RaiseUp();
}

bool brimUIItem::CheckIsUIItemChildOfMe(Ref<brimUIItem> item) const {
    for (item = item ? item->parentUIItem : item; item; item = item->parentUIItem)
        if (item == this) return true;
    return false;
}

bool brimUIItem::HoverOver(Ref<brimUIItem> previous) {
    if (!std::exchange(isHoverOver, true)) OnHoverOver(*this);
    bool isAboveParent = parentUIItem && parentUIItem->isHoverEnabled && parentUIItem->HoverOver(previous);
    return previous == this || isAboveParent;
}

void brimUIItem::HoverOut(Ref<brimUIItem> newOver) {
    if (std::exchange(isHoverOver, false)) OnHoverOut(*this);
    if (!parentUIItem || !parentUIItem->isHoverEnabled) return;
    if (newOver && (newOver == parentUIItem || parentUIItem->CheckIsUIItemChildOfMe(newOver))) return;
    parentUIItem->HoverOut(newOver);
}

void brimUIItem::SimulateClick() {
    RaiseDown();
    RaiseUp();
    RaiseClick();
    RaiseRelease();
}

}

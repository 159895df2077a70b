#include "legacy/gui/brimUIManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/scheduling/Scheduler.h"

namespace Modules::Legacy {

DESCRIBED(brimUIManager)

float brimUITime::DeltaTime() {
    return Time::Scale() < 0.001f ? std::min(Time::UnscaledDelta(), 1 / 30.0f) : Time::UnscaledDelta();
}

// One that lies on a screen would sleep and go with that, though the buttons of other screens need it, too.
static bool IsOnScreen(const SceneObject& object) { return object.Parent() || !object.Children().empty(); }

Ref<brimUIManager> brimUIManager::Instance() {
    if (instance) return instance;
    auto found = Scene::FindAll<brimUIManager>();
    if (!found.empty() && !IsOnScreen(found.front()->Owner())) return instance = found.front();
    instance = SceneObject::Create("brimUIManager")->AddComponent<brimUIManager>();
    if (!found.empty()) {
        instance->useMultiTouch = found.front()->useMultiTouch;
        instance->checkForHovers = found.front()->areHoverEventsTracked;
    }
    return instance;
}

void brimUIManager::OnAwake() {
    if (!instance && !IsOnScreen(Owner())) instance = this;
    if (Instance() != this) {
        CustomDebug::Log("Discarding unnecessary brimUIManager instance.");
        ConvertCamera();
        return Destroy(this);
    }
    Owner().SetSurvivesLoads(true);
    if (!areHoverEventsTracked) checkForHovers = false;
}

void brimUIManager::OnStart() {
    if (uiCamera) {
        CustomDebug::Log("It is no longer necessary to hook up a camera to the brimUIManager. You can simply attach a "
                         "brimUICamera script to the cameras that interact with UI.");
        ConvertCamera();
    }
    if (brimUICamera::All().empty() && inputEnabled)
        Log::Error("Unable to find any brimUICameras, and no cameras are connected to the brimUIManager. "
                   "You will not be able to interact with the UI.");
}

void brimUIManager::ConvertCamera() {
    if (uiCamera && !uiCamera->GetComponent<brimUICamera>())
        uiCamera->Owner().AddComponent<brimUICamera>()->AssignRaycastLayerMask(raycastLayerMask);
    uiCamera = {};
}

Ref<Camera> brimUIManager::GetUICameraForControl(const SceneObject& object) {
    auto camera = brimUICamera::Showing(object);
    if (!camera) Log::Error("Unable to find UI camera for " + object.Name());
    return camera;
}

Ref<brimUIItem> brimUIManager::RaycastForUIItem(Vector2 screenPosition) const {
    auto cameras = brimUICamera::All();
    std::erase_if(cameras, [](const auto& camera) { return !camera || !camera->HostCamera(); });
    std::stable_sort(cameras.begin(), cameras.end(),
        [](const auto& a, const auto& b) { return a->HostCamera()->Depth() > b->HostCamera()->Depth(); });
    for (const auto& camera : cameras)
        if (auto object = camera->FindObject(screenPosition)) return object->GetComponent<brimUIItem>();
    return {};
}

float brimUIManager::SwipeThreshold() const {
    Vector2 screen = Application::ScreenSize();
    return std::min(screen.x, screen.y) * SWIPE_THRESHOLD_PERCENT;
}

void brimUIManager::SetInputEnabled(bool value) {
    if (auto scheduler = General::Scheduler::Instance()) scheduler->UnscheduleAllMethodForTarget(this);
    if (!std::exchange(inputEnabled, value) || value) return;
    useMultiTouch ? ClearTouches() : ReleasePressed();
}

void brimUIManager::SetUseMultiTouch(bool value) {
    if (useMultiTouch == value) return;
    bool wasEnabled = inputEnabled;
    if (wasEnabled) SetInputEnabled(false);
    useMultiTouch = value;
    if (wasEnabled) SetInputEnabled(true);
}

void brimUIManager::Update() {
    OnInputUpdate();
    if (!IsEnabledInputTouches()) return;
    claimTouches = useMultiTouch ? CheckMultiTouchInputs() : CheckInputs();
    if (float wheel = Input::Wheel().y) OnScrollWheelChange(wheel);
}

void brimUIManager::PassOnTouches() {
    auto passOn = [](Ref<brimUIItem>& item) {
        // Until the frame ends it can still be asked what is around it.
        while (!item.As<brimUIItem>().IsEmpty() && item->IsDoomed()) item = item->ParentUIItem();
    };
    passOn(pressedUIItem);
    passOn(overUIItem);
    for (auto& item : heldUIItems) passOn(item);
}

void brimUIManager::ReleasePressed() {
    if (!pressedUIItem || IsBlocked(pressedUIItem)) return;
    // Who hears of it may switch the input off, which comes here again.
    Ref<brimUIItem> item = std::exchange(pressedUIItem, {});
    item->CurrentOverUIItem({});
    item->Release();
}

bool brimUIManager::CheckInputs() {
    if (DebugGui::IsUsed()) return false;
    PassOnTouches();
    // The newest finger counts, then the one that holds the pressed item.
    std::optional<Touch> touch;
    for (const Touch& each : Input::Touches()) {
        // The mouse's own finger hovers too.
        if (each.finger >= Input::FirstFinger) checkForHovers = false;
        if (each.phase == TouchPhase::Began)
            touch = each;
        else if (!touch && pressedUIItem && each.finger == pressedFinger)
            touch = each;
    }
    bool hasBegun = touch && touch->phase == TouchPhase::Began, isClaimed = false;
    Ref<brimUIItem> item = pressedUIItem;
    bool isHeard = item && !IsBlocked(item);
    if (!touch) {
        ReleasePressed();
    } else if (Ref<brimUIItem> hit = RaycastForUIItem(touch->position); hasBegun) {
        pressedUIItem = {};
        if (item) item->CurrentOverUIItem(hit);
        if (isHeard && item != hit) item->Release();
        if (!IsEnabledInputTouches()) hit = {};
        pressedUIItem = hit;
        pressedFinger = touch->finger;
        if (hit && !IsBlocked(hit)) {
            hit->Press(*touch);
            isClaimed = true;
        }
    } else if (isHeard && (touch->phase == TouchPhase::Ended || hit)) {
        if (touch->phase == TouchPhase::Ended) pressedUIItem = {};
        item->CurrentOverUIItem(hit);
        item->UpdateTouch(*touch);
        if (touch->phase == TouchPhase::Ended) item->Release();
    }
    UpdateHover();
    if (hasBegun) OnAnyPress();
    return isClaimed;
}

void brimUIManager::UpdateHover() {
    Ref<brimUIItem> item;
    if (checkForHovers && !Input::IsMouseHeld()) item = RaycastForUIItem(Input::MousePosition());
    if (item && item->IsHoverEnabled()) {
        if (!item->HoverOver(overUIItem) && overUIItem) overUIItem->HoverOut(item);
        overUIItem = item;
    } else if (overUIItem) {
        overUIItem->HoverOut({});
    }
}

bool brimUIManager::CheckMultiTouchInputs() {
    std::vector<Touch> touches = Input::Touches();
    if (touches.size() > MAX_MULTI_TOUCH_COUNT) touches.resize(MAX_MULTI_TOUCH_COUNT);
    pressedUIItems.clear();
    for (const Touch& touch : touches) pressedUIItems.push_back(RaycastForUIItem(touch.position));
    auto isLive = [](const Ref<brimUIItem>& item) { return item && item->IsActiveAndEnabled(); };

    PassOnTouches();
    std::erase_if(heldUIItems, [](const auto& item) { return !item; });
    // The newest one first.
    for (const auto& item : std::vector(heldUIItems.rbegin(), heldUIItems.rend())) {
        // Who heard of another one may have taken this one from its finger.
        auto place = std::find(heldUIItems.begin(), heldUIItems.end(), item);
        if (place == heldUIItems.end()) continue;
        auto touch = std::find_if(
            touches.begin(), touches.end(), [&](const Touch& each) { return each.finger == item->LastTouch().finger; });
        Ref<brimUIItem> over = touch == touches.end() ? Ref<brimUIItem>() : pressedUIItems[touch - touches.begin()];
        bool hasGone = !isLive(item) || touch == touches.end() || touch->phase == TouchPhase::Ended ||
            touch->phase == TouchPhase::Canceled;
        if (hasGone) heldUIItems.erase(place);
        if (isLive(over)) {
            item->CurrentOverUIItem(over);
            item->UpdateTouch(*touch);
        } else if (hasGone) {
            item->CurrentOverUIItem({});
        }
        if (hasGone) item->Release();
    }
    bool hasBegun = false, isClaimed = false;
    for (std::size_t i = 0; i < touches.size(); i++) {
        if (touches[i].phase != TouchPhase::Began) continue;
        hasBegun = true;
        Ref<brimUIItem> item = i < pressedUIItems.size() ? pressedUIItems[i] : Ref<brimUIItem>();
        if (!isLive(item) || IsBlocked(item) || item->IsPressed()) continue;
        // It is held before it hears of that, since it may switch the input off.
        if (std::find(heldUIItems.begin(), heldUIItems.end(), item) == heldUIItems.end()) heldUIItems.push_back(item);
        item->Press(touches[i]);
        isClaimed = true;
    }
    if (hasBegun) OnAnyPress();
    return isClaimed;
}

// Items that are held hear the same as in the mode for one finger.
void brimUIManager::ClearTouches() {
    for (const auto& item : std::exchange(heldUIItems, {}))
        if (item) {
            item->CurrentOverUIItem({});
            item->Release();
        }
    pressedUIItems.clear();
}

void brimUIManager::OverrideClearAllChildrenPresses(Ref<brimUIItem> item) {
    if (!item) return;
    if (!useMultiTouch && item->CheckIsUIItemChildOfMe(pressedUIItem)) return pressedUIItem->CurrentOverUIItem(item);
    if (useMultiTouch)
        for (const auto& pressed : std::vector(pressedUIItems))
            if (item->CheckIsUIItemChildOfMe(pressed)) return pressed->CurrentOverUIItem(item);
}

bool brimUIManager::ReplacePressedUIItem(Ref<brimUIItem> oldItem, Ref<brimUIItem> newItem) {
    if (!oldItem) return false;
    Ref<brimUIItem>* place = &pressedUIItem;
    if (useMultiTouch) {
        auto found = std::find(pressedUIItems.begin(), pressedUIItems.end(), oldItem);
        if (found == pressedUIItems.end()) return false;
        place = &*found;
    }
    if (*place != oldItem) return false;
    *place = newItem;
    // From now on the finger is the new item's.
    std::replace(heldUIItems.begin(), heldUIItems.end(), oldItem, newItem);
    if (newItem) newItem->UpdateTouch(oldItem->LastTouch());
    oldItem->Release();
    return true;
}

}

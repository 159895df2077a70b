#pragma once

#include <memory>
#include <new>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "engine/core/Type.h"

namespace Engine {

class SceneObject;
class Transform;

// Names a started routine, so that it can be stopped.
struct RoutineHandle {
    int number = 0;
    explicit operator bool() const { return number != 0; }
};

// A part of a scene object: what it shows, or how it behaves.
//
// Order of calls: OnAwake once, inside the call that adds the component or creates its template, as soon as the object
// is active; then OnEnable; OnStart once, in the next frame before the first Update, so values set after creating
// count. OnDisable and OnEnable run inside the call that switches the component or an object above it. Destroying runs
// OnDisable and OnDestroy at the end of the frame.
class Component : public Object {
public:
    ~Component() override;
    // What every frame reads of a component lies in one line of the cache.
    static void* operator new(std::size_t size) { return ::operator new(size, std::align_val_t(64)); }
    static void operator delete(void* memory) { ::operator delete(memory, std::align_val_t(64)); }

    SceneObject& Owner() const { return *owner; }
    Transform& GetTransform() const;
    const std::string& Name() const override;
    void SetName(std::string value) override;

    // The component's own switch. It is at work only when its object is active too.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return isRunning; }

    template <class T> Ref<T> GetComponent() const;
    // The same component as another class or interface; null when it isn't one.
    template <class T> T* As();

    // Runs to the first wait inside this call. Routines end when the object becomes inactive or is destroyed, and can't
    // start on an inactive one.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle routine);
    void StopAllRoutines();

protected:
    // Calls the handler, a method or anything else, whenever the event is raised, until the component is disabled or
    // destroyed. OnEnable is the place for it.
    template <class... Arguments, class Target, class Method>
    void Listen(Event<Arguments...>& event, Method Target::*handler) {
        listening.To(event, Callback<void(Arguments...)>(static_cast<Target*>(this), handler));
    }
    template <class... Arguments, class Handler>
    requires(!std::is_member_pointer_v<Handler>) void Listen(Event<Arguments...>& event, Handler handler) {
        listening.To(event, std::move(handler));
    }

    virtual void OnAwake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    // Every frame. Calling these three on this base class itself says that the component doesn't need them.
    virtual void Update() { needsUpdate = false; }
    virtual void LateUpdate() { needsLateUpdate = false; }
    // Draws with DebugGui; only in debug builds, possibly several times a frame.
    virtual void OnDebugGui() { needsDebugGui = false; }
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    virtual void OnApplicationPause(bool) {}
    virtual void OnApplicationFocus(bool) {}
    virtual void OnApplicationQuit() {}
    // The size of the object's rectangle has changed. Where it lies shows Transform::Version.
    virtual void OnRectChanged() {}
    // The object has got another parent.
    virtual void OnParentChanged() {}
    // An object directly below has come, gone, been switched or changed its place among the others.
    virtual void OnChildrenChanged() {}

private:
    friend class SceneObject;
    friend class Scene;
    // From now on missing for everybody, and neither frames nor events call it any more.
    void Doom() {
        MarkDestroyed();
        listening.End();
        needsUpdate = needsLateUpdate = needsDebugGui = false;
    }

    // In an order without gaps: a frame goes over thousands.
    int wakeNumber = 0;
    SceneObject* owner = nullptr;
    Listening listening;
    bool isEnabled = true;
    bool isAwake = false, isWaking = false, isRunning = false, hasStarted = false;
    bool needsUpdate = true, needsLateUpdate = true, needsDebugGui = true, isListed = false;

    DESCRIBE(Component, (), Engine::Named(isEnabled, "enabled"))
};

// A dynamic_cast compares names, and every frame asks thousands of times. The answer is the same for all components of
// a class.
template <class T> T* Component::As() {
    constexpr std::ptrdiff_t none = PTRDIFF_MIN;
    static auto& ways = *new std::unordered_map<const std::type_info*, std::ptrdiff_t>; // from a component to its T
    auto* here = reinterpret_cast<char*>(this);
    auto [way, isNew] = ways.try_emplace(&typeid(*this), none);
    if (isNew)
        if (T* found = dynamic_cast<T*>(this)) way->second = reinterpret_cast<char*>(found) - here;
    return way->second == none ? nullptr : reinterpret_cast<T*>(here + way->second);
}

}

#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General {

// The object under which singletons are placed that nobody had put into the scene. It outlives scene loads.
Engine::Ref<Engine::SceneObject> AutoSingletonsRoot();

// A component that exists once: class Street : public SingletonBehaviour<Street>. A class that overrides OnAwake or
// OnDestroy calls the one here first.
template <class T> class SingletonBehaviour : public Engine::Component {
public:
    // Makes a missing instance; one that has been destroyed is answered until its frame ends. Once the last one has
    // gone, which happens when the program ends, the answer is empty for good.
    static Engine::Ref<T> Instance() {
        if (!instance.IsEmpty() || isDestroyed) return instance;
        Engine::Ref<Engine::SceneObject> object = Engine::SceneObject::Create(Engine::TypeOf<T>().Name());
        Engine::Ref<T> created = object->AddComponent<T>();
        object->SetParent(AutoSingletonsRoot());
        CustomDebug::LogWarning("Create singleton : " + Engine::TypeOf<T>().FullName());
        return instance = created;
    }
    static Engine::Ref<T> InstanceIfExist() { return instance ? instance : Engine::Ref<T>(); }
    static bool HasFoundInstance() { return static_cast<bool>(instance); }

    // A class that answers false is never found as the instance.
    virtual bool IsSingletonObject() const { return true; }

protected:
    void OnAwake() override {
        if (!IsSingletonObject()) return;
        if (++registrations > 1 && instance)
            CustomDebug::LogWarning("More than one awake of SingletonBehaviour " + Engine::TypeOf<T>().FullName());
        else
            instance = static_cast<T*>(this);
    }

    void OnDestroy() override {
        if (instance == static_cast<T*>(this)) instance = {};
        if (!IsSingletonObject()) return;
        if (registrations <= 0) {
            CustomDebug::LogWarning("More than one destroy of SingletonBehaviour " + Engine::TypeOf<T>().FullName());
        } else if (--registrations == 0) {
            isDestroyed = true;
        }
    }

private:
    static inline Engine::Ref<T> instance;
    static inline int registrations = 0;
    static inline bool isDestroyed = false;

    DESCRIBE_GENERIC(SingletonBehaviour, Engine::Component)
};

}

#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Type.h"
#include "engine/scene/SceneObject.h"
#include "framework/container/ServiceContainer.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "framework/general/start/InitializationStatus.h"

namespace Modules::General {

using Halvex::Ioc::IServiceContainer;
using Halvex::Ioc::ServiceObject;

// A service that needs time to start. It calls exactly one of the two callbacks, once, at once or later.
class IInitializableService {
public:
    using ErrorCallback = std::function<void(InitializationStatus status)>;
    virtual ~IInitializableService() = default;
    virtual void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) = 0;
};

// What a class says about its place in the queue, in its DescribeAttributes.
struct InitQueueServiceAttribute {
    explicit InitQueueServiceAttribute(int order) : order(order) {}
    InitQueueServiceAttribute(int order, Engine::TypeGetter bindTo, std::vector<const Engine::Type*> dependencies = {})
        : order(order), bindTo(bindTo), dependencies(std::move(dependencies)) {}
    int order;
    // The interface under which it is found, or the class itself; without one it isn't registered.
    Engine::TypeGetter bindTo = nullptr;
    std::vector<const Engine::Type*> dependencies;
};

// Says so of a service that is found by an interface.
template <class Interface>
void TakePlace(Engine::Type& type, int order, std::vector<const Engine::Type*> dependencies = {}) {
    type.AddAttribute(InitQueueServiceAttribute(order, &Engine::TypeOf<Interface>, std::move(dependencies)));
}

// For components of which there must be only one: the queue takes the one that lives already.
struct ExistingInstance {
    std::function<Engine::Component*()> find;
};

// Which services the program starts.
class InitializationQueueConfiguration : public ScriptableSingleton<InitializationQueueConfiguration> {
public:
    struct ServiceBinding {
        Engine::TypeName className;
        Engine::Ref<Engine::SceneObject> prefab;
        Engine::Ref<Engine::Asset> asset;
        DESCRIBE(ServiceBinding, (), className, prefab, asset)
    };

    const std::vector<ServiceBinding>& ServiceBindings() const { return serviceBindings; }
    const ServiceBinding* GetBinding(const Engine::Type& type) const;
    void RemoveBinding(const Engine::Type& type);
    void AddBinding(
        const Engine::Type& type, Engine::Ref<Engine::SceneObject> prefab = {}, Engine::Ref<Engine::Asset> asset = {});

private:
    std::vector<ServiceBinding> serviceBindings;
    DESCRIBE(InitializationQueueConfiguration, ScriptableSingleton<InitializationQueueConfiguration>, serviceBindings)
};

// Starts the program's services one at a time, in the order that their classes declare. A service can be found from the
// moment it has started; one that reports a failure stops the queue, one that only warns or that throws doesn't.
class InitializationQueue {
public:
    static InitializationQueue& Instance();
    InitializationQueue();

    Engine::EventOf<InitializationQueue, const ServiceObject&> OnServicePreInit;
    Engine::EventOf<InitializationQueue> OnServicePostInit;
    // A service has failed, and none comes after it.
    Engine::EventOf<InitializationQueue, const std::string& /*reason*/> OnStopped;

    InitializationQueue& SetOnComplete(Engine::Action callback) {
        onComplete = std::move(callback);
        return *this;
    }
    InitializationQueue& SetOnError(Engine::Callback<void(const ServiceObject&, InitializationStatus)> callback) {
        onError = std::move(callback);
        return *this;
    }
    InitializationQueue& AddService(
        const Engine::Type& type, Engine::Ref<Engine::SceneObject> prefab = {}, Engine::Ref<Engine::Asset> asset = {});
    template <class T> InitializationQueue& AddService(Engine::Ref<Engine::SceneObject> prefab = {}) {
        return AddService(Engine::TypeOf<T>(), prefab);
    }
    // Declares the configuration's services, then starts all that are declared.
    void Apply(const InitializationQueueConfiguration& configuration);
    void Apply();

private:
    struct InitializableService {
        const Engine::Type* serviceType;
        int order;
        const Engine::Type* bindTo;
        Engine::Ref<Engine::SceneObject> prefab;
        Engine::Ref<Engine::Asset> asset;
        ServiceObject object;
    };
    // Under the service's interface there may be others, too.
    bool IsRegistered(const InitializableService& entry) const;
    ServiceObject Build(const InitializableService& entry) const;
    void StartNext();
    void Complete(InitializableService entry);
    void GoOn();
    void Fail(const InitializableService& entry, const std::exception_ptr& error);
    std::string ReasonOf(const InitializableService& failed) const;

    Halvex::Ioc::ServiceContainer& container;
    std::vector<InitializableService> declared, waiting;
    InitializableService current{};
    std::vector<ServiceObject> unbound; // have started, and the container doesn't hold them
    std::atomic<int> turn = 0, run = 0;
    Engine::Action onComplete;
    Engine::Callback<void(const ServiceObject&, InitializationStatus)> onError;
};

}

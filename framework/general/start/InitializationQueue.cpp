#include "framework/general/start/InitializationQueue.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "framework/container/FluentDescriptor.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"

namespace Modules::General {

using Engine::Ref;
using Engine::Type;

DESCRIBED(InitializationQueueConfiguration::ServiceBinding)
DESCRIBED(InitializationQueueConfiguration)

const InitializationQueueConfiguration::ServiceBinding* InitializationQueueConfiguration::GetBinding(
    const Type& type) const {
    for (const ServiceBinding& binding : serviceBindings)
        if (binding.className == type) return &binding;
    return nullptr;
}

void InitializationQueueConfiguration::RemoveBinding(const Type& type) {
    if (const ServiceBinding* binding = GetBinding(type))
        serviceBindings.erase(serviceBindings.begin() + (binding - serviceBindings.data()));
}

void InitializationQueueConfiguration::AddBinding(
    const Type& type, Ref<Engine::SceneObject> prefab, Ref<Engine::Asset> asset) {
    ServiceBinding changed{type, prefab, asset};
    if (auto* binding = const_cast<ServiceBinding*>(GetBinding(type)))
        *binding = changed;
    else
        serviceBindings.push_back(changed);
}

InitializationQueue& InitializationQueue::Instance() {
    static InitializationQueue queue;
    return queue;
}

InitializationQueue::InitializationQueue() : container(Services::Container()) {}

InitializationQueue& InitializationQueue::AddService(
    const Type& type, Ref<Engine::SceneObject> prefab, Ref<Engine::Asset> asset) {
    auto* attribute = type.FindAttribute<InitQueueServiceAttribute>();
    if (!attribute)
        throw Engine::ArgumentError("Type " + type.Name() + " must implement by InitQueueServiceAttribute attribute!");
    declared.push_back(
        {&type, attribute->order, attribute->bindTo ? &attribute->bindTo() : nullptr, prefab, asset, {}});
    return *this;
}

void InitializationQueue::Apply(const InitializationQueueConfiguration& configuration) {
    for (const auto& binding : configuration.ServiceBindings())
        if (const Type* type = binding.className.Get())
            AddService(*type, binding.prefab, binding.asset);
        else
            Engine::Log::Error(
                "Type " + binding.className.ToText() + " doesn't exists. Check your Initialization Queue Configurator");
    Apply();
}

// None of them is made only to see whether it is there.
bool InitializationQueue::IsRegistered(const InitializableService& entry) const {
    auto isIt = [&](const ServiceObject& each) { return each && each.GetType() == *entry.serviceType; };
    if (!entry.bindTo) return std::any_of(unbound.begin(), unbound.end(), isIt);
    auto known = container.GetServiceEntityCollection(*entry.bindTo);
    return std::any_of(known->Entities().begin(), known->Entities().end(), [&](const auto& service) {
        const ServiceObject& instance = service->ImplementationInstance();
        bool hasGone = instance.Pointer() && !instance; // with its scene
        return !hasGone && (service->ImplementationType() == entry.serviceType || isIt(instance));
    });
}

ServiceObject InitializationQueue::Build(const InitializableService& entry) const {
    const Type& type = *entry.serviceType;
    if (entry.asset && !entry.prefab) return entry.asset;
    if (!type.IsAssignableTo(Engine::TypeOf<Engine::Component>()))
        return type.IsAbstract() ? ServiceObject() : ServiceObject(type.Make(), type);

    auto isAsked = [&](const Engine::Component& each) {
        const Type* real = Type::Of(each);
        return real && real->IsAssignableTo(type);
    };
    Ref<Engine::Component> component;
    if (auto* existing = type.FindAttribute<ExistingInstance>()) component = existing->find();
    if (component && !isAsked(*component)) component = {}; // it is one of the base
    if (!component) {
        Ref<Engine::SceneObject> object =
            entry.prefab ? Engine::Instantiate(*entry.prefab) : Engine::SceneObject::Create(type.Name());
        if (!entry.prefab) object->AddComponent(type);
        object->SetSurvivesLoads(true);
        for (const auto& each : object->Components())
            if (isAsked(*each)) component = each.get();
    }
    return component;
}

// Whoever hears of the queue may start it again or declare more, which ends the run in hand.
void InitializationQueue::Apply() {
    int ownRun = ++run;
    waiting.clear();
    for (const InitializableService& entry : std::vector(declared)) {
        // A service that an earlier run of the queue has started stays as it is.
        if (IsRegistered(entry)) continue;
        InitializableService built = entry;
        try {
            built.object = Build(entry);
        } catch (...) {
            Fail(entry, std::current_exception());
        }
        if (run != ownRun) return;
        if (built.object) waiting.push_back(built);
    }
    std::stable_sort(waiting.begin(), waiting.end(), [](const auto& a, const auto& b) { return a.order < b.order; });
    GoOn();
}

void InitializationQueue::Fail(const InitializableService& entry, const std::exception_ptr& error) {
    Engine::Log::Exception(error, entry.serviceType->Name() + " can't be started");
    // What can't even be made is still known by its class.
    if (onError)
        onError(entry.object ? entry.object : ServiceObject(nullptr, *entry.serviceType), InitializationStatus::Failed);
}

std::string InitializationQueue::ReasonOf(const InitializableService& failed) const {
    for (const Type* needed : failed.serviceType->FindAttribute<InitQueueServiceAttribute>()->dependencies)
        if (container.GetServiceEntityCollection(*needed)->Entities().empty())
            return failed.serviceType->Name() + " needs " + needed->Name() + ", which isn't there.";
    return failed.serviceType->Name() + " has failed.";
}

void InitializationQueue::GoOn() {
    if (!waiting.empty())
        StartNext();
    else if (onComplete)
        onComplete();
}

void InitializationQueue::StartNext() {
    int ownRun = run;
    current = std::move(waiting.front());
    waiting.erase(waiting.begin());
    ServiceObject object = current.object;
    OnServicePreInit(object);
    if (run != ownRun) return;
    auto service = std::exchange(object, {}).As<IInitializableService>();
    if (!service) return Complete(std::exchange(current, {}));

    // The callbacks don't hold the service, since it may keep them. Of its reports only the first one counts.
    int itsTurn = ++turn;
    auto takeReport = [this, itsTurn] {
        int expected = itsTurn;
        return turn.compare_exchange_strong(expected, itsTurn + 1);
    };
    // A service that says nothing at all would leave everybody waiting without a word.
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this, itsTurn, name = current.serviceType->Name()] {
            if (turn == itsTurn)
                Engine::Log::Warning("The start waits for " + name + ", which hasn't reported for 10 seconds.");
        },
        10, true);
    auto complete = [this, takeReport] {
        if (takeReport()) Complete(std::exchange(current, {}));
    };
    auto fail = [this, takeReport](InitializationStatus status) {
        if (!takeReport()) return;
        int ownRun = run;
        InitializableService failed = std::exchange(current, {});
        if (onError) onError(failed.object, status);
        if (run != ownRun) return;
        if (status == InitializationStatus::Warning) return Complete(std::move(failed));
        std::string reason = ReasonOf(failed);
        Engine::Log::Error("The start ends here, since " + reason);
        OnStopped(reason);
    };
    try {
        service->InitializeService(container, complete, fail);
    } catch (...) {
        // Once it has reported, the error comes from what was started after it.
        if (!takeReport()) throw;
        Fail(std::exchange(current, {}), std::current_exception());
        if (run == ownRun) GoOn();
    }
}

void InitializationQueue::Complete(InitializableService entry) {
    int ownRun = run;
    // An earlier service may have needed this one before its turn and made it itself.
    if (entry.bindTo && !IsRegistered(entry)) {
        auto describe = [&](const ServiceObject& service) {
            return Halvex::Ioc::CreateService(container)
                .SetImplementationType(*entry.serviceType)
                .SetImplementationInstance(service)
                .BindTo(*entry.bindTo);
        };
        auto known = container.GetServiceEntityCollection(*entry.bindTo);
        for (const auto& gone : known->Entities())
            if (gone->ImplementationType() == entry.serviceType)
                container.RemoveService(describe(gone->ImplementationInstance()));
        describe(entry.object).AsSingleton();
    }
    if (!entry.bindTo) unbound.push_back(entry.object);
    OnServicePostInit();
    if (run == ownRun) GoOn();
}

}

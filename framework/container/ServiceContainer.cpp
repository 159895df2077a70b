#include "framework/container/ServiceContainer.h"

#include "engine/core/Errors.h"
#include "framework/container/TypeNameHelper.h"

namespace Modules::Halvex::Ioc {

using TypeNameHelper::GetTypeDisplayName;

ServiceObject GetRequiredService(IServiceProvider& provider, const Type& type) {
    ServiceObject service = provider.GetService(type);
    if (!service) ThrowNoService(type);
    return service;
}

std::vector<ServiceObject> GetRequiredServices(IServiceProvider& provider, const Type& type) {
    auto services = provider.GetServices(type);
    if (services.empty()) ThrowNoService(type);
    return services;
}

void ThrowNoService(const Type& type) {
    throw Engine::InvalidOperationError("There is no service of type '" + GetTypeDisplayName(type) + "'.");
}

ServiceContainer::ServiceContainer(ServiceContainerOptions options) : options(options) {
    // The container is a service itself, under each of its interfaces.
    auto add = [this]<class Interface>(Interface* self) {
        const Type& type = TypeOf<Interface>();
        AddService(
            ServiceDescriptor(ServiceObject(std::shared_ptr<void>(std::shared_ptr<void>(), self), type), {{&type}}));
    };
    add(static_cast<IServiceProvider*>(this));
    add(static_cast<IServiceContainer*>(this));
    add(static_cast<IServiceScopeFactory*>(this));
}

ServiceContainer::~ServiceContainer() { *isDisposed = true; }

static void Check(bool isDisposed, const char* name) {
    if (isDisposed)
        throw Engine::ObjectDisposedError(
            std::string("Cannot access a disposed object.\nObject name: '") + name + "'.");
}

void ServiceContainer::CheckDisposed() const { Check(*isDisposed, "IServiceContainer"); }

int ServiceContainer::Count() const {
    std::lock_guard guard(registryLock);
    return static_cast<int>(implementations.size());
}

void ServiceContainer::AddService(const IServiceDescriptor& descriptor) {
    CheckDisposed();
    auto entity = std::make_shared<ServiceEntity>(descriptor);
    if (!entity->ImplementationType()) throw Engine::ArgumentNullError("key");
    std::lock_guard guard(registryLock);
    if (implementations.contains(entity->ImplementationType()))
        throw Engine::InvalidOperationError("Unable to add a new service of type '" +
            GetTypeDisplayName(*entity->ImplementationType()) +
            "'. The service container already contains a service with the same type.");
    // All bindings are checked before the first one is stored, so that a refused service leaves nothing behind.
    std::vector<std::shared_ptr<const ServiceEntityCollection>> changed;
    for (const ServiceBinding& binding : entity->Bindings()) {
        auto found = bindings.find(binding.type);
        changed.push_back(std::make_shared<const ServiceEntityCollection>(
            (found == bindings.end() ? ServiceEntityCollection() : *found->second).CheckAndAdd(entity, binding)));
    }
    for (std::size_t i = 0; i < changed.size(); i++) bindings[entity->Bindings()[i].type] = changed[i];
    implementations.emplace(entity->ImplementationType(), entity);
}

bool ServiceContainer::RemoveService(const IServiceDescriptor& descriptor) {
    CheckDisposed();
    std::lock_guard guard(registryLock);
    auto found = implementations.find(descriptor.ImplementationType());
    if (found == implementations.end() || !found->second->EqualsTo(descriptor)) return false;
    ServiceEntityPointer entity = found->second;
    for (const ServiceBinding& binding : entity->Bindings()) {
        auto bound = bindings.find(binding.type);
        if (bound == bindings.end()) continue;
        auto rest = std::make_shared<const ServiceEntityCollection>(bound->second->Remove(entity));
        if (rest->IsEmpty())
            bindings.erase(bound);
        else
            bound->second = rest;
    }
    implementations.erase(found);
    return true;
}

std::shared_ptr<const ServiceEntityCollection> ServiceContainer::GetServiceEntityCollection(const Type& type) const {
    static const auto none = std::make_shared<const ServiceEntityCollection>();
    std::lock_guard guard(registryLock);
    auto found = bindings.find(&type);
    return found == bindings.end() ? none : found->second;
}

const CallSite& ServiceContainer::GetServiceCallSite(ServiceEntity& entity, CallSiteChain& chain) {
    if (entity.hasCallSite) return *entity.callSite;
    std::lock_guard guard(callSiteLock);
    if (!entity.hasCallSite) {
        entity.callSite = callSiteFactory.CreateCallSite(entity, chain);
        entity.hasCallSite = true;
    }
    return *entity.callSite;
}

ServiceObject ServiceContainer::GetService(const Type& type) {
    CheckDisposed();
    return Resolve(type, rootScope);
}

std::vector<ServiceObject> ServiceContainer::GetServices(const Type& type) {
    CheckDisposed();
    return ResolveAll(type, rootScope);
}

std::vector<ServiceObject> ServiceContainer::ResolveAll(const Type& type, ServiceScope& scope) {
    std::vector<ServiceObject> services;
    auto registered = GetServiceEntityCollection(type);
    for (const auto& entity : registered->Entities()) services.push_back(Resolve(*entity, scope));
    return services;
}

ServiceObject ServiceContainer::Resolve(const Type& type, ServiceScope& scope) {
    auto exact = GetServiceEntityCollection(type);
    if (!exact->IsEmpty())
        if (ServiceObject service = Resolve(*exact->Last(), scope)) return service;
    const Type* element = SequenceElement(type);
    if (!element) return {};
    std::vector<ServiceObject> all = ResolveAll(*element, scope);
    if (all.empty()) return {};
    auto list = type.Make();
    if (!type.Access().resize(list.get(), all.size())) return {};
    for (std::size_t i = 0; i < all.size(); i++)
        if (auto service = all[i].As(*element))
            type.Access().element().Access().share(type.Access().at(list.get(), i), *element, service);
    return {list, type};
}

ServiceObject ServiceContainer::Resolve(ServiceEntity& entity, ServiceScope& scope) {
    if (entity.hasSingleton) return entity.singleton;
    CallSiteChain chain;
    ServiceObject service = Visit(GetServiceCallSite(entity, chain), scope);
    if (entity.lifetime != ServiceLifetime::Singleton || !service) return service;
    std::lock_guard guard(callSiteLock);
    if (!entity.hasSingleton) {
        entity.singleton = service;
        entity.hasSingleton = true;
    }
    return service;
}

ServiceObject ServiceContainer::VisitCached(const CallSitePointer& inner, const Type* cacheKey, ServiceScope& scope) {
    std::lock_guard guard(scope.lock);
    if (auto found = scope.resolvedServices.find(cacheKey); found != scope.resolvedServices.end()) return found->second;
    ServiceObject service = Visit(*inner, scope);
    scope.CaptureDisposable(service);
    return scope.resolvedServices[cacheKey] = service;
}

ServiceObject ServiceContainer::Visit(const CallSite& callSite, ServiceScope& scope) {
    struct Visitor {
        ServiceContainer& container;
        ServiceScope& scope;
        ServiceObject operator()(const ConstantCallSite& site) const { return site.implementationInstance; }
        ServiceObject operator()(const FactoryCallSite& site) const { return site.implementationFactory(scope); }
        ServiceObject operator()(const ActivatorCallSite& site) const {
            const auto& declared = site.implementationType->Constructors();
            return {
                declared.empty() ? site.implementationType->Make() : declared[0].invoke({}), *site.implementationType};
        }
        ServiceObject operator()(const ConstructorCallSite& site) const {
            std::vector<std::shared_ptr<void>> arguments;
            for (const Type* parameter : site.constructor->parameters) {
                ServiceObject service = container.Resolve(*parameter, scope);
                arguments.push_back(SequenceElement(*parameter) ? service.Pointer() : service.As(*parameter));
            }
            return {site.constructor->invoke(arguments), *site.implementationType};
        }
        ServiceObject operator()(const TransientCallSite& site) const {
            ServiceObject service = container.Visit(*site.inner, scope);
            if (container.options.captureDisposableTransientServices) scope.CaptureDisposable(service);
            return service;
        }
        ServiceObject operator()(const ScopedCallSite& site) const {
            return container.VisitCached(site.inner, site.cacheKey, scope);
        }
        ServiceObject operator()(const SingletonCallSite& site) const {
            return container.VisitCached(site.inner, site.cacheKey, container.rootScope);
        }
    };
    return std::visit(Visitor{*this, scope}, callSite.kind);
}

std::shared_ptr<IServiceScope> ServiceContainer::CreateScope() {
    CheckDisposed();
    return std::make_shared<ServiceScope>(*this);
}

void ServiceContainer::Dispose() {
    *isDisposed = true;
    rootScope.Dispose();
    // Nobody can ask for these any more. What they hold ends outside the lock.
    std::unique_lock guard(registryLock);
    auto ended = std::pair(std::exchange(implementations, {}), std::exchange(bindings, {}));
    guard.unlock();
}

ServiceScope::ServiceScope(ServiceContainer& container)
    : container(container), isContainerDisposed(container.isDisposed) {}

IServiceContainer& ServiceScope::Container() {
    Check(*isContainerDisposed, "IServiceContainer");
    return container;
}

void ServiceScope::CheckDisposed() const {
    Check(isDisposed, "IServiceProvider");
    Check(*isContainerDisposed, "IServiceContainer");
}

ServiceObject ServiceScope::GetService(const Type& type) {
    CheckDisposed();
    return container.Resolve(type, *this);
}
std::vector<ServiceObject> ServiceScope::GetServices(const Type& type) {
    CheckDisposed();
    return container.ResolveAll(type, *this);
}

void ServiceScope::CaptureDisposable(const ServiceObject& service) {
    auto disposable = service.As<IDisposable>();
    if (!disposable || disposable.get() == static_cast<IDisposable*>(this)) return;
    std::lock_guard guard(lock);
    disposables.push_back(service);
}

void ServiceScope::Dispose() {
    std::lock_guard guard(lock);
    if (std::exchange(isDisposed, true)) return;
    for (auto service = disposables.rbegin(); service != disposables.rend(); ++service)
        if (auto disposable = service->As<IDisposable>())
            disposable->Dispose(); // the scene may have ended a component already
    disposables.clear();
    resolvedServices.clear();
}

}

#pragma once

#include <mutex>
#include <unordered_map>

#include "framework/container/ServiceEntity.h"

namespace Modules::Halvex::Ioc {

class IServiceContainer;

// Answers services like the container, but keeps scoped instances of its own, which end with it.
class IServiceScope : public IServiceProvider, public IDisposable {
public:
    virtual IServiceContainer& Container() = 0;
};

class IServiceScopeFactory : public Engine::Interface {
public:
    virtual std::shared_ptr<IServiceScope> CreateScope() = 0;
};

class IServiceContainer : public IServiceProvider, public IServiceScopeFactory, public IDisposable {
public:
    virtual int Count() const = 0;
    virtual void AddService(const IServiceDescriptor& descriptor) = 0;
    // Takes away the registration that equals the descriptor; false when there is none.
    virtual bool RemoveService(const IServiceDescriptor& descriptor) = 0;
};

struct ServiceContainerOptions {
    bool captureDisposableTransientServices = false;
    // Constructors get empty parameters for services that nobody has registered.
    bool allowToInjectDefaults = false;
};

class ServiceScope : public IServiceScope {
public:
    explicit ServiceScope(ServiceContainer& container);
    IServiceContainer& Container() override;
    ServiceObject GetService(const Type& type) override;
    std::vector<ServiceObject> GetServices(const Type& type) override;
    void Dispose() override;

private:
    friend class ServiceContainer;
    void CheckDisposed() const;
    void CaptureDisposable(const ServiceObject& service);
    ServiceContainer& container;
    std::shared_ptr<const std::atomic<bool>> isContainerDisposed; // known even when the container has gone
    std::recursive_mutex lock;
    std::unordered_map<const Type*, ServiceObject> resolvedServices;
    std::vector<ServiceObject> disposables;
    bool isDisposed = false;
};

// Knows the program's services and makes them when they are asked for. A service is found only by the types it is bound
// to; among several the one registered last is answered, and all of them as a list. Safe from any thread.
class ServiceContainer : public IServiceContainer {
public:
    explicit ServiceContainer(ServiceContainerOptions options = {});
    ~ServiceContainer() override;

    int Count() const override;
    void AddService(const IServiceDescriptor& descriptor) override;
    bool RemoveService(const IServiceDescriptor& descriptor) override;
    ServiceObject GetService(const Type& type) override;
    std::vector<ServiceObject> GetServices(const Type& type) override;
    std::shared_ptr<IServiceScope> CreateScope() override;
    void Dispose() override;

    const ServiceContainerOptions& Options() const { return options; }
    std::shared_ptr<const ServiceEntityCollection> GetServiceEntityCollection(const Type& type) const;
    const CallSite& GetServiceCallSite(ServiceEntity& entity, CallSiteChain& chain);

private:
    friend class ServiceScope;
    void CheckDisposed() const;
    ServiceObject Resolve(const Type& type, ServiceScope& scope);
    ServiceObject Resolve(ServiceEntity& entity, ServiceScope& scope);
    std::vector<ServiceObject> ResolveAll(const Type& type, ServiceScope& scope);
    ServiceObject Visit(const CallSite& callSite, ServiceScope& scope);
    ServiceObject VisitCached(const CallSitePointer& inner, const Type* cacheKey, ServiceScope& creating);

    ServiceContainerOptions options;
    mutable std::recursive_mutex registryLock;
    // One lock for the making of all services, since two that need each other may be asked for on two threads at once.
    std::recursive_mutex callSiteLock;
    std::unordered_map<const Type*, ServiceEntityPointer> implementations;
    std::unordered_map<const Type*, std::shared_ptr<const ServiceEntityCollection>> bindings;
    const std::shared_ptr<std::atomic<bool>> isDisposed = std::make_shared<std::atomic<bool>>(false);
    CallSiteFactory callSiteFactory{*this};
    ServiceScope rootScope{*this};
};

[[noreturn]] void ThrowNoService(const Type& type);

// Lookups by C++ type. The required ones throw when nobody has registered such a service.
template <class T> std::shared_ptr<T> GetService(IServiceProvider& provider) {
    return provider.GetService(TypeOf<T>()).template As<T>();
}
template <class T> std::shared_ptr<T> GetRequiredService(IServiceProvider& provider) {
    auto service = GetService<T>(provider);
    if (!service) ThrowNoService(TypeOf<T>());
    return service;
}
ServiceObject GetRequiredService(IServiceProvider& provider, const Type& type);
std::vector<ServiceObject> GetRequiredServices(IServiceProvider& provider, const Type& type);
// All services of a type, or nothing when nobody has registered one.
template <class T> std::optional<std::vector<std::shared_ptr<T>>> GetServices(IServiceProvider& provider) {
    std::vector<std::shared_ptr<T>> list;
    for (const ServiceObject& service : provider.GetServices(TypeOf<T>())) list.push_back(service.As<T>());
    return list.empty() ? std::nullopt : std::optional(std::move(list));
}
template <class T> std::vector<std::shared_ptr<T>> GetRequiredServices(IServiceProvider& provider) {
    auto services = GetServices<T>(provider);
    if (!services) ThrowNoService(TypeOf<T>());
    return *services;
}

}

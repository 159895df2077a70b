#pragma once

#include <atomic>

#include "framework/container/CallSites.h"

namespace Modules::Halvex::Ioc {

// The container's own record of one registration.
class ServiceEntity {
public:
    explicit ServiceEntity(const IServiceDescriptor& descriptor);
    ServiceLifetime Lifetime() const { return lifetime; }
    const Type* ImplementationType() const { return implementationType; }
    const ServiceBindings& Bindings() const { return bindings; }
    const ServiceObject& ImplementationInstance() const { return instance; }
    const ServiceFactory& ImplementationFactory() const { return factory; }

    bool ContainsServiceAbstraction(const Type& type) const { return FindBinding(type) != nullptr; }
    // When a type is bound twice, the later binding counts.
    const ServiceBinding* FindBinding(const Type& type) const;
    const ServiceBinding& GetServiceAbstraction(const Type& type) const;
    bool EqualsTo(const IServiceDescriptor& descriptor) const;
    // The full check of a registration, for callers that want one; adding a service doesn't ask for it.
    void Validate() const;

private:
    friend class ServiceContainer;
    ServiceLifetime lifetime;
    const Type* implementationType;
    ServiceBindings bindings;
    ServiceObject instance;
    ServiceFactory factory;
    std::atomic<bool> hasCallSite = false;
    CallSitePointer callSite;
    // A singleton's instance, once it has been made: most lookups end here.
    std::atomic<bool> hasSingleton = false;
    ServiceObject singleton;
};

using ServiceEntityPointer = std::shared_ptr<ServiceEntity>;

// Everything bound to one abstraction, in the order of registration. Changes answer a new collection.
class ServiceEntityCollection {
public:
    bool IsEmpty() const { return entities.empty(); }
    int Count() const { return static_cast<int>(entities.size()); }
    const ServiceEntityPointer& Last() const { return entities.back(); }
    const ServiceEntityPointer& operator[](int index) const;
    const std::vector<ServiceEntityPointer>& Entities() const { return entities; }

    // Throws when the new registration breaks the rule that an exclusive one stands alone.
    ServiceEntityCollection CheckAndAdd(ServiceEntityPointer entity, const ServiceBinding& binding) const;
    ServiceEntityCollection Remove(const ServiceEntityPointer& entity) const;

private:
    std::vector<ServiceEntityPointer> entities;
    ServiceBindingOptions lastOptions = ServiceBindingOptions::None;
};

}

#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "framework/container/ServiceDescriptor.h"

namespace Modules::Halvex::Ioc {

class ServiceContainer;
class ServiceScope;
class ServiceEntity;

struct CallSite;
using CallSitePointer = std::shared_ptr<const CallSite>;

// The ways to come by an instance.
struct ConstantCallSite {
    ServiceObject implementationInstance;
};
struct FactoryCallSite {
    ServiceFactory implementationFactory;
};
struct ActivatorCallSite {
    const Type* implementationType;
};
struct ConstructorCallSite {
    const Type* implementationType;
    const Engine::Constructor* constructor;
};
// How long a made instance is kept: not at all, as long as a scope, or as long as the container.
struct TransientCallSite {
    CallSitePointer inner;
};
struct ScopedCallSite {
    CallSitePointer inner;
    const Type* cacheKey;
};
struct SingletonCallSite {
    CallSitePointer inner;
    const Type* cacheKey;
};

// A recipe for one registered service, worked out once.
struct CallSite {
    std::variant<ConstantCallSite, FactoryCallSite, ActivatorCallSite, ConstructorCallSite, TransientCallSite,
        ScopedCallSite, SingletonCallSite>
        kind;
};

// The types whose recipes are being worked out, in the order in which they were entered.
class CallSiteChain {
public:
    // Throws when the type is in the chain already.
    void Add(const Type& type);
    void Remove(const Type& type) { std::erase(services, &type); }

private:
    std::vector<const Type*> services;
};

class CallSiteFactory {
public:
    explicit CallSiteFactory(ServiceContainer& container) : container(container) {}
    CallSitePointer CreateCallSite(ServiceEntity& entity, CallSiteChain& chain) const;

private:
    CallSitePointer CreateConstructorCallSite(const Type& type, CallSiteChain& chain) const;
    bool CheckCircularDependency(const Type& parameter, CallSiteChain& chain) const;
    ServiceContainer& container;
};

// The element type of a parameter that asks for every service of a type: std::vector<std::shared_ptr<T>>.
const Type* SequenceElement(const Type& type);

}

#include "framework/container/CallSites.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "framework/container/ServiceContainer.h"
#include "framework/container/TypeNameHelper.h"

namespace Modules::Halvex::Ioc {

using Engine::InvalidOperationError;
using TypeNameHelper::GetTypeDisplayName;

const Type* SequenceElement(const Type& type) {
    if (type.Kind() != Engine::TypeKind::List) return nullptr;
    const Type& element = type.Access().element();
    return element.Kind() == Engine::TypeKind::Shared ? &element.Access().element() : nullptr;
}

void CallSiteChain::Add(const Type& type) {
    if (std::find(services.begin(), services.end(), &type) == services.end()) return services.push_back(&type);
    std::string name = GetTypeDisplayName(type),
                message = "A circular dependency was detected for the service of type '" + name + "'.\n";
    for (const Type* service : services) message += GetTypeDisplayName(*service) + " ->\n";
    throw InvalidOperationError(message + name);
}

CallSitePointer CallSiteFactory::CreateCallSite(ServiceEntity& entity, CallSiteChain& chain) const {
    auto make = [](auto kind) { return std::make_shared<const CallSite>(CallSite{std::move(kind)}); };
    if (entity.ImplementationInstance().Pointer()) return make(ConstantCallSite{entity.ImplementationInstance()});
    CallSitePointer inner;
    if (entity.ImplementationFactory())
        inner = make(FactoryCallSite{entity.ImplementationFactory()});
    else if (entity.ImplementationType())
        inner = CreateConstructorCallSite(*entity.ImplementationType(), chain);
    else
        throw InvalidOperationError("Invalid service descriptor.");
    switch (entity.Lifetime()) {
    case ServiceLifetime::Singleton: return make(SingletonCallSite{inner, entity.ImplementationType()});
    case ServiceLifetime::Scoped: return make(ScopedCallSite{inner, entity.ImplementationType()});
    case ServiceLifetime::Transient: return make(TransientCallSite{inner});
    }
    throw Engine::ArgumentOutOfRangeError("descriptorLifetime");
}

static std::string Signature(const Type& type, const Engine::Constructor& constructor) {
    std::string text = type.Name() + "(";
    for (std::size_t i = 0; i < constructor.parameters.size(); i++)
        text += (i ? ", " : "") + GetTypeDisplayName(*constructor.parameters[i]);
    return text + ")";
}

CallSitePointer CallSiteFactory::CreateConstructorCallSite(const Type& type, CallSiteChain& chain) const {
    const auto& declared = type.Constructors();
    if (declared.empty() && type.IsAbstract())
        throw InvalidOperationError("A suitable constructor for type '" + GetTypeDisplayName(type) +
            "' could not be located. Ensure the type is concrete and services are registered for all parameters of a "
            "public constructor.");
    if (declared.empty() || (declared.size() == 1 && declared[0].parameters.empty()))
        return std::make_shared<const CallSite>(CallSite{ActivatorCallSite{&type}});

    std::vector<const Engine::Constructor*> candidates;
    for (const auto& constructor : declared) candidates.push_back(&constructor);
    std::stable_sort(candidates.begin(), candidates.end(),
        [](auto* a, auto* b) { return a->parameters.size() > b->parameters.size(); });

    chain.Add(type);
    const Engine::Constructor* best = nullptr;
    for (const Engine::Constructor* candidate : candidates) {
        bool isUsable = true;
        for (const Type* parameter : candidate->parameters) {
            isUsable = CheckCircularDependency(*parameter, chain) || container.Options().allowToInjectDefaults;
            if (!isUsable) break;
        }
        if (!isUsable) continue;
        if (!best) {
            best = candidate;
            continue;
        }
        bool isCovered =
            std::all_of(candidate->parameters.begin(), candidate->parameters.end(), [&](const Type* parameter) {
                return std::find(best->parameters.begin(), best->parameters.end(), parameter) != best->parameters.end();
            });
        if (!isCovered)
            throw InvalidOperationError("Unable to activate type '" + GetTypeDisplayName(type) +
                "'. The following constructors are ambiguous:\n" + Signature(type, *best) + "\n" +
                Signature(type, *candidate));
    }
    if (!best)
        throw InvalidOperationError("No constructor for type '" + GetTypeDisplayName(type) +
            "' can be instantiated using services from the service container and default values.");
    chain.Remove(type);
    return std::make_shared<const CallSite>(CallSite{ConstructorCallSite{&type, best}});
}

bool CallSiteFactory::CheckCircularDependency(const Type& parameter, CallSiteChain& chain) const {
    if (auto exact = container.GetServiceEntityCollection(parameter); !exact->IsEmpty()) {
        container.GetServiceCallSite(*exact->Last(), chain);
        return true;
    }
    const Type* element = SequenceElement(parameter);
    if (!element) return false;
    auto all = container.GetServiceEntityCollection(*element);
    for (const auto& entity : all->Entities()) container.GetServiceCallSite(*entity, chain);
    return !all->IsEmpty();
}

}

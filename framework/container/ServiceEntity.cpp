#include "framework/container/ServiceEntity.h"

#include "engine/core/Errors.h"
#include "framework/container/TypeNameHelper.h"

namespace Modules::Halvex::Ioc {

using TypeNameHelper::GetTypeDisplayName;

ServiceEntity::ServiceEntity(const IServiceDescriptor& descriptor)
    : lifetime(descriptor.Lifetime()), implementationType(descriptor.ImplementationType()),
      bindings(descriptor.Bindings()), instance(descriptor.ImplementationInstance()),
      factory(descriptor.ImplementationFactory()) {}

const ServiceBinding* ServiceEntity::FindBinding(const Type& type) const {
    for (auto binding = bindings.rbegin(); binding != bindings.rend(); ++binding)
        if (binding->type == &type) return &*binding;
    return nullptr;
}

static Engine::InvalidCastError MissingAbstraction(const Type& implementation, const Type& wanted) {
    std::string name = GetTypeDisplayName(implementation);
    return Engine::InvalidCastError("A service of type '" + name + "' cannot be resolved by type '" +
        GetTypeDisplayName(wanted) + "'. Ensure the service of type '" + name +
        "' inherits all required abstractions.");
}

const ServiceBinding& ServiceEntity::GetServiceAbstraction(const Type& type) const {
    if (const ServiceBinding* binding = FindBinding(type)) return *binding;
    throw MissingAbstraction(*implementationType, type);
}

bool ServiceEntity::EqualsTo(const IServiceDescriptor& descriptor) const {
    return lifetime == descriptor.Lifetime() && implementationType == descriptor.ImplementationType() &&
        instance == descriptor.ImplementationInstance() && factory == descriptor.ImplementationFactory() &&
        bindings == descriptor.Bindings();
}

void ServiceEntity::Validate() const {
    if (!implementationType) throw Engine::ArgumentNullError("ImplementationType");
    if (bindings.empty()) throw Engine::ArgumentError("Bindings is null or empty.");
    if (instance) {
        if (!instance.GetType().IsAssignableTo(*implementationType))
            throw Engine::InvalidCastError("A service type '" + GetTypeDisplayName(*implementationType) +
                "' is not assignable from service implementation type '" + GetTypeDisplayName(instance.GetType()) +
                "'.");
        if (factory)
            throw Engine::InvalidOperationError("Ambiguous between ImplementationInstance and ImplementationFactory.");
        if (lifetime != ServiceLifetime::Singleton)
            throw Engine::InvalidOperationError(
                "A service implementation defined by ImplementationInstance can only be a singleton.");
    } else if (!factory && implementationType->IsAbstract() && implementationType->Constructors().empty()) {
        throw Engine::ArgumentError("Cannot instantiate implementation type '" + implementationType->FullName() + "'.");
    }
    for (const ServiceBinding& binding : bindings)
        if (!implementationType->IsAssignableTo(*binding.type))
            throw MissingAbstraction(*implementationType, *binding.type);
}

const ServiceEntityPointer& ServiceEntityCollection::operator[](int index) const {
    if (index < 0 || index >= Count()) throw Engine::IndexOutOfRangeError("Index was outside the bounds of the array.");
    return entities[static_cast<std::size_t>(index)];
}

ServiceEntityCollection ServiceEntityCollection::CheckAndAdd(
    ServiceEntityPointer entity, const ServiceBinding& binding) const {
    auto names = [&](const char* start, const char* end) {
        return Engine::InvalidOperationError(std::string(start) + " between a service of type '" +
            GetTypeDisplayName(*entity->ImplementationType()) + "' and a service abstraction of type '" +
            GetTypeDisplayName(*binding.type) + "' because the abstraction is already reserved by " + end);
    };
    if (lastOptions == ServiceBindingOptions::Exclusive)
        throw names("Unable to make a binding", "another service and marked as exclusive.");
    if (binding.options == ServiceBindingOptions::Exclusive && !IsEmpty())
        throw names("Unable to make an exclusive binding", "other services.");
    ServiceEntityCollection result = *this;
    result.entities.push_back(std::move(entity));
    result.lastOptions = binding.options;
    return result;
}

ServiceEntityCollection ServiceEntityCollection::Remove(const ServiceEntityPointer& entity) const {
    ServiceEntityCollection result = *this;
    std::erase(result.entities, entity);
    return result;
}

}

#pragma once

#include <memory>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Type.h"

namespace Modules::Halvex::Ioc {

using Engine::Type;
using Engine::TypeOf;

enum class ServiceLifetime { Singleton, Scoped, Transient };
enum class ServiceBindingOptions { None = 0, Default = 0, Exclusive = 1 };

// Something the container disposes at its end.
class IDisposable : public Engine::Interface {
public:
    virtual void Dispose() = 0;
};

// An instance together with what it is. Scene components are held without owning them; a destroyed one counts as
// missing. Assets stay while anybody holds them.
class ServiceObject {
public:
    ServiceObject() = default;
    ServiceObject(std::shared_ptr<void> object, const Type& type) : object(std::move(object)), type(&type) {}
    template <class T> ServiceObject(std::shared_ptr<T> instance) {
        Engine::Described whole(instance.get());
        if (whole.type) {
            type = whole.type;
            object = std::shared_ptr<void>(std::move(instance), whole.address);
        }
    }
    template <class T>
    requires std::is_base_of_v<Engine::Object, T> ServiceObject(Engine::Ref<T> component) : component(component) {
        Engine::Described whole(component.Get());
        if (whole.type) {
            type = whole.type;
            object = std::shared_ptr<void>(Engine::ToShared(component), whole.address);
        }
    }

    explicit operator bool() const { return object && (component.IsEmpty() || component); }
    const Type& GetType() const { return *type; }
    const std::shared_ptr<void>& Pointer() const { return object; }
    // The instance seen as one of its bases; empty when it is none.
    std::shared_ptr<void> As(const Type& wanted) const& { return ServiceObject(*this).As(wanted); }
    std::shared_ptr<void> As(const Type& wanted) && {
        auto base = *this ? type->Upcast(object.get(), wanted) : std::nullopt;
        return base ? std::shared_ptr<void>(std::move(object), *base) : nullptr;
    }
    template <class T> std::shared_ptr<T> As() const& { return std::static_pointer_cast<T>(As(TypeOf<T>())); }
    template <class T> std::shared_ptr<T> As() && {
        return std::static_pointer_cast<T>(std::move(*this).As(TypeOf<T>()));
    }
    bool operator==(const ServiceObject& other) const { return object == other.object; }

private:
    std::shared_ptr<void> object;
    const Type* type = nullptr;
    Engine::Ref<Engine::Object> component;
};

// Answers services by type; the container and each of its scopes is one.
class IServiceProvider : public Engine::Interface {
public:
    // Empty when no such service is registered.
    virtual ServiceObject GetService(const Type& type) = 0;
    // All services of a type, in the order of registration.
    virtual std::vector<ServiceObject> GetServices(const Type& type) = 0;
};

using ServiceFactory = Engine::Callback<ServiceObject(IServiceProvider&)>;

struct ServiceBinding {
    const Type* type;
    ServiceBindingOptions options = ServiceBindingOptions::None;
    bool operator==(const ServiceBinding&) const = default;
};
using ServiceBindings = std::vector<ServiceBinding>;

// What is registered: how long an instance lives, how it is made and by which types it is found.
class IServiceDescriptor : public Engine::Interface {
public:
    virtual ServiceLifetime Lifetime() const = 0;
    virtual const Type* ImplementationType() const = 0;
    virtual ServiceBindings Bindings() const = 0;
    virtual ServiceObject ImplementationInstance() const = 0;
    virtual ServiceFactory ImplementationFactory() const = 0;
};

class ServiceDescriptor : public IServiceDescriptor {
public:
    ServiceDescriptor(
        ServiceLifetime lifetime, const Type* implementationType, ServiceBindings bindings, ServiceFactory factory = {})
        : lifetime(lifetime), implementationType(implementationType), bindings(std::move(bindings)),
          factory(std::move(factory)) {}
    ServiceDescriptor(ServiceObject instance, ServiceBindings bindings)
        : implementationType(instance.Pointer() ? &instance.GetType() : nullptr), bindings(std::move(bindings)),
          instance(std::move(instance)) {}

    ServiceLifetime Lifetime() const override { return lifetime; }
    const Type* ImplementationType() const override { return implementationType; }
    ServiceBindings Bindings() const override { return bindings; }
    ServiceObject ImplementationInstance() const override { return instance; }
    ServiceFactory ImplementationFactory() const override { return factory; }

private:
    ServiceLifetime lifetime = ServiceLifetime::Singleton;
    const Type* implementationType;
    ServiceBindings bindings;
    ServiceObject instance;
    ServiceFactory factory;
};

}

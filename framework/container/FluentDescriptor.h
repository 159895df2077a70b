#pragma once

#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "framework/container/ServiceContainer.h"

namespace Modules::Halvex::Ioc {

// Collects a registration step by step: CreateService<Lamp>(container).BindTo<ILamp>().AsSingleton().
template <class Self> class FluentDescriptorBase : public IServiceDescriptor {
public:
    explicit FluentDescriptorBase(IServiceContainer& container) : container(container) {}

    Self& SetLifetime(ServiceLifetime value) { return Set(lifetime, value); }
    Self& BindTo(const Type& abstraction, ServiceBindingOptions options = ServiceBindingOptions::None) {
        abstractions.push_back({&abstraction, options});
        return This();
    }
    template <class TAbstraction> Self& BindTo(ServiceBindingOptions options = ServiceBindingOptions::None) {
        return BindTo(TypeOf<TAbstraction>(), options);
    }
    Self& SetImplementationInstance(ServiceObject value) { return Set(instance, std::move(value)); }

    // Adds the registration to the container; to be called once.
    void Apply() {
        if (!implementationType) implementationType = This().DefaultType();
        container.AddService(*this);
    }
    void AsSingleton() { SetLifetime(ServiceLifetime::Singleton).Apply(); }
    void AsScoped() { SetLifetime(ServiceLifetime::Scoped).Apply(); }
    void AsTransient() { SetLifetime(ServiceLifetime::Transient).Apply(); }

    ServiceLifetime Lifetime() const override { return lifetime; }
    const Type* ImplementationType() const override { return implementationType; }
    ServiceBindings Bindings() const override { return abstractions; }
    ServiceObject ImplementationInstance() const override { return instance; }
    ServiceFactory ImplementationFactory() const override { return factory; }

protected:
    Self& This() { return static_cast<Self&>(*this); }
    template <class Member, class Value> Self& Set(Member& member, Value value) {
        member = std::move(value);
        return This();
    }
    IServiceContainer& container;
    ServiceBindings abstractions;
    ServiceLifetime lifetime = ServiceLifetime::Singleton;
    const Type* implementationType = nullptr;
    ServiceObject instance;
    ServiceFactory factory;
};

// For implementations that are known only while the program runs; an instance brings its own type.
class ServiceFluentDescriptor : public FluentDescriptorBase<ServiceFluentDescriptor> {
public:
    using FluentDescriptorBase::FluentDescriptorBase;
    ServiceFluentDescriptor& SetImplementationType(const Type& type) { return Set(implementationType, &type); }
    ServiceFluentDescriptor& SetImplementationFactory(ServiceFactory value) { return Set(factory, std::move(value)); }
    const Type* DefaultType() const { return instance ? &instance.GetType() : nullptr; }
};

// For an implementation named in the code.
template <class T> class TypedServiceFluentDescriptor : public FluentDescriptorBase<TypedServiceFluentDescriptor<T>> {
public:
    using FluentDescriptorBase<TypedServiceFluentDescriptor>::FluentDescriptorBase;
    TypedServiceFluentDescriptor& SetImplementationFactory(ServiceFactory value) {
        return this->Set(this->factory, std::move(value));
    }
    const Type* DefaultType() const { return &TypeOf<T>(); }
};

// For services that come from a resource: a copy of an object template, or a settings asset itself.
template <class T> class EngineFluentDescriptor : public FluentDescriptorBase<EngineFluentDescriptor<T>> {
public:
    explicit EngineFluentDescriptor(IServiceContainer& container)
        : FluentDescriptorBase<EngineFluentDescriptor>(container) {
        this->factory = [state = state](IServiceProvider&) { return state->Create(); };
    }
    EngineFluentDescriptor& SetPathToResource(std::string path) { return this->Set(state->path, std::move(path)); }
    EngineFluentDescriptor& SetReferenceToResource(Engine::Ref<T> resource) {
        return this->Set(state->reference, resource);
    }
    EngineFluentDescriptor& SetKeepReferenceToResource(bool keep) { return this->Set(state->keepsReference, keep); }
    // When on, every creation makes a copy of the resource; when off, the resource itself is the service.
    EngineFluentDescriptor& SetInstantiateOnDemand(bool instantiate) {
        return this->Set(state->instantiates, instantiate);
    }
    // Takes the instance that was set as the service, instead of copying it.
    EngineFluentDescriptor& SetUseInstance() { return this->Set(this->factory, ServiceFactory()); }
    const Type* DefaultType() const { return &TypeOf<T>(); }

private:
    struct State {
        std::string path;
        Engine::Ref<T> reference;
        bool keepsReference = false, instantiates = true;

        ServiceObject Create() {
            Engine::Ref<T> resource = reference ? reference : Load();
            if (keepsReference) reference = resource;
            if (!resource) return {};
            if constexpr (std::is_base_of_v<Engine::Component, T>)
                return instantiates ? Engine::Instantiate(*resource) : resource;
            else
                return instantiates ? Engine::Duplicate(*resource) : resource;
        }
        Engine::Ref<T> Load() const {
            if constexpr (std::is_base_of_v<Engine::Component, T>) {
                auto object = Engine::Resources::Load<Engine::SceneObject>(path);
                return object ? object->template GetComponent<T>() : Engine::Ref<T>();
            } else {
                return Engine::Resources::Load<T>(path);
            }
        }
    };
    std::shared_ptr<State> state = std::make_shared<State>();
};

inline ServiceFluentDescriptor CreateService(IServiceContainer& container) {
    return ServiceFluentDescriptor(container);
}
template <class T> TypedServiceFluentDescriptor<T> CreateService(IServiceContainer& container) {
    return TypedServiceFluentDescriptor<T>(container);
}
template <class T> EngineFluentDescriptor<T> CreateEngineService(IServiceContainer& container) {
    return EngineFluentDescriptor<T>(container);
}

// The short way for the usual case: one implementation, found by one abstraction.
template <class TImplementation, class TAbstraction> void AddService(IServiceContainer& container,
    ServiceLifetime lifetime, ServiceFactory factory = {},
    ServiceBindingOptions options = ServiceBindingOptions::None) {
    container.AddService(ServiceDescriptor(
        lifetime, &TypeOf<TImplementation>(), {{&TypeOf<TAbstraction>(), options}}, std::move(factory)));
}
// The same for an instance that exists already.
template <class TImplementation, class TAbstraction> void AddService(IServiceContainer& container,
    std::shared_ptr<TImplementation> instance, ServiceBindingOptions options = ServiceBindingOptions::None) {
    if (!instance) throw Engine::ArgumentNullError("instance");
    CreateService<TImplementation>(container)
        .template BindTo<TAbstraction>(options)
        .SetImplementationInstance(std::move(instance))
        .AsSingleton();
}

}

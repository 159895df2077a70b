#pragma once

#include "framework/general/start/InitializationQueue.h"

// How to use the start-up queue: three services that start in the order C, B, A, and a component that starts them.
namespace Modules::General::Sample {

class IServiceA {
public:
    virtual ~IServiceA() = default;
    virtual void Test() = 0;
};

class IServiceB {
public:
    virtual ~IServiceB() = default;
    virtual void Test() = 0;
};

class IServiceC {
public:
    virtual ~IServiceC() = default;
    virtual std::string ObjectName() const = 0;
};

class ServiceA : public IServiceA, public IInitializableService {
public:
    ServiceA();
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override;

private:
    DESCRIBE(ServiceA, (IServiceA, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

// Stands in for ServiceA where nobody needs the real one.
class ServiceAMock : public IServiceA, public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override;

private:
    DESCRIBE(ServiceAMock, (IServiceA, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

class ServiceB : public IServiceB, public IInitializableService {
public:
    ServiceB();
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override;

private:
    DESCRIBE(ServiceB, (IServiceB, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

// A service may also be a component, made from an object template.
class ServiceC : public Engine::Component, public IServiceC, public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    std::string ObjectName() const override { return Name(); }

private:
    DESCRIBE(ServiceC, (Engine::Component, IServiceC, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

class TestInitializationQueue : public Engine::Component {
protected:
    void OnAwake() override;

private:
    Engine::Ref<Engine::SceneObject> serviceCPrefab;
    DESCRIBE(TestInitializationQueue, Engine::Component, serviceCPrefab)
};

}

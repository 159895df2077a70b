#pragma once

#include "framework/general/start/InitializationQueue.h"

// How to use the start-up queue: three services that start in the order C, B, A, and a component that starts them.
namespace Modules::General::Sample {

class IServiceA : public Engine::Interface {
public:
    virtual void Test() = 0;
};

class IServiceB : public Engine::Interface {
public:
    virtual void Test() = 0;
};

class IServiceC : public Engine::Interface {
public:
    virtual std::string ObjectName() const = 0;
};

class ServiceA : public IServiceA, public IInitializableService {
public:
    ServiceA();
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override { CustomDebug::Log("ServiceA::Test"); }
    DESCRIBE(ServiceA, (IServiceA, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IServiceA>(type, 10); }
};

// Stands in for ServiceA where nobody needs the real one.
class ServiceAMock : public IServiceA, public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override { CustomDebug::Log("ServiceAMock::Test"); }
    DESCRIBE(ServiceAMock, (IServiceA, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IServiceA>(type, 10); }
};

class ServiceB : public IServiceB, public IInitializableService {
public:
    ServiceB();
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Test() override { CustomDebug::Log("ServiceB::Test"); }
    DESCRIBE(ServiceB, (IServiceB, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IServiceB>(type, 1); }
};

// A service may also be a component, made from an object template.
class ServiceC : public Engine::Component, public IServiceC, public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    std::string ObjectName() const override { return Name(); }
    DESCRIBE(ServiceC, (Engine::Component, IServiceC, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IServiceC>(type, -1); }
};

class TestInitializationQueue : public Engine::Component {
protected:
    void OnAwake() override;

private:
    Engine::Ref<Engine::SceneObject> serviceCPrefab;
    DESCRIBE(TestInitializationQueue, Engine::Component, serviceCPrefab)
};

}

#include "framework/general/start/InitializationQueueSample.h"

#include "framework/general/debug/CustomDebug.h"
#include "framework/general/start/Services.h"

namespace Modules::General::Sample {

DESCRIBED(ServiceA)
DESCRIBED(ServiceAMock)
DESCRIBED(ServiceB)
DESCRIBED(ServiceC)
DESCRIBED(TestInitializationQueue)

template <class Service> static void TakePlace(Engine::Type& type, int order) {
    type.AddAttribute(InitQueueServiceAttribute(order, &Engine::TypeOf<Service>));
}
void ServiceA::DescribeAttributes(Engine::Type& type) { TakePlace<IServiceA>(type, 10); }
void ServiceAMock::DescribeAttributes(Engine::Type& type) { TakePlace<IServiceA>(type, 10); }
void ServiceB::DescribeAttributes(Engine::Type& type) { TakePlace<IServiceB>(type, 1); }
void ServiceC::DescribeAttributes(Engine::Type& type) { TakePlace<IServiceC>(type, -1); }

ServiceA::ServiceA() { CustomDebug::Log("ServiceA::ctor"); }
void ServiceA::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    CustomDebug::Log("ServiceA:: register");
    onComplete();
}
void ServiceA::Test() { CustomDebug::Log("ServiceA::Test"); }

void ServiceAMock::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    if (onComplete) onComplete();
}
void ServiceAMock::Test() { CustomDebug::Log("ServiceAMock::Test"); }

ServiceB::ServiceB() { CustomDebug::Log("ServiceB::ctor"); }
void ServiceB::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    CustomDebug::Log("ServiceB:: register");
    onComplete();
}
void ServiceB::Test() { CustomDebug::Log("ServiceB::Test"); }

void ServiceC::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    CustomDebug::Log("ServiceC::registered");
    if (onComplete) onComplete();
}

void TestInitializationQueue::OnAwake() {
    InitializationQueue::Instance()
        .AddService<ServiceA>()
        .AddService<ServiceB>()
        .AddService<ServiceC>(serviceCPrefab)
        .SetOnComplete([] {
            if (auto service = Services::GetService<IServiceA>()) service->Test();
            if (auto service = Services::GetService<IServiceB>()) service->Test();
            auto service = Services::GetService<IServiceC>();
            CustomDebug::Log("ServiceC lives on '" + (service ? service->ObjectName() : "") + "'");
        })
        .SetOnError(
            [](const ServiceObject&, InitializationStatus) { CustomDebug::LogError("Initialization queue failed!"); })
        .Apply();
}

}

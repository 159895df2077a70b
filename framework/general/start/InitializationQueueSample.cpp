#include "framework/general/start/InitializationQueueSample.h"

#include "framework/general/debug/CustomDebug.h"
#include "framework/general/start/Services.h"

namespace Modules::General::Sample {

DESCRIBED(ServiceA)
DESCRIBED(ServiceAMock)
DESCRIBED(ServiceB)
DESCRIBED(ServiceC)
DESCRIBED(TestInitializationQueue)

ServiceA::ServiceA() { CustomDebug::Log("ServiceA::ctor"); }
void ServiceA::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    CustomDebug::Log("ServiceA:: register");
    onComplete();
}

void ServiceAMock::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    if (onComplete) onComplete();
}

ServiceB::ServiceB() { CustomDebug::Log("ServiceB::ctor"); }
void ServiceB::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    CustomDebug::Log("ServiceB:: register");
    onComplete();
}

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

#include "framework/general/start/InitializationQueueSample.h"

#include "framework/general/start/Services.h"

namespace Modules::General::Sample {

DESCRIBED(ServiceA)
DESCRIBED(ServiceAMock)
DESCRIBED(ServiceB)
DESCRIBED(ServiceC)
DESCRIBED(TestInitializationQueue)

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

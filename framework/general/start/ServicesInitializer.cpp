#include "framework/general/start/ServicesInitializer.h"

#include <algorithm>

#include "framework/general/debug/CustomDebug.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"

namespace Modules::General {

using Engine::Type;

static bool Contains(const auto& list, const auto& entry) {
    return std::find(list.begin(), list.end(), entry) != list.end();
}

void ServicesInitializer::Initialize(std::vector<Service> services) {
    if (services.empty()) {
        BeforeInitializationCallback(InitializationStatus::None);
        OnInitialized(InitializationStatus::None);
        return;
    }
    std::vector<Service> starting;
    {
        // All of them wait before the first one starts, so that its early report doesn't end the wait.
        std::lock_guard guard(lock);
        for (Service& service : services) {
            if (Contains(initializingServices, service)) continue;
            if (!Contains(known, service)) known.push_back(service);
            initializingServices.push_back(service);
            starting.push_back(std::move(service));
        }
    }
    StartAll(std::move(starting)).Forget();
}

Engine::Task<> ServicesInitializer::StartAll(std::vector<Service> services) {
    bool givesConsent = !Services::PrivacyManager();
    for (const Service& service : services) {
        Engine::Task<> task;
        try {
            if (service->IsAsyncInitializationEnabled()) {
                service->PreInitialize();
                task = Engine::Workers::Run([this, service, givesConsent] { Start(*service, givesConsent); });
                co_await task;
            } else {
                Start(*service, givesConsent);
            }
        } catch (...) {
            CustomDebug::LogFormat("Task {0} Exception Message {1}", task ? std::to_string(task.Number()) : "",
                Engine::DescribeError(std::current_exception()));
            OnReported(*service, InitializationStatus::Failed);
        }
    }
}

void ServicesInitializer::Start(IInitializable& service, bool givesConsent) {
    if (givesConsent) service.SetUserConsent(true);
    auto listener = Engine::Bind(this, &ServicesInitializer::OnReported);
    service.OnServiceInitialized -= listener; // from an earlier start
    service.OnServiceInitialized += listener;
    service.Initialize();
}

void ServicesInitializer::OnReported(IInitializable& reporting, InitializationStatus status) {
    std::lock_guard guard(lock);
    Service service =
        *std::find_if(known.begin(), known.end(), [&](const Service& each) { return each.get() == &reporting; });
    bool isFailed = status == InitializationStatus::Failed, wasAvailable = Contains(availableServices, service);
    if (isFailed) {
        isAnyServiceInitializationFailed = true;
        const Type* type = Type::Of(typeid(reporting));
        CustomDebug::LogErrorFormat("Service {0} initialized with status {1}",
            type ? type->Name() : typeid(reporting).name(), General::ToText(status));
        std::erase(availableServices, service);
    } else if (!wasAvailable) {
        availableServices.push_back(service);
    }
    if (wasAvailable == isFailed) AvailableServices_OnCollectionChanged(service, !isFailed);

    std::erase(initializingServices, service);
    if (!initializingServices.empty()) return;
    auto overall = isAnyServiceInitializationFailed ? InitializationStatus::Failed : InitializationStatus::Success;
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this, overall] { Report(overall); }, 0);
}

void ServicesInitializer::Report(InitializationStatus status) {
    BeforeInitializationCallback(status);
    OnInitialized(status);
    AfterInitializationCallback(status);
}

}

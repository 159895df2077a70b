#include "framework/general/start/ServicesInitializer.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "framework/general/start/Services.h"

namespace Modules::General {

using Engine::Type;

static std::string NameOf(const IInitializable& service) {
    const Type* type = Type::Of(typeid(service));
    return type ? type->Name() : typeid(service).name();
}

static bool Contains(const auto& list, const auto& entry) {
    return std::find(list.begin(), list.end(), entry) != list.end();
}

void ServicesInitializer::Initialize(std::vector<Service> services) {
    if (services.empty()) {
        BeforeInitializationCallback(InitializationStatus::None);
        Raise(OnInitialized, InitializationStatus::None);
        return;
    }
    std::vector<Service> starting;
    {
        // All services are listed before the first one starts; else its early report would end the wait for the others.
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
        try {
            if (service->IsAsyncInitializationEnabled()) {
                service->PreInitialize();
                Engine::Task<> task =
                    Engine::Workers::Run([this, service, givesConsent] { Start(*service, givesConsent); });
                co_await task;
            } else {
                Start(*service, givesConsent);
            }
        } catch (...) {
            Engine::Log::Exception(std::current_exception(), NameOf(*service));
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
        Engine::Log::Error("Service " + NameOf(reporting) + " initialized with status " + General::ToText(status));
        std::erase(availableServices, service);
    } else if (!wasAvailable) {
        availableServices.push_back(service);
    }
    if (wasAvailable == isFailed) AvailableServices_OnCollectionChanged(service, !isFailed);

    std::erase(initializingServices, service);
    if (!initializingServices.empty()) return;
    auto overall = isAnyServiceInitializationFailed ? InitializationStatus::Failed : InitializationStatus::Success;
    Engine::MainThread::Post([this, overall] { Report(overall); });
}

void ServicesInitializer::Report(InitializationStatus status) {
    BeforeInitializationCallback(status);
    Raise(OnInitialized, status);
    AfterInitializationCallback(status);
}

}

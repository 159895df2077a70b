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
    // All services are listed before the first one starts; else its early report would end the wait for the others.
    std::vector<Service> starting;
    for (Service& service : services) {
        if (Contains(initializingServices, service)) continue;
        if (!Contains(known, service)) {
            known.push_back(service);
            ListenTo(*service);
        }
        initializingServices.push_back(service);
        starting.push_back(std::move(service));
    }
    StartAll(std::move(starting)).Forget();
}

void ServicesInitializer::ListenTo(IInitializable& service) {
    service.OnServiceInitialized += [this, self = Engine::Ref(&life)](IInitializable& reporting, auto status) {
        bool isFromElsewhere = !Engine::MainThread::IsCurrent(); // then it is heard in the next frame step
        Engine::MainThread::Run([=, this, &reporting] {
            if (self) OnReported(reporting, status, isFromElsewhere);
        });
    };
}

Engine::Task<> ServicesInitializer::StartAll(std::vector<Service> services) {
    Engine::Ref self = &life;
    bool givesConsent = !Services::PrivacyManager();
    for (const Service& service : services) {
        auto start = [service, givesConsent] {
            if (givesConsent) service->SetUserConsent(true);
            service->Initialize();
        };
        try {
            if (service->IsAsyncInitializationEnabled()) {
                service->PreInitialize();
                co_await Engine::Workers::Run(start);
            } else {
                start();
            }
        } catch (...) {
            if (self) OnReported(*service, InitializationStatus::Failed);
            Engine::Log::Error(
                "Task " + NameOf(*service) + " Exception Message " + Engine::DescribeError(std::current_exception()));
        }
        if (!self) co_return;
    }
}

void ServicesInitializer::OnReported(IInitializable& reporting, InitializationStatus status, bool isNextStep) {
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
    auto report = [this, self = Engine::Ref(&life), overall] {
        if (self) Report(overall);
    };
    isNextStep ? report() : Engine::MainThread::Post(report);
}

void ServicesInitializer::Report(InitializationStatus status) {
    Engine::Ref self = &life; // whoever hears of it may let go of the manager
    BeforeInitializationCallback(status);
    Raise(OnInitialized, status);
    if (self) AfterInitializationCallback(status);
}

}

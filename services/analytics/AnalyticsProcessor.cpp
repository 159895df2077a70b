#include "services/analytics/AnalyticsProcessor.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "framework/general/device/DeviceInfo.h"
#include "framework/general/start/Services.h"
#include "services/analytics/CommonEvents.h"

namespace Modules::Analytics {

using General::InitializationStatus;

DESCRIBED(AnalyticsManagerSettings)
DESCRIBED(AnalyticsProcessor)

void AnalyticsProcessor::InitializeService(
    General::IServiceContainer& container, std::function<void()> complete, ErrorCallback error) {
    auto settings = Halvex::Ioc::GetService<General::Abstraction::IAnalyticsManagerSettings>(container);
    if (!settings) return error(InitializationStatus::Failed);
    onComplete = std::move(complete);
    onError = std::move(error);
    OnInitialized += Engine::Bind(this, &AnalyticsProcessor::AnswerStart);
    Initialize(settings->Services());
}

void AnalyticsProcessor::AnswerStart(InitializationStatus status) {
    OnInitialized -= Engine::Bind(this, &AnalyticsProcessor::AnswerStart);
    bool isGood = status != InitializationStatus::Failed && status != InitializationStatus::Warning;
    isGood ? onComplete() : onError(InitializationStatus::Warning);
}

void AnalyticsProcessor::Initialize(std::vector<std::shared_ptr<IAnalyticsService>> services) {
    Engine::Callback<void(const std::string&)> start([this, services = std::move(services)](const std::string& id) {
        for (const auto& service : services) service->SetDeviceId(id);
        ServicesInitializer::Initialize({services.begin(), services.end()});
    });
    General::DeviceInfo::RequestDeviceId(std::move(start).While(life));
}

void AnalyticsProcessor::AfterInitializationCallback(InitializationStatus) {
    static std::once_flag isTrackerStarted; // other services may come later
    std::call_once(isTrackerStarted, &CommonGameAnalyticsTracker::Initialize);
}

void AnalyticsProcessor::AvailableServices_OnCollectionChanged(const Service& service, bool isAdded) {
    auto analytics = std::dynamic_pointer_cast<IAnalyticsService>(service);
    std::lock_guard guard(lock);
    if (isAdded)
        availableAnalyticsServices.push_back(analytics);
    else
        std::erase(availableAnalyticsServices, analytics);
}

static bool IsEventSendingAvailable(const std::string& eventName) {
    auto sampling = General::Services::EventsSamplingService();
    if (!sampling || !sampling->IsBlockingEventsEnabled()) return true;
    const auto& blocked = sampling->BlockedEventsList();
    return std::find(blocked.begin(), blocked.end(), eventName) == blocked.end();
}

std::vector<std::shared_ptr<IAnalyticsService>> AnalyticsProcessor::Working() const {
    std::lock_guard guard(lock);
    return availableAnalyticsServices;
}

void AnalyticsProcessor::SendEvent(const std::string& eventName, const EventParameters& parameters) {
    if (!IsEventSendingAvailable(eventName)) return;
    for (const auto& service : Working()) service->SendEvent(eventName, parameters);
}

std::shared_ptr<IAnalyticsService> AnalyticsProcessor::Find(const Engine::Type& type) const {
    for (const auto& service : Working())
        if (Engine::Type::Of(typeid(*service)) == &type) return service;
    return {};
}

void AnalyticsProcessor::SendEvent(
    const Engine::Type& type, const std::string& eventName, const EventParameters& parameters) {
    if (!IsEventSendingAvailable(eventName)) return;
    if (auto service = Find(type))
        service->SendEvent(eventName, parameters);
    else
        Engine::Log::Error("Can't send event to service with type " + type.FullName() + ". Service is not available");
}

std::shared_ptr<IAnalyticsService> AnalyticsProcessor::GetService(const Engine::Type& type) {
    auto service = Find(type);
    if (!service) Engine::Log::Error("Service with type " + type.FullName() + " is empty");
    return service;
}

}

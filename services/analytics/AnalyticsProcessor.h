#pragma once

#include "services/analytics/AnalyticsManager.h"

namespace Modules::Analytics {

// The services that get the game's events, in the order in which they get them.
struct AnalyticsManagerSettings : General::Abstraction::IAnalyticsManagerSettings {
    std::vector<std::shared_ptr<IAnalyticsService>> services;
    std::vector<std::shared_ptr<IAnalyticsService>> Services() const override { return services; }
    DESCRIBE(AnalyticsManagerSettings, (General::Abstraction::IAnalyticsManagerSettings))
};

// Starts the analytics services and hands every event to those that work. Some events are only sent for a part of the
// players.
class AnalyticsProcessor : public General::Abstraction::IAnalyticsProcessor,
                           public General::IInitializableService,
                           protected General::ServicesInitializer {
public:
    // The game starts even when one of its services fails.
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Initialize(std::vector<std::shared_ptr<IAnalyticsService>> analyticsServices) override;
    void SendEvent(const std::string& eventName, const EventParameters& parameters) override;
    void SendEvent(const Engine::Type& type, const std::string& eventName, const EventParameters& parameters) override;
    using IAnalyticsProcessor::GetService;
    // Empty for a service that doesn't work.
    std::shared_ptr<IAnalyticsService> GetService(const Engine::Type& type) override;

protected:
    void AfterInitializationCallback(General::InitializationStatus status) override;
    void AvailableServices_OnCollectionChanged(const Service& service, bool isAdded) override;

private:
    void AnswerStart(General::InitializationStatus status);
    std::vector<std::shared_ptr<IAnalyticsService>> Working() const;
    std::shared_ptr<IAnalyticsService> Find(const Engine::Type& type) const;

    mutable std::mutex lock; // services report from threads of their own
    std::vector<std::shared_ptr<IAnalyticsService>> availableAnalyticsServices;
    Engine::Action onComplete;
    Engine::Callback<void(General::InitializationStatus)> onError;

    DESCRIBE(AnalyticsProcessor, (General::Abstraction::IAnalyticsProcessor, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::IAnalyticsProcessor>(type, 1);
    }
};

}

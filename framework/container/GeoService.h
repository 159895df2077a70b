#pragma once

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::Halvex {

class IGeoService : public Engine::Interface {
public:
    // Calls back once, within a second: true when the country is known or the server has answered.
    virtual void Initialize(
        std::shared_ptr<General::IStatisticsManager> statisticsManager, std::function<void(bool)> onComplete) = 0;
};

// Asks for the player's country once and keeps its code with the framework's statistics. The server's address and key
// are the deployment's "geo.endpoint" and "geo.key".
class GeoService : public IGeoService, public General::IInitializableService {
public:
    void Initialize(
        std::shared_ptr<General::IStatisticsManager> statisticsManager, std::function<void(bool)> onComplete) override;
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    DESCRIBE(GeoService, (IGeoService, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

}

#pragma once

#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::General::Utilities {

// Asks the device for its advertising identifier and keeps the answer. A device that is silent for two seconds counts
// as one that has none, because the whole start of the program may wait for this.
class AdvertisingIdentifierService : public IAdvertisingIdentifier, public IInitializableService {
public:
    void GetAdvertisingIdentifier(Callback callback, bool shouldResetCachedId = false) override;
    Engine::Task<std::string> GetAdvertisingIdentifierAsync(int delay, bool shouldResetCachedId = false) override;
    // Starts the first request and doesn't wait for it.
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

private:
    // Shared with requests that may outlive the service.
    std::shared_ptr<std::string> advertisingIdentifier = std::make_shared<std::string>();

    DESCRIBE(AdvertisingIdentifierService, (IAdvertisingIdentifier, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IAdvertisingIdentifier>(type, -20000); }
};

}

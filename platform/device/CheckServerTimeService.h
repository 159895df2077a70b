#pragma once

#include "framework/general/device/IServerTimeChecker.h"
#include "framework/general/start/InitializationQueue.h"
#include "platform/device/Reachability.h"

namespace Modules::General {

// "2026-12-24T10:30:00.123Z" and nothing else; throws FormatError.
Engine::DateTime ReadServerTime(const std::string& text);

// Asks the deployment's server, "server.api", for the time: at the start, which doesn't wait for it, when the program
// comes back to the foreground and when the network does.
class CheckServerTimeService : public IServerTimeChecker, public IInitializableService {
public:
    Engine::DateTime CheckedDate() const override;
    Engine::DateTime RealUtcTime() const override { return Engine::DateTime::UtcNow() - *offset; }
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

private:
    // How far the device's clock is ahead. Shared with checks that may outlive the service.
    std::shared_ptr<Engine::TimeSpan> offset = std::make_shared<Engine::TimeSpan>();
    Engine::Listening listening;

    DESCRIBE(CheckServerTimeService, (IServerTimeChecker, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IServerTimeChecker>(type, -10000); }
};

}

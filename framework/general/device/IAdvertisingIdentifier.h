#pragma once

#include <functional>
#include <string>

#include "engine/core/Task.h"

namespace Modules::General {

// The number by which advertisers know the device; None when it has none.
class IAdvertisingIdentifier {
public:
    static constexpr const char* None = "00000000-0000-0000-0000-000000000000";
    using Callback = std::function<void(const std::string&)>;
    virtual ~IAdvertisingIdentifier() = default;

    // Calls back with the number, at once when it is known and needn't be asked for afresh.
    virtual void GetAdvertisingIdentifier(Callback callback, bool shouldResetCachedId = false) = 0;
    // The same as a task that looks for the answer every so many milliseconds.
    virtual Engine::Task<std::string> GetAdvertisingIdentifierAsync(int delay, bool shouldResetCachedId = false) = 0;
};

}

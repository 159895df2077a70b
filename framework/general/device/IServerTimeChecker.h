#pragma once

#include "engine/core/DateTime.h"

namespace Modules::General {

// A clock that the player can't move.
class IServerTimeChecker : public Engine::Interface {
public:
    // Never before the last moment that the server has confirmed.
    virtual Engine::DateTime CheckedDate() const = 0;
    // The device's clock, put right by the server once it has been heard.
    virtual Engine::DateTime RealUtcTime() const = 0;
};

}

#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Type.h"
#include "framework/general/start/ServicesInitializer.h"

// How the game tells what happens in it.
namespace Modules::General::Abstraction {

using EventParameters = std::map<std::string, std::string>;

class IEventLogger : public Engine::Interface {
public:
    virtual void SendEvent(const std::string& eventName, const EventParameters& parameters = {}) = 0;
};

// Sends an event only to the service of one type.
class ITypedEventLogger : public Engine::Interface {
public:
    virtual void SendEvent(
        const Engine::Type& type, const std::string& eventName, const EventParameters& parameters = {}) = 0;
};

class IAnalyticsManager : public IEventLogger, public ITypedEventLogger {
public:
    using IEventLogger::SendEvent;
    using ITypedEventLogger::SendEvent;
};

class IAnalyticsService : public IEventLogger, public IInitializable {
public:
    // Whether its start may run on a worker thread.
    virtual bool IsAsyncWorkAvailable() const = 0;
    virtual void SetDeviceId(const std::string& userId) = 0;
};

class IAnalyticsProcessor : public IEventLogger,
                            public ITypedEventLogger,
                            public virtual IInitializationResultNotifier {
public:
    using IEventLogger::SendEvent;
    using ITypedEventLogger::SendEvent;
    virtual void Initialize(std::vector<std::shared_ptr<IAnalyticsService>> analyticsServices) = 0;
    virtual std::shared_ptr<IAnalyticsService> GetService(const Engine::Type& type) = 0;
    template <class T> std::shared_ptr<T> GetService() {
        return std::dynamic_pointer_cast<T>(GetService(Engine::TypeOf<T>()));
    }
};

class IAnalyticsManagerSettings : public Engine::Interface {
public:
    virtual std::vector<std::shared_ptr<IAnalyticsService>> Services() const = 0;
};

}

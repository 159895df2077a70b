#pragma once

#include "framework/general/start/InitializationQueue.h"

namespace Modules::General {

// Stops the start of the program where the remote values say that it mustn't run.
class RemoteAvailabilityService : public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    DESCRIBE(RemoteAvailabilityService, (IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { type.AddAttribute(InitQueueServiceAttribute(3)); }
};

// Marks a class of remote values that every game needs.
struct RequiredAbData {};

// The classes of remote values that exist even when the game names none of its own.
class RequiredAbDataStorage : public ScriptableSingleton<RequiredAbDataStorage> {
public:
    void AddTestData(const Engine::Type& type);
    void RemoveTestData(const Engine::Type& type) { std::erase(requiredTestData, type); }
    // The listed classes, without those that are no remote values.
    std::vector<const Engine::Type*> GetAllTestDataTypes() const;

private:
    std::vector<Engine::TypeName> requiredTestData;
    DESCRIBE(RequiredAbDataStorage, ScriptableSingleton<RequiredAbDataStorage>, requiredTestData)
};

}

#pragma once

#include <memory>
#include <vector>

#include "engine/core/Task.h"
#include "framework/general/start/InitializationStatus.h"

namespace Modules::General {

// A provider that a manager starts. It raises the event once its start has ended, on any thread.
class IInitializable : public Engine::EventOwner<IInitializable> {
public:
    Engine::EventOf<IInitializable, IInitializable&, InitializationStatus> OnServiceInitialized;
    // True for a start that may run on a worker thread; PreInitialize comes before it on the caller's.
    virtual bool IsAsyncInitializationEnabled() const = 0;
    virtual void PreInitialize() = 0;
    virtual void SetUserConsent(bool isGiven) = 0;
    virtual void Initialize() = 0;
};

// Base of managers with providers of their own, for the main thread. It starts them, keeps those that work and raises
// OnInitialized when all have reported: on the main thread, in a later frame, with Failed when any has failed.
class ServicesInitializer : public virtual Abstraction::IInitializationResultNotifier {
protected:
    using Service = std::shared_ptr<IInitializable>;

    // Without any provider the report is None and comes at once. A provider that is still starting isn't started again.
    void Initialize(std::vector<Service> services);
    std::vector<Service> AvailableServices() const { return availableServices; }

    // Called right before and after OnInitialized is raised.
    virtual void BeforeInitializationCallback(InitializationStatus) {}
    virtual void AfterInitializationCallback(InitializationStatus) {}
    // A provider has begun to work, or has stopped.
    virtual void AvailableServices_OnCollectionChanged(const Service&, [[maybe_unused]] bool isAdded) {}

    Engine::Object life; // answers may come when the manager has gone

private:
    Engine::Task<> StartAll(std::vector<Service> services);
    void ListenTo(IInitializable& service);
    void OnReported(IInitializable& service, InitializationStatus status, bool isNextStep = false);
    void Report(InitializationStatus status);

    std::vector<Service> known, initializingServices, availableServices;
    bool isAnyServiceInitializationFailed = false;
};

}

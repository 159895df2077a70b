#include "services/analytics/abtest/SamplingService.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/DataStateService.h"

namespace Modules::AbTest {

using General::Abstraction::SamplingAbTestData;

DESCRIBED(SamplingService::SamplingServiceStorage)
DESCRIBED(SamplingService)

void SamplingService::DescribeAttributes(Engine::Type& type) {
    General::TakePlace<General::Abstraction::IEventsSamplingService>(type, 3,
        {&Engine::TypeOf<General::Abstraction::IAnalyticsManager>(),
            &Engine::TypeOf<General::Abstraction::IAbTestService>()});
}

static constexpr const char* StorageKey = "app.sampling";

static std::shared_ptr<SamplingAbTestData> FindSamplingData(General::Abstraction::IAbTestService& abTest) {
    try {
        return abTest.GetTestData<SamplingAbTestData>();
    } catch (const Engine::Error&) {
        Engine::Log::Exception(std::current_exception(), "Event sampling");
        return {};
    }
}

void SamplingService::InitializeService(
    General::IServiceContainer&, std::function<void()> onComplete, ErrorCallback onError) {
    auto eventLogger = General::Services::AnalyticsManager();
    auto abTest = General::Services::AbTestService();
    if (!eventLogger || !abTest) return onError(General::InitializationStatus::Failed);
    auto state = General::DataStateService::Instance();
    auto stored = state->Get(StorageKey, SamplingServiceStorage());
    auto data = FindSamplingData(*abTest);
    if (!data) return onComplete();

    blockedEventsList = stored.EventSamplingData = data->SamplingDropEvents;
    auto store = [&] { state->Set(StorageKey, stored, true); };
    if (abTest->CurrentGroupName() == abTest->GetDefaultGroupName()) store();
    // A device that sends everything may draw a second time; one that leaves events out keeps to that.
    bool isDrawnAgain =
        stored.IsEventSamplingEnabled == false && !stored.IsEventSamplingMigrated && data->IsSamplingMigrationAllowed;
    if (!stored.IsEventSamplingEnabled || isDrawnAgain) {
        stored.IsEventSamplingMigrated |= isDrawnAgain;
        stored.IsEventSamplingEnabled = Engine::Random::Range(0, 100) < data->SamplingDropPercent;
        if (!*stored.IsEventSamplingEnabled && !stored.IsEventSamplingMigrated)
            eventLogger->SendEvent("analytics_join", {});
        store();
    }
    isBlockingEventsEnabled = *stored.IsEventSamplingEnabled;
    onComplete();
}

}

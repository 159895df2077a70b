#include "framework/general/start/RemoteAvailabilityService.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/device/ISystemPopupService.h"
#include "framework/general/start/Services.h"

namespace Modules::General {

using Engine::Type;

DESCRIBED(RemoteAvailabilityService)
DESCRIBED(RequiredAbDataStorage)

void RemoteAvailabilityService::InitializeService(
    IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) {
    bool isAllowed = true, isKnown = true;
    if (auto abTests = Halvex::Ioc::GetService<Abstraction::IAbTestService>(container)) {
        try {
            auto data = abTests->GetTestData<Abstraction::RemoteAvailabilityAbTestData>();
            isAllowed = !data || data->IsApplicationEnabled;
        } catch (const Engine::Error&) {
            // Remote values that can't be read forbid nothing.
            Engine::Log::Exception(std::current_exception(), "Remote availability");
            isKnown = false;
        }
    }
    if (!isAllowed) {
        if (auto popups = Services::SystemPopupService())
            popups->ShowPopupWithoutButtons("Error", "Sorry, this game is unavailable in your country");
        Engine::Log::Error("Application is not allowed to run");
        return onError(InitializationStatus::Failed);
    }
    CustomDebug::Log("Application is allowed to run");
    isKnown ? onComplete() : onError(InitializationStatus::Warning);
}

void RequiredAbDataStorage::AddTestData(const Type& type) {
    if (std::find(requiredTestData.begin(), requiredTestData.end(), type) == requiredTestData.end())
        requiredTestData.push_back(type);
}

std::vector<const Type*> RequiredAbDataStorage::GetAllTestDataTypes() const {
    std::vector<const Type*> types;
    for (const Engine::TypeName& name : requiredTestData)
        if (name.Get() && name.Get()->IsAssignableTo(Engine::TypeOf<Abstraction::IAbTestData>()))
            types.push_back(name.Get());
        else
            Engine::Log::Error("RequiredAbDataStorage names no class of remote values: " + name.ToText());
    return types;
}

}

#include "framework/general/DataStateService.h"

#include "framework/general/Services.h"

namespace Modules::General {

std::shared_ptr<IDataStateService> DataStateService::Instance() {
    if (auto known = Services::GetService<IDataStateService>()) return known;
    auto made = std::make_shared<DataStateService>();
    Services::CreateServiceSingleton<IDataStateService, DataStateService>(made);
    return made;
}

void DataStateService::Remove(const std::string& path) {
    Engine::Preferences::Delete(path);
    // What lay below is gone too, and mustn't come back from the preferences.
    for (const std::string& gone : state.Remove(path)) Engine::Preferences::Delete(gone);
}

void DataStateService::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    if (onComplete) onComplete();
}

}

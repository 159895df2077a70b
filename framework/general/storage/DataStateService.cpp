#include "framework/general/storage/DataStateService.h"

#include "framework/general/start/Services.h"

namespace Modules::General {

DESCRIBED(DataStateService)

void DataStateService::DescribeAttributes(Engine::Type& type) {
    type.AddAttribute(InitQueueServiceAttribute(-667, &Engine::TypeOf<IDataStateService>));
}

std::shared_ptr<IDataStateService> DataStateService::Instance() {
    if (auto known = Services::GetService<IDataStateService>()) return known;
    auto made = std::make_shared<DataStateService>();
    Services::CreateServiceSingleton<IDataStateService, DataStateService>(made);
    return made;
}

void DataStateService::Remove(const std::string& path) {
    // What lies below a value goes too, and mustn't come back from the preferences, which may know more than the tree.
    bool isStored = Engine::Preferences::Has(path);
    if (state.Remove(path, isStored) || isStored) Engine::Preferences::DeleteStarting(path + ".");
    Engine::Preferences::Delete(path);
}

void DataStateService::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    if (onComplete) onComplete();
}

}

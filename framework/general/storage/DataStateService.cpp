#include "framework/general/storage/DataStateService.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "framework/general/start/Services.h"

namespace Modules::General {

DESCRIBED(DataStateService)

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

const DataState::Node* DataState::Walk(const std::string& path) const {
    const Node* node = &root;
    auto names = Engine::Text::Split(path, '.');
    for (std::size_t i = 0; i + 1 < names.size(); i++) {
        auto leaf = node->leaves.find(names[i]);
        if (leaf == node->leaves.end()) return nullptr;
        node = leaf->second.get();
    }
    return node;
}

DataState::Node& DataState::Reach(const std::string& path) {
    Node* node = &root;
    auto names = Engine::Text::Split(path, '.');
    for (std::size_t i = 0; i + 1 < names.size(); i++) {
        auto& leaf = node->leaves[names[i]];
        if (!leaf) leaf = std::make_unique<Node>();
        node = leaf.get();
    }
    return *node;
}

const std::any* DataState::Find(const std::string& path) const {
    const Node* node = Walk(path);
    if (!node) return nullptr;
    auto value = node->values.find(LastName(path));
    return value == node->values.end() ? nullptr : &value->second;
}

bool DataState::Remove(const std::string& path, bool alsoWithoutValue) {
    if (!Find(path) && !alsoWithoutValue) return false;
    Node& node = Reach(path);
    return node.values.erase(LastName(path)) + node.leaves.erase(LastName(path)) > 0;
}

void DataState::RemoveListener(const std::string& path) {
    auto found = std::find_if(
        listeners.begin(), listeners.end(), [&](const auto& listener) { return listener.listenValue == path; });
    if (found != listeners.end()) listeners.erase(found);
}

void DataState::Stop(const std::string& groupName) {
    std::erase_if(listeners, [&](const auto& listener) { return listener.groupName == groupName; });
}

void DataState::Notify(const std::string& path, const std::any& oldValue, const std::any& newValue) const {
    // Copied, since a callback may add or remove listeners; that counts from the next set on.
    for (const StateListener& listener : std::vector(listeners))
        if (listener.listenValue == path) listener.callback(oldValue, newValue);
}

}

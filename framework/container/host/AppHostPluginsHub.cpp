#include "framework/container/host/AppHostPluginsHub.h"

#include "framework/container/TypeNameHelper.h"

namespace Modules::Halvex {

static const std::type_info& ClassOf(const IAppHostPlugin& plugin) { return typeid(plugin); }

void AppHostPluginsHub::AddPlugin(AppHostPlugin plugin) {
    if (!plugin) return;
    const std::type_info& type = ClassOf(*plugin);
    if (GetPlugin(type))
        throw Engine::InvalidOperationError("Failed to add plugin of type '" +
            TypeNameHelper::GetTypeDisplayName(type) + "' because it already exists.");
    chunks[plugin->Layer()].push_back(std::move(plugin));
}

AppHostPlugin AppHostPluginsHub::GetPlugin(std::type_index type) const {
    for (const auto& [layer, chunk] : chunks)
        for (const AppHostPlugin& plugin : chunk)
            if (ClassOf(*plugin) == type) return plugin;
    return {};
}

bool AppHostPluginsHub::ContainsPlugin(const AppHostPlugin& plugin) const {
    return plugin && GetPlugin(ClassOf(*plugin)) == plugin;
}

bool AppHostPluginsHub::RemovePlugin(const AppHostPlugin& plugin) {
    if (!ContainsPlugin(plugin)) return false;
    for (auto& [layer, chunk] : chunks) std::erase(chunk, plugin);
    std::erase_if(chunks, [](const auto& entry) { return entry.second.empty(); });
    return true;
}

}

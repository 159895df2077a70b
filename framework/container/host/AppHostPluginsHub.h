#pragma once

#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/core/Task.h"

namespace Modules::Halvex {

class IAppHost;
class CommonAppHostBuilder;

// When a plug-in starts: higher layers first. Numbers between these are layers too.
enum class AppHostLayer { Application = 0, PreApplication = 10, PostInternal = 90, Internal = 100 };

// A part of the program that the host configures and runs.
class IAppHostPlugin : public Engine::Interface {
public:
    virtual AppHostLayer Layer() const = 0;
    // Called when the plug-in joins a builder.
    virtual void Setup(CommonAppHostBuilder&) {}
    virtual Engine::Task<> ConfigureAsync(IAppHost& host) = 0;
    virtual Engine::Task<> RunAsync(IAppHost& host) = 0;
};
using AppHostPlugin = std::shared_ptr<IAppHostPlugin>;

// A host's plug-ins, one of each class.
class AppHostPluginsHub {
public:
    // The plug-ins of one layer, in the order of adding.
    using Chunk = std::vector<AppHostPlugin>;
    using Chunks = std::map<AppHostLayer, Chunk, std::greater<>>;

    void AddPlugin(AppHostPlugin plugin);
    bool RemovePlugin(const AppHostPlugin& plugin);
    bool RemovePlugin(std::type_index type) { return RemovePlugin(GetPlugin(type)); }
    bool ContainsPlugin(const AppHostPlugin& plugin) const;
    bool ContainsPlugin(std::type_index type) const { return GetPlugin(type) != nullptr; }
    // The plug-in of exactly this class.
    AppHostPlugin GetPlugin(std::type_index type) const;
    template <class T> std::shared_ptr<T> GetPlugin() const {
        return std::static_pointer_cast<T>(GetPlugin(typeid(T)));
    }
    void Clear() { chunks.clear(); }
    // The layers, the highest first; none of them is empty.
    const Chunks& GetChunks() const { return chunks; }

private:
    Chunks chunks;
};

}

#pragma once

#include <exception>
#include <memory>
#include <vector>

#include "framework/container/host/AppHostPluginsHub.h"

namespace Modules::Halvex {

// Hears of the program's life.
class IAppLifecycleHandler : public Engine::Interface {
public:
    virtual void OnAppLaunch() {}
    virtual void OnAppResume() {}
    virtual void OnAppPause() {}
    virtual void OnAppQuit() {}
};

// A handler with its place in the order of calls.
struct AppLifecycleHandlerDescriptor {
    std::shared_ptr<IAppLifecycleHandler> handler;
    AppHostLayer layer = AppHostLayer::Application;
    int order = 0;
};

// Calls its handlers by layer, the highest first, and within a layer by their order number, the lowest first; on the
// way out the other way round. What changes during a pass counts from the next one on.
class AppLifecycleDispatcher {
public:
    using Handler = std::shared_ptr<IAppLifecycleHandler>;
    using Step = void (IAppLifecycleHandler::*)();

    // A handler that is there already keeps its place.
    void Add(Handler handler, AppHostLayer layer = AppHostLayer::Application, int order = 0);
    void Remove(const Handler& handler);
    bool Contains(const Handler& handler) const { return TryGetDescriptor(handler) != nullptr; }
    // Null when there is no such handler; valid until the next change.
    const AppLifecycleHandlerDescriptor* TryGetDescriptor(const Handler& handler) const;
    int Count() const { return static_cast<int>(descriptors.size()); }

    void CallForward(Step step) const;
    void CallBackward(Step step) const;
    // Calls every handler, whatever the others throw, and answers all errors.
    std::vector<std::exception_ptr> CallAllBackward(Step step) const;

private:
    using Descriptor = AppLifecycleHandlerDescriptor;
    std::vector<Descriptor> descriptors;
};

}

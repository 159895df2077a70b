#include "framework/container/host/AppLifecycleDispatcher.h"

#include <algorithm>

namespace Modules::Halvex {

void AppLifecycleDispatcher::Add(Handler handler, AppHostLayer layer, int order) {
    if (!handler || Contains(handler)) return;
    Descriptor added{std::move(handler), layer, order};
    auto comesBefore = [](const Descriptor& a, const Descriptor& b) {
        return a.layer != b.layer ? a.layer > b.layer : a.order < b.order;
    };
    descriptors.insert(std::upper_bound(descriptors.begin(), descriptors.end(), added, comesBefore), added);
}

void AppLifecycleDispatcher::Remove(const Handler& handler) {
    std::erase_if(descriptors, [&](const Descriptor& descriptor) { return descriptor.handler == handler; });
}

const AppLifecycleHandlerDescriptor* AppLifecycleDispatcher::TryGetDescriptor(const Handler& handler) const {
    auto found = std::find_if(descriptors.begin(), descriptors.end(),
        [&](const Descriptor& descriptor) { return descriptor.handler == handler; });
    return found == descriptors.end() ? nullptr : &*found;
}

void AppLifecycleDispatcher::CallForward(Step step) const {
    for (const Descriptor& descriptor : std::vector(descriptors)) (descriptor.handler.get()->*step)();
}

void AppLifecycleDispatcher::CallBackward(Step step) const {
    std::vector<Descriptor> current = descriptors;
    for (auto descriptor = current.rbegin(); descriptor != current.rend(); ++descriptor)
        (descriptor->handler.get()->*step)();
}

std::vector<std::exception_ptr> AppLifecycleDispatcher::CallAllBackward(Step step) const {
    std::vector<std::exception_ptr> errors;
    std::vector<Descriptor> current = descriptors;
    for (auto descriptor = current.rbegin(); descriptor != current.rend(); ++descriptor) {
        try {
            (descriptor->handler.get()->*step)();
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    }
    return errors;
}

}

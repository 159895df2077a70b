#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Errors.h"
#include "framework/container/ServiceDescriptor.h"

namespace Modules::Halvex {

// Holds things that are to end together. They end in the order of adding, whichever of them fails; the errors are
// thrown at the end. Meanwhile some may leave and others come, which end too. Afterwards every use throws.
class CompositeDisposable : public Ioc::IDisposable {
public:
    using Item = std::shared_ptr<Ioc::IDisposable>;
    explicit CompositeDisposable(int capacity = 0) { disposables.reserve(capacity); }
    explicit CompositeDisposable(std::vector<Item> items) : disposables(std::move(items)) {
        std::erase(disposables, nullptr);
    }

    int Count() const { return static_cast<int>(disposables.size()); }
    void Add(Item item) {
        if (Live(); item) disposables.push_back(std::move(item));
    }
    bool Contains(const Item& item) { return std::find(Live().begin(), disposables.end(), item) != disposables.end(); }
    // Lets go of an item without ending it; of several equal ones, the first. False when it isn't held.
    bool Remove(const Item& item) {
        auto found = std::find(Live().begin(), disposables.end(), item);
        if (found == disposables.end()) return false;
        disposables.erase(found);
        return true;
    }
    // Lets go of all items without ending them.
    void Clear() { Live().clear(); }
    const std::vector<Item>& Items() { return Live(); }

    void Dispose() override {
        std::vector<std::exception_ptr> errors;
        Engine::Ref self = &life; // an item may end this, too
        while (self && !disposables.empty()) {
            Item item = std::move(disposables.front());
            disposables.erase(disposables.begin());
            try {
                item->Dispose();
            } catch (...) {
                errors.push_back(std::current_exception());
            }
        }
        if (self) isDisposed = true;
        if (!errors.empty()) throw Engine::AggregateError(std::move(errors));
    }

private:
    std::vector<Item>& Live() {
        if (isDisposed)
            throw Engine::ObjectDisposedError("Cannot access a disposed object.\nObject name: 'CompositeDisposable'.");
        return disposables;
    }
    std::vector<Item> disposables;
    bool isDisposed = false;
    Engine::Object life;
};

}

#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Log.h"

namespace Modules::General {

// Callbacks that wait under a key for one answer.
template <class T> class CallbackCache {
public:
    using Callback = Engine::Callback<void(T)>;

    // An equal callback waits only once.
    void AddCallback(const std::string& key, Callback callback) {
        auto& waiting = callbacks[key];
        if (std::find(waiting.begin(), waiting.end(), callback) == waiting.end())
            waiting.push_back(std::move(callback));
    }

    // Hands the answer to everybody who waits for it, in the order of adding. False when nobody does. Callbacks that
    // are added meanwhile wait for the next answer.
    bool Call(const std::string& key, T argument) {
        auto waiting = callbacks.extract(key);
        if (!waiting) return false;
        for (const Callback& callback : waiting.mapped()) Engine::Log::Guard([&] { callback(argument); }, key);
        return true;
    }

    bool DoesCallersExist(const std::string& key) const { return callbacks.contains(key); }
    void RemoveAll(const std::string& key) { callbacks.erase(key); }

private:
    std::unordered_map<std::string, std::vector<Callback>> callbacks;
};

}

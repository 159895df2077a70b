#include "framework/foundation/Callbacks.h"

#include <map>
#include <mutex>

namespace Halvex::Native::Building {

namespace {

struct Kept {
    std::shared_ptr<void> callback;
    std::type_index kind;
    bool isTransient;
};
std::mutex lock;
auto& kept = *new std::map<std::uintptr_t, Kept>;
std::uintptr_t lastHandle = 0; // never used again, so that a late call finds nothing

}

void* Keep(std::shared_ptr<void> callback, std::type_index kind, bool isTransient) {
    std::lock_guard guard(lock);
    kept.emplace(++lastHandle, Kept{std::move(callback), kind, isTransient});
    return reinterpret_cast<void*>(lastHandle);
}

std::shared_ptr<void> Take(void* handle, std::type_index kind) {
    std::lock_guard guard(lock);
    auto found = kept.find(reinterpret_cast<std::uintptr_t>(handle));
    if (found == kept.end()) return {};
    bool isWanted = found->second.kind == kind;
    auto callback = isWanted ? found->second.callback : nullptr;
    if (!isWanted || found->second.isTransient) kept.erase(found);
    return callback;
}

void Release(void* handle) {
    std::lock_guard guard(lock);
    kept.erase(reinterpret_cast<std::uintptr_t>(handle));
}

}

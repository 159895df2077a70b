#include "framework/foundation/Callbacks.h"

#include <map>
#include <mutex>

namespace Halvex::Native::Building {

namespace {

struct Kept {
    std::any callback;
    bool isTransient;
};
std::mutex lock;
auto& kept = *new std::map<std::uintptr_t, Kept>;
std::uintptr_t lastHandle = 0; // never used again, so that a late call finds nothing

}

void* Keep(std::any callback, bool isTransient) {
    std::lock_guard guard(lock);
    kept[++lastHandle] = {std::move(callback), isTransient};
    return reinterpret_cast<void*>(lastHandle);
}

std::any Take(void* handle) {
    std::lock_guard guard(lock);
    auto found = kept.find(reinterpret_cast<std::uintptr_t>(handle));
    if (found == kept.end()) return {};
    auto callback = found->second.callback;
    if (found->second.isTransient) kept.erase(found);
    return callback;
}

void Release(void* handle) {
    std::lock_guard guard(lock);
    kept.erase(reinterpret_cast<std::uintptr_t>(handle));
}

}

/*
 * Keeps the pool of slots through which handles learn whether an object still lives. The
 * constructor takes a slot and a new id; the destructor clears the slot and returns it once no
 * handle counts on it. When an asset loses its last handle, TellUnheld only notes it, and
 * TakeUnheldObjects later hands over the noted ones. One lock guards the lists.
 */
#include "engine/core/Object.h"

#include <algorithm>
#include <cxxabi.h>
#include <deque>
#include <dlfcn.h>
#include <mutex>
#include <sstream>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

struct Slots {
    std::mutex lock;
    // A deque, since growing at the end leaves the addresses that objects and handles keep valid.
    std::deque<ObjectSlot> all;
    std::vector<ObjectSlot*> free[2]; // of assets apart from the others
    std::vector<std::pair<const ObjectSlot*, std::int32_t>> unheld;
    std::int32_t lastId = 0;

    // Handles on an asset that has gone still count on its slot.
    void Free(ObjectSlot& slot) {
        if (slot.isFree || slot.object || slot.holders > 0) return;
        slot.isFree = true;
        free[slot.countsHolders].push_back(&slot);
    }
};

// Never destroyed: objects in statics may outlive everything else.
Slots& AllSlots() {
    static Slots& slots = *new Slots;
    return slots;
}

}

Object::Object(bool countsHolders) {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    auto& free = slots.free[countsHolders];
    if (free.empty()) free.push_back(&slots.all.emplace_back(countsHolders));
    slot = free.back();
    free.pop_back();
    // The first id is 1, so 0 in a slot or handle means no object.
    id = ++slots.lastId;
    slot->isFree = slot->isDoomed = false;
    slot->id = id;
    slot->alive = true;
    slot->object = this;
}

Object::~Object() {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    slot->alive = false;
    // From here old handles no longer match, before the slot can be used again.
    slot->id = 0;
    slot->object = nullptr;
    slots.Free(*slot);
}

void TellUnheld(const ObjectSlot& slot, std::int32_t id) {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    // Another id means the object has gone, and this handle only kept its slot from being used
    // again.
    if (slot.id == id)
        slots.unheld.emplace_back(&slot, id);
    else
        slots.Free(const_cast<ObjectSlot&>(slot));
}

std::vector<Object*> TakeUnheldObjects() {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    auto unheld = std::exchange(slots.unheld, {});
    std::sort(unheld.begin(), unheld.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
    // An asset that was held anew and let go again is noted twice; sorting by id has put the two
    // side by side.
    unheld.erase(std::unique(unheld.begin(), unheld.end()), unheld.end());
    std::vector<Object*> objects;
    // Skips what has gone or is held again since it was noted.
    for (auto [slot, id] : unheld)
        if (slot->id == id && slot->alive && slot->holders == 0) objects.push_back(slot->object);
    return objects;
}

const std::string& Object::Name() const {
    static const std::string none;
    return none;
}

std::vector<const Object*> LivingObjects() {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    std::vector<const Object*> objects;
    for (const ObjectSlot& slot : slots.all)
        if (slot.alive) objects.push_back(slot.object);
    return objects;
}

void ThrowMissingObject(const std::type_info& pointer) {
    std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(pointer.name(), nullptr, nullptr, nullptr), std::free);
    // For addr2line, which knows the function and in debug builds the line.
    auto place = static_cast<const char*>(__builtin_return_address(0));
    Dl_info program{};
    dladdr(place, &program);
    std::ostringstream text;
    // The return address lies behind the call, so 1 less falls within it: 0x1234 in a program
    // loaded at 0x1000 gives 0x233.
    text << "A handle on a missing object was used: " << (name ? name.get() : pointer.name()) << " at 0x" << std::hex
         << place - static_cast<const char*>(program.dli_fbase) - 1;
    throw NullReferenceError(text.str());
}

}

#include "engine/core/Object.h"

#include <deque>
#include <mutex>
#include <vector>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

struct Slots {
    std::mutex lock;
    std::deque<ObjectSlot> all;
    std::vector<ObjectSlot*> free;
    std::int32_t lastId = 0;
};

// Never destroyed: objects in statics may outlive everything else.
Slots& AllSlots() {
    static Slots& slots = *new Slots;
    return slots;
}

}

Object::Object() {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    if (slots.free.empty()) slots.free.push_back(&slots.all.emplace_back());
    slot = slots.free.back();
    slots.free.pop_back();
    id = ++slots.lastId;
    slot->id = id;
    slot->alive = true;
    slot->object = this;
}

Object::~Object() {
    Slots& slots = AllSlots();
    std::lock_guard lock(slots.lock);
    slot->alive = false;
    slot->id = 0;
    slot->object = nullptr;
    slots.free.push_back(slot);
}

const std::string& Object::Name() const {
    static const std::string none;
    return none;
}

void ThrowMissingObject() { throw NullReferenceError("Object reference not set to an instance of an object"); }

}

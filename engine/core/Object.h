#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Engine {

// What classes of several kinds can do. Whoever holds one by it may also destroy it.
struct Interface {
    virtual ~Interface() = default;
};

// Tells handles whether an object still lives. Another object may use the slot later, but never with the same number,
// so old handles find theirs gone. The slots of assets, which only assets use again, also count the handles.
struct ObjectSlot {
    const bool countsHolders = false;
    bool isFree = true;
    mutable std::atomic<std::int32_t> holders = 0;
    std::atomic<std::int32_t> id = 0;
    std::atomic<bool> alive = false;
    bool isDoomed = false;
    class Object* object = nullptr;
};

// Everything that is held by handles: scene objects, components and assets.
class Object {
public:
    Object() : Object(false) {}
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Unique while the program runs, kept by maps even after the object has gone. Never store it.
    std::int32_t InstanceId() const { return id; }
    // What handles on it answer. False from the call that destroys the object on, although it can still be called until
    // the frame ends; only during its last calls, and those of what goes with it, is it there once more.
    bool IsAlive() const { return slot->alive.load(std::memory_order_relaxed); }
    // Whether it has been destroyed, also during its last calls.
    bool IsDoomed() const { return slot->isDoomed; }

    virtual const std::string& Name() const;
    virtual void SetName(std::string) {}

    const ObjectSlot* Slot() const { return slot; }

protected:
    // Makes every handle answer "missing".
    void MarkDestroyed() {
        slot->isDoomed = true;
        SetAlive(false);
    }
    void SetAlive(bool value) { slot->alive.store(value, std::memory_order_relaxed); }

    struct CountHolders {};
    explicit Object(CountHolders) : Object(true) {}

private:
    friend class Scene;
    explicit Object(bool countsHolders);
    ObjectSlot* slot;
    std::int32_t id;
};

// What has lost its last handle since the last call and still lives, for the scene.
std::vector<Object*> TakeUnheldObjects();
void TellUnheld(const ObjectSlot& slot, std::int32_t id);
// Every object that lives now, for tests that look for forgotten ones.
std::vector<const Object*> LivingObjects();

[[noreturn]] void ThrowMissingObject(const std::type_info& pointer);

// A handle on an object that somebody else owns. It is false when empty and when the object has been destroyed.
// T may be an interface that some objects implement. Assets live as long as there is a handle on them.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(U* pointer) : object(pointer) {
        if (!pointer) return;
        const Object* owner;
        if constexpr (std::is_convertible_v<U*, const Object*>)
            owner = pointer;
        else
            owner = dynamic_cast<const Object*>(pointer);
        if (owner) {
            slot = owner->Slot();
            id = owner->InstanceId();
            Hold();
        } else {
            object = nullptr;
        }
    }
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : object(other.object), slot(other.slot), id(other.id) {
        Hold();
    }
    Ref(const Ref& other) : object(other.object), slot(other.slot), id(other.id) { Hold(); }
    Ref(Ref&& other) noexcept
        : object(std::exchange(other.object, nullptr)), slot(std::exchange(other.slot, nullptr)),
          id(std::exchange(other.id, 0)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        std::swap(slot, other.slot);
        std::swap(id, other.id);
        return *this;
    }
    ~Ref() {
        if (slot && slot->countsHolders && slot->holders.fetch_sub(1, std::memory_order_acq_rel) == 1)
            TellUnheld(*slot, id);
    }

    explicit operator bool() const { return object && HasMemory() && slot->alive.load(std::memory_order_relaxed); }
    // True only for a handle that was never given an object; a destroyed one answers false.
    bool IsEmpty() const { return !object; }

    // The object, or null when it is missing.
    T* Get() const { return *this ? object : nullptr; }
    // A destroyed object can be called until the frame ends; later, and on an empty handle, this throws.
    T* operator->() const {
        if (!object || !HasMemory()) ThrowMissingObject(typeid(T*));
        return object;
    }
    T& operator*() const { return *operator->(); }

    // The same object as another type, or an empty handle when it isn't one.
    template <class U> Ref<U> As() const {
        Ref<U> result;
        if (object && HasMemory() && (result.object = dynamic_cast<U*>(object))) {
            result.slot = slot;
            result.id = id;
            result.Hold();
        }
        return result;
    }

    std::int32_t InstanceId() const { return id; }
    // How many handles there are on an asset; 0 for all else.
    int CountHolders() const { return slot ? slot->holders.load(std::memory_order_relaxed) : 0; }

    template <class U> bool operator==(const Ref<U>& other) const { return id == other.InstanceId(); }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !*this; }
    auto operator<=>(const Ref& other) const { return id <=> other.id; }

private:
    template <class U> friend class Ref;
    template <class U> friend class Weak;
    bool HasMemory() const { return slot->id.load(std::memory_order_relaxed) == id; }

    void Hold() const {
        if (slot && slot->countsHolders) slot->holders.fetch_add(1, std::memory_order_relaxed);
    }

    T* object = nullptr;
    const ObjectSlot* slot = nullptr;
    std::int32_t id = 0;
};
template <class T> Ref(T*) -> Ref<T>;

// A shared pointer that is a handle too: it keeps an asset, and leaves every other object to its owner.
template <class T> std::shared_ptr<T> ToShared(const Ref<T>& object) {
    return {std::make_shared<Ref<T>>(object), object.Get()};
}

// Knows an object without keeping an asset alive.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(const Ref<T>& object) : object(object.object), slot(object.slot), id(object.id) {}

    // Whether there was never an object; one that has gone answers false to both.
    bool IsEmpty() const { return !object; }
    explicit operator bool() const {
        return object && slot->id.load(std::memory_order_relaxed) == id && slot->alive.load(std::memory_order_relaxed);
    }
    Ref<T> Get() const { return *this ? Ref<T>(object) : Ref<T>(); }
    // Holds it during the call; throws when it has gone.
    Ref<T> operator->() const { return Get(); }
    std::int32_t InstanceId() const { return id; }

private:
    T* object = nullptr;
    const ObjectSlot* slot = nullptr;
    std::int32_t id = 0;
};

}

template <class T> struct std::hash<Engine::Ref<T>> {
    std::size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<std::int32_t>()(ref.InstanceId()); }
};

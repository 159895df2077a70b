#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/Object.h"

namespace Engine {

// What callbacks of all signatures have in common: whom they call, and whether that is still there.
class CallbackBase {
public:
    explicit operator bool() const { return invoke; }
    bool operator==(const CallbackBase& other) const {
        return CallsTheSame(other) && owner == other.owner && life == other.life;
    }
    // Also true when the two depend on different objects; see While.
    bool CallsTheSame(const CallbackBase& other) const {
        return invoke == other.invoke && target == other.target && function == other.function;
    }
    bool operator==(std::nullptr_t) const { return !invoke; }

    // The object the method belongs to; null for plain functions.
    const void* Target() const { return target; }
    // False once the memory of an object that it depends on has gone; then calling it does nothing.
    bool HasMemory() const { return owner.HasMemory() && life.HasMemory(); }

protected:
    template <class Pointer> void Store(Pointer pointer) {
        static_assert(sizeof pointer <= sizeof function);
        std::memcpy(function.data(), &pointer, sizeof pointer);
    }
    template <class Pointer> Pointer Load() const {
        Pointer pointer;
        std::memcpy(&pointer, function.data(), sizeof pointer);
        return pointer;
    }
    struct Dependence {
        const ObjectSlot* slot = nullptr;
        std::int32_t id = 0;
        Dependence() = default;
        explicit Dependence(const Object& object) : slot(object.Slot()), id(object.InstanceId()) {}
        bool HasMemory() const { return !slot || slot->id.load(std::memory_order_relaxed) == id; }
        bool operator==(const Dependence&) const = default;
    };

    void (*invoke)() = nullptr; // really of the signature's own kind
    void* target = nullptr;
    std::array<std::byte, 2 * sizeof(void*)> function{};
    Dependence owner, life; // whose method it is, and what While names
    std::shared_ptr<void> state;
};

template <class Signature> class Callback;

// A function with an optional target. Two callbacks are equal when they name the same function of the same target,
// so a handler can be taken away again. A lambda that captures something equals only copies of the callback made from
// it.
// A method of an object whose memory has gone is skipped, and answers an empty value. A callback without an answer also
// takes functions that have one.
template <class Result, class... Arguments> class Callback<Result(Arguments...)> : public CallbackBase {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    // A function without a target.
    Callback(Result (*plain)(Arguments...)) {
        if (!plain) return;
        Store(plain);
        SetInvoke([](const Callback& self, Arguments... arguments) -> Result {
            return self.template Load<Result (*)(Arguments...)>()(std::forward<Arguments>(arguments)...);
        });
    }

    // A method of a target; see Bind.
    template <class Target, class Class, class Method> Callback(Target* object, Method Class::*method) {
        // The same method is the same callback, whichever class the target is seen as.
        target = const_cast<std::remove_const_t<Class>*>(static_cast<const Class*>(object));
        Store(method);
        if constexpr (std::is_convertible_v<Target*, const Object*>) owner = Dependence(*object);
        SetInvoke(&CallMethod<Class, Method>);
    }

    // Anything else that can be called.
    template <class Function>
    requires(!std::is_base_of_v<CallbackBase, std::remove_cvref_t<Function>> &&
        !std::is_pointer_v<std::decay_t<Function>> && std::is_invocable_r_v<Result, Function&, Arguments...>)
        Callback(Function&& callable) {
        if constexpr (std::is_convertible_v<Function, Result (*)(Arguments...)>)
            *this = static_cast<Result (*)(Arguments...)>(callable); // a lambda without captures
        else
            Keep(std::forward<Function>(callable));
    }
    // A callback of another signature that fits.
    template <class Other>
    requires(!std::is_same_v<Callback<Other>, Callback> &&
        std::is_invocable_r_v<Result, Callback<Other>&, Arguments...>) Callback(const Callback<Other>& other) {
        Keep(other);
    }

    // The same callback, which does nothing any more once the object has gone.
    Callback While(const Object& object) && {
        life = Dependence(object);
        return std::move(*this);
    }

    Result operator()(Arguments... arguments) const {
        if (!invoke) ThrowMissingObject(typeid(this));
        if (!HasMemory()) return Result();
        return reinterpret_cast<Invoke>(invoke)(*this, std::forward<Arguments>(arguments)...);
    }

private:
    using Invoke = Result (*)(const Callback&, Arguments...);
    void SetInvoke(Invoke function) { invoke = reinterpret_cast<void (*)()>(function); }

    template <class Class, class Method> static Result CallMethod(const Callback& self, Arguments... arguments) {
        return static_cast<Result>((static_cast<Class*>(self.target)->*self.template Load<Method Class::*>())(
            std::forward<Arguments>(arguments)...));
    }

    template <class Function> void Keep(Function&& callable) {
        using Stored = std::decay_t<Function>;
        if constexpr (std::is_constructible_v<bool, const Stored&>)
            if (!static_cast<bool>(callable)) return;
        state = std::make_shared<Stored>(std::forward<Function>(callable));
        target = state.get();
        SetInvoke([](const Callback& self, Arguments... arguments) -> Result {
            auto kept = self.state; // the call may put another one in its place
            return static_cast<Result>(
                std::invoke(*static_cast<Stored*>(self.target), std::forward<Arguments>(arguments)...));
        });
    }
};

using Action = Callback<void()>;

// A method of an object as a callback: Bind(this, &Street::Count).
template <class Target, class Base, class Result, class... Arguments>
Callback<Result(Arguments...)> Bind(Target* target, Result (Base::*method)(Arguments...)) {
    return {target, method};
}
template <class Target, class Base, class Result, class... Arguments>
Callback<Result(Arguments...)> Bind(Target* target, Result (Base::*method)(Arguments...) const) {
    return {target, method};
}

}

template <class Result, class... Arguments> struct std::hash<Engine::Callback<Result(Arguments...)>> {
    std::size_t operator()(const Engine::Callback<Result(Arguments...)>& callback) const {
        return std::hash<const void*>()(callback.Target());
    }
};

#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"

// Members and methods of described types by their names. What isn't there reads as nothing and is written nowhere.
namespace Modules::Halvex::ReflectionHelper {

inline const Engine::Field* GetFieldInfo(const Engine::Type* type, std::string_view name) {
    return type ? type->FindField(name) : nullptr;
}

// The member itself, inside the target. Throws when it is of another type.
template <class T> T* GetField(const Engine::Type* type, void* target, std::string_view name) {
    const Engine::Field* field = GetFieldInfo(type, name);
    if (!field || !target) return nullptr;
    if (field->type() != Engine::TypeOf<T>())
        throw Engine::InvalidCastError("'" + field->name + "' is no " + Engine::TypeOf<T>().Name() + ".");
    return static_cast<T*>(field->In(target));
}
template <class T> void SetFieldValue(const Engine::Type* type, void* target, std::string_view name, T value) {
    if (T* member = GetField<T>(type, target, name)) *member = std::move(value);
}

// What a class offers beside its described members. It says so in its DescribeAttributes:
// type.AddAttribute(Callables().Property("Depth", &Well::Depth, &Well::SetDepth).Method("Fill", &Well::Fill));
class Callables {
public:
    template <class T, class Get, class Set>
    Callables& Property(std::string name, Get (T::*get)() const, void (T::*set)(Set)) {
        Add<T, std::decay_t<Get>()>("get " + name, get);
        return Add<T, void(std::decay_t<Set>)>("set " + name, set);
    }
    template <class T, class Result, class... Arguments>
    Callables& Method(std::string name, Result (T::*method)(Arguments...)) {
        return Add<T, Result(Arguments...)>(std::move(name), method);
    }
    // Static methods need no target.
    template <class Result, class... Arguments> Callables& Method(std::string name, Result (*method)(Arguments...)) {
        functions[std::move(name)] = Bound<Result(Arguments...)>(
            [method](const Engine::Type&, void*) { return std::function<Result(Arguments...)>(method); });
        return *this;
    }
    template <class T> Callables& StaticProperty(std::string name, T& value) {
        functions["get " + name] =
            Bound<T()>([&value](const Engine::Type&, void*) { return std::function<T()>([&value] { return value; }); });
        functions["set " + name] = Bound<void(T)>([&value](const Engine::Type&, void*) {
            return std::function<void(T)>([&value](T fresh) { value = std::move(fresh); });
        });
        return *this;
    }

    // Empty for an unknown name. Throws for a function of another kind.
    template <class Signature>
    std::function<Signature> Find(const Engine::Type& type, void* target, const std::string& name) const {
        auto found = functions.find(name);
        if (found == functions.end()) return {};
        auto* bound = std::any_cast<Bound<Signature>>(&found->second);
        if (!bound) throw Engine::InvalidCastError("'" + name + "' takes or answers something else.");
        return (*bound)(type, target);
    }

private:
    // Ties a function to an object that is seen as a type; without one only static functions can be had.
    template <class Signature> using Bound = std::function<std::function<Signature>(const Engine::Type&, void*)>;
    template <class T, class Signature, class Method> Callables& Add(std::string name, Method method) {
        functions[std::move(name)] = Bound<Signature>([method](const Engine::Type& type, void* target) {
            auto base = target ? type.Upcast(target, Engine::TypeOf<T>()) : std::nullopt;
            if (!base) return std::function<Signature>();
            return std::function<Signature>([method, object = static_cast<T*>(*base)](auto&&... arguments) {
                return (object->*method)(std::forward<decltype(arguments)>(arguments)...);
            });
        });
        return *this;
    }
    std::map<std::string, std::any> functions;
};

// The method as a function of its arguments, such as int(float), tied to the target.
template <class Signature>
std::function<Signature> CreateDelegateToMethod(const Engine::Type* type, void* target, const std::string& name) {
    auto* callables = type ? type->FindAttribute<Callables>() : nullptr;
    return callables ? callables->Find<Signature>(*type, target, name) : nullptr;
}
template <class T>
std::function<T()> CreateDelegateToPropertyGet(const Engine::Type* type, void* target, const std::string& name) {
    return CreateDelegateToMethod<T()>(type, target, "get " + name);
}
template <class T>
std::function<void(T)> CreateDelegateToPropertySet(const Engine::Type* type, void* target, const std::string& name) {
    return CreateDelegateToMethod<void(T)>(type, target, "set " + name);
}
template <class T> std::optional<T> GetPropertyValue(const Engine::Type* type, void* target, const std::string& name) {
    auto get = CreateDelegateToPropertyGet<T>(type, target, name);
    return get ? std::optional<T>(get()) : std::nullopt;
}
template <class T> void SetPropertyValue(const Engine::Type* type, void* target, const std::string& name, T value) {
    if (auto set = CreateDelegateToPropertySet<T>(type, target, name)) set(std::move(value));
}

// A method that templates and messages may name. Empty when the type names no such method.
inline std::function<void()> CreateDelegateToMethod(
    const Engine::Type* type, Engine::Object* target, std::string_view name) {
    auto method = type ? type->FindMethod(name) : Engine::Type::Method();
    if (!method) return {};
    return [method, target] { method(target); };
}

}

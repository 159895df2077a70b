#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/Type.h"

// Members and methods of described types by their names. What isn't there reads as nothing and is written nowhere.
namespace Modules::Halvex::ReflectionHelper {

inline const Engine::Field* GetFieldInfo(const Engine::Type* type, std::string_view name) {
    return type ? type->FindField(name) : nullptr;
}

// A property by its type. Static ones belong to no target.
struct PropertyInfo {
    const Engine::Type* type = nullptr;
    bool isStatic = false;
};

// What a class offers beside its described members. It says so in its DescribeAttributes:
// type.AddAttribute(Callables().Property("Depth", &Well::Depth, &Well::SetDepth).Method("Fill", &Well::Fill));
class Callables {
public:
    template <class T, class Get, class Set>
    Callables& Property(std::string name, Get (T::*get)() const, void (T::*set)(Set)) {
        properties[name] = {&Engine::TypeOf<std::decay_t<Get>>()};
        Add<T, std::decay_t<Get>()>("get " + name, get);
        return Add<T, void(std::decay_t<Set>)>("set " + name, set);
    }
    template <class T, class Result, class... Arguments>
    Callables& Method(std::string name, Result (T::*method)(Arguments...)) {
        return Add<T, Result(Arguments...)>(std::move(name), method);
    }
    // Static methods need no target.
    template <class Result, class... Arguments> Callables& Method(std::string name, Result (*method)(Arguments...)) {
        return AddStatic<Result(Arguments...)>(std::move(name), method);
    }
    // A static variable, which can be reached as a field and as a property.
    template <class T> Callables& Static(std::string name, T& value) {
        properties[name] = {&Engine::TypeOf<T>(), true};
        AddStatic<T*()>("at " + name, [&value] { return &value; });
        AddStatic<T()>("get " + name, [&value] { return value; });
        return AddStatic<void(T)>("set " + name, [&value](T fresh) { value = std::move(fresh); });
    }

    // Null for an unknown name.
    const PropertyInfo* FindProperty(const std::string& name) const {
        auto found = properties.find(name);
        return found == properties.end() ? nullptr : &found->second;
    }
    // Empty when there is no such function for the target, which is seen as a type.
    template <class Signature>
    std::function<Signature> Find(const Engine::Type& type, void* target, const std::string& name) const {
        auto found = functions.find(name);
        auto* bound = found == functions.end() ? nullptr : std::any_cast<Bound<Signature>>(&found->second);
        return bound ? (*bound)(type, target) : nullptr;
    }

private:
    // Ties a function to an object that is seen as a type; without one only static functions can be had.
    template <class Signature> using Bound = std::function<std::function<Signature>(const Engine::Type&, void*)>;
    template <class Signature> Callables& AddStatic(std::string name, std::function<Signature> function) {
        functions[std::move(name)] = Bound<Signature>([function](const Engine::Type&, void*) { return function; });
        return *this;
    }
    template <class T, class Signature, class Method> Callables& Add(std::string name, Method method) {
        functions[std::move(name)] = Bound<Signature>([method](const Engine::Type& type, void* target) {
            auto base = target ? type.Upcast(target, Engine::TypeOf<T>()) : std::nullopt;
            if (!base) return std::function<Signature>();
            return std::function<Signature>(Engine::Callback<Signature>(static_cast<T*>(*base), method));
        });
        return *this;
    }
    std::map<std::string, std::any> functions;
    std::map<std::string, PropertyInfo> properties;
};

// The first answer that the type or one of its bases has.
template <class Look> auto Ask(const Engine::Type* type, Look look) {
    decltype(look(std::declval<const Callables&>())) answer{};
    if (!type) return answer;
    if (auto* callables = type->FindAttribute<Callables>()) answer = look(*callables);
    for (const Engine::BaseType& base : type->Bases())
        if (!answer) answer = Ask(&base.type(), look);
    return answer;
}

// The method as a function of its arguments, such as int(float), tied to the target. A scene object or component that
// has gone isn't called any more, anything else must outlive the function. When there is none that takes and
// answers this, the function is empty, or an error is thrown if the caller prefers that.
template <class Signature> std::function<Signature> CreateDelegateToMethod(
    const Engine::Type* type, void* target, const std::string& name, bool throwOnBindFailure = false) {
    auto function =
        Ask(type, [&](const Callables& callables) { return callables.Find<Signature>(*type, target, name); });
    if (!function && throwOnBindFailure) throw Engine::ArgumentError("'" + name + "' can't be called like this.");
    return function;
}
template <class T> std::function<T()> CreateDelegateToPropertyGet(
    const Engine::Type* type, void* target, const std::string& name, bool throwOnBindFailure = false) {
    return CreateDelegateToMethod<T()>(type, target, "get " + name, throwOnBindFailure);
}
template <class T> std::function<void(T)> CreateDelegateToPropertySet(
    const Engine::Type* type, void* target, const std::string& name, bool throwOnBindFailure = false) {
    return CreateDelegateToMethod<void(T)>(type, target, "set " + name, throwOnBindFailure);
}

// A property of the target, or a static one when there is no target. Null when the type has none of this name.
inline const PropertyInfo* GetPropertyInfo(const Engine::Type* type, const void* target, const std::string& name) {
    auto* property = Ask(type, [&](const Callables& callables) { return callables.FindProperty(name); });
    return property && property->isStatic == !target ? property : nullptr;
}
template <class T> bool HasProperty(const Engine::Type* type, const void* target, const std::string& name) {
    auto* property = GetPropertyInfo(type, target, name);
    if (property && *property->type != Engine::TypeOf<T>())
        throw Engine::InvalidCastError("'" + name + "' is no " + Engine::TypeOf<T>().Name() + ".");
    return property;
}
// These throw for a property of another type.
template <class T> std::optional<T> GetPropertyValue(const Engine::Type* type, void* target, const std::string& name) {
    if (!HasProperty<T>(type, target, name)) return {};
    return CreateDelegateToPropertyGet<T>(type, target, name, true)();
}
template <class T> void SetPropertyValue(const Engine::Type* type, void* target, const std::string& name, T value) {
    if (HasProperty<T>(type, target, name)) CreateDelegateToPropertySet<T>(type, target, name, true)(std::move(value));
}

// The member itself, inside the target, or a static variable when there is no target. Throws when it is of another
// type.
template <class T> T* GetField(const Engine::Type* type, void* target, const std::string& name) {
    if (!target)
        return HasProperty<T>(type, target, name) ? CreateDelegateToMethod<T*()>(type, target, "at " + name)()
                                                  : nullptr;
    const Engine::Field* field = GetFieldInfo(type, name);
    if (!field) return nullptr;
    if (field->type() != Engine::TypeOf<T>())
        throw Engine::InvalidCastError("'" + field->name + "' is no " + Engine::TypeOf<T>().Name() + ".");
    return static_cast<T*>(field->In(target));
}
template <class T> void SetFieldValue(const Engine::Type* type, void* target, const std::string& name, T value) {
    if (T* member = GetField<T>(type, target, name)) *member = std::move(value);
}

// A method that templates and messages may name. Empty when the type names no such method.
inline std::function<void()> CreateDelegateToMethod(
    const Engine::Type* type, Engine::Object* target, std::string_view name) {
    auto method = type ? type->FindMethod(name) : Engine::Type::Method();
    if (!method || !target) return {};
    return Engine::Action([method, target] { method(target); }).While(*target);
}

}

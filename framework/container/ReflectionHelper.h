#pragma once

#include <functional>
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

// Empty when the type names no such method.
inline std::function<void()> CreateDelegateToMethod(
    const Engine::Type* type, Engine::Object* target, std::string_view name) {
    auto method = type ? type->FindMethod(name) : Engine::Type::Method();
    if (!method) return {};
    return [method, target] { method(target); };
}

}

#include "framework/general/serialization/SerializedValue.h"

#include <algorithm>

#include "engine/core/Errors.h"

namespace Modules::General::Serialization {

using Engine::Type;
using Engine::TypeOf;

DESCRIBED(SerializedValue)
DESCRIBED(JSONSerializedValue)

namespace {

const Type& TypeOfContent(const SerializedValue::Content& value) {
    return std::visit(
        []<class T>(const T& held) -> const Type& {
            if constexpr (!std::is_same_v<T, Engine::Ref<Engine::Object>>)
                return TypeOf<T>();
            else if (!held || typeid(*held) == typeid(Engine::Object))
                return TypeOf<Engine::Object>();
            else
                return TypeOf<T>();
        },
        value);
}

}

SerializedValue::SerializedValue(Content value, std::string name)
    : SerializedValue(TypeOfContent(value), std::move(name)) {
    SetValue(std::move(value));
}

SerializedValue::SerializedValue(const Type& type, std::string name) : parameterName(std::move(name)) {
    SetParameterType(type);
}

void SerializedValue::SetParameterType(const Type& type) {
    const Type* kinds[] = {&TypeOf<bool>(), &TypeOf<int>(), &TypeOf<float>(), &TypeOf<std::string>(),
        &TypeOf<Engine::Object>(), &TypeOf<Engine::Vector2>(), &TypeOf<Engine::Vector3>()};
    auto found = std::find(std::begin(kinds), std::end(kinds), &type);
    if (found == std::end(kinds))
        throw Engine::KeyNotFoundError("A serialized value can't be a " + type.FullName() + ".");
    parameterType = static_cast<SerializedType>(found - kinds + 1);
}

SerializedValue::Content SerializedValue::Value() const {
    switch (parameterType) {
    case SerializedType::Boolean: return boolValue;
    case SerializedType::Integer: return intValue;
    case SerializedType::Float: return floatValue;
    case SerializedType::String: return stringValue;
    case SerializedType::ObjectReference: return objectValue;
    case SerializedType::Vector2: return vector2Value;
    case SerializedType::Vector3: return vector3Value;
    default: return {};
    }
}

void SerializedValue::SetValue(Content value) {
    if (parameterType < SerializedType::Boolean || parameterType > SerializedType::Vector3) return;
    bool canBeAbsent = parameterType == SerializedType::String || parameterType == SerializedType::ObjectReference;
    if (value.index() != static_cast<std::size_t>(parameterType) && !(canBeAbsent && value.index() == 0))
        throw Engine::InvalidCastError("'" + parameterName + "' holds a value of another kind.");
    switch (parameterType) {
    case SerializedType::Boolean: boolValue = std::get<bool>(value); break;
    case SerializedType::Integer: intValue = std::get<int>(value); break;
    case SerializedType::Float: floatValue = std::get<float>(value); break;
    case SerializedType::String: stringValue = value.index() ? std::get<std::string>(value) : ""; break;
    case SerializedType::ObjectReference:
        objectValue = value.index() ? std::get<Engine::Ref<Engine::Object>>(value) : nullptr;
        break;
    case SerializedType::Vector2: vector2Value = std::get<Engine::Vector2>(value); break;
    default: vector3Value = std::get<Engine::Vector3>(value);
    }
}

std::string JSONSerializedValue::NameOf(const Type& type) {
    std::string name = type.FullName();
    const Engine::TypeAccess& access = type.Access();
    if (access.key) name += "[" + NameOf(access.key()) + "]";
    if (access.element) name += "[" + NameOf(access.element()) + "]";
    for (const Type* argument : type.GenericArguments()) name += "[" + NameOf(*argument) + "]";
    return name;
}

}

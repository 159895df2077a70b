#pragma once

#include <optional>
#include <string>
#include <variant>

#include "engine/core/Type.h"
#include "framework/general/serialization/JsonConvert.h"

namespace Modules::General::Serialization {

// Only the first seven can be held; the others are names.
ENUMERATION(SerializedType, Boolean = 1, Integer, Float, String, ObjectReference, Vector2, Vector3, Vector4, Rect,
    AnimationCurve, Bounds, Gradient, Quaternion, Generic)

// A named value of one of a few kinds, for settings that can't know the kind beforehand.
class SerializedValue {
public:
    // The values that can be held, in the order of the kinds.
    using Content = std::variant<std::monostate, bool, int, float, std::string, Engine::Ref<Engine::Object>,
        Engine::Vector2, Engine::Vector3>;

    SerializedValue() = default;
    // These throw KeyNotFoundError for a type that is none of the kinds, as classes derived from Object are: for an
    // object, name Object as the type and set the value afterwards.
    SerializedValue(Content value, std::string name);
    SerializedValue(const Engine::Type& type, std::string name);
    void SetParameterType(const Engine::Type& type);
    SerializedType ParameterType() const { return parameterType; }
    const std::string& ParameterName() const { return parameterName; }

    Content Value() const;
    // Throws InvalidCastError for a value of another kind and keeps the old one.
    void SetValue(Content value);
    template <class T>
    requires(std::is_enum_v<T> && sizeof(T) == sizeof(int)) void SetValue(T value) {
        SetValue(static_cast<int>(value));
    }

private:
    bool boolValue = false;
    int intValue = 0;
    float floatValue = 0;
    std::string stringValue;
    Engine::Ref<Engine::Object> objectValue;
    Engine::Vector2 vector2Value{0};
    Engine::Vector3 vector3Value{0};
    SerializedType parameterType{};
    std::string parameterName;
    DESCRIBE(SerializedValue, (), boolValue, intValue, floatValue, stringValue, objectValue, vector2Value, vector3Value,
        parameterType, parameterName)
};

// A value of any described type, kept as text.
class JSONSerializedValue {
public:
    template <class T> void SetValue(const T& value) {
        json = JsonConvert::SerializeObject(value);
        type = NameOf(Engine::TypeOf<T>());
    }
    // The value as a T; nothing when there is none or it is of another type.
    template <class T> std::optional<T> Value() const {
        T value{};
        if (json.empty() || (!type.empty() && type != NameOf(Engine::TypeOf<T>()))) return std::nullopt;
        if (!JsonConvert::DeserializeObject(json, Engine::TypeOf<T>(), &value)) return std::nullopt;
        return value;
    }
    void Clear() {
        json.clear();
        type.clear();
    }

private:
    // With what it is a list of.
    static std::string NameOf(const Engine::Type& type);
    std::string json, type;
    DESCRIBE(JSONSerializedValue, (), json, type)
};

}

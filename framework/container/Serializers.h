#pragma once

#include <string>

#include "engine/core/Encoding.h"
#include "engine/core/Json.h"

namespace Modules::Halvex::Serialization {

// Turns described values into bytes or text and back.
class ISerializer : public Engine::Interface {
public:
    virtual Engine::Bytes ToBytes(const Engine::Type& type, const void* value) const = 0;
    virtual void FromBytes(const Engine::Type& type, void* value, std::span<const std::uint8_t> bytes) const = 0;
    virtual std::string ToText(const Engine::Type& type, const void* value) const = 0;
    virtual void FromText(const Engine::Type& type, void* value, const std::string& text) const = 0;

    template <class T> std::string Serialize(const T& value) const {
        Engine::StoredTypeOf<T>();
        Engine::Described whole(&value);
        return ToText(*whole.type, whole.address);
    }
    template <class T> T Deserialize(const std::string& text) const {
        T value{};
        FromText(Engine::StoredTypeOf<T>(), &value, text);
        return value;
    }
};

// Colours as {"a","r","g","b"}; all four must be there. Null reads as the all-zero colour.
Engine::JsonConverter ColorConverter();
// Vectors with the members they have. A kind that is switched off is written like any described type.
Engine::JsonConverter VectorConverter(bool enableVector2 = true, bool enableVector3 = true, bool enableVector4 = true);
// What both serializers use without options of their own: colours in their own form, no names of types, and what is
// read takes the place of what was there.
Engine::JsonOptions CreateDefaultSettings();

class LibraryJsonSerializer : public ISerializer {
public:
    explicit LibraryJsonSerializer(Engine::JsonOptions settings = CreateDefaultSettings())
        : settings(std::move(settings)) {}
    Engine::Bytes ToBytes(const Engine::Type& type, const void* value) const override;
    void FromBytes(const Engine::Type& type, void* value, std::span<const std::uint8_t> bytes) const override;
    std::string ToText(const Engine::Type& type, const void* value) const override;
    void FromText(const Engine::Type& type, void* value, const std::string& text) const override;

private:
    Engine::JsonOptions settings;
};

// BSON documents; as text they are Base64.
class LibraryBsonSerializer : public ISerializer {
public:
    explicit LibraryBsonSerializer(Engine::JsonOptions settings = CreateDefaultSettings())
        : settings(std::move(settings)) {}
    Engine::Bytes ToBytes(const Engine::Type& type, const void* value) const override;
    void FromBytes(const Engine::Type& type, void* value, std::span<const std::uint8_t> bytes) const override;
    std::string ToText(const Engine::Type& type, const void* value) const override;
    void FromText(const Engine::Type& type, void* value, const std::string& text) const override;

private:
    Engine::JsonOptions settings;
};

}

#include "framework/container/Serializers.h"

#include "engine/core/Bson.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Modules::Halvex::Serialization {

using Engine::JsonNode;
using Engine::Type;
using Engine::TypeOf;

namespace {

const JsonNode& Part(const JsonNode& node, const char* name, const char* kind) {
    const JsonNode* part = node.Find(name);
    if (part && (part->IsNumber() || part->IsText())) return *part;
    throw Engine::FormatError("Can not convert " + (part ? part->Write() : std::string("null")) + " to " + kind + ".");
}

std::uint8_t BytePart(const JsonNode& node, const char* name) {
    std::int64_t number = Part(node, name, "Byte").Integer();
    if (number < 0 || number > 255)
        throw Engine::FormatError("Can not convert " + std::to_string(number) + " to Byte.");
    return static_cast<std::uint8_t>(number);
}

float FloatPart(const JsonNode& node, const char* name) {
    return static_cast<float>(Part(node, name, "Single").Number());
}

}

Engine::JsonConverter ColorConverter() {
    return {[](const Type& type, const void* value, JsonNode& node) {
                if (type == TypeOf<Engine::Color>()) {
                    auto& color = *static_cast<const Engine::Color*>(value);
                    node = JsonNode::Members{{"a", color.a}, {"r", color.r}, {"g", color.g}, {"b", color.b}};
                } else if (type == TypeOf<Engine::Color32>()) {
                    auto& color = *static_cast<const Engine::Color32*>(value);
                    node = JsonNode::Members{
                        {"a", int(color.a)}, {"r", int(color.r)}, {"g", int(color.g)}, {"b", int(color.b)}};
                } else {
                    return false;
                }
                return true;
            },
        [](const Type& type, void* value, const JsonNode& node) {
            if (type == TypeOf<Engine::Color>())
                *static_cast<Engine::Color*>(value) = node.IsNull()
                    ? Engine::Color::Clear
                    : Engine::Color{
                          FloatPart(node, "r"), FloatPart(node, "g"), FloatPart(node, "b"), FloatPart(node, "a")};
            else if (type == TypeOf<Engine::Color32>())
                *static_cast<Engine::Color32*>(value) = node.IsNull()
                    ? Engine::Color32{0, 0, 0, 0}
                    : Engine::Color32{
                          BytePart(node, "r"), BytePart(node, "g"), BytePart(node, "b"), BytePart(node, "a")};
            else
                return false;
            return true;
        }};
}

Engine::JsonConverter VectorConverter(bool enableVector2, bool enableVector3, bool enableVector4) {
    auto countOf = [=](const Type& type) {
        if (type == TypeOf<Engine::Vector2>() && enableVector2) return 2;
        if (type == TypeOf<Engine::Vector3>() && enableVector3) return 3;
        return type == TypeOf<Engine::Vector4>() && enableVector4 ? 4 : 0;
    };
    static constexpr const char* names[] = {"x", "y", "z", "w"};
    return {[=](const Type& type, const void* value, JsonNode& node) {
                for (int i = 0; i < countOf(type); i++) node[names[i]] = static_cast<const float*>(value)[i];
                return countOf(type) > 0;
            },
        [=](const Type& type, void* value, const JsonNode& node) {
            for (int i = 0; i < countOf(type); i++)
                static_cast<float*>(value)[i] = node.IsNull() ? 0 : FloatPart(node, names[i]);
            return countOf(type) > 0;
        }};
}

Engine::JsonOptions CreateDefaultSettings() {
    return {.converters = {ColorConverter()}, .mergesRecords = false, .namesTypes = false};
}

Engine::Bytes LibraryJsonSerializer::ToBytes(const Type& type, const void* value) const {
    std::string text = ToText(type, value);
    return {text.begin(), text.end()};
}
void LibraryJsonSerializer::FromBytes(const Type& type, void* value, std::span<const std::uint8_t> bytes) const {
    FromText(type, value, Engine::Text::FromFile(bytes));
}
std::string LibraryJsonSerializer::ToText(const Type& type, const void* value) const {
    return Engine::Json::ToNode(type, value, settings).Write();
}
void LibraryJsonSerializer::FromText(const Type& type, void* value, const std::string& text) const {
    Engine::Json::Fill(type, value, JsonNode::Parse(text), settings);
}

Engine::Bytes LibraryBsonSerializer::ToBytes(const Type& type, const void* value) const {
    return Engine::Bson::Write(Engine::Json::ToNode(type, value, settings));
}
void LibraryBsonSerializer::FromBytes(const Type& type, void* value, std::span<const std::uint8_t> bytes) const {
    Engine::Json::Fill(type, value, Engine::Bson::Read(bytes), settings);
}
std::string LibraryBsonSerializer::ToText(const Type& type, const void* value) const {
    return Engine::Encoding::ToBase64(ToBytes(type, value));
}
void LibraryBsonSerializer::FromText(const Type& type, void* value, const std::string& text) const {
    FromBytes(type, value, Engine::Encoding::FromBase64(text));
}

}

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace Halvex {

// What a short reply of the phone says, read with much forgiveness: names and texts need no quotes, comments are passed
// over, and a comma may stand before a closing bracket. A node without a value stands for null and for an empty reply.
class JsonNode {
public:
    using JsonArray = std::vector<JsonNode>;
    using JsonObject = std::vector<std::pair<std::string, JsonNode>>;
    // Whole numbers take the first of their types that can hold them, others are a float unless they need more.
    using JsonValue = std::variant<std::monostate, bool, std::int32_t, std::uint32_t, std::int64_t, std::uint64_t,
        float, double, std::string, JsonArray, JsonObject>;

    JsonNode() = default;
    JsonNode(JsonValue value) : value(std::move(value)) {}
    // Throws FormatError for a broken structure, DuplicateKeyError for a name that comes twice. What follows the first
    // value is ignored.
    static JsonNode ParseJsonString(std::string_view text);

    bool IsNull() const { return value.index() == 0; }
    const JsonValue& Value() const { return value; }
    const JsonObject* AsObject() const { return std::get_if<JsonObject>(&value); }
    const JsonArray* AsArray() const { return std::get_if<JsonArray>(&value); }

    // These throw InvalidCastError for a node of another kind.
    void Add(JsonNode node);
    void Add(std::string key, JsonNode node);

    // What can't be read as such a number is the default.
    std::int32_t ToInt32(std::int32_t defaultValue) const;
    std::int32_t AsInt32() const { return ToInt32(0); }
    std::int32_t OptInt32(std::string_view key, std::int32_t defaultValue) const;
    // Throws InvalidCastError unless this is a single value.
    std::string ToString() const;

private:
    JsonValue value;
};

}

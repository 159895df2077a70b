#pragma once

#include "engine/core/JsonNode.h"

namespace Halvex {

// What a short reply of the phone says, read with much forgiveness. Null stands for an empty reply too.
class JsonNode : public Engine::JsonNode {
public:
    using Engine::JsonNode::JsonNode;
    JsonNode(Engine::JsonNode node = {}) : Engine::JsonNode(std::move(node)) {}
    // Throws FormatError for a broken structure and DuplicateKeyError for a repeated member. What follows the first
    // value is ignored.
    static JsonNode ParseJsonString(std::string_view text);

    // Null for another kind of node.
    const Members* AsObject() const { return IsObject() ? &GetMembers() : nullptr; }
    const List* AsArray() const { return IsList() ? &Items() : nullptr; }

    // These throw InvalidCastError for a node of another kind.
    void Add(JsonNode node);
    void Add(std::string key, JsonNode node);

    // What can't be read as such a number is the default.
    std::int32_t ToInt32(std::int32_t defaultValue) const;
    std::int32_t AsInt32() const { return ToInt32(0); }
    std::int32_t OptInt32(std::string_view key, std::int32_t defaultValue) const;
    // Throws InvalidCastError unless this is a single value.
    std::string ToString() const;
};

}

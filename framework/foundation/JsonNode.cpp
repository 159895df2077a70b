#include "framework/foundation/JsonNode.h"

#include <cmath>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Halvex {

// Quotes around null change nothing, and a member has a name and comes once.
static JsonNode Checked(const Engine::JsonNode& read) {
    if (read.IsText() && read.Text() == "null") return {};
    JsonNode checked = read.IsList() ? JsonNode(JsonNode::List()) : JsonNode(JsonNode::Members());
    if (read.IsList())
        for (const Engine::JsonNode& item : read.Items()) checked.Add(Checked(item));
    else if (read.IsObject())
        for (const auto& [name, member] : read.GetMembers()) {
            if (name.empty()) throw Engine::FormatError("A member's name is empty.");
            checked.Add(name, Checked(member));
        }
    else
        return read;
    return checked;
}

JsonNode JsonNode::ParseJsonString(std::string_view text) { return Checked(Parse(text, Reading::Forgiving)); }

void JsonNode::Add(JsonNode node) {
    if (!IsList()) throw Engine::InvalidCastError("Only an array takes a node without a name.");
    Items().push_back(std::move(node));
}

void JsonNode::Add(std::string key, JsonNode node) {
    if (!IsObject()) throw Engine::InvalidCastError("Only an object takes a node with a name.");
    if (Find(key)) throw Engine::DuplicateKeyError("An item with the same key has already been added. Key: " + key);
    GetMembers().emplace_back(std::move(key), std::move(node));
}

std::int32_t JsonNode::ToInt32(std::int32_t defaultValue) const {
    if (IsText()) return Engine::Text::ToInt(Text()).value_or(defaultValue);
    if (GetKind() == Kind::Bool) return Bool();
    double number = IsNumber() ? std::nearbyint(Number()) : NAN;
    return number >= INT32_MIN && number <= INT32_MAX ? static_cast<std::int32_t>(number) : defaultValue;
}

std::int32_t JsonNode::OptInt32(std::string_view key, std::int32_t defaultValue) const {
    const Engine::JsonNode* member = Find(key);
    return member ? JsonNode(*member).ToInt32(defaultValue) : defaultValue;
}

std::string JsonNode::ToString() const {
    if (IsNull() || IsList() || IsObject()) throw Engine::InvalidCastError("This node holds no text.");
    return Text();
}

}

#pragma once

#include <string>
#include <string_view>

#include "engine/core/JsonNode.h"
#include "engine/core/Type.h"

// The framework's own JSON: forgiving where Engine::Json refuses, and with forms of its own for dates and curves. A
// number that doesn't fit its member reads as 0, a member of another kind keeps its value, and a broken text counts as
// null. Texts are written in plain ASCII, absent members are left out.
namespace Modules::General::JsonConvert {

// Answers false for null and for a text of another kind; the value then stays as it was.
bool DeserializeObject(std::string_view text, const Engine::Type& type, void* value);
template <class T> T DeserializeObject(std::string_view text) {
    T value{};
    DeserializeObject(text, Engine::StoredTypeOf<T>(), &value);
    return value;
}
Engine::JsonNode Deserialize(std::string_view text);

std::string SerializeObject(const Engine::Type& type, const void* value, bool enumerationsAsNames = false);
template <class T> std::string SerializeObject(const T& value, bool enumerationsAsNames = false) {
    return SerializeObject(Engine::StoredTypeOf<T>(), &value, enumerationsAsNames);
}
// Logs a value's JSON and what comes back when it is read.
void SerializeTest(const Engine::Type& type, const void* value);
template <class T> void SerializeTest(const T& value) { SerializeTest(Engine::TypeOf<T>(), &value); }
// A text as it stands in JSON, with its quotes.
std::string QuoteText(std::string_view text);

}

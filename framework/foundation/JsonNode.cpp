#include "framework/foundation/JsonNode.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Halvex {

namespace {

constexpr int MaximumDepth = 512;
constexpr std::u16string_view Spaces = u" \t", LineEnds = u"\r\n", Terminators = u" \t\n\r:,]}/";

[[noreturn]] void Fail() { throw Engine::FormatError("The text is no JSON."); }

// Whether the whole text is such a number; an overflow answers false and says so.
template <class Number> bool Read(std::string_view text, Number& number, bool& isTooLarge) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    bool isNumber = end == text.data() + text.size() && error != std::errc::invalid_argument;
    isTooLarge = isNumber && error == std::errc::result_out_of_range;
    return isNumber && !isTooLarge;
}

template <class First, class... Others> JsonNode ReadAsFirstThatFits(std::string_view text) {
    First number{};
    bool isTooLarge = false;
    if (Read(text, number, isTooLarge)) return JsonNode::JsonValue(number);
    if constexpr (sizeof...(Others) > 0)
        return ReadAsFirstThatFits<Others...>(text);
    else
        Fail();
}

JsonNode ReadBareWord(const std::string& text) {
    if (Engine::Text::EqualIgnoringCase(text, "null")) return {};
    if (Engine::Text::EqualIgnoringCase(text, "true")) return JsonNode::JsonValue(true);
    if (Engine::Text::EqualIgnoringCase(text, "false")) return JsonNode::JsonValue(false);
    // Words like "infinity" are no numbers here.
    if (text.find_first_of("0123456789") == std::string::npos) return JsonNode::JsonValue(text);
    std::int32_t whole = 0;
    float number = 0;
    bool isTooLarge = false;
    if (Read(text, whole, isTooLarge)) return JsonNode::JsonValue(whole);
    if (isTooLarge || (text[0] == '-' && text.find_first_not_of("0123456789", 1) == std::string::npos))
        return ReadAsFirstThatFits<std::uint32_t, std::int64_t, std::uint64_t>(text);
    if (Read(text, number, isTooLarge)) return JsonNode::JsonValue(number);
    if (isTooLarge) return ReadAsFirstThatFits<double>(text);
    return JsonNode::JsonValue(text);
}

class Reader {
public:
    explicit Reader(std::string_view text) : text(Engine::Text::ToUtf16(text)) {}

    JsonNode ReadAll() {
        Token token;
        return Next(token) ? ReadNode(token, 0) : JsonNode();
    }

private:
    // Marks stand for themselves.
    enum class Kind {
        Separator = ',',
        Binder = ':',
        ArrayBegin = '[',
        ArrayEnd = ']',
        ObjectBegin = '{',
        ObjectEnd = '}',
        Word = 'w',
        Quoted = '"'
    };
    struct Token {
        Kind kind = Kind::Word;
        std::string text;
    };

    // A character, with what follows a backslash in its place; false at the end.
    bool ReadChar(char16_t& c, bool& isEscaped) {
        isEscaped = false;
        if (at >= text.size()) return false;
        c = text[at++];
        if (c != '\\') return true;
        isEscaped = true;
        if (at >= text.size()) return false;
        c = text[at++];
        constexpr std::u16string_view letters = u"bfnrt", meanings = u"\b\f\n\r\t";
        if (auto place = letters.find(c); place != std::u16string_view::npos) c = meanings[place];
        if (c != 'u') return true;
        std::string digits = Engine::Text::ToUtf8(std::u16string_view(text).substr(at, 4));
        unsigned unit = 0;
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        bool isRight = digits.size() == 4 && error == std::errc() && end == digits.data() + 4;
        // Nothing can be made of what comes after a broken one.
        at = isRight ? at + 4 : text.size();
        c = static_cast<char16_t>(unit);
        return isRight;
    }

    std::string ReadWord() {
        std::u16string word;
        char16_t c = 0;
        bool isEscaped = false, isThere = ReadChar(c, isEscaped);
        while (isThere && (isEscaped || Spaces.find(c) != Spaces.npos)) isThere = ReadChar(c, isEscaped);
        for (; isThere; isThere = ReadChar(c, isEscaped)) {
            if (!isEscaped && Terminators.find(c) != Terminators.npos) {
                at--; // it is the next token, or the start of it
                break;
            }
            word += c;
        }
        return Engine::Text::ToUtf8(word);
    }

    std::string ReadQuoted() {
        std::u16string content;
        char16_t c = 0;
        for (bool isEscaped = false; ReadChar(c, isEscaped) && (isEscaped || c != '"');) content += c;
        return Engine::Text::ToUtf8(content);
    }

    // False at the end of the text.
    bool Next(Token& token) {
        while (at < text.size()) {
            char16_t c = text[at];
            if (c == 0 || c == ' ' || LineEnds.find(c) != LineEnds.npos || c == '\t') {
                at++;
            } else if (text.compare(at, 2, u"/*") == 0) {
                at = std::min(text.find(u"*/", at + 2), text.size() - 2) + 2;
            } else if (text.compare(at, 2, u"//") == 0) {
                at = std::min(text.find_first_of(LineEnds, at), text.size() - 1) + 1;
            } else if (c == '"') {
                at++;
                token = {Kind::Quoted, ReadQuoted()};
                return true;
            } else if (std::u16string_view(u",:[]{}").find(c) != std::u16string_view::npos) {
                at++;
                token = {static_cast<Kind>(c), {}};
                return true;
            } else {
                token = {Kind::Word, ReadWord()};
                return true;
            }
        }
        return false;
    }

    JsonNode ReadNode(const Token& token, int depth) {
        if (depth > MaximumDepth) Fail();
        switch (token.kind) {
        case Kind::ArrayBegin: return ReadArray(depth);
        case Kind::ObjectBegin: return ReadObject(depth);
        case Kind::Word: return ReadBareWord(token.text);
        case Kind::Quoted: return token.text == "null" ? JsonNode() : JsonNode(JsonNode::JsonValue(token.text));
        default: Fail();
        }
    }

    // After a value comes a comma, or the end of what holds it.
    bool IsLast(Kind end) {
        Token token;
        if (!Next(token) || (token.kind != Kind::Separator && token.kind != end)) Fail();
        return token.kind == end;
    }

    JsonNode ReadArray(int depth) {
        JsonNode array(JsonNode::JsonArray{});
        for (Token token; Next(token) && token.kind != Kind::ArrayEnd;) {
            array.Add(ReadNode(token, depth + 1));
            if (IsLast(Kind::ArrayEnd)) break;
        }
        return array;
    }

    JsonNode ReadObject(int depth) {
        JsonNode object(JsonNode::JsonObject{});
        for (Token key, binder, content; Next(key) && key.kind != Kind::ObjectEnd;) {
            if (key.text.empty() || !Next(binder) || binder.kind != Kind::Binder || !Next(content)) Fail();
            object.Add(std::move(key.text), ReadNode(content, depth + 1));
            if (IsLast(Kind::ObjectEnd)) break;
        }
        return object;
    }

    std::u16string text;
    std::size_t at = 0;
};

const JsonNode* FindMember(const JsonNode::JsonObject& object, std::string_view key) {
    auto found = std::find_if(object.begin(), object.end(), [&](const auto& member) { return member.first == key; });
    return found == object.end() ? nullptr : &found->second;
}

}

JsonNode JsonNode::ParseJsonString(std::string_view text) { return Reader(text).ReadAll(); }

void JsonNode::Add(JsonNode node) {
    auto* array = std::get_if<JsonArray>(&value);
    if (!array) throw Engine::InvalidCastError("Only an array takes a node without a name.");
    array->push_back(std::move(node));
}

void JsonNode::Add(std::string key, JsonNode node) {
    auto* object = std::get_if<JsonObject>(&value);
    if (!object) throw Engine::InvalidCastError("Only an object takes a node with a name.");
    if (FindMember(*object, key))
        throw Engine::DuplicateKeyError("An item with the same key has already been added. Key: " + key);
    object->emplace_back(std::move(key), std::move(node));
}

std::int32_t JsonNode::ToInt32(std::int32_t defaultValue) const {
    return std::visit(
        [&]<class T>(const T& held) -> std::int32_t {
            if constexpr (std::is_same_v<T, bool>)
                return held;
            else if constexpr (std::is_integral_v<T>)
                return std::in_range<std::int32_t>(held) ? static_cast<std::int32_t>(held) : defaultValue;
            else if constexpr (std::is_floating_point_v<T>) {
                double rounded = std::nearbyint(static_cast<double>(held));
                bool fits = rounded >= std::numeric_limits<std::int32_t>::min() &&
                    rounded <= std::numeric_limits<std::int32_t>::max();
                return fits ? static_cast<std::int32_t>(rounded) : defaultValue;
            } else if constexpr (std::is_same_v<T, std::string>)
                return Engine::Text::ToInt(held).value_or(defaultValue);
            else
                return defaultValue;
        },
        value);
}

std::int32_t JsonNode::OptInt32(std::string_view key, std::int32_t defaultValue) const {
    const JsonNode* member = AsObject() ? FindMember(*AsObject(), key) : nullptr;
    return member ? member->ToInt32(defaultValue) : defaultValue;
}

std::string JsonNode::ToString() const {
    return std::visit(
        []<class T>(const T& held) -> std::string {
            if constexpr (std::is_same_v<T, bool>)
                return held ? "True" : "False";
            else if constexpr (std::is_integral_v<T>)
                return std::to_string(held);
            else if constexpr (std::is_floating_point_v<T>)
                return Engine::Text::From(held);
            else if constexpr (std::is_same_v<T, std::string>)
                return held;
            else
                throw Engine::InvalidCastError("This node holds no text.");
        },
        value);
}

}

/*
 * Turns text into a tree of nodes, writes trees back as text, and converts node values on request.
 * Parsing runs through one Parser, which moves a single position forward and calls itself for
 * nested values; its forgiving mode also takes bare words, trailing commas and unknown escapes
 * that the strict one refuses. The accessors accept some neighbouring kinds, such as a number in a
 * text, and otherwise throw a FormatError that quotes the node. Infinity and NaN are written as
 * bare words, which the parser knows as well.
 */
#include "engine/core/JsonNode.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine {

namespace {

// Deeper nesting than anybody writes; it would only exhaust the stack.
constexpr int MaximumDepth = 512;

// Looks at text that it doesn't own, so the text must outlive it. The methods for the single kinds
// of value start with `at` on the first character and leave it right behind the last one.
class Parser {
public:
    Parser(std::string_view text, bool forgives) : text(text), forgives(forgives) {
        // A byte order mark is passed over but stays in the text, so it counts in the columns of
        // the first line.
        if (text.starts_with("\xEF\xBB\xBF")) at = 3;
    }

    JsonNode ParseAll() {
        // Forgiving reading makes null of an empty text; strict reading goes on and fails in
        // ParseWord.
        if (forgives && IsAtEnd()) return {};
        if (forgives && Peek() == '/') return "";
        JsonNode node = ParseValue(0);
        if (!forgives && !IsAtEnd()) Fail("unexpected text after the end");
        return node;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const {
        std::string_view before = text.substr(0, at);
        auto line = std::count(before.begin(), before.end(), '\n') + 1;
        auto column = before.size() - before.rfind('\n'); // nothing found counts as -1
        throw FormatError("JSON, line " + std::to_string(line) + ", column " + std::to_string(column) + ": " + what);
    }

    void SkipSpace() {
        while (at < text.size()) {
            char c = text[at];
            if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
                at++;
            else if (c == '/' && text.substr(at, 2) == "//")
                at = std::min(text.find_first_of("\r\n", at), text.size());
            else if (forgives && text.substr(at, 2) == "/*")
                at = std::min(text.find("*/", at + 2), text.size() - 2) + 2;
            else
                break;
        }
    }

    bool IsAtEnd() {
        SkipSpace();
        return at >= text.size();
    }
    // Doesn't skip spaces, unlike Take. The zero at the end matches no opening character, so
    // ParseValue goes on to ParseWord, which reports the early end.
    char Peek() const { return at < text.size() ? text[at] : '\0'; }
    bool Take(char c) {
        if (IsAtEnd() || text[at] != c) return false;
        at++;
        return true;
    }

    JsonNode ParseValue(int depth) {
        if (depth > MaximumDepth) Fail("nested too deeply");
        SkipSpace();
        switch (Peek()) {
        case '{': return ParseObject(depth);
        case '[': return ParseList(depth);
        case '"': return ParseText();
        default: return ParseWord();
        }
    }

    JsonNode ParseObject(int depth) {
        at++;
        JsonNode::Members members;
        if (Take('}')) return members;
        do {
            // Here either the brace was just opened or a comma was read, so this is what allows a
            // trailing comma, and a text that breaks off after one.
            if (forgives && (Take('}') || IsAtEnd())) return members;
            std::string name = ParseName();
            if (!Take(':')) Fail("':' is missing after \"" + name + "\"");
            // Repeated names are all kept, in their order; Find picks the last.
            members.emplace_back(std::move(name), ParseValue(depth + 1));
        } while (Take(','));
        if (!Take('}')) Fail("'}' or ',' is missing");
        return members;
    }

    JsonNode ParseList(int depth) {
        at++;
        JsonNode::List items;
        if (Take(']')) return items;
        do {
            if (forgives && (Take(']') || IsAtEnd())) return items;
            items.push_back(ParseValue(depth + 1));
        } while (Take(','));
        if (!Take(']')) Fail("']' or ',' is missing");
        return items;
    }

    // What stands here without quotes.
    std::string_view Word() const {
        // A slash ends the word too, so that a comment can follow directly: 5//five gives 5.
        auto end = std::find_if(text.begin() + at, text.end(), [](char c) {
            return c == ',' || c == ']' || c == '}' || c == ':' || c == '/' || c == ' ' || c == '\t' || c == '\r' ||
                c == '\n';
        });
        return {text.begin() + at, end};
    }

    std::string ParseName() {
        SkipSpace();
        if (Peek() == '"') return ParseText();
        std::string name(forgives && Peek() != '{' && Peek() != '[' ? Word() : "");
        if (name.empty()) Fail("a member's name is missing");
        at += name.size();
        return name;
    }

    std::string ParseText() {
        std::string result;
        for (at++;;) {
            auto end = text.find_first_of("\"\\", at);
            if (end == std::string_view::npos && !forgives) Fail("a text has no end");
            result.append(text.substr(at, end - at));
            // Without a closing quote, `end` is the largest number and the minimum leads to the
            // end of the text; otherwise `at` moves behind the quote or backslash, where
            // ParseEscape expects it.
            at = std::min(end, text.size() - 1) + 1;
            if (end == std::string_view::npos) return result;
            if (text[end] == '"') return result;
            ParseEscape(result);
        }
    }

    void ParseEscape(std::string& result) {
        if (at >= text.size()) Fail("a text has no end");
        char c = text[at++];
        constexpr char from[] = "\"\\/bfnrt", to[] = "\"\\/\b\f\n\r\t";
        // strchr also finds the zero that ends the array, so a zero character must be excluded.
        // The two arrays run in step: 'n' and the line break both stand at place 5.
        if (const char* place = std::strchr(from, c); place && c) {
            result += to[place - from];
            return;
        }
        if (c != 'u' && forgives) return void(result += c);
        if (c != 'u') Fail("unknown escape");
        char32_t unit = ParseUnit();
        // Characters beyond 16 bits come as two units: D83D and DE00 give 10000 + F400 + 200 =
        // 1F600, all hexadecimal.
        if (unit >= 0xD800 && unit < 0xDC00 && text.substr(at, 2) == "\\u") {
            at += 2;
            unsigned low = ParseUnit();
            if (low < 0xDC00 || low > 0xDFFF) Fail("half a character");
            unit = 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
        }
        result += Text::ToUtf8(std::u32string_view(&unit, 1));
    }

    unsigned ParseUnit() {
        unsigned unit = 0;
        auto digits = text.substr(at, 4);
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        // from_chars stops at the first character that is no hexadecimal digit, so "12g4" is
        // caught by comparing the end.
        if (digits.size() < 4 || error != std::errc() || end != digits.data() + 4)
            Fail("four hexadecimal digits are missing");
        at += 4;
        return unit;
    }

    JsonNode ParseWord() {
        std::string_view word = Word();
        if (word.empty()) Fail(at >= text.size() ? "the text ends too early" : "a value is missing");
        // `at` moves after the reading, so that an error names the beginning of the word.
        JsonNode result = ReadWord(word);
        at += word.size();
        return result;
    }

    JsonNode ReadWord(std::string_view word) const {
        auto is = [&](std::string_view known) {
            return forgives ? Text::EqualIgnoringCase(word, known) : word == known;
        };
        if (is("null")) return {};
        if (is("true")) return true;
        if (is("false")) return false;
        if (word == "Infinity") return HUGE_VAL;
        if (word == "-Infinity") return -HUGE_VAL;
        if (word == "NaN") return std::nan("");

        const char *begin = word.data(), *end = begin + word.size();
        std::int64_t whole = 0;
        // Whole numbers are tried as signed, then as unsigned, and what fits neither becomes a
        // double: 9223372036854775807 stays signed, 9223372036854775808 is unsigned,
        // 18446744073709551616 is a double. On overflow from_chars still stops behind the digits,
        // so the second try is reached.
        if (auto [stop, error] = std::from_chars(begin, end, whole); stop == end) {
            if (error == std::errc()) return whole;
            std::uint64_t large = 0;
            if (std::from_chars(begin, end, large).ec == std::errc()) return large;
        }
        double number = 0;
        auto [stop, error] = std::from_chars(begin, end, number);
        bool startsAsNumber = std::isdigit(static_cast<unsigned char>(*begin)) || *begin == '-';
        if (!startsAsNumber || stop != end || error == std::errc::invalid_argument) {
            if (forgives) return word;
            Fail(startsAsNumber ? "'" + std::string(word) + "' is no number"
                                : "unknown word '" + std::string(word) + "'");
        }
        // from_chars leaves the number untouched when it doesn't fit; strtod gives infinity for
        // 1e999 and a value at or near zero for 1e-999.
        if (error == std::errc::result_out_of_range) number = std::strtod(std::string(word).c_str(), nullptr);
        return number;
    }

    std::string_view text;
    bool forgives;
    std::size_t at = 0;
};

void WriteText(std::string& out, std::string_view text) {
    out += '"';
    for (char c : text) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
            // The cast keeps the bytes of UTF-8 characters, negative where char is signed, from
            // being escaped.
            if (static_cast<unsigned char>(c) < 0x20) {
                char escape[8];
                std::snprintf(escape, sizeof escape, "\\u%04x", c);
                out += escape;
            } else {
                out += c;
            }
        }
    }
    out += '"';
}

// The fewest digits that read back as the same number, always recognisable as no whole one.
template <class Float> std::string NumberText(Float value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[40];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    // Readers take it for a double first, from which the nearest float may be another one.
    double read = 0;
    std::from_chars(buffer, end, read);
    // Nine significant digits are enough to tell any two floats apart, even by way of a double.
    if (static_cast<Float>(read) != value)
        end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, 9).ptr;
    std::string text(buffer, end);
    // Otherwise 3.0 would be written as 3 and come back as an integer.
    if (text.find_first_of(".e") == std::string::npos) text += ".0";
    return text;
}

[[noreturn]] void FailConversion(const JsonNode& node, const char* wanted) {
    std::string text = node.Write();
    if (text.size() > 60) text = text.substr(0, 57) + "...";
    throw FormatError(text + " is no " + wanted + ".");
}

}

// The double alone would round large numbers, so the exact one is kept beside it and WriteTo
// prefers it. A zero there means none, which can't be mistaken, as this constructor puts only
// numbers above INT64_MAX there.
JsonNode::JsonNode(std::uint64_t number) : value(std::int64_t(number)) {
    if (number > INT64_MAX) value = Real{double(number), false, number};
}

JsonNode JsonNode::Parse(std::string_view text, Reading reading) {
    return Parser(text, reading == Reading::Forgiving).ParseAll();
}

std::string JsonNode::Write(bool indented) const {
    std::string out;
    WriteTo(out, indented ? 0 : -1);
    return out;
}

// `indent` is the depth of this node, or -1 for everything on one line, which `inner` passes on.
// Indented, a list of 1 is a bracket, a line with two spaces and the 1, and a closing bracket on a
// line of its own.
void JsonNode::WriteTo(std::string& out, int indent) const {
    auto newLine = [&](int depth) {
        if (indent >= 0) {
            out += '\n';
            out.append(depth * 2, ' ');
        }
    };
    int inner = indent < 0 ? -1 : indent + 1;
    switch (GetKind()) {
    case Kind::Null: out += "null"; break;
    case Kind::Bool: out += std::get<bool>(value) ? "true" : "false"; break;
    case Kind::Integer: out += std::to_string(std::get<std::int64_t>(value)); break;
    case Kind::Number:
        if (auto& [number, isFloat, whole] = std::get<Real>(value); whole)
            out += std::to_string(whole);
        else
            out += isFloat ? NumberText(static_cast<float>(number)) : NumberText(number);
        break;
    case Kind::Text: WriteText(out, std::get<std::string>(value)); break;
    case Kind::List: {
        out += '[';
        bool isFirst = true;
        for (const JsonNode& item : Items()) {
            if (!std::exchange(isFirst, false)) out += ',';
            newLine(inner);
            item.WriteTo(out, inner);
        }
        if (!isFirst) newLine(indent);
        out += ']';
        break;
    }
    case Kind::Object: {
        out += '{';
        bool isFirst = true;
        for (const auto& [name, member] : GetMembers()) {
            if (!std::exchange(isFirst, false)) out += ',';
            newLine(inner);
            WriteText(out, name);
            out += indent < 0 ? ":" : ": ";
            member.WriteTo(out, inner);
        }
        if (!isFirst) newLine(indent);
        out += '}';
        break;
    }
    }
}

bool JsonNode::Bool() const {
    switch (GetKind()) {
    case Kind::Bool: return std::get<bool>(value);
    case Kind::Integer: return std::get<std::int64_t>(value) != 0;
    case Kind::Text:
        // Text() spells truth values with a capital, and as keys of a map they come back in that
        // form.
        if (auto& text = std::get<std::string>(value); text == "true" || text == "True")
            return true;
        else if (text == "false" || text == "False")
            return false;
        [[fallthrough]];
    default: FailConversion(*this, "truth value");
    }
}

std::int64_t JsonNode::Integer() const {
    switch (GetKind()) {
    case Kind::Bool: return std::get<bool>(value);
    case Kind::Integer: return std::get<std::int64_t>(value);
    case Kind::Number: {
        // Rounds to the nearest, by default halves to the even one: 2.5 gives 2, 3.5 gives 4. NaN
        // fails the comparison and is refused like a number that is too large.
        double number = std::get<Real>(value).number;
        // Beyond these ends the conversion is undefined.
        if (std::abs(number) < 9.2e18) return static_cast<std::int64_t>(std::nearbyint(number));
        break;
    }
    case Kind::Text: {
        auto& text = std::get<std::string>(value);
        std::int64_t whole = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
        if (error == std::errc() && end == text.data() + text.size()) return whole;
        break;
    }
    default: break;
    }
    FailConversion(*this, "whole number");
}

double JsonNode::Number() const {
    switch (GetKind()) {
    case Kind::Integer: return static_cast<double>(std::get<std::int64_t>(value));
    case Kind::Number: return std::get<Real>(value).number;
    case Kind::Text: {
        auto& text = std::get<std::string>(value);
        if (text == "Infinity" || text == "-Infinity") return text[0] == '-' ? -HUGE_VAL : HUGE_VAL;
        if (text == "NaN") return std::nan("");
        double number = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error == std::errc() && end == text.data() + text.size()) return number;
        break;
    }
    default: break;
    }
    FailConversion(*this, "number");
}

std::string JsonNode::Text() const {
    switch (GetKind()) {
    case Kind::Text: return std::get<std::string>(value);
    case Kind::Bool: return std::get<bool>(value) ? "True" : "False";
    case Kind::Integer:
    case Kind::Number: return Write();
    default: FailConversion(*this, "text");
    }
}

const JsonNode::List& JsonNode::Items() const {
    if (!IsList()) FailConversion(*this, "list");
    return std::get<List>(value);
}
JsonNode::List& JsonNode::Items() { return const_cast<List&>(std::as_const(*this).Items()); }

const JsonNode::Members& JsonNode::GetMembers() const {
    if (!IsObject()) FailConversion(*this, "object");
    return std::get<Members>(value);
}
JsonNode::Members& JsonNode::GetMembers() { return const_cast<Members&>(std::as_const(*this).GetMembers()); }

const JsonNode* JsonNode::Find(std::string_view name) const {
    if (!IsObject()) return nullptr;
    // A repeated name counts as its last one, as most readers have it.
    const Members& members = std::get<Members>(value);
    for (auto member = members.rbegin(); member != members.rend(); ++member)
        if (member->first == name) return &member->second;
    return nullptr;
}

// Goes depth first and takes the first hit, while Find takes the last: in {"a":{"id":1},"id":2}
// FindDeep gives 1 for "id", and Find gives 2.
const JsonNode* JsonNode::FindDeep(std::string_view name) const {
    if (IsObject())
        for (const auto& [key, member] : GetMembers()) {
            if (key == name) return &member;
            if (const JsonNode* found = member.FindDeep(name)) return found;
        }
    if (IsList())
        for (const JsonNode& item : Items())
            if (const JsonNode* found = item.FindDeep(name)) return found;
    return nullptr;
}

// A null node becomes an object, and a missing name is added with null, so even reading by [] can
// change the node. Other kinds throw in GetMembers.
JsonNode& JsonNode::operator[](std::string_view name) {
    if (IsNull()) value = Members();
    if (const JsonNode* found = Find(name)) return const_cast<JsonNode&>(*found);
    return GetMembers().emplace_back(std::string(name), JsonNode()).second;
}

// Null turns into a list; other kinds that are no list throw in Items.
void JsonNode::Add(JsonNode item) {
    if (IsNull()) value = List();
    Items().push_back(std::move(item));
}

}

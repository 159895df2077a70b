#include "framework/general/serialization/JsonConvert.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <unordered_map>

#include "engine/animation/Curve.h"
#include "engine/core/DateTime.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General::JsonConvert {

using Engine::JsonNode;
using Engine::Type;
using Engine::TypeKind;
using Engine::TypeOf;

namespace {

constexpr int MaximumDepth = 512;

bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
bool IsWordBreak(char c) { return IsSpace(c) || std::strchr("{}[],:\"", c); }

// Integers of any width and enumerations are written through their size.
void StoreInteger(const Type& type, void* value, std::string_view word) {
    auto store = [&]<class Number>(Number) {
        Number number{};
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error != std::errc() || end != word.data() + word.size()) number = 0;
        std::memcpy(value, &number, sizeof number);
    };
    switch (type.Size()) {
    case 1: type.IsSigned() ? store(std::int8_t()) : store(std::uint8_t()); break;
    case 2: type.IsSigned() ? store(std::int16_t()) : store(std::uint16_t()); break;
    case 4: type.IsSigned() ? store(std::int32_t()) : store(std::uint32_t()); break;
    default: type.IsSigned() ? store(std::int64_t()) : store(std::uint64_t()); break;
    }
}

void ResetTo(const Type& type, void* value) {
    if (type.Access().clear) return type.Access().clear(value);
    if (type.Access().resize && type.Access().resize(value, 0)) return;
    if (!type.IsAbstract() && type.CanCopy()) type.Copy(value, type.Make().get());
}

class Parser {
public:
    explicit Parser(std::string_view text) : text(text) {}

    void CheckNotEmpty() const {
        if (text.empty()) throw Engine::FormatError("An empty text holds no JSON.");
    }

    // False when the value is null or broken. Without a target it is passed over.
    bool Read(const Type* type, void* value, int depth = 0) {
        if (depth > MaximumDepth) throw Engine::FormatError("JSON is nested too deeply.");
        if (type) {
            if (type->Kind() == TypeKind::Optional || type->Kind() == TypeKind::Shared) {
                if (!type->Access().emplace) return Read(nullptr, nullptr, depth);
                if (Next() == 'n') return ReadWord(nullptr, nullptr); // null leaves what is there
                std::size_t start = at;
                if (Read(&type->Access().element(), type->Access().emplace(value), depth)) return true;
                if (start == at) at = text.size();
                return type->Access().clear(value), false;
            }
            if (*type == TypeOf<Engine::DateTime>()) return ReadDateTime(value, depth);
            if (*type == TypeOf<Engine::Curve>()) return ReadCurve(value, depth);
        }
        switch (Next()) {
        case '{': return ReadObject(type, value, depth);
        case '[': return ReadList(type, value, depth);
        case '"': return StoreText(type, value, ReadText());
        case '\0': return false;
        case ',':
        case ':':
        case '}':
        case ']': return at++, false;
        default: return ReadWord(type, value);
        }
    }

    JsonNode ReadNode(int depth = 0) {
        if (depth > MaximumDepth) throw Engine::FormatError("JSON is nested too deeply.");
        char next = Next();
        if (next == '"') return ReadText();
        if (next == '{' || next == '[') {
            at++;
            JsonNode::Members members;
            std::unordered_map<std::string, std::size_t> places;
            JsonNode::List items;
            for (;;) {
                char c = Next();
                if (c == '\0') return {};
                if (c == ',') {
                    at++;
                    continue;
                }
                if (c == (next == '{' ? '}' : ']')) break;
                if (next == '[') {
                    items.push_back(ReadNode(depth + 1));
                    continue;
                }
                if (c != '"') return {};
                std::string name = ReadText();
                if (Next() != ':') return {};
                at++;
                JsonNode value = ReadNode(depth + 1);
                auto [place, isNew] = places.emplace(name, members.size());
                if (isNew)
                    members.emplace_back(std::move(name), std::move(value));
                else
                    members[place->second].second = std::move(value);
            }
            at++;
            return next == '{' ? JsonNode(std::move(members)) : JsonNode(std::move(items));
        }
        if (next == '\0' || std::strchr(",:}]", next)) return at += next != '\0', JsonNode();
        std::string_view word = TakeWord();
        if (word == "true" || word == "false") return word == "true";
        if (!IsNumber(word)) return {};
        if (word.find('.') != std::string_view::npos) return Engine::Text::ToFloat(word).value_or(0);
        return Engine::Text::ToInt(word).value_or(0);
    }

private:
    static bool IsNumber(std::string_view word) {
        return !word.empty() && (word[0] == '-' || (word[0] >= '0' && word[0] <= '9'));
    }

    // The next character that says something; 0 at the end.
    char Next() {
        while (at < text.size() && IsSpace(text[at])) at++;
        return at < text.size() ? text[at] : '\0';
    }

    std::string_view TakeWord() {
        std::size_t start = at;
        while (at < text.size() && !IsWordBreak(text[at])) at++;
        if (at == start) at++; // never stand still
        return text.substr(start, at - start);
    }

    bool ReadWord(const Type* type, void* value) {
        std::string_view word = TakeWord();
        if (word == "true" || word == "false") {
            if (type && type->Kind() == TypeKind::Bool) *static_cast<bool*>(value) = word == "true";
            return true;
        }
        if (!IsNumber(word)) return false;
        if (!type) return true;
        if (type->Kind() == TypeKind::Integer || type->Kind() == TypeKind::Enumeration)
            StoreInteger(*type, value, word);
        else if (type->Kind() == TypeKind::Float && type->Size() == 4)
            *static_cast<float*>(value) = Engine::Text::ToFloat(word).value_or(0);
        else if (type->Kind() == TypeKind::Float)
            *static_cast<double*>(value) = Engine::Text::ToDouble(word).value_or(0);
        return true;
    }

    static std::int64_t ReadEnumeration(const Type& type, const std::string& text) {
        for (const auto& [name, number] : type.Values())
            if (name == text) return number;
        auto number = Engine::Text::ToInt64(text);
        if (!number) throw Engine::ArgumentError("Requested value '" + text + "' was not found.");
        return *number;
    }

    bool StoreText(const Type* type, void* value, std::string content) {
        if (!type) return true;
        if (type->Kind() == TypeKind::Text) {
            *static_cast<std::string*>(value) = std::move(content);
        } else if (type->Kind() == TypeKind::Enumeration) {
            std::int64_t sum = 0;
            for (const std::string& part : Engine::Text::Split(content, ','))
                sum |= ReadEnumeration(*type, Engine::Text::Trim(part)); // flags
            StoreInteger(*type, value, std::to_string(sum));
        } else if (type->Access().fromText && !type->Access().fromText(value, content)) {
            throw Engine::FormatError("'" + content + "' is no " + type->Name() + ".");
        }
        return true;
    }

    std::string ReadText() {
        std::string result;
        for (at++; at < text.size();) {
            auto end = text.find_first_of("\"\\", at);
            if (end == std::string_view::npos) end = text.size();
            result.append(text, at, end - at);
            at = end + 1;
            if (end >= text.size() || text[end] == '"' || at >= text.size()) break;
            char c = text[at++];
            constexpr char from[] = "\"\\/bfnrt", to[] = "\"\\/\b\f\n\r\t";
            if (const char* place = std::strchr(from, c))
                result += to[place - from];
            else if (c == 'u')
                ReadUnits(result);
        }
        return result;
    }

    // One or two halves of a character.
    void ReadUnits(std::string& result) {
        std::u16string units;
        do {
            unsigned unit = 0;
            auto digits = text.substr(at, 4);
            if (digits.size() < 4 ||
                std::from_chars(digits.data(), digits.data() + 4, unit, 16).ptr != digits.data() + 4)
                throw Engine::FormatError("'\\u" + std::string(digits) + "' is no character.");
            at += 4;
            units += char16_t(unit);
        } while (
            units.size() == 1 && units[0] >= 0xD800 && units[0] < 0xDC00 && text.substr(at, 2) == "\\u" && (at += 2));
        result += Engine::Text::ToUtf8(units);
    }

    bool ReadObject(const Type* type, void* value, int depth) {
        at++;
        bool isMap = type && type->Kind() == TypeKind::Map, isRecord = type && type->Kind() == TypeKind::Record;
        if (isMap) type->Access().clear(value);
        std::shared_ptr<void> key = isMap ? type->Access().key().Make() : nullptr;
        for (;;) {
            char c = Next();
            if (c == ',') {
                at++;
                continue;
            }
            if (c == '}') return at++, !type || isMap || isRecord;
            if (c != '"') break;
            std::string name = ReadText();
            if (Next() != ':') break;
            at++;
            if (isMap) {
                const Type& keyType = type->Access().key();
                if (keyType.Kind() == TypeKind::Integer)
                    StoreInteger(keyType, key.get(), name);
                else
                    StoreText(&keyType, key.get(), name);
                Read(&type->Access().element(), type->Access().insert(value, key.get()), depth + 1);
            } else {
                const Engine::Field* field = isRecord ? FindField(*type, name) : nullptr;
                Read(field ? &field->type() : nullptr, field ? field->In(value) : nullptr, depth + 1);
            }
        }
        at = text.size(); // nothing after a break can be trusted
        if (type) ResetTo(*type, value);
        return false;
    }

    // Members mostly come in the order of their declaration.
    const Engine::Field* FindField(const Type& type, std::string_view name) {
        const auto& fields = type.AllFields();
        for (std::size_t i = 0; i < fields.size(); i++) {
            const Engine::Field& field = fields[(hint + i) % fields.size()];
            if (field.jsonName != name) continue;
            hint = (hint + i + 1) % fields.size();
            return &field;
        }
        return nullptr;
    }

    bool ReadList(const Type* type, void* value, int depth) {
        at++;
        const Engine::TypeAccess* access = type && type->Kind() == TypeKind::List ? &type->Access() : nullptr;
        if (access && !access->resize(value, 0)) access = nullptr;
        std::size_t count = 0, room = 0;
        for (;;) {
            char c = Next();
            if (c == ',') {
                at++;
                continue;
            }
            if (c == ']') break;
            if (c == '\0') {
                if (type) ResetTo(*type, value);
                return false;
            }
            if (access && count == room) access->resize(value, room = std::max<std::size_t>(room * 2, 8));
            Read(access ? &access->element() : nullptr, access ? access->at(value, count) : nullptr, depth + 1);
            count++;
        }
        at++;
        if (access) access->resize(value, count);
        return !type || access;
    }

    bool ReadDateTime(void* value, int depth) {
        JsonNode node = ReadNode(depth);
        const JsonNode* iso = node.Find("iso");
        auto read = iso && iso->IsText() ? Engine::DateTime::FromText(iso->Text()) : std::nullopt;
        if (!read) return false;
        *static_cast<Engine::DateTime*>(value) = read->ToLocal();
        return true;
    }

    bool ReadCurve(void* value, int depth) {
        JsonNode node = ReadNode(depth);
        const JsonNode* keys = node.Find("keys");
        if (!keys || !keys->IsList()) return false;
        Engine::Curve curve;
        for (const JsonNode& key : keys->Items()) {
            auto number = [&](const char* name) {
                const JsonNode* member = key.Find(name);
                if (!member) throw Engine::KeyNotFoundError(std::string("A key frame needs '") + name + "'.");
                return static_cast<float>(member->Number());
            };
            curve.AddKey(
                {number("time"), number("value"), number("inTangent"), number("outTangent"), number("inWeight"),
                    number("outWeight"), static_cast<Engine::WeightedMode>(int(number("weightedMode")))});
        }
        *static_cast<Engine::Curve*>(value) = curve;
        return true;
    }

    std::string_view text;
    std::size_t at = 0, hint = 0;
};

class Writer {
public:
    explicit Writer(bool names) : names(names) {}
    std::string out;

    void Write(const Type& type, const void* value) {
        const Engine::TypeAccess& access = type.Access();
        if (type == TypeOf<Engine::DateTime>()) return WriteDateTime(*static_cast<const Engine::DateTime*>(value));
        if (type == TypeOf<Engine::Curve>()) return WriteCurve(*static_cast<const Engine::Curve*>(value));
        if (access.toText) return void(out += QuoteText(access.toText(value)));
        switch (type.Kind()) {
        case TypeKind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
        case TypeKind::Text: out += QuoteText(*static_cast<const std::string*>(value)); break;
        case TypeKind::Float:
            WriteNumber(type.Size() == 4 ? Shortest(*static_cast<const float*>(value))
                                         : Shortest(*static_cast<const double*>(value)));
            break;
        case TypeKind::Integer: WriteNumber(std::to_string(LoadInteger(type, value))); break;
        case TypeKind::Enumeration: {
            std::int64_t number = LoadInteger(type, value);
            for (const auto& [name, known] : type.Values())
                if (names && known == number) return void(out += QuoteText(name));
            out += std::to_string(number);
            break;
        }
        case TypeKind::List:
            out += '[';
            for (std::size_t i = 0, size = access.size(value); i < size; i++) {
                if (i > 0) out += ',';
                Write(access.element(), access.at(const_cast<void*>(value), i));
            }
            out += ']';
            break;
        case TypeKind::Map: {
            bool isFirst = true;
            out += '{';
            access.forEach(value, [&](const void* key, const void* element) {
                if (!std::exchange(isFirst, false)) out += ',';
                // A reader takes quoted keys of every kind.
                std::size_t start = out.size();
                Write(access.key(), key);
                if (out[start] != '"') out.insert(start, "\""), out += '"';
                out += ':';
                Write(access.element(), element);
            });
            out += '}';
            break;
        }
        case TypeKind::Optional:
        case TypeKind::Shared:
            if (const void* held = access.get(value))
                Write(access.element(), held);
            else
                out += "null";
            break;
        case TypeKind::Record: WriteRecord(type, value); break;
        default: out += "null";
        }
    }

private:
    template <class Float> static std::string Shortest(Float number) {
        if (std::isnan(number)) return "NaN";
        if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
        char buffer[40];
        return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
    }
    void WriteNumber(const std::string& number) { out += number; }

    static std::int64_t LoadInteger(const Type& type, const void* value) {
        std::int64_t number = 0;
        std::memcpy(&number, value, type.Size());
        int unused = 64 - static_cast<int>(type.Size()) * 8;
        return type.IsSigned() && unused ? number << unused >> unused : number;
    }

    void WriteRecord(const Type& type, const void* value) {
        out += '{';
        bool isFirst = true;
        for (const Engine::Field& field : type.AllFields()) {
            const Type& member = field.type();
            bool isAbsent = (member.Kind() == TypeKind::Optional || member.Kind() == TypeKind::Shared) &&
                !member.Access().get(field.In(value));
            if (isAbsent || member.Kind() == TypeKind::Reference || field.marks & Engine::NotInJson) continue;
            if (!std::exchange(isFirst, false)) out += ',';
            out += QuoteText(field.jsonName) + ":";
            Write(member, field.In(value));
        }
        out += '}';
    }

    void WriteDateTime(Engine::DateTime moment) {
        std::string iso = moment.ToUniversal().ToText();
        out += "{\"__type\":\"DateTime\",\"iso\":\"" + iso.substr(0, 19) + "Z\"}";
    }

    void WriteCurve(const Engine::Curve& curve) {
        out += "{\"__type\":\"AnimationCurve\",\"keys\":[";
        for (const Engine::CurveKey& key : curve.Keys()) {
            if (out.back() != '[') out += ',';
            out += "{\"inTangent\":" + Shortest(key.inTangent) + ",\"outTangent\":" + Shortest(key.outTangent) +
                ",\"inWeight\":" + Shortest(key.inWeight) + ",\"outWeight\":" + Shortest(key.outWeight) +
                ",\"weightedMode\":" + std::to_string(int(key.weightedMode)) + ",\"time\":" + Shortest(key.time) +
                ",\"value\":" + Shortest(key.value) + "}";
        }
        out += "]}";
    }

    bool names;
};

}

std::string QuoteText(std::string_view text) {
    std::string out = "\"";
    for (char16_t unit : Engine::Text::ToUtf16(text)) {
        constexpr char from[] = "\"\\\b\f\n\r\t", to[] = "\"\\bfnrt";
        const char* place = unit && unit < 128 ? std::strchr(from, int(unit)) : nullptr;
        if (place)
            out += '\\', out += to[place - from];
        else if (unit >= 32 && unit <= 126)
            out += char(unit);
        else {
            char escape[8];
            std::snprintf(escape, sizeof escape, "\\u%04x", unit);
            out += escape;
        }
    }
    return out + '"';
}

bool DeserializeObject(std::string_view text, const Type& type, void* value) {
    Parser parser(text);
    parser.CheckNotEmpty();
    return parser.Read(&type, value);
}

JsonNode Deserialize(std::string_view text) {
    Parser parser(text);
    parser.CheckNotEmpty();
    return parser.ReadNode();
}

std::string SerializeObject(const Type& type, const void* value, bool enumerationsAsNames) {
    Writer writer(enumerationsAsNames);
    writer.Write(type, value);
    return std::move(writer.out);
}

void SerializeTest(const Type& type, const void* value) {
    std::string text = SerializeObject(type, value);
    CustomDebug::Log(text);
    std::shared_ptr<void> read = type.Make();
    bool isNull = !DeserializeObject(text, type, read.get());
    CustomDebug::Log(isNull ? "null" : type.FullName() + " " + SerializeObject(type, read.get()));
}

}

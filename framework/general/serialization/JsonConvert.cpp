#include "framework/general/serialization/JsonConvert.h"

#include <algorithm>
#include <cstring>

#include "engine/animation/Curve.h"
#include "engine/core/DateTime.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General::JsonConvert {

using Engine::JsonNode;
using Engine::Type;
using Engine::TypeKind;
using Engine::TypeOf;

namespace {

using Kind = JsonNode::Kind;

// The value of a name or number, or of several that are joined by commas, as flags are.
std::int64_t ReadEnumeration(const Type& type, const std::string& text) {
    std::int64_t sum = 0;
    for (const std::string& part : Engine::Text::Split(text, ',')) {
        std::string name = Engine::Text::Trim(part);
        auto known = std::find_if(
            type.Values().begin(), type.Values().end(), [&](const auto& entry) { return entry.name == name; });
        auto number = known == type.Values().end() ? Engine::Text::ToInt64(name) : known->value;
        if (!number) throw Engine::ArgumentError("Requested value '" + name + "' was not found.");
        sum |= *number;
    }
    return sum;
}

bool ReadDateTime(void* value, const JsonNode& node) {
    const JsonNode* iso = node.Find("iso");
    auto read = iso && iso->IsText() ? Engine::DateTime::FromText(iso->Text()) : std::nullopt;
    if (read) *static_cast<Engine::DateTime*>(value) = read->ToLocal();
    return read.has_value();
}

bool ReadCurve(void* value, const JsonNode& node) {
    const JsonNode* keys = node.Find("keys");
    if (!keys || !keys->IsList()) return false;
    Engine::Curve curve;
    for (const JsonNode& key : keys->Items()) {
        auto number = [&](const char* name) {
            const JsonNode* member = key.Find(name);
            if (!member) throw Engine::KeyNotFoundError(std::string("A key frame needs '") + name + "'.");
            return static_cast<float>(member->Number());
        };
        curve.AddKey({number("time"), number("value"), number("inTangent"), number("outTangent"), number("inWeight"),
            number("outWeight"), static_cast<Engine::WeightedMode>(int(number("weightedMode")))});
    }
    *static_cast<Engine::Curve*>(value) = curve;
    return true;
}

// JSON knows only texts as keys. Every other one is written as what it would be by itself, within quotes.
bool IsTextKey(const Type& key) {
    bool isText = key.Kind() == TypeKind::Text || key.Kind() == TypeKind::Enumeration || key.Access().toText;
    return isText && key != TypeOf<Engine::DateTime>();
}

// Reads a node into a value. False for null and for another kind of node, which leave the value alone.
bool Read(const Type& type, void* value, const JsonNode& node) {
    const Engine::TypeAccess& access = type.Access();
    if (node.IsNull()) return false;
    if (type == TypeOf<Engine::DateTime>()) return ReadDateTime(value, node);
    if (type == TypeOf<Engine::Curve>()) return ReadCurve(value, node);
    if (access.fromText) {
        if (!node.IsText()) return false;
        if (access.fromText(value, node.Text())) return true;
        throw Engine::FormatError("'" + node.Text() + "' is no " + type.Name() + ".");
    }
    switch (type.Kind()) {
    case TypeKind::Bool:
        if (node.GetKind() != Kind::Bool) return false;
        *static_cast<bool*>(value) = node.Bool();
        return true;
    case TypeKind::Enumeration:
    case TypeKind::Integer: {
        bool isName = type.Kind() == TypeKind::Enumeration && node.IsText();
        if (!isName && !node.IsNumber()) return false;
        bool fits = isName ? type.WriteInteger(value, ReadEnumeration(type, node.Text()))
                           : type.ReadIntegerText(value, node.Text());
        if (!fits) type.WriteInteger(value, 0);
        return true;
    }
    case TypeKind::Float:
        if (!node.IsNumber()) return false;
        if (type.Size() == 4)
            *static_cast<float*>(value) = static_cast<float>(node.Number());
        else
            *static_cast<double*>(value) = node.Number();
        return true;
    case TypeKind::Text:
        if (!node.IsText()) return false;
        *static_cast<std::string*>(value) = node.Text();
        return true;
    case TypeKind::List:
        if (!node.IsList()) return false;
        access.resize(value, 0); // so that elements start from their defaults
        if (!access.resize(value, node.Items().size())) return false;
        for (std::size_t i = 0; i < node.Items().size(); i++)
            Read(access.element(), access.at(value, i), node.Items()[i]);
        return true;
    case TypeKind::Map: {
        if (!node.IsObject()) return false;
        access.clear(value);
        for (const auto& [name, member] : node.GetMembers()) {
            auto key = access.key().Make();
            Read(access.key(), key.get(), IsTextKey(access.key()) || name.empty() ? name : Deserialize(name));
            void* place = access.insert(value, key.get());
            access.element().Reset(place); // a repeated key keeps its last value alone
            Read(access.element(), place, member);
        }
        return true;
    }
    case TypeKind::Record:
        if (!node.IsObject()) return false;
        for (const auto& [name, member] : node.GetMembers())
            for (const Engine::Field& field : type.AllFields())
                if (field.jsonName == name) {
                    // A record within takes the old one's place.
                    if (field.type().Kind() == TypeKind::Record && member.IsObject())
                        field.type().Reset(field.In(value));
                    Read(field.type(), field.In(value), member);
                    break;
                }
        type.EndRead(value);
        return true;
    case TypeKind::Optional: {
        auto read = type.Make();
        if (!Read(access.element(), access.emplace(read.get()), node)) return false;
        type.Copy(value, read.get());
        return true;
    }
    case TypeKind::Shared: {
        auto record = access.element().Make();
        return record && Read(access.element(), record.get(), node) && access.share(value, access.element(), record);
    }
    default: return false;
    }
}

class Writer {
public:
    explicit Writer(bool names) : names(names) {}
    std::string out;

    void Write(const Type& type, const void* value) {
        bool isNested =
            type.Kind() == TypeKind::List || type.Kind() == TypeKind::Map || type.Kind() == TypeKind::Record;
        if (isNested && depth == 500) throw Engine::NotSupportedError("What is nested so deeply can't be stored.");
        depth += isNested;
        WriteValue(type, value);
        depth -= isNested;
    }

private:
    void WriteValue(const Type& type, const void* value) {
        const Engine::TypeAccess& access = type.Access();
        if (type == TypeOf<Engine::DateTime>()) return WriteDateTime(*static_cast<const Engine::DateTime*>(value));
        if (type == TypeOf<Engine::Curve>()) return WriteCurve(*static_cast<const Engine::Curve*>(value));
        if (access.toText) return void(out += QuoteText(access.toText(value)));
        switch (type.Kind()) {
        case TypeKind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
        case TypeKind::Text: out += QuoteText(*static_cast<const std::string*>(value)); break;
        case TypeKind::Float:
            out += type.Size() == 4 ? Shortest(*static_cast<const float*>(value))
                                    : Shortest(*static_cast<const double*>(value));
            break;
        case TypeKind::Integer: out += type.IntegerText(value); break;
        case TypeKind::Enumeration: {
            std::int64_t number = type.ReadInteger(value);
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
                std::size_t start = out.size();
                Write(access.key(), key);
                if (!IsTextKey(access.key()) || out[start] != '"')
                    out.replace(start, out.npos, QuoteText(std::string_view(out).substr(start)));
                out += ':';
                Write(access.element(), element);
            });
            out += '}';
            break;
        }
        case TypeKind::Optional:
            if (const void* held = access.get(value))
                Write(access.element(), held);
            else
                out += "null";
            break;
        case TypeKind::Shared:
            if (Engine::Described held = access.held(value); held.type) {
                Engine::Json::OpenRecord open(held);
                Write(*held.type, held.address);
            } else {
                out += "null";
            }
            break;
        case TypeKind::Record: WriteRecord(type, value); break;
        case TypeKind::Reference: out += "null"; break;
        case TypeKind::Opaque: throw Engine::NotSupportedError("'" + type.FullName() + "' can't be stored.");
        }
    }

    template <class Float> static std::string Shortest(Float number) {
        std::string text = JsonNode(number).Write();
        if (text.ends_with(".0") && text != "-0.0") text.resize(text.size() - 2);
        return text;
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
    int depth = 0;
};

}

std::string QuoteText(std::string_view text) {
    std::string out = "\"";
    for (char16_t unit : Engine::Text::ToUtf16(text)) {
        constexpr char from[] = "\"\\\b\f\n\r\t", to[] = "\"\\bfnrt";
        const char* place = unit && unit < 128 ? std::strchr(from, int(unit)) : nullptr;
        if (place) {
            out += '\\';
            out += to[place - from];
        } else if (unit >= 32 && unit <= 126) {
            out += char(unit);
        } else {
            char escape[8];
            std::snprintf(escape, sizeof escape, "\\u%04x", unit);
            out += escape;
        }
    }
    return out + '"';
}

bool DeserializeObject(std::string_view text, const Type& type, void* value) {
    return Read(type, value, Deserialize(text));
}

JsonNode Deserialize(std::string_view text) {
    if (text.empty()) throw Engine::FormatError("An empty text holds no JSON.");
    try {
        return JsonNode::Parse(text, JsonNode::Reading::Forgiving);
    } catch (const Engine::FormatError&) {
        return {};
    }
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

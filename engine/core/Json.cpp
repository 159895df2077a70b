/*
 * Carries values between memory and JSON by walking their Type descriptions: ToNode builds a tree
 * from a value, Fill writes a tree into a value that already exists. Both ask the converters
 * first, then the type's own text form, and then branch on the kind and call themselves for what
 * lies inside. While reading, At wraps the nested calls, so that an error collects its path on the
 * way out. While writing, Level and OpenRecord keep a count and addresses per thread, which end
 * deep nesting and records that hold themselves with an exception.
 */
#include "engine/core/Json.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace Engine::Json {

namespace {

void StoreInteger(const Type& type, void* value, std::int64_t number) {
    if (!type.WriteInteger(value, number)) throw FormatError(std::to_string(number) + " is out of range.");
}

// Stays empty for a number without a name, such as joined flags; the map writer then falls back to
// ToNode for the key.
std::string EnumerationText(const Type& type, const void* value) {
    std::int64_t number = type.ReadInteger(value);
    for (const auto& [name, named] : type.Values())
        if (named == number) return name;
    return {};
}

// A number is stored as it is; a text is looked up part by part, and the values are joined bit by
// bit. With Red = 1 and Blue = 4, "red, Blue" gives 5 and "red, 8" gives 9. The loop also runs at
// the very end of the text, so an empty part is looked up like a name instead of being passed
// over.
void ReadEnumeration(const Type& type, void* value, const JsonNode& node) {
    if (!node.IsText()) return StoreInteger(type, value, node.Integer());
    std::int64_t sum = 0;
    std::string text = node.Text();
    // Several flags are joined by commas.
    for (std::size_t start = 0; start <= text.size();) {
        auto end = std::min(text.find(',', start), text.size());
        std::string_view name = std::string_view(text).substr(start, end - start);
        while (name.starts_with(' ')) name.remove_prefix(1);
        auto found = std::find_if(type.Values().begin(), type.Values().end(),
            [&](const auto& entry) { return Text::EqualIgnoringCase(entry.name, name); });
        if (found != type.Values().end())
            sum |= found->value;
        else if (!name.empty() && (std::isdigit(static_cast<unsigned char>(name[0])) || name[0] == '-'))
            sum |= JsonNode(name).Integer();
        else
            throw FormatError("'" + std::string(name) + "' is no value of " + type.Name() + ".");
        start = end + 1;
    }
    StoreInteger(type, value, sum);
}

// Two passes, since a looser match further up must not hide the exact one: with "ID" and "id" in
// this order, "id" finds the second and "Id" the first.
const Field* FindMember(const Type& type, std::string_view name) {
    const auto& fields = type.AllFields();
    for (const Field& field : fields)
        if (field.jsonName == name) return &field;
    for (const Field& field : fields)
        if (Text::EqualIgnoringCase(field.jsonName, name)) return &field;
    return nullptr;
}

bool IsAbsent(const Type& type, const void* value) {
    switch (type.Kind()) {
    case TypeKind::Optional:
    case TypeKind::Shared: return !type.Access().get(value);
    case TypeKind::Reference: return !type.Access().object(value);
    case TypeKind::Text: return static_cast<const std::string*>(value)->empty();
    default: return false;
    }
}

// JSON knows only texts as keys. What has parts is written into one.
bool HasParts(const Type& key) { return !key.Access().toText && key.Kind() >= TypeKind::Record; }

// A list or record that is being written within others. Deeper ones couldn't be read again.
class Level {
public:
    Level() {
        // Thrown before counting: the destructor doesn't run for an object whose constructor
        // failed, so the depth would stay one too high for the rest of the thread.
        if (depth >= 500) throw NotSupportedError("What is nested so deeply can't be stored.");
        depth++;
    }
    ~Level() { depth--; }

private:
    static inline thread_local int depth = 0;
};

// Runs `read` and puts the place in front of what goes wrong in it.
template <class Read> void At(const std::string& place, Read read) {
    try {
        read();
    } catch (const FormatError& error) {
        std::string text = error.what();
        // An error that already has a place gets the outer one joined on: "at [2]: bad" within
        // "items" becomes "at items[2]: bad", and "at x: bad" within "position" becomes "at
        // position.x: bad".
        bool isInner = text.starts_with("at ");
        throw FormatError("at " + place + (isInner ? (text[3] == '[' ? "" : ".") + text.substr(3) : ": " + text));
    }
}

void FillRecord(const Type& type, void* value, const JsonNode& node, const JsonOptions& options) {
    if (node.IsNull()) return;
    // Short records of numbers may stand as a list: "position": [1, 2, 3].
    if (node.IsList()) {
        const auto& fields = type.AllFields();
        if (node.Items().size() > fields.size())
            throw FormatError(type.Name() + " has only " + std::to_string(fields.size()) + " members.");
        for (std::size_t i = 0; i < node.Items().size(); i++)
            At(fields[i].jsonName, [&] { Fill(fields[i].type(), fields[i].In(value), node.Items()[i], options); });
        return;
    }
    for (const auto& [name, member] : node.GetMembers()) {
        const Field* field = FindMember(type, name);
        if (!field || field->marks & NotInJson) {
            // Names that start with '$' pass even here, because "$type" is still among the members
            // when the record is filled.
            if (options.isStrict && !name.starts_with('$'))
                throw FormatError(type.Name() + " has no member '" + name + "'.");
            continue;
        }
        if (field->marks & ReadOnly) continue;
        const Type& memberType = field->type();
        // Without merging, the old content has to go first, or whatever a nested node leaves out
        // would remain.
        if (!options.mergesRecords) memberType.Reset(field->In(value));
        At(name, [&] { Fill(memberType, field->In(value), member, options); });
    }
}

void FillShared(const Type& type, void* value, const JsonNode& node, const JsonOptions& options) {
    const TypeAccess& access = type.Access();
    const Type& declared = access.element();
    const Type* made = &declared;
    if (const JsonNode* name = options.namesTypes ? node.Find("$type") : nullptr) {
        std::string text = name->Text();
        // What follows a comma is cut off before the search, so "Lamps.Oil, Lamps" looks for
        // "Lamps.Oil".
        made = Type::Find(std::string_view(text).substr(0, text.find(',')));
        if (!made || !made->IsAssignableTo(declared)) {
            std::string fault = "'" + text + "' is no known kind of " + declared.Name();
            if (options.isStrict) throw FormatError(fault + ".");
            Log::Error(fault + ", so it is left out.");
            return access.clear(value);
        }
    }
    if (made->IsAbstract()) throw FormatError(made->Name() + " needs a \"$type\" that says which kind it is.");
    // A new record is filled completely before it is shared. When reading fails, the holder keeps
    // its old one, and merging doesn't reach into a shared record that others may hold too.
    auto record = made->Make();
    Fill(*made, record.get(), node, options);
    access.share(value, *made, std::move(record));
}

}

// The shared records that this thread is writing at the moment, the innermost last. A record that
// appears twice side by side is fine, since the first has left by then; one that is met again
// while still open would be written without end.
static thread_local std::vector<const void*> openRecords;

OpenRecord::OpenRecord(const Described& record) {
    if (!record.isWhole) throw NotSupportedError("A stored record must be of a described type.");
    if (std::find(openRecords.begin(), openRecords.end(), record.address) != openRecords.end())
        throw FormatError("A " + record.type->Name() + " holds itself.");
    openRecords.push_back(record.address);
}
OpenRecord::~OpenRecord() { openRecords.pop_back(); }

JsonNode ToNode(const Type& type, const void* value, const JsonOptions& options) {
    for (const auto& converter : options.converters)
        if (JsonNode node; converter.write && converter.write(type, value, node)) return node;
    const TypeAccess& access = type.Access();
    if (access.toText) return access.toText(value);
    switch (type.Kind()) {
    case TypeKind::Bool: return *static_cast<const bool*>(value);
    case TypeKind::Integer:
        // ReadInteger answers in signed form; the cast brings the upper half back, so that -1 from
        // a 64-bit value becomes 18446744073709551615.
        if (!type.IsSigned()) return static_cast<std::uint64_t>(type.ReadInteger(value));
        [[fallthrough]];
    case TypeKind::Enumeration: return type.ReadInteger(value);
    case TypeKind::Float:
        return type.Size() == 4 ? JsonNode(*static_cast<const float*>(value))
                                : JsonNode(*static_cast<const double*>(value));
    case TypeKind::Text: return *static_cast<const std::string*>(value);
    case TypeKind::Record: {
        Level level;
        JsonNode::Members members;
        for (const Field& field : type.AllFields()) {
            if (field.marks & NotInJson) continue;
            if (field.marks & OmitWhenAbsent && IsAbsent(field.type(), field.In(value))) continue;
            members.emplace_back(field.jsonName, ToNode(field.type(), field.In(value), options));
        }
        return members;
    }
    case TypeKind::List: {
        Level level;
        JsonNode::List items;
        for (std::size_t i = 0, size = access.size(value); i < size; i++)
            items.push_back(ToNode(access.element(), access.at(const_cast<void*>(value), i), options));
        return items;
    }
    case TypeKind::Map: {
        Level level;
        JsonNode::Members members;
        const Type& keyType = access.key();
        access.forEach(value, [&](const void* key, const void* element) {
            // Keys of an enumeration are written by name, though its values elsewhere are written
            // as numbers; ReadEnumeration takes both.
            std::string name = keyType.Kind() == TypeKind::Enumeration ? EnumerationText(keyType, key) : std::string();
            if (name.empty()) {
                JsonNode node = ToNode(keyType, key, options);
                // A key with parts becomes JSON within a text, which Fill parses again; a key of 5
                // simply becomes "5".
                name = HasParts(keyType) ? node.Write() : node.Text();
            }
            members.emplace_back(std::move(name), ToNode(access.element(), element, options));
        });
        return members;
    }
    case TypeKind::Optional:
        if (const void* held = access.get(value)) return ToNode(access.element(), held, options);
        return {};
    case TypeKind::Shared: {
        Described held = access.held(value);
        if (!held.type) return {};
        OpenRecord open(held);
        JsonNode node = ToNode(*held.type, held.address, options);
        // The name is needed where the held class differs from the declared one; without it
        // FillShared makes the declared one.
        if (options.namesTypes && held.type != &access.element())
            node.GetMembers().insert(node.GetMembers().begin(), {"$type", held.type->FullName()});
        return node;
    }
    case TypeKind::Reference: {
        const Object* object = access.object(value);
        return object && options.nameObject ? options.nameObject(*object) : JsonNode();
    }
    case TypeKind::Opaque: break;
    }
    throw NotSupportedError("'" + type.FullName() + "' can't be stored.");
}

void Fill(const Type& type, void* value, const JsonNode& node, const JsonOptions& options) {
    for (const auto& converter : options.converters)
        if (converter.read && converter.read(type, value, node)) return;
    const TypeAccess& access = type.Access();
    if (access.fromText) {
        if (!access.fromText(value, node.Text())) throw FormatError("'" + node.Text() + "' is no " + type.Name() + ".");
        return;
    }
    switch (type.Kind()) {
    case TypeKind::Bool: *static_cast<bool*>(value) = node.Bool(); break;
    case TypeKind::Integer:
        // Unsigned values are first read from their digits, because Integer() ends at the signed
        // limit and would refuse 18446744073709551615. Integer() still gets what isn't accepted
        // that way, such as true, which counts as 1.
        if (type.IsSigned() || !type.ReadIntegerText(value, node.Text())) StoreInteger(type, value, node.Integer());
        break;
    case TypeKind::Enumeration: ReadEnumeration(type, value, node); break;
    case TypeKind::Float:
        if (type.Size() == 4)
            *static_cast<float*>(value) = static_cast<float>(node.Number());
        else
            *static_cast<double*>(value) = node.Number();
        break;
    case TypeKind::Text: *static_cast<std::string*>(value) = node.IsNull() ? std::string() : node.Text(); break;
    case TypeKind::Record:
        FillRecord(type, value, node, options);
        // Runs once the members are in, and also for null, which changes none of them; a member
        // that throws keeps it from running.
        type.EndRead(value);
        break;
    case TypeKind::List: {
        JsonNode::List none;
        const auto& items = node.IsNull() ? none : node.Items();
        // Emptied first, so that elements start from their defaults.
        access.resize(value, 0);
        // A list that can't take this length answers false, and its size then tells how many items
        // it needs.
        if (!access.resize(value, items.size()))
            throw FormatError("the list must have " + std::to_string(access.size(value)) + " items.");
        for (std::size_t i = 0; i < items.size(); i++)
            At("[" + std::to_string(i) + "]", [&] { Fill(access.element(), access.at(value, i), items[i], options); });
        break;
    }
    case TypeKind::Map: {
        access.clear(value);
        if (node.IsNull()) break;
        for (const auto& [name, member] : node.GetMembers())
            At(name, [&] {
                auto key = access.key().Make();
                // A simple key arrives as a text node; "7" for a signed integer works because
                // Integer() reads texts too.
                Fill(access.key(), key.get(), HasParts(access.key()) ? JsonNode::Parse(name) : name, options);
                Fill(access.element(), access.insert(value, key.get()), member, options);
            });
        break;
    }
    case TypeKind::Optional:
        if (node.IsNull())
            access.clear(value);
        else
            Fill(access.element(), access.emplace(value), node, options);
        break;
    case TypeKind::Shared:
        if (node.IsNull())
            access.clear(value);
        else
            FillShared(type, value, node, options);
        break;
    case TypeKind::Reference: {
        Object* object = node.IsNull() || !options.findObject ? nullptr : options.findObject(access.element(), node);
        // A null node, a missing findObject and an object not found arrive here as null, and refer
        // decides whether that will do.
        if (!access.refer(value, object)) throw FormatError(node.Write() + " is no " + access.element().Name() + ".");
        break;
    }
    case TypeKind::Opaque: throw FormatError(type.Name() + " can't be read from JSON.");
    }
}

}

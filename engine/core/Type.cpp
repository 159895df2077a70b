#include "engine/core/Type.h"

#include <charconv>
#include <cstring>
#include <mutex>

#include "engine/core/Text.h"

namespace Engine {

namespace {

// Types wait here until somebody looks one up, so that the start of the program costs nothing.
std::vector<TypeGetter>& Waiting() {
    static std::vector<TypeGetter> waiting;
    return waiting;
}

struct Registry {
    std::vector<const Type*> all;
    std::unordered_map<std::string_view, const Type*> byFullName, byName;
    std::unordered_map<std::type_index, const Type*> byIndex;
};

std::recursive_mutex registryLock;

Registry& CurrentRegistry() {
    static Registry registry;
    auto waiting = std::exchange(Waiting(), {});
    for (TypeGetter getter : waiting) {
        const Type& type = getter();
        registry.all.push_back(&type);
        registry.byFullName.emplace(type.FullName(), &type);
        registry.byName.emplace(type.Name(), &type);
        registry.byIndex.emplace(type.Index(), &type);
    }
    return registry;
}

// "… [with T = A::B<C>; …]" becomes "A.B`1".
std::string ReadableName(std::string_view signature) {
    auto start = signature.find("T = ") + 4;
    std::string result;
    int depth = 0, arguments = 0;
    for (std::size_t i = start; i < signature.size(); i++) {
        char c = signature[i];
        if (depth == 0 && (c == ';' || c == ']')) break;
        if (c == '<') {
            if (depth++ == 0) arguments = 1;
        } else if (c == '>') {
            if (--depth == 0) result += "`" + std::to_string(arguments);
        } else if (depth > 0) {
            if (depth == 1 && c == ',') arguments++;
        } else if (c == ':') {
            result += '.';
            i++;
        } else {
            result += c;
        }
    }
    return result;
}

template <class T> void AddParts(Type& type, std::initializer_list<std::pair<const char*, std::size_t>> parts) {
    for (auto [name, offset] : parts) type.AddField({name, name, &TypeOf<T>, offset});
}

}

TypeRegistration::TypeRegistration(TypeGetter type) { Waiting().push_back(type); }

Type::Type(std::string_view signature, std::type_index index) : fullName(ReadableName(signature)), index(index) {
    auto dot = fullName.rfind('.');
    name = dot == std::string::npos ? fullName : fullName.substr(dot + 1);
    space = dot == std::string::npos ? std::string() : fullName.substr(0, dot);
}

// "hook, Engine::Named(brightness, \"light\")" as its names: the members, without what stands around them.
static std::vector<std::string> SplitNames(std::string_view list) {
    std::vector<std::string> names(1);
    int depth = 0;
    bool isTaken = false; // what else an item says: how it is written, or its value
    for (char c : list) {
        if (c == ',' && depth == 0) {
            names.emplace_back();
            isTaken = false;
        } else if (c == '(' && depth++ == 0) {
            names.back().clear();
        } else if (c == ')') {
            depth--;
        } else if (c == ',' || c == '=') {
            isTaken = true;
        } else if (c != ' ' && !isTaken) {
            names.back() += c;
        }
    }
    if (names.back().empty()) names.pop_back();
    return names;
}

EnumerationValues NamedValues(std::string_view names, const std::vector<std::int64_t>& values) {
    EnumerationValues named;
    for (std::string& name : SplitNames(names)) named.push_back({std::move(name), values[named.size()]});
    return named;
}

void Type::AddFields(std::string_view names, std::initializer_list<Field> places) {
    auto place = places.begin();
    for (std::string& name : SplitNames(names)) {
        Field field = *place++;
        if (field.jsonName.empty()) field.jsonName = name;
        field.name = std::move(name);
        fields.push_back(std::move(field));
    }
}

const std::vector<Field>& Type::AllFields() const {
    std::lock_guard lock(registryLock);
    if (!allFields.empty()) return allFields;
    std::vector<Field> result;
    for (const BaseType& base : bases) {
        // Any address will do to learn where the base lies inside; null would stay null.
        constexpr std::uintptr_t probe = 0x10000;
        auto shift = reinterpret_cast<std::uintptr_t>(base.upcast(reinterpret_cast<void*>(probe))) - probe;
        for (Field field : base.type().AllFields()) {
            field.offset += shift;
            result.push_back(std::move(field));
        }
    }
    result.insert(result.end(), fields.begin(), fields.end());
    return allFields = std::move(result);
}

const Field* Type::FindField(std::string_view wanted) const {
    for (const Field& field : AllFields())
        if (field.name == wanted) return &field;
    return nullptr;
}

bool Type::CastUp(void*& object, const Type& other) const {
    if (this == &other) return true;
    for (const BaseType& base : bases) {
        void* part = object ? base.upcast(object) : nullptr;
        if (base.type().CastUp(part, other)) {
            object = part;
            return true;
        }
    }
    return false;
}

std::int64_t Type::ReadInteger(const void* value) const {
    std::int64_t number = 0;
    std::memcpy(&number, value, size);
    int unused = 64 - static_cast<int>(size) * 8;
    return isSigned ? number << unused >> unused : number;
}

bool Type::WriteInteger(void* value, std::int64_t number) const {
    // The values of an enumeration may use the sign's bit for a flag.
    if (ReadInteger(&number) != number || (number < 0 && !isSigned && kind == TypeKind::Integer)) return false;
    std::memcpy(value, &number, size);
    return true;
}

std::string Type::IntegerText(const void* value) const {
    std::int64_t number = ReadInteger(value);
    return isSigned ? std::to_string(number) : std::to_string(static_cast<std::uint64_t>(number));
}

bool Type::ReadIntegerText(void* value, std::string_view text) const {
    auto read = [&](auto& number) {
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        return error == std::errc() && end == text.data() + text.size();
    };
    std::int64_t number = 0;
    if (read(number)) return WriteInteger(value, number);
    std::uint64_t large = 0;
    if (isSigned || size < sizeof large || !read(large)) return false;
    std::memcpy(value, &large, sizeof large);
    return true;
}

std::shared_ptr<void> Type::Make() const {
    if (!create) return nullptr;
    if (makeObject) {
        Object* object = makeObject();
        bool isAsset = object->Slot()->countsHolders; // which ends when its last handle does
        return {isAsset ? ToShared(Ref(object)) : std::shared_ptr<Object>(object), dynamic_cast<void*>(object)};
    }
    return {create(), destroy};
}

const void* Type::FindAttribute(std::type_index attribute) const {
    if (auto found = attributes.find(attribute); found != attributes.end()) return found->second.get();
    for (const BaseType& base : bases)
        if (const void* found = base.type().FindAttribute(attribute)) return found;
    return nullptr;
}

Type::Method Type::FindMethod(std::string_view wanted) const {
    if (auto found = methods.find(wanted); found != methods.end()) return found->second;
    for (const BaseType& base : bases)
        if (Method found = base.type().FindMethod(wanted)) return found;
    return nullptr;
}

const Type* Type::Find(std::string_view wanted) {
    std::lock_guard lock(registryLock);
    Registry& registry = CurrentRegistry();
    if (auto found = registry.byFullName.find(wanted); found != registry.byFullName.end()) return found->second;
    auto found = registry.byName.find(wanted);
    return found == registry.byName.end() ? nullptr : found->second;
}

const Type* Type::Of(const std::type_info& info) {
    std::lock_guard lock(registryLock);
    Registry& registry = CurrentRegistry();
    auto found = registry.byIndex.find(info);
    return found == registry.byIndex.end() ? nullptr : found->second;
}

const std::vector<const Type*>& Type::All() {
    std::lock_guard lock(registryLock);
    return CurrentRegistry().all;
}

void OutsideDescription<Vector2>::Describe(Type& type) { AddParts<float>(type, {{"x", 0}, {"y", 4}}); }
void OutsideDescription<Vector3>::Describe(Type& type) { AddParts<float>(type, {{"x", 0}, {"y", 4}, {"z", 8}}); }
void OutsideDescription<Vector4>::Describe(Type& type) {
    AddParts<float>(type, {{"x", 0}, {"y", 4}, {"z", 8}, {"w", 12}});
}
void OutsideDescription<Quaternion>::Describe(Type& type) {
    AddParts<float>(type,
        {{"x", offsetof(Quaternion, x)}, {"y", offsetof(Quaternion, y)}, {"z", offsetof(Quaternion, z)},
            {"w", offsetof(Quaternion, w)}});
}
void OutsideDescription<Color>::Describe(Type& type) {
    AddParts<float>(type, {{"r", 0}, {"g", 4}, {"b", 8}, {"a", 12}});
}
void OutsideDescription<Color32>::Describe(Type& type) {
    AddParts<std::uint8_t>(type, {{"r", 0}, {"g", 1}, {"b", 2}, {"a", 3}});
}
void OutsideDescription<Rect>::Describe(Type& type) {
    AddParts<float>(type, {{"x", 0}, {"y", 4}, {"width", 8}, {"height", 12}});
}

std::optional<TypeName> TypeName::FromText(std::string_view text) {
    TypeName name;
    name.type = Type::Find(Text::Trim(std::string(text.substr(0, text.find(',')))));
    if (!name.type) name.unknown = text;
    return name;
}

}

#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Describe.h"
#include "engine/core/Math.h"
#include "engine/core/Object.h"

namespace Engine {

class Type;
using TypeGetter = const Type& (*)();

// The description of T, the same object at every call.
template <class T> const Type& TypeOf();
// The same for a type whose values are to be written or read. Others, of which only the name is known, don't compile.
template <class T> const Type& StoredTypeOf();

enum class TypeKind : std::uint8_t {
    Opaque, // can only be named, compared, made and copied
    Bool,
    Integer,
    Float,
    Text,
    Enumeration,
    Record,    // has fields
    List,      // std::vector, std::array
    Map,       // std::map, std::unordered_map
    Optional,  // std::optional: absent or a value
    Shared,    // std::shared_ptr: absent or a record, possibly of a derived type
    Reference, // Ref: an object, component or asset that somebody else owns
};

enum FieldMarks : unsigned {
    NotInJson = 1,
    ReadOnly = 2,
    OmitWhenAbsent = 4,
};

// One described member of a type.
struct Field {
    std::string name;
    std::string jsonName;
    TypeGetter type = nullptr;
    std::size_t offset = 0;
    unsigned marks = 0;

    void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
    const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

// A member with another name in JSON, or with marks; see DESCRIBE.
template <class T> struct NamedMember {
    const T& member;
    const char* jsonName;
    unsigned marks;
};
template <class T> NamedMember<T> Named(const T& member, const char* jsonName, unsigned marks = 0) {
    return {member, jsonName, marks};
}

template <class... Bases> struct BaseList {};

struct BaseType {
    TypeGetter type;
    void* (*upcast)(void*);
};

struct EnumerationValue {
    std::string name;
    std::int64_t value;
};
using EnumerationValues = std::vector<EnumerationValue>;

// An object as its own class sees it: the type, and the address from which its members are counted.
struct Described {
    const Type* type = nullptr;
    void* address = nullptr;
    bool isWhole = false; // false when the object's own class isn't described, so that it is seen as the declared one

    Described() = default;
    Described(const Type& type, void* address, bool isWhole = true) : type(&type), address(address), isWhole(isWhole) {}
    template <class T> Described(T* object); // may be null
    // The same for an object that may be of a generic class, which is known only to who expects it.
    template <class T> Described(T* object, const Type& expected);
};

// How readers that know a value only by its type work on it. Which functions are set depends on the kind.
struct TypeAccess {
    TypeGetter element = nullptr; // of a list, a map's values, an optional, a shared record or a reference
    TypeGetter key = nullptr;     // of a map

    std::size_t (*size)(const void* list) = nullptr;
    void* (*at)(void* list, std::size_t index) = nullptr;
    bool (*resize)(void* list, std::size_t size) = nullptr; // false when the length is fixed and differs

    void (*forEach)(const void* map, const std::function<void(const void* key, const void* value)>& visit) = nullptr;
    void* (*insert)(void* map, const void* key) = nullptr; // answers the place of the value
    void (*clear)(void* holder) = nullptr;                 // maps, optionals, shared records, references

    void* (*get)(const void* holder) = nullptr; // the held value or null
    void* (*emplace)(void* holder) = nullptr;   // makes and holds a new value, in an optional
    // Holds a record of this type, which may be one derived from the declared type; false when it isn't.
    bool (*share)(void* holder, const Type& type, std::shared_ptr<void> record) = nullptr;
    Described (*held)(const void* holder) = nullptr; // of a shared record; without a type when there is none

    // Types that are written as one text: they have ToText() and a static FromText(text) that answers an optional.
    std::string (*toText)(const void* value) = nullptr;
    bool (*fromText)(void* value, std::string_view text) = nullptr;

    Object* (*object)(const void* reference) = nullptr;
    bool (*refer)(void* reference, Object* object) = nullptr; // false when the object is of another type
};

// A way to make a value of a type from shared parts: parameters are std::shared_ptr<T>, named here by T.
struct Constructor {
    std::vector<const Type*> parameters;
    std::function<std::shared_ptr<void>(const std::vector<std::shared_ptr<void>>& arguments)> invoke;
};

// What the program knows about a type while it runs. One description serves templates, settings, JSON and services.
class Type {
public:
    // "Namespace.Outer.Name"; generic types end with ` and the number of their arguments.
    const std::string& FullName() const { return fullName; }
    const std::string& Name() const { return name; }
    const std::string& Namespace() const { return space; }

    TypeKind Kind() const { return kind; }
    std::size_t Size() const { return size; }
    bool IsSigned() const { return isSigned; }
    std::type_index Index() const { return index; }
    const TypeAccess& Access() const { return access; }
    const std::vector<const Type*>& GenericArguments() const { return genericArguments; }

    // The type's own fields in the order of their declaration; AllFields starts with those of the bases, and the
    // offsets fit the type itself.
    const std::vector<Field>& Fields() const { return fields; }
    const std::vector<Field>& AllFields() const;
    const Field* FindField(std::string_view name) const;

    const std::vector<BaseType>& Bases() const { return bases; }
    bool IsAssignableTo(const Type& other) const { return Upcast(nullptr, other).has_value(); }
    // The address of `object` as its base `other`; nothing when `other` is no base.
    std::optional<void*> Upcast(void* object, const Type& other) const {
        return CastUp(object, other) ? std::optional(object) : std::nullopt;
    }

    // Ascending by value.
    const EnumerationValues& Values() const { return values; }
    // For whole numbers and enumerations. A number that the type can't hold answers false and changes nothing.
    std::int64_t ReadInteger(const void* value) const;
    bool WriteInteger(void* value, std::int64_t number) const;
    // The same by its digits, which also tell the largest unsigned numbers.
    std::string IntegerText(const void* value) const;
    bool ReadIntegerText(void* value, std::string_view text) const;

    bool IsAbstract() const { return !create; }
    void Copy(void* to, const void* from) const { copy(to, from); }
    bool CanCopy() const { return copy; }
    // A new value that lives while it is held.
    std::shared_ptr<void> Make() const;
    // Gives a value its default again, if it can be made and assigned.
    void Reset(void* value) const {
        if (reset) reset(value);
    }
    // Readers call this when they have filled a record. A class that wants to know has a method OnAfterRead.
    void EndRead(void* record) const {
        if (afterRead) afterRead(record);
    }
    // A new scene component or asset; null for types that aren't objects.
    Object* MakeObject() const { return makeObject ? makeObject() : nullptr; }

    // Those that the class has declared; a class without any is made with its default constructor.
    const std::vector<Constructor>& Constructors() const { return constructors; }
    template <class T, class... Parameters> void AddConstructor() {
        static_assert(!std::is_base_of_v<Object, T>, "objects are made without arguments");
        if (index != typeid(T)) return; // a derived class hears what its base says, but is made in its own way
        constructors.push_back({{&TypeOf<Parameters>()...}, [](const std::vector<std::shared_ptr<void>>& arguments) {
                                    return [&]<std::size_t... I>(std::index_sequence<I...>)->std::shared_ptr<void> {
                                        return std::make_shared<T>(
                                            std::static_pointer_cast<Parameters>(arguments[I])...);
                                    }
                                    (std::index_sequence_for<Parameters...>());
                                }});
    }

    // Data that a class declares about itself, also found on the classes derived from it.
    template <class Attribute> const Attribute* FindAttribute() const {
        return static_cast<const Attribute*>(FindAttribute(typeid(Attribute)));
    }
    template <class Attribute> void AddAttribute(Attribute attribute) {
        attributes[typeid(Attribute)] = std::make_shared<Attribute>(std::move(attribute));
    }

    // Methods without arguments that templates and messages may name; those of the bases count too.
    using Method = std::function<void(Object*)>;
    Method FindMethod(std::string_view name) const;
    template <class T> void AddMethod(std::string name, void (T::*method)()) {
        methods[std::move(name)] = [method](Object* object) {
            if (auto* target = dynamic_cast<T*>(object)) (target->*method)();
        };
    }

    // Looks among the described types, by full name first, then by the name alone; null when unknown.
    static const Type* Find(std::string_view name);
    // The description of an object's real type; null when it was never described.
    static const Type* Of(const std::type_info& info);
    static const Type* Of(const Object& object) { return Of(typeid(object)); }
    static const std::vector<const Type*>& All();

    void AddField(Field field) { fields.push_back(std::move(field)); }
    // The names as DESCRIBE lists them, and where each member lies.
    void AddFields(std::string_view names, std::initializer_list<Field> places);
    void AddBase(BaseType base) { bases.push_back(base); }

    bool operator==(const Type& other) const { return this == &other; }

private:
    template <class T> friend const Type& BuildTypeOf();
    template <class T> static Type Build();
    explicit Type(std::string_view signature, std::type_index index);
    const void* FindAttribute(std::type_index attribute) const;
    bool CastUp(void*& object, const Type& other) const;

    std::string fullName, name, space;
    std::type_index index;
    TypeKind kind = TypeKind::Opaque;
    bool isSigned = false;
    std::size_t size = 0;
    TypeAccess access;
    std::vector<const Type*> genericArguments;
    std::vector<Field> fields;
    mutable std::vector<Field> allFields;
    std::vector<BaseType> bases;
    EnumerationValues values;
    std::map<std::string, Method, std::less<>> methods;
    std::vector<Constructor> constructors;
    std::unordered_map<std::type_index, std::shared_ptr<const void>> attributes;
    void* (*create)() = nullptr;
    void (*destroy)(void*) = nullptr;
    void (*reset)(void*) = nullptr;
    void (*copy)(void*, const void*) = nullptr;
    void (*afterRead)(void*) = nullptr;
    Object* (*makeObject)() = nullptr;
};

// Puts a type into the list that Type::Find searches; DESCRIBE makes one.
struct TypeRegistration {
    explicit TypeRegistration(TypeGetter type);
};

// Makes the description of T at its first call.
template <class T> const Type& BuildTypeOf();

// Works out what an enumerator stands for, when declared as in the enumeration itself: without a value it is one more
// than the one before.
class Enumerator {
public:
    Enumerator() : Enumerator(made.empty() ? 0 : made.back() + 1) {}
    Enumerator(std::int64_t value) : value(value) { made.push_back(value); }
    Enumerator(const Enumerator& other) : Enumerator(other.value) {}
    operator std::int64_t() const { return value; }
    // The values of all that were made since the last call.
    static std::vector<std::int64_t> TakeAll() { return std::exchange(made, {}); }

private:
    static inline thread_local std::vector<std::int64_t> made;
    std::int64_t value;
};

// The values of an enumeration, by the names in a list such as "North = 1, South".
EnumerationValues NamedValues(std::string_view names, const std::vector<std::int64_t>& values);
template <class T> EnumerationValues NamedValues(std::string_view names, std::initializer_list<T> values) {
    std::vector<std::int64_t> numbers;
    for (T value : values) numbers.push_back(static_cast<std::int64_t>(value));
    return NamedValues(names, numbers);
}

// Reaches the private description of a class.
struct DescriptionAccess {
    // Also true for a class that only inherits a description, and so is known as its base.
    template <class T> static constexpr bool IsDescribed = requires { typename T::DescribedType; };
    template <class T> static consteval bool IsDescribedItself() {
        if constexpr (IsDescribed<T>)
            return std::is_same_v<typename T::DescribedType, T>;
        else
            return false;
    }
    template <class T> static consteval bool HasOwnFile() {
        if constexpr (requires { typename T::DescribedInFile; })
            return std::is_same_v<typename T::DescribedInFile, T>;
        else
            return false;
    }

    template <class T> static const Type& Get() { return T::DescribedAs(); }
    template <class T> static void Describe(Type& type) {
        if constexpr (!IsDescribedItself<T>()) {
            AddBases<T>(type, BaseList<typename T::DescribedType>());
        } else {
            AddBases<T>(type, typename T::DescribedBases());
            // Any address will do to learn where the members lie.
            const T* probe = reinterpret_cast<const T*>(std::uintptr_t(0x10000));
            probe->DescribeMembers([&](std::string_view names, const auto&... members) {
                type.AddFields(names, {PlaceOf(probe, members)...});
            });
        }
        if constexpr (requires { T::DescribeAttributes(type); }) T::DescribeAttributes(type);
    }

private:
    template <class T, class... Bases> static void AddBases(Type& type, BaseList<Bases...>) {
        (type.AddBase(
             {&TypeOf<Bases>, [](void* object) -> void* { return static_cast<Bases*>(static_cast<T*>(object)); }}),
            ...);
    }
    template <class Member> static Field PlaceOf(const void* owner, const Member& member) {
        return {{}, {}, &StoredTypeOf<Member>, Distance(owner, std::addressof(member))};
    }
    template <class Member> static Field PlaceOf(const void* owner, const NamedMember<Member>& named) {
        return {{}, named.jsonName, &TypeOf<Member>, Distance(owner, std::addressof(named.member)), named.marks};
    }
    static std::size_t Distance(const void* from, const void* to) {
        return reinterpret_cast<std::uintptr_t>(to) - reinterpret_cast<std::uintptr_t>(from);
    }
};

// The name of a described enumeration's value; its number when it has none.
template <class Enumeration> std::string NameOf(Enumeration value) {
    for (const auto& [name, each] : TypeOf<Enumeration>().Values())
        if (each == static_cast<std::int64_t>(value)) return name;
    return std::to_string(static_cast<std::int64_t>(value));
}

// Fields of types that can't hold a description themselves.
template <class T> struct OutsideDescription {};
template <> struct OutsideDescription<Vector2> { static void Describe(Type& type); };
template <> struct OutsideDescription<Vector3> { static void Describe(Type& type); };
template <> struct OutsideDescription<Vector4> { static void Describe(Type& type); };
template <> struct OutsideDescription<Quaternion> { static void Describe(Type& type); };
template <> struct OutsideDescription<Color> { static void Describe(Type& type); };
template <> struct OutsideDescription<Color32> { static void Describe(Type& type); };
template <> struct OutsideDescription<Rect> { static void Describe(Type& type); };

// A described class by its name, for settings that choose one.
class TypeName {
public:
    TypeName() = default;
    TypeName(const Type& type) : type(&type) {}

    // Null until one is named, and for a class that the program doesn't know; that one keeps its name.
    const Type* Get() const { return type; }
    std::string ToText() const { return type ? type->FullName() : unknown; }
    // The name of the class's module may follow it after a comma.
    static std::optional<TypeName> FromText(std::string_view text);
    bool operator==(const TypeName&) const = default;

private:
    const Type* type = nullptr;
    std::string unknown;
};

}

#include "engine/core/TypeBuild.h"

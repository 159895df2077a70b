// How descriptions are made from C++ types; included by Type.h.
#pragma once

namespace Engine {

namespace Building {

template <class T, template <class...> class Template> inline constexpr bool Is = false;
template <template <class...> class Template, class... Arguments>
inline constexpr bool Is<Template<Arguments...>, Template> = true;

template <class T> inline constexpr bool IsArray = false;
template <class T, std::size_t Size> inline constexpr bool IsArray<std::array<T, Size>> = true;

template <class T> void DescribeList(TypeAccess& access) {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "its elements have no address; use a list of char");
    access.element = &TypeOf<typename T::value_type>;
    access.size = [](const void* list) { return static_cast<const T*>(list)->size(); };
    access.at = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
    access.resize = [](void* list, std::size_t size) {
        if constexpr (IsArray<T>) {
            return size == static_cast<T*>(list)->size();
        } else {
            static_cast<T*>(list)->resize(size);
            return true;
        }
    };
}

template <class T> void DescribeMap(TypeAccess& access) {
    access.key = &TypeOf<typename T::key_type>;
    access.element = &TypeOf<typename T::mapped_type>;
    access.size = [](const void* map) { return static_cast<const T*>(map)->size(); };
    access.clear = [](void* map) { static_cast<T*>(map)->clear(); };
    access.forEach = [](const void* map, const std::function<void(const void*, const void*)>& visit) {
        for (const auto& [key, value] : *static_cast<const T*>(map)) visit(&key, &value);
    };
    access.insert = [](void* map, const void* key) -> void* {
        return &(*static_cast<T*>(map))[*static_cast<const typename T::key_type*>(key)];
    };
}

template <class T> void DescribeOptional(TypeAccess& access) {
    using Value = typename T::value_type;
    static_assert(std::is_copy_assignable_v<Value>, "readers copy it");
    access.element = &TypeOf<Value>;
    access.clear = [](void* holder) { static_cast<T*>(holder)->reset(); };
    access.get = [](const void* holder) -> void* {
        auto& value = *static_cast<const T*>(holder);
        return value ? const_cast<Value*>(&*value) : nullptr;
    };
    access.emplace = [](void* holder) -> void* { return &static_cast<T*>(holder)->emplace(); };
}

template <class T> void DescribeShared(TypeAccess& access) {
    using Record = std::remove_const_t<typename T::element_type>;
    access.element = &TypeOf<Record>;
    access.clear = [](void* holder) { static_cast<T*>(holder)->reset(); };
    access.get = [](const void* holder) -> void* { return const_cast<Record*>(static_cast<const T*>(holder)->get()); };
    access.share = [](void* holder, const Type& type, std::shared_ptr<void> record) {
        auto base = record ? type.Upcast(record.get(), TypeOf<Record>()) : std::nullopt;
        if (base) *static_cast<T*>(holder) = T(std::move(record), static_cast<Record*>(*base));
        return base.has_value();
    };
    access.held = [](const void* holder) { return Described(static_cast<const T*>(holder)->get()); };
}

template <class Target> void DescribeReference(TypeAccess& access) {
    access.element = &TypeOf<Target>;
    access.clear = [](void* holder) { *static_cast<Ref<Target>*>(holder) = {}; };
    access.object = [](const void* holder) -> Object* {
        Target* target = static_cast<const Ref<Target>*>(holder)->Get();
        if constexpr (std::is_convertible_v<Target*, Object*>)
            return target;
        else
            return dynamic_cast<Object*>(target);
    };
    access.refer = [](void* holder, Object* object) {
        Target* target = dynamic_cast<Target*>(object);
        *static_cast<Ref<Target>*>(holder) = target;
        return target || !object;
    };
}

template <class T> inline constexpr bool IsReference = false;
template <class Target> inline constexpr bool IsReference<Ref<Target>> = true;
template <class T> struct TargetOf;
template <class Target> struct TargetOf<Ref<Target>> { using Type = Target; };

template <class T> inline constexpr bool HasText = requires(const T& value) {
    std::string(value.ToText());
    T::FromText(std::string_view());
};

template <class T> consteval bool CanBeStored() {
    if constexpr (Is<T, std::vector> || Is<T, std::optional> || IsArray<T>)
        return CanBeStored<typename T::value_type>();
    else if constexpr (Is<T, std::map> || Is<T, std::unordered_map>)
        return CanBeStored<typename T::key_type>() && CanBeStored<typename T::mapped_type>();
    else if constexpr (Is<T, std::shared_ptr>) // behind an interface there may be a described class
        return std::is_polymorphic_v<typename T::element_type> ||
            CanBeStored<std::remove_const_t<typename T::element_type>>();
    else
        return std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> || HasText<T> ||
            IsReference<T> || DescriptionAccess::IsDescribedItself<T>() || requires(Type & type) {
            OutsideDescription<T>::Describe(type);
        };
}

template <class T> constexpr std::string_view Signature() { return __PRETTY_FUNCTION__; }

template <class T> struct Arguments {
    static void Add(std::vector<const Type*>&) {}
};
template <template <class...> class Template, class... Generic> struct Arguments<Template<Generic...>> {
    static void Add(std::vector<const Type*>& list) {
        // Only a program's own generic types name their arguments; the standard library's bring allocators and the
        // like.
        if constexpr (DescriptionAccess::IsDescribed<Template<Generic...>>) (list.push_back(&TypeOf<Generic>()), ...);
    }
};

}

template <class T> Type Type::Build() {
    using namespace Building;
    Type type(Signature<T>(), typeid(T));
    Arguments<T>::Add(type.genericArguments);
    if constexpr (!std::is_void_v<T>) {
        type.size = sizeof(T);
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            type.create = []() -> void* { return new T(); };
            type.destroy = [](void* value) { delete static_cast<T*>(value); };
            if constexpr (std::is_assignable_v<T&, T>) type.reset = [](void* value) { *static_cast<T*>(value) = T(); };
            if constexpr (std::is_base_of_v<Object, T>) type.makeObject = []() -> Object* { return new T(); };
        }
        if constexpr (std::is_copy_assignable_v<T>)
            type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }

    if constexpr (requires(T & record) { record.OnAfterRead(); })
        type.afterRead = [](void* record) { static_cast<T*>(record)->OnAfterRead(); };
    if constexpr (HasText<T>) {
        type.access.toText = [](const void* value) -> std::string { return static_cast<const T*>(value)->ToText(); };
        type.access.fromText = [](void* value, std::string_view text) {
            auto read = T::FromText(text);
            if (read) *static_cast<T*>(value) = *read;
            return read.has_value();
        };
    }

    if constexpr (std::is_same_v<T, bool>) {
        type.kind = TypeKind::Bool;
    } else if constexpr (std::is_integral_v<T>) {
        type.kind = TypeKind::Integer;
        type.isSigned = std::is_signed_v<T>;
    } else if constexpr (std::is_floating_point_v<T>) {
        type.kind = TypeKind::Float;
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.kind = TypeKind::Text;
    } else if constexpr (std::is_enum_v<T>) {
        type.kind = TypeKind::Enumeration;
        type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
        if constexpr (requires { DescribeEnumeration(static_cast<T*>(nullptr)); })
            type.values = DescribeEnumeration(static_cast<T*>(nullptr));
    } else if constexpr (Is<T, std::vector> || IsArray<T>) {
        type.kind = TypeKind::List;
        DescribeList<T>(type.access);
    } else if constexpr (Is<T, std::map> || Is<T, std::unordered_map>) {
        type.kind = TypeKind::Map;
        DescribeMap<T>(type.access);
    } else if constexpr (Is<T, std::optional>) {
        type.kind = TypeKind::Optional;
        DescribeOptional<T>(type.access);
    } else if constexpr (Is<T, std::shared_ptr>) {
        type.kind = TypeKind::Shared;
        DescribeShared<T>(type.access);
    } else if constexpr (IsReference<T>) {
        type.kind = TypeKind::Reference;
        DescribeReference<typename TargetOf<T>::Type>(type.access);
    } else if constexpr (requires { OutsideDescription<T>::Describe(type); }) {
        type.kind = TypeKind::Record;
        OutsideDescription<T>::Describe(type);
    } else if constexpr (DescriptionAccess::IsDescribed<T>) {
        type.kind = TypeKind::Record;
        DescriptionAccess::Describe<T>(type);
    }
    return type;
}

template <class T> const Type& BuildTypeOf() {
    static const Type type = Type::Build<T>();
    return type;
}

template <class T> const Type& TypeOf() {
    if constexpr (DescriptionAccess::HasOwnFile<T>())
        return DescriptionAccess::Get<T>();
    else
        return BuildTypeOf<T>();
}

template <class T> const Type& StoredTypeOf() {
    static_assert(Building::CanBeStored<T>(), "this can't be stored: use a described record, or a list for a set");
    return TypeOf<T>();
}

template <class T> Described::Described(T* object) {
    if (!object) return;
    using Declared = std::remove_const_t<T>;
    auto* changeable = const_cast<Declared*>(object);
    type = &TypeOf<Declared>();
    address = changeable;
    isWhole = true;
    if constexpr (std::is_polymorphic_v<T>)
        if (typeid(*object) != typeid(T)) {
            const Type* own = Type::Of(typeid(*object));
            if (own) {
                type = own;
                address = dynamic_cast<void*>(changeable);
            }
            isWhole = own;
        }
}

template <class T> Described::Described(T* object, const Type& expected) : Described(object) {
    if (typeid(*object) == expected.Index())
        *this = {expected, dynamic_cast<void*>(const_cast<std::remove_const_t<T>*>(object))};
}

}

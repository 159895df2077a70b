// DESCRIBE(Lantern, Engine::Component, hook, brightness) inside a class lists its members once, for every reader of
// descriptions. Several bases stand in brackets, "no base" is (). A member that wants another name in JSON or marks is
// written Engine::Named(member, "json_name", Engine::OmitWhenAbsent). It ends the class: what follows it is private.
// DESCRIBED(Lantern) stands in the class's .cpp, in its namespace: there the description is made and registered.
// Without it the program doesn't link, for want of Lantern::typeRegistration. Class templates are described by
// DESCRIBE_GENERIC alone; they have no file of their own and can't be found by name.
// ENUMERATION(Street, North = 1, South) is an enum class whose values are known by their names, too. For one inside a
// class DESCRIBE_ENUM(Town::Street, North, South) stands behind that.
#pragma once

// "A" and "(A, B)" become A and A, B.
#define ENGINE_BASES(x) ENGINE_JOIN(ENGINE_BASES_, ENGINE_IS_BRACKETED(ENGINE_BRACKET_PROBE x))(x)
#define ENGINE_BASES_0(base) base
#define ENGINE_BASES_1(bases) ENGINE_UNBRACKET bases
#define ENGINE_UNBRACKET(...) __VA_ARGS__
#define ENGINE_IS_BRACKETED(...) ENGINE_SECOND(__VA_ARGS__, 0, )
#define ENGINE_BRACKET_PROBE(...) ~, 1
#define ENGINE_SECOND(first, second, ...) second
#define ENGINE_JOIN(a, b) ENGINE_JOIN_STEP(a, b)
#define ENGINE_JOIN_STEP(a, b) a##b

#define DESCRIBE_GENERIC(Class, bases, ...)                                                                            \
private:                                                                                                               \
    friend struct ::Engine::DescriptionAccess;                                                                         \
    using DescribedType = Class;                                                                                       \
    using DescribedBases = ::Engine::BaseList<ENGINE_BASES(bases)>;                                                    \
    template <class Visitor> void DescribeMembers(const Visitor& visitDescribedMembers) const {                        \
        visitDescribedMembers(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);                                                \
    }

#define DESCRIBE(Class, bases, ...)                                                                                    \
    DESCRIBE_GENERIC(Class, bases __VA_OPT__(, ) __VA_ARGS__)                                                          \
    using DescribedInFile = Class;                                                                                     \
    static const ::Engine::Type& DescribedAs();                                                                        \
    static const ::Engine::TypeRegistration typeRegistration;                                                          \
    [[gnu::used]] static inline const ::Engine::TypeRegistration* const neededRegistration = &typeRegistration;

#define DESCRIBED(Class)                                                                                               \
    const ::Engine::Type& Class::DescribedAs() { return ::Engine::BuildTypeOf<Class>(); }                              \
    const ::Engine::TypeRegistration Class::typeRegistration{&Class::DescribedAs};

#define ENUMERATION(Enumeration, ...)                                                                                  \
    enum class Enumeration { __VA_ARGS__ };                                                                            \
    inline ::Engine::EnumerationValues DescribeEnumeration(Enumeration*) {                                             \
        [[maybe_unused]] ::Engine::Enumerator __VA_ARGS__;                                                             \
        return ::Engine::NamedValues(#__VA_ARGS__, ::Engine::Enumerator::TakeAll());                                   \
    }

#define DESCRIBE_ENUM(Enumeration, ...)                                                                                \
    inline ::Engine::EnumerationValues DescribeEnumeration(Enumeration*) {                                             \
        using enum Enumeration;                                                                                        \
        return ::Engine::NamedValues<Enumeration>(#__VA_ARGS__, {__VA_ARGS__});                                        \
    }

// DESCRIBE(Lantern, Engine::Component, hook, brightness) inside a class lists its members once, for every reader of
// descriptions. Several bases stand in brackets, "no base" is (). A member that wants another name in JSON or marks is
// written (member, "json_name", Engine::OmitWhenAbsent).
// DESCRIBE_ENUM(Street, North, South) stands after an enumeration, in its namespace.
#pragma once

#define ENGINE_BRACKETS ()
#define ENGINE_EXPAND(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_FOR_EACH(macro, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_FOR_EACH_STEP(macro, __VA_ARGS__)))
#define ENGINE_FOR_EACH_STEP(macro, first, ...)                                                                        \
    macro(first) __VA_OPT__(ENGINE_FOR_EACH_AGAIN ENGINE_BRACKETS(macro, __VA_ARGS__))
#define ENGINE_FOR_EACH_AGAIN() ENGINE_FOR_EACH_STEP

#define ENGINE_SECOND(first, second, ...) second
#define ENGINE_IS_BRACKETED(x) ENGINE_IS_BRACKETED_STEP(ENGINE_BRACKET_PROBE x)
#define ENGINE_IS_BRACKETED_STEP(...) ENGINE_SECOND(__VA_ARGS__, 0, )
#define ENGINE_BRACKET_PROBE(...) ~, 1
#define ENGINE_JOIN(a, b) ENGINE_JOIN_STEP(a, b)
#define ENGINE_JOIN_STEP(a, b) a##b
#define ENGINE_UNBRACKET(...) __VA_ARGS__

#define ENGINE_FIELD(x) ENGINE_JOIN(ENGINE_FIELD_, ENGINE_IS_BRACKETED(x))(x)
#define ENGINE_FIELD_0(member) ENGINE_ADD_FIELD(member, #member, 0)
#define ENGINE_FIELD_1(x) ENGINE_FIELD_NAMED x
#define ENGINE_FIELD_NAMED(member, ...) ENGINE_ADD_FIELD(member, __VA_ARGS__ __VA_OPT__(, ) 0)
#define ENGINE_ADD_FIELD(member, jsonName, ...)                                                                        \
    type.AddField({#member, jsonName, &::Engine::TypeOf<std::remove_cv_t<decltype(DescribedType::member)>>,            \
        offsetof(DescribedType, member), (0u __VA_OPT__(| ENGINE_MARKS(__VA_ARGS__)))});
#define ENGINE_MARKS(first, ...) static_cast<unsigned>(first)

#define ENGINE_BASES(x) ENGINE_JOIN(ENGINE_BASES_, ENGINE_IS_BRACKETED(x))(x)
#define ENGINE_BASES_0(base) type.AddBase<DescribedType, base>();
#define ENGINE_BASES_1(x) ENGINE_FOR_EACH_BASE x
#define ENGINE_FOR_EACH_BASE(...) __VA_OPT__(ENGINE_BASE_STEP(__VA_ARGS__))
#define ENGINE_BASE_STEP(first, ...)                                                                                   \
    type.AddBase<DescribedType, first>();                                                                              \
    __VA_OPT__(ENGINE_BASE_STEP2(__VA_ARGS__))
#define ENGINE_BASE_STEP2(first, ...)                                                                                  \
    type.AddBase<DescribedType, first>();                                                                              \
    __VA_OPT__(ENGINE_BASE_STEP3(__VA_ARGS__))
#define ENGINE_BASE_STEP3(first, ...)                                                                                  \
    type.AddBase<DescribedType, first>();                                                                              \
    __VA_OPT__(ENGINE_BASE_STEP4(__VA_ARGS__))
#define ENGINE_BASE_STEP4(first) type.AddBase<DescribedType, first>();

#define DESCRIBE(Class, bases, ...)                                                                                    \
    friend struct ::Engine::DescriptionAccess;                                                                         \
    using DescribedType = Class;                                                                                       \
    static void DescribeType([[maybe_unused]] ::Engine::Type& type) {                                                  \
        ENGINE_BASES(bases)                                                                                            \
        ENGINE_FOR_EACH(ENGINE_FIELD, __VA_ARGS__)                                                                     \
    }                                                                                                                  \
    static inline const ::Engine::TypeRegistration typeRegistration{&::Engine::TypeOf<Class>};

#define ENGINE_ENUM_VALUE(x) {#x, static_cast<std::int64_t>(DescribedEnumeration::x)},
#define DESCRIBE_ENUM(Enumeration, ...)                                                                                \
    inline ::Engine::EnumerationValues DescribeEnumeration(Enumeration*) {                                             \
        using DescribedEnumeration = Enumeration;                                                                      \
        return {ENGINE_FOR_EACH(ENGINE_ENUM_VALUE, __VA_ARGS__)};                                                      \
    }

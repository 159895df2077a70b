#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Encoding.h"

// The phone's Java side, played by this program. Classes are tables of static methods; whoever calls them sees no
// difference to the phone.
namespace Phone {

class JavaProxy;

// What travels between the game and the phone.
using JavaValue = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, std::string, Engine::Bytes,
    std::vector<std::int32_t>, std::vector<std::string>, std::shared_ptr<JavaProxy>>;
using JavaValues = std::vector<JavaValue>;

// An object of the game that the phone may call back, as often as it likes.
class JavaProxy {
public:
    using Handler = std::function<JavaValue(const std::string& method, const JavaValues& arguments)>;
    JavaProxy(std::string interfaceName, Handler handler)
        : interfaceName(std::move(interfaceName)), handler(std::move(handler)) {}
    const std::string& InterfaceName() const { return interfaceName; }
    JavaValue Call(const std::string& method, const JavaValues& arguments) const { return handler(method, arguments); }

private:
    std::string interfaceName;
    Handler handler;
};

// A handle on a class by its full name.
class JavaClass {
public:
    explicit JavaClass(std::string name) : name(std::move(name)) {}
    const std::string& Name() const { return name; }

    // Chooses the method by its name, the number of arguments and their types. An unknown one is logged and answers
    // nothing.
    JavaValue CallStatic(const std::string& method, const JavaValues& arguments = {}) const;
    // The answer as a type; false, 0 or an empty text when it is another or missing.
    template <class T> T CallStatic(const std::string& method, const JavaValues& arguments = {}) const {
        JavaValue answer = CallStatic(method, arguments);
        T* value = std::get_if<T>(&answer);
        return value ? std::move(*value) : T();
    }
    JavaValue StaticField(const std::string& field) const;

private:
    std::string name;
};

namespace Java {

// Threads other than the main one attach before they call; pairs may be nested.
void AttachThread();
void DetachThread();
bool IsAttached();

using Method = std::function<bool(const JavaValues& arguments, JavaValue& answer)>;
// The newest method that fits the arguments answers, so a test may put its own in front.
void AddMethod(const std::string& className, const std::string& method, Method implementation);
void SetField(const std::string& className, const std::string& field, JavaValue value);

template <class T> bool Unbox(const JavaValue& value, T& target) {
    // An absent object is as good as an empty one.
    if (std::holds_alternative<std::monostate>(value) && !std::is_arithmetic_v<T>) {
        target = T();
        return true;
    }
    const T* held = std::get_if<T>(&value);
    if (held) target = *held;
    return held;
}

// Makes a function callable with travelling values; the call answers false when they don't fit its parameters.
template <class Result, class... Parameters> Method Boxed(std::function<Result(Parameters...)> function) {
    return [function](const JavaValues& arguments, [[maybe_unused]] JavaValue& answer) {
        if (arguments.size() != sizeof...(Parameters)) return false;
        std::tuple<std::decay_t<Parameters>...> unboxed;
        bool fits = [&]<std::size_t... I>(std::index_sequence<I...>) {
            return (Unbox(arguments[I], std::get<I>(unboxed)) && ...);
        }
        (std::index_sequence_for<Parameters...>());
        if (!fits) return false;
        if constexpr (std::is_void_v<Result>)
            std::apply(function, unboxed);
        else
            answer = std::apply(function, unboxed);
        return true;
    };
}

// Offers a function as a static method; its parameters are the method's.
template <class Function> void Offer(const std::string& className, const std::string& method, Function function) {
    AddMethod(className, method, Boxed(std::function(std::move(function))));
}

// Fills the tables before the program starts: static const Registration methods([] { Offer(...); });
struct Registration {
    template <class Register> explicit Registration(Register add) { add(); }
};

}

}

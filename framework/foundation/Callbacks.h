#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Json.h"
#include "phone/Java.h"

namespace Halvex {

// Takes a function's value as JSON.
template <class T> std::function<void(std::string)> ReadsJson(std::function<void(T)> callback) {
    if (!callback) return {};
    return [callback](const std::string& text) { callback(Engine::Json::Read<T>(text)); };
}

}

// Functions that the phone calls back, on its own thread. An empty function is never called.
namespace Halvex::Android {

using Proxy = std::shared_ptr<Phone::JavaProxy>;
inline const std::string CallbacksPackage = "org.halvex.foundation.callbacks.";
// The Java interface for functions of so many values.
template <class... Values> std::string CallbackInterface() {
    return CallbacksPackage + "AndroidCallbackProxy" + std::to_string(sizeof...(Values));
}

template <class... Values> Phone::JavaProxy::Handler OnComplete(std::function<void(Values...)> callback) {
    return [boxed = Phone::Java::Boxed(std::move(callback))](
               const std::string& method, const Phone::JavaValues& arguments) {
        Phone::JavaValue nothing;
        if (method == "onComplete") boxed(arguments, nothing);
        return nothing;
    };
}

template <class... Values> Proxy AndroidCallbackProxy(
    std::function<void(Values...)> callback, std::string interfaceName = CallbackInterface<Values...>()) {
    return std::make_shared<Phone::JavaProxy>(
        std::move(interfaceName), OnComplete(std::function<void(Values...)>([callback](Values... values) {
            if (callback) callback(values...);
        })));
}

// A callback that hands itself to its function too, with something that it carries along.
template <class TAttachment, class... Values> class AndroidHandlerProxy : public Phone::JavaProxy {
public:
    using AndroidHandlerDelegate = std::function<void(const AndroidHandlerProxy&, Values...)>;
    AndroidHandlerProxy(AndroidHandlerDelegate handler, TAttachment attachment,
        std::string interfaceName = CallbackInterface<Values...>())
        : JavaProxy(
              std::move(interfaceName), OnComplete(std::function<void(Values...)>([this, handler](Values... values) {
                  if (handler) handler(*this, values...);
              }))),
          Attachment(std::move(attachment)) {}
    AndroidHandlerProxy(const AndroidHandlerProxy&) = delete;
    const TAttachment Attachment;
};

inline Proxy VoidCallback(std::function<void()> callback) {
    return AndroidCallbackProxy(std::move(callback), CallbacksPackage + "EngineVoidCallback");
}
inline Proxy BooleanCallback(std::function<void(bool)> callback) {
    return AndroidCallbackProxy(std::move(callback), CallbacksPackage + "EngineBooleanCallback");
}
inline Proxy Int32Callback(std::function<void(int)> callback) {
    return AndroidCallbackProxy(std::move(callback), CallbacksPackage + "EngineInt32Callback");
}
inline Proxy StringCallback(std::function<void(std::string)> callback) {
    return AndroidCallbackProxy(std::move(callback), CallbacksPackage + "EngineStringCallback");
}
template <class T> Proxy JsonCallback(std::function<void(T)> callback) {
    return AndroidCallbackProxy(ReadsJson(std::move(callback)), CallbacksPackage + "EngineJsonCallback");
}

}

// Callbacks for plain native code, which gets a handle and a function to call with it.
namespace Halvex::Native {

namespace Building {

// The callbacks that native code may still call, by handle. Take answers nothing for one that has ended.
void* Keep(std::any callback, bool isTransient);
std::any Take(void* handle);
void Release(void* handle);

}

template <class... Values> struct CallbackRecord {
    void* ptr;
    void (*callback)(void* ptr, Values... values);
    // For a function that needs no object.
    static CallbackRecord ForStaticMethod(void (*function)(void*, Values...)) { return {nullptr, function}; }
};

// A function that native code can call: once when it is transient, else until this object ends.
template <class... Values> class CallbackWrapper {
public:
    explicit CallbackWrapper(std::function<void(Values...)> function, bool isTransient = true)
        : function(std::make_shared<std::function<void(Values...)>>(std::move(function))), isTransient(isTransient) {}
    CallbackWrapper(const CallbackWrapper&) = delete;
    CallbackWrapper& operator=(const CallbackWrapper&) = delete;
    ~CallbackWrapper() {
        if (!isTransient) Building::Release(handle);
    }

    CallbackRecord<Values...> GetCallback() {
        if (!handle) handle = Building::Keep(function, isTransient);
        return {handle, &Invoke};
    }

private:
    using Function = std::shared_ptr<std::function<void(Values...)>>;
    static void Invoke(void* ptr, Values... values) {
        std::any kept = Building::Take(ptr);
        auto* function = std::any_cast<Function>(&kept);
        if (!function) return Building::Release(ptr); // it has ended, or takes other values
        if (**function) (**function)(values...);
    }
    Function function;
    bool isTransient;
    void* handle = nullptr;
};

template <class T> class JsonCallbackWrapper : public CallbackWrapper<const char*> {
public:
    explicit JsonCallbackWrapper(std::function<void(T)> function, bool isTransient = true)
        : CallbackWrapper(
              [read = ReadsJson(std::move(function))](const char* text) {
                  if (read) read(text ? text : "");
              },
              isTransient) {}
};

}

#pragma once

#include "engine/core/Type.h"
#include "framework/general/scheduling/ThreadDispatcher.h"
#include "phone/Plugin.h"

namespace Modules::General {

// The static class of the phone's plug-in that bears T's name. Calls may come from any thread.
template <class T> class ZkAndroidJavaSingletone {
public:
    // Gives the class another name than T's. This must come before the first call.
    static void RegisterClassName(std::string name) { className = std::move(name); }

    static const Phone::JavaClass& Instance() {
        static const Phone::JavaClass instance(
            Phone::Plugin::ClassName(className.empty() ? Engine::TypeOf<T>().Name() : className));
        return instance;
    }

    // Answers false, 0 or an empty text when the phone has no answer.
    template <class Result = void, class... Arguments>
    static Result CallStatic(const std::string& method, const Arguments&... arguments) {
        Phone::JavaValues boxed{Phone::JavaValue(arguments)...};
        if constexpr (std::is_void_v<Result>) {
            ThreadDispatcher::CheckThreadAttach([&] { Instance().CallStatic(method, boxed); });
        } else {
            Result result{};
            ThreadDispatcher::CheckThreadAttach(
                [&] { result = Instance().template CallStatic<Result>(method, boxed); });
            return result;
        }
    }

private:
    static inline std::string className;
};

// The plug-in's class of small helpers.
namespace Utilities {
class Utilities {};
}

}

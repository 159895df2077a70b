#pragma once

#include <string>

#include "engine/assets/Resources.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General {

// Settings that exist once: the resource that bears the class's name, or the class's default values when there is none.
template <class T> class ScriptableSingleton : public Engine::Asset {
public:
    static const std::string& FileName() { return Engine::TypeOf<T>().Name(); }

    static Engine::Ref<T> Instance() {
        if (!DoesInstanceExist()) {
            CustomDebug::LogWarning("No instance of " + FileName() + " found, using default values");
            instance = Engine::Make<T>();
        }
        return instance;
    }

    // Looks for the resource, but never makes default values.
    static bool DoesInstanceExist() {
        if (!instance) instance = Engine::Resources::Find<T>(FileName());
        return static_cast<bool>(instance);
    }

private:
    static inline Engine::Ref<T> instance;

    DESCRIBE_GENERIC(ScriptableSingleton, Engine::Asset)
};

// Settings that exist once and must be there: the resource that bears the class's name, or nothing.
template <class T> class SerializedScriptableSingleton : public Engine::Asset {
public:
    static Engine::Ref<T> Instance() {
        if (!instance) instance = Engine::Resources::Find<T>(Engine::TypeOf<T>().Name());
        return instance;
    }

private:
    static inline Engine::Ref<T> instance;

    DESCRIBE_GENERIC(SerializedScriptableSingleton, Engine::Asset)
};

}

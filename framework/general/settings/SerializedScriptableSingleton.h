#pragma once

#include "engine/assets/Resources.h"

namespace Modules::General {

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

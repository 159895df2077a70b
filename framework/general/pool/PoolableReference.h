#pragma once

#include "engine/core/Log.h"
#include "framework/general/pool/PoolableObjectInfo.h"

namespace Modules::General {

// A component of a pooled object, forgotten as soon as the object goes back to its pool.
template <class T> class PoolableReference {
public:
    PoolableReference() = default;
    explicit PoolableReference(Ref<T> value) { Set(value); }

    // A component of any other object stays until that is destroyed, which is an error unless it is allowed.
    void Set(Ref<T> value, bool allowNonPoolable = false) {
        component = value;
        info = value ? value->template GetComponent<PoolableObjectInfo>() : Ref<PoolableObjectInfo>();
        handOutCount = info ? info->HandOutCount() : 0;
        if (value && !info && !allowNonPoolable) Engine::Log::Error("Object for PoolableReference must be poolable");
    }
    void Reset() { Set({}); }
    Ref<T> Get() {
        if (info && (info->IsInPool() || info->HandOutCount() != handOutCount)) Reset();
        return component ? component : Ref<T>();
    }

private:
    Ref<T> component;
    Ref<PoolableObjectInfo> info;
    int handOutCount = 0;
};

}

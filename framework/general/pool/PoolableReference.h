#pragma once

#include "framework/general/pool/PoolableObjectInfo.h"

namespace Modules::General {

// A component of a pooled object, forgotten as soon as the object goes back to its pool.
template <class T> class PoolableReference {
public:
    PoolableReference() = default;
    explicit PoolableReference(Ref<T> value) { Set(value); }

    void Set(Ref<T> value) {
        component = value;
        info = value ? value->template GetComponent<PoolableObjectInfo>() : Ref<PoolableObjectInfo>();
        handOutCount = info ? info->HandOutCount() : 0;
    }
    Ref<T> Get() {
        if (info && (info->IsInPool() || info->HandOutCount() != handOutCount)) Set({});
        return component ? component : Ref<T>();
    }

private:
    Ref<T> component;
    Ref<PoolableObjectInfo> info;
    int handOutCount = 0;
};

}

#pragma once

#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Object.h"
#include "engine/core/Type.h"

namespace Engine {

// Something that many objects use: a mesh, a texture, a material, a font, a sound or a record of settings.
// It lives while there is a handle on it; without one it goes at the end of the frame.
class Asset : public Object {
public:
    Asset() : Object(CountHolders()) {}
    // A new asset with the same content. Settings are copied by their described members; a class that holds more either
    // copies itself or throws NotSupportedError.
    virtual Asset* Copy() const;

    const std::string& Name() const override { return name; }
    void SetName(std::string value) override { name = std::move(value); }

private:
    std::string name;
    DESCRIBE(Asset, ())
};

// Makes an asset in code: Make<Mesh>().
template <class T, class... Arguments> Ref<T> Make(Arguments&&... arguments) {
    return new T(std::forward<Arguments>(arguments)...);
}

template <class T> Ref<T> Duplicate(const T& original) {
    T* copy = static_cast<T*>(original.Copy());
    copy->SetName(original.Name());
    return copy;
}

}

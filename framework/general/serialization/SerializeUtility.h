#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Type.h"

namespace Modules::General::Serialization {

// Any described object, by its real type.
struct DescribedObject {
    const Engine::Type* type = nullptr;
    void* address = nullptr;

    DescribedObject() = default;
    template <class T> DescribedObject(T* object) {
        if (!object) return;
        type = &Engine::TypeOf<T>(), address = object;
        if constexpr (std::is_polymorphic_v<T>)
            if (const Engine::Type* real = Engine::Type::Of(typeid(*object)))
                type = real, address = dynamic_cast<void*>(object);
    }
};

// What one member of an object shall be instead.
struct SerializedField {
    std::string field;
    std::string jsonValue;

    // Changes nothing when there is no such member or the value doesn't fit it.
    void ApplyValue(DescribedObject target) const;
    DESCRIBE(SerializedField, (), field, jsonValue)
};

// Members of described objects, those of a class before those of its bases.
namespace SerializeUtility {

std::vector<Engine::Field> GetDeepFields(const Engine::Type& type);
const Engine::Field* GetDeepField(const Engine::Type& type, std::string_view name);

// The members with a mark, a bit that their description gives them. Of several with one name the first counts.
std::vector<Engine::Field> FindFields(DescribedObject object, unsigned mark);
// The marked members in which the instance differs from what it was made from.
std::vector<SerializedField> DiffFields(DescribedObject prefab, DescribedObject instance, unsigned mark);

}

}

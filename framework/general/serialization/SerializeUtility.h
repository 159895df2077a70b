#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Type.h"

namespace Modules::General::Serialization {

// A change of one member of an object: its name and the new value.
struct SerializedField {
    std::string field;
    std::string jsonValue;

    // Changes nothing when there is no such member or the value doesn't fit it.
    void ApplyValue(Engine::Described target) const;
    DESCRIBE(SerializedField, (), field, jsonValue)
};

// Members of described objects, those of a class before those of its bases.
namespace SerializeUtility {

std::vector<Engine::Field> GetDeepFields(const Engine::Type& type);
const Engine::Field* GetDeepField(const Engine::Type& type, std::string_view name);

// The members with a mark, a bit that their description gives them. Of several with one name the first counts.
std::vector<Engine::Field> FindFields(Engine::Described object, unsigned mark);
// The marked members in which the instance differs from what it was made from.
std::vector<SerializedField> DiffFields(Engine::Described prefab, Engine::Described instance, unsigned mark);

}

}

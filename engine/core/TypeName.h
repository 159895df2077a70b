#pragma once

#include "engine/core/Type.h"

namespace Engine {

// A described class by its name, for settings that choose one.
class TypeName {
public:
    TypeName() = default;
    TypeName(const Type& type) : type(&type) {}

    // Null until one is named, and for a class that the program doesn't know; that one keeps its name.
    const Type* Get() const { return type; }
    std::string ToText() const { return type ? type->FullName() : unknown; }
    // The name of the class's module may follow it after a comma.
    static std::optional<TypeName> FromText(std::string_view text);
    bool operator==(const TypeName&) const = default;

private:
    const Type* type = nullptr;
    std::string unknown;
};

}

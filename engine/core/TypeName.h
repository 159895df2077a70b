#pragma once

#include "engine/core/Type.h"

namespace Engine {

// A described class by its name, for settings that choose one. A name that the program doesn't know can't be read: the
// error says which one, and where in the file it stands.
class TypeName {
public:
    TypeName() = default;
    TypeName(const Type& type) : type(&type) {}

    // Null until one is named.
    const Type* Get() const { return type; }
    std::string ToText() const { return type ? type->FullName() : std::string(); }
    // The name of the class's module may follow it after a comma. Throws FormatError for an unknown name.
    static std::optional<TypeName> FromText(std::string_view text);
    bool operator==(const TypeName&) const = default;

private:
    const Type* type = nullptr;
};

}

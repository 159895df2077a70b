#include "engine/core/TypeName.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine {

std::optional<TypeName> TypeName::FromText(std::string_view text) {
    if (text.empty()) return TypeName();
    const Type* type = Type::Find(Text::Trim(std::string(text.substr(0, text.find(',')))));
    if (!type) throw FormatError("there is no class '" + std::string(text) + "'.");
    return TypeName(*type);
}

}

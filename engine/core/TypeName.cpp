/*
 * Looks a class up by the text before the comma, keeping unmatched text whole.
 */
#include "engine/core/TypeName.h"

#include "engine/core/Text.h"

namespace Engine {

std::optional<TypeName> TypeName::FromText(std::string_view text) {
    TypeName name;
    name.type = Type::Find(Text::Trim(std::string(text.substr(0, text.find(',')))));
    if (!name.type) name.unknown = text;
    return name;
}

}

/*
 * Reads a grid place from text; the two spaces in "3  -4" leave an empty part, which is dropped.
 */
#include "framework/general/helpers/Vector2i.h"

#include "engine/core/Text.h"

namespace Modules::General {

Vector2i Vector2i::Parse(std::string_view text) {
    auto parts = Engine::Text::Split(text, ' ');
    std::erase(parts, "");
    if (parts.size() != 2) return {};
    return {Engine::Text::ToInt(parts[0]).value_or(0), Engine::Text::ToInt(parts[1]).value_or(0)};
}

}

#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/Object.h"
#include "engine/core/Text.h"

// Log lines for the game's makers. In a build for players these calls do nothing, not even form their text.
namespace Modules::General::CustomDebug {

// Whether anything is logged; asked anew at every call, since a build's mode can be switched.
bool Enable();

// The object that a line is about, if there is one, is named behind it.
void Log(std::string_view message, const Engine::Object* context = nullptr);
void LogWarning(std::string_view message, const Engine::Object* context = nullptr);
void LogError(std::string_view message, const Engine::Object* context = nullptr);

namespace Building {

template <class T> std::string ToText(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return value ? "True" : "False";
    else if constexpr (std::is_same_v<T, char>)
        return std::string(1, value);
    else if constexpr (std::is_floating_point_v<T>)
        return Engine::Text::From(value);
    else if constexpr (std::is_arithmetic_v<T>)
        return std::to_string(value);
    else if constexpr (requires { value.ToText(); })
        return value.ToText();
    else
        return std::string(value);
}

}

// Puts the arguments in the places "{0}", "{1}" ... of the format.
template <class... Arguments> void LogFormat(std::string_view format, const Arguments&... arguments) {
    if (Enable()) Log(Engine::Text::Format(format, {Building::ToText(arguments)...}));
}
template <class... Arguments> void LogWarningFormat(std::string_view format, const Arguments&... arguments) {
    if (Enable()) LogWarning(Engine::Text::Format(format, {Building::ToText(arguments)...}));
}
template <class... Arguments> void LogErrorFormat(std::string_view format, const Arguments&... arguments) {
    if (Enable()) LogError(Engine::Text::Format(format, {Building::ToText(arguments)...}));
}

}

#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/DateTime.h"
#include "engine/core/Text.h"

namespace Modules::General {

namespace StringExtension {

// Shortens every number of more than three digits: "1234 of 2500000" becomes "1.2k of 2.5M". Digits are cut, not
// rounded.
std::string GetShortNumberForm(std::string text);
std::string RemoveChars(std::string text, char letter);
inline std::string RemoveCharsNewline(std::string text) { return RemoveChars(std::move(text), '\n'); }
inline std::string RemoveCharsWhiteSpace(std::string text) { return RemoveChars(std::move(text), ' '); } // tabs stay
// Takes out tabs, carriage returns and other control characters; line feeds stay.
std::string RemoveCharsControl(std::string text);
// "ABCName" becomes "a_b_c_name".
std::string PascalToSnakeCase(std::string_view text);
std::string ReplaceLastOccurrence(std::string source, std::string_view find, std::string_view replace);

// Reads a text as a number; a text that is none gives the default.
float ParseFloat(std::string_view text, float defaultValue); // commas may part the thousands
inline int ParseInt(std::string_view text, int defaultValue) {
    return Engine::Text::ToInt(text).value_or(defaultValue);
}
std::uint16_t ParseUShort(std::string_view text, std::uint16_t defaultValue);

// Where the first or last letter stands that fits; -1 when none does.
int IndexOf(std::string_view text, const std::function<bool(char)>& fits);
int LastIndexOf(std::string_view text, const std::function<bool(char)>& fits);

}

// How timers show a length of time. The first three hide whole days and show zeros for a time that has run out.
namespace TimeSpanExtension {

using Engine::TimeSpan;

std::string ToHHMMSS(TimeSpan span);
std::string ToHHMM(TimeSpan span);
std::string ToMMSS(TimeSpan span);            // without the hours too
std::string ToTimerString(TimeSpan span);     // minutes, with the hours in them, and seconds
std::string ToShortTimeString(TimeSpan span); // hours, with the days in them, minutes and seconds

}

}

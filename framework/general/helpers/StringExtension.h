#pragma once

#include <string>
#include <string_view>

#include "engine/core/DateTime.h"

namespace Modules::General {

namespace StringExtension {

// Shortens every number of more than three digits: "1234 of 2500000" becomes "1.2k of 2.5M". Digits are cut, not rounded.
std::string GetShortNumberForm(std::string text);
// Without tabs, carriage returns and other control characters; line feeds stay.
std::string RemoveCharsControl(std::string text);
// "ABCName" becomes "a_b_c_name".
std::string PascalToSnakeCase(std::string_view text);

}

// How timers show a length of time. The first three hide whole days and show zeros for a time that has run out.
namespace TimeSpanExtension {

using Engine::TimeSpan;

std::string ToHHMMSS(TimeSpan span);
std::string ToHHMM(TimeSpan span);
std::string ToMMSS(TimeSpan span); // without the hours too
std::string ToTimerString(TimeSpan span); // minutes, with the hours in them, and seconds
std::string ToShortTimeString(TimeSpan span); // hours, with the days in them, minutes and seconds

}

}

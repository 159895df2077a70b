/*
 * Turns texts and lengths of time into the forms a display needs, and reads numbers from text with
 * a fallback. The functions keep no state and work on their own copies or on views.
 * GetShortNumberForm splits a text into runs of digits and hands each run to Shorten, while the
 * time functions build their text from the parts of a TimeSpan.
 */
#include "framework/general/helpers/StringExtension.h"

#include <algorithm>
#include <fmt/printf.h>

namespace Modules::General {

static std::string Shorten(const std::string& digits) {
    if (digits.size() <= 3) return digits;
    // "1234" has a cut of 3 and a lead of 1, which gives "1.2k"; ten digits have a cut of 6 and a
    // lead of 4, so they give four digits and "M".
    std::size_t cut = digits.size() <= 6 ? 3 : 6, lead = digits.size() - cut;
    std::string text = digits.substr(0, lead);
    // The decimal appears only after one or two leading digits and when it isn't 0: "12034"
    // becomes "12k".
    if (lead <= 2 && digits[lead] != '0') text += std::string(".") + digits[lead];
    return text + (cut == 3 ? "k" : "M");
}

std::string StringExtension::GetShortNumberForm(std::string text) {
    std::string result, digits;
    for (char letter : text) {
        if (letter >= '0' && letter <= '9') {
            digits += letter;
        } else {
            // Emptying the run here keeps its digits out of the next one. Between two letters the
            // run is empty, and Shorten gives back an empty text.
            result += Shorten(std::exchange(digits, {}));
            result += letter;
        }
    }
    // A number at the very end has no letter after it to close its run.
    return result + Shorten(digits);
}

std::string StringExtension::RemoveChars(std::string text, char letter) {
    std::erase(text, letter);
    return text;
}

std::string StringExtension::RemoveCharsControl(std::string text) {
    // As unsigned, the bytes of letters beyond ASCII are 128 or more; as signed chars they could
    // be negative and would be erased.
    std::erase_if(text, [](unsigned char letter) { return letter < ' ' && letter != '\n'; });
    return text;
}

std::string StringExtension::PascalToSnakeCase(std::string_view text) {
    std::string result;
    for (char32_t letter : Engine::Text::ToCodePoints(text)) {
        std::string own = Engine::Text::ToUtf8(std::u32string_view(&letter, 1)), small = Engine::Text::ToLower(own);
        // A letter counts as a capital when lowering changes it, so digits and signs get no
        // underscore.
        result += (own != small && !result.empty() ? "_" : "") + small;
    }
    return result;
}

std::string StringExtension::ReplaceLastOccurrence(
    std::string source, std::string_view find, std::string_view replace) {
    auto place = source.rfind(find);
    return place == std::string::npos ? source : source.replace(place, find.size(), replace);
}

float StringExtension::ParseFloat(std::string_view text, float defaultValue) {
    std::string number(text);
    auto point = std::find(number.begin(), number.end(), '.');
    // Only commas before the point are taken out: "1,234.5" is read as 1234.5, and "1,5" as 15.
    number.erase(std::remove(number.begin(), point, ','), point);
    return Engine::Text::ToFloat(number).value_or(defaultValue);
}

std::uint16_t StringExtension::ParseUShort(std::string_view text, std::uint16_t defaultValue) {
    int number = Engine::Text::ToInt(text).value_or(defaultValue);
    // A number that doesn't fit, such as 70000 or -1, gives the default instead of wrapping
    // around.
    return std::in_range<std::uint16_t>(number) ? static_cast<std::uint16_t>(number) : defaultValue;
}

int StringExtension::IndexOf(std::string_view text, const std::function<bool(char)>& fits) {
    auto found = std::find_if(text.begin(), text.end(), fits);
    return found == text.end() ? -1 : static_cast<int>(found - text.begin());
}
int StringExtension::LastIndexOf(std::string_view text, const std::function<bool(char)>& fits) {
    // With no match the search ends at rend, so the difference is 0 and the result -1. In "abca"
    // the last 'a' gives 4 - 1 = 3.
    return static_cast<int>(text.rend() - std::find_if(text.rbegin(), text.rend(), fits)) - 1;
}

std::string TimeSpanExtension::ToHHMMSS(TimeSpan span) {
    if (span.ticks <= 0) return "00:00:00";
    return fmt::format("{:02}:{:02}:{:02}", span.Hours(), span.Minutes(), span.Seconds());
}
std::string TimeSpanExtension::ToHHMM(TimeSpan span) {
    return span.ticks <= 0 ? "00:00" : fmt::format("{:02}:{:02}", span.Hours(), span.Minutes());
}
std::string TimeSpanExtension::ToMMSS(TimeSpan span) {
    return span.ticks <= 0 ? "00:00" : fmt::format("{:02}:{:02}", span.Minutes(), span.Seconds());
}
// Times that have run out show a sign before each pair of digits.
std::string TimeSpanExtension::ToTimerString(TimeSpan span) {
    return fmt::sprintf("%.2d:%.2d", span.Hours() * 60 + span.Minutes(), span.Seconds());
}
std::string TimeSpanExtension::ToShortTimeString(TimeSpan span) {
    // Two days and three hours show as 51 hours.
    return fmt::sprintf("%d:%.2d:%.2d", span.Days() * 24 + span.Hours(), span.Minutes(), span.Seconds());
}

}

#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

// Texts are UTF-8. Numbers are written and read the same way on every machine.
namespace Engine::Text {

// Broken sequences become the replacement character.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u32string_view text);
// The text that a file holds. A mark at its start selects the encoding; without one it is UTF-8.
std::string FromFile(std::span<const std::uint8_t> content);

std::string ToUpper(std::string_view text); // letter for letter: Latin up to ž, Greek and Cyrillic
std::string ToLower(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b); // plain letters only

// Empty parts are kept.
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Trim(std::string_view text);
std::string Replace(std::string text, std::string_view from, std::string_view to);

// Puts the arguments into the places named {0}, {1}, …
std::string Format(std::string_view text, std::initializer_list<std::string> arguments);

// The whole text must be a number, blanks around it aside.
std::optional<int> ToInt(std::string_view text);
std::optional<std::int64_t> ToInt64(std::string_view text);
std::optional<double> ToDouble(std::string_view text);
std::optional<float> ToFloat(std::string_view text);

// Seven significant digits, as people read them.
std::string From(float value);
// Fifteen.
std::string From(double value);
// The digits that read back as the same number.
std::string FromExactly(double value);
// A fixed number of decimals, halves away from zero.
std::string Fixed(double value, int decimals);
// With 17 decimals, of which those beyond the digits that the number's type holds are zeros.
std::string FixedExactly(float value);
std::string FixedExactly(double value);

// "#rgb", "#rgba", "#rrggbb", "#rrggbbaa" or a common colour's name.
std::optional<Color> ToColor(std::string_view text);
std::string FromColor(Color32 color);

}

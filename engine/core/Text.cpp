/*
 * Converts between UTF-8, UTF-16 and code points, edits strings, and turns numbers and colors into
 * text and back. Strings are UTF-8 between calls: case changes and ToUtf16 decode them with
 * ToCodePoints, which puts U+FFFD in place of malformed input instead of failing. Splitting,
 * trimming and formatting work on bytes, which suits UTF-8 because ASCII bytes don't occur inside
 * longer characters. The number and color readers answer with an empty optional unless the whole
 * text fits.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

namespace Engine::Text {

std::u32string ToCodePoints(std::string_view text) {
    std::u32string result;
    for (std::size_t i = 0; i < text.size();) {
        unsigned char first = text[i++];
        // The leading bits tell how many bytes follow; -1 marks a byte that can't begin a
        // character. For C3 A9, one follows: C3 keeps its low five bits, 3, and 3 << 6 | 0x29
        // gives 0xE9, 'é'.
        int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
        char32_t point = more <= 0 ? first : first & (0x3F >> more);
        if (more < 0) point = 0xFFFD;
        for (int k = 0; k < more; k++) {
            // The byte that doesn't fit isn't consumed, so it is read again as a beginning: C3 41
            // gives U+FFFD and then 'A'.
            if (i >= text.size() || (static_cast<unsigned char>(text[i]) & 0xC0) != 0x80) {
                point = 0xFFFD;
                break;
            }
            point = point << 6 | (static_cast<unsigned char>(text[i++]) & 0x3F);
        }
        constexpr char32_t shortest[] = {0, 0x80, 0x800, 0x10000};
        // Refuses surrogates, values past Unicode's end and characters written longer than needed,
        // such as C0 80 for zero.
        if (point > 0x10FFFF || (point >= 0xD800 && point < 0xE000) || (more > 0 && point < shortest[more]))
            point = 0xFFFD;
        result += point;
    }
    return result;
}

std::string ToUtf8(std::u32string_view text) {
    std::string result;
    for (char32_t point : text) {
        if (point < 0x80) {
            result += char(point);
        } else if (point < 0x800) {
            result += char(0xC0 | point >> 6);
            result += char(0x80 | (point & 0x3F));
        } else if (point < 0x10000) {
            // 0x20AC becomes E2 82 AC: four bits, then six, then six.
            result += char(0xE0 | point >> 12);
            result += char(0x80 | (point >> 6 & 0x3F));
            result += char(0x80 | (point & 0x3F));
        } else {
            result += char(0xF0 | point >> 18);
            result += char(0x80 | (point >> 12 & 0x3F));
            result += char(0x80 | (point >> 6 & 0x3F));
            result += char(0x80 | (point & 0x3F));
        }
    }
    return result;
}

std::string FromFile(std::span<const std::uint8_t> content) {
    auto starts = [&](std::initializer_list<std::uint8_t> mark) {
        return content.size() >= mark.size() && std::equal(mark.begin(), mark.end(), content.begin());
    };
    // Also serves as an index below: the high byte comes first in big-endian text and second in
    // little-endian.
    bool isBig = starts({0xFE, 0xFF});
    if (isBig || starts({0xFF, 0xFE})) {
        std::u16string units;
        // Begins behind the two-byte mark; an odd last byte is dropped.
        for (std::size_t i = 2; i + 1 < content.size(); i += 2)
            units += char16_t(content[i + !isBig] << 8 | content[i + isBig]);
        return ToUtf8(units);
    }
    // Without a UTF-16 mark the bytes are taken as UTF-8 unchecked, less their own mark.
    return {content.begin() + (starts({0xEF, 0xBB, 0xBF}) ? 3 : 0), content.end()};
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string result;
    for (char32_t point : ToCodePoints(text)) {
        if (point < 0x10000) {
            result += char16_t(point);
        } else {
            // 0x1F600 less 0x10000 is 0xF600; its upper ten bits give D83D and its lower ten DE00.
            result += char16_t(0xD800 + ((point - 0x10000) >> 10));
            result += char16_t(0xDC00 + ((point - 0x10000) & 0x3FF));
        }
    }
    return result;
}

std::string ToUtf8(std::u16string_view text) {
    std::u32string points;
    for (std::size_t i = 0; i < text.size(); i++) {
        char32_t unit = text[i];
        bool isHigh = unit >= 0xD800 && unit < 0xDC00, isLow = unit >= 0xDC00 && unit < 0xE000;
        // Takes both halves of a pair and steps over the second. A half without its partner
        // becomes U+FFFD.
        if (isHigh && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
            unit = 0x10000 + ((unit - 0xD800) << 10) + (text[++i] - 0xDC00);
        else if (isHigh || isLow)
            unit = 0xFFFD;
        points += unit;
    }
    return ToUtf8(points);
}

namespace {

// The letters of the alphabets we show; independent of the machine's language settings.
char32_t UpperOf(char32_t c) {
    if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
    // 0xF7 is the division sign, and 0x3C2 less 32 would be no letter.
    if ((c >= 0xE0 && c <= 0xFE && c != 0xF7) || (c >= 0x3B1 && c <= 0x3C9 && c != 0x3C2) || (c >= 0x430 && c <= 0x44F))
        return c - 32;
    if (c == 0xFF) return 0x178;
    // Must come before the pairs below, which would make 'İ' of it.
    if (c == U'ı') return 'I';
    if (c >= 0x450 && c <= 0x45F) return c - 80;
    // In these ranges the capital is even and its small letter follows, so clearing the lowest bit
    // gives the capital.
    if ((c >= 0x100 && c <= 0x137) || (c >= 0x14A && c <= 0x177) || (c >= 0x460 && c <= 0x481)) return c & ~char32_t(1);
    // Here the capital is odd: 0x13A goes to 0x139.
    if ((c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E)) return c % 2 ? c : c - 1;
    return c;
}
char32_t LowerOf(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    if ((c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9) || (c >= 0x410 && c <= 0x42F))
        return c + 32;
    if (c == 0x178) return 0xFF;
    // Ahead of the pairs again, or 0x130 | 1 would give 'ı'.
    if (c == U'İ') return 'i';
    if (c >= 0x400 && c <= 0x40F) return c + 80;
    if ((c >= 0x100 && c <= 0x137) || (c >= 0x14A && c <= 0x177) || (c >= 0x460 && c <= 0x481)) return c | 1;
    if ((c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E)) return c % 2 ? c + 1 : c;
    return c;
}

// One code point becomes exactly one, so 'ß' stays 'ß' in capitals.
template <class Change> std::string Changed(std::string_view text, Change change) {
    std::u32string points = ToCodePoints(text);
    for (auto& point : points) point = change(point);
    return ToUtf8(points);
}

template <class Number> std::optional<Number> ReadNumber(std::string_view text) {
    std::string trimmed = Trim(text);
    const char *begin = trimmed.data(), *end = begin + trimmed.size();
    // from_chars doesn't accept a leading plus.
    if (begin != end && *begin == '+') begin++;
    Number number{};
    auto [stop, error] = std::from_chars(begin, end, number);
    // The whole text must be the number: "12a", blank text and values too large for the type all
    // give nothing.
    if (error != std::errc() || stop != end || begin == end) return {};
    return number;
}

std::string General(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    // Independent of the locale. With 7 digits, 12345678 comes out as 1.234568e+07, whose 'e' is
    // then made a capital.
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
    std::string text(buffer, end);
    if (auto exponent = text.find('e'); exponent != std::string::npos) text[exponent] = 'E';
    return text;
}

}

std::string ToUpper(std::string_view text) { return Changed(text, UpperOf); }
std::string ToLower(std::string_view text) { return Changed(text, LowerOf); }

// Only ASCII letters are folded, byte by byte, so 'É' and 'é' differ here although ToLower would
// join them. Different lengths are unequal.
bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    // Empty parts are kept: "a,,b" gives three, and empty text gives one empty part.
    for (std::size_t start = 0;;) {
        auto end = text.find(separator, start);
        parts.emplace_back(text.substr(start, end == std::string_view::npos ? end : end - start));
        if (end == std::string_view::npos) return parts;
        start = end + 1;
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string result;
    for (std::size_t i = 0; i < parts.size(); i++) {
        if (i > 0) result += separator;
        result += parts[i];
    }
    return result;
}

std::string Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\f\v";
    auto first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos) return {};
    // The last search can't fail, as a character that isn't blank was found above.
    return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

std::string Replace(std::string text, std::string_view from, std::string_view to) {
    // An empty pattern is found everywhere, so the loop would not end.
    if (from.empty()) return text;
    // Goes on behind the inserted text, so replacing "a" by "aa" ends too.
    for (auto place = text.find(from); place != std::string::npos; place = text.find(from, place + to.size()))
        text.replace(place, from.size(), to);
    return text;
}

// Puts arguments in place of {0}, {1} and so on. Inserted text isn't searched for placeholders.
std::string Format(std::string_view text, std::initializer_list<std::string> arguments) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); i++) {
        auto end = text[i] == '{' ? text.find('}', i) : std::string_view::npos;
        auto index = end == std::string_view::npos ? std::nullopt : ToInt(text.substr(i + 1, end - i - 1));
        // A brace without a usable index stays as plain text and the scan moves on by one: "{{0}}"
        // with "x" gives "{x}".
        if (!index || *index < 0 || *index >= static_cast<int>(arguments.size())) {
            result += text[i];
            continue;
        }
        result += arguments.begin()[*index];
        i = end;
    }
    return result;
}

std::optional<int> ToInt(std::string_view text) { return ReadNumber<int>(text); }
std::optional<std::int64_t> ToInt64(std::string_view text) { return ReadNumber<std::int64_t>(text); }
std::optional<double> ToDouble(std::string_view text) { return ReadNumber<double>(text); }
std::optional<float> ToFloat(std::string_view text) { return ReadNumber<float>(text); }

// Digits a float reliably holds, which hides the binary remainder: 0.1f gives "0.1".
std::string From(float value) { return General(value, 7); }
std::string From(double value) { return General(value, 15); }
// 17 digits are enough to read the same double back; 0.1 + 0.2 shows as 0.30000000000000004.
std::string FromExactly(double value) { return General(value, 17); }

std::string Fixed(double value, int decimals) {
    double factor = std::pow(10.0, decimals);
    // Rounds halves away from zero before printing: 0.125 with two decimals gives 0.13, where
    // to_chars alone would give 0.12. Large values skip this, as scaling them would exceed a
    // double's exact digits.
    double rounded = std::abs(value) < 1e15 / factor ? std::round(value * factor) / factor : value;
    // The largest double has 309 digits before the point.
    char buffer[400];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, rounded, std::chars_format::fixed, decimals).ptr;
    return {buffer, end};
}

// Prints the significant digits, then fills with zeros to 17 decimals. With 7 digits, 1234.5 has 4
// before the point, so 3 decimals are printed and 14 zeros added.
static std::string FixedExactly(double value, int significantDigits) {
    constexpr int Decimals = 17;
    // Zero has no logarithm and counts as one digit. Below 0.1 the count is zero or negative,
    // which allows more decimals.
    int whole = value == 0 ? 1 : static_cast<int>(std::floor(std::log10(std::abs(value)))) + 1;
    int decimals = std::clamp(significantDigits - whole, 0, Decimals);
    char text[400];
    // Without decimals printf leaves out the point, which the zeros still need.
    std::snprintf(text, sizeof text, decimals ? "%.*f" : "%.*f.", decimals, value);
    return text + std::string(Decimals - decimals, '0');
}
std::string FixedExactly(float value) { return FixedExactly(value, 7); }
std::string FixedExactly(double value) { return FixedExactly(value, 15); }

std::optional<Color> ToColor(std::string_view text) {
    static const std::map<std::string, Color32, std::less<>> names{{"red", {255, 0, 0}}, {"cyan", {0, 255, 255}},
        {"blue", {0, 0, 255}}, {"darkblue", {0, 0, 160}}, {"lightblue", {173, 216, 230}}, {"purple", {128, 0, 128}},
        {"yellow", {255, 255, 0}}, {"lime", {0, 255, 0}}, {"fuchsia", {255, 0, 255}}, {"white", {255, 255, 255}},
        {"silver", {192, 192, 192}}, {"grey", {128, 128, 128}}, {"black", {0, 0, 0}}, {"orange", {255, 165, 0}},
        {"brown", {165, 42, 42}}, {"maroon", {128, 0, 0}}, {"green", {0, 128, 0}}, {"olive", {128, 128, 0}},
        {"navy", {0, 0, 128}}, {"teal", {0, 128, 128}}, {"aqua", {0, 255, 255}}, {"magenta", {255, 0, 255}}};
    // Names are matched in any case and carry no '#'.
    if (!text.starts_with('#')) {
        auto found = names.find(ToLower(text));
        return found == names.end() ? std::nullopt : std::optional(Engine::ToColor(found->second));
    }
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return {};
    // Alpha stays 255 when the text has only three parts.
    std::uint8_t parts[4] = {0, 0, 0, 255};
    // Three or four digits mean one per part, six or eight mean two.
    std::size_t width = text.size() <= 4 ? 1 : 2;
    for (std::size_t i = 0; i * width < text.size(); i++) {
        unsigned value = 0;
        auto digits = text.substr(i * width, width);
        // Stopping early means a character that is no hex digit, which refuses the whole color.
        if (std::from_chars(digits.data(), digits.data() + width, value, 16).ptr != digits.data() + width) return {};
        // Times 17 doubles the digit: f is 15 and becomes 255, as ff would.
        parts[i] = static_cast<std::uint8_t>(width == 1 ? value * 17 : value);
    }
    return Engine::ToColor(Color32{parts[0], parts[1], parts[2], parts[3]});
}

// Writes alpha even when opaque, in the eight-digit form ToColor reads.
std::string FromColor(Color32 color) {
    char text[16];
    std::snprintf(text, sizeof text, "#%02x%02x%02x%02x", color.r, color.g, color.b, color.a);
    return text;
}

}

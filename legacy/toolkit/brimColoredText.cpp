/*
 * Turns markup into plain characters and a map of colour changes, and keeps the two in step
 * through edits. Tags first become caret codes, then the codes are taken out and stored under the
 * index of the plain character that follows them. A parallel list remembers where the characters
 * stood at first, so an edit that changes the length has to update text, places and commands
 * together. Commands must be applied in ascending order of index, since a colour holds until the
 * next one.
 */
#include "legacy/toolkit/brimColoredText.h"

#include <algorithm>
#include <fmt/format.h>
#include <numeric>

#include "engine/core/Text.h"
#include "framework/general/helpers/StringExtension.h"

namespace Modules::Legacy {

void ColorCommand::Apply(InlineStyler& styler) const {
    if (texU) {
        // Column 2 of 4 gives 0.5, and a count of 0 is taken as 1. The two colours stay as they
        // were, as the column does in the other branch.
        styler.meshGradientTexU = float(*texU) / float(std::max(styler.curGradientCount, 1));
    } else {
        styler.meshTopColor = topColor;
        styler.meshBottomColor = bottomColor;
    }
}

static std::string Code(int red, int green, int blue) {
    return fmt::format("^C{:02X}{:02X}{:02X}FF", red & 255, green & 255, blue & 255);
}

// Makes "rgb(255;0;0)" a code; an unknown kind of colour becomes nothing.
static std::string CodeOf(std::string_view tag) {
    std::string_view kind = tag.substr(0, tag.find('('));
    std::string_view inside = kind.size() < tag.size() ? tag.substr(kind.size() + 1) : std::string_view();
    std::vector<std::string> parts = Text::Split(inside.substr(0, inside.find(')')), ';');
    // Missing parts become empty strings and surplus ones are dropped, so the indices below stay
    // in range.
    parts.resize(3);
    if (kind == "hex") return "^C" + parts[0] + parts[1] + parts[2] + "FF";
    if (kind != "rgb" && kind != "flt") return {};
    int values[3];
    for (int i = 0; i < 3; i++) {
        auto number = Text::ToFloat(parts[i]);
        if (!number) return Code(ColorCommand::ErrorColor.r, ColorCommand::ErrorColor.g, ColorCommand::ErrorColor.b);
        // Clamped before the cast: flt(0.5;2;0) gives 127, 255 and 0.
        values[i] = int(std::clamp(kind == "flt" ? *number * 255 : *number, 0.0f, 255.0f));
    }
    return Code(values[0], values[1], values[2]);
}

// Text without angle brackets comes back unchanged, with no default code. Otherwise the default
// colour leads, and a closing tag returns to it rather than to an enclosing colour. With white as
// the default, a red tag around "red" gives "^CFFFFFFFF^CFF0000FFred^CFFFFFFFF".
std::string brimColoredText::Colorize(std::string_view source, Color defaultColor) {
    std::vector<std::string> pieces = Text::Split(Text::Replace(std::string(source), ">", "<"), '<');
    if (pieces.size() < 2) return std::string(source);
    auto toByte = [](float part) { return int(std::round(part * 100) / 100 * 255); };
    std::string defaultCode = Code(toByte(defaultColor.r), toByte(defaultColor.g), toByte(defaultColor.b)),
                result = defaultCode;
    for (const std::string& piece : pieces) {
        if (piece.starts_with("color="))
            result += CodeOf(std::string_view(piece).substr(6));
        else
            result += piece == "/color" ? defaultCode : piece;
    }
    return result;
}

static int Digit(char32_t character) {
    if (character >= '0' && character <= '9') return int(character - '0');
    // Makes capitals small, so 'F' and 'f' both give 15.
    character |= 32;
    return character >= 'a' && character <= 'f' ? int(character - 'a') + 10 : -1;
}

std::u32string brimColoredText::RemoveColorCommands(std::u32string_view source, Commands& commands) {
    std::u32string plain;
    for (std::size_t i = 0; i < source.size(); i++) {
        if (source[i] != '^') {
            // A line ends with its line feed, whatever stands before it.
            if (source[i] != '\r') plain += source[i];
            continue;
        }
        // A caret at the very end vanishes.
        if (++i == source.size()) break;
        char32_t letter = source[i];
        // The index that the next plain character will get. Codes in a row share it and the last
        // one wins, which lets a tag at the start override the default colour. A code at the end
        // is stored under the text's length.
        int place = static_cast<int>(plain.size());
        if (letter == '^') {
            plain += letter;
        } else if (letter >= '0' && letter <= '9') {
            commands[place] = {{}, {}, int(letter - '0')};
        } else if (letter == 'C' || letter == 'c' || letter == 'G' || letter == 'g') {
            // C takes 8 digits, c 4, G 16 and g 8.
            int width = letter == 'C' || letter == 'G' ? 2 : 1, count = (letter | 32) == 'g' ? 8 : 4;
            std::u32string_view digits = source.substr(i + 1, width * count);
            bool isValid = int(digits.size()) == width * count &&
                std::all_of(digits.begin(), digits.end(), [](char32_t digit) { return Digit(digit) >= 0; });
            std::uint8_t parts[8]{};
            // A single digit stands for a doubled one: 8 gives 8 * 17 = 136, which is 0x88, and F
            // reaches 255.
            for (int part = 0; part < count && isValid; part++)
                parts[part] = std::uint8_t(
                    width == 2 ? Digit(digits[part * 2]) * 16 + Digit(digits[part * 2 + 1]) : Digit(digits[part]) * 17);
            Color32 top{parts[0], parts[1], parts[2], parts[3]},
                bottom = count == 8 ? Color32{parts[4], parts[5], parts[6], parts[7]} : top;
            commands[place] = isValid ? ColorCommand{top, bottom, {}}
                                      : ColorCommand{ColorCommand::ErrorColor, ColorCommand::ErrorColor, {}};
            // The digits of a broken code are skipped as well: "^cXYZWab" leaves "ab" in the error
            // colour.
            i += digits.size();
        } else {
            plain += letter;
        }
    }
    return plain;
}

brimColoredText::brimColoredText(std::string_view source, Color defaultColor) {
    original = text = RemoveColorCommands(Text::ToCodePoints(Colorize(source, defaultColor)), commands);
    places.resize(text.size());
    std::iota(places.begin(), places.end(), 0);
}

void brimColoredText::ApplyColorCommand(InlineStyler& styler, int index) const {
    if (auto found = commands.find(index); found != commands.end()) found->second.Apply(styler);
}

// A map's keys can't change in place, hence the new map. With a negative offset the range that
// closes must hold no commands, or moved ones would mix with them.
void brimColoredText::MoveCommandsBy(int start, int offset) {
    Commands moved;
    for (const auto& [index, command] : commands) moved[index >= start ? index + offset : index] = command;
    commands = std::move(moved);
}

// The index may be at most the length. A command at the index moves on with its character, so the
// new text takes the colour before it: with red at 0 and white at 3, text inserted at 3 is red.
// Appended at a length of 3 it would be white, because Append moves no commands.
void brimColoredText::Insert(int index, std::u32string_view added) {
    text.insert(index, added);
    places.insert(places.begin() + index, added.size(), -1);
    MoveCommandsBy(index, static_cast<int>(added.size()));
}

void brimColoredText::Remove(int start, int count) {
    start = std::clamp(start, 0, Length());
    count = std::clamp(count, 0, Length() - start);
    text.erase(start, count);
    places.erase(places.begin() + start, places.begin() + start + count);
    // Commands inside the range go with it, before the later ones close up. One right behind the
    // range ends up at its start.
    commands.erase(commands.lower_bound(start), commands.lower_bound(start + count));
    MoveCommandsBy(start + count, -count);
}

void brimColoredText::Replace(char32_t oldCharacter, char32_t newCharacter) {
    std::replace(text.begin(), text.end(), oldCharacter, newCharacter);
}

int brimColoredText::IndexOf(char32_t character, int start) const {
    auto found = text.find(character, start);
    return found == std::u32string::npos ? -1 : static_cast<int>(found);
}

void brimColoredText::ApplyShortNumber() {
    auto isDigit = [&](std::size_t index) { return index < text.size() && text[index] >= '0' && text[index] <= '9'; };
    std::u32string shortened;
    std::vector<int> from;
    Commands moved;
    // Pieces and commands both run in ascending order, so one pass over the commands is enough.
    auto colour = commands.begin();
    for (std::size_t i = 0, end; i < text.size(); i = end) {
        // A run of digits is one piece, and a character of another kind is a piece by itself.
        for (end = i + 1; isDigit(i) && isDigit(end);) end++;
        int first = static_cast<int>(shortened.size());
        shortened +=
            Text::ToCodePoints(General::StringExtension::GetShortNumberForm(Text::ToUtf8(text.substr(i, end - i))));
        // A number comes from where its first digit stood.
        from.resize(shortened.size(), places[i]);
        // A colour that begins inside a number doesn't leave it, unless the number has become too short.
        for (; colour != commands.end() && colour->first < int(end); ++colour)
            moved[std::min(first + colour->first - int(i), int(shortened.size()))] = colour->second;
    }
    // Commands behind the last character stay at the end, where appended text will find them.
    for (; colour != commands.end(); ++colour) moved[int(shortened.size())] = colour->second;
    commands = std::move(moved);
    text = std::move(shortened);
    places = std::move(from);
}

}

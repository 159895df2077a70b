#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "legacy/Legacy.h"

namespace Modules::Legacy {

// How the letters that follow are coloured.
struct InlineStyler {
    Color32 meshTopColor{255, 255, 255}, meshBottomColor{255, 255, 255};
    float meshGradientTexU = 0; // which column of the font's gradients
    int curGradientCount = 1;
};

// Takes effect before the character at its place: either two colours or a column of the font's gradients.
struct ColorCommand {
    static constexpr Color32 ErrorColor{255, 0, 255, 255};
    Color32 topColor, bottomColor;
    std::optional<int> texU;

    void Apply(InlineStyler& styler) const;
    bool operator==(const ColorCommand&) const = default;
};

// A text whose colours stay with their characters while it is edited.
//
// Authors write <color=rgb(255;0;0)>red</color>, with hex(FF;00;00) or flt(1;0;0) as well. Short codes work too:
// ^CRRGGBBAA and ^cRGBA colour what follows, ^G and ^g do it from top to bottom with two colours, ^0 to ^9 choose a
// gradient, ^^ is "^".
class brimColoredText {
public:
    using Commands = std::map<int, ColorCommand>;
    explicit brimColoredText(std::string_view source, Color defaultColor = Color::White);

    int Length() const { return static_cast<int>(text.size()); }
    char32_t operator[](int index) const { return text[index]; }
    void Set(int index, char32_t character) { text[index] = character; }
    void ApplyColorCommand(InlineStyler& styler, int index) const;
    void Insert(int index, std::u32string_view added);
    void Remove(int start, int count);
    void Append(std::u32string_view added) {
        text += added;
        places.resize(text.size(), -1);
    }
    void Replace(char32_t oldCharacter, char32_t newCharacter);
    int IndexOf(char32_t character, int start = 0) const;
    // "1500" becomes "1.5k".
    void ApplyShortNumber();
    std::string ToText() const { return Text::ToUtf8(text); }
    // The text as it was before it was edited, and where in it a character comes from: -1 when it was put in later.
    const std::u32string& Original() const { return original; }
    int PlaceInOriginal(int index) const { return places[index]; }
    const Commands& GetCommands() const { return commands; }

    // Tags become codes.
    static std::string Colorize(std::string_view source, Color defaultColor);
    // Codes become commands.
    static std::u32string RemoveColorCommands(std::u32string_view source, Commands& commands);

private:
    void MoveCommandsBy(int start, int offset);
    std::u32string text, original;
    std::vector<int> places; // of the text's characters in the original
    Commands commands;
};

}

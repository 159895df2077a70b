#pragma once

#include <memory>

#include "legacy/toolkit/brimColoredText.h"
#include "legacy/toolkit/brimFontData.h"

namespace Modules::Legacy {

// What happens to a text that is wider than it may be.
ENUMERATION(LineBreakMode, ScaleDown, LineBreak, ThreeDots, DoNothing)
// Rows count from above.
ENUMERATION(TextAnchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
    LowerCenter, LowerRight)

// The settings of a text mesh, and the text as it is drawn: translated, coloured, with its numbers grouped, and fitted
// into the room it has.
struct brimTextMeshData {
    Ref<brimFontData> font;
    std::string text;
    Vector3 scale{1};
    float spacing = 0;                          // behind each letter, in the font's units
    float maxTextLength = 0, maxTextHeight = 0; // 0 is endless
    LineBreakMode breakMode = LineBreakMode::ScaleDown;
    float lineSpacing = 0; // in percent of a line
    bool disableNumberGrouping = false, useShortNumbers = false;
    Color color = Color::White, color2 = Color::White; // the second is for the letters' lower edge
    Color colorS = Color::White;                       // between the coloured parts of a text
    bool useGradient = false;
    int textureGradient = 0;
    TextAnchor anchor = TextAnchor::MiddleCenter;
    int renderLayer = 0;
    bool kerning = false;
    int prewarmedCharactersCount = 0;   // room for a text that will grow
    bool shouldScaleInCellSize = false; // as large as its room allows

    // Call it when one of the settings has changed.
    void ClearFormattedText() { formattedText.reset(); }
    const brimColoredText& FormattedText();
    Ref<brimFontData> FontInst() const { return font ? font->Inst() : font; }
    float EffectiveSpacing() const { return brimSystem::IsRetina() ? spacing * 2 : spacing; }
    Vector3 TotalScale() const { return scale * lineBreakScale; }
    float ActualLineHeight() const { return FontInst() ? FontInst()->lineHeight * TotalScale().y : 0; }
    float ActualLineSpaceHeight() const { return ActualLineHeight() * (1 + lineSpacing / 100); }
    // How many letters are drawn; line feeds are none.
    int VisibleCharactersCount();
    int RequiredCharactersCount() { return std::max(VisibleCharactersCount(), prewarmedCharactersCount); }

    // How far the pen moves for a character.
    float AdvanceOf(const brimColoredText& measured, int index) const;
    // The text's width and height; the height is counted downwards.
    Vector2 Measure(const brimColoredText& measured, int start = 0, int count = -1) const;
    // Where a line of this width, or a text of this height, begins.
    float XAnchorForWidth(float width) const;
    float YAnchorForHeight(float height) const;
    Bounds EstimatedMeshBounds() { return BoundsOf(FormattedText()); }
    // As if it were shown without limits.
    Bounds EstimatedMeshBoundsForString(const std::string& other) const;

private:
    void Fit(brimColoredText& fitted);
    void WrapWords(brimColoredText& wrapped) const;
    Bounds BoundsOf(const brimColoredText& measured) const;

    Vector3 lineBreakScale{1};
    std::shared_ptr<brimColoredText> formattedText;
    int formattedFor = 0; // the edition of the translations

    DESCRIBE(brimTextMeshData, (), font, text, scale, spacing, maxTextLength, maxTextHeight, breakMode, lineSpacing,
        disableNumberGrouping, useShortNumbers, color, color2, colorS, useGradient, textureGradient, anchor,
        renderLayer, kerning, prewarmedCharactersCount, shouldScaleInCellSize)
};

}

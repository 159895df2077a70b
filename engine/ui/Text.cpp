#include "engine/ui/Text.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace Engine {

DESCRIBED(TextGraphic)

Ref<Font> TextGraphic::GetFont() const { return weight == FontWeight::Bold ? Font::Bold() : Font::Regular(); }

void TextGraphic::OnEnable() {
    Listen(Font::OnTextureRebuilt, &TextGraphic::OnFontRebuilt);
    MarkChanged(); // the font may have been laid out anew meanwhile
}

void TextGraphic::OnFontRebuilt(Font& font) {
    if (GetFont() == &font) MarkChanged();
}

std::vector<TextGraphic::Line> TextGraphic::BreakLines(float size, float room) const {
    Ref<Font> font = GetFont();
    std::vector<Line> lines;
    std::u32string letters;
    float width = 0, widthAtSpace = 0;
    std::size_t space = std::u32string::npos;
    auto advance = [&](char32_t letter) { return font->GetGlyph(letter, size).advance + letterSpacing; };
    auto finish = [&] {
        lines.push_back({std::exchange(letters, {}), std::exchange(width, 0)}), space = std::u32string::npos;
    };
    for (char32_t letter : Text::ToCodePoints(text)) {
        if (letter == '\r') continue;
        if (letter == '\n') {
            finish();
            continue;
        }
        float step = advance(letter);
        if (!letters.empty()) step += font->Kerning(letters.back(), letter, size);
        if (letter == ' ') space = letters.size(), widthAtSpace = width;
        letters += letter;
        width += step;
        if (width <= room || letter == ' ' || letters.size() < 2) continue;
        // The word that doesn't fit starts the next line; one longer than a line is cut.
        std::size_t cut = space == std::u32string::npos ? letters.size() - 1 : space;
        std::u32string rest = letters.substr(space == std::u32string::npos ? cut : cut + 1);
        letters.resize(cut);
        width = space == std::u32string::npos ? width - step : widthAtSpace;
        finish();
        letters = rest;
        for (char32_t kept : rest) width += advance(kept);
    }
    finish();
    return lines;
}

float TextGraphic::PreferredSize(int axis) const {
    float room = axis == 1 && wraps ? RectOf(*this).Size().x + 0.01f : 1e9f;
    auto lines = BreakLines(static_cast<float>(fontSize), room);
    if (axis == 1) return GetFont()->LineHeight(static_cast<float>(fontSize)) * lineSpacing * lines.size();
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    return widest;
}

void TextGraphic::Fill(GraphicMesh& mesh) {
    if (text.empty()) return;
    Rect area = GetRectTransform().GetRect();
    Ref<Font> font = GetFont();
    font->Request(text, static_cast<float>(fontSize));
    float size = static_cast<float>(fontSize), height = 0;
    std::vector<Line> lines;
    for (;; size *= 0.95f) {
        lines = BreakLines(size, wraps ? area.width + 0.01f : 1e9f);
        height = font->LineHeight(size) * lineSpacing * lines.size();
        float widest = 0;
        for (const Line& line : lines) widest = std::max(widest, line.width);
        if (!fitsRect || size < 8 || (height <= area.height && widest <= area.width + 0.1f)) break;
    }
    int column = static_cast<int>(alignment) % 3, row = static_cast<int>(alignment) / 3;
    float lineHeight = font->LineHeight(size) * lineSpacing;
    float top = area.YMax() - (area.height - height) * row * 0.5f;
    for (const Line& line : lines) {
        // Capitals stand in the middle of their line.
        float baseline = top - lineHeight / 2 - size * 0.35f;
        float pen = area.x + (area.width - line.width) * column * 0.5f;
        char32_t before = 0;
        for (char32_t letter : line.letters) {
            Glyph glyph = font->GetGlyph(letter, size);
            if (before) pen += font->Kerning(before, letter, size);
            if (glyph.maxX > glyph.minX)
                mesh.AddQuad(
                    {pen + glyph.minX, baseline + glyph.minY, glyph.maxX - glyph.minX, glyph.maxY - glyph.minY},
                    {glyph.bottomLeft.x, glyph.bottomLeft.y, glyph.topRight.x - glyph.bottomLeft.x,
                        glyph.topRight.y - glyph.bottomLeft.y},
                    color, 1);
            pen += glyph.advance + letterSpacing;
            before = letter;
        }
        top -= lineHeight;
    }
}

}

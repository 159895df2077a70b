#include "engine/ui/Text.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace Engine {

DESCRIBED(TextGraphic)

void TextGraphic::OnEnable() {
    Listen(Font::OnTextureRebuilt, &TextGraphic::RefreshLetters);
    MarkChanged(); // the font may have been laid out anew meanwhile
}

void TextGraphic::RefreshLetters(Font& font) {
    if (GetFont() == &font) MarkChanged();
}

std::vector<TextGraphic::Letter> TextGraphic::Letters() const {
    // Nobody reads more in one place, and some texts come from outside.
    constexpr std::size_t most = 10000;
    Ref<Font> font = GetFont();
    std::vector<Letter> letters;
    for (char32_t character : Text::ToCodePoints(std::string_view(text).substr(0, 4 * most))) {
        if (character == '\r') continue;
        if (letters.size() == most) break;
        letters.push_back({character, font->GetGlyph(character, 1).advance,
            letters.empty() ? 0 : font->Kerning(letters.back().character, character, 1)});
    }
    return letters;
}

std::vector<TextGraphic::Line> TextGraphic::BreakLines(std::span<const Letter> letters, float size, float room) const {
    constexpr std::size_t none = std::string::npos;
    std::vector<Line> lines;
    std::size_t start = 0, space = none;
    float width = 0, widthAtSpace = 0;
    auto finish = [&](std::size_t end, std::size_t next) {
        lines.push_back({letters.subspan(start, end - start), std::exchange(width, 0)});
        start = next;
        space = none;
    };
    for (std::size_t i = 0; i < letters.size(); i++) {
        char32_t letter = letters[i].character;
        if (letter == '\n') {
            finish(i, i + 1);
            continue;
        }
        float step = letters[i].advance * size + letterSpacing + (i > start ? letters[i].kerning * size : 0);
        if (letter == ' ') {
            space = i;
            widthAtSpace = width;
        }
        width += step;
        if (width <= room || letter == ' ' || i == start) continue;
        // The word that doesn't fit starts the next line; one longer than a line is cut.
        bool isCut = space == none;
        width = isCut ? width - step : widthAtSpace;
        isCut ? finish(i, i) : finish(space, space + 1);
        for (std::size_t kept = start; kept <= i; kept++) width += letters[kept].advance * size + letterSpacing;
    }
    finish(letters.size(), letters.size());
    return lines;
}

float TextGraphic::PreferredSize(int axis) const {
    float room = axis == 1 && wraps ? RectOf(*this).Size().x + 0.01f : 1e9f;
    auto letters = Letters();
    auto lines = BreakLines(letters, static_cast<float>(fontSize), room);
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
    auto letters = Letters();
    std::vector<Line> lines;
    for (;; size *= 0.95f) {
        lines = BreakLines(letters, size, wraps ? area.width + 0.01f : 1e9f);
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
        for (const Letter& letter : line.letters) {
            Glyph glyph = font->GetGlyph(letter.character, size);
            if (&letter != line.letters.data()) pen += letter.kerning * size;
            if (glyph.maxX > glyph.minX)
                mesh.AddQuad(
                    {pen + glyph.minX, baseline + glyph.minY, glyph.maxX - glyph.minX, glyph.maxY - glyph.minY},
                    {glyph.bottomLeft.x, glyph.bottomLeft.y, glyph.topRight.x - glyph.bottomLeft.x,
                        glyph.topRight.y - glyph.bottomLeft.y},
                    color, 1);
            pen += glyph.advance + letterSpacing;
        }
        top -= lineHeight;
    }
}

}

/*
 * Supplies the measures and texture places of letters, either from the asset's own table or drawn
 * on demand with an engine font. For a drawn font the work has two steps: asking for a letter
 * measures and notes it, and a later call fetches the texture places for all noted letters at
 * once. Inst prepares the data and has to come before the other calls.
 */
#include "legacy/toolkit/brimFontData.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace Modules::Legacy {

DESCRIBED(brimFontChar)
DESCRIBED(brimFontKerning)
DESCRIBED(brimFontData)

Ref<brimFontData> brimFontData::FromFont(Ref<Font> font, float size, std::string characters) {
    auto data = Make<brimFontData>();
    data->font = font;
    data->fontSize = size;
    data->characters = std::move(characters);
    return data;
}

Ref<brimFontData> brimFontData::Inst() {
    Ref<brimFontData> inst = FindPlatformInstance(*this, platforms, platformSpecificData);
    if (inst) inst->Init();
    return inst;
}

void brimFontData::Init() {
    if (std::exchange(isInitialized, true)) return;
    letters = chars;
    if ((isDrawn = font && chars.empty())) {
        materialInst = material ? Duplicate(*material) : Make<Material>("Text");
        lineHeight = font->LineHeight(fontSize);
        // Needs the line height from above, and the drawing after it needs the material.
        for (char32_t letter : Text::ToCodePoints(characters)) GetCharForIndex(letter);
        return DrawNewLetters();
    }
    materialInst = needMaterialInstance && material ? Duplicate(*material) : material;
    if (auto sprites = spriteCollection ? spriteCollection->Inst() : spriteCollection)
        materialInst = sprites->MaterialInstOf(material);
    if (!materialInst && spriteCollection)
        Log::Error("Fatal error - font from sprite collection is has an invalid material");
}

void brimFontData::DrawNewLetters() {
    if (!std::exchange(hasNewLetters, false)) return;
    std::u32string text;
    // Old letters are requested along with the new, as their places are read again below.
    for (const auto& [code, letter] : letters) text += char32_t(code);
    font->Request(Text::ToUtf8(text), fontSize);
    bool hasMoved = false;
    for (auto& [code, letter] : letters) {
        Glyph glyph = font->GetGlyph(char32_t(code), fontSize);
        // A letter whose uv1 is still zero has not been placed before, so it doesn't count as
        // moved.
        hasMoved |= letter.uv1 != Vector2(0) && letter.uv0 != glyph.topLeft;
        letter.uv0 = glyph.topLeft;
        letter.uv1 = glyph.bottomRight;
    }
    // Older meshes keep the former material with its former texture. Fetch MaterialInst again
    // after this call, since it may be another one.
    if (hasMoved) materialInst = Duplicate(*materialInst);
    // The font moves its letters about in its own texture.
    materialInst->SetMainTexture(Duplicate(*font->GetTexture()));
}

const brimFontChar& brimFontData::GetCharForIndex(char32_t code) {
    static const brimFontChar none;
    auto found = letters.find(int(code));
    if (found == letters.end() && isDrawn) {
        Glyph glyph = font->GetGlyph(code, fontSize);
        // Lifts the box from the baseline to the bottom of the line: with a line height of 50 and
        // an ascent of 40, a top at 30 becomes 40.
        float descent = lineHeight - font->Ascent(fontSize);
        found = letters.try_emplace(int(code)).first;
        found->second.p0 = {glyph.minX, glyph.maxY + descent};
        found->second.p1 = {glyph.maxX, glyph.minY + descent};
        found->second.advance = glyph.advance;
        // The measures hold from here on, but uv0 and uv1 stay zero until DrawNewLetters.
        hasNewLetters = true;
    }
    // Without a character 0 either, the result is an empty letter with no advance.
    if (found == letters.end()) found = letters.find(0);
    return found == letters.end() ? none : found->second;
}

float brimFontData::Kerning(char32_t first, char32_t second) const {
    if (isDrawn) return font->Kerning(first, second, fontSize);
    for (const auto& pair : kerning)
        if (pair.c0 == int(first) && pair.c1 == int(second)) return pair.amount;
    return 0;
}

}

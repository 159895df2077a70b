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
    if (!platformSpecificData) platformSpecificData = FindPlatformInstance(*this, platforms);
    if (platformSpecificData) platformSpecificData->Init();
    return platformSpecificData;
}

void brimFontData::Init() {
    if (std::exchange(isInitialized, true)) return;
    if (font && chars.empty()) DrawLetters();
    materialInst = needMaterialInstance && material ? Duplicate(*material) : material;
    if (auto sprites = spriteCollection ? spriteCollection->Inst() : spriteCollection)
        materialInst = sprites->MaterialInstOf(material);
    if (!materialInst && spriteCollection)
        Log::Error("Fatal error - font from sprite collection is has an invalid material");
}

void brimFontData::DrawLetters() {
    if (characters.empty())
        for (char letter = ' '; letter <= '~'; letter++) characters += letter;
    font->Request(characters, fontSize);
    lineHeight = font->LineHeight(fontSize);
    float descent = lineHeight - font->Ascent(fontSize);
    for (char32_t letter : Text::ToCodePoints(characters)) {
        Glyph glyph = font->GetGlyph(letter, fontSize);
        brimFontChar& drawn = chars[int(letter)];
        drawn.p0 = {glyph.minX, glyph.maxY + descent}, drawn.p1 = {glyph.maxX, glyph.minY + descent};
        drawn.uv0 = glyph.topLeft, drawn.uv1 = glyph.bottomRight;
        drawn.advance = glyph.advance;
    }
    // The font moves its letters about in its own texture.
    material = Make<Material>("Text");
    material->SetMainTexture(Duplicate(*font->GetTexture()));
}

const brimFontChar& brimFontData::GetCharForIndex(char32_t code) const {
    static const brimFontChar none;
    auto found = chars.find(int(code));
    if (found == chars.end()) found = chars.find(0);
    return found == chars.end() ? none : found->second;
}

float brimFontData::Kerning(char32_t first, char32_t second) const {
    for (const auto& pair : kerning)
        if (pair.c0 == int(first) && pair.c1 == int(second)) return pair.amount;
    return 0;
}

}

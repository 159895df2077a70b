#pragma once

#include "engine/graphics/Font.h"
#include "legacy/toolkit/brimSpriteCollectionData.h"

namespace Modules::Legacy {

// A letter: its box from the upper left to the lower right corner, measured from the pen at the bottom of the line.
struct brimFontChar {
    Vector2 p0{0}, p1{0}, uv0{0}, uv1{0};
    bool flipped = false;
    std::array<Vector2, 4> gradientUv{};
    float advance = 0;
    int channel = 0; // of a font that keeps several letters in one place
    DESCRIBE(brimFontChar, (), p0, p1, uv0, uv1, flipped, gradientUv, advance, channel)
};

struct brimFontKerning {
    int c0 = 0, c1 = 0;
    float amount = 0;
    DESCRIBE(brimFontKerning, (), c0, c1, amount)
};

// Letters in a texture. They are given, or drawn with one of the engine's fonts when the font is first used.
class brimFontData : public Engine::Asset {
public:
    static Ref<brimFontData> FromFont(Ref<Font> font, float size, std::string characters = {});

    // The variant for the current platform, ready to draw.
    Ref<brimFontData> Inst();
    // That of the character 0 for one that the font lacks.
    const brimFontChar& GetCharForIndex(char32_t code) const;
    float Kerning(char32_t first, char32_t second) const;
    Ref<Material> MaterialInst() const { return materialInst; }
    Ref<brimSpriteCollectionData> SpriteCollection() const { return spriteCollection; }

    int version = 3;
    float lineHeight = 0;
    bool isPacked = false, premultipliedAlpha = false, textureGradients = false;
    int gradientCount = 1;
    Vector2 texelSize{1};
    float invOrthoSize = 1;
    Vector2 resultMeshCustomOffset{0};

private:
    void Init();
    void DrawLetters();

    std::map<int, brimFontChar> chars;
    std::vector<brimFontKerning> kerning;
    Ref<Material> material, materialInst;
    bool needMaterialInstance = false;
    Ref<brimSpriteCollectionData> spriteCollection; // whose texture holds the letters
    Ref<Font> font;
    float fontSize = 40;
    std::string characters; // all of plain text when empty
    std::map<std::string, std::string> platforms;
    Ref<brimFontData> platformSpecificData;
    bool isInitialized = false;
    DESCRIBE(brimFontData, Engine::Asset, version, lineHeight, isPacked, premultipliedAlpha, textureGradients,
        gradientCount, texelSize, invOrthoSize, resultMeshCustomOffset, chars, kerning, material, needMaterialInstance,
        spriteCollection, font, fontSize, characters, platforms)
};

}

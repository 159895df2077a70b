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

// Letters in a texture. They are given, or drawn with one of the engine's fonts as texts need them.
class brimFontData : public Engine::Asset {
public:
    static Ref<brimFontData> FromFont(Ref<Font> font, float size, std::string characters = {});

    // The variant for the current platform, ready to draw.
    Ref<brimFontData> Inst();
    // The letter for a character. One that the font lacks is drawn as the character 0.
    const brimFontChar& GetCharForIndex(char32_t code);
    // Brings the letters that were asked for since the last call into the texture. Do it before you read their places
    // there. Meshes that were made before stay right, and keep the material that they have.
    void DrawNewLetters();
    float Kerning(char32_t first, char32_t second) const;
    Ref<Material> MaterialInst() const { return materialInst; }
    Ref<brimSpriteCollectionData> SpriteCollection() const { return spriteCollection; }

    int version = 3;
    float lineHeight = 0;
    bool isPacked = false, premultipliedAlpha = false, textureGradients = false;
    int gradientCount = 1;
    Vector2 texelSize{1};
    float invOrthoSize = 0, halfTargetHeight = 960; // of the camera for which the font was made, if there was one
    Vector2 resultMeshCustomOffset{0};

private:
    void Init();

    std::map<int, brimFontChar> chars;
    std::vector<brimFontKerning> kerning;
    Ref<Material> material, materialInst;
    bool needMaterialInstance = false;
    Ref<brimSpriteCollectionData> spriteCollection; // whose texture holds the letters
    Ref<Font> font;
    float fontSize = 40;
    std::string characters; // drawn from the start, before a text asks for them
    std::map<std::string, std::string> platforms;
    std::optional<Ref<brimFontData>> platformSpecificData;
    std::map<int, brimFontChar> letters; // those of the asset, or all that were drawn
    bool isInitialized = false, isDrawn = false, hasNewLetters = false;
    DESCRIBE(brimFontData, Engine::Asset, version, lineHeight, isPacked, premultipliedAlpha, textureGradients,
        gradientCount, texelSize, invOrthoSize, halfTargetHeight, resultMeshCustomOffset, chars, kerning, material,
        needMaterialInstance, spriteCollection, font, fontSize, characters, platforms)
};

}

#pragma once

#include "engine/core/Event.h"
#include "engine/graphics/Font.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/board/PolygonData.h"

namespace Game {

// The streams of a mesh that digits are added to. Those that a mesh doesn't have are null.
struct DigitStreams {
    std::vector<Engine::Vector3>& vertices;
    std::vector<Engine::Color>& colors;
    std::vector<Engine::Vector2>& uvs;
    std::vector<Engine::Vector2>* fontScale;
    std::vector<Engine::Vector2>* layersIdx;
    std::vector<int>& triangles;
    std::vector<Engine::Vector3>& normals;
};

// Keeps the ten digits ready in the font's texture and lays numbers out for the pieces.
class NumbersFontManager : public Modules::General::SingletonBehaviour<NumbersFontManager> {
public:
    // The digits have moved within the font's texture. Whoever shows numbers must look their places up again.
    static inline Engine::EventOf<NumbersFontManager> FontTextureRebuilt;
    // In units of the board. The greatest zoom shows the smallest number at a tenth of this size: the larger it is, the
    // farther the player can zoom in. So even on a laptop's screen each digit is 10 pixels high.
    static constexpr float FontSize = 375;
    // Digits are drawn larger than their size says, so that a number fills the circle within its piece.
    static constexpr float GlyphSize = FontSize * 1.35f;
    // Numbers of this size and above show on the screen; smaller ones are faded out.
    static constexpr float SmallestShown = 12.75f;
    // On the board no number is larger, however much room it has.
    static constexpr float LargestScale = 0.23f;

    Engine::Ref<Engine::Font> NumbersFont();
    Engine::Ref<Engine::Texture> NumbersTexture() { return NumbersFont()->GetTexture(); }

    // Adds four corners and two triangles for each digit, so that the number stands around the centre.
    void AddNumberData(DigitStreams streams, float centerX, float centerY, int sourceVertCount, PieceNumber number,
        Engine::Color color, float scale, int layerIndex);
    // Where the number's digits lie in the texture: four corners for each, in the order of its mesh.
    std::vector<Engine::Vector2> TexCoords(PieceNumber number);
    Engine::Glyph GetInfo(char32_t character) { return NumbersFont()->GetGlyph(character, GlyphSize); }

    // How large a number fits into a piece.
    static float CalculateFontScale(
        const std::vector<Engine::Vector3>& vertices, Engine::Vector2 incenter, PieceNumber number);

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;

private:
    void OnTextureRebuilt(Engine::Font& font);
    Engine::Ref<Engine::Font> numbersFont;

    DESCRIBE(NumbersFontManager, SingletonBehaviour<NumbersFontManager>, numbersFont)
};

}

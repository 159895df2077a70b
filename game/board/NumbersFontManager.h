#pragma once

#include "engine/core/Event.h"
#include "engine/graphics/Font.h"
#include "framework/general/helpers/SingletonBehaviour.h"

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
    // The digits lie elsewhere in the texture now: whoever shows some reads their places again.
    static inline Engine::Event<> FontTextureRebuilt;
    static constexpr float FontSize = 150;

    Engine::Ref<Engine::Font> NumbersFont();
    Engine::Ref<Engine::Texture> NumbersTexture() { return NumbersFont()->GetTexture(); }

    // Adds four corners and two triangles for each digit, the number's middle at the centre.
    void AddNumberData(DigitStreams streams, float centerX, float centerY, int sourceVertCount, int number,
        Engine::Color color, float scale, int layerIndex);
    Engine::Glyph GetInfo(char32_t character) { return NumbersFont()->GetGlyph(character, FontSize); }

    // How large a number fits into a piece.
    static float CalculateFontScale(const std::vector<Engine::Vector3>& vertices, Engine::Vector2 incenter, int idx);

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

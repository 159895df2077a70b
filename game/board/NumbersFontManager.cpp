#include "game/board/NumbersFontManager.h"

#include "game/board/GeometryHelper.h"
#include "ui/registry/ContentStorage.h"

namespace Game {

using Engine::Font;
using Engine::Ref;

DESCRIBED(NumbersFontManager)

static constexpr const char* Numbers = "0123456789";

// A scene that names no font gets the registry's.
Ref<Font> NumbersFontManager::NumbersFont() {
    if (!numbersFont)
        if (auto storage = ContentStorage::Instance())
            numbersFont = storage->OriginalObjectByType(FontType::PtSans_bold).As<Font>();
    if (!numbersFont) numbersFont = Font::Bold();
    return numbersFont;
}

void NumbersFontManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    NumbersFont()->Request(Numbers, GlyphSize);
}

void NumbersFontManager::OnEnable() { Listen(Font::OnTextureRebuilt, &NumbersFontManager::OnTextureRebuilt); }

void NumbersFontManager::Update() { NumbersFont()->Request(Numbers, GlyphSize); }

void NumbersFontManager::OnTextureRebuilt(Font& font) {
    if (&font == numbersFont.Get()) FontTextureRebuilt();
}

void NumbersFontManager::AddNumberData(DigitStreams streams, float centerX, float centerY, int sourceVertCount,
    PieceNumber number, Engine::Color color, float scale, int layerIndex) {
    std::string digits = Digits(number);
    float width = 0, height = 0;
    for (char digit : digits) {
        Engine::Glyph glyph = GetInfo(digit);
        width += glyph.maxX - glyph.minX;
        height = std::max(height, glyph.maxY - glyph.minY);
    }
    float x = centerX - width * scale / 2, y = centerY - height * scale / 2;
    for (char digit : digits) {
        Engine::Glyph glyph = GetInfo(digit);
        float left = x + glyph.minX * scale, right = x + glyph.maxX * scale, bottom = y + glyph.minY * scale,
              top = y + glyph.maxY * scale;
        streams.vertices.insert(
            streams.vertices.end(), {{left, top, -1}, {right, top, -1}, {right, bottom, -1}, {left, bottom, -1}});
        streams.colors.insert(streams.colors.end(), 4, color);
        streams.normals.insert(streams.normals.end(), 4, Engine::Vector3(static_cast<float>(number), -1, 0));
        if (streams.fontScale) streams.fontScale->insert(streams.fontScale->end(), 4, Engine::Vector2(scale));
        if (streams.layersIdx) streams.layersIdx->insert(streams.layersIdx->end(), 4, Engine::Vector2(layerIndex));
        int first = sourceVertCount + static_cast<int>(streams.vertices.size()) - 4;
        streams.triangles.insert(streams.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        x += glyph.advance * scale;
    }
    std::vector<Engine::Vector2> places = TexCoords(number);
    streams.uvs.insert(streams.uvs.end(), places.begin(), places.end());
}

std::vector<Engine::Vector2> NumbersFontManager::TexCoords(PieceNumber number) {
    std::vector<Engine::Vector2> places;
    for (char digit : Digits(number)) {
        Engine::Glyph glyph = GetInfo(digit);
        places.insert(places.end(), {glyph.topLeft, glyph.topRight, glyph.bottomRight, glyph.bottomLeft});
    }
    return places;
}

float NumbersFontManager::CalculateFontScale(
    const std::vector<Engine::Vector3>& vertices, Engine::Vector2 incenter, PieceNumber number) {
    float digits = static_cast<float>(Digits(number).size());
    return GeometryHelper::GetDistance(incenter, vertices[0], vertices[1]) / FontSize * (1 - 0.15f * digits) * 1.5f;
}

}

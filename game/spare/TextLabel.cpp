#include "game/spare/TextLabel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/scene/SceneObject.h"

namespace Game {

using Engine::Color, Engine::Glyph, Engine::RectOf, Engine::Vector2, Engine::Vector3;

DESCRIBED(TextLabel)

Engine::MeshRenderer& TextLabel::Renderer() { return *Owner().NeedComponent<Engine::MeshRenderer>(); }

void TextLabel::OnEnable() {
    Listen(Engine::Font::OnTextureRebuilt, &TextLabel::RefreshLetters);
    isDirty = true; // the font's texture may have changed meanwhile
    UpdateView();
}

// The font's own material, unless the letters have an effect.
Engine::Ref<Engine::Material> TextLabel::Material() {
    if (fxVariant == ShaderVariant::Alpha) return font->GetMaterial();
    if (!fxMaterial) fxMaterial = Engine::Make<Engine::Material>("Text");
    fxMaterial->SetMainTexture(font->GetTexture());
    fxMaterial->SetKeyword("SCALE", true);
    fxMaterial->SetKeyword("ARISE", fxVariant == ShaderVariant::AlphaAriseScaleFX);
    return fxMaterial;
}

// The label is rebuilt at once, since its letters may be drawn before the next update, and once more then, in case the
// font's notice came in the middle of a rebuild.
void TextLabel::RefreshLetters(Engine::Font& rebuilt) {
    if (&rebuilt != font.Get()) return;
    isDirty = true;
    if (mesh) RebuildMesh();
}

void TextLabel::SetColor(Color value) {
    bool isSameInk = value.r == color.r && value.g == color.g && value.b == color.b;
    color = value;
    if (!isSameInk)
        isDirty = true;
    else if (mesh)
        ShowOpacity();
}

void TextLabel::ShowOpacity() { Renderer().ChangeValues().Set("_Color", Engine::Vector4(1, 1, 1, color.a)); }

void TextLabel::SetRectBind(RectBindMode value) {
    if (value != RectBindMode::None && !GetComponent<Engine::RectTransform>())
        return Engine::Log::Error("Text Label: Rect Transform not found! Add one to use autosize feature!");
    Change(rectBind, value);
    if (value != RectBindMode::FitIn) SetMaxSize(0, 0);
    OnRectChanged();
}

void TextLabel::OnRectChanged() {
    if (rectBind == RectBindMode::DriveSize && size != Vector2(0)) DriveRect();
    if (rectBind == RectBindMode::Downscale) isDirty = true; // its room may be known only now
    if (rectBind != RectBindMode::FitIn) return;
    Vector2 room = RectOf(*this).Size();
    SetMaxSize(static_cast<int>(room.x), static_cast<int>(room.y));
}

void TextLabel::DriveRect() {
    for (int axis : {0, 1})
        if (RectOf(*this).Size()[axis] != size[axis]) RectOf(*this).SetSize(axis, size[axis]);
}

void TextLabel::UpdateView() {
    if (!font) return;
    font->Request(text, static_cast<float>(fontSize));
    if (!std::exchange(isDirty, false)) return;
    fontSize += std::exchange(shrunkBy, 0);
    RebuildMesh();
    if (rectBind == RectBindMode::Downscale) {
        for (float room = RectOf(*this).Size().x; room > 0 && size.x > room && fontSize > 1; RebuildMesh()) {
            fontSize--;
            shrunkBy++;
        }
    } else if (rectBind == RectBindMode::DriveSize) {
        DriveRect();
    }
    OnRebuilded(*this);
}

float TextLabel::LineStep() const {
    auto letters = static_cast<float>(std::max(fontSize, 1));
    return std::floor(font->LineHeight(letters) / letters) * letters + static_cast<float>(spacingY);
}

Vector2 TextLabel::Measure(const TextLabelInfo& info) const {
    if (info.lines.empty()) return Vector2(0);
    return {info.MaxLength(),
        font->Ascent(static_cast<float>(fontSize)) + LineStep() * static_cast<float>(info.lines.size() - 1)};
}

TextLabelInfo TextLabel::GetWrappedText() const {
    TextLabelInfo info;
    if (!font || text.empty()) return info;
    std::u32string letters = Engine::Text::ToCodePoints(text), line;
    std::size_t lineLimit =
        maxHeight > 0 ? static_cast<std::size_t>(static_cast<float>(maxHeight) / LineStep()) : letters.size() + 1;
    std::size_t wordStart = 0;
    bool isLineEmpty = true;
    float width = 0, widthOfWords = 0; // with and without the word that is being read

    auto addWord = [&](std::size_t end) {
        if (!isLineEmpty) line += U' ';
        if (wordStart < end) line += letters.substr(wordStart, end - wordStart);
    };
    // False when there is no room for another line.
    auto endLine = [&](float lineWidth) {
        info.lines.push_back(std::exchange(line, {}));
        info.widths.push_back(lineWidth);
        isLineEmpty = true;
        width = widthOfWords = 0;
        return info.lines.size() <= lineLimit;
    };
    for (std::size_t i = 0; i < letters.size(); i++) {
        char32_t letter = letters[i];
        if (letter == U'\n') {
            addWord(i);
            wordStart = i + 1;
            if (!endLine(width)) return info;
            continue;
        }
        float advance = font->GetGlyph(letter, static_cast<float>(fontSize)).advance + static_cast<float>(spacingX);
        bool isAfterDigit = breakDigits && i > 0 && letters[i - 1] >= U'0' && letters[i - 1] <= U'9';
        if (letter == U' ' && wordStart < i && !isAfterDigit) {
            addWord(i);
            isLineEmpty = false;
            wordStart = i + 1;
            widthOfWords = width;
        }
        width += advance;
        if (maxWidth <= 0 || std::lround(width) <= maxWidth) continue;
        if (!isLineEmpty) {
            // The word goes to the next line.
            if (!endLine(widthOfWords)) return info;
            i = wordStart - 1;
        } else if (wordStart < i) {
            // A word that is wider than a line is cut.
            addWord(i);
            wordStart = letter == U' ' ? i + 1 : i;
            if (!endLine(width - advance)) return info;
            width = letter == U' ' ? 0 : advance;
        }
    }
    if (wordStart < letters.size() || !isLineEmpty || letters.back() == U'\n') {
        if (wordStart < letters.size()) addWord(letters.size());
        endLine(wordStart < letters.size() ? width : widthOfWords);
    }
    return info;
}

void TextLabel::RebuildMesh() {
    if (!mesh) {
        mesh = Engine::Make<Engine::Mesh>();
        Owner().NeedComponent<Engine::MeshFilter>()->SetSharedMesh(mesh);
    }
    Renderer().SetSharedMaterial(Material());
    ShowOpacity();

    struct Copy {
        Vector3 offset;
        Color color;
    };
    std::vector<Copy> copies; // from the back to the front
    if (effect == TextEffect::Shadow || effect == TextEffect::OutlineAndShadow)
        copies.push_back({{shadowOffset, 2}, shadowColor});
    if (effect == TextEffect::Outline || effect == TextEffect::OutlineAndShadow)
        for (Vector2 side : {Vector2(1, 0), {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}})
            copies.push_back({{side * outlineSize, 1}, outlineColor});
    copies.push_back({Vector3(0), {color.r, color.g, color.b, 1}});

    TextLabelInfo info = GetWrappedText();
    float step = LineStep(), ascent = font->Ascent(static_cast<float>(fontSize)),
          above = step * static_cast<float>(std::max<std::size_t>(info.lines.size(), 1) - 1);
    float top = vertical == VerticalAlignment::Center ? (above - ascent) / 2
        : vertical == VerticalAlignment::Top          ? above
                                                      : -ascent;
    std::vector<Vector3> vertices, normals; // from the letter's middle; z counts the letters of a line
    std::vector<Color> colors;
    std::vector<Vector2> places;
    std::vector<int> triangles;
    for (const Copy& copy : copies) {
        Vector3 pen(0, top, 0);
        for (std::size_t i = 0; i < info.lines.size(); i++, pen.y -= step) {
            pen.x = horizontal == HorizontalAlignment::Center ? -info.widths[i] / 2
                : horizontal == HorizontalAlignment::Left     ? 0
                                                              : -info.widths[i];
            float index = 0;
            for (char32_t letter : info.lines[i]) {
                Glyph glyph = font->GetGlyph(letter, static_cast<float>(fontSize));
                if (letter != U' ') {
                    int first = static_cast<int>(vertices.size());
                    Vector2 middle(glyph.minX + glyph.maxX, glyph.minY + glyph.maxY);
                    for (Vector2 corner : {Vector2(glyph.minX, glyph.maxY), {glyph.maxX, glyph.maxY},
                             {glyph.maxX, glyph.minY}, {glyph.minX, glyph.minY}}) {
                        vertices.push_back(pen + copy.offset + Vector3(corner, 0));
                        normals.push_back({corner - middle / 2.0f, index});
                    }
                    places.insert(places.end(), {glyph.topLeft, glyph.topRight, glyph.bottomRight, glyph.bottomLeft});
                    colors.insert(colors.end(), 4, copy.color);
                    triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
                }
                pen.x += glyph.advance + static_cast<float>(spacingX);
                index++;
            }
        }
    }
    size = Measure(info);
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetColors(std::move(colors));
    mesh->SetTexCoords(0, std::move(places));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
}

}

#pragma once

#include "engine/graphics/Colored.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/RectTransform.h"

namespace Game {

// A text broken into lines.
struct TextLabelInfo {
    std::vector<std::u32string> lines;
    std::vector<float> widths;
    float MaxLength() const { return widths.empty() ? 0 : *std::max_element(widths.begin(), widths.end()); }
};

// Words in the world: a mesh of letters with outline and shadow. It is made anew in the frame after a change.
class TextLabel : public Engine::Component, public Engine::IColored {
public:
    enum class HorizontalAlignment { Center, Left, Right };
    enum class VerticalAlignment { Center, Top, Bottom };
    enum class TextEffect { None, Outline, Shadow, OutlineAndShadow };
    // How letters come with the label's opacity: they grow, all at once or one after the other.
    enum class ShaderVariant { Alpha, AlphaScaleFX, AlphaAriseScaleFX };
    enum class RectBindMode { None, FitIn, DriveSize, Downscale };

    Engine::EventOf<TextLabel, TextLabel&> OnRebuilded;

    const std::string& Text() const { return text; }
    void SetText(std::string value) { Change(text, std::move(value)); }
    void SetFont(Engine::Ref<Engine::Font> value) { Change(font, value); }
    int FontSize() const { return fontSize; }
    void SetFontSize(int value) {
        Change(fontSize, value);
        shrunkBy = 0;
    }
    Engine::Color GetColor() const override { return color; }
    void SetColor(Engine::Color value) override;
    void SetAlignment(HorizontalAlignment across, VerticalAlignment along) {
        Change(horizontal, across);
        Change(vertical, along);
    }
    void SetSpacing(int betweenLetters, int betweenLines) {
        Change(spacingX, betweenLetters);
        Change(spacingY, betweenLines);
    }
    // The size that the text may take, 0 for no limit. A line that begins beyond the height is cut.
    void SetMaxSize(int width, int height) {
        Change(maxWidth, std::max(width, 0));
        Change(maxHeight, std::max(height, 0));
    }
    // A space after a digit doesn't end a line.
    void SetBreakDigits(bool value) { Change(breakDigits, value); }
    void SetEffect(TextEffect value) { Change(effect, value); }
    void SetOutline(float size, Engine::Color value) {
        Change(outlineSize, size);
        Change(outlineColor, value);
    }
    void SetShadow(Engine::Vector2 offset, Engine::Color value) {
        Change(shadowOffset, offset);
        Change(shadowColor, value);
    }
    void SetFxVariant(ShaderVariant value) { Change(fxVariant, value); }
    // The text keeps to its rectangle, gives it its own size, or gets smaller letters until it fits.
    void SetRectBind(RectBindMode value);
    void SetSortingOrder(int value) { Renderer().SetSortingOrder(value); }

    Engine::Ref<Engine::Font> Font() const { return font; }
    HorizontalAlignment Horizontal() const { return horizontal; }
    VerticalAlignment Vertical() const { return vertical; }
    int SpacingX() const { return spacingX; }
    int SpacingY() const { return spacingY; }
    int MaxWidth() const { return maxWidth; }
    int MaxHeight() const { return maxHeight; }
    bool BreakDigits() const { return breakDigits; }
    TextEffect Effect() const { return effect; }
    float OutlineSize() const { return outlineSize; }
    Engine::Color OutlineColor() const { return outlineColor; }
    Engine::Vector2 ShadowOffset() const { return shadowOffset; }
    Engine::Color ShadowColor() const { return shadowColor; }
    ShaderVariant FxVariant() const { return fxVariant; }
    RectBindMode RectBind() const { return rectBind; }
    // Something has changed since the letters were last built.
    bool Dirty() const { return isDirty; }

    // The size of the text as it was last built, or will be when it never was; ForceRebuildAndUpdate brings it up to
    // date.
    Engine::Vector2 Size() const { return size == Engine::Vector2(0) ? Measure(GetWrappedText()) : size; }
    void ForceRebuildAndUpdate() {
        isDirty = true;
        UpdateView();
    }
    TextLabelInfo GetWrappedText() const;

protected:
    void OnEnable() override;
    void OnRectChanged() override;
    void Update() override { UpdateView(); }

private:
    template <class Value> void Change(Value& member, Value value) {
        if (member == value) return;
        member = std::move(value);
        isDirty = true;
    }
    void UpdateView();
    void DriveRect();
    void RebuildMesh();
    void ShowOpacity();
    void RefreshLetters(Engine::Font& rebuilt);
    Engine::MeshRenderer& Renderer();
    Engine::Ref<Engine::Material> Material();
    // How far apart lines stand: whole font sizes, and the spacing.
    float LineStep() const;
    Engine::Vector2 Measure(const TextLabelInfo& info) const;

    Engine::Ref<Engine::Font> font;
    std::string text;
    int shrunkBy = 0; // for the present text
    int fontSize = 24, spacingX = 0, spacingY = 0, maxWidth = 0, maxHeight = 0;
    HorizontalAlignment horizontal{};
    VerticalAlignment vertical{};
    bool breakDigits = true;
    TextEffect effect{};
    float outlineSize = 0;
    Engine::Color outlineColor{1, 0, 0, 1}, shadowColor{0, 0, 0, 0.3f}, color{0, 0, 0, 1};
    Engine::Vector2 shadowOffset{3, -3}, size{0};
    RectBindMode rectBind{};
    ShaderVariant fxVariant{};

    bool isDirty = true;
    Engine::Ref<Engine::Mesh> mesh;
    Engine::Ref<Engine::Material> fxMaterial;
    DESCRIBE(TextLabel, Engine::Component, font, text, fontSize, shrunkBy, spacingX, spacingY, maxWidth, maxHeight,
        horizontal, vertical, breakDigits, effect, outlineSize, outlineColor, shadowOffset, shadowColor, color,
        rectBind, fxVariant)
};
DESCRIBE_ENUM(TextLabel::HorizontalAlignment, Center, Left, Right)
DESCRIBE_ENUM(TextLabel::VerticalAlignment, Center, Top, Bottom)
DESCRIBE_ENUM(TextLabel::TextEffect, None, Outline, Shadow, OutlineAndShadow)
DESCRIBE_ENUM(TextLabel::ShaderVariant, Alpha, AlphaScaleFX, AlphaAriseScaleFX)
DESCRIBE_ENUM(TextLabel::RectBindMode, None, FitIn, DriveSize, Downscale)

}

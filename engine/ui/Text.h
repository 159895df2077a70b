#pragma once

#include <span>

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace Engine {

ENUMERATION(FontWeight, Regular, Bold)

// Words in the interface's font, broken into lines where the rectangle ends.
class TextGraphic : public Graphic, public ILayoutElement {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string value) {
        if (Change(text, std::move(value))) Layout::MarkForRebuild(Owner());
    }
    int FontSize() const { return fontSize; }
    void SetFontSize(int value) {
        if (Change(fontSize, value)) Layout::MarkForRebuild(Owner());
    }
    Corner Alignment() const { return alignment; }
    void SetAlignment(Corner value) { Change(alignment, value); }
    void SetWeight(FontWeight value) {
        if (Change(weight, value)) Layout::MarkForRebuild(Owner());
    }
    void SetLineSpacing(float value) {
        if (Change(lineSpacing, value)) Layout::MarkForRebuild(Owner());
    }
    void SetFitsRect(bool value) { Change(fitsRect, value); }

    Ref<Font> GetFont() const override { return weight == FontWeight::Bold ? Font::Bold() : Font::Regular(); }
    float PreferredSize(int axis) const override;

protected:
    void OnEnable() override;
    void Fill(GraphicMesh& mesh) override;

private:
    struct Letter {
        char32_t character;
        float advance, kerning; // at the size 1; the kerning to the one before
    };
    struct Line {
        std::span<const Letter> letters;
        float width;
    };
    std::vector<Letter> Letters() const;
    std::vector<Line> BreakLines(std::span<const Letter> letters, float size, float room) const;
    void RefreshLetters(Font& font);
    std::string text;
    int fontSize = 40;
    float lineSpacing = 1, letterSpacing = 0;
    Corner alignment = Corner::MiddleCenter;
    FontWeight weight = FontWeight::Bold;
    bool wraps = true;     // off, lines end only where the text says so
    bool fitsRect = false; // shrinks the letters until everything fits
    DESCRIBE(TextGraphic, Graphic, text, fontSize, lineSpacing, letterSpacing, alignment, weight, wraps, fitsRect)
};

}

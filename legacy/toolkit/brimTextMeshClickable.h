#pragma once

#include "legacy/toolkit/Colliders.h"
#include "legacy/toolkit/brimTextMesh.h"

namespace Modules::Legacy {

// A phrase of a text that can be touched. It is translated like a text.
struct ClickableLink {
    std::string clickableText;
    Ref<BoxCollider> boxCollider; // laid over the phrase
    // Where the phrase stands, in the text's own space: a rectangle for each line that it lies in. Those behind the
    // first have colliders beside the given one.
    std::vector<Rect> lines;
    std::vector<Ref<BoxCollider>> furtherColliders;
    DESCRIBE(ClickableLink, (), clickableText, boxCollider, furtherColliders)
};

// The lines under the links, on an object of their own.
class Underlining : public brimBaseMesh {
public:
    void Draw(Shape lines) { Show(std::move(lines)); }

protected:
    void OnAwake() override { NeedMaterial(); }
    DESCRIBE(Underlining, brimBaseMesh)
};

// A text with links. A phrase is coloured wherever it stands; the first time it can be touched and is underlined.
class brimTextMeshClickable : public brimTextMesh {
public:
    const std::vector<ClickableLink>& Clickables() const { return clickables; }
    void AddClickable(std::string phrase, Ref<BoxCollider> collider) {
        clickables.push_back({std::move(phrase), collider, {}, {}});
        ForceBuild();
    }
    void SetClickableColor(Color value) {
        clickableColor = value;
        ForceBuild();
    }
    bool Commit() override;

protected:
    Color ColorAt(int index, bool isLower, const InlineStyler& styler) override;

private:
    static constexpr int NoLink = -1, ColouredOnly = -2;
    int LinkAt(int index);
    // It fades with the text.
    Color LinkColor() const {
        return {clickableColor.r, clickableColor.g, clickableColor.b, clickableColor.a * GetColor().a};
    }
    void FindLinks();
    void PlaceLinks();
    void PlaceColliders(ClickableLink& link) const;
    void Underline();

    Color clickableColor = Color::White;
    std::vector<ClickableLink> clickables;
    // Half the height of the line under a link, and how far it lies above the bottom of the text's line, in percent of
    // that line.
    float lineThickness = 5, lineUpOffset = 8;
    Vector2 colliderExtends{0};
    std::vector<int> links; // which one each character of the original text belongs to
    Ref<Underlining> underlining;
    DESCRIBE(brimTextMeshClickable, brimTextMesh, clickableColor, clickables, lineThickness, lineUpOffset,
        colliderExtends, underlining)
};

}

#pragma once

#include "legacy/toolkit/Colliders.h"
#include "legacy/toolkit/brimTextMesh.h"

namespace Modules::Legacy {

// A phrase of a text that can be touched.
struct ClickableLink {
    std::string clickableText;
    Ref<BoxCollider> boxCollider; // laid over the phrase
    Bounds bounds;                // in the world
    bool IsValid() const { return boxCollider && !clickableText.empty(); }
    DESCRIBE(ClickableLink, (), clickableText, boxCollider)
};

// The lines under the links, on an object of their own.
class Underlining : public brimBaseMesh {
public:
    void Draw(Shape lines) { Show(std::move(lines)); }

protected:
    void OnAwake() override { NeedMaterial(); }
    DESCRIBE(Underlining, brimBaseMesh)
};

// A text with links: coloured, underlined, with a collider over each. They find their places when the text is laid into
// a cell.
class brimTextMeshClickable : public brimTextMesh {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;
    const std::vector<ClickableLink>& Clickables() const { return clickables; }
    void AddClickable(std::string phrase, Ref<BoxCollider> collider) {
        clickables.push_back({std::move(phrase), collider, {}});
    }
    void SetClickableColor(Color value) { clickableColor = value; }
    // Half the height of the line under a link, and how far it lies above the bottom of the text's line.
    void SetUnderline(float thickness, float upOffset) { lineThickness = thickness, lineUpOffset = upOffset; }
    // Colours the links' phrases in the text.
    void SetColors();
    // Lays colliders and lines to the phrases.
    void Rebuild();

private:
    Bounds GetBounds(const ClickableLink& link);
    void PlaceUnderlining();

    Color clickableColor = Color::White;
    std::vector<ClickableLink> clickables;
    float lineThickness = 5, lineUpOffset = 8;
    Vector2 colliderExtends{0};
    // As it was given, and with the colours of the links.
    std::string originalText, coloredText;
    Ref<Underlining> underlining;
    DESCRIBE(brimTextMeshClickable, brimTextMesh, clickableColor, clickables, lineThickness, lineUpOffset,
        colliderExtends, originalText, coloredText, underlining)
};

}

#pragma once

#include "legacy/toolkit/LayoutCell.h"
#include "legacy/toolkit/brimBaseMesh.h"
#include "legacy/toolkit/brimBaseSprite.h"
#include "legacy/toolkit/brimTextMeshData.h"

namespace Modules::Legacy {

// Draws a text with a bitmap font. All changes of a frame are drawn together at its end.
class brimTextMesh : public brimBaseMesh,
                     public ILayoutCellHandler,
                     public ISpriteCollectionForceBuild,
                     public IColored {
public:
    const std::string& GetText() const { return data.text; }
    void SetText(std::string value) { Change(data.text, std::move(value)); }
    Ref<brimFontData> GetFont() const { return data.font; }
    void SetFont(Ref<brimFontData> value);
    Color GetColor() const override { return data.color; }
    void SetColor(Color value) override {
        data.color = value;
        needsCommit = true;
    }
    TextAnchor GetAnchor() const { return data.anchor; }
    void SetAnchor(TextAnchor value) {
        data.anchor = value;
        needsCommit = true;
    }
    Vector3 Scale() const { return data.scale; }
    void SetScale(Vector3 value) { Change(data.scale, value); }
    void SetMaxTextLength(float value) { Change(data.maxTextLength, value); }
    void SetMaxTextHeight(float value) { Change(data.maxTextHeight, value); }
    void SetBreakMode(LineBreakMode value) { Change(data.breakMode, value); }
    void SetShouldScaleInCellSize(bool value) { Change(data.shouldScaleInCellSize, value); }
    void SetDisableNumberGrouping(bool value) { Change(data.disableNumberGrouping, value); }
    void SetUseShortNumbers(bool value) { Change(data.useShortNumbers, value); }
    void SetSpacing(float value) { Change(data.spacing, value); }
    void SetLineSpacing(float value) { Change(data.lineSpacing, value); }
    void SetKerning(bool value) { Change(data.kerning, value); }
    void SetSortingOrder(int value) override { brimBaseMesh::SetSortingOrder(data.renderLayer = value); }
    // The colour of the letters' lower edge, when there is a gradient.
    void SetColor2(Color value) { Change(data.color2, value); }
    void SetUseGradient(bool value) { Change(data.useGradient, value); }
    // The colour of what stands between the coloured parts of a text.
    void SetColorS(Color value) { Change(data.colorS, value); }
    // Chooses a column of the font's gradients. Behind the last one comes the first.
    void SetTextureGradient(int value) { Change(data.textureGradient, value); }
    // One pixel of the font becomes one of the screen.
    void MakePixelPerfect();

    // All settings. Change them through here, since the text is formatted anew then.
    const brimTextMeshData& Data() const { return data; }
    brimTextMeshData& ChangeData() {
        data.ClearFormattedText();
        needsCommit = true;
        return data;
    }
    const brimColoredText& FormattedText() { return data.FormattedText(); }
    Bounds CurrentMeshBounds() { return data.EstimatedMeshBounds(); }
    Bounds GetEstimatedMeshBoundsForString(const std::string& text) const {
        return data.EstimatedMeshBoundsForString(text);
    }
    // The corners of the last letter: upper left, upper right, lower left, lower right.
    std::array<Vector3, 4> LastLetterVertices();
    // Draws now. False, and nothing is seen, while there is no font.
    virtual bool Commit();

    void RepositionForCell(const LayoutCellInfo& info) override;
    bool UsesSpriteCollection(Ref<brimSpriteCollectionData> spriteCollection) const override;
    void ForceBuild() override { needsCommit = true; }

protected:
    void OnAwake() override;
    void LateUpdate() override;
    void RoundShiftChanged() override { needsCommit = true; }
    Sources GetSources() override;
    void SourcesChanged() override { needsCommit = true; }
    // The colour of the upper or lower edge of a character of the formatted text.
    virtual Color ColorAt(int index, bool isLower, const InlineStyler& styler);

private:
    template <class T> void Change(T& field, T value) {
        if (std::exchange(field, value) != value) data.ClearFormattedText();
        needsCommit = true;
    }

    brimTextMeshData data;
    int slots = 0; // letters that the mesh has room for; it never shrinks
    bool needsCommit = true;
    DESCRIBE(brimTextMesh, brimBaseMesh, data)
};

}

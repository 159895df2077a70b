#pragma once

#include "legacy/toolkit/brimBaseSprite.h"

namespace Modules::Legacy {

// A sprite as it is. A layout cell stretches it.
class brimSprite : public brimBaseSprite, public ILayoutCellHandler {
public:
    void RepositionForCell(const LayoutCellInfo& info) override;
    void ReshapeBounds(Vector3 minDelta, Vector3 maxDelta) override;

protected:
    void Build() override;
    DESCRIBE(brimSprite, brimBaseSprite)
};

// A sprite stretched to given dimensions, whose edges keep their width.
class brimSlicedSprite : public brimBaseSprite, public ILayoutCellHandler {
public:
    // The size, in pixels of the sprite.
    Vector2 Dimensions() const { return dimensions; }
    void SetDimensions(Vector2 value);
    Anchor GetAnchor() const { return anchor; }
    void SetAnchor(Anchor value);
    // Whether the middle is left out.
    bool BorderOnly() const { return borderOnly; }
    void SetBorderOnly(bool value) { Change(borderOnly, value); }
    bool CreateBoxCollider() const { return createBoxCollider; }
    void SetCreateBoxCollider(bool value) {
        createBoxCollider = value;
        UpdateCollider();
    }
    float BorderLeft() const { return Borders().borderLeft; }
    float BorderRight() const { return Borders().borderRight; }
    float BorderTop() const { return Borders().borderTop; }
    float BorderBottom() const { return Borders().borderBottom; }
    brimSliceBorders Borders() const {
        return Collection() ? Collection()->GetSliceBordersForSrite(SpriteId()) : brimSliceBorders();
    }
    void RepositionForCell(const LayoutCellInfo& info) override;

protected:
    void Build() override;
    void UpdateCollider() override;

private:
    void FillCell(const brimSpriteDefinition& sprite) override;
    void PermanentUpgradeLegacyMode();

    Vector2 dimensions{50};
    Anchor anchor = Anchor::MiddleCenter;
    bool borderOnly = false, createBoxCollider = false;
    // Older data have a scale in place of dimensions and an anchor. The first build turns them over.
    bool legacyMode = false;
    DESCRIBE(brimSlicedSprite, brimBaseSprite, dimensions, anchor, borderOnly, createBoxCollider, legacyMode)
};

// Shows only a part of a sprite.
class brimClippedSprite : public brimSprite {
public:
    // The part that is shown, from 0 to 1. With a negative width or height it reaches to the other side.
    Rect ClipRect() const { return clipRect; }
    void SetClipRect(Rect value) { Change(clipRect, value); }

protected:
    void Build() override;

private:
    Rect clipRect{0, 0, 1, 1};
    DESCRIBE(brimClippedSprite, brimSprite, clipRect)
};

}

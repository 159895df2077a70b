#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Pointers.h"
#include "game/play/tray/PolygonScrollItem.h"
#include "ui/scroll/SpindraRect.h"

namespace Game {

// How the buttons, the tray and the strip come in when the screen opens. Times are seconds.
class GameplayElementsShowSettings : public Engine::Asset {
public:
    float buttonsStartScale = 0.5f, buttonsShowDelay = 0, buttonsShowDuration = 0.4f;
    Engine::Curve buttonsShowCurve, buttonsScaleCurve;
    float zoomButtonFadeDuration = 0.2f;
    float scrollShowDelay = 0, scrollShowDuration = 0.6f;
    Engine::Curve scrollShowCurve;
    float fragmentScrollShowDelay = 0, fragmentScrollShowDuration = 0.4f;
    Engine::Curve fragmentScrollShowCurve;

private:
    DESCRIBE(GameplayElementsShowSettings, Engine::Asset, buttonsStartScale, buttonsShowDelay, buttonsShowDuration,
        buttonsShowCurve, buttonsScaleCurve, zoomButtonFadeDuration, scrollShowDelay, scrollShowDuration,
        scrollShowCurve, fragmentScrollShowDelay, fragmentScrollShowDuration, fragmentScrollShowCurve)
};

// The shape of the piece tray and how it moves. Its curves take a cell's distance from the middle: 0 there, 1 at
// `maxDistanceFromCenter`. Those of height take it the other way round.
class PolygonScrollSettings : public Engine::Asset {
public:
    float maxDistanceFromCenter = 500;
    float scrollVelocityCoeff = 1, scrollVelocityReduceCoeff = 1;
    float velocityToSnap = 300, snapDuration = 0.25f;
    Engine::Curve snapAnimationCurve;
    Engine::Curve scrollItemWidthCurve;
    float maxWidthOffset = 0;
    Engine::Curve scrollItemHeightCurve;
    float maxHeightOffset = 0, baseHeightOffset = 0;
    float shiftDuration = 0.5f; // in which the other pieces close the gap of one that has gone
    float baseScaleCoeff = 1;
    Engine::Curve scaleFromDistanceCurve;

private:
    DESCRIBE(PolygonScrollSettings, Engine::Asset, maxDistanceFromCenter, scrollVelocityCoeff,
        scrollVelocityReduceCoeff, velocityToSnap, snapDuration, snapAnimationCurve, scrollItemWidthCurve,
        maxWidthOffset, scrollItemHeightCurve, maxHeightOffset, baseHeightOffset, shiftDuration, baseScaleCoeff,
        scaleFromDistanceCurve)
};

// The row of pieces at the bottom of the play screen: those of one layer. When they don't all fit the row is endless
// and the piece in its middle is the current one, which is larger than the others. Otherwise the row lies still, and
// the current piece is the one that the player has chosen, or the next one where he has taken the last.
class PolygonsScrollView : public Engine::Component, public IDataProvider {
public:
    using Item = Engine::Ref<PolygonScrollItemDrag>;
    static constexpr float ElementSize = 250, SmallestCell = 174; // in the latter, neighbours hardly touch

    static inline Engine::EventOf<PolygonsScrollView, Item> OnCurrentItemChanged; // empty when the row is
    static inline Engine::EventOf<PolygonsScrollView, PolygonScrollItemDrag&, float /*velocity*/> OnCellAppeared;

    // Whether the pieces lie in a straight row: not for every player, and never before he has placed his first ones.
    // Otherwise they lie on an arc, and what stands beside the tray is placed differently.
    static bool IsStraight();

    // Call these in their order.
    void Initialize(Engine::Ref<GameplayElementsShowSettings> showSettings);
    void FinishInitialize();
    void StartScrollShow(float duration);

    Item CurrentItem() const { return currentItem; }
    void SetCurrentItem(Item item);
    Engine::Ref<Polygon> SelectedPolygon() const {
        return currentItem ? currentItem->Polygon() : Engine::Ref<Polygon>();
    }
    Engine::Vector2 CurrentItemPosition() const { return currentItem->PolygonParent().Position(); }
    // The pieces of the row.
    const PolygonsData& Pieces() const { return pieces; }
    int CurrentScrollElementsCount() const { return static_cast<int>(pieces.size()); }
    // The piece in the middle becomes the current one, unless something else chooses. Answers whether that is another
    // one than before.
    bool SelectCenter();

    void SetTouchEnabled(bool value) { raycaster->SetEnabled(value); }
    void SetScrollingAvailable(bool value) { spindraRect->SetAxes(value, false); }
    bool IsScrolling() const { return spindraRect->IsScrolling(); }
    bool IsBusy = false; // no piece can be taken yet
    bool IsScrollShown() const { return isScrollShown; }

    void GetElementAtIndex(Engine::RectTransform& cell, int index) override;
    void ElementReturnToPool(Engine::RectTransform& cell) override;
    bool IsStillSeen(Engine::RectTransform& cell) const override;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void LateUpdate() override;
    virtual void BindCell(PolygonScrollItemDrag&) {}
    virtual bool FollowsCenter() const { return !IsBusy && IsEndless(); }

    using Piece = std::shared_ptr<PolygonData>;
    // Builds the row again with the piece of this index so far right of the middle, and the others beside it. The one
    // in the middle is the current one unless told otherwise.
    void FillRow(int index, float x, Piece current = {});
    // Builds it for the played layer, whose first piece comes to the middle.
    void FillRow();
    // Builds it after the piece at this place has gone. The others glide to their new places from where they are seen
    // now.
    void CloseGap(int index, float x, Piece current);
    // Those right of a held piece come one place nearer until it is back. Without one all go to their own places.
    void CoverGap(const Item& held);
    // So many pieces have their places left of this one, when the row reaches as far to one side as to the other.
    int PiecesLeftOf(float x) const {
        float share = std::clamp(x / Edge(), -1.0f, 1.0f) / 2 + 0.5f;
        return std::max(static_cast<int>(std::ceil(share * static_cast<float>(CurrentScrollElementsCount()))) - 1, 0);
    }
    // Takes pieces from one end of the row to the other, until this one has so many on its left.
    int Turn(int index, int piecesLeft);
    // No piece is cut off there, not even the largest one.
    float Edge() const { return RowWidth() / 2 - 105; }
    bool IsEndless() const { return static_cast<float>(CurrentScrollElementsCount() - 1) * SmallestCell > 2 * Edge(); }
    int IndexOf(const Item& cell) const {
        return static_cast<int>(std::find(pieces.begin(), pieces.end(), cell->PolygonData()) - pieces.begin());
    }
    bool IsInView(const PolygonScrollItemDrag& cell) const {
        return std::abs(cell.SeenX() - GetTransform().Position().x) < (RowWidth() + ElementSize) / 2;
    }
    float RowWidth() const { return spindraRect->Viewport().Size().x; }
    bool IsDragged() const { return spindraRect->IsDragging(); }
    // Stops the row where it is, whoever moves it.
    void HoldRow(bool isHeld) { spindraRect->SetEnabled(!isHeld && IsEndless()); }
    Item CalculateCenterElement() const;
    // A small ring may show a piece twice; this is the one nearer to the middle.
    Item CellOf(const Piece& piece) const;
    // Brings a cell to the middle or so far right of it, the current one unless told otherwise.
    void Snap(float duration, Item to = {}, float x = 0);
    // Lights that run over the pieces, one after the other.
    void PlayElementsGlow();
    // The cells glide to their places, each from its offset or all from the same one.
    void SlideIn(float duration, const Engine::Curve& curve, Engine::Action onComplete);
    void SlideIn(float offset, float duration, const Engine::Curve& curve, Engine::Action onComplete);

    Engine::Ref<PolygonScrollSettings> scrollSettings;
    int currentLayer = -1; // whose pieces the row shows; it follows the played layer
    PolygonsData pieces;   // in the order of the row
    std::vector<Item> activeItems;
    bool isInitializeFinished = false, isSnapping = false;
    Engine::Tween slide, snap;

private:
    void HearValueChanged(Engine::Vector2);
    void HearDragEnded();
    std::vector<Item> CellsFromLeft() const;
    void UpdateCell(PolygonScrollItemDrag& cell) const;
    void PlaySnapSound();

    Engine::Ref<SpindraHorizontalRect> spindraRect;
    Engine::Ref<PolygonScrollSettings> scrollSettingsCircle, scrollSettingsStraight;
    Engine::Ref<Engine::Raycaster> raycaster;
    float minScrollSwitchSoundDelay = 0.05f, delayBetweenElements = 0.25f;

    Engine::Ref<GameplayElementsShowSettings> settings;
    Item currentItem, closestToCenter;
    float filledWidth = 0, lastSoundTime = 0, lastFrameVelocity = 0;
    float largestX = 0; // right of the middle, where the pieces are largest
    bool isScrollShown = false;

    DESCRIBE(PolygonsScrollView, Engine::Component, spindraRect, scrollSettingsCircle, scrollSettingsStraight,
        raycaster, minScrollSwitchSoundDelay, delayBetweenElements)
};

}

#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/ScrollRect.h"

namespace Game {

class TorvikScroller;

// Shows one entry of a list. It is used for one entry after the other.
class TorvikScrollerCellView : public Engine::Component {
public:
    std::string cellIdentifier; // cells of one kind bear the same name
    int cellIndex = 0;          // its place in the list, which repeats its entries when it loops
    int dataIndex = 0;          // the place of its entry
    bool active = false;

    virtual void RefreshCellView() {}
    std::string ToText() const { return "Cell " + std::to_string(dataIndex) + "/" + std::to_string(cellIndex); }

private:
    DESCRIBE(TorvikScrollerCellView, Engine::Component, cellIdentifier)
};

// Says what is in a list.
class ITorvikScrollerDelegate {
public:
    virtual ~ITorvikScrollerDelegate() = default;
    virtual int GetNumberOfCells(TorvikScroller& scroller) = 0;
    virtual float GetCellViewSize(TorvikScroller& scroller, int dataIndex) = 0;
    // Normally made with the scroller's GetCellView and filled with the entry.
    virtual Engine::Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int dataIndex, int cellIndex) = 0;
};

enum class ScrollDirectionEnum { Vertical = 0, Horizontal = 1 };
DESCRIBE_ENUM(ScrollDirectionEnum, Vertical, Horizontal)
enum class CellViewPositionEnum { Before, After };
enum class ListPositionEnum { First, Last };
enum class TweenType {
    immediate,
    linear,
    spring,
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,
};
DESCRIBE_ENUM(TweenType, immediate, linear, spring, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic,
    easeInOutCubic, easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine,
    easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc,
    easeInBounce, easeOutBounce, easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic,
    easeInOutElastic)
float EaseTween(TweenType type, float start, float end, float t);

// Turns the scroll rect beside it into a list of any length, of which only the cells in view exist. It may snap to a
// cell after a slow release, and jump to an entry. Positions count from the list's beginning.
class TorvikScroller : public Engine::Component {
public:
    using CellView = Engine::Ref<TorvikScrollerCellView>;
    Engine::EventOf<TorvikScroller, TorvikScrollerCellView&> cellViewVisibilityChanged, cellViewWillRecycle;
    Engine::EventOf<TorvikScroller, TorvikScroller&, Engine::Vector2, float> scrollerScrolled;
    Engine::EventOf<TorvikScroller, TorvikScroller&, int /*cellIndex*/, int /*dataIndex*/, CellView> scrollerSnapped;
    Engine::EventOf<TorvikScroller, TorvikScroller&, bool> scrollerScrollingChanged, scrollerTweeningChanged;
    Engine::EventOf<TorvikScroller, TorvikScroller&, TorvikScrollerCellView&> cellViewInstantiated, cellViewReused;

    // Has the list read in the next frame.
    void SetDelegate(ITorvikScrollerDelegate* value) {
        delegate = value;
        reloadData = true;
    }
    // Room before the first cell and after the last one, from the next reading on.
    void SetPadding(Engine::Padding value) { layoutGroup->SetPadding(padding = value); }
    // Reads the list now. It is scrolled to a part of its way, from 0 to 1, or stays where it is.
    enum class Reload { Anew, InPlace };
    void ReloadData(float scrollPositionFactor = 0, Reload reload = Reload::Anew);
    // A cell for an entry: one that has left the view, else a new one.
    CellView GetCellView(Engine::Ref<Engine::SceneObject> cellPrefab);
    void ClearAll() {
        ClearActive();
        ClearRecycled();
    }
    void ClearActive();
    void ClearRecycled();
    CellView GetCellViewAtDataIndex(int dataIndex) const;

    // Brings a point of a cell to a point of the view, both from 0 to 1. A list that is hidden on the way stays there,
    // and nobody hears of the jump's end.
    void JumpToDataIndex(int dataIndex, float scrollerOffset = 0, float cellOffset = 0, bool useSpacing = true,
        TweenType tweenType = TweenType::immediate, float tweenTime = 0, std::function<void()> jumpComplete = {});
    void Snap();

    float ScrollPosition() const { return scrollPosition; }
    virtual void SetScrollPosition(float value);
    float ScrollSize() const;
    float NormalizedScrollPosition() const {
        return scrollPosition <= 0 || ScrollSize() <= 0 ? 0 : scrollPosition / ScrollSize();
    }
    float ScrollRectSize() const;
    float LinearVelocity() const { return scrollRect->Velocity()[Axis()]; }
    void SetLinearVelocity(float value);
    bool IsScrolling() const { return isScrolling; }
    bool IsTweening() const { return isTweening; }
    int StartDataIndex() const { return DataIndexOf(activeStart); }
    int EndDataIndex() const { return DataIndexOf(activeEnd); }
    int NumberOfCells() const { return delegate ? delegate->GetNumberOfCells(const_cast<TorvikScroller&>(*this)) : 0; }
    Engine::Ref<Engine::ScrollRect> ScrollRect() const { return scrollRect; }

    float GetScrollPositionForCellViewIndex(int cellIndex, CellViewPositionEnum insertPosition) const;
    virtual float GetScrollPositionForDataIndex(int dataIndex, CellViewPositionEnum insertPosition) const {
        return GetScrollPositionForCellViewIndex(dataIndex, insertPosition);
    }
    int GetCellViewIndexAtPosition(float position) const;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override { StopTween(); }
    void Update() override;
    // The steps in which the list is read, or read again for another size of the view.
    virtual void Resize(Reload reload);
    virtual void ReadCellSizes();
    virtual void CalculateContainerSize();
    virtual void FitView();
    virtual void RefreshActive(); // makes and recycles cells after a movement
    // Called after every movement, to begin snapping when the list has become slow enough.
    virtual void OnValueChangedInternal();
    // Lists may show an entry in several cells.
    virtual int DataIndexOf(int cellIndex) const { return cellIndex; }
    virtual float PositionToJumpTo(int dataIndex, float offset) const {
        return GetScrollPositionForDataIndex(dataIndex, CellViewPositionEnum::Before) + offset;
    }
    void AddCellView(int cellIndex, ListPositionEnum place);
    void RecycleCell(CellView cell);
    void SetPadders();

    int Axis() const { return scrollDirection == ScrollDirectionEnum::Vertical ? 1 : 0; }
    float PaddingBefore() const { return padding.Before(Axis()); }
    float PaddingAfter() const { return padding.After(Axis()); }
    float LastOffset() const { return cellOffsets.empty() ? 0 : cellOffsets.back(); }
    bool CanSnap() const { return snapping && !isSnapping && LinearVelocity() != 0; }

    Engine::Ref<Engine::ScrollRect> scrollRect;
    Engine::Ref<Engine::RectTransform> container;
    Engine::Ref<Engine::LinearLayoutGroup> layoutGroup;
    Engine::Ref<Engine::LayoutElement> firstPadder, lastPadder;
    Engine::Padding padding;
    float spacing = 0, snapVelocityThreshold = 0;
    std::vector<CellView> activeCellViews;
    int activeStart = 0, activeEnd = -1;
    std::vector<float> cellSizes, cellOffsets; // each cell's size with the space before it, and where it ends
    float scrollPosition = 0;

private:
    void FollowScrollRect(Engine::Vector2 value);
    void ResetVisibleCellViews();
    void MoveToScrollPosition();
    void SetSize(Engine::LayoutElement& element, float size) const { element.SetMinimumSize(Axis(), size); }
    float Clamped(float position) const; // at most the last cell's start
    float JumpTarget(int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing) const;
    void MoveTo(float target, TweenType type, float time, std::function<void()> complete);
    void EndSnap();
    void StopTween();
    Engine::Routine TweenPosition(TweenType type, float time, float start, float end, std::function<void()> complete);
    void FinishTween(float end, const std::function<void()>& complete);

    ScrollDirectionEnum scrollDirection = ScrollDirectionEnum::Vertical;
    bool snapping = false;
    float snapWatchOffset = 0, snapJumpToOffset = 0, snapCellCenterOffset = 0;
    bool snapUseCellSpacing = true;
    TweenType snapTweenType = TweenType::immediate;
    float snapTweenTime = 0; // seconds

    ITorvikScrollerDelegate* delegate = nullptr;
    bool reloadData = false, isScrolling = false, isTweening = false, isSnapping = false;
    Engine::Ref<Engine::SceneObject> recycledCells;
    std::vector<CellView> recycledCellViews;
    float lastViewSize = 0;
    Engine::RoutineHandle tween;

    DESCRIBE(TorvikScroller, Engine::Component, scrollDirection, spacing, padding, snapping, snapVelocityThreshold,
        snapWatchOffset, snapJumpToOffset, snapCellCenterOffset, snapUseCellSpacing, snapTweenType, snapTweenTime)
};

// Snaps at both ends of the list too, and never while a finger holds it.
class TorvikScrollerCustom : public TorvikScroller, public Engine::IEndDragHandler {
public:
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    void OnAwake() override;
    void OnValueChangedInternal() override { TrySnap(); }

private:
    void TrySnap();
    DESCRIBE(TorvikScrollerCustom, TorvikScroller)
};

}

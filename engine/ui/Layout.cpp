/*
 * Sizes and places interface elements in two passes for each axis: wishes are gathered from the
 * children upward, then room is handed out from the top down. Changes mark the topmost rectangle
 * concerned, and RebuildMarked works through these later. Groups store what MeasureLayout finds
 * and ApplyLayout relies on it, so measuring has to come first. AspectRatioFitter stays outside
 * these passes and acts at once when its ratio or rectangle changes.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"

namespace Engine {

DESCRIBED(Padding)
DESCRIBED(LayoutGroup)
DESCRIBED(LinearLayoutGroup)
DESCRIBED(HorizontalLayoutGroup)
DESCRIBED(VerticalLayoutGroup)
DESCRIBED(GridLayoutGroup)
DESCRIBED(LayoutElement)
DESCRIBED(ContentSizeFitter)
DESCRIBED(AspectRatioFitter)

namespace Layout {

namespace {

// Roots waiting for RebuildMarked, each at most once. They are tested again there, since they may
// be gone or inactive by then.
std::vector<Ref<RectTransform>> marked;
int rebuilds = 0;

bool PlacesChildren(const SceneObject& object) {
    for (const auto& group : object.GetComponents<ILayoutGroup>())
        if (group->PlacesChildren() && group.As<Component>()->IsActiveAndEnabled()) return true;
    return false;
}

// Children come first because a group adds up what they answer. Disabled components are measured
// too; Ask passes over them later.
void Measure(SceneObject& object, int axis) {
    if (!object.IsActive()) return;
    for (SceneObject* child : object.Children()) Measure(*child, axis);
    for (const auto& element : object.GetComponents<ILayoutElement>()) element->MeasureLayout(axis);
}

void Apply(SceneObject& object, int axis) {
    if (!object.IsActive()) return;
    // A group first gives itself its size, then places what lies below.
    for (bool places : {false, true})
        for (const auto& group : object.GetComponents<ILayoutGroup>())
            if (group->PlacesChildren() == places && group.As<Component>()->IsActiveAndEnabled())
                group->ApplyLayout(axis);
    // Goes over a copy, so that the loop survives a change to the list of children.
    for (SceneObject* child : std::vector(object.Children())) Apply(*child, axis);
}

// The highest priority with a value of at least 0 wins, equal ones give the larger value, and
// without any the answer is 0. If an image wants 80 at priority 0 and a LayoutElement 50 at
// priority 1, the answer is 50; if the latter says -1, it is 80.
template <class Read> float Ask(const SceneObject& object, Read read) {
    int best = std::numeric_limits<int>::min();
    float answer = 0;
    for (const auto& element : object.GetComponents<ILayoutElement>()) {
        if (auto component = element.template As<Component>(); component && !component->IsActiveAndEnabled()) continue;
        float value = read(*element);
        if (value < 0 || element->LayoutPriority() < best) continue;
        answer = element->LayoutPriority() > best ? value : std::max(answer, value);
        best = element->LayoutPriority();
    }
    return answer;
}

}

// Climbs as long as the parent has an active group that places children, since each such group's
// size may depend on the one below. A picture in a row inside a column thus marks the column. An
// object without a RectTransform at the top marks nothing.
void MarkForRebuild(SceneObject& object) {
    if (object.IsTemplate()) return;
    SceneObject* root = &object;
    while (root->Parent() && PlacesChildren(*root->Parent())) root = root->Parent();
    auto* rect = dynamic_cast<RectTransform*>(&root->GetTransform());
    if (rect && std::find(marked.begin(), marked.end(), rect) == marked.end()) marked.push_back(rect);
}

// Groups that give their elements their sizes don't depend on the present ones, so only those that
// follow sizes are marked.
void MarkResized(SceneObject& element) {
    SceneObject* parent = element.Parent();
    if (!parent) return;
    for (const auto& group : parent->GetComponents<ILayoutGroup>())
        if (group->FollowsSizes()) MarkForRebuild(*parent);
}

void RebuildNow(RectTransform& root) {
    rebuilds++;
    // The x axis is finished before y is measured, because heights can depend on widths: a
    // flexible grid counts its columns from the width it has just been given.
    for (int axis : {0, 1}) {
        Measure(root.Owner(), axis);
        Apply(root.Owner(), axis);
    }
}

void RebuildMarked() {
    // A layout may change sizes that another one depends on.
    for (int round = 0; round < 10 && !marked.empty(); round++) {
        // Taking the list leaves an empty one for whatever is marked during this round. Ten rounds
        // end a circle of layouts that keep marking each other; the rest waits for the next call.
        auto due = std::exchange(marked, {});
        for (const auto& root : due)
            if (root && root->Owner().IsActiveInHierarchy()) RebuildNow(*root);
        RectTransform::TellChanges();
    }
}

int CountRebuilds() { return rebuilds; }

float MinimumSize(const SceneObject& object, int axis) {
    return Ask(object, [&](const ILayoutElement& element) { return element.MinimumSize(axis); });
}
float PreferredSize(const SceneObject& object, int axis) {
    // Never below the minimum: with a minimum of 50 and no preferred size the answer is 50.
    return std::max(MinimumSize(object, axis),
        Ask(object, [&](const ILayoutElement& element) { return element.PreferredSize(axis); }));
}
float FlexibleSize(const SceneObject& object, int axis) {
    return Ask(object, [&](const ILayoutElement& element) { return element.FlexibleSize(axis); });
}

}

std::vector<RectTransform*> LayoutGroup::Elements() const {
    std::vector<RectTransform*> elements;
    for (SceneObject* child : Owner().Children()) {
        if (!child->IsActive() || !child->IsAlive()) continue;
        if (auto element = child->GetComponent<LayoutElement>(); element && element->IgnoresLayout()) continue;
        if (auto* rect = dynamic_cast<RectTransform*>(&child->GetTransform())) elements.push_back(rect);
    }
    return elements;
}

// Relies on the order of Corner, three to a row: MiddleRight is 5, which gives 1 on x and 0.5 on
// y.
float LayoutGroup::Alignment(int axis) const {
    int place = static_cast<int>(childAlignment);
    return static_cast<float>(axis == 0 ? place % 3 : place / 3) * 0.5f;
}

// In a width of 200 with padding of 10 on both sides, content of 100 leaves 80; centred, it starts
// at 50. When the content is too large the rest is negative, and centred or end-aligned content
// begins further forward.
float LayoutGroup::StartOffset(int axis, float needed) const {
    float around = padding.Before(axis) + padding.After(axis);
    float left = RectOf(*this).Size()[axis] - needed - around;
    return padding.Before(axis) + left * Alignment(axis);
}

// Changes one axis and keeps the other. Both anchors meet at the left or top edge, which makes the
// size delta the actual size. As y points up, distances from the top turn negative: start 10, size
// 40 and a pivot of 0.5 give 30 on x and -30 on y.
void LayoutGroup::Place(RectTransform& element, int axis, float start, float size) {
    Vector2 minimum = element.AnchorMin(), maximum = element.AnchorMax(), delta = element.SizeDelta(),
            position = element.AnchoredPosition();
    minimum[axis] = maximum[axis] = axis == 0 ? 0.0f : 1.0f;
    delta[axis] = size;
    float pivot = element.Pivot()[axis];
    position[axis] = axis == 0 ? start + size * pivot : -start - size * (1 - pivot);
    element.SetAnchors(minimum, maximum);
    element.SetSizeDelta(delta);
    element.SetAnchoredPosition(position);
}

LinearLayoutGroup::Sizes LinearLayoutGroup::SizesOf(const RectTransform& element, int axis) const {
    Sizes sizes;
    if (Controls(axis)) {
        sizes = {Layout::MinimumSize(element.Owner(), axis), Layout::PreferredSize(element.Owner(), axis),
            Layout::FlexibleSize(element.Owner(), axis)};
    } else {
        sizes = {element.SizeDelta()[axis], element.SizeDelta()[axis], 0};
    }
    // Expanding gives each element a weight of at least 1, so the surplus is shared evenly unless
    // one asks for more.
    if (Expands(axis)) sizes.flexible = std::max(sizes.flexible, 1.0f);
    return sizes;
}

// Sums sizes along the main axis and takes the largest across it. Two elements of 50 with spacing
// 10 and padding of 5 at both ends make 120; the spacing counted after the last one is taken off
// again.
void LinearLayoutGroup::MeasureLayout(int axis) {
    float around = padding.Before(axis) + padding.After(axis);
    bool isAlong = axis == MainAxis();
    Sizes total{around, around, 0};
    auto elements = Elements();
    for (RectTransform* element : elements) {
        Sizes sizes = SizesOf(*element, axis);
        if (isAlong) {
            total.minimum += sizes.minimum + spacing;
            total.preferred += sizes.preferred + spacing;
            total.flexible += sizes.flexible;
        } else {
            total.minimum = std::max(total.minimum, sizes.minimum + around);
            total.preferred = std::max(total.preferred, sizes.preferred + around);
            total.flexible = std::max(total.flexible, sizes.flexible);
        }
    }
    if (isAlong && !elements.empty()) {
        total.minimum -= spacing;
        total.preferred -= spacing;
    }
    minimum[axis] = total.minimum;
    preferred[axis] = std::max(total.minimum, total.preferred);
    flexible[axis] = total.flexible;
}

void LinearLayoutGroup::ApplyLayout(int axis) {
    float size = RectOf(*this).Size()[axis], inner = size - padding.Before(axis) - padding.After(axis);
    if (axis != MainAxis()) {
        for (RectTransform* element : Elements()) {
            Sizes sizes = SizesOf(*element, axis);
            // A flexible element fills the inner room, another stops at its preferred size. The
            // inner max keeps the upper limit from falling below the lower one, which std::clamp
            // requires.
            float given =
                std::clamp(inner, sizes.minimum, std::max(sizes.minimum, sizes.flexible > 0 ? size : sizes.preferred));
            float start = StartOffset(axis, given);
            Place(*element, axis, start + (Controls(axis) ? 0 : (given - element->SizeDelta()[axis]) * Alignment(axis)),
                Controls(axis) ? given : element->SizeDelta()[axis]);
        }
        return;
    }
    // Surplus goes to the flexible elements by weight, or without any moves the whole row by its
    // alignment. StartOffset adds the padding itself, so it is taken off there.
    float start = padding.Before(axis), share = 0, surplus = size - preferred[axis];
    if (surplus > 0) {
        if (flexible[axis] > 0)
            share = surplus / flexible[axis];
        else
            start = StartOffset(axis, preferred[axis] - padding.Before(axis) - padding.After(axis));
    }
    // How far all elements get from minimum to preferred size. With totals of 100 and 200 and a
    // size of 150 it is 0.5, so an element between 20 and 60 gets 40. Equal totals give 0 and
    // avoid a division by zero.
    float between = preferred[axis] > minimum[axis]
        ? std::clamp((size - minimum[axis]) / (preferred[axis] - minimum[axis]), 0.0f, 1.0f)
        : 0;
    for (RectTransform* element : Elements()) {
        Sizes sizes = SizesOf(*element, axis);
        float given = LerpUnclamped(sizes.minimum, sizes.preferred, between) + sizes.flexible * share;
        // An element that keeps its own size is aligned within its share, and the next one starts
        // after the share.
        float own = Controls(axis) ? given : element->SizeDelta()[axis];
        Place(*element, axis, start + (given - own) * Alignment(axis), own);
        start += given + spacing;
    }
}

// Cells follow one another along the rows, and down the columns when the number of rows is fixed: what is added at the
// end moves none of the others.
int GridLayoutGroup::LineLength() const {
    if (constraint != GridConstraint::Flexible) return constraintCount;
    // A line has one gap fewer than cells, so one spacing is added to the room: 320 with cells of
    // 100 and gaps of 10 gives 330 / 110 = 3. The small extra absorbs rounding. Callers divide by
    // the result, so it must be at least 1.
    float room = RectOf(*this).Size().x - padding.left - padding.right + spacing.x + 0.001f;
    return std::max(static_cast<int>(std::floor(room / (cellSize.x + spacing.x))), 1);
}

void GridLayoutGroup::MeasureLayout(int axis) {
    int count = static_cast<int>(Elements().size()), line = LineLength();
    // Rounds up, so 7 cells in lines of 3 need 3 lines.
    int cells = axis == LineAxis() ? line : (count + line - 1) / line;
    float size = padding.Before(axis) + padding.After(axis) + cells * (cellSize[axis] + spacing[axis]) -
        (cells > 0 ? spacing[axis] : 0);
    // A flexible grid can wrap down to a single column, so its minimum width is one cell.
    minimum[axis] =
        constraint == GridConstraint::Flexible && axis == 0 ? padding.left + padding.right + cellSize.x : size;
    preferred[axis] = size;
    flexible[axis] = -1;
}

void GridLayoutGroup::ApplyLayout(int axis) {
    auto elements = Elements();
    int count = static_cast<int>(elements.size()), line = LineLength();
    // A single line that isn't full is aligned by the cells it has, not by those that would fit.
    int cells = axis == LineAxis() ? std::min(line, count) : (count + line - 1) / line;
    float start = StartOffset(axis, cells * (cellSize[axis] + spacing[axis]) - (cells > 0 ? spacing[axis] : 0));
    // With two fixed rows, element 3 lands in row 3 % 2 = 1 and column 3 / 2 = 1.
    for (int i = 0; i < count; i++)
        Place(*elements[i], axis, start + (axis == LineAxis() ? i % line : i / line) * (cellSize[axis] + spacing[axis]),
            cellSize[axis]);
}

// The size comes from the elements on this same object, such as a column beside the fitter,
// measured just before for this axis.
void ContentSizeFitter::ApplyLayout(int axis) {
    FitMode mode = axis == 0 ? horizontal : vertical;
    if (mode == FitMode::Unconstrained) return;
    RectOf(*this).SetSize(
        axis, mode == FitMode::MinimumSize ? Layout::MinimumSize(Owner(), axis) : Layout::PreferredSize(Owner(), axis));
}

void AspectRatioFitter::Fit() {
    RectTransform& rect = RectOf(*this);
    if (mode == AspectMode::None || aspectRatio <= 0) return;
    if (mode == AspectMode::WidthControlsHeight) return rect.SetSize(1, rect.Size().x / aspectRatio);
    if (mode == AspectMode::HeightControlsWidth) return rect.SetSize(0, rect.Size().y * aspectRatio);
    auto* parent = Owner().Parent() ? dynamic_cast<RectTransform*>(&Owner().Parent()->GetTransform()) : nullptr;
    if (!parent) return;
    Vector2 room = parent->Size();
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetAnchoredPosition({0, 0});
    // The anchors span the parent, so the size delta is the difference from its size. In a room of
    // 200 by 100 with ratio 1, fitting takes 100 off the width for 100 by 100, and enveloping adds
    // 100 to the height for 200 by 200.
    bool fillsWidth = (room.y * aspectRatio < room.x) == (mode == AspectMode::EnvelopeParent);
    if (fillsWidth)
        rect.SetSizeDelta({0, room.x / aspectRatio - room.y});
    else
        rect.SetSizeDelta({room.y * aspectRatio - room.x, 0});
}

}

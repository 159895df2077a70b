#include "ui/scroll/NestedScrollRects.h"

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "game/play/tray/PolygonScrollItem.h"
#include "tests/engine/ui/Interface.h"
#include "ui/scroll/DragWidgets.h"

using namespace Game;

namespace {

// Notes what arrives above a nested rect.
struct Surroundings : Engine::Component,
                      Engine::IPotentialDragHandler,
                      Engine::IBeginDragHandler,
                      Engine::IDragHandler,
                      Engine::IEndDragHandler {
    std::string heard;
    void OnPotentialDrag(PointerEvent&) override { heard += "p"; }
    void OnBeginDrag(PointerEvent&) override { heard += "b"; }
    void OnDrag(PointerEvent&) override { heard += "d"; }
    void OnEndDrag(PointerEvent&) override { heard += "e"; }
    std::string Take() { return std::exchange(heard, {}); }
    DESCRIBE(Surroundings, Engine::Component)
};
DESCRIBED(Surroundings)

class NestedScrollRectsTest : public InterfaceTest {
protected:
    NestedScrollRectsTest() {
        // Two handlers on different heights: both get every event.
        around = Add<Engine::Image>("outer", {0, 0}, {1000, 1000})->Owner().AddComponent<Surroundings>();
        farther = canvas->Owner().AddComponent<Surroundings>();
    }
    template <class Rect> Ref<Rect> AddCell() {
        return Add<Engine::Image>("cell", {0, 0}, {400, 400}, &around->Owner())->Owner().AddComponent<Rect>();
    }
    Ref<Surroundings> around, farther;
};

TEST_F(NestedScrollRectsTest, ACellIsDraggedOutUpwardsAndScrollsItsTrayOtherwise) {
    auto cell = AddCell<ScrollRectExCustom>();
    std::string own;
    cell->OnBeginDragFromScroll += [&](PointerEvent&) { own += "b"; };
    cell->OnDraggedFromScroll += [&](PointerEvent&) { own += "d"; };
    cell->OnEndDragFromScroll += [&](PointerEvent&) { own += "e"; };
    struct {
        Vector2 way;
        bool isDraggedOut;
    } cases[] = {{{20, 60}, true}, {{60, 20}, false}, {{0, -60}, false}, {{-60, 21.9f}, true}, {{-60, 21.7f}, false},
        {{0, 60}, true}};
    for (auto& [way, isDraggedOut] : cases) {
        Drag(Middle(0, 0), Middle(way.x, way.y), 1);
        EXPECT_EQ(std::exchange(own, {}), isDraggedOut ? "bde" : "") << way.x << " " << way.y;
        EXPECT_EQ(around->Take(), isDraggedOut ? "p" : "pbde") << way.x << " " << way.y;
        EXPECT_EQ(farther->Take(), isDraggedOut ? "p" : "pbde");
    }
}

TEST_F(NestedScrollRectsTest, EveryFingersDragStaysWithWhomItBelongsTo) {
    auto cell = AddCell<ScrollRectExCustom>();
    std::string own;
    cell->OnBeginDragFromScroll += [&](PointerEvent&) { own += "b"; };
    cell->OnEndDragFromScroll += [&](PointerEvent&) { own += "e"; };
    Engine::Input::SetMultiTouch(true);
    for (int finger : {0, 1}) {
        Engine::Input::Press(finger, Middle(0, 0));
        Step();
        Engine::Input::Move(finger, finger == 0 ? Middle(60, 0) : Middle(0, 60));
        Step();
    }
    for (int finger : {1, 0}) {
        Engine::Input::Release(finger, Middle(60, 60));
        Step();
    }
    Engine::Input::SetMultiTouch(false);
    EXPECT_EQ(own, "be");
    EXPECT_EQ(around->Take(), "pbdpde");
}

TEST_F(NestedScrollRectsTest, DragsAcrossTheAxisGoToTheParents) {
    auto cell = AddCell<ScrollRectEx>();
    cell->SetContent(&Engine::RectOf(*Engine::SceneObject::Create("content", &cell->Owner())));
    cell->SetAxes(true, false);
    Drag(Middle(0, 0), Middle(10, 60), 1);
    EXPECT_EQ(around->Take(), "pbde");
    Drag(Middle(0, 0), Middle(60, 60), 4, false);
    EXPECT_EQ(around->Take(), "p");
    EXPECT_GT(cell->Content()->AnchoredPosition().x, 10);
}

TEST_F(NestedScrollRectsTest, AButtonInAListIsClickedUnlessTheListWasPulled) {
    auto button = AddCell<DynamicScrollRectEx>();
    int clicks = 0;
    button->OnClick += [&] { clicks++; };
    Drag(Middle(0, 0), Middle(8, 0), 1);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(around->Take(), "p");
    Drag(Middle(0, 0), Middle(0, 40), 1);
    EXPECT_EQ(clicks, 2) << "the hand has slipped";
    EXPECT_EQ(around->Take(), "pbde");
    Drag(Middle(0, 0), Middle(0, 100), 4);
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(around->Take(), "pbdddde");
    // There and back.
    Drag(Middle(0, 0), Middle(0, 100), 4, false);
    Engine::Input::Move(0, Middle(0, 5));
    Step();
    Engine::Input::Release(0, Middle(0, 5));
    Step();
    EXPECT_EQ(clicks, 2);
    // Something has come over it meanwhile.
    Engine::Input::Press(0, Middle(0, 0));
    Step();
    Add<Engine::Image>("popup", {0, 0}, {600, 600});
    Engine::Input::Release(0, Middle(0, 0));
    Step();
    EXPECT_EQ(clicks, 2);
}

TEST_F(NestedScrollRectsTest, KnowsWhetherSomebodyDrags) {
    auto handler = AddCell<ScrollRectHandler>();
    std::string heard;
    handler->OnDragStateChanged += [&](bool isDragging) { heard += isDragging ? "on " : "off "; };
    PointerEvent event;
    handler->OnBeginDrag(event);
    handler->OnBeginDrag(event);
    handler->OnEndDrag(event);
    handler->OnEndDrag(event);
    EXPECT_EQ(heard, "on off ");
}

TEST_F(NestedScrollRectsTest, DotsShowThePage) {
    auto dots =
        Engine::Instantiate(*Engine::Resources::Load<Engine::SceneObject>("Prefabs/Ui/ScrollDots"), &canvas->Owner())
            ->GetComponent<ScrollDots>();
    auto marker = dots->Owner().Find("Marker");
    dots->Initialize(5);
    dots->SetIndex(3);
    Step();
    Shoot("dots");
    auto places = dots->Owner().Children();
    ASSERT_EQ(places.size(), 5u);
    EXPECT_EQ(marker->Parent(), places[3]);
    EXPECT_EQ(marker->GetTransform().Position(), places[3]->GetTransform().Position());
    EXPECT_NEAR(places[4]->GetTransform().Position().x - places[3]->GetTransform().Position().x, 40, 0.1f);
    EXPECT_THROW(dots->SetIndex(5), Engine::IndexOutOfRangeError);
    dots->Initialize(2);
    Step();
    EXPECT_EQ(marker->Parent(), dots->Owner().Children()[0]);
    dots->Initialize(0);
    Step();
    EXPECT_FALSE(marker->IsActive());
    EXPECT_EQ(dots->Owner().Children().size(), 1u);
}

}

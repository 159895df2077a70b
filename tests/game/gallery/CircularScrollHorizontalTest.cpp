#include "game/gallery/announcer/CircularScrollHorizontal.h"

#include "engine/core/Json.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;

namespace {

class CircularScrollTest : public InterfaceTest {
protected:
    CircularScrollTest() {
        auto back = Add<Engine::Image>("carousel", {0, 0}, {1080, 500});
        settings = Engine::Make<BannerScrollSettings>();
        settings->spacing = 40;
        settings->minVelocityToMagnetize = 900;
        settings->decelerationRate = 0.9f;
        settings->minMagnetisingTime = 0.2f;
        settings->minSwipeDelta = 15;
        settings->switchSpeed = 3200;
        scroll = back->Owner().AddComponent<CircularScrollHorizontal>();
        Engine::JsonOptions options;
        options.findObject = [this](const Engine::Type&, const Engine::JsonNode&) { return settings.Get(); };
        Engine::Json::Fill(*scroll, Engine::JsonNode::Parse(R"({"settings":"x"})"), options);
        scroll->OnCurrentElementChanged += [this](int card) { heard += std::to_string(card); };
        for (int i = 0; i < 3; i++) {
            auto card = Add<Engine::Image>("card", {0, 0}, {600, 400}, &back->Owner());
            card->SetTakesTouches(false);
            cards.push_back({&RectOf(*card), {}, {}});
            roots.push_back(cards.back().root);
        }
        scroll->Initialize(cards);
    }
    std::vector<int> Places() const {
        std::vector<int> places;
        for (const auto& root : roots) places.push_back(static_cast<int>(std::lround(root->AnchoredPosition().x)));
        return places;
    }
    using Numbers = std::vector<int>;
    // The cards are as wide as the window.
    void Resize(float width) {
        for (const auto& root : roots) root->SetSizeDelta({width, 400});
        Engine::RectOf(*scroll).SetSizeDelta({width, 500});
        Step();
    }

    Ref<BannerScrollSettings> settings;
    Ref<CircularScrollHorizontal> scroll;
    std::vector<CircularScrollHorizontal::Card> cards;
    std::vector<Ref<Engine::RectTransform>> roots;
    std::string heard;
};

TEST_F(CircularScrollTest, AStrokeSidewaysBringsOneCardAndEveryOtherTurnNone) {
    Engine::Input::PointMouse(Middle(0, 0));
    auto stroke = [this](Vector2 turned, int steps = 6, int framesBetween = 1) {
        heard.clear();
        for (int i = 0; i < steps; i++) {
            Engine::Input::TurnWheel(turned);
            Step(framesBetween);
        }
        Step(60);
        return heard;
    };
    EXPECT_EQ(stroke({0.3f, 0.1f}), "2");
    EXPECT_EQ(stroke({-0.3f, 0.1f}), "1");
    EXPECT_EQ(stroke({0.1f, -0.3f}), "");
    EXPECT_EQ(stroke({0.3f, 0.1f}, 90), "2") << "its end brought another one";
    EXPECT_EQ(stroke({-0.3f, 0.1f}, 6, 15), "1") << "its slow steps brought one each";
}

TEST_F(CircularScrollTest, FollowsTheFingerAndBringsACardToTheMiddle) {
    EXPECT_EQ(Places(), (Numbers{-640, 0, 640}));
    EXPECT_EQ(heard, "1");
    // A quick throw goes to the neighbour, also when the finger has carried it past the middle already.
    for (float way : {100.0f, 420.0f}) {
        Drag(Middle(0, 0), Middle(way, 0), 6);
        Step(40);
        EXPECT_EQ(Places()[way > 200 ? 2 : 0], 0) << way;
    }
    EXPECT_EQ(heard, "102");
    EXPECT_EQ(Places(), (Numbers{640, -640, 0}));

    // A slow one only comes back, from a finger that rests too.
    Drag(Middle(0, 0), Middle(-90, 0), 60, false);
    Step(5);
    EXPECT_LT(Places()[2], -70);
    Engine::Input::Release(0, Middle(-90, 0));
    Step(60);
    EXPECT_EQ(Places()[2], 0);
    EXPECT_EQ(heard, "102");
}

TEST_F(CircularScrollTest, AListenerMayEmptyIt) {
    scroll->OnElementsPositionsChanged += [this](float) { scroll->Initialize({}); };
    Drag(Middle(0, 0), Middle(300, 0), 6);
    Step(40);
    EXPECT_EQ(heard, "1");
}

TEST_F(CircularScrollTest, AQuickSwipeCountsAsAWholeAlsoWhileTheCardsMove) {
    // The hand slows down before it lets go.
    auto swipe = [](float way) {
        Drag(Middle(0, 0), Middle(way * 0.9f, 0), 4, false);
        Engine::Input::Move(0, Middle(way, 0));
        Step(2);
        Engine::Input::Release(0, Middle(way, 0));
        Step();
    };
    swipe(-150);
    Step(60);
    EXPECT_EQ(Places(), (Numbers{640, -640, 0}));
    for (int frames : {1, 4, 8}) {
        swipe(-150);
        Step(frames);
        swipe(150); // back again
        Step(60);
        EXPECT_EQ(Places(), (Numbers{640, -640, 0})) << frames;
        swipe(-150);
        Step(frames);
        swipe(-150);
        Step(60);
        EXPECT_EQ(Places()[1], 0) << frames;
        swipe(-150);
        Step(60); // all the way round
    }
}

TEST_F(CircularScrollTest, AWindowThatChangesOnTheWayShowsTheCardThatWasComing) {
    for (int frames : {1, 4, 8}) {
        scroll->Initialize(cards);
        Resize(1080);
        Drag(Middle(0, 0), Middle(-150, 0), 4);
        Step(frames);
        Resize(450);
        EXPECT_EQ(Places(), (Numbers{490, -490, 0})) << frames;
        EXPECT_EQ(heard.back(), '2') << frames;
        Step(60);
        EXPECT_EQ(Places()[2], 0) << frames;
    }
}

TEST_F(CircularScrollTest, GoesOnByItselfWithoutEnd) {
    settings->shouldUseAutoSwitch = true;
    settings->timeBetweenSwitches = 1;
    settings->direction = HorizontalMovementDirection::Left;
    float way = 0;
    scroll->OnElementsPositionsChanged += [&](float moved) { way += moved; };
    Step(60 * 5);
    EXPECT_EQ(heard, "12012");
    EXPECT_NEAR(way, -4 * 640, 1);
    // Whoever comes back has the whole time for a card.
    Step(40);
    scroll->SetEnabled(false);
    scroll->SetEnabled(true);
    Step(50);
    EXPECT_EQ(heard, "12012");
    scroll->Initialize({});
    Step(120);
}

TEST_F(CircularScrollTest, CardsMayLeaveUnderTheFinger) {
    Drag(Middle(0, 0), Middle(100, 0), 6, false);
    scroll->Initialize({});
    Engine::Input::Release(0, Middle(100, 0));
    Step(60);
    EXPECT_EQ(heard, "1");
}

// By itself or by a finger: whoever pressed just then meant the card that is going.
TEST_F(CircularScrollTest, AClickWhileTheCardsChangeOpensNone) {
    int clicks = 0;
    for (const auto& root : roots) {
        root->GetComponent<Engine::Image>()->SetTakesTouches(true);
        root->Owner().AddComponent<Engine::Button>()->OnClick += [&] { clicks++; };
    }
    settings->shouldUseAutoSwitch = true;
    settings->timeBetweenSwitches = 1;
    Step(55);
    Tap(Middle(0, 0));
    EXPECT_EQ(clicks, 1);
    Step(10);
    ASSERT_NE(Places()[1], 0) << "on its way";
    Tap(Middle(100, 0));
    EXPECT_EQ(clicks, 1);
}

}

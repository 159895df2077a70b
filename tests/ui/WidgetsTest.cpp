#include "ui/controls/Widgets.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Template.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"
#include "ui/controls/Buttons.h"
#include "ui/controls/EngineUiControl.h"
#include "ui/screens/TransactionScreen.h"

using namespace Engine;

namespace {

struct Curtain : Component {
    Vector2 size{0};
    void OnRectChanged() override { size = RectOf(*this).Size(); }
    DESCRIBE(Curtain, Component)
};
DESCRIBED(Curtain)

struct WidgetsTest : InterfaceTest {};

TEST_F(WidgetsTest, ARectangleThatGotItsSizeAsleepTellsItWhenItWakes) {
    auto object = SceneObject::Create("curtain", &canvas->Owner());
    object->SetActive(false);
    auto curtain = object->AddComponent<Curtain>();
    RectOf(*object).SetSizeDelta({300, 200});
    Step(2);
    object->SetActive(true);
    Step();
    EXPECT_EQ(curtain->size, Vector2(300, 200));
}

TEST_F(WidgetsTest, AButtonIsFeltAlsoWhenItsClickSwitchesItOffOrDestroysIt) {
    int felt = 0;
    Listening listening;
    listening.To(Game::CustomButton::OnFelt, Callback<void(Game::TapticEventType)>([&](auto) { felt++; }));
    auto button = Add<Image>("button", {0, 0}, {200, 200})->Owner().AddComponent<Game::CustomButton>();
    int clicks = 0;
    button->OnClick += [&] { clicks++; };
    button->OnCustomButtonClick += [&] { button->SetInteractable(false); };
    Tap(Middle(0, 0));
    EXPECT_EQ(felt, 1);
    EXPECT_EQ(clicks, 0);
    Step(60);
    Tap(Middle(0, 0));
    EXPECT_EQ(felt, 1) << "it can't be used any more";
}

TEST_F(WidgetsTest, AButtonThatGoesUnderTheFingerIsLetGo) {
    auto button = Add<Image>("switch", {0, 0}, {200, 200})->Owner().AddComponent<Game::TriggerScaleButton>();
    int clicks = 0;
    button->OnClick += [&] { clicks++; };
    std::function<void(bool)> ways[] = {
        [&](bool isThere) { button->Owner().SetActive(isThere); }, [&](bool isThere) { button->SetEnabled(isThere); }};
    for (const auto& set : ways)
        for (bool isBackInTime : {false, true}) {
            Input::Press(0, Middle(0, 0));
            Step(10);
            EXPECT_TRUE(button->IsOn());
            EXPECT_LT(button->GetTransform().LocalScale().x, 0.95f);
            set(false);
            if (isBackInTime) set(true);
            Input::Release(0, Middle(0, 0));
            Step(30);
            set(true);
            EXPECT_FALSE(button->IsOn());
            EXPECT_EQ(button->GetTransform().LocalScale().x, 1);
        }
    EXPECT_EQ(clicks, 0);
}

// It shrinks by 20 pixels meanwhile.
TEST_F(WidgetsTest, AButtonCanBePressedUpToItsEdge) {
    auto button = Add<Image>("button", {0, 0}, {400, 200})->Owner().AddComponent<Game::ScaleButton>();
    int clicks = 0;
    button->OnClick += [&] { clicks++; };
    for (float x : {-199, 199, 201}) {
        Input::Press(0, Middle(x, 0));
        Step(20);
        Input::Release(0, Middle(x, 0));
        Step(60);
    }
    EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetsTest, AFadedButtonThatIsSwitchedOffAndOnLooksAsBefore) {
    auto object = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [
        { "type": "RectTransform" }, { "type": "Image", "color": [1, 1, 1, 0] }, { "type": "Button", "targetGraphic": "." } ] })"),
                                  "button"),
        &canvas->Owner());
    auto image = object->GetComponent<Image>();
    Tween::Fade(image, 0.8f, 0.3f);
    for (bool isOn : {false, true, false, true}) { // first while it fades
        object->GetComponent<Button>()->SetInteractable(isOn);
        Step(10);
        object->SetActive(false);
        object->SetActive(true);
        Step(10);
        EXPECT_FLOAT_EQ(image->GetMesh().corners[0].color.a, isOn ? 0.8f : 0.4f);
    }
}

TEST_F(WidgetsTest, ABellSwingsWithoutTurningOver) {
    auto bell = Add<Curtain>("bell", {0, 0}, {100, 100});
    std::vector<Game::AnimationInfo> swings;
    for (float angle : {15, -15, 0}) {
        Game::AnimationInfo swing{.animationType = Game::AnimationType::LocalRotate, .duration = 0.2f};
        swing.endVector3Value = {0, 0, angle};
        swings.push_back(swing);
    }
    using namespace Game::BaseAnimationSettings;
    CreateSequence(&bell->GetTransform(), swings, Order::OneAfterTheOther);
    for (int frame = 0; frame < 50; frame++) {
        Step();
        float angle = bell->GetTransform().LocalEuler().z;
        EXPECT_LT(std::min(angle, 360 - angle), 15.1f) << "in frame " << frame;
    }
}

// Its picture may lie elsewhere and outlive it, or on its own object, which sleeps while nothing is covered.
TEST_F(WidgetsTest, ACoverMayBeDestroyedOrSleepWhileItHides) {
    auto make = [this](const char* text) {
        return Instantiate(*Template::Read(JsonNode::Parse(text), "Screen"), &canvas->Owner());
    };
    auto screen = make(R"({ "components": [ { "type": "RectTransform" } ],
        "children": [ { "name": "Cover", "components": [ { "type": "TransactionScreen", "fadeSprite": "Picture" } ] },
            { "name": "Picture", "components": [ { "type": "RectTransform" }, { "type": "RawImage" } ] } ] })");
    auto cover = screen->Find("Cover")->GetComponent<Game::TransactionScreen>();
    cover->Show();
    cover->Hide();
    Step(8);
    Destroy(&cover->Owner());
    Step(40);
    EXPECT_FALSE(screen->Find("Picture")->IsActive());

    cover = make(R"({ "components": [ { "type": "RectTransform" }, { "type": "RawImage" },
        { "type": "TransactionScreen", "fadeSprite": ".", "time": 0.3 } ] })")
                ->GetComponent<Game::TransactionScreen>();
    std::string heard;
    cover->Show([&] { heard += "shown "; });
    Step(10);
    for (int time = 0; time < 2; time++) {
        cover->Hide([&] { heard += cover->IsSeen() ? "early " : "hidden "; });
        Step(40);
    }
    EXPECT_EQ(heard, "shown hidden hidden ");
}

}

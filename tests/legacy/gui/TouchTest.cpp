#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct TouchTest : LegacyTest {
    // Writes down what the item tells: d(own), u(p), c(lick), r(elease).
    void Listen(brimUIItem& item, const std::string& name) {
        auto note = [this, name](
                        const char* what) { return [this, name, what](brimUIItem&) { heard += name + what + " "; }; };
        item.OnDown += note("d");
        item.OnUp += note("u");
        item.OnClick += note("c");
        item.OnRelease += note("r");
    }
    // A box that is listened to.
    Ref<brimUIItem> AddHeard(const char* name, float x) {
        auto item = AddItem(name, {x, 0, 0}, {100, 100});
        Listen(*item, name);
        return item;
    }
    static void SetMultiTouch(bool value) {
        Input::SetMultiTouch(value);
        brimUIManager::Instance()->SetUseMultiTouch(value);
    }
    std::string Heard() { return std::exchange(heard, {}); }
    std::string heard;
};

TEST_F(TouchTest, ClicksWhenTheFingerIsLiftedOnTheItem) {
    auto a = AddHeard("a", -100), b = AddHeard("b", 100);
    brimUIItem::OnStaticClick += [this](UISoundType) { heard += "sound "; };
    Press({-100, 0});
    EXPECT_TRUE(a->IsPressed());
    EXPECT_TRUE(brimUIManager::Instance()->ClaimTouches());
    Release({-80, 10});
    EXPECT_EQ(Heard(), "ad au ac sound ar ");

    // Onto empty space nothing happens yet; onto another item the press is lost.
    Press({-100, 0});
    Move({0, 0});
    EXPECT_EQ(Heard(), "ad ");
    Move({100, 0});
    EXPECT_EQ(Heard(), "au ");
    Release({100, 0});
    EXPECT_EQ(Heard(), "ar ");
    EXPECT_EQ(complaints, "");
}

TEST_F(TouchTest, SwitchingTheInputOffTakesTheTouchAway) {
    auto item = AddHeard("a", 0);
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        Press({0, 0});
        brimUIManager::Instance()->SetInputEnabled(false);
        EXPECT_EQ(Heard(), "ad au ar ");
        Step(3);
        brimUIManager::Instance()->SetInputEnabled(true);
        Release({0, 0});
        EXPECT_EQ(Heard(), "");
        Press({0, 0});
        Release({0, 0});
        EXPECT_EQ(Heard(), "ad au ac ar ");
    }
}

TEST_F(TouchTest, AClickMaySwitchTheInputOff) {
    auto a = AddItem("a", {-100, 0, 0}, {100, 100}), b = AddItem("b", {100, 0, 0}, {100, 100});
    a->OnClick += [](brimUIItem&) { brimUIManager::Instance()->SetInputEnabled(false); };
    Listen(*a, "a");
    Listen(*b, "b");
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        Press({-100, 0}, 1);
        if (isMultiTouch) Press({100, 0}, 2);
        Heard();
        Release({-100, 0}, 1);
        EXPECT_EQ(Heard(), isMultiTouch ? "au bu br ac ar " : "au ac ar ");
        Release({100, 0}, 2);
        Step();
        brimUIManager::Instance()->SetInputEnabled(true);
        Step();
        EXPECT_EQ(Heard(), "");
    }
}

TEST_F(TouchTest, LocksAndForcedItemsSilenceTheOthers) {
    auto a = AddHeard("a", -100), b = AddHeard("b", 100);
    auto manager = brimUIManager::Instance();
    manager->ForceUIItem(b);
    for (bool isMultiTouch : {true, false}) {
        manager->SetUseMultiTouch(isMultiTouch);
        Press({-100, 0});
        Release({-100, 0});
        EXPECT_EQ(Heard(), "");
        Press({100, 0});
        Release({100, 0});
        EXPECT_EQ(Heard(), "bd bu bc br ");
    }
    manager->ResetForcedUIItem();

    Press({-100, 0});
    manager->LockedForTransition = true;
    Release({-100, 0});
    EXPECT_EQ(Heard(), "ad ");
    manager->LockedForTransition = false;
    Step();
    EXPECT_EQ(Heard(), "au ar ");
}

TEST_F(TouchTest, ItemsAroundAnItemHearOfIt) {
    // The list listens to presses on its row; a drag takes the press away from the row alone.
    JsonNode node = JsonNode::Parse(R"({ "components": [ { "type": "brimUIItem", "registerPressFromChildren": true } ],
        "children": [ { "name": "row", "components": [ { "type": "brimUIItem", "isChildOfAnotherUIItem": true }, { "type": "BoxCollider", "size": [100, 100, 1] } ] } ] })");
    auto list = Instantiate(*Template::Read(node, "list"))->GetComponent<brimUIItem>();
    auto row = list->Owner().Find("row")->GetComponent<brimUIItem>();
    Listen(*list, "L");
    Listen(*row, "r");
    Press({0, 0});
    EXPECT_EQ(Heard(), "rd Ld ");
    brimUIManager::Instance()->OverrideClearAllChildrenPresses(list);
    EXPECT_EQ(Heard(), "ru ");
    Release({0, 0});
    EXPECT_EQ(Heard(), "rr Lu Lc Lr ");
}

TEST_F(TouchTest, EachFingerHoldsAnItemOfItsOwn) {
    auto a = AddHeard("a", -100), b = AddHeard("b", 100);
    SetMultiTouch(true);
    Press({-100, 0}, 1);
    Press({100, 0}, 2);
    EXPECT_EQ(Heard(), "ad bd ");
    Release({-100, 0}, 1);
    EXPECT_EQ(Heard(), "au ac ar ");
    EXPECT_TRUE(b->IsPressed());
    Release({0, 200}, 2);
    Step();
    EXPECT_EQ(Heard(), "bu br ");
    // Of two that are let go at once the newer one hears it first.
    Press({-100, 0}, 1);
    Press({100, 0}, 2);
    Input::Release(1, OnScreen({-100, 0}));
    Release({100, 0}, 2);
    EXPECT_EQ(Heard(), "ad bd bu bc br au ac ar ");
    // One may be destroyed under its finger, by another one's click too.
    a->OnClick += [&](brimUIItem&) { DestroyNow(&b->Owner()); };
    Press({-100, 0}, 1);
    Press({100, 0}, 2);
    Release({-100, 0}, 1);
    Step(2);
    Release({100, 0}, 2);
    Step();
    EXPECT_EQ(Heard(), "ad bd au ac ar ");
}

TEST_F(TouchTest, AnItemThatWentAwayUnderTheFingerCanBePressedAgain) {
    auto item = AddHeard("a", 0);
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        Press({0, 0}, 1);
        item->Owner().SetActive(false);
        Step();
        Release({0, 0}, 1);
        Step();
        item->Owner().SetActive(true);
        EXPECT_EQ(Heard(), "ad au ar ");
        Press({0, 0}, 1);
        Release({0, 0}, 1);
        Step();
        EXPECT_EQ(Heard(), "ad au ac ar ");
    }
}

TEST_F(TouchTest, AListGoesOnWithoutTheRowUnderTheFinger) {
    auto list = Instantiate(*Template::Read(
        JsonNode::Parse(R"({ "components": [ { "type": "brimUIItem", "registerPressFromChildren": true } ],
        "children": [ { "name": "row", "components": [ { "type": "brimUIItem", "isChildOfAnotherUIItem": true },
            { "type": "BoxCollider", "size": [100, 100, 1] } ] } ] })"),
        "list"));
    Listen(*list->GetComponent<brimUIItem>(), "L");
    list->Find("row")->SetActive(false);
    for (bool isMultiTouch : {false, true})
        for (bool isSameFrame : {false, true}) {
            SetMultiTouch(isMultiTouch);
            auto row = Instantiate(*list->Find("row"), list);
            row->SetActive(true);
            Press({0, 0}, 1);
            Destroy(row);
            if (!isSameFrame) {
                Step(3);
                EXPECT_EQ(Heard(), "Ld ");
            }
            Release({0, 0}, 1);
            Step();
            EXPECT_EQ(Heard(), isSameFrame ? "Ld Lu Lr " : "Lu Lr ") << isMultiTouch;
        }
    EXPECT_EQ(complaints, "");
}

TEST_F(TouchTest, AFingerIsHandedOverToAnotherItem) {
    auto a = AddHeard("a", -100), b = AddHeard("b", 100);
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        Press({-100, 0}, 1);
        EXPECT_TRUE(brimUIManager::Instance()->ReplacePressedUIItem(a, b));
        EXPECT_EQ(Heard(), "ad au ac ar ");
        Release({-100, 0}, 1);
        Step();
        EXPECT_EQ(Heard(), "br ");
    }
}

TEST_F(TouchTest, TheMouseHoversBeforeAndAfterAClick) {
    auto item = Instantiate(
        *Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "brimUIItem", "isHoverEnabled": true },
        { "type": "BoxCollider", "size": [100, 100, 1] } ] })"),
            "item"))
                    ->GetComponent<brimUIItem>();
    item->OnHoverOver += [&](brimUIItem&) { heard += "over "; };
    item->OnHoverOut += [&](brimUIItem&) { heard += "out "; };
    auto point = [](Vector2 place) {
        Input::PointMouse(OnScreen(place));
        Step();
    };
    Step();
    point({0, 0});
    point({200, 0});
    EXPECT_EQ(Heard(), "over out ");
    point({0, 0});
    Press({0, 0});
    Release({0, 0});
    EXPECT_EQ(Heard(), "over out over ");
    // A finger doesn't hover, and leaves no hover behind.
    Press({0, 0}, Input::FirstFinger);
    Release({0, 0}, Input::FirstFinger);
    Step(2);
    EXPECT_EQ(Heard(), "out ");
}

// A balloon that pops at a touch lies on a panel that doesn't want its items' presses.
TEST_F(TouchTest, AnItemThatGoesWhenItIsPressedPressesNothingAroundIt) {
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        auto panel = AddItem("panel", Vector3(0), {200, 200});
        auto balloon = AddItem("balloon", {0, 0, -10}, {50, 50}, &panel->Owner());
        balloon->UpdateParent();
        balloon->OnDown += [](brimUIItem& item) { Destroy(&item.Owner()); };
        int presses = 0;
        for (auto* event : {&panel->OnDown, &panel->OnClick}) *event += [&](brimUIItem&) { presses++; };
        Press({0, 0});
        Release({0, 0});
        EXPECT_EQ(presses, 0);
        DestroyNow(&panel->Owner());
    }
}

// As a promotion does that opens at a touch on a row of a list.
TEST_F(TouchTest, APressMaySwitchTheInputOff) {
    auto manager = brimUIManager::Instance();
    for (bool isMultiTouch : {false, true}) {
        SetMultiTouch(isMultiTouch);
        auto list = AddItem("list", Vector3(0), {200, 200});
        Json::Fill(*list, JsonNode::Parse(R"({ "registerPressFromChildren": true })"));
        auto row = AddItem("row", {0, 0, -10}, {50, 50}, &list->Owner());
        row->UpdateParent();
        row->OnDown += [&](brimUIItem&) { manager->SetInputEnabled(false); };
        int clicks = 0;
        for (const auto& item : {list, row}) item->OnClick += [&](brimUIItem&) { clicks++; };
        Press({0, 0});
        EXPECT_FALSE(row->IsPressed() || list->IsPressed());
        manager->SetInputEnabled(true);
        Release({0, 0});
        EXPECT_EQ(clicks, 0);
        DestroyNow(&list->Owner());
    }
}

// Each screen's template brings one, and the first screen sleeps or goes when the second is there.
TEST_F(TouchTest, AManagerOutlivesTheScreenThatBroughtIt) {
    for (bool isDestroyed : {false, true}) {
        Ref<SceneObject> screens[2];
        for (auto& screen : screens) {
            screen = Instantiate(*Template::Read(JsonNode::Parse(R"({ "children": [ { "name": "manager", "components": [
                { "type": "brimUIManager", "useMultiTouch": true } ] } ] })"),
                "screen"));
            Step();
        }
        auto button = AddHeard("a", 0);
        isDestroyed ? Destroy(screens[0]) : screens[0]->SetActive(false);
        Step();
        Press({0, 0});
        Release({0, 0});
        EXPECT_EQ(Heard(), "ad au ac ar ") << isDestroyed;
        EXPECT_TRUE(brimUIManager::Instance()->UseMultiTouch());
        for (const auto& gone : {&button->Owner(), &brimUIManager::Instance()->Owner()}) DestroyNow(gone);
    }
}

// Colliders of the plane are seen by a camera that looks for them.
TEST_F(TouchTest, AFlatButtonIsTouchedInFrontOfItsPanel) {
    Json::Fill(*camera->GetComponent<brimUICamera>(), JsonNode::Parse(R"({ "raycastType": "Physics2D" })"));
    auto add = [](const char* name, float size, float depth, Ref<SceneObject> parent) {
        auto item = Add<brimUIItem>(name, {0, 0, depth}, parent);
        item->Owner().AddComponent<BoxCollider2d>()->size = Vector2(size);
        return item;
    };
    auto panel = add("panel", 200, 0, {}), button = add("button", 50, -10, &panel->Owner());
    EXPECT_EQ(brimUIManager::Instance()->RaycastForUIItem(OnScreen({0, 0})), button);
    EXPECT_EQ(brimUIManager::Instance()->RaycastForUIItem(OnScreen({80, 0})), panel);
}

}

}

// A popup and a list of pages as their maker describes them, under a player's finger. Run with SHOTS=FOLDER to look at
// them.
#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/GUIControl.h"
#include "legacy/gui/GUILayouter.h"
#include "legacy/gui/brimUIScrollView.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

// Writes a font, a sprite sheet and its picture to disk, then builds menus from template text and
// taps on them as a player would. Count hangs a handler on an object's OnClick that adds the
// object's name to one shared string, and Clicked hands that string over and empties it, so a test
// reads what was clicked since it last asked. An object has to go through Count before it is
// tapped, or its clicks leave no trace. PagesTest adds a scrolling list and swipes to these
// helpers.
struct MenuTest : AssetsTest {
    MenuTest() {
        Write("Bold.font", R"({ "weight": "bold" })");
        Write("Letters.json", R"({ "$type": "brimFontData", "font": "Bold" })");
        Write("Shapes.json", R"({ "$type": "brimSpriteCollectionData", "spriteCollectionName": "Shapes",
            "texture": "Disc", "regions": [ { "name": "panel", "region": { "width": 64, "height": 64 } } ] })");
        Texture disc(64, 64);
        std::vector<Color32> pixels(64 * 64, {255, 255, 255});
        // A disc with a soft rim: alpha is 32 less the distance from the centre, held between 0
        // and 1. A pixel 10 away gets 1 and thus 255, one 31.5 away gets 0.5 and thus 127, a
        // corner at about 44.5 gets 0.
        for (int i = 0; i < 64 * 64; i++)
            pixels[i].a = std::uint8_t(Clamp01(32 - std::hypot(i % 64 - 31.5f, i / 64 - 31.5f)) * 255);
        disc.SetPixels(pixels);
        Files::WriteSafely(folder / "Resources/Disc.png", disc.EncodePng());
        Resources::Refresh();
        camera->SetClearColor({0.06f, 0.07f, 0.2f, 1});
    }
    static Ref<SceneObject> Show(std::string_view text) {
        return Instantiate(*Template::Read(JsonNode::Parse(text), "menu"));
    }
    // Counts the clicks on an object.
    void Count(Ref<SceneObject> object) {
        // The space keeps names apart: two clicks on buy-button read "buy-button buy-button ",
        // which is what the tests compare with.
        object->GetComponent<brimUIItem>()->OnClick +=
            [this](brimUIItem& item) { clicked += item.Owner().Name() + " "; };
    }
    std::string Clicked() { return std::exchange(clicked, {}); }
    void Tap(Vector2 place) {
        Press(place);
        Release(place);
    }

    std::string clicked;
};

TEST_F(MenuTest, APopupGrowsAndItsLinksLieOnTheirWords) {
    auto popup = Show(R"({ "components": [
            { "type": "TweenScale", "duration": 0.5, "shouldSetBeginStateAtStart": true },
            { "type": "GUIControl", "tweensData": [ { "tween": "." } ] },
            { "type": "brimSlicedSprite", "collection": "Shapes", "dimensions": [520, 300], "color": "#fff4dcff" } ],
        "children": [ { "name": "text", "components": [ { "type": "Transform", "position": [0, 0, -1] }, { "type": "brimTextMeshClickable",
            "clickableColor": "#d02060ff", "data": { "font": "Letters", "text": "Since 2026 you play by our terms and conditions of use",
                "color": "#303050ff", "renderLayer": 1, "breakMode": "LineBreak", "maxTextLength": 440 },
            "clickables": [ { "clickableText": "2026", "boxCollider": "text/year" },
                { "clickableText": "terms and conditions", "boxCollider": "text/terms" },
                { "clickableText": "privacy", "boxCollider": "text/privacy" } ] } ],
            "children": [
                { "name": "year", "components": [ { "type": "brimUIItem" }, { "type": "BoxCollider" } ] },
                { "name": "terms", "components": [ { "type": "brimUIItem" }, { "type": "BoxCollider" } ] },
                { "name": "privacy", "components": [ { "type": "brimUIItem" }, { "type": "BoxCollider" } ] } ] } ] })");
    // The popup is 300 high and ends at -150, this item spans -350 to -250. They don't overlap, so
    // the popup has no right to a tap made here.
    auto beside = AddItem("beside", {0, -300, 0}, {200, 100});
    Count(&beside->Owner());
    for (SceneObject* link : popup->Find("text")->Children())
        if (link->GetComponent<brimUIItem>()) Count(link);

    popup->GetComponent<GUIControl>()->Show();
    // The taps begin right after Show, while TweenScale has half a second to go. Clicked empties
    // the string in each round, so a lost or doubled click shows up in its own.
    for (int i = 0; i < 40; i++) {
        Tap({0, -300});
        EXPECT_EQ(Clicked(), "beside ");
        if (i == 5) Shoot("popup-growing");
    }
    Shoot("popup");
    auto text = popup->Find("text")->GetComponent<brimTextMeshClickable>();
    // A link broken across two lines has a rectangle on each, and both have to answer. The word
    // privacy stands nowhere in the text, so that link has no words to lie on, and this must not
    // lead to a complaint.
    for (const auto& link : text->Clickables())
        for (Rect line : link.lines) {
            Tap(line.Center());
            EXPECT_EQ(Clicked(), link.boxCollider->Owner().Name() + " ");
        }
    Tap({0, 0});
    EXPECT_EQ(complaints, "");
}

TEST_F(MenuTest, AScreenFillsTheDeviceAndItsButtonsAnswerAllOver) {
    std::string cells;
    // The % marks become the button's name, in paths as in the label: for buy, foot/row/%/%-button
    // turns into foot/row/buy/buy-button. The paths start at the screen's root.
    for (const char* name : {"buy", "leave"})
        cells += (cells.empty() ? "" : ", ") +
            Text::Replace(R"({ "name": "%", "components": [ { "type": "GUILayoutCell",
                "cellType": "Flexible", "sizeValue": 1, "layoutHandlerObjects": [ "foot/row/%/%-button", "foot/row/%/%-button/words" ] } ],
            "children": [ { "name": "%-button", "components": [
                { "type": "brimSlicedSprite", "collection": "Shapes", "color": "#fff4dcff", "createBoxCollider": true },
                { "type": "BoxCollider" }, { "type": "brimUIItem" }, { "type": "UIButtonScaler" } ],
                "children": [ { "name": "words", "components": [ { "type": "brimTextMesh",
                    "data": { "font": "Letters", "text": "%", "color": "#303050ff", "renderLayer": 1 } } ] } ] } ] })",
                "%", name);
    GUIOrientationManager::Instance();
    auto screen = Show(R"({ "components": [ { "type": "GUILayouter", "layoutType": "Vertical" } ], "children": [
        { "name": "foot", "components": [ { "type": "GUILayoutCell", "sizeValue": 160, "cellContentAnchor": "Left",
            "layoutHandlerObjects": [ "foot/row" ] } ], "children": [ { "name": "row",
            "components": [ { "type": "GUILayouter", "isRootLayouter": false } ], "children": [ )" +
        cells + " ] } ] } ] }");
    for (const auto& item : screen->GetComponentsBelow<brimUIItem>()) Count(&item->Owner());
    for (Vector2 size : {Vector2(640, 1136), Vector2(1136, 640)}) {
        Application::SetScreenSize(size);
        screen->GetTransform().SetLocalPosition({0, -size.y / 2, 0});
        Step(3);
        Shoot("screen" + std::to_string(int(size.x)));
        // Two flexible cells of equal sizeValue share the width, so at 640 the border is at 320
        // and the taps fall on 12.8, 307.2, 332.8 and 627.2. Ten frames under the finger give
        // UIButtonScaler time to act, and the release has to count even so; the 60 after it let
        // the button come back.
        for (float x : {0.02f, 0.48f, 0.52f, 0.98f}) {
            Input::Press(0, {x * size.x, 80});
            Step(10);
            Input::Release(0, {x * size.x, 80});
            Step(60);
        }
        EXPECT_EQ(Clicked(), "buy-button buy-button leave-button leave-button ") << size.x;
    }
}

// Pages of 400 units side by side, seen through a window of that size with a camera of its own.
struct PagesTest : MenuTest {
    PagesTest() {
        // Mask 1 is layer 0, and mask 2 of the window's camera is layer 1, where the list and its
        // pages are. A page or a child of it without "layer": 1 would be drawn outside the window.
        camera->SetCullingMask(1);
        // On a screen of 640 by 1136 the viewport is 400 by 500 pixels, and orthographicSize 250
        // shows 500 units of height, so a unit is a pixel there. contentLength 1600 is the 2000
        // units of the five pages less the 400 in view.
        menu = Show(R"({ "children": [
            { "name": "window", "components": [ { "type": "Transform", "position": [0, 100, -1000] },
                { "type": "Camera", "cullingMask": 2, "depth": 1, "orthographicSize": 250, "clearColor": "#181c44ff",
                    "viewport": { "x": 0.1875, "y": 0.368, "width": 0.625, "height": 0.4401 } },
                { "type": "brimUICamera" } ] },
            { "name": "list", "layer": 1, "components": [ { "type": "Transform", "position": [0, 100, 0] },
                { "type": "brimUIItem", "registerPressFromChildren": true }, { "type": "BoxCollider", "size": [400, 500, 1] },
                { "type": "brimUIScrollView", "backgroundBtn": "list", "contentContainer": "list/pages",
                    "scrollDirection": "Horizontal", "contentLength": 1600, "snap": true, "pageSize": 400 } ],
              "children": [ { "name": "pages", "layer": 1 } ] } ] })");
        for (int i = 0; i < 5; i++) {
            auto page = Instantiate(*Template::Read(JsonNode::Parse(R"({ "layer": 1, "components": [
                { "type": "brimSlicedSprite", "collection": "Shapes", "dimensions": [360, 460], "color": "#fff4dcff" },
                { "type": "BoxCollider", "size": [360, 460, 10] }, { "type": "brimUIItem", "isChildOfAnotherUIItem": true } ],
                "children": [ { "name": "number", "layer": 1, "components": [ { "type": "Transform", "position": [0, 0, -1] },
                    { "type": "brimTextMesh", "data": { "font": "Letters", "color": "#303050ff", "renderLayer": 1 } } ] } ] })"),
                                        "page" + std::to_string(i)),
                menu->Find("list/pages"));
            page->GetTransform().SetLocalPosition({400 * i, 0, 0});
            page->Find("number")->GetComponent<brimTextMesh>()->SetText("Page " + std::to_string(i + 1));
            Count(page);
        }
        view = menu->Find("list")->GetComponent<brimUIScrollView>();
        Step(2);
    }
    // In so many frames of equal length; then the finger may rest.
    void Swipe(float from, float to, int frames, int rest = 0, float step = 1 / 60.0f) {
        auto at = [&](float x) { return OnScreen({x, 100}); };
        Input::Press(0, at(from));
        Scene::Step(step);
        // The way is cut into equal parts, and the last one comes with the release. Swipe(100,
        // -60, 3) presses at 100, moves to 46.7 and -6.7 and lets go at -60, three frames after
        // the press; with one frame there is no move in between.
        for (int i = 1; i < frames; i++) {
            Input::Move(0, at(from + (to - from) * float(i) / float(frames)));
            Scene::Step(step);
        }
        if (rest) Input::Move(0, at(to));
        for (int i = 0; i < rest; i++) Scene::Step(step);
        Input::Release(0, at(to));
        Scene::Step(step);
    }
    void Settle() { Step(150); }

    Ref<SceneObject> menu;
    Ref<brimUIScrollView> view;
};

TEST_F(PagesTest, APageFollowsTheFingerAndTheNextOneComesToRest) {
    Tap({0, 100});
    EXPECT_EQ(Clicked(), "page0 ");
    // What has been scrolled out of the window can't be touched.
    Tap({250, 100});
    // page1 spans 220 to 580 and so does lie under 250, but the window ends at 200.
    EXPECT_EQ(Clicked(), "");

    // A drag of 100 is less than half a page, and the ten quiet frames leave the finger without
    // speed, so the list has to fall back to 0.
    Press({100, 100});
    for (int i = 1; i <= 10; i++) Move({100 - 10 * i, 100});
    Step(10);
    EXPECT_NEAR(view->ContentOffsetValue(), -100, 1);
    Shoot("pages-dragged");
    Release({0, 100});
    Settle();
    EXPECT_EQ(view->ContentOffsetValue(), 0);
    // These 160 units are less than half a page too, yet they carry the list on by a whole one,
    // since the finger is still moving when lifted. Three swipes leave it at -1200.
    for (int frames : {1, 3, 8}) {
        float before = view->ContentOffsetValue();
        Swipe(100, -60, frames);
        Settle();
        EXPECT_EQ(view->ContentOffsetValue(), before - 400) << frames;
    }
    // Whoever catches a running page clicks nothing, and it comes to rest at its place all the same.
    Swipe(-60, 100, 3);
    Step(5);
    float caught = view->ContentOffsetValue();
    Tap({0, 100});
    Settle();
    EXPECT_TRUE(caught > -1200 && caught < -800) << caught;
    EXPECT_EQ(std::fmod(view->ContentOffsetValue(), 400), 0);
    // Clicked was last asked before the drag, so this also says that the drag and the four swipes
    // clicked nothing.
    EXPECT_EQ(Clicked(), "");
    Shoot("pages");
}

TEST_F(PagesTest, HowFarThePagesGoIsUpToTheHandAlone) {
    Json::Fill(*view, JsonNode::Parse(R"({ "snap": false, "pageSize": -1 })"));
    // The finger takes a tenth of a second for its 150 units at any of these rates: 3 frames at
    // 30, 6 at 60, 12 at 120. rest is in seconds, 0.2 at 60 being 12 frames. The offset is
    // negative to the left and comes back as a positive distance.
    auto swipe = [&](int framesPerSecond, float rest) {
        view->ResetContentPosition();
        Swipe(150, 0, framesPerSecond / 10, int(rest * float(framesPerSecond)), 1.0f / float(framesPerSecond));
        for (int i = 0; i < 3 * framesPerSecond; i++) Scene::Step(1.0f / float(framesPerSecond));
        return -view->ContentOffsetValue();
    };
    float way = swipe(60, 0);
    EXPECT_GT(way, 250);
    for (int rate : {30, 120}) EXPECT_NEAR(swipe(rate, 0), way, way * 0.1f) << rate;
    EXPECT_NEAR(swipe(60, 0.2f), 150, 1);

    // A camera that shows everything half as large.
    view->ResetContentPosition();
    auto window = menu->Find("window")->GetComponent<Camera>();
    // A page now looks half as large, so the list has to move twice as many units to stay under
    // the finger. place measures on the screen, where it is the finger's own 100 that counts.
    window->SetOrthographicSize(500);
    auto place = [&] { return window->WorldToScreen(menu->Find("list/pages/page0")->GetTransform().Position()).x; };
    float before = place();
    Press({80, 100});
    Move({-20, 100});
    Step(20);
    EXPECT_NEAR(place(), before - 100, 0.5f);
}

TEST_F(PagesTest, TheOtherButtonsLiveWhenTheListGoesUnderAFinger) {
    Count(&AddItem("beside", {0, -300, 0}, {200, 100})->Owner());
    Press({100, 100});
    Move({0, 100});
    Move({-60, 100});
    // The item goes while the finger is still down on it, and Step lets that take effect before
    // the release. The view has to end the drag without it, and the finger must be free again for
    // the item beside.
    Destroy(view->GetComponent<brimUIItem>());
    Step();
    Release({-60, 100});
    Settle();
    EXPECT_EQ(view->ContentOffsetValue(), -400);
    Tap({0, -300});
    EXPECT_EQ(Clicked(), "beside ");
    EXPECT_EQ(complaints, "");
}

}

}

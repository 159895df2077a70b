#include "engine/assets/Template.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/ButtonAnimations.h"
#include "legacy/gui/CellHandlers.h"
#include "legacy/gui/Grid.h"
#include "legacy/gui/SizeSetters.h"
#include "legacy/gui/brimUIMask.h"
#include "legacy/tweens/TweenComponents.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct GUILayouterTest : LegacyTest {
    Ref<GUILayoutCell> AddCell(GUILayouter& layouter, GUILayoutCellType type, float size) {
        auto cell = Add<GUILayoutCell>("cell", Vector3(0), &layouter.Owner());
        cell->SetType(type);
        cell->SetSizeValue(size);
        return cell;
    }
    Ref<GUILayouter> AddLayouter(GUILayouterType type, Ref<SceneObject> parent = {}) {
        auto layouter = Add<GUILayouter>("layouter", Vector3(0), parent);
        layouter->SetRootLayouter(false);
        layouter->SetType(type);
        return layouter;
    }
};

TEST_F(GUILayouterTest, CellsShareTheLength) {
    auto layouter = AddLayouter(GUILayouterType::Horizontal);
    const std::pair<GUILayoutCellType, float> sizes[] = {{GUILayoutCellType::FixedSize, 100},
        {GUILayoutCellType::RelativeFixedSize, 0.25f}, {GUILayoutCellType::Flexible, 1},
        {GUILayoutCellType::Flexible, 3}};
    std::vector<Ref<GUILayoutCell>> cells;
    for (auto [type, size] : sizes) cells.push_back(AddCell(*layouter, type, size));
    layouter->SetOccupiedPixels(Rect{0, 0, 1000, 80});
    const float lengths[] = {100, 250, 162.5f, 487.5f}, centers[] = {50, 225, 431.25f, 755.75f};
    for (int i = 0; i < 4; i++) {
        EXPECT_EQ(cells[i]->ReceivedRect().Size(), Vector2(lengths[i], 80));
        EXPECT_EQ(cells[i]->GetTransform().LocalPosition().x, centers[i]);
    }
    for (int i : {2, 3}) cells[i]->SetSizeValue(0);
    layouter->UpdateLayout();
    EXPECT_EQ(complaints, "layouter: Weights for flexible cells is 0!\n");
    EXPECT_EQ(cells[3]->ReceivedRect().width, 0);
}

TEST_F(GUILayouterTest, LayoutersLieInCells) {
    auto outer = AddLayouter(GUILayouterType::Vertical);
    auto cell = AddCell(*outer, GUILayoutCellType::Flexible, 1);
    auto inner = AddLayouter(GUILayouterType::Horizontal, &cell->Owner());
    auto leaf = AddCell(*inner, GUILayoutCellType::Flexible, 1);
    auto mask = Add<brimUIMask>("mask", Vector3(0), &leaf->Owner());
    auto resizer = Add<BoxCollider>("touch", Vector3(0), &leaf->Owner())->Owner().AddComponent<ColliderResizer>();
    leaf->AddHandlerObject(&mask->Owner());
    leaf->AddHandlerObject(&resizer->Owner());
    cell->AddHandlerObject(&inner->Owner());
    outer->SetOccupiedPixels(Rect{0, 0, 300, 200});
    EXPECT_EQ(mask->size, Vector2(300, 200));
    EXPECT_EQ(mask->GetComponent<BoxCollider>()->size, Vector3(300, 200, 0.0002f));
    EXPECT_EQ(resizer->GetComponent<BoxCollider>()->size, Vector3(300, 200, 1));

    leaf->AddHandlerObject(SceneObject::Create("nothing"));
    EXPECT_EQ(leaf->Owner().Name(), "cell(NOT_FOUND_HANDLERS)");
    leaf->AddHandlerObject(&outer->Owner());
    outer->SetOccupiedPixels(Rect{0, 0, 400, 200});
    EXPECT_EQ(mask->size, Vector2(400, 200));
}

TEST_F(GUILayouterTest, TheRootFollowsTheScreen) {
    GUIOrientationManager::Instance();
    auto read = [](const char* rotation) {
        std::string text = R"({ "components": [ { "type": "GUILayouter", "rotationType": ")" + std::string(rotation) +
            R"(" } ], "children": [ { "name": "cell", "components": [ { "type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1 } ] } ] })";
        return Instantiate(*Template::Read(JsonNode::Parse(text), rotation));
    };
    auto tall = read("Portrait"), wide = read("Landscape"), both = read("Both");
    auto inner = AddLayouter(GUILayouterType::Horizontal);
    inner->SetOccupiedPixels(Rect{0, 0, 100, 50});
    Step(2);
    EXPECT_TRUE(tall->IsActive());
    EXPECT_FALSE(wide->IsActive());
    auto sizeOf = [](Ref<SceneObject> root) {
        return root->Find("cell")->GetComponent<GUILayoutCell>()->ReceivedRect().Size();
    };
    EXPECT_EQ(sizeOf(both), Vector2(640, 1136));
    Application::SetScreenSize({1136, 640});
    Step(3);
    EXPECT_FALSE(tall->IsActive());
    EXPECT_TRUE(wide->IsActive());
    EXPECT_EQ(sizeOf(both), Vector2(1136, 640));
    EXPECT_EQ(sizeOf(wide), Vector2(1136, 640));
    EXPECT_EQ(inner->OccupiedPixels(), (Rect{0, 0, 100, 50}));
}

TEST_F(GUILayouterTest, AScreenThatIsClosedAsItTurnsIsLaidOutWhenItOpens) {
    GUIOrientationManager::Instance();
    auto screen = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "GUILayouter" } ],
        "children": [ { "name": "cell", "components": [ { "type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1 } ] } ] })"),
        "screen"));
    Step(2);
    GUIOrientationManager::OnDeviceOrientationChanged += [&](GUILayouterRotationType) { screen->SetActive(false); };
    Application::SetScreenSize({1136, 640});
    Step(3);
    screen->SetActive(true);
    Step(2);
    EXPECT_EQ(screen->Find("cell")->GetComponent<GUILayoutCell>()->ReceivedRect().Size(), Vector2(1136, 640));
}

TEST_F(GUILayouterTest, CellsAreFilledInAPopupThatGrowsFromNothing) {
    auto popup = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [
        { "type": "Transform", "position": [-150, 0, 0], "scale": [0, 0, 0] }, { "type": "GUILayouter", "isRootLayouter": false } ],
        "children": [
            { "name": "left", "components": [ { "type": "GUILayoutCell", "sizeValue": 100, "layoutHandlerObjects": [ "left/picture" ] } ],
              "children": [ { "name": "picture", "components": [ { "type": "GUIMesh", "isUniformScale": false }, { "type": "brimSprite" } ] },
                { "name": "touch", "components": [ { "type": "Transform", "position": [10, 5, 0] }, { "type": "BoxCollider" },
                    { "type": "GUICellColliderSetter", "rePositionPlace": "right" } ] } ] },
            { "name": "right", "components": [ { "type": "GUILayoutCell", "sizeValue": 200, "layoutHandlerObjects": [ "left/touch" ] } ] } ] })"),
        "popup"));
    auto picture = popup->Find("left/picture"), touch = popup->Find("left/touch");
    picture->GetComponent<brimSprite>()->SetSprite(MakeSprites(), 0);
    popup->GetComponent<GUILayouter>()->SetOccupiedPixels(Rect{0, 0, 300, 80});
    for (float scale : {0.0f, 0.00001f, 0.5f, 1.0f}) {
        popup->GetTransform().SetLocalScale(scale);
        Step();
    }
    EXPECT_NEAR(picture->GetTransform().LocalScale().x, 100 / 32.0f, 0.01f);
    EXPECT_NEAR(picture->GetTransform().LocalScale().y, 80 / 32.0f, 0.01f);
    auto box = touch->GetComponent<BoxCollider>();
    EXPECT_EQ(touch->GetTransform().ToWorld(box->center), popup->Find("right")->GetTransform().Position());
    EXPECT_EQ(box->size, Vector3(200, 80, 1));
}

TEST_F(GUILayouterTest, ATurnedDeviceIsFollowedWhereTheScreenMayTurn) {
    std::vector<GUILayouterRotationType> heard;
    GUIOrientationManager::OnDeviceOrientationChanged += [&](GUILayouterRotationType type) { heard.push_back(type); };
    Orientation::SetAllowed(
        {DeviceOrientation::Portrait, DeviceOrientation::PortraitUpsideDown, DeviceOrientation::LandscapeRight});
    GUIOrientationManager::Instance();
    for (auto held : {DeviceOrientation::PortraitUpsideDown, DeviceOrientation::FaceUp,
             DeviceOrientation::LandscapeLeft, DeviceOrientation::LandscapeRight}) {
        Orientation::TurnDevice(held);
        Step(2);
    }
    using Type = GUILayouterRotationType;
    EXPECT_EQ(heard, (std::vector{Type::Portrait, Type::Portrait, Type::Landscape}));
}

TEST_F(GUILayouterTest, ChildrenStandInAGrid) {
    auto grid = Add<Grid>("grid");
    for (const char* name : {"b", "a", "c", "E", "d"}) SceneObject::Create(name, &grid->Owner());
    grid->maxPerLine = 2;
    grid->sorted = true;
    auto places = [&] {
        std::string text;
        for (const char* name : {"a", "b", "c", "d", "E"}) {
            Vector3 place = grid->Owner().Find(name)->GetTransform().LocalPosition();
            text += std::to_string(int(place.x)) + "," + std::to_string(int(place.y)) + " ";
        }
        return text;
    };
    Step();
    EXPECT_EQ(places(), "0,0 200,0 0,-200 200,-200 0,-400 ");
    grid->arrangement = Arrangement::Vertical;
    grid->repositionNow = true;
    Step();
    EXPECT_EQ(places(), "0,0 0,-200 200,0 200,-200 400,0 ");
}

TEST_F(GUILayouterTest, AGridThatIsFilledAnewHasNoHoles) {
    auto grid = Add<Grid>("grid");
    for (int i = 0; i < 3; i++) SceneObject::Create("old", &grid->Owner());
    Step();
    for (SceneObject* child : grid->Owner().Children()) Destroy(child);
    auto first = SceneObject::Create("new", &grid->Owner()), second = SceneObject::Create("new", &grid->Owner());
    grid->repositionNow = true;
    Step();
    EXPECT_EQ(first->GetTransform().LocalPosition(), Vector3(0));
    EXPECT_EQ(second->GetTransform().LocalPosition(), Vector3(200, 0, 0));
}

TEST_F(GUILayouterTest, CopiesKeepTheirSize) {
    // Everything is twice as large as it was drawn for.
    brimSystem::SetCurrentPlatform("4x");
    auto object = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [
        { "type": "Transform", "position": [7, 7, 0], "scale": [4, 4, 1] }, { "type": "GUILayoutCell", "sizeValue": 100 }, { "type": "PositionSetter" },
        { "type": "TweenPosition", "end": [10, 0, 0] }, { "type": "BoxCollider", "size": [60, 60, 1] },
        { "type": "UIButtonScaler" } ] })"),
        "button"));
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(object->GetComponent<GUILayoutCell>()->SizeValue(), 200) << i;
        EXPECT_EQ(object->GetTransform().LocalPosition(), Vector3(14, 14, 0)) << i;
        EXPECT_EQ(object->GetComponent<TweenPosition>()->end, Vector3(20, 0, 0)) << i;
        EXPECT_EQ(object->GetComponent<BoxCollider>()->size.x, 120) << i;
        object = Instantiate(*object);
    }
    object->SetActive(false);
    auto cell = Add<GUILayoutCell>("cell", Vector3(0), object);
    cell->SetSizeValue(100);
    object->SetActive(true);
    EXPECT_EQ(cell->SizeValue(), 200);
}

TEST_F(GUILayouterTest, ScreensAreMeasuredAgainstTheReference) {
    struct Case {
        Vector2 screen;
        int width, height;
    };
    for (auto [screen, width, height] :
        {Case{{1080, 1920}, 640, 1136}, Case{{1080, 2340}, 576, 1250}, Case{{1440, 2560}, 640, 1136}}) {
        Application::SetScreenSize(screen);
        EXPECT_EQ(ScreenDimensions::Width(), width);
        EXPECT_EQ(ScreenDimensions::Height(), height);
    }
    EXPECT_FLOAT_EQ(SizeHelper::RoundFloat(2.345f, RoundFloatEnum::RoundTo1DiginAfterPoint), 2.3f);
    EXPECT_FLOAT_EQ(SizeHelper::RoundFloat(-2.5f, RoundFloatEnum::RoundToInteger), -3);
    EXPECT_EQ(SizeHelper::RoundFloat(2.345f, RoundFloatEnum::DontRoundFloat), 2.345f);

    // Twice as wide as the base screen, and as high.
    SizeHelperSettings::Instance()->baseWidth = 320;
    EXPECT_EQ(SizeHelper::Recalculate({10, 10, 10}, SizeFactor::TwoFactor), Vector3(20, 10, 10));
    EXPECT_EQ(SizeHelper::Recalculate({10, 10, 10}, SizeFactor::MirrorTwoFactor), Vector3(10, 20, 10));
    EXPECT_EQ(
        SizeHelper::Recalculate({10, 10, 10}, SizeFactor::MinFactor, RoundFloatEnum::DontRoundFloat, Fit::Width, true),
        Vector3(320, 10, 10));
    auto object = SceneObject::Create("object");
    object->GetTransform().SetLocalPosition({7, 7, 0});
    object->AddComponent<PositionSetter>()->Init();
    EXPECT_EQ(object->GetTransform().LocalPosition(), Vector3(7, 7, 0));
}

TEST_F(GUILayouterTest, ACollidersCellMayBeLaidOutLater) {
    auto layouter = Instantiate(
        *Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "GUILayouter", "isRootLayouter": false } ],
        "children": [ { "name": "first", "components": [ { "type": "GUILayoutCell", "sizeValue": 100, "layoutHandlerObjects": [ "first/touch" ] } ],
            "children": [ { "name": "touch", "components": [ { "type": "BoxCollider" },
                { "type": "GUICellColliderSetter", "rePositionPlace": "second" } ] } ] },
            { "name": "second", "components": [ { "type": "GUILayoutCell", "sizeValue": 200 } ] } ] })"),
            "layouter"));
    layouter->GetComponent<GUILayouter>()->SetOccupiedPixels(Rect{0, 0, 300, 80});
    Step();
    EXPECT_EQ(layouter->Find("first/touch")->GetComponent<BoxCollider>()->size, Vector3(200, 80, 1));
}

TEST_F(GUILayouterTest, APageThatWakesLaterCanBeLaidOutAnew) {
    auto asleep = Instantiate(*Template::Read(
        JsonNode::Parse(R"({ "active": false, "components": [ { "type": "GUILayouter", "isRootLayouter": false } ],
        "children": [ { "name": "cell", "components": [ { "type": "GUILayoutCell", "sizeValue": 100 } ] } ] })"),
        "page"));
    asleep->GetComponent<GUILayouter>()->RepositionForCell(
        {GUILayouterType::Horizontal, AnchorType::Center, {0, 0, 300, 80}});
    asleep->SetActive(true);
    auto cell = asleep->Find("cell")->GetComponent<GUILayoutCell>();
    cell->SetSizeValue(200);
    asleep->GetComponent<GUILayouter>()->UpdateLayout();
    EXPECT_EQ(cell->ReceivedRect().width, 200);
}

TEST_F(GUILayouterTest, CellsKeepTheirSizeInAGridThatGrows) {
    auto popup = SceneObject::Create("popup");
    popup->GetTransform().SetLocalScale(0.1f);
    auto grid = Add<Grid>("grid", Vector3(0), popup);
    auto cell = SceneObject::Create("cell");
    grid->Add(*cell);
    popup->GetTransform().SetLocalScale(1);
    EXPECT_EQ(cell->GetTransform().Scale(), Vector3(1));
}

}

}

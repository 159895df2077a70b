#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/GUILayouter.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/gui/brimUIMask.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/toolkit/CircleColoredMesh.h"
#include "legacy/toolkit/SpriteRenderInitializer.h"
#include "legacy/toolkit/brimMySpriteFromTexture.h"
#include "legacy/toolkit/brimProgressBar.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "legacy/tweens/TweenComponents.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct SpritesTest : LegacyTest {
    // The area that the object's mesh covers.
    static float AreaOf(const Component& component) {
        const Mesh& mesh = *component.GetComponent<MeshFilter>()->SharedMesh();
        float area = 0;
        for (std::size_t i = 0; i + 2 < mesh.Triangles().size(); i += 3) {
            auto corner = [&](int index) { return mesh.Vertices()[mesh.Triangles()[i + index]]; };
            area += std::abs(glm::cross(corner(1) - corner(0), corner(2) - corner(0)).z) / 2;
        }
        return area;
    }
    Ref<brimSpriteCollectionData> sprites = MakeSprites();
};

TEST_F(SpritesTest, ShowsTheChosenSpriteInItsColour) {
    auto sprite = Add<brimSprite>("sprite");
    int changes = 0;
    sprite->SpriteChanged += [&](brimBaseSprite&) { changes++; };
    EXPECT_TRUE(sprite->SetSprite(sprites, "frame"));
    sprite->SetScale(Vector3(2));
    sprite->SetColor({1, 0, 0, 1});
    Step();
    EXPECT_EQ(PixelAt({-30, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 0, 0}));

    // The nearest sprite is taken, which is told unless it was asked for by its own number.
    changes = 0;
    sprite->SetSprite(1);
    EXPECT_EQ(changes, 0);
    sprite->SetSprite(1000);
    EXPECT_EQ(changes, 1);
    sprite->SetSprite(-5);
    EXPECT_EQ(sprite->SpriteId(), 0);
    EXPECT_EQ(changes, 2);
    EXPECT_FALSE(sprite->SetSprite("missing"));
    EXPECT_EQ(complaints, "SetSprite - Sprite not found in collection: missing\n");

    // A copy lies in the same order.
    sprite->SetSortingOrder(7);
    auto copy = Instantiate(*sprite);
    EXPECT_EQ(copy->SortingOrder(), 7);
    DestroyNow(&copy->Owner());

    sprite->SetFlipX(true);
    EXPECT_EQ(sprite->Scale(), Vector3(-2, 2, 2));
    EXPECT_EQ(sprites->RetainCount(), 1);
    auto others = MakeSprites();
    sprite->SetCollection(others);
    EXPECT_EQ(sprites->RetainCount(), 0);
    EXPECT_EQ(others->RetainCount(), 1);
    Destroy(&sprite->Owner());
    Step();
    EXPECT_EQ(others->RetainCount(), 0);
}

TEST_F(SpritesTest, SlicedSpritesKeepTheirEdges) {
    Json::Fill(*brimSliceBordersCollector::Instance(),
        JsonNode::Parse(R"({ "borders": { "pairData": [ { "pairKey": "Test+frame",
        "pairValue": { "borderTop": 0.25, "borderBottom": 0.25, "borderLeft": 0.25, "borderRight": 0.25 } } ] } })"));
    auto panel = Add<brimSlicedSprite>("panel");
    panel->SetSprite(sprites, "frame");
    panel->SetDimensions({200, 100});
    Step();
    EXPECT_EQ(PixelAt({-95, 0}).r, 255);
    EXPECT_EQ(PixelAt({-85, 0}).r, 0);
    EXPECT_EQ(PixelAt({50, 45}).r, 255);
    panel->SetBorderOnly(true);
    EXPECT_NEAR(AreaOf(*panel), 200 * 100 - 184 * 84, 1);
    // A touchable one grows with it, and stays as deep as it was.
    auto box = panel->Owner().AddComponent<BoxCollider>();
    box->center.z = 3;
    box->size.z = 40;
    panel->SetCreateBoxCollider(true);
    panel->SetAnchor(Anchor::LowerLeft);
    EXPECT_EQ(box->center, Vector3(100, 50, 3));
    EXPECT_EQ(box->size, Vector3(200, 100, 40));
    // Smaller than its edges it is still no larger than asked.
    panel->SetDimensions({10, 4});
    EXPECT_EQ(panel->GetComponent<MeshFilter>()->SharedMesh()->GetBounds().Size(), Vector3(10, 4, 0));
}

TEST_F(SpritesTest, OlderSlicedSpritesGetDimensionsAndAnAnchor) {
    auto older = [&](Anchor anchor) {
        auto panel = Instantiate(
            *Template::Read(
                JsonNode::Parse(
                    R"({ "name": "panel", "components": [ { "type": "brimSlicedSprite", "legacyMode": true, "scale": [2, 3, 1] } ] })"),
                "older"))
                         ->GetComponent<brimSlicedSprite>();
        panel->SetSprite(
            brimSpriteCollectionData::FromTexture(Make<Texture>(32, 32), {{"plain", {0, 0, 32, 32}, anchor}}, 2),
            "plain");
        return panel;
    };
    for (Anchor anchor : {Anchor::UpperRight, Anchor::MiddleCenter, Anchor::LowerCenter}) {
        auto panel = older(anchor);
        EXPECT_EQ(panel->GetAnchor(), anchor);
        EXPECT_EQ(panel->Dimensions(), Vector2(64, 96));
        EXPECT_EQ(panel->Scale(), Vector3(1));
        EXPECT_EQ(panel->GetComponent<MeshFilter>()->SharedMesh()->GetBounds().Size(), Vector3(128, 192, 0));
    }
    EXPECT_EQ(complaints, "");
}

TEST_F(SpritesTest, ACollidersOwnerKeepsItBesideASpriteThatLeavesItToHim) {
    auto collection = Make<brimSpriteCollectionData>();
    Json::Fill(*collection, JsonNode::Parse(R"({ "spriteDefinitions": [ { "name": "flat", "physicsEngine": "Physics2D",
        "colliderType": "Custom" } ] })"));
    auto sprite = Add<brimSprite>("sprite");
    auto box = sprite->Owner().AddComponent<BoxCollider2d>();
    sprite->SetSprite(collection, 0);
    EXPECT_TRUE(box->IsEnabled());
}

// Whatever is set while an object sleeps holds, and what a picture is like makes no difference.
TEST_F(SpritesTest, APanelIsAsLargeAsItIsTold) {
    for (float unitsPerPixel : {1.0f, 0.5f}) {
        auto sprites =
            brimSpriteCollectionData::FromTexture(Make<Texture>(32, 32), {{"plain", {0, 0, 32, 32}}}, unitsPerPixel);
        auto size = [](const brimSlicedSprite& panel) {
            return Vector2(panel.GetComponent<MeshFilter>()->SharedMesh()->GetBounds().Size());
        };
        auto panel = Add<brimSlicedSprite>("panel");
        panel->SetSprite(sprites, 0);
        panel->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Center, {0, 0, 100, 40}});
        EXPECT_EQ(size(*panel), Vector2(100, 40)) << unitsPerPixel;

        auto older = SceneObject::Create("older");
        older->SetActive(false);
        auto sleeping = older->AddComponent<brimSlicedSprite>();
        Json::Fill(*sleeping, JsonNode::Parse(R"({ "legacyMode": true, "scale": [2, 3, 1] })"));
        sleeping->SetCollection(sprites);
        sleeping->SetDimensions({80, 20});
        sleeping->SetAnchor(Anchor::LowerLeft);
        older->SetActive(true);
        EXPECT_EQ(size(*sleeping), Vector2(80, 20) * unitsPerPixel);
        EXPECT_EQ(sleeping->GetAnchor(), Anchor::LowerLeft);
    }
}

TEST_F(SpritesTest, SpritesFollowTheirCorners) {
    auto sprite = Add<brimSprite>("sprite", {5, 0, 0});
    sprite->SetSprite(sprites, 0);
    sprite->ReshapeBounds({-32, 0, 0}, {0, 16, 0});
    EXPECT_EQ(sprite->Scale(), Vector3(2, 1.5f, 1));
    EXPECT_EQ(sprite->GetTransform().Position(), Vector3(-11, 8, 0));
    auto mask = Add<brimUIMask>("mask", {5, 0, 0});
    mask->ReshapeBounds({-3, 0, 0}, {0, 1, 0});
    EXPECT_EQ(mask->size, Vector2(4, 2));
    EXPECT_EQ(mask->GetTransform().Position(), Vector3(3.5f, 0.5f, 0));
}

TEST_F(SpritesTest, CellsStretchSpritesOrMoveThem) {
    auto sprite = Add<brimSprite>("sprite", {3, 4, 5});
    sprite->SetSprite(sprites, 0);
    sprite->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Top, {0, 0, 96, 64}});
    EXPECT_EQ(sprite->Scale(), Vector3(3, 2, 1));
    EXPECT_EQ(sprite->GetTransform().LocalPosition(), Vector3(0, 0, 5));

    auto locked = Instantiate(
        *Template::Read(
            JsonNode::Parse(R"({ "components": [ { "type": "brimSprite", "isLayoutSizeLocked": true } ] })"), "locked"))
                      ->GetComponent<brimSprite>();
    locked->SetSprite(sprites, 0);
    const std::pair<AnchorType, Vector3> places[] = {{AnchorType::Top, {0, 16, 0}}, {AnchorType::Right, {24, 16, 0}},
        {AnchorType::Bottom, {24, -16, 0}}, {AnchorType::Center, {0, -16, 0}}};
    for (auto [anchor, place] : places) {
        locked->RepositionForCell({GUILayouterType::Horizontal, anchor, {0, 0, 80, 64}});
        EXPECT_EQ(locked->GetTransform().LocalPosition(), place) << int(anchor);
    }
}

TEST_F(SpritesTest, ProgressBarsCoverTheirShare) {
    auto bar = Add<brimProgressBar>("bar");
    bar->SetSprite(sprites, 0);
    struct Case {
        FillDirection direction;
        float fill;
        float share;
        Vector2 filled, empty;
    };
    // The sprite reaches 16 units to each side.
    const Case cases[] = {{FillDirection::Horizontal, 0.25f, 0.25f, {-12, 0}, {0, 0}},
        {FillDirection::Vertical, 0.5f, 0.5f, {0, -8}, {0, 8}}, {FillDirection::Radial90, 0.5f, 0.5f, {8, -8}, {-8, 8}},
        {FillDirection::Radial180, 0.5f, 0.5f, {0, -8}, {0, 8}},
        {FillDirection::Radial360, 0.25f, 0.25f, {-8, 8}, {8, 8}}, {FillDirection::Radial360, 1, 1, {8, 8}, {40, 0}},
        {FillDirection::Radial90, 0.0005f, 0, {40, 0}, {0, 0}}, {FillDirection::Radial360, 1.5f, 1, {-8, -8}, {40, 0}}};
    for (const Case& each : cases)
        for (bool isInverted : {false, true}) {
            bar->SetFillDirection(each.direction);
            bar->SetFillAmount(each.fill);
            bar->SetInvert(isInverted);
            Step();
            EXPECT_NEAR(AreaOf(*bar), 32 * 32 * each.share, 0.5f)
                << int(each.direction) << " " << each.fill << isInverted;
            if (isInverted) continue;
            EXPECT_EQ(PixelAt(each.empty).r, 0) << int(each.direction) << " " << each.fill;
            EXPECT_EQ(PixelAt(each.filled).r, each.share > 0 ? 255 : 0) << int(each.direction) << " " << each.fill;
        }

    // On whole units the edge neither gains nor loses one.
    bar->SetSprite(brimSpriteCollectionData::FromTexture(Make<Texture>(100, 2), {{"strip", {0, 0, 100, 2}}}), 0);
    bar->SetRoundShiftDisabled(false);
    bar->SetFillDirection(FillDirection::Horizontal);
    for (int units = 1; units < 100; units++)
        for (bool isInverted : {false, true}) {
            bar->SetFillAmount((float(units) + 0.3f) / 100);
            bar->SetInvert(isInverted);
            Step();
            EXPECT_NEAR(AreaOf(*bar), 2 * (isInverted ? units + 1 : units), 0.01f) << units << isInverted;
        }
}

TEST_F(SpritesTest, AScaledBarLiesOnItsSprite) {
    auto bar = Add<brimProgressBar>("bar");
    bar->SetSprite(brimSpriteCollectionData::FromTexture(
                       Make<Texture>(32, 32), {{"corner", {0, 0, 32, 32}, Anchor::LowerLeft, ColliderType::Box}}),
        0);
    for (Vector3 scale : {Vector3(3, 2, 1), Vector3(-3, 2, 1)}) {
        bar->SetScale(scale);
        Step();
        Bounds drawn = bar->CachedMesh().GetBounds();
        EXPECT_EQ(drawn.min, bar->GetBounds().min) << scale.x;
        EXPECT_EQ(drawn.max, bar->GetBounds().max) << scale.x;
        EXPECT_EQ(bar->GetComponent<BoxCollider>()->center, drawn.Center());
    }
}

TEST_F(SpritesTest, ACopyTouchesOnlyWhereItIs) {
    auto collection = Make<brimSpriteCollectionData>();
    Json::Fill(*collection, JsonNode::Parse(R"({ "spriteDefinitions": [ { "name": "field", "physicsEngine": "Physics2D",
        "colliderType": "Mesh", "polygonCollider2D": [ [ [-50, -50], [50, -50], [50, 50], [-50, 50] ] ] } ] })"));
    auto sprite = Add<brimSprite>("sprite");
    sprite->SetSprite(collection, 0);
    sprite->ForceBuild();
    auto copy = Instantiate(*sprite);
    sprite->Owner().SetActive(false);
    EXPECT_TRUE(OverlapPoint({40, 40}, -1));
    copy->SetScale(Vector3(0.5f));
    EXPECT_FALSE(OverlapPoint({40, 40}, -1));
    EXPECT_EQ(copy->Owner().GetComponents<PolygonCollider2d>().size(), 1u);
}

TEST_F(SpritesTest, AnEmptyEntryForAPlatformIsNone) {
    for (const char* platforms : {R"({ "2x": "" })", R"({ "1x": "", "2x": "", "4x": "Missing" })"}) {
        auto collection = Make<brimSpriteCollectionData>();
        Json::Fill(*collection, JsonNode::Parse(std::string(R"({ "platforms": )") + platforms + " }"));
        collection->Inst();
    }
    EXPECT_EQ(complaints, "failed to find platform by guid!\nThere is no resource 'Missing'.\n");
}

TEST_F(SpritesTest, ADiscTakesOnePureColourOfItsSprite) {
    auto texture = Make<Texture>(4, 2);
    const Color32 red{255, 0, 0}, green{0, 255, 0};
    texture->SetPixels(std::vector{red, red, green, green, red, red, green, green});
    auto paints = brimSpriteCollectionData::FromTexture(texture, {{"red", {0, 0, 2, 2}}, {"green", {2, 0, 2, 2}}});
    auto disc = Add<CircleColoredMesh>("disc", Vector3(0));
    disc->SetSprite(paints, "green");
    disc->SetScale(Vector3(20));
    disc->ForceBuild();
    Step();
    EXPECT_EQ(PixelAt({0, 5}), (Color32{0, 255, 0}));
}

TEST_F(SpritesTest, ClippedBarsBeginAsTheirTemplateSays) {
    auto bar = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "brimClippedSprite" },
        { "type": "brimClippedSpriteProgressBar", "clippedSprite": ".", "fillAmount": 0.3, "isInversed": true } ] })"),
        "bar"));
    EXPECT_EQ(bar->GetComponent<brimClippedSprite>()->ClipRect(), (Rect{1, 0, -0.3f, 1}));
}

TEST_F(SpritesTest, CornersStayOnWholeUnitsWhileTheirObjectMoves) {
    brimBaseMesh::globalDisableRoundShift = false;
    auto parent = SceneObject::Create("parent");
    auto sprite = Add<brimSprite>("sprite", Vector3(0), parent);
    sprite->SetSprite(sprites, 0);
    sprite->SetRoundShiftDisabled(false);
    for (float x : {10.25f, 10.5f, -3.25f}) {
        parent->GetTransform().SetLocalPosition({x, 0, 0});
        Step();
        float corner = sprite->GetComponent<MeshFilter>()->SharedMesh()->Vertices()[0].x + x;
        EXPECT_EQ(corner, std::floor(x) - 16) << x;
    }
}

TEST_F(SpritesTest, BatchesLeaveOutWhatIsGone) {
    tmSettings::Instance()->batching = isBatched = true;
    auto texture = Make<Texture>(8, 8);
    texture->SetPixels(std::vector<Color32>(64, {0, 255, 0}));
    auto whole = Add<brimMySpriteFromTexture>("texture", {-100, 0, 0});
    whole->SetTexture(texture);
    auto sprite = Add<brimSprite>("sprite", {100, 0, 0});
    sprite->SetSprite(sprites, 0);
    Step(2);
    EXPECT_EQ(PixelAt({-100, 0}).g, 255);
    EXPECT_EQ(PixelAt({100, 0}).g, 255);
    TextureHelper::UnloadTexture(whole);
    Destroy(sprite);
    Step(2);
    EXPECT_EQ(PixelAt({-100, 0}).g, 0);
    EXPECT_EQ(PixelAt({100, 0}).g, 0);
    EXPECT_EQ(complaints, "");
}

TEST_F(SpritesTest, OtherWaysToShowASprite) {
    auto texture = Make<Texture>(8, 4);
    texture->SetPixels(std::vector<Color32>(32, {0, 255, 0}));
    auto whole = Add<brimMySpriteFromTexture>("texture", {-100, 0, 0});
    whole->SetTexture(texture);
    whole->Sprite()->SetScale(Vector3(5));
    auto bridge = Add<SpriteRenderer>("bridge", {100, 0, 0})->Owner().AddComponent<SpriteRenderInitializer>();
    bridge->SetTargetPixelsPerMeter(1);
    EXPECT_TRUE(bridge->SetSprite(sprites, "plain", Anchor::LowerLeft));
    auto disc = Add<CircleColoredMesh>("disc", {0, 100, 0});
    disc->SetSprite(sprites, 0);
    disc->SetScale(Vector3(20));
    disc->ForceBuild();
    Step();
    EXPECT_EQ(PixelAt({-119, 9}), (Color32{0, 255, 0}));
    EXPECT_EQ(PixelAt({101, 31}).r, 255);
    EXPECT_EQ(PixelAt({99, 1}).r, 0);
    EXPECT_EQ(PixelAt({0, 118}).r, 255);
    EXPECT_EQ(disc->GetComponent<MeshFilter>()->SharedMesh()->VertexCount(), 19);
}

TEST_F(SpritesTest, PixelsOfAPictureBecomePixelsOfTheScreen) {
    camera->SetFitsScreen(false);
    camera->SetOrthographicSize(100);
    float pixel = 200 / 1136.0f;
    for (float unitsPerPixel : {1.0f, 0.25f}) {
        auto sprite = Add<brimSprite>("sprite");
        sprite->SetSprite(
            brimSpriteCollectionData::FromTexture(Make<Texture>(32, 16), {{"all", {0, 0, 32, 16}}}, unitsPerPixel), 0);
        sprite->SetFlipX(true);
        sprite->MakePixelPerfect();
        EXPECT_NEAR(sprite->GetBounds().Size().x, 32 * pixel, 0.001f);
        EXPECT_LT(sprite->Scale().x, 0);
    }
    // Made for a camera of 480 units and a screen of 400 pixels, on whatever screen.
    auto made = MakeSprites();
    made->invOrthoSize = 1 / 480.0f;
    made->halfTargetHeight = 200;
    auto sprite = Add<brimSprite>("sprite");
    sprite->SetSprite(made, 0);
    sprite->MakePixelPerfect();
    EXPECT_NEAR(sprite->Scale().x, pixel * 200 / 480, 0.001f);
    auto text = Add<brimTextMesh>("text");
    text->SetFont(brimFontData::FromFont(Font::Bold(), 40));
    text->MakePixelPerfect();
    EXPECT_NEAR(text->Scale().x, pixel, 0.001f);
    EXPECT_EQ(complaints, "");
}

TEST_F(SpritesTest, ShapesGrowWhileTheyFade) {
    auto quad = Add<ColorQuad>("quad");
    quad->SetSize({10, 10});
    TweenScale::SetScale(quad->Owner(), Vector3(3), 0.1f);
    TweenColor::SetColor(quad->Owner(), {1, 0, 0, 0.5f}, 0.1f);
    Step(20);
    EXPECT_EQ(quad->GetTransform().LocalScale(), Vector3(3));
    EXPECT_EQ(PixelAt({14, 14}), (Color32{128, 0, 0}));
    // Seen again after it has faded.
    TweenColor::SetColor(quad->Owner(), Color::Clear, 0.1f);
    Step(20);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 0, 0}));
    quad->SetColor({0, 1, 0, 1});
    Step();
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 255, 0}));
}

TEST_F(SpritesTest, ARoundedRectangleFadesEvenly) {
    auto plate = Add<TorMesh>("plate");
    plate->SetAnchors(HorizontalAnchor::Center, VerticalAnchor::Center);
    plate->SetBoundingBox({200, 120});
    plate->SetColor({1, 1, 1, 0.5f});
    Step();
    Shoot("plate");
    auto seen = Look();
    for (int x = -95; x <= 95; x += 10)
        for (int y = -35; y <= 35; y += 10) EXPECT_EQ(seen->Pixel(320 + x, 568 + y).r, 128) << x << " " << y;
}

TEST_F(SpritesTest, AShapeIsDrawnLikeTheSpriteThatPaintsIt) {
    auto object = SceneObject::Create("ring");
    object->SetActive(false);
    auto ring = object->AddComponent<TorMesh>();
    *static_cast<Ref<brimSpriteCollectionData>*>(TypeOf<TorMesh>().FindField("data")->In(ring.Get())) = sprites;
    *static_cast<std::string*>(TypeOf<TorMesh>().FindField("spriteAtlasName")->In(ring.Get())) = "plain";
    object->SetActive(true);
    EXPECT_EQ(ring->CurrentMaterial(), sprites->Inst()->SpriteDefinitions()[0].materialInst);
}

TEST_F(SpritesTest, TheBorderOfATrapezoidLiesBehindIt) {
    auto trapezoid = Add<TrapezoidMesh>("trapezoid");
    trapezoid->SetWidths(50, 100);
    trapezoid->SetHeight(40);
    auto depths = [&] {
        std::string text;
        for (Vector3 vertex : trapezoid->CachedMesh().Vertices()) text += vertex.z > 0 ? "1" : "0";
        return text;
    };
    EXPECT_EQ(depths(), "00001111");
    trapezoid->SetScale(Vector2(2));
    EXPECT_EQ(depths(), "00000000");
}

TEST_F(SpritesTest, TexturesOfRectanglesRepeat) {
    auto texture = Make<Texture>(2, 1);
    texture->SetFilter(FilterMode::Point);
    texture->SetPixels(std::vector<Color32>{{255, 0, 0}, {0, 0, 255}});
    auto material = Make<Material>("brim/BlendVertexColor");
    material->SetMainTexture(texture);
    auto renderer = Add<MeshRenderer>("quad");
    renderer->SetSharedMaterial(material);
    auto quad = renderer->Owner().AddComponent<ColorQuad>();
    quad->SetSize({20, 20});
    quad->SetScale({3, 1});
    Step();
    for (int x : {-25, -5, 15}) {
        EXPECT_EQ(PixelAt({x, 0}), (Color32{255, 0, 0})) << x;
        EXPECT_EQ(PixelAt({x + 10, 0}), (Color32{0, 0, 255})) << x;
    }
}

TEST_F(SpritesTest, QuadsLeaveTheTilingOfTheirMaterialAlone) {
    auto material = Make<Material>("brim/BlendVertexColor");
    material->SetMainTexturePlace({0, 0}, {3, 2});
    for (bool isColored : {false, true}) {
        auto renderer = Add<MeshRenderer>("quad");
        renderer->SetSharedMaterial(material);
        Ref<QuadMesh> quad;
        if (isColored)
            quad = renderer->Owner().AddComponent<ColorQuad>();
        else
            quad = renderer->Owner().AddComponent<GradientQuad>();
        quad->SetOffset({0.5f, 0});
        EXPECT_EQ(renderer->SharedMaterial()->GetVector("_MainTexPlace"), Vector4(0.5f, 0, 3, 2)) << isColored;
    }
}

TEST(GradientTest, KeysMayComeInAnyOrder) {
    Gradient gradient;
    gradient.colorKeys = {{1, Color::White}, {0, {0, 0, 0, 1}}, {0.5f, {1, 0, 0, 1}}};
    gradient.alphaKeys = {{1, 0}, {0, 1}};
    EXPECT_EQ(gradient.Evaluate(0.25f), (Color{0.5f, 0, 0, 0.75f}));
}

TEST_F(SpritesTest, NothingStaysOfWhatIsDestroyed) {
    auto show = [&] {
        auto root = SceneObject::Create("root");
        Add<ColorQuad>("quad", Vector3(0), root)->SetSize({10, 10});
        Add<GradientQuad>("gradient", Vector3(0), root)->SetSize({10, 10});
        Add<TorMesh>("ring", Vector3(0), root)->SetColor({1, 0, 0, 1});
        Add<brimUIMask>("mask", Vector3(0), root);
        Add<brimSprite>("sprite", Vector3(0), root)->SetSprite(MakeSprites(), 0);
        Add<brimMySpriteFromTexture>("texture", Vector3(0), root)->SetTexture(Make<Texture>(8, 8));
        auto link = Add<brimTextMeshClickable>("link", Vector3(0), root);
        link->SetFont(brimFontData::FromFont(Font::Bold(), 40));
        link->SetText("Read the rules");
        link->AddClickable("rules", Add<BoxCollider>("touch", Vector3(0), root));
        link->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Center, {0, 0, 600, 60}});
        Step(3);
        Destroy(root);
        Step(3);
        std::map<std::string, int> living;
        for (const Object* object : LivingObjects()) living[typeid(*object).name()]++;
        return living;
    };
    show(); // shaders and fonts stay
    auto before = show();
    EXPECT_EQ(show(), before);
}

// A popup that was filled but never opened.
TEST_F(SpritesTest, ASpriteThatNeverWokeIsNotCounted) {
    auto popup = SceneObject::Create("popup");
    popup->SetActive(false);
    Add<brimSprite>("sprite", Vector3(0), popup)->SetSprite(sprites, 0);
    Destroy(popup);
    Step();
    EXPECT_EQ(sprites->RetainCount(), 0);
}

TEST_F(SpritesTest, ALatePictureComesOnlyWhereItIsAwaited) {
    auto picture = Make<Texture>(64, 32);
    auto add = [&] {
        auto whole = Add<brimMySpriteFromTexture>("whole");
        whole->SetTexture(Make<Texture>(4, 4));
        Step();
        return whole;
    };
    auto waiting = add(), cleared = add(), replaced = add();
    cleared->Clear();
    replaced->Sprite()->SetSprite(sprites, 1);
    for (const auto& whole : {waiting, cleared, replaced}) whole->GetTexture()->Decode(picture->EncodePng());
    Step(2);
    EXPECT_EQ(waiting->Sprite()->GetBounds().Size(), Vector3(64, 32, 0));
    EXPECT_EQ(cleared->Sprite()->CurrentSprite(), nullptr);
    EXPECT_EQ(replaced->Sprite()->Collection(), sprites);
}

TEST_F(SpritesTest, APulsingSpriteLeavesNoCopy) {
    auto sprite = Add<brimSprite>("sprite");
    sprite->SetSprite(sprites, 0);
    for (Ref<Tweener> pulse : {Ref<Tweener>(sprite->Owner().AddComponent<TweenScale>()),
             Ref<Tweener>(sprite->Owner().AddComponent<TweenColor>())}) {
        pulse->style = Style::PingPong;
        pulse->Play(true);
    }
    PlaySpriteToFaceAnimation(*sprite);
    Step(40);
    EXPECT_EQ(Scene::FindAll<brimSprite>().size(), 1u);
}

TEST_F(SpritesTest, MirroredPanelsStandInTheirCells) {
    auto panel = Instantiate(
        *Template::Read(
            JsonNode::Parse(
                R"({ "components": [ { "type": "brimSlicedSprite", "isLayoutSizeLocked": true, "dimensions": [30, 10] } ] })"),
            "locked"))
                     ->GetComponent<brimSlicedSprite>();
    panel->SetScale({-2, 1, 1});
    panel->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Left, {0, 0, 100, 40}});
    EXPECT_EQ(panel->GetTransform().LocalPosition().x, -20);
}

TEST_F(SpritesTest, ABridgeWithoutANumberShowsTheFirstSprite) {
    auto bridge = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "SpriteRenderer" },
        { "type": "SpriteRenderInitializer", "spriteId": -1, "targetPixelsPerMeter": 1 } ] })"),
        "bridge"));
    bridge->GetComponent<SpriteRenderInitializer>()->SetCollection(sprites);
    bridge->GetComponent<SpriteRenderInitializer>()->ForceBuild();
    Step();
    EXPECT_EQ(PixelAt({0, 0}).r, 255);
}

}

}

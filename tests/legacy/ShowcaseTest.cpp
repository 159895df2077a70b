// One screen with everything the sprite toolkit draws. Run with SHOTS=FOLDER to look at it.
#include "legacy/gui/ButtonAnimations.h"
#include "legacy/gui/GUILayouter.h"
#include "legacy/gui/Grid.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/gui/brimUIScrollView.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/toolkit/CircleColoredMesh.h"
#include "legacy/toolkit/brimProgressBar.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

constexpr Color Night{0.06f, 0.07f, 0.2f, 1}, Rose{1, 0.35f, 0.48f, 1}, Mint{0.4f, 0.9f, 0.7f, 1},
    Sun{1, 0.8f, 0.35f, 1}, Lilac{0.89f, 0.886f, 0.945f, 1};

// With batches and without, the screen looks the same.
struct ShowcaseTest : LegacyTest, testing::WithParamInterface<bool> {
    ShowcaseTest() {
        Graphics::SetDrawsFrames(true);
        tmSettings::Instance()->batching = isBatched = GetParam();
        // A soft disc, from which round panels are sliced too, and a plain spot.
        auto texture = Make<Texture>(144, 128);
        std::vector<Color32> pixels(144 * 128, {255, 255, 255});
        for (int y = 0; y < 128; y++)
            for (int x = 0; x < 128; x++) {
                float distance = std::hypot(x - 63.5f, y - 63.5f);
                pixels[y * 144 + x].a = std::uint8_t(Clamp01(64 - distance) * 255);
            }
        texture->SetPixels(pixels);
        sprites =
            brimSpriteCollectionData::FromTexture(texture, {{"disc", {0, 0, 128, 128}}, {"spot", {132, 4, 8, 8}}});
        sprites->spriteCollectionName = "Showcase";
        font = brimFontData::FromFont(Font::Bold(), 40);
        camera->SetClearColor(Night);
    }

    template <class T>
    Ref<T> AddSprite(const char* name, Vector3 place, float size, Color color, Ref<SceneObject> parent = {}) {
        auto sprite = Add<T>("sprite", place, parent);
        sprite->SetSprite(sprites, name);
        sprite->SetScale(Vector3(size / 128));
        sprite->SetColor(color);
        return sprite;
    }

    Ref<brimTextMesh> AddText(
        const std::string& text, Vector3 place, float size, Color color = Lilac, Ref<SceneObject> parent = {}) {
        auto mesh = Add<brimTextMesh>("text", place, parent);
        mesh->SetFont(font);
        mesh->SetText(text);
        mesh->SetScale(Vector3(size / 40));
        mesh->SetColor(color);
        mesh->SetSortingOrder(5);
        return mesh;
    }

    static void SetLayer(SceneObject& object, int layer) {
        object.SetLayer(layer);
        for (SceneObject* child : object.Children()) SetLayer(*child, layer);
    }

    Ref<brimSpriteCollectionData> sprites;
    Ref<brimFontData> font;
};

TEST_P(ShowcaseTest, DrawsAWholeScreen) {
    AddText("Score <color=hex(FF;5A;7A)>1234567</color>", {0, 500, 0}, 52);

    // The same share, filled in five ways.
    const FillDirection ways[] = {FillDirection::Radial360, FillDirection::Radial180, FillDirection::Radial90,
        FillDirection::Vertical, FillDirection::Horizontal};
    std::vector<Ref<brimProgressBar>> bars;
    for (int i = 0; i < 5; i++) {
        Vector3 place(-240 + 120 * i, 390, 0);
        AddSprite<brimSprite>("disc", place, 104, {0.42f, 0.44f, 0.7f, 1});
        auto bar = AddSprite<brimProgressBar>("disc", place, 104, Mint);
        bar->SetSortingOrder(1);
        bar->SetFillDirection(ways[i]);
        bar->SetFillAmount(0.65f);
        bars.push_back(bar);
        AddText("65%", place, 28, Night);
    }

    // Three panels share the width.
    auto layouter = Add<GUILayouter>("panels", {-300, 250, 0});
    layouter->SetRootLayouter(false);
    for (int i = 0; i < 3; i++) {
        auto cell = Add<GUILayoutCell>("cell", Vector3(0), &layouter->Owner());
        cell->SetType(i == 0 ? GUILayoutCellType::FixedSize : GUILayoutCellType::Flexible);
        cell->SetSizeValue(i == 0 ? 150 : float(i));
        auto panel = AddSprite<brimSlicedSprite>("disc", Vector3(0), 48,
            i == 0       ? Rose
                : i == 1 ? Sun
                         : Lilac,
            &cell->Owner());
        cell->AddHandlerObject(&panel->Owner());
        auto caption = AddText(i == 2 ? "The panel keeps its corners"
                : i == 1              ? "grows"
                                      : "fixed",
            Vector3(0), 30, Night, &cell->Owner());
        caption->SetBreakMode(LineBreakMode::LineBreak);
        cell->AddHandlerObject(&caption->Owner());
    }
    layouter->SetOccupiedPixels(Rect{0, 0, 600, 110});

    auto ring = Add<TorMesh>("ring", {-230, 90, 0});
    ring->SetAnchors(HorizontalAnchor::Center, VerticalAnchor::Center);
    ring->SetVertexCount(72);
    ring->SetRadii(34, 56);
    ring->SetGradient({{{0, Rose}, {0.5f, Sun}, {1, Mint}}, {{0, 1}, {1, 1}}}, TorGradientDirection::Circle);
    auto plate = Add<TorMesh>("plate", {-70, 90, 0});
    plate->SetAnchors(HorizontalAnchor::Center, VerticalAnchor::Center);
    plate->SetVertexCount(72);
    plate->SetRadii(0, 20);
    plate->SetBoundingBox({130, 90});
    plate->SetColor(Sun);
    auto trapezoid = Add<TrapezoidMesh>("trapezoid", {90, 90, 0});
    trapezoid->SetAnchors(HorizontalAnchor::Center, VerticalAnchor::Center);
    trapezoid->SetWidths(60, 130);
    trapezoid->SetHeight(90);
    trapezoid->SetColor(Mint);
    auto fade = Add<GradientQuad>("fade", {235, 90, 0});
    fade->SetSize({110, 90});
    fade->SetGradient({{{0, Rose}, {1, Lilac}}, {{0, 1}, {0.5f, 1}, {1, 0.2f}}});

    // A list under the finger.
    auto view = AddItem("list", {0, -180, 0}, {600, 360});
    // Its own camera cuts off what lies outside.
    camera->SetCullingMask(1);
    auto window = Add<Camera>("window", {0, -180, -1000});
    window->SetCullingMask(2);
    window->SetViewport({20 / 640.0f, (568 - 360) / 1136.0f, 600 / 640.0f, 360 / 1136.0f});
    window->SetOrthographicSize(180);
    window->SetDepth(1);
    window->SetClearColor({0.1f, 0.11f, 0.27f, 1});
    window->Owner().AddComponent<brimUICamera>();
    auto content = Add<Grid>("content", {-150, 110, 0}, &view->Owner());
    content->maxPerLine = 2;
    content->cellWidth = 300;
    content->cellHeight = 140;
    for (int i = 0; i < 12; i++) {
        auto card = AddSprite<brimSlicedSprite>("disc", Vector3(0), 40,
            i % 3 == 0       ? Rose
                : i % 3 == 1 ? Sun
                             : Mint,
            &content->Owner());
        card->SetDimensions(Vector2(280, 120) / (40 / 128.0f));
        AddText("Card " + std::to_string(i + 1), Vector3(0), 34, Night, &card->Owner());
    }
    auto scroll = view->Owner().AddComponent<brimUIScrollView>();
    scroll->SetContentContainer(&content->GetTransform());
    scroll->SetBackgroundBtn(view);
    scroll->SetContentLength(480);
    SetLayer(view->Owner(), 1);

    auto foot = SceneObject::Create("foot");
    foot->GetTransform().SetLocalPosition({0, -440, 0});
    auto link = Add<brimTextMeshClickable>("terms", Vector3(0), foot);
    link->SetFont(font);
    link->SetText("Read the rules and the small print");
    link->SetScale(Vector3(0.7f));
    link->SetColor(Lilac);
    link->SetClickableColor(Sun);
    auto touch = AddItem("print", Vector3(0), {1, 1}, &link->Owner());
    link->AddClickable("small print", touch->GetComponent<BoxCollider>());
    link->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Center, {0, 0, 600, 60}});

    int openings = 0;
    touch->OnClick += [&](brimUIItem&) { openings++; };
    Step(3);
    Press({100, -440});
    Release({100, -440});
    EXPECT_EQ(openings, 1);
    Press({0, -250});
    for (int i = 1; i < 12; i++) Move({0, -250 + 18 * i});
    Release({0, -52});
    Step(2);
    Shoot("legacy");
    if (GetParam()) {
        EXPECT_LT(Graphics::LastFrame().drawCalls, 20);
    }
    EXPECT_GT(scroll->ContentOffsetValue(), 150);
    EXPECT_EQ(PixelAt({-285, 250}), ToColor32(Rose));
    EXPECT_EQ(PixelAt({-285, -170}), ToColor32(Sun));
    EXPECT_EQ(complaints, "");
}

INSTANTIATE_TEST_SUITE_P(Batches, ShowcaseTest, testing::Bool());

}

}

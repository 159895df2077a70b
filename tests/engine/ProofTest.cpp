// One scene with everything the engine draws. Run with SHOTS=FOLDER to look at it.
#include "engine/animation/Tween.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "tests/engine/ui/Interface.h"

using namespace Engine;

namespace {

struct Overlay : Component {
    int presses = 0;
    void OnDebugGui() override {
        DebugGui::Label({20, 20, 600, 50}, "Frame is drawn");
        presses += DebugGui::Button({20, 80, 300, 50}, "Press", {36, {0.6f, 1, 0.6f}});
    }
    DESCRIBE(Overlay, Component)
};
DESCRIBED(Overlay)

struct ProofTest : InterfaceTest {
    ProofTest() { Graphics::SetDrawsFrames(true); }
    Ref<TextGraphic> AddText(
        const char* text, Vector2 place, Vector2 size, int fontSize, Ref<SceneObject> parent = {}) {
        auto label = Add<TextGraphic>("text", place, size, parent);
        label->SetText(text);
        label->SetFontSize(fontSize);
        return label;
    }
    static Color32 At(float x, float y) { return Look()->Pixel(int((540 + x) / 2), int((960 + y) / 2)); }
};

TEST_F(ProofTest, ShowsEverythingAtOnce) {
    Application::SetDebugBuild(true);
    camera->SetClearColor({0.004f, 0, 0.133f, 1});

    // A fan of triangles whose normals tell their number; colour and smoothing come from the corners.
    auto fan = Make<Mesh>();
    std::vector<Vector3> vertices, normals;
    std::vector<Color> colors;
    std::vector<int> triangles;
    for (int i = 0; i < 12; i++) {
        float from = i * Pi / 6, to = from + Pi / 6;
        for (Vector2 corner :
            {Vector2(0), Vector2(std::cos(from), std::sin(from)), Vector2(std::cos(to), std::sin(to))}) {
            vertices.push_back({corner * 180.0f, 0});
            normals.push_back({float(i + 1), 0, 1});
            colors.push_back({0.4f + 0.05f * i, 0.7f - 0.04f * i, 0.9f, 1});
            triangles.push_back(int(triangles.size()));
        }
    }
    fan->SetVertices(vertices);
    fan->SetNormals(normals);
    fan->SetColors(colors);
    fan->SetTriangles(triangles);
    fan->RecalculateBounds();
    auto board = SceneObject::Create("fan");
    board->AddComponent<MeshFilter>()->SetSharedMesh(fan);
    board->AddComponent<MeshRenderer>()->SetSharedMaterial(Make<Material>("Colored"));
    board->GetTransform().SetLocalPosition({-300, 600, 0});

    // A second camera looks at the fan and draws into a texture.
    auto target = Make<RenderTexture>(300, 300, 4);
    auto second = SceneObject::Create("second")->AddComponent<Camera>();
    second->GetTransform().SetLocalPosition({-300, 600, -100});
    second->SetOrthographicSize(200);
    second->SetClearColor({0.2f, 0.2f, 0.4f, 1});
    second->SetTarget(target);
    Add<RawImage>("mirror", {250, 600}, {300, 300})->SetTexture(target);

    // Nested layouts: a column of rows.
    auto column = Add<VerticalLayoutGroup>("column", {0, 160}, {900, 420});
    column->SetSpacing(20);
    for (int row = 0; row < 3; row++) {
        auto line = Add<HorizontalLayoutGroup>("row", {0, 0}, {0, 0}, &column->Owner());
        line->SetSpacing(20);
        for (int i = 0; i <= row; i++) {
            auto card = Add<Image>("card", {0, 0}, {0, 0}, &line->Owner());
            card->SetRadius(32);
            card->SetColor({0.89f, 0.886f, 0.945f});
            AddText("Crisp, g8", {0, 0}, {260, 100}, 20 + 14 * row, &card->Owner())->SetColor({0.004f, 0, 0.133f});
        }
    }

    auto view = Add<Image>("view", {-240, -340}, {400, 420});
    view->SetColor({0.1f, 0.1f, 0.25f});
    view->Owner().AddComponent<RectMask>();
    auto scroll = view->Owner().AddComponent<ScrollRect>();
    auto list = Add<VerticalLayoutGroup>("list", {0, 0}, {400, 1200}, &view->Owner());
    RectOf(*list).SetAnchors({0.5f, 1}, {0.5f, 1});
    RectOf(*list).SetPivot({0.5f, 1});
    RectOf(*list).SetAnchoredPosition({0, 0});
    scroll->SetContent(&RectOf(*list));
    scroll->SetAxes(false, true);
    for (int i = 0; i < 12; i++)
        AddText(("Line " + std::to_string(i + 1)).c_str(), {0, 0}, {400, 90}, 44, &list->Owner())
            ->SetTakesTouches(false);

    auto button = Add<Image>("button", {240, -240}, {360, 130});
    button->SetRadius(65);
    button->SetColor({1, 0.45f, 0.35f});
    AddText("Press me", {0, 0}, {360, 130}, 50, &button->Owner())->SetTakesTouches(false);
    int clicks = 0;
    button->Owner().AddComponent<Button>()->OnClick += [&] { clicks++; };

    auto runner = Add<Image>("runner", {60, -480}, {90, 90});
    runner->SetRadius(45);
    runner->SetColor({0.4f, 0.9f, 0.7f});
    Tween::To<Vector2>([=] { return RectOf(*runner).AnchoredPosition(); },
        [=](Vector2 place) { RectOf(*runner).SetAnchoredPosition(place); }, {420, -480}, 1)
        .SetEase(Ease::Linear);

    auto sparks = SceneObject::Create("sparks")->AddComponent<ParticleSystem>();
    sparks->GetTransform().SetLocalPosition({0, -780, 0});
    sparks->SetShape(ParticleShape::Rectangle, {800, 20});
    sparks->SetSizeMultiplier(2);
    auto overlay = SceneObject::Create("overlay")->AddComponent<Overlay>();

    Step(30);
    Drag(Middle(-240, -340), Middle(-240, -240), 10);
    Tap(Middle(240, -240));
    Tap({120, 1920 - 100});
    Step(3);
    Shoot("proof");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(overlay->presses, 1);
    EXPECT_GT(sparks->Count(), 3);
    EXPECT_GT(scroll->Content()->AnchoredPosition().y, 50);
    EXPECT_GT(RectOf(*runner).AnchoredPosition().x, 250);
    EXPECT_EQ(At(250, 600).b, At(-300, 600).b);
    EXPECT_EQ(At(110, 740), (Color32{51, 51, 102}));
    EXPECT_EQ(At(240, -290), (Color32{255, 115, 89}));
    EXPECT_LE(Graphics::LastFrame().drawCalls, 12);
    Application::SetDebugBuild(false);
}

TEST_F(ProofTest, SmallLettersLoseNoStroke) {
    camera->SetClearColor({0, 0, 0, 1});
    auto label = AddText("come back in a row", {0, 0}, {1080, 200}, 0);
    label->SetWeight(FontWeight::Regular);
    auto inkFor = [&](int size) { // a size's square takes as much
        label->SetFontSize(size);
        Step(2);
        auto shot = Look();
        float ink = 0;
        for (int y = 430; y < 530; y++)
            for (int x = 0; x < 540; x++) ink += shot->Pixel(x, y).g;
        return ink / float(size * size);
    };
    float large = inkFor(100);
    for (int size : {18, 22, 26, 30, 40}) EXPECT_NEAR(inkFor(size) / large, 1, 0.08f) << size;
}

TEST_F(ProofTest, TextStaysRightWhileOthersNeedMoreLetters) {
    AddText("Facets 123", {0, 600}, {900, 120}, 90);
    auto above = Add<Image>("above", {0, -200}, {1000, 1000});
    above->SetColor(Color::Clear);
    above->Owner().AddComponent<Canvas>()->SetOwnOrder(true);
    above->Owner().GetComponent<Canvas>()->SetSortingOrder(1);
    auto other = AddText("", {0, 0}, {1000, 1000}, 40, &above->Owner());
    auto look = [] {
        std::vector<Color32> seen;
        auto shot = Look();
        for (int y = 745; y < 815; y++)
            for (int x = 60; x < 480; x++) seen.push_back(shot->Pixel(x, y));
        return seen;
    };
    Step(5);
    auto before = look();
    int rebuilds = 0;
    auto count = [&](Font&) { rebuilds++; };
    Event<Font&>::Listener counter = count;
    Font::OnTextureRebuilt += counter;
    for (char32_t first = 0xC0; first < 0x460; first += 16) {
        std::u32string letters;
        for (char32_t letter = first; letter < first + 16; letter++) letters += letter;
        other->SetText(Text::ToUtf8(letters));
        Step();
        EXPECT_EQ(look(), before) << "at letter " << int(first);
    }
    Font::OnTextureRebuilt -= counter;
    EXPECT_GT(rebuilds, 1);
}

TEST_F(ProofTest, TextThatWasHiddenMeanwhileIsRight) {
    auto text = AddText("Facets 123", {0, 600}, {900, 120}, 90);
    Step(2);
    auto before = Look()->EncodePng();
    text->Owner().SetActive(false);
    auto texture = Font::Bold()->GetTexture();
    for (char32_t letter = 0xC0; texture == Font::Bold()->GetTexture(); letter++) {
        Step();
        Font::Bold()->GetGlyph(letter, 40);
    }
    text->Owner().SetActive(true);
    Step();
    EXPECT_TRUE(Look()->EncodePng() == before);
}

}

#include "engine/ui/Layout.h"

#include "engine/core/Json.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "tests/engine/ui/Interface.h"

using namespace Engine;

namespace {

using LayoutTest = InterfaceTest;

TEST_F(LayoutTest, AnchorsFollowTheParent) {
    auto panel = Add<Image>("panel", {0, 100}, {400, 200});
    auto inside = Add<Image>("inside", {0, 0}, {0, 0}, &panel->Owner());
    RectTransform& rect = RectOf(*inside);
    rect.SetAnchors({0, 0}, {1, 0.5f});
    rect.SetOffsetMin({10, 20});
    rect.SetOffsetMax({-30, 0});
    EXPECT_EQ(rect.Size(), Vector2(360, 80));
    EXPECT_EQ(Vector2(rect.WorldCorners()[0]), Vector2(-190, 20));
    RectOf(*panel).SetSizeDelta({600, 200});
    EXPECT_EQ(rect.Size(), Vector2(560, 80));
    EXPECT_EQ(Vector2(rect.WorldCorners()[0]), Vector2(-290, 20));
    rect.SetSize(0, 100);
    EXPECT_EQ(rect.Size().x, 100);
    EXPECT_TRUE(rect.Contains({-10, 60}));
    EXPECT_FALSE(rect.Contains({200, 60}));
}

TEST_F(LayoutTest, RowsShareTheirRoomAndSettleByTheNextFrame) {
    auto row = Add<HorizontalLayoutGroup>("row", {0, 0}, {1000, 100});
    row->SetSpacing(10);
    row->SetPadding({20, 20, 0, 0});
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 3; i++) {
        auto element = Add<LayoutElement>("cell", {0, 0}, {50, 50}, &row->Owner());
        element->SetPreferredSize(0, 100.0f + i * 100);
        cells.push_back(&RectOf(*element));
    }
    Step();
    // 340 units are left over and shared by three.
    EXPECT_NEAR(cells[0]->Size().x, 213.33f, 0.1f);
    EXPECT_NEAR(cells[2]->Size().x, 413.33f, 0.1f);
    EXPECT_FLOAT_EQ(cells[0]->Size().y, 100);
    EXPECT_NEAR(cells[0]->WorldCorners()[0].x, -480, 0.1f);
    EXPECT_NEAR(cells[2]->WorldCorners()[2].x, 480, 0.1f);
    Destroy(&cells[1]->Owner());
    Step(2);
    EXPECT_NEAR(cells[2]->WorldCorners()[0].x, cells[0]->WorldCorners()[2].x + 10, 0.1f);
}

TEST_F(LayoutTest, AStillScreenCostsNothing) {
    Graphics::SetDrawsFrames(true);
    auto grid = Add<GridLayoutGroup>("grid", {0, 0}, {1000, 1800});
    grid->SetCellSize({60, 30});
    for (int i = 0; i < 250; i++) {
        auto cell = Add<Image>("cell", {0, 0}, {50, 50}, &grid->Owner());
        cell->SetColor({0.2f, 0.3f, i / 250.0f});
        cell->SetRadius(8);
        auto text = Add<TextGraphic>("text", {0, 0}, {60, 30}, &cell->Owner());
        text->SetText(std::to_string(i));
        text->SetFontSize(20);
    }
    Step(3);
    int rebuilds = Layout::CountRebuilds();
    for (const auto& text : Scene::FindAll<TextGraphic>()) text->SetText(text->GetText());
    Step(2);
    EXPECT_EQ(Layout::CountRebuilds(), rebuilds);
    EXPECT_EQ(Graphics::LastFrame().meshUploads, 0);
    EXPECT_LE(Graphics::LastFrame().drawCalls, 30);
    EXPECT_GT(Graphics::LastFrame().drawCalls, 0);
    Shoot("grid");
}

TEST_F(LayoutTest, ScrollsGlidesAndComesBack) {
    auto view = Add<Image>("view", {0, 0}, {400, 600});
    view->Owner().AddComponent<RectMask>();
    auto scroll = view->Owner().AddComponent<ScrollRect>();
    auto inner = Add<Image>("content", {0, 0}, {400, 2000}, &view->Owner());
    scroll->SetContent(&RectOf(*inner));
    scroll->SetAxes(false, true);
    RectOf(*inner).SetPivot({0.5f, 1});
    scroll->SetNormalizedPosition(1, 1);
    Step(2);
    EXPECT_NEAR(scroll->NormalizedPosition(1), 1, 1e-4f);
    Drag(Middle(0, 0), Middle(0, 200), 5);
    EXPECT_NEAR(scroll->NormalizedPosition(1), 1 - 200.0f / 1400, 0.04f);
    float released = scroll->NormalizedPosition(1);
    Step(20);
    EXPECT_LT(scroll->NormalizedPosition(1), released - 0.05f);
    scroll->StopMovement();
    scroll->SetNormalizedPosition(1, 1);
    Drag(Middle(0, 200), Middle(0, -200), 5, false);
    float pulled = -scroll->Content()->AnchoredPosition().y;
    Input::Release(0, Middle(0, -200));
    Step(120);
    EXPECT_GT(pulled, -300);
    EXPECT_NEAR(scroll->NormalizedPosition(1), 1, 1e-3f);
}

TEST_F(LayoutTest, AScrollbarMovesWhatItShows) {
    auto view = Add<Image>("view", {0, 0}, {400, 600});
    auto scroll = view->Owner().AddComponent<ScrollRect>();
    auto inner = Add<Image>("content", {0, 0}, {400, 2400}, &view->Owner());
    scroll->SetContent(&RectOf(*inner));
    scroll->SetAxes(false, true);
    auto frame = Add<Image>("bar", {300, 0}, {40, 600});
    auto bar = frame->Owner().AddComponent<Scrollbar>();
    Json::Fill(*bar, JsonNode::Parse(R"({"isVertical":true})"));
    scroll->SetScrollbar(1, bar);
    Step(2);
    EXPECT_NEAR(bar->Size(), 0.25f, 1e-4f);
    Tap(Middle(300, 290));
    Step(2);
    EXPECT_NEAR(scroll->NormalizedPosition(1), 1, 1e-3f);
    Drag(Middle(300, 290), Middle(300, -290), 5);
    Step(2);
    EXPECT_NEAR(scroll->NormalizedPosition(1), 0, 1e-3f);
    EXPECT_EQ(bar->Value(), 0);
}

TEST_F(LayoutTest, ARectangleKeepsItsPlaceUnderAnotherParent) {
    auto first = Add<Image>("first", {-200, 100}, {300, 500}), second = Add<Image>("second", {150, -80}, {400, 200});
    auto moved = Add<Image>("moved", {10, 20}, {50, 50}, &first->Owner());
    RectOf(*moved).SetAnchors({0, 1}, {0, 1});
    for (bool isActive : {true, false}) {
        moved->Owner().SetActive(isActive);
        Vector3 place = RectOf(*moved).Position();
        moved->Owner().SetParent(&(isActive ? second : first)->Owner());
        Step();
        EXPECT_NEAR(glm::distance(RectOf(*moved).Position(), place), 0, 1e-3f);
    }
}

TEST_F(LayoutTest, PicturesThatShareAMaterialKeepTheirOwnTextures) {
    auto material = Make<Material>("Interface");
    Vector2 places[] = {{-200, 0}, {200, 0}};
    Ref<Texture> textures[] = {Texture::Black(), Texture::White()};
    for (int i : {0, 1}) {
        auto image = Add<RawImage>("picture", places[i], {100, 100});
        image->SetMaterial(material);
        image->SetTexture(textures[i]);
    }
    Step();
    auto shot = Look();
    EXPECT_EQ(shot->Pixel(170, 480).r, 0);
    EXPECT_EQ(shot->Pixel(370, 480).r, 255);
}

TEST_F(LayoutTest, ASwitchedOffGroupNeitherHidesNorBlocks) {
    auto outer = Add<Image>("outer", {0, 0}, {100, 100});
    auto group = outer->Owner().AddComponent<CanvasGroup>();
    auto button = Add<Button>("button", {0, 0}, {100, 100}, &outer->Owner());
    group->SetAlpha(0);
    group->SetInteractable(false);
    EXPECT_FALSE(button->CanInteract());
    group->SetEnabled(false);
    EXPECT_TRUE(button->CanInteract());
    EXPECT_EQ(canvas->Elements().front().alpha, 1);
}

TEST_F(LayoutTest, AColumnFollowsWhatIsInIt) {
    auto column = Add<VerticalLayoutGroup>("column", {0, 0}, {400, 1000});
    column->SetControlsChildren(false, false);
    column->SetExpandsChildren(false, false);
    Step(2);
    auto original = CreateTemplate("row");
    RectOf(*original).SetSizeDelta({400, 100});
    std::vector<RectTransform*> rows;
    for (int i = 0; i < 3; i++) rows.push_back(&RectOf(*Instantiate(*original, &column->Owner())));
    auto tops = [&] {
        std::vector<float> answer;
        for (RectTransform* row : rows) answer.push_back(500 - row->WorldCorners()[1].y);
        return answer;
    };
    Step();
    EXPECT_EQ(tops(), (std::vector<float>{0, 100, 200}));
    rows[0]->SetSizeDelta({400, 150});
    Step();
    EXPECT_EQ(tops(), (std::vector<float>{0, 150, 250}));
    auto made = SceneObject::Create("made", &column->Owner());
    Step();
    rows.push_back(&RectOf(*made));
    Step();
    EXPECT_EQ(tops()[3], 350);

    column->SetControlsChildren(false, true);
    auto picture = rows[0]->Owner().AddComponent<Image>();
    Step(2);
    picture->SetSprite(Make<Sprite>(Make<Texture>(64, 32)));
    Step();
    EXPECT_EQ(rows[0]->Size().y, 32);
    Destroy(original);
}

TEST_F(LayoutTest, AnObjectThatBecomesARectangleStaysWhereItIs) {
    auto panel = Add<Image>("panel", {100, 0}, {400, 200});
    auto plain = SceneObject::Create("plain", &panel->Owner());
    plain->GetTransform().SetLocalPosition({30, -20, 5});
    EXPECT_EQ(RectOf(*plain).Position(), Vector3(130, -20, 5));
}

TEST_F(LayoutTest, ACanvasHoldsNothingOfWhatHasGone) {
    Graphics::SetDrawsFrames(true);
    std::vector<Ref<Texture>> textures;
    std::vector<Ref<RawImage>> images;
    for (int i = 0; i < 4; i++) {
        images.push_back(Add<RawImage>("picture", {i * 100.0f, 0}, {50, 50}));
        images.back()->SetTexture(textures.emplace_back(Make<Texture>(4, 4)));
    }
    Step();
    images[3]->SetMaterial(Make<Material>("Interface"));
    Step();
    for (int i : {0, 1, 3}) Destroy(&images[i]->Owner());
    Step(3);
    std::string holders;
    for (const auto& texture : textures) holders += std::to_string(texture.CountHolders()) + " ";
    EXPECT_EQ(holders, "1 1 3 1 ");
    canvas->Owner().SetActive(false);
    Step();
    EXPECT_EQ(textures[2].CountHolders(), 2);
}

TEST_F(LayoutTest, ALabelShowsAsMuchAsSomebodyReads) {
    auto label = Add<TextGraphic>("label", {0, 0}, {400, 100});
    label->SetText(std::string(160000, 'a'));
    EXPECT_LE(label->GetMesh().corners.size(), 40000u);
}

}

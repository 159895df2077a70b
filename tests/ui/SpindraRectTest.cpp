#include "ui/scroll/SpindraRect.h"

#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/device/Application.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;
using namespace Engine;

namespace {

struct SelfFilling : Component, IScrollCellIndex, IScrollCell<std::string> {
    void ScrollCellIndex(int index) override { Owner().SetName("number " + std::to_string(index)); }
    void ScrollCellReturn() override { returned++; }
    void Fill(const std::string& entry) override { Owner().SetName(entry); }
    static inline int returned = 0;
    DESCRIBE(SelfFilling, Component)
};
DESCRIBED(SelfFilling)

// Cells 200 wide in a view of 1000. They are named by their numbers.
struct SpindraRectTest : InterfaceTest, IDataProvider {
    SpindraRectTest() {
        auto shaders = Application::AssetsFolder() / "Shaders";
        std::filesystem::create_directories(folder / "Resources");
        std::filesystem::create_directory_symlink(std::filesystem::absolute(shaders), folder / "Shaders");
        Files::WriteSafely(folder / "Resources/Cell.json",
            R"({"components":[{"type":"RectTransform","sizeDelta":[200,200]},{"type":"Image"},{"type":"LayoutElement","preferredWidth":200,"preferredHeight":200},{"type":"SelfFilling"}]})");
        Application::SetAssetsFolder(folder);

        auto view = Add<Image>("view", {0, 0}, {1000, 200});
        row = view->Owner().AddComponent<SpindraHorizontalRect>();
        Json::Fill(TypeOf<SpindraHorizontalRect>(), row.Get(),
            JsonNode::Parse(R"({"prefabSource":{"prefabName":"Cell","poolSize":3},"vertical":false})"));
        auto content = Add<HorizontalLayoutGroup>("content", {0, 0}, {0, 200}, &view->Owner());
        content->SetExpandsChildren(false, false);
        content->SetControlsChildren(true, false);
        content->Owner().AddComponent<ContentSizeFitter>()->SetFit(0, FitMode::PreferredSize);
        auto& rect = RectOf(*content);
        rect.SetAnchors({0, 0.5f}, {0, 0.5f});
        rect.SetPivot({0, 0.5f});
        rect.SetAnchoredPosition({0, 0});
        row->SetContent(&rect);
        row->dataProvider = this;
    }
    ~SpindraRectTest() override { std::filesystem::remove_all(folder); }

    void GetElementAtIndex(RectTransform& cell, int index) override { cell.Owner().SetName(std::to_string(index)); }
    void ElementReturnToPool(RectTransform&) override { returned++; }
    std::string Names() const {
        std::string names;
        for (SceneObject* cell : row->Content()->Owner().Children()) names += cell->Name() + " ";
        return names;
    }
    // Which entry lies at the view's middle.
    int Middle() const {
        for (SceneObject* cell : row->Content()->Owner().Children())
            if (RectOf(*cell).Contains({0, 0}))
                return ((std::stoi(cell->Name()) % row->infosCount) + row->infosCount) % row->infosCount;
        return -1;
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("spindra" + std::to_string(getpid()));
    Ref<SpindraHorizontalRect> row;
    int returned = 0;
};

}

TEST_F(SpindraRectTest, AnEndlessRowGoesRoundAndRound) {
    std::string wraps;
    Callback<void(int, int)> listener(
        [&](int start, int end) { wraps += std::to_string(start) + ":" + std::to_string(end) + " "; });
    row->OnRecalculate += listener;
    row->infosCount = 7;
    row->totalCount = -1;
    row->RefillCells(-2);
    Step();
    EXPECT_EQ(Names(), "-2 -1 0 1 2 ");
    EXPECT_EQ(row->Content()->AnchoredPosition().x, 0);
    EXPECT_EQ(Middle(), 0);

    // A slow finger takes the row to the left, one entry for each 200; the last 10 it glides.
    int last = Middle();
    for (int i = 0; i < 12; i++) {
        Drag({800, 960}, {610, 960}, 20);
        row->StopMovement();
        Step();
        EXPECT_EQ(Middle(), (last + 1) % 7);
        last = Middle();
        EXPECT_LE(row->Content()->Owner().Children().size(), 9u);
    }
    EXPECT_NE(wraps, "");
    for (int i = 0; i < 20; i++) {
        Drag({400, 960}, {590, 960}, 20);
        row->StopMovement();
        Step();
        EXPECT_EQ(Middle(), (last + 6) % 7);
        last = Middle();
    }
    EXPECT_GT(returned, 20);
    row->OnRecalculate -= listener;
}

TEST_F(SpindraRectTest, EntriesFollowOneAnotherHoweverFewTheyAreAndHoweverTheRowTurns) {
    row->totalCount = -1;
    for (int count = 3; count <= 9; count++) {
        row->infosCount = count;
        row->RefillCells();
        Step();
        for (int move = 0; move < 60; move++) {
            row->MoveContent({move * 37 % 11 * 100 - 500, 0});
            std::istringstream names(Names());
            int next = 0;
            names >> next;
            for (int number; names >> number; next = number) {
                EXPECT_EQ((number - next + 3 * count) % count, 1) << count << ": " << Names();
                EXPECT_LT(std::abs(number), count);
            }
        }
    }
}

TEST_F(SpindraRectTest, AFiniteRowEndsAndSpringsBack) {
    std::string scrolling;
    Callback<void(bool)> listener([&](bool value) { scrolling += value ? "on " : "off "; });
    row->OnScrollingChanged += listener;
    row->infosCount = 20;
    row->totalCount = 8;
    row->RefillCells();
    Step();
    EXPECT_EQ(Names(), "0 1 2 3 4 ");
    EXPECT_EQ(row->NormalizedPosition(0), 0);
    Drag({800, 960}, {100, 960}, 4);
    Step(300);
    EXPECT_EQ(scrolling, "on off ");
    EXPECT_TRUE(Names().ends_with("6 7 "));
    EXPECT_NEAR(row->NormalizedPosition(0), 1, 0.01f);
    row->SetNormalizedPosition(0, 0);
    Step(2);
    EXPECT_TRUE(Names().starts_with("0 1 "));
    row->SrollToCell(7, 3000);
    Step(60);
    EXPECT_TRUE(Names().ends_with("7 "));
    // The first cells that a finger brings come into a row that scrolls.
    scrolling.clear();
    PointerEvent finger;
    row->OnBeginDrag(finger);
    EXPECT_EQ(scrolling, "on ");
    row->OnEndDrag(finger);
    row->OnScrollingChanged -= listener;
}

TEST_F(SpindraRectTest, ARowGoesOnHoweverItMoves) {
    row->infosCount = 20;
    for (const char* movement : {"Elastic", "Clamped"})
        for (int count : {-1, 12}) {
            Json::Fill(TypeOf<SpindraHorizontalRect>(), row.Get(),
                JsonNode::Parse(std::string(R"({"movement":")") + movement + "\"}"));
            row->totalCount = count;
            row->RefillCells();
            Step();
            Input::Move(0, {540, 960});
            for (int notch = 0; notch < 8; notch++) {
                Input::TurnWheel({0, -1});
                Step(90);
            }
            // Eight notches of 250 are ten cells; a finite row ends before.
            int last = std::stoi(row->Content()->Owner().Children().back()->Name());
            EXPECT_GE((last + 20) % 20, count < 0 ? 14 : 11) << movement << Names();
            EXPECT_NEAR(row->NormalizedPosition(0), count < 0 ? 0.5f : 1, 0.01f) << movement;
        }
}

TEST_F(SpindraRectTest, ARowRollsToEveryEntryAndStops) {
    row->infosCount = 20;
    for (int count : {-1, 20}) {
        row->totalCount = count;
        row->RefillCells();
        Step();
        for (int entry : {19, 3, 12, 0}) {
            row->SrollToCell(entry, entry == 12 ? 90000 : 3000);
            Step(200);
            Vector2 place = row->Content()->AnchoredPosition();
            Step(10);
            EXPECT_EQ(row->Content()->AnchoredPosition(), place) << count << " " << entry;
            bool isSeen = false;
            for (SceneObject* cell : row->Content()->Owner().Children())
                isSeen |= (std::stoi(cell->Name()) + 20) % 20 == entry && std::abs(RectOf(*cell).Position().x) < 500;
            EXPECT_TRUE(isSeen) << count << " " << entry << ": " << Names();
        }
    }
}

TEST_F(SpindraRectTest, AViewThatHasGrownIsFilledWithTheNextMovement) {
    row->infosCount = 20;
    row->totalCount = -1;
    row->RefillCells();
    Step();
    RectOf(*row).SetSizeDelta({1600, 200});
    row->MoveContent({-10, 0});
    EXPECT_EQ(Names(), "0 1 2 3 4 5 6 7 8 ");
}

TEST_F(SpindraRectTest, WithoutAProviderCellsFillThemselves) {
    row->dataProvider = nullptr;
    row->totalCount = 2;
    row->RefillCells();
    EXPECT_EQ(Names(), "number 0 number 1 ");
    row->totalCount = row->infosCount = 3;
    row->SetObjectsToFill<std::string>({"red", "green", "blue"});
    row->RefillCells();
    EXPECT_TRUE(Names().starts_with("red green blue ")) << Names();
    EXPECT_EQ(SelfFilling::returned, 2);
}

TEST_F(SpindraRectTest, AScrollbarIsThereWhileItIsNeeded) {
    auto bar = Add<Image>("bar", {0, -90}, {1000, 20})->Owner().AddComponent<Scrollbar>();
    row->SetScrollbar(0, bar);
    row->SetScrollbarVisibility(0, ScrollbarVisibility::AutoHide);
    row->infosCount = 20;
    for (int count : {3, 8}) {
        row->totalCount = count;
        row->RefillCells();
        Step(2);
        EXPECT_EQ(bar->Owner().IsActive(), count > 5) << count;
    }
}

TEST_F(SpindraRectTest, AColumnRollsDown) {
    auto view = Instantiate(*Template::Read(JsonNode::Parse(R"({
        "components": [
            { "type": "RectTransform", "sizeDelta": [200, 1000] },
            { "type": "SpindraVerticalRect", "content": "Content", "horizontal": false, "prefabSource": { "prefabName": "Cell" } },
            { "type": "InitOnStart", "totalCount": 12 }
        ],
        "children": [ {
            "name": "Content",
            "components": [
                { "type": "RectTransform", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [0, 0] },
                { "type": "VerticalLayoutGroup" }, { "type": "ContentSizeFitter", "vertical": "PreferredSize" }
            ]
        } ] })"),
                                "column"),
        &canvas->Owner());
    auto column = view->GetComponent<SpindraVerticalRect>();
    auto cells = [&] { return column->Content()->Owner().Children(); };
    Step(2);
    EXPECT_EQ(cells().front()->Name(), "number 0");
    EXPECT_LT(cells().size(), 8u);
    column->SrollToCell(11, 3000);
    Step(90);
    EXPECT_EQ(cells().back()->Name(), "number 11");
    EXPECT_LT(cells().size(), 9u);
    EXPECT_NEAR(column->NormalizedPosition(1), 1, 0.05f);
}

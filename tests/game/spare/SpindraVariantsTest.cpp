#include "game/spare/SpindraVariants.h"

#include "engine/assets/Template.h"
#include "engine/scene/Instantiate.h"
#include "tests/ui/SpindraRow.h"

using namespace Game;

namespace {

struct SelfFilling : Component, IScrollCellIndex, IScrollCell<std::string> {
    void ScrollCellIndex(int index) override { Owner().SetName("number " + std::to_string(index)); }
    void ScrollCellReturn() override { returned++; }
    void Fill(const std::string& entry) override { Owner().SetName(entry); }
    static inline int returned = 0;
    DESCRIBE(SelfFilling, Component)
};
DESCRIBED(SelfFilling)

struct SpindraVariantsTest : SpindraRectTest {
    SpindraVariantsTest() : SpindraRectTest("SelfFilling") {}
};

}

TEST_F(SpindraVariantsTest, ARowRollsToEveryEntryAndStops) {
    row->infosCount = 20;
    for (int count : {-1, 20}) {
        row->totalCount = count;
        row->RefillCells();
        Step();
        for (int entry : {19, 3, 12, 0}) {
            SrollToCell(*row, entry, entry == 12 ? 90000 : 3000);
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

TEST_F(SpindraVariantsTest, CellsMayFillThemselves) {
    row->dataProvider = &SpindraSendIndexSource::Instance();
    row->totalCount = 2;
    row->RefillCells();
    EXPECT_EQ(Names(), "number 0 number 1 ");
    row->totalCount = row->infosCount = 3;
    SpindraArraySource<std::string> colours({"red", "green", "blue"});
    row->dataProvider = &colours;
    row->RefillCells();
    EXPECT_TRUE(Names().starts_with("red green blue ")) << Names();
    EXPECT_EQ(SelfFilling::returned, 2);
}

TEST_F(SpindraVariantsTest, AScrollbarIsThereWhileItIsNeeded) {
    auto bar = Add<Image>("bar", {0, -90}, {1000, 20})->Owner().AddComponent<Scrollbar>();
    row->SetScrollbar(0, bar);
    row->Owner().AddComponent<SpindraScrollbar>()->SetVisibility(ScrollbarVisibility::AutoHide);
    row->infosCount = 20;
    for (int count : {3, 8}) {
        row->totalCount = count;
        row->RefillCells();
        Step(2);
        EXPECT_EQ(bar->Owner().IsActive(), count > 5) << count;
    }
}

TEST_F(SpindraVariantsTest, AColumnRollsDown) {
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
    SrollToCell(*column, 11, 3000);
    Step(90);
    EXPECT_EQ(cells().back()->Name(), "number 11");
    EXPECT_LT(cells().size(), 9u);
    EXPECT_NEAR(column->NormalizedPosition(1), 1, 0.05f);
}

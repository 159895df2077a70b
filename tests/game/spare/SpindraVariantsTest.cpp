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

struct LoopingLinesTest : SpindraRectTest {
    // One or two lines of cells of 200 x 200 in a view 1000 long.
    Ref<SpindraRect> Make(int axis, int lines) {
        auto view = Add<Image>("view", {0, 0}, axis == 0 ? Vector2(1000, 400) : Vector2(400, 1000));
        const Type& type = axis == 0 ? TypeOf<SpindraHorizontalRect>() : TypeOf<SpindraVerticalRect>();
        Ref<SpindraRect> made = dynamic_cast<SpindraRect*>(view->Owner().AddComponent(type));
        Json::Fill(type, made.Get(), JsonNode::Parse(R"({"prefabSource":{"prefabName":"Cell"}})"));
        made->SetAxes(axis == 0, axis == 1);
        auto content = Add<GridLayoutGroup>("content", {0, 0}, {0, 0}, &view->Owner());
        Json::Fill(*content,
            JsonNode::Parse(std::string(R"({"cellSize":[200,200],"constraintCount":)") + std::to_string(lines) +
                R"(,"constraint":")" + (axis == 0 ? "FixedRowCount" : "FixedColumnCount") + "\"}"));
        for (int each : {0, 1})
            content->Owner().AddComponent<ContentSizeFitter>()->SetFit(each, FitMode::PreferredSize);
        RectOf(*content).SetAnchors({0, 1}, {0, 1});
        RectOf(*content).SetPivot({0, 1});
        RectOf(*content).SetAnchoredPosition({0, 0});
        made->SetContent(&RectOf(*content));
        made->dataProvider = this;
        return made;
    }
};

TEST_F(LoopingLinesTest, WhateverComesAndGoesTheOtherCellsKeepTheirPlaces) {
    for (int axis : {0, 1})
        for (int lines : {1, 2, 3})
            for (int count : {-1, 25}) {
                auto made = Make(axis, lines);
                made->infosCount = count < 0 ? 51 : 0;
                made->totalCount = count;
                made->RefillCells(count < 0 ? 48 : 0);
                Step();
                for (int move = 0; move < 40; move++) {
                    std::map<SceneObject*, std::pair<std::string, Vector2>> before;
                    for (SceneObject* cell : made->Content()->Owner().Children())
                        before[cell] = {cell->Name(), Vector2(cell->GetTransform().Position())};
                    Vector2 way(0);
                    way[axis] = static_cast<float>(move * 37 % 11 * 60 - 300);
                    made->MoveContent(way);
                    for (SceneObject* cell : made->Content()->Owner().Children()) {
                        auto known = before.find(cell);
                        if (known == before.end() || known->second.first != cell->Name()) continue;
                        Vector2 jump = Vector2(cell->GetTransform().Position()) - known->second.second - way;
                        ASSERT_LT(glm::length(jump), 1)
                            << "cell " << cell->Name() << ", axis " << axis << ", lines " << lines << ", move " << move;
                    }
                }
                DestroyNow(&made->Owner());
            }
}

TEST_F(LoopingLinesTest, AScrollbarStandsWhereTheViewIs) {
    for (int axis : {0, 1}) {
        auto made = Make(axis, 1);
        Vector2 length = axis == 0 ? Vector2(900, 0) : Vector2(0, 900);
        auto bar = Add<Image>("bar", {0, 0}, length + Vector2(20))->Owner().AddComponent<Scrollbar>();
        Json::Fill(*bar, JsonNode::Parse(axis == 0 ? "{}" : R"({"isVertical":true})"));
        made->SetScrollbar(axis, bar);
        made->totalCount = 20;
        made->RefillCells();
        Step(2);
        float first = axis == 0 ? 0 : 1; // a column begins at the top
        EXPECT_NEAR(bar->Value(), first, 0.01f) << axis;
        EXPECT_NEAR(made->NormalizedPosition(axis), 0, 0.01f) << axis;
        Vector2 otherEnd = length * (0.5f - first);
        Tap(Vector2(540, 960) + otherEnd);
        Step(2);
        EXPECT_NEAR(made->NormalizedPosition(axis), 1, 0.01f) << axis;
        EXPECT_NEAR(bar->Value(), 1 - first, 0.01f) << axis;
        DestroyNow(&made->Owner());
        DestroyNow(&bar->Owner());
    }
}

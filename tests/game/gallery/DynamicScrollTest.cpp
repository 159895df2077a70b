#include "game/gallery/scroll/DynamicScroll.h"

#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;
using Engine::Ref;
using Engine::SceneObject;

namespace {

std::map<std::string, std::string> rows; // what each live row shows

struct TestRow : TorvikScrollerCellView, IArtworksRow {
    void SetData(const GalleryArtworks& artworks, int) override {
        std::string names;
        for (const auto& artwork : artworks) names += artwork.artwork->Name();
        rows[Owner().Name()] = names;
    }
    DESCRIBE(TestRow, (TorvikScrollerCellView, IArtworksRow))
};
DESCRIBED(TestRow)

class DynamicScrollTest : public InterfaceTest {
protected:
    DynamicScrollTest() {
        rows.clear();
        auto cell = Engine::CreateTemplate("Row");
        cell->AddComponent<Engine::RectTransform>();
        cell->AddComponent<TestRow>();
        auto view = Add<Engine::Image>("grid", {0, 0}, {1000, 1400});
        view->Owner().SetActive(false);
        view->Owner().AddComponent<CustomScrollRect>();
        auto controller = view->Owner().AddComponent<DynamicScrollController>();
        grid = view->Owner().AddComponent<DynamicScroll>();
        Engine::JsonOptions options;
        options.findObject = [&](const Engine::Type& wanted, const Engine::JsonNode&) -> Engine::Object* {
            if (wanted == Engine::TypeOf<SceneObject>()) return cell.Get();
            return wanted == Engine::TypeOf<DynamicScrollController>() ? static_cast<Engine::Object*>(controller.Get())
                                                                       : grid.Get();
        };
        Engine::Json::Fill(
            *controller, Engine::JsonNode::Parse(R"({"masterScroller":"x","masterCellViewPrefab":"x"})"), options);
        Engine::Json::Fill(*grid,
            Engine::JsonNode::Parse(R"({"controller":"x","shouldSetScrollMinSize":true,"spacing":20})"), options);
        view->Owner().SetActive(true);
    }
    static DynamicScrollInfo Pictures(const std::string& names) {
        DynamicScrollInfo info;
        for (char name : names) info.descriptions.push_back({std::make_shared<Artwork>(std::string(1, name)), {}});
        return info;
    }
    Ref<DynamicScroll> grid;
};

TEST_F(DynamicScrollTest, PicturesLieInRowsOfTwo) {
    grid->Initialize(Pictures("abcde"));
    Step(2);
    EXPECT_EQ(rows, (std::map<std::string, std::string>{{"Cell 0", "ab"}, {"Cell 1", "cd"}, {"Cell 2", "e"}}));
    EXPECT_EQ(grid->ScrollRect()->Content()->Size().y, 1582);
    // The same rows until they are cleared.
    grid->Initialize(Pictures("xy"));
    EXPECT_EQ(rows["Cell 0"], "ab");
    grid->Clear();
    grid->Initialize(Pictures("xy"));
    EXPECT_EQ(rows["Cell 0"], "xy");
    EXPECT_EQ(grid->NumberOfCells(), 1);
}

TEST_F(DynamicScrollTest, AWideWindowHasMoreColumns) {
    grid->Initialize(Pictures("abcde"));
    Engine::RectOf(*grid).SetSize(0, 1920);
    Step(2);
    EXPECT_EQ(rows["Cell 0"], "abc");
    EXPECT_EQ(rows["Cell 1"], "de");
    EXPECT_EQ(grid->NumberOfCells(), 2);
    Engine::RectOf(*grid).SetSize(0, 1080);
    Step(2);
    EXPECT_EQ(rows["Cell 1"], "cd");
}

TEST_F(DynamicScrollTest, ARowMayHoldAnotherNumberOfPictures) {
    for (auto [perRow, rowCount] : {std::pair("1", 6), {"3", 2}, {"0", 6}}) {
        Engine::Json::Fill(*grid->GetComponent<DynamicScrollController>(),
            Engine::JsonNode::Parse(R"({"itemsPerRow":)" + std::string(perRow) + "}"));
        Engine::RectOf(*grid).SetSize(0, 1080);
        grid->Clear();
        grid->Initialize(Pictures("abcdef"));
        Step(2);
        EXPECT_EQ(grid->NumberOfCells(), rowCount);
    }
}

TEST_F(DynamicScrollTest, BeginsWhereItsPageSaysHoweverManyColumnsItHas) {
    for (float width : {1080.0f, 1920.0f, 2700.0f}) {
        Engine::RectOf(*grid).SetSize(0, width);
        auto info = Pictures(std::string(40, 'x'));
        info.isDirty = true;
        info.startDelta = {0, 800};
        grid->Initialize(info);
        EXPECT_NEAR(grid->Offset(), 800, 0.5f) << width;
        Step(3);
        EXPECT_NEAR(grid->Offset(), 800, 0.5f) << width;
    }
}

TEST_F(DynamicScrollTest, FewPicturesStillFillThePage) {
    auto info = Pictures("ab");
    info.startDelta = {0, 800};
    int changes = 0;
    grid->ScrollRect()->OnValueChanged += [&](Engine::Vector2) { changes++; };
    grid->Initialize(info);
    EXPECT_EQ(grid->Offset(), 800);
    EXPECT_GT(changes, 0);
    Step(2);
    EXPECT_EQ(grid->Offset(), 800);
    EXPECT_EQ(grid->ScrollRect()->Content()->Size().y, DynamicScroll::MinContainerHeight);
    auto row = grid->ScrollRect()->Content()->Owner().Find("Cell 0");
    ASSERT_TRUE(row);
    EXPECT_EQ(Engine::RectOf(*row).Size().y, 514);

    info = Pictures("abc");
    info.isDirty = true;
    grid->Initialize(info);
    EXPECT_EQ(grid->ScrollRect()->Content()->Size().y, 1048);
}

}

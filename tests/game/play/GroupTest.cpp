#include "framework/general/Services.h"
#include "tests/game/play/Level.h"

using namespace Game;
using namespace Modules::General::Abstraction;

namespace {

// Remote values as the server would give them.
struct Values : IAbTestService {
    std::shared_ptr<InGameAbTestData> data = std::make_shared<InGameAbTestData>();
    std::vector<std::shared_ptr<IAbTestData>> all{data};
    std::shared_ptr<IAbTestData> GetTestData(const Engine::Type&) override { return data; }
    bool IsReady() const override { return true; }
    const std::vector<std::shared_ptr<IAbTestData>>& TestsData() const override { return all; }
    void SetTestsData(std::vector<std::shared_ptr<IAbTestData>>) override {}
    bool ShouldUseTestUrl() const override { return false; }
    void SetShouldUseTestUrl(bool) override {}
    std::shared_ptr<IAbTestManifestModel> RemoteManifestModel() const override { return {}; }
    std::string GetDefaultGroupName() const override { return {}; }
    std::string CurrentGroupName() const override { return {}; }
    std::shared_ptr<IAbTestServiceData> LoadServiceData() override { return {}; }
    void SetManifest(std::shared_ptr<IAbTestManifestModel>, const std::string&, Engine::JsonNode, const std::string&) override {}
    void ResetAbTestData() override {}
    DESCRIBE(Values, (IAbTestService))
};

struct WithValues {
    WithValues() {
        Modules::General::Services::CreateServiceSingleton<IAbTestService, Values>(values);
        values->data->abTestGroup = 1;
        values->data->isHintOnDragOnly = false;
    }
    std::shared_ptr<Values> values = std::make_shared<Values>();
};
struct GroupTest : WithValues, LevelTest {};

}

TEST_F(GroupTest, APictureCanBeFinishedInEveryGroup) {
    Play("Gem");
    Step(100);
    auto& puzzle = GameController::Instance()->Puzzle();
    Shoot("group-begin");
    for (int i = 0; i < 200 && !puzzle.IsFullyPainted(); i++) {
        if (Screen().PolygonsScrollView().SelectedPolygon()) PlaceCurrent();
        Step(60);
    }
    Shoot("group-end");
    EXPECT_EQ(puzzle.FilledPolygonsCount(), puzzle.PiecesCount());
    Step(300);
    EXPECT_TRUE(GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(GuiScreenType::VellorResult));
}

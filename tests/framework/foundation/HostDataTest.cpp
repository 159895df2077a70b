#include "framework/foundation/HostData.h"

#include <gtest/gtest.h>

#include "engine/core/Bson.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Halvex;

namespace Kiosk {

struct Papers : HalvexHostDataSegmentSingleton<Papers> {
    int sold = 0;
    void ResetToDefault() override { sold = 1; }
    DESCRIBE(Papers, HalvexHostDataSegmentSingleton<Papers>, sold)
};
DESCRIBED(Papers)
struct Cards : HalvexHostDataSegment {
    void ResetToDefault() override {}
    DESCRIBE(Cards, HalvexHostDataSegment)
};
DESCRIBED(Cards)
struct Maps : HalvexHostDataSegmentSingleton<Maps> {
    int rolled = 0, folded = 0;
    void ResetToDefault() override {}
    DESCRIBE(Maps, HalvexHostDataSegmentSingleton<Maps>, rolled, folded)
};
DESCRIBED(Maps)
// Needs another one for its defaults.
struct Posters : HalvexHostDataSegmentSingleton<Posters> {
    void ResetToDefault() override { HalvexHostData::Instance().GetOrCreateDataSegment<Cards>(); }
    DESCRIBE(Posters, HalvexHostDataSegmentSingleton<Posters>)
};
DESCRIBED(Posters)

TEST(HostDataTest, SegmentsShareAFileAndOutliveTheirNeighbours) {
    TemporaryFolder folder;
    // One whose class is gone, one of a foreign class and one with a wrong member don't take the others with them.
    Engine::JsonNode stored = Engine::JsonNode::Parse(
        R"({"storageFileVersion":"default","$dataSegments":[{"$type":"Kiosk.Tobacco","sold":3},{"$type":"Engine.Asset"},{"$type":"Kiosk.Maps","rolled":2,"folded":"many"},{"$type":"Kiosk.Papers, Kiosk","sold":7}]})");
    Engine::Files::WriteSafely(folder.Path() / "halvex_data.bson", Engine::Bson::Write(stored));
    HalvexFoundation::CreateHost()->BuildAndRun();
    EXPECT_EQ(Papers::Instance().sold, 7);
    EXPECT_EQ(HalvexHostData::Instance().GetDataSegments().size(), 2u);
    EXPECT_EQ(Maps::Instance().rolled, 2);
    EXPECT_EQ(HalvexHostData::Instance().GetOrCreateDataSegment<Papers>().get(), &Papers::Instance());
    struct : HalvexHostDataSegmentWrapper<Papers> {
        void ResetToDefault() override { Data().ResetToDefault(); }
    } holder;
    EXPECT_EQ(&holder.Data(), &Papers::Instance());
    Papers::Instance().sold = 8;
    HalvexHostData::Instance().Save();
    Engine::JsonNode saved = Engine::Bson::Read(Engine::Files::Read(folder.Path() / "halvex_data.bson"));
    EXPECT_EQ(saved.Find("$dataSegments")->Write(),
        R"([{"$type":"Kiosk.Maps","rolled":2,"folded":0},{"$type":"Kiosk.Papers","sold":8}])");
    HalvexHostData::Instance().ResetToDefault();
    EXPECT_EQ(Papers::Instance().sold, 1);
    HalvexHostData::Instance().RegisterDataSegment(std::make_shared<Posters>());
    HalvexHostData::Instance().ResetToDefault();
    EXPECT_TRUE(HalvexHostData::Instance().FindDataSegment<Cards>());
    Engine::Scene::Clear();
}

}

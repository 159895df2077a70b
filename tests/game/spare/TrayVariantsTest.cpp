#include "game/spare/TrayVariants.h"

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "game/spare/PieceLights.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct TrayVariantsTest : GameTest {
    TrayVariantsTest() { PlaySample({3, 0, 0}); }
    template <class T> static Ref<T> Make(const std::string& object) {
        return Instantiate(*Template::Read(JsonNode::Parse(object), "part"))->GetComponent<T>();
    }
};

TEST_F(TrayVariantsTest, ACellInARowOfItsOwnShowsThePiecesOfTheTray) {
    auto cell = Instantiate(*Resources::Load<SceneObject>("Prefabs/Play/TrayCell"));
    auto binder = cell->AddComponent<PolygonsDragAndDropCallback>();
    JsonOptions options;
    options.findObject = [&](const Type&, const JsonNode&) { return cell->GetComponent<PolygonScrollItem>().Get(); };
    Json::Fill(*binder, JsonNode::Parse(R"({"polygonScrollItem":"x"})"), options);
    const auto& pieces = Screen().PolygonsScrollView().Pieces();
    ASSERT_EQ(pieces.size(), 3u);
    for (int index : {0, 2, 4, -1}) {
        binder->ScrollCellIndex(index);
        auto piece = cell->GetComponent<PolygonScrollItem>()->Polygon();
        ASSERT_TRUE(piece) << index;
        EXPECT_EQ(cell->GetComponent<PolygonScrollItem>()->PolygonData(), pieces[(index + 3) % 3]);
    }
}

TEST_F(TrayVariantsTest, AlreadyTheFirstWaveOfAPulsarIsSeen) {
    auto pulsar = Make<PolygonSelectedPulsar>(R"({
        "components": [ { "type": "PolygonSelectedPulsar", "scaledParent": "Scaled", "currentShadowPolygon": "Scaled/Shape",
            "shadowPolygonMesh": "Scaled/Shape", "shadowPolygonMeshRenderer": "Scaled/Shape", "material": "Materials/Background",
            "tweenTime": 1, "minScale": 1, "maxScale": 2, "maxFade": 0.8, "fadeInPercentTime": 0.5, "fadeOutPercentTime": 0.5 } ],
        "children": [ { "name": "Scaled", "children": [
            { "name": "Shape", "components": [ { "type": "MeshFilter" }, { "type": "MeshRenderer" } ] } ] } ] })");
    pulsar->InitializeWithInfo(*Screen().PolygonsScrollView().SelectedPolygon());
    Step(30);
    auto shape = Scene::Find("Shape");
    EXPECT_NEAR(shape->GetComponent<MeshRenderer>()->OwnMaterial()->GetColor("_Color").a, 0.8f, 0.1f);
    EXPECT_GT(shape->GetTransform().LocalScale().x, 1.2f);
}

}

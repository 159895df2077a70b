#include "game/spare/TrayVariants.h"

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "game/play/pieces/GameplayInputBase.h"
#include "game/play/pieces/GameplayInputDefault.h"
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

TEST_F(TrayVariantsTest, AGlowPulsesAgainAfterItWasHidden) {
    auto glow = PolygonGlow::Create(Board().GetTransform(), *Screen().PolygonsScrollView().SelectedPolygon(), {0, 0});
    for (int time = 0; time < 2; time++) {
        glow->Owner().SetActive(true);
        Step(18);
        EXPECT_GT(glow->GetComponent<MeshRenderer>()->SharedMaterial()->GetFloat("_Alpha"), 0.9f) << time;
        Wait(1.5f);
        glow->Owner().SetActive(false);
    }
}

TEST_F(TrayVariantsTest, ACellThatWasHiddenShowsItsNextPiece) {
    auto cell = Instantiate(*Resources::Load<SceneObject>("Prefabs/Play/TrayCell"));
    auto item = cell->GetComponent<PolygonScrollItem>();
    JsonOptions options;
    options.findObject = [&](const Type&, const JsonNode&) { return item.Get(); };
    auto hiding = cell->AddComponent<PolygonScrollItemHiding>();
    Json::Fill(*hiding, JsonNode::Parse(R"({"polygonScrollItem":"x"})"), options);
    hiding->Hide({}, 0.1f);
    Wait(0.5f);
    EXPECT_FALSE(item->ContentRoot().Owner().IsActive());
    for (bool isShown : {false, true}) cell->SetActive(isShown);
    EXPECT_TRUE(item->ContentRoot().Owner().IsActive());
    EXPECT_EQ(item->ContentRoot().LocalScale(), Vector3(1));
}

// A marker with a circle, and the piece's shape beside it if it has one.
TEST_F(TrayVariantsTest, EveryWaveOfACircleBeginsSmallAndUnseen) {
    for (const char* shape : {"", R"("currentShadowPolygon": "Scaled/Shape", "shadowPolygonMesh": "Scaled/Shape",
        "shadowPolygonMeshRenderer": "Scaled/Shape", )"}) {
        auto pulsar = Make<PolygonSelectedPulsar>(R"({
            "components": [ { "type": "PolygonSelectedPulsar", "scaledParent": "Scaled", "circleShadow": "Scaled/Circle", )" +
            std::string(shape) + R"(
                "material": "Materials/Background", "tweenTime": 1, "minScale": 1, "maxScale": 2, "maxFade": 0.8,
                "fadeInPercentTime": 0.5, "fadeOutPercentTime": 0.5 } ],
            "children": [ { "name": "Scaled", "children": [
                { "name": "Circle", "components": [ { "type": "RectTransform" }, { "type": "Image" } ] },
                { "name": "Shape", "components": [ { "type": "MeshFilter" }, { "type": "MeshRenderer" } ] } ] } ] })");
        pulsar->InitializeWithInfo(*Screen().PolygonsScrollView().SelectedPolygon());
        auto circle = pulsar->Owner().Find("Scaled/Circle")->GetComponent<Graphic>();
        for (int wave = 0; wave < 2; wave++) {
            Step(3);
            EXPECT_LT(circle->Alpha(), 0.3f) << wave;
            EXPECT_LT(circle->GetTransform().LocalScale().x, 0.1f) << wave;
            Step(58);
        }
        DestroyNow(&pulsar->Owner());
    }
}

// Puts the tray's current piece into the picture at a press.
struct PressInput : GameplayInputBase {
    Ref<Polygon> Press() {
        auto piece = ActivePolygon();
        piece->Owner().SetParent(&puzzle->Owner());
        piece->GetTransform().SetLocalPosition({puzzle->GetIncenter(piece->PolygonId()), 0});
        InsertPolygon(piece, PlacedBy::Player);
        return piece;
    }
    DESCRIBE(PressInput, GameplayInputBase)
};
DESCRIBED(PressInput)

// From then on only the picture shows it.
TEST_F(TrayVariantsTest, APieceThatAnotherInputPlacesGoesBackToItsPoolToo) {
    auto& tray = Screen().PolygonsScrollView();
    auto& usual = *tray.Owner().GetComponentAbove<GameplayInputDefault>();
    auto input = usual.Owner().AddComponent<PressInput>();
    JsonOptions options;
    options.findObject = [&](const Type&, const JsonNode& node) -> Object* {
        if (node.Text() == "tray") return &tray;
        return Resources::Load<PolygonPlaceEffectSettings>(node.Text()).Get();
    };
    Json::Fill(*input,
        JsonNode::Parse(R"({"magneticScrollView":"tray","placeEffectSettings":"Settings/PolygonPlaceEffect"})"),
        options);
    usual.SetEnabled(false);
    input->Initialize(Board());
    auto piece = input->Press();
    EXPECT_EQ(Board().FilledPolygonsCount(), Board().PiecesCount() - 2);
    Wait(1.5f);
    EXPECT_FALSE(piece->Owner().IsActive());
}

}

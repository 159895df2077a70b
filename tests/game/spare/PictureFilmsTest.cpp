#include <numeric>

#include "engine/scene/Instantiate.h"
#include "game/spare/HistoryReplay.h"
#include "game/spare/LevelControls.h"
#include "game/spare/PieceLights.h"
#include "game/spare/ShareCamera.h"
#include "tests/game/GameTest.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

using namespace Game;
using namespace Engine;

namespace {
struct PictureFilmsTest : GameTest {};
}

TEST(HistoryReplayTest, PiecesStandInTheOrderOfPlacingUntilTheyAreRestored) {
    auto puzzle = SceneObject::Create("board")->AddComponent<Puzzle>();
    puzzle->Owner().AddComponent<MeshFilter>();
    auto mesh = Make<Mesh>();
    std::vector<Vector3> vertices, metadata;
    for (float piece : {0, 1, 2})
        for (float corner : {0, 1, 2}) {
            vertices.emplace_back(piece, corner * corner, 0);
            metadata.emplace_back(piece + 1, 0, 0);
        }
    mesh->SetVertices(vertices);
    mesh->SetNormals(metadata);
    mesh->SetTriangles({0, 1, 2, 3, 4, 5, 6, 7, 8});
    puzzle->SetMesh(mesh);
    std::vector<Vector3> before = puzzle->Mesh()->Normals();
    HistoryReplay replay(*puzzle);
    EXPECT_FALSE(replay.ApplyHistoryToNumbers({2, 0}));
    EXPECT_FALSE(replay.ApplyHistoryToNumbers({2, 0, 0}));
    EXPECT_TRUE(replay.ApplyHistoryToNumbers({2, 0, 1}));
    EXPECT_EQ(puzzle->Mesh()->Vertices()[0].x, 2);
    EXPECT_EQ(puzzle->Mesh()->Normals()[0].x, 3);
    EXPECT_EQ(puzzle->Mesh()->Normals()[8].x, 1);
    {
        HistoryReplay second(*puzzle);
        EXPECT_FALSE(second.ApplyHistoryToNumbers({0, 1, 2}));
    }
    EXPECT_EQ(puzzle->Mesh()->Vertices()[0].x, 2);
    replay.RestoreOriginalData();
    replay.RestoreOriginalData();
    EXPECT_EQ(puzzle->Mesh()->Vertices(), vertices);
    EXPECT_EQ(puzzle->Mesh()->Normals(), before);
    HistoryReplay(*puzzle).ApplyHistoryToNumbers({2, 0, 1});
    EXPECT_EQ(puzzle->Mesh()->Vertices(), vertices) << "restored at its end";
    Scene::Clear();
}

TEST_F(PictureFilmsTest, AFinishedPictureComesTogetherOnceMore) {
    MakeSample({0, 0, 0});
    sampleRecord->History.resize(sampleRecord->Progress.size());
    std::iota(sampleRecord->History.rbegin(), sampleRecord->History.rend(), 0);
    int ended = 0;
    auto camera = ShareCamera::Create(Scene::Find("Main/Screens")->GetTransform());
    camera->Share(sample, [&] { ended++; });
    camera->Share(sample, [&] { ended++; }); // one at a time
    Step(30);
    auto photo = Scene::Find("Main/ShareCamera/Photo")->GetComponent<Screenshoter>()->Take();
    auto isPainted = [](Color32 color) { return color.r < 200 || color.g < 200; };
    EXPECT_TRUE(isPainted(photo->Pixel(780, 880))) << "the pieces placed first";
    EXPECT_FALSE(isPainted(photo->Pixel(540, 280))) << "the ones that come later";
    if (const char* shots = std::getenv("SHOTS"))
        Files::WriteSafely(std::string(shots) + "/replay.png", photo->EncodePng());
    auto copy = Instantiate(*camera);
    copy->Share(sample, [&] { ended += 10; });
    camera->Owner().SetActive(false); // halfway
    camera->Owner().SetActive(true);
    Step(60);
    camera->Share(sample, [&] { ended++; });
    Step(430);
    EXPECT_EQ(ended, 11);
}

TEST_F(PictureFilmsTest, APictureFillsItselfOnceMoreAndIsWholeAgain) {
    PlaySample({1, 0, 0});
    sampleRecord->History.resize(sampleRecord->Progress.size());
    std::iota(sampleRecord->History.rbegin(), sampleRecord->History.rend(), 0);
    auto board = Board().Mesh();
    std::vector<Vector3> vertices = board->Vertices(), normals = board->Normals();
    auto material = Board().MeshRenderer()->SharedMaterial();
    bool isOver = false;
    LevelControls::ShowFillingPuzzle([&] { isOver = true; });
    Step(30);
    Shoot("filling");
    EXPECT_NE(board->Vertices(), vertices);
    EXPECT_TRUE(WaitFor([&] { return isOver; }, 130));
    EXPECT_EQ(board->Vertices(), vertices);
    EXPECT_EQ(board->Normals(), normals);
    EXPECT_EQ(Board().MeshRenderer()->SharedMaterial(), material);

    for (int time = 0; time < 2; time++) LevelControls::ShowFillingPuzzle({});
    Step(10);
    EXPECT_NE(board->Vertices(), vertices);
    Screen().Close();
    Step();
    ASSERT_TRUE(IsShown(GuiScreenType::Gallery));
    EXPECT_EQ(Board().MeshRenderer()->SharedMaterial(), material) << "for the next picture, when this one is left";
    EXPECT_EQ(board->Vertices(), vertices);
}

TEST_F(PictureFilmsTest, APieceOfThePictureShinesForATime) {
    Play("Gem");
    auto shine = [](int piece) {
        auto glare = ObjectCreator::CreateObject<PuzzlePolygonGlare>(
            ContentStorage::Instance()->PrefabByType(CommonPrefabType::PuzzlePolygonGlare), &Board().Owner());
        glare->Initialize(*Board().GetPolygonsData()[piece], {});
        return glare;
    };
    shine(2);
    auto other = shine(5);
    Step(5);
    EXPECT_EQ(PuzzlePolygonGlare::HittedIndexes(), (std::vector{2, 5}));
    Destroy(&other->Owner());
    Step();
    EXPECT_EQ(PuzzlePolygonGlare::HittedIndexes(), std::vector{2});
    Step(60);
    EXPECT_TRUE(PuzzlePolygonGlare::HittedIndexes().empty());
}

TEST_F(PictureFilmsTest, APictureIsClearedForAnotherTry) {
    PlaySample({2, 0, 0});
    PlaceCurrent();
    LevelControls::ClearProgress();
    Step(10); // in which the piece slides the last bit of its way
    EXPECT_EQ(Board().FilledPolygonsCount(), 0);
    EXPECT_EQ(Level::Current().OpenPieces().size(), 32u);
    // The pieces that have come out lie in the tray again.
    Wait(2);
    for (int i = 0; i < 40 && !Board().IsFullyPainted(); i++) {
        if (Screen().PolygonsScrollView().SelectedPolygon()) PlaceCurrent();
        Wait(1);
    }
    EXPECT_TRUE(Board().IsFullyPainted());
}
